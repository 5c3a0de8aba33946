// What players own after a day, a week, a month and a year, by how much they play: economy [days [seed]].
// Run it after every change to content/tables.

#include "Manager.h"
#include "base/Content.h"
#include "base/Text.h"

#include <cstdio>
#include <future>

using namespace server;

namespace {
// Together 5 * 27 + 30 = 165 minutes a day. Two habits share these visits, so their tables differ
// by what boosters are spent on and not by time.
const std::vector<Habit::Visit> THREE_HOURS{{7, 27}, {10, 27}, {13, 27}, {16, 27}, {20, 30}, {22, 27}};
const Habit HABITS[] = {CASUAL,
                        {"Regular", {{8, 15}, {20, 38}}},
                        {"Eager", THREE_HOURS},
                        {"Eager, boosters for tickets", THREE_HOURS, true}};
constexpr int DAYS_SHOWN[] = {1, 3, 7, 14, 30, 60, 90, 180, 270, 365};
// The header and the rows both go through this, so a new column needs an argument in both Format
// calls and a cell in the separator line.
constexpr char ROW[] = "|{0,4} |{1,8} |{2,4} |{3,7} |{4,7} |{5,8} |{6,8} |{7,6} |{8,17} |{9,15} |{10,13} |{11,9} |\n";

// Counts a building and its upgrades alike: level 3 with parts at 2 and 1 adds 6.
int LevelsBuilt(const vamra::DetailedProfile& details) {
    int levels = 0;
    for (const vamra::Building& building : details.buildings()) {
        levels += building.level();
        for (const auto& part : building.upgrades()) levels += part.level();
    }
    return levels;
}

// Returns the whole table instead of printing it, since several of these run at once and their
// lines would mix.
std::string Live(const tables::Parameters& tables, const Habit& habit, int days, uint64_t seed) {
    int minutes = 0;
    for (const Habit::Visit& visit : habit.visits) minutes += visit.minutes;
    std::string text = Format("{0}: {1} visits a day, {2} minutes\n\n", habit.name, habit.visits.size(), minutes);
    text += Format(ROW, "day", "matches", "won", "league", "rating", "best 11", "manager", "built", "money",
                   "experience", "pro points", "boosters");
    text += "|---:|---:|---:|---:|---:|---:|---:|---:|---:|---:|---:|---:|\n";
    Manager manager(tables, habit, seed);
    int completed = 0;
    for (int day = 1, lastShown = 0; day <= days; ++day) {
        manager.PlayDay();
        if (completed == 0 && manager.HasBuiltAll()) completed = day;
        // The last day gets a row even if it is not in the list; 10 days show 1, 3, 7 and 10.
        if (day != days && !std::ranges::count(DAYS_SHOWN, day)) continue;
        // Empties the diary, so that the next row counts from here.
        const Manager::Diary diary = std::exchange(manager.diary, {});
        // Day 7 after day 3 gives 4. It is at least 1, so it can divide.
        const int shown = day - std::exchange(lastShown, day);
        const vamra::ClubInfo& info = manager.Info();
        const vamra::ProfilePvPLeague& league = manager.Details().pvp_league();
        const auto held = [&](int64_t amount, vamra::ResourceType type) {
            // The diary needs an entry for the type, as at() throws without one. The division
            // drops the rest: 100 in 3 days shows +33.
            return Format("{0} +{1}", amount, diary.earned.at(type) / shown);
        };
        text += Format(ROW, day, diary.matches / shown,
                       Format("{0}%", 100 * diary.leagueWins / std::max(diary.leagueMatches, 1)), league.league_level(),
                       league.elo(), manager.Best11(), info.manager_level(), LevelsBuilt(manager.Details()),
                       held(info.money(), vamra::MONEY), held(info.xp(), vamra::XP),
                       held(info.pro_points(), vamra::PRO_POINTS), held(info.boosters(), vamra::BOOSTERS));
    }
    if (completed) text += Format("\nEverything is built on day {0}.\n", completed);
    return text;
}
}  // namespace

int main(int count, char** arguments) {
    const auto days = count > 1 ? ReadInteger(arguments[1]) : 30, seed = count > 2 ? ReadInteger(arguments[2]) : 1;
    if (!days || !seed) {
        std::fputs("economy [days [seed]]\n", stderr);
        return 2;
    }
    const tables::Parameters tables(tables::TablesIn(ContentPath("tables")));
    if (!tables.problems.empty()) return 1;
    std::puts("Since the row before: matches a day, league matches won, and what came in each day (+).\n");
    std::vector<std::future<std::string>> stories;
    // The tables go by reference, because async would copy them; they outlive the threads, as
    // get() below waits for each. The same seed serves all habits.
    for (const Habit& habit : HABITS)
        stories.push_back(std::async(std::launch::async, Live, std::cref(tables), habit, static_cast<int>(*days),
                                     static_cast<uint64_t>(*seed)));
    for (auto& story : stories) std::puts(story.get().c_str());
}
