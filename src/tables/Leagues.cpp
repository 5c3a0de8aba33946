#include "tables/Leagues.h"

#include "tables/Rows.h"

namespace tables {

const League* LeaguesParameters::GetLeagueParam(int idx) const { return FindRow(Leagues, &League::LeagueNumber, idx); }

int LeaguesParameters::GetLeagueNumberByPoints(int64_t points) const {
    if (Leagues.empty()) return 0;
    for (const League& next : Leagues)
        if (next.MinPoints > points) {
            const League* below = GetLeagueParam(next.LeagueNumber - 1);
            return (below ? below : &Leagues.front())->LeagueNumber;
        }
    return Leagues.back().LeagueNumber;
}

std::string SeasonsParams::GetPlaceRangeByIndex(int index) const {
    const auto place = [&](int row) { return Entry(Prize.Resources, row).Place; };
    const int last = static_cast<int>(Prize.Resources.size()) - 1;
    if (index <= 0) return std::to_string(place(0));
    if (index >= last) return std::to_string(place(last - 1)) + "+";
    return std::to_string(place(index - 1) + 1) + "-" + std::to_string(place(index));
}

const LeagueResourceParameter* MarathonThresholdParam::GetCurrentLeagueReward(int league) const {
    return FindRow(Rewards, &LeagueResourceParameter::League, league);
}

const MarathonParam* MarathonParams::GetParamById(int id) const { return FindRow(Marathons, &MarathonParam::Id, id); }

}  // namespace tables
