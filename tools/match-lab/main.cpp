// Plays, shows and checks matches without the game, for everybody who changes the engine or its data.

#include "Check.h"
#include "Figures.h"
#include "Options.h"
#include "Watch.h"
#include "base/Files.h"
#include "base/Text.h"
#include "engine/config/EngineTexts.h"

#include <atomic>
#include <future>
#include <iostream>

namespace lab {
namespace {

engine::Generator Load(const Options& options) {
    const engine::EngineTexts texts = engine::readEngineTexts(options.data);
    return {texts.config, texts.triggers, texts.mults};
}

int Play(const Options& options) {
    const engine::Generator generator = Load(options);
    // Has its full size from the start: each match writes to its own place without a lock, and the
    // summary gets them in the order of seeds however many threads there are.
    std::vector<Figures> figures(size_t(options.matches));
    std::atomic<int> next = 0;
    const auto work = [&] {
        for (int i; (i = next++) < options.matches;)
            figures[size_t(i)] = Measure(PlayMatch(generator, options.plan, options.seed + i));
    };
    std::vector<std::future<void>> workers;
    for (int i = 0; i < options.threads; ++i) workers.push_back(std::async(std::launch::async, work));
    // Waits for the worker, and throws here what was thrown on its thread, so that main can report
    // it.
    for (auto& worker : workers) worker.get();
    std::cout << Summary(figures, options.json);
    // Left out for JSON, where more text would spoil the output for whoever parses it.
    if (!options.json) std::cout << OdditiesToWatch(figures, options.seed);
    return 0;
}

int Watch(const Options& options) {
    const Match match = PlayMatch(Load(options), options.plan, options.seed);
    std::cout << Timeline(match);
    if (!options.minute && !options.frame) return 0;

    // A frame goes before a minute when both are given.
    const int first = options.frame ? *options.frame : FrameAtMinute(match, *options.minute);
    std::vector<Moment> moments;
    // From frame 600, three moments with a step of 5 are 600, 605 and 610. One past the end throws
    // before the old picture is replaced.
    for (int i = 0; i < options.moments; ++i) moments.push_back(MomentAtFrame(match, first + i * options.step));
    base::ReplaceFile(std::filesystem::absolute(options.picture), Picture(moments), base::Outlives::PROCESS);
    std::cout << base::Format("Frame {0} is drawn in {1}\n", first, options.picture.string());
    return 0;
}

int Check(const Options& options) {
    const std::vector<std::string> mistakes = FindMistakes(options.data);
    for (const std::string& mistake : mistakes) std::cout << mistake << '\n';
    if (mistakes.empty()) std::cout << "No mistakes in " << options.data.string() << '\n';
    // Becomes the exit code: 1 if there are mistakes, 0 if there are none.
    return !mistakes.empty();
}

}  // namespace
}  // namespace lab

int main(int count, char** words) {
    const std::string_view command = count > 1 ? words[1] : "";
    const auto run = command == "play"    ? lab::Play
                     : command == "watch" ? lab::Watch
                     : command == "check" ? lab::Check
                                          : nullptr;
    // Asking for help prints the same text as a wrong or missing command, but counts as success.
    if (!run) {
        std::cerr << lab::USAGE;
        return command == "--help" ? 0 : 2;
    }
    try {
        // A command was recognised, so there are at least two words and the range is valid, if
        // perhaps empty.
        return run(lab::Options({words + 2, words + count}));
    } catch (const std::exception& error) {
        std::cerr << error.what() << '\n';
        return 1;
    }
}
