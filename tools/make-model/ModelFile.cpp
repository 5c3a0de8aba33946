/*
 * Reads a model file into named pieces and paints, and later turns its lines into calls. Reading
 * only splits the lines into words: a heading opens a piece, the indented lines after it are
 * stored in that piece, and an include is read on the spot into the same maps. Parameters and
 * numbers are worked out when a `Call` is made from a line, so a mistake in them shows only when
 * the piece is built.
 */
#include "ModelFile.h"

#include <algorithm>
#include <fstream>
#include <set>
#include <sstream>

namespace models {

namespace {
// Also ends the reading of a file that includes itself.
constexpr int DEEPEST_INCLUDE = 8;

// A new option has to be entered here, or `Call` rejects it as unknown.
const std::set<std::string> OPTIONS{"at",     "size",  "turn",  "tilt",  "roll",   "row", "ring",  "mirror", "scatter",
                                    "vary",   "clear", "wild",  "stage", "round",  "lid", "sides", "taper",  "peak",
                                    "smooth", "soft",  "rough", "every", "margin", "mix", "arc",   "flutes"};

vec3 Rgb(const std::string& digits) {
    if (digits.size() != 6 || digits.find_first_not_of("0123456789abcdefABCDEF") != digits.npos)
        throw std::runtime_error("six hexadecimal digits expected after #");
    // Can't fail after the check above. For ff8000 the shifts give 255, 128 and 0, and so 1, .5
    // and 0.
    const int value = std::stoi(digits, nullptr, 16);
    return vec3(value >> 16, value >> 8 & 255, value & 255) / 255.f;
}

// A line may begin with its stages: "2-4", or "3".
Line WithStages(Line line) {
    const std::string stages = line.words[0];
    // So within a piece, no line can call something whose name begins with a digit.
    if (!std::isdigit(stages[0])) return line;
    if (line.words.size() < 2 ||
        (stages.size() != 1 && (stages.size() != 3 || stages[1] != '-' || !std::isdigit(stages[2]))))
        throw std::runtime_error("stages such as 2-4, and then a shape or a piece expected");
    line.firstStage = stages.front() - '0';
    // For a single digit, front and back are the same, and the line belongs to that one stage.
    line.lastStage = stages.back() - '0';
    line.words.erase(line.words.begin());
    return line;
}

// Replaces each $name by the argument at the same place as the parameter: with w given as 3,
// "size=$w*2" becomes "size=3*2". A name ends at the first character that isn't a letter. There
// must be as many arguments as parameters. The search starts over each time, which ends because a
// call's own arguments were filled before they were handed on.
std::string Filled(std::string word, const Words& parameters, const Words& arguments) {
    for (size_t at = 0; (at = word.find('$')) != word.npos;) {
        size_t end = at + 1;
        while (end < word.size() && std::isalpha(word[end])) ++end;
        const auto parameter = std::ranges::find(parameters, word.substr(at + 1, end - at - 1));
        if (parameter == parameters.end()) throw std::runtime_error("this piece has no " + word.substr(at, end - at));
        word.replace(at, end - at, arguments[static_cast<size_t>(parameter - parameters.begin())]);
    }
    return word;
}
}  // namespace

Words Split(const std::string& text, char mark) {
    Words parts;
    for (size_t from = 0, to = 0; from < text.size(); from = to + 1) {
        to = std::min(text.find(mark, from), text.size());
        // Marks in a row, or at either end, make no empty words, so `words[0]` always has a first
        // character.
        if (to > from) parts.push_back(text.substr(from, to - from));
    }
    return parts;
}

// Up to four numbers, each of which may be a small sum. It is worked out strictly from left to
// right, without precedence: 2+3*4 is 20. Numbers that are left out stay 0, while a comma at the
// end, a fifth number or an infinite one is an error.
vec4 Numbers(const std::string& word) {
    const char* at = word.c_str();
    const auto take = [&] {
        char* end = nullptr;
        const float number = std::strtof(at, &end);
        if (end == at || !std::isfinite(number)) throw std::runtime_error("numbers expected, not \"" + word + "\"");
        at = end;
        return number;
    };
    vec4 numbers(0);
    for (int i = 0; i < 4; ++i) {
        numbers[i] = take();
        while (*at == '*' || *at == '+' || *at == '-') {
            const char sign = *at++;
            numbers[i] = sign == '*' ? numbers[i] * take() : numbers[i] + (sign == '-' ? -take() : take());
        }
        if (!*at) return numbers;
        if (*at++ != ',') break;
    }
    throw std::runtime_error("up to four numbers with commas between them expected, not \"" + word + "\"");
}

// The name is filled in too, so a parameter can choose which piece is called. Options keep their
// order and may be repeated; `Copies` applies them all, but `Find` returns the first.
Call::Call(const Line& line, const Words& parameters, const Words& given)
    : name(Filled(line.words[0], parameters, given)) {
    for (size_t i = 1; i < line.words.size(); ++i) {
        const std::string word = Filled(line.words[i], parameters, given);
        const size_t equals = word.find('=');
        if (equals == word.npos)
            arguments.push_back(word);
        else if (OPTIONS.contains(word.substr(0, equals)))
            options.emplace_back(word.substr(0, equals), Numbers(word.substr(equals + 1)));
        else
            throw std::runtime_error("unknown option \"" + word.substr(0, equals) + "\"");
    }
}

std::optional<vec4> Call::Find(const std::string& option) const {
    for (const auto& [key, value] : options)
        if (key == option) return value;
    return std::nullopt;
}

ModelFile::ModelFile(const std::filesystem::path& path) { Read(path, 0); }

void ModelFile::Read(const std::filesystem::path& path, int depth) {
    std::ifstream file(path);
    if (!file || depth > DEEPEST_INCLUDE) throw std::runtime_error(path.string() + ": can't be read");
    const std::map<std::string, Paint::Kind> kindsOfPaint{
        {"colours", Paint::Kind::COLOUR}, {"metals", Paint::Kind::METAL}, {"screens", Paint::Kind::SCREEN}};
    const std::map<std::string, std::map<std::string, Piece>*> kindsOfPiece{
        {"piece", &pieces}, {"model", &models}, {"baked", &baked}, {"land", &lands}, {"plot", &plots}};
    // The piece that indented lines go to. The pointer stays good while more pieces are added,
    // because a std::map doesn't move its values.
    Piece* open = nullptr;
    int number = 0;
    for (std::string text; std::getline(file, text);) {
        const Line line{.place = path.filename().string() + ":" + std::to_string(++number),
                        .words = Split(text.substr(0, text.find("//")), ' ')};
        if (line.words.empty()) continue;
        const std::string& first = line.words[0];
        try {
            if (text[0] == ' ' && open)
                open->lines.push_back(WithStages(line));
            else if (kindsOfPiece.contains(first))
                open = Begin(*kindsOfPiece.at(first), line);
            else if (kindsOfPaint.contains(first))
                AddPaints(line.words, kindsOfPaint.at(first));
            else if (first == "include" && line.words.size() == 2)
                Read(path.parent_path() / (line.words[1] + ".shapes"), depth + 1);
            else
                throw std::runtime_error(
                    "piece, model, baked, land, plot, colours, metals, screens or include expected");
        } catch (const std::runtime_error& error) { throw std::runtime_error(line.place + ": " + error.what()); }
    }
}

Piece* ModelFile::Begin(std::map<std::string, Piece>& among, const Line& line) {
    const Words& words = line.words;
    // Names have to be unique within one kind only. The check for ":" also ensures that the colon
    // can't come before the parameters begin.
    if (words.size() < 2 || words[1] == ":" || among.contains(words[1]))
        throw std::runtime_error("a new name expected");
    Piece& piece = among[words[1]];
    const auto colon = std::ranges::find(words, ":");
    // What lies between name and colon are parameters, what follows is a first line: "piece post h
    // : box size=1,$h" has the parameter h and the line "box size=1,$h". Without a colon, all the
    // rest are parameters.
    piece.parameters.assign(words.begin() + 2, colon);
    if (&among != &pieces && !piece.parameters.empty()) throw std::runtime_error("only a piece has parameters");
    if (words.end() - colon > 1)
        piece.lines.push_back(WithStages({.place = line.place, .words = {colon + 1, words.end()}}));
    return &piece;
}

void ModelFile::AddPaints(const Words& words, Paint::Kind kind) {
    for (size_t i = 1; i < words.size(); ++i) {
        const Words parts = Split(words[i], '#');
        if (parts.size() != 2 && parts.size() != 3) throw std::runtime_error("name#foot or name#foot#top expected");
        // With one colour, `parts.back()` is the foot's again, and the paint is even from foot to
        // top.
        if (!paints.emplace(parts[0], Paint{Rgb(parts[1]), Rgb(parts.back()), kind}).second)
            throw std::runtime_error("there is a paint \"" + parts[0] + "\" already");
    }
}

}  // namespace models
