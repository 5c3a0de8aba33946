// What a casual and an eager player own after a day, a week, a month and longer: economy [days [seed]].
// Run it after every change to content/tables.

#include "Manager.h"
#include "base/Content.h"
#include "base/Text.h"

#include <cstdio>

using namespace server;

namespace {
constexpr int DAYS_SHOWN[] = {1, 2, 3, 7, 14, 30, 60, 90, 180, 365};
constexpr char ROW[] = "|{0,4} |{1,8} |{2,5} |{3,7} |{4,8} |{5,8} |{6,8} |{7,20} |{8,18} |{9,16} |{10,10} |\n";

int StadiumLevel(const vamra::DetailedProfile& details) {
    const auto stadium = std::ranges::find(details.buildings(), 1, &vamra::Building::id);
    return stadium == details.buildings().end() ? 0 : stadium->level();
}

void Show(const tables::Parameters& tables, const Habit& habit, int days, uint64_t seed) {
    std::string text =
        Format("{0}: {1} visits a day, {2} matches each\n\n", habit.name, habit.hours.size(), habit.matches);
    text += Format(ROW, "day", "matches", "won", "league", "best 11", "manager", "stadium", "money", "experience",
                   "pro points", "boosters");
    text += "|---:|---:|---:|---:|---:|---:|---:|---:|---:|---:|---:|\n";
    Manager manager(tables, habit, seed);
    std::string promotions;
    int bestLeague = manager.Details().pvp_league().league_level();
    for (int day = 1, lastShown = 0; day <= days; ++day) {
        manager.PlayDay();
        while (bestLeague < manager.Details().pvp_league().league_level())
            promotions += Format(" {0} ({1})", ++bestLeague, day);
        if (day != days && !std::ranges::count(DAYS_SHOWN, day)) continue;
        const vamra::DetailedProfile& details = manager.Details();
        const vamra::ClubInfo& info = details.club_info();
        const auto held = [&](int64_t amount, vamra::ResourceType type) {
            return Format("{0} +{1}", amount, manager.earned[type] / (day - lastShown));
        };
        text += Format(ROW, day, manager.played, Format("{0}%", 100 * manager.won / manager.played),
                       details.pvp_league().league_level(), manager.Best11(), info.manager_level(),
                       StadiumLevel(details), held(info.money(), vamra::MONEY), held(info.xp(), vamra::XP),
                       held(info.pro_points(), vamra::PRO_POINTS), held(info.boosters(), vamra::BOOSTERS));
        manager.earned.clear();
        lastShown = day;
    }
    text += Format("\nLeague (first day):{0}\n", promotions);
    std::puts(text.c_str());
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
    std::puts("Resources: what is left, and what came in each day since the row before.\n");
    for (const Habit& habit : {CASUAL, EAGER})
        Show(tables, habit, static_cast<int>(*days), static_cast<uint64_t>(*seed));
}
