/*
 * Reads walks, text files with a step on each line, and plays them on a Stage. The first lines may
 * change the setting; the first line that is something else creates the Stage, and from then on
 * every line but an include is a verb, looked up in a table that Verb objects fill while the
 * program's globals are set up. Walker puts the place in the file before each problem it prints,
 * and a single one makes the walk fail. The walk command gives every file a Walker, and so a
 * Stage, of its own.
 */
#include "playtest/Walk.h"

#include "base/Files.h"
#include "playtest/Command.h"
#include "playtest/Sight.h"

#include <iostream>

namespace client::playtest {

namespace {
// Built at the first call, so that Verb objects in other files can enter themselves whatever the
// order in which files are initialized.
std::map<std::string, void (*)(Stage&, const Line&)>& AllVerbs() {
    static std::map<std::string, void (*)(Stage&, const Line&)> verbs;
    return verbs;
}

// The lines that stand before the first step. False for any other.
bool ReadSetting(const Line& line, Stage::Setting& setting) {
    using enum Stage::Club;
    // An unknown club makes at throw, and the walk fails before any Stage exists.
    if (line.Verb() == "club")
        setting.club =
            std::map<std::string, Stage::Club>{{"unnamed", UNNAMED}, {"new", NEW}, {"grown", GROWN}}.at(line.Word(1));
    else if (line.Verb() == "tutorial")
        setting.inTutorial = true;
    else if (line.Verb() == "tester")
        setting.tester = true;
    else if (line.Verb() == "seed")
        setting.seed = static_cast<int>(line.Number(1));
    else
        return false;
    return true;
}

class Walker {
public:
    explicit Walker(Stage::Setting setting) : _setting(std::move(setting)) {}

    bool Play(const std::filesystem::path& file) {
        try {
            PlayFile(file);
        } catch (const std::exception& error) {
            Tell(error.what());
            // The walk broke off before its first step, so there is no screen to describe.
            if (!_stage) return false;
            TellProblems();
            std::cout << DescribeScreen();
            _stage->SavePicture(file.stem().string() + "-failed");
        }
        return _isSound;
    }

private:
    void PlayFile(const std::filesystem::path& file) {
        const std::string text = ReadFile(file);
        for (int number = 0; const std::string_view raw : Split(text, '\n')) {
            _place = Format("{0}:{1}", file.filename().string(), ++number);
            if (Trim(raw).empty() || Trim(raw).starts_with('#')) continue;
            const Line line(raw);
            // The path is relative to the file that includes it. Setting and Stage are shared with
            // that file, so an included one may hold the first lines too.
            if (line.Verb() == "include")
                PlayFile(file.parent_path() / line.Word(1));
            else if (_stage || !ReadSetting(line, _setting))
                Step(line);
        }
    }

    void Step(const Line& line) {
        if (!_stage) _stage.emplace(_setting);
        TakeStep(*_stage, line);
        // Complain compares with the allowed texts when a problem is read. Reading waits until the
        // allow lines are through, so that several in a row can cover the warnings of the
        // start-up.
        if (line.Verb() != "allow") TellProblems();
    }

    void TellProblems() {
        for (const auto& problems = _stage->Problems(); _told < problems.size(); ++_told) Tell(problems[_told]);
    }
    void Tell(const std::string& problem) {
        std::cout << _place << ": " << problem << std::endl;
        _isSound = false;
    }

    Stage::Setting _setting;
    std::optional<Stage> _stage;
    std::string _place;
    size_t _told = 0;
    bool _isSound = true;
};

const Command walkCommand("walk", "FILE... [--size WxH] [--language NAME] [--pictures FOLDER]",
                          [](const Arguments& arguments) {
                              int failed = 0;
                              for (const std::string& file : arguments.files) {
                                  // The Walker ends with this statement, and its Stage is gone
                                  // before the next file begins.
                                  const bool isSound = Walker(Stage::Setting::From(arguments)).Play(file);
                                  std::cout << file << (isSound ? ": all is well\n" : ": failed\n");
                                  failed += !isSound;
                              }
                              return failed > 0 || arguments.files.empty();
                          });
}  // namespace

Line::Line(std::string_view text) : _words(1) {
    int depth = 0;
    bool quoted = false;
    // A space ends a word outside quotes and braces, and a second space in a row adds no empty
    // word. So click "a b"  3 gives three words, and Count is 2. Quotes and braces stay in the
    // word until Text takes them off; braces within quotes don't count.
    for (const char sign : Trim(text)) {
        quoted ^= sign == '"';
        if (!quoted) depth += (sign == '{') - (sign == '}');
        if (sign != ' ' || quoted || depth > 0)
            _words.back() += sign;
        else if (!_words.back().empty())
            _words.emplace_back();
    }
}

const std::string& Line::Word(size_t place) const {
    // Place 0 is the verb itself; the last word stands at Count().
    if (place > Count()) throw std::runtime_error(Verb() + ": a word is missing");
    return _words[place];
}

std::string Line::Text(size_t place) const {
    const std::string& word = Word(place);
    return word.starts_with('"') || word.starts_with('{') ? word.substr(1, word.size() - 2) : word;
}

double Line::Number(size_t place) const {
    const auto number = ReadNumber(Word(place));
    if (!number) throw std::runtime_error(Word(place) + ": a number expected");
    return *number;
}

void TakeStep(Stage& stage, const Line& line) {
    const auto verb = AllVerbs().find(line.Verb());
    if (verb == AllVerbs().end()) throw std::runtime_error("what is " + line.Verb() + "?");
    verb->second(stage, line);
}

// A name entered twice keeps the later step.
Verb::Verb(const std::string& name, void (*step)(Stage&, const Line&)) { AllVerbs()[name] = step; }

}  // namespace client::playtest
