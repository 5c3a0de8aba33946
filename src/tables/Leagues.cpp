/*
 * Finds leagues and turns rewards told in wins into plain amounts. `Fill` first gives each league
 * its own row, then replaces wins by what that many wins pay there, so later readers need neither
 * the league table nor the wins. The league table must therefore be loaded before other tables are
 * filled. Season places and marathon rewards are looked up here as well.
 */
#include "tables/Leagues.h"

#include "tables/Rounding.h"
#include "tables/Rows.h"

#include <utility>

namespace tables {

const League* LeaguesParameters::GetLeagueParam(int idx) const { return FindRow(Leagues, &League::LeagueNumber, idx); }

// Expects leagues in rising order of `MinPoints`. With leagues 1, 2 and 3 from 0, 100 and 300
// points, 150 points stop at league 3 and give 2. Points below the first threshold give the first
// league if no league has the number before it.
int LeaguesParameters::GetLeagueNumberByPoints(int64_t points) const {
    if (Leagues.empty()) return 0;
    for (const League& next : Leagues)
        if (next.MinPoints > points) {
            const League* below = GetLeagueParam(next.LeagueNumber - 1);
            return (below ? below : &Leagues.front())->LeagueNumber;
        }
    return Leagues.back().LeagueNumber;
}

// Zero wins mark a fixed amount, which is returned as it is, without rounding.
int64_t LeaguesParameters::GetAmount(const ResourcesParameter& reward, int league) const {
    return reward.Wins == 0 ? reward.Amount
                            : RoundUpToFirstDigits(GetWins(reward.ResourceType(), reward.Wins, league), 2);
}

// An unknown league, or one that doesn't pay this resource for a win, makes the wins worth 0.
float LeaguesParameters::GetWins(vamra::ResourceType type, float wins, int league) const {
    const League* row = GetLeagueParam(league);
    const auto* win = row ? FindRow(row->Rewards, &RewardRow::ResourceType, type) : nullptr;
    return win ? wins * static_cast<float>(win->Amount) : 0;
}

// Copies a row for every league to each league that has no row of its own. The search goes through
// the old `rows`, not `all`: a league's own row wins even if it comes later, and several general
// rows each get their copies.
template <class Row>
void LeaguesParameters::AddEveryLeague(std::vector<Row>& rows) const {
    std::vector<Row> all;
    for (const Row& row : rows) {
        if (row.League != EVERY_LEAGUE)
            all.push_back(row);
        else
            for (const League& league : Leagues)
                if (!FindRow(rows, &Row::League, league.LeagueNumber))
                    all.emplace_back(row).League = league.LeagueNumber;
    }
    rows = std::move(all);
}

// From here on it is worth the same to everybody, whatever his own league: what a window shows and what the game server
// pays is the amount of the same row.
static void Settle(const LeaguesParameters& leagues, ResourcesParameter& reward, int league) {
    // The amount has to be taken before the wins are cleared. Afterwards the row reads as a fixed
    // amount, so settling it again changes nothing.
    reward.Amount = leagues.GetAmount(reward, league);
    reward.Wins = 0;
}

void LeaguesParameters::Fill(std::vector<LeagueResourceParameter>& rows) const {
    // Rows must be spread first, since wins can't be priced without a real league number.
    AddEveryLeague(rows);
    for (auto& row : rows) Settle(*this, row, row.League);
}

void LeaguesParameters::Fill(std::vector<ConditionResourcesParam>& rows) const {
    AddEveryLeague(rows);
    for (auto& row : rows)
        for (auto& reward : row.Rewards) Settle(*this, reward, row.League);
}

// Unlike the other two, this keeps the amounts unrounded: daily login multiplies them by a day's
// factor and rounds only then.
void LeaguesParameters::Fill(std::vector<BaseRewardsParams>& rows) const {
    AddEveryLeague(rows);
    for (auto& row : rows)
        for (auto& reward : row.Rewards)
            if (const float wins = std::exchange(reward.Wins, 0.f); wins != 0)
                reward.Amount = GetWins(reward.ResourceType(), wins, row.League);
}

// A row's place is the last one it covers. With places 1, 3 and 10 and a final row, indexes 0 to 3
// give "1", "2-3", "4-10" and "10+"; the final row's own place isn't read.
std::string SeasonsParams::GetPlaceRangeByIndex(int index) const {
    const auto place = [&](int row) { return Entry(Prize.Resources, row).Place; };
    const int last = static_cast<int>(Prize.Resources.size()) - 1;
    if (index <= 0) return ToStringNumber(place(0));
    if (index >= last) return ToStringNumber(place(last - 1)) + "+";
    return ToStringNumber(place(index - 1) + 1) + "-" + ToStringNumber(place(index));
}

const LeagueResourceParameter* MarathonThresholdParam::GetCurrentLeagueReward(int league) const {
    return FindRow(Rewards, &LeagueResourceParameter::League, league);
}

const MarathonParam* MarathonParams::GetParamById(int id) const { return FindRow(Marathons, &MarathonParam::Id, id); }

}  // namespace tables
