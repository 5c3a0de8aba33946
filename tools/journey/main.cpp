#include "Disturbances.h"
#include "Journey.h"
#include "base/Text.h"
#include "rig/TemporaryFolder.h"

#include <chrono>
#include <iostream>

// Plays the whole way from the first start to the reward of the first match, without a window, and tells the time of
// each step. With --cut-everywhere it then plays one match again and again, broken off at each step in each way, and
// with --disturb as often as asked at random moments: see Disturbances.h.

using namespace client;

namespace {
void Timed(const std::string& name, const std::function<void()>& step) {
    const auto start = std::chrono::steady_clock::now();
    std::cout << Format("{0,-62}", name) << std::flush;
    step();
    const std::chrono::duration<double, std::milli> time = std::chrono::steady_clock::now() - start;
    std::cout << Format("{0,6:0} ms", time.count()) << std::endl;
}

void RequireSame(const char* what, const std::string& found, const std::string& expected) {
    if (found != expected) throw std::runtime_error(Format("{0}: \"{1}\" in place of \"{2}\"", what, found, expected));
}

void PlayTheWholeWay() {
    TemporaryFolder folder;
    std::optional<Journey> journey;
    Timed("server started", [&] { journey.emplace(folder.Path()); });
    Timed("first start, to the main scene", [&] { journey->StartClient(); });
    Timed("club founded", [&] { journey->FoundClub(); });
    Timed("best lineup saved", [&] { journey->SaveBestLineup(); });
    Timed("opponents found", [&] { journey->FindBots(); });
    const std::string before = journey->Holdings();
    for (const MatchStep& step : MatchSteps()) Timed(step.name, [&] { journey->PlayUntil(step); });
    Timed("back in the main scene", [&] { journey->PlayToTheEnd(); });
    journey->RequireNoProblems();

    const std::string after = journey->Holdings();
    if (after == before) throw std::runtime_error("the match brought nothing");
    Timed("second start, to the main scene", [&] { journey->StartClient(); });
    RequireSame("after the second start", journey->Holdings(), after);
    Timed("replay: both halves equal to the byte", [&] { journey->WatchReplay(); });
    Timed("replay reported: the server has its bytes", [&] {
        if (!journey->ReportReplay()) throw std::runtime_error("the report failed");
    });
    journey->RequireNoProblems();
    Timed("server killed: a report fails", [&] {
        journey->server->Kill();
        if (journey->ReportReplay()) throw std::runtime_error("a report that nobody took counts as sent");
    });
    std::cout << "\nscore  " << journey->Score() << "\nbefore " << before << "\nafter  " << after << "\n";
}

struct Ending {
    std::string score, digest, holdings;
};

// Every run begins with the same files, and so with the same match ahead.
Ending PlayFrom(const std::filesystem::path& saved, const std::function<void(Journey&)>& breakOff) {
    TemporaryFolder folder;
    copy(saved, folder.Path(), std::filesystem::copy_options::recursive);
    Journey journey(folder.Path());
    journey.StartClient();
    journey.FindBots();
    breakOff(journey);
    journey.PlayToTheEnd();
    journey.RequireNoProblems();

    const Ending ending{journey.Score(), journey.Digest(), journey.Holdings()};
    journey.StartClient();
    RequireSame("at the next start", journey.Holdings(), ending.holdings);
    journey.OnlyReplay();
    return ending;
}

using Cut = std::pair<std::string, std::function<void(Journey&)>>;

std::vector<Cut> CutsAt(const MatchStep& step) {
    std::vector<Cut> cuts;
    cuts.emplace_back("client killed", [&step](Journey& journey) {
        journey.PlayUntil(step);
        journey.StartClient();
    });
    cuts.emplace_back("server killed", [&step](Journey& journey) {
        journey.PlayUntil(step);
        journey.server->Start();
        journey.GoOnAfterFailure();
    });
    if (!step.request) return cuts;
    for (const auto& [name, fault] :
         {std::pair("line cut, request lost", "cut-before="), {"line cut, answer lost", "cut-after="}})
        cuts.emplace_back(name, [&step, fault = std::string(fault)](Journey& journey) {
            if (&step != MatchSteps().data()) journey.PlayUntil(*(&step - 1));
            journey.server->PlayFault(fault + step.request);
            journey.GoOnAfterFailure();
        });
    return cuts;
}

void PrepareMatch(const std::filesystem::path& saved) {
    Journey journey(saved);
    journey.StartClient();
    journey.FoundClub();
    journey.SaveBestLineup();
    journey.FindBots();
}

void CutEverywhere() {
    TemporaryFolder saved;
    PrepareMatch(saved.Path());
    std::cout << '\n';
    Ending whole;
    Timed("a match without a cut", [&] { whole = PlayFrom(saved.Path(), [](Journey&) {}); });
    int runs = 0;
    for (const MatchStep& step : MatchSteps()) {
        for (const Cut& cut : CutsAt(step)) {
            Timed(step.name + (": " + cut.first), [&] {
                const Ending ending = PlayFrom(saved.Path(), cut.second);
                RequireSame("the score", ending.score, whole.score);
                RequireSame("the halves", ending.digest, whole.digest);
                RequireSame("the club", ending.holdings, whole.holdings);
            });
            ++runs;
        }
    }
    std::cout << Format("\nAll {0} ended {1}, with the same halves and with {2}\n", runs, whole.score, whole.holdings);
}
}  // namespace

int main(int count, char** arguments) try {
    const std::vector<std::string> words(arguments + 1, arguments + count);
    if (words.size() == 2 && words[0] == "--follow-plan") return PlayPlan(words[1]);
    const auto number = [&](size_t word) { return words.size() > word ? ReadInteger(words[word]).value_or(0) : 1; };
    const bool cuts = words == std::vector<std::string>{"--cut-everywhere"};
    const bool disturbs = words.size() > 1 && words.size() < 4 && words[0] == "--disturb" && number(1) > 0;
    if (!words.empty() && !cuts && !disturbs)
        throw std::invalid_argument("usage: journey [--cut-everywhere | --disturb TIMES [SEED]]");
    if (disturbs) {
        TemporaryFolder saved;
        PrepareMatch(saved.Path());
        PlayDisturbed(saved.Path(), static_cast<int>(number(1)), static_cast<int>(number(2)));
        return 0;
    }
    PlayTheWholeWay();
    if (cuts) CutEverywhere();
    return 0;
} catch (const std::exception& error) {
    std::cerr << "\njourney: " << error.what() << '\n';
    return 1;
}
