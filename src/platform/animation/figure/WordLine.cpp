/*
 * Splits a text into lines of words and hands these out through a position that only moves
 * forwards. Take tries an optional word and leaves it in place if it differs, while Word demands
 * one, so readers test keywords first and then fetch what must follow.
 */
#include "platform/animation/figure/WordLine.h"

#include <charconv>
#include <iomanip>
#include <sstream>
#include <stdexcept>

namespace platform {

std::vector<WordLine> WordLine::AllOf(const std::string& fileName, std::string_view text) {
    std::vector<WordLine> all;
    std::istringstream lines{std::string(text)};
    int number = 0;
    for (std::string written; std::getline(lines, written);) {
        WordLine line;
        // Counts empty lines too, so the place in an error matches the file.
        line._place = fileName + ":" + std::to_string(++number);
        // The remark is cut off before quotes are looked at, so "#" ends the line even inside
        // them.
        std::istringstream words(written.substr(0, written.find('#')));
        for (std::string word; words >> std::quoted(word);) line._words.push_back(word);
        if (!line.AtEnd()) all.push_back(std::move(line));
    }
    return all;
}

bool WordLine::Take(std::string_view word) {
    if (AtEnd() || _words[_next] != word) return false;
    ++_next;
    return true;
}

const std::string& WordLine::Word(std::string_view expected) {
    if (AtEnd()) Fail(expected);
    return _words[_next++];
}

float WordLine::NumberIn(std::string_view word) const {
    float number = 0;
    const auto [end, error] = std::from_chars(word.data(), word.data() + word.size(), number);
    // The whole word must be used up: "1.5m" fails although it begins with a number.
    if (error != std::errc() || end != word.data() + word.size())
        Fail("a number in place of \"" + std::string(word) + "\"");
    return number;
}

glm::vec3 WordLine::Vector() {
    // Initialized in this order, so the words are read as x, then y, then z.
    const float x = Number(), y = Number();
    return {x, y, Number()};
}

void WordLine::ExpectEnd() const {
    if (!AtEnd()) Fail("the line's end in place of \"" + _words[_next] + "\"");
}

void WordLine::Fail(std::string_view expected) const {
    throw std::runtime_error(_place + ": " + std::string(expected) + " expected");
}

}  // namespace platform
