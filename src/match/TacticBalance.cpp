#include "match/TacticBalance.h"

#include "app/Game.h"
#include "base/Log.h"
#include "tables/Parameters.h"

#include <cmath>

namespace client {

namespace {
using Power = tables::PowerForTactics;

// Empty when the eleven stands in no standard scheme.
std::string SchemeOf(const engine::Order& team) {
    std::vector<int> positions;
    for (const auto& footballer : team.FirstTeam)
        positions.push_back(
            static_cast<int>(engine::Position::GetPrimaryPosition(footballer->CurrentPositionOnField())));
    std::ranges::sort(positions);
    std::string text;
    for (const int position : positions) text += vamra::Position_Name(position);
    const std::string* name = Game::Parameters().AutoSchemeParams.NameByStringPositions(text);
    return name ? *name : std::string();
}

// "TECH_SHORT"; a style that there isn't stands as its number.
std::string StylesOf(const engine::Tactic& tactic) {
    static const std::map<int, std::string> NAMES = {{200, "SHORT"}, {300, "MID"},   {400, "LONG"},
                                                     {500, "TECH"},  {600, "COMBO"}, {700, "SHOOT"}};
    const auto name = [](int style) { return NAMES.contains(style) ? NAMES.at(style) : std::to_string(style); };
    return name(static_cast<int>(tactic.GameStyle)) + "_" + name(static_cast<int>(tactic.PassStyle));
}

int Missing(const std::string& text) {
    Log(LogLevel::Exception, text);
    return 0;
}

int ValueOf(const Power::Values& values, const std::string& key, const std::string& complaint) {
    const auto found = values.find(key);
    return found == values.end() ? Missing(complaint + " " + key) : found->second;
}

int AgainstScheme(const Power& power, const std::string& enemyScheme, const std::string& key) {
    if (enemyScheme.empty()) return power.OtherFormation;
    const auto row = power.EnemyFormation.find(enemyScheme);
    if (row == power.EnemyFormation.end()) return Missing("EnemyFormation not found for " + enemyScheme);
    return ValueOf(row->second, key, "Can't find in EnemyFormation for " + enemyScheme);
}

int AgainstTactic(const Power& power, const std::string& enemyTactic, const std::string& scheme,
                  const std::string& tactic) {
    const auto row = power.EnemyTactic.find(enemyTactic);
    if (row == power.EnemyTactic.end()) return Missing("EnemyTactic not found for " + enemyTactic);
    if (scheme.empty()) return -power.OtherFormation;
    return ValueOf(row->second, scheme + "_" + tactic, "Can't find in EnemyTactic for " + scheme);
}

// In single precision, halves to the even number.
int Scaled(int value, float factor) { return static_cast<int>(std::nearbyint(static_cast<float>(value) * factor)); }
}  // namespace

void CalcBalance(engine::Order& team, const engine::Order& opponent) {
    const Power& power = Game::Parameters().PowerForTactics;
    const std::string scheme = SchemeOf(team), tactic = power.TacticName(team.Tactic.GeneralTactic);
    const std::string play = tactic + "_" + StylesOf(team.Tactic);

    const std::string key = scheme + "_" + play + (team.Tactic.Pressing ? "_1" : "_0");
    const int delta =
        scheme.empty() ? -power.OtherFormation : ValueOf(power.Deltas, key, "Can't find Deltas for " + scheme);
    team.FormationMod = Scaled(delta, power.DeltaCoeff);

    int bonus = AgainstScheme(power, SchemeOf(opponent), play);
    bonus += AgainstTactic(power, power.TacticName(opponent.Tactic.GeneralTactic), scheme, tactic);
    team.TacticBonus = Scaled(bonus, power.BonusCoeff);
}

void UpdateBalance(engine::MatchOrder& order) {
    CalcBalance(order.OrderHome(), order.OrderGuest());
    CalcBalance(order.OrderGuest(), order.OrderHome());
}

void UpdateBalance(engine::MatchOrder& order, const Bonuses& stored) {
    order.OrderHome().FormationMod = stored.HomeFormationMod;
    order.OrderGuest().FormationMod = stored.GuestFormationMod;
    order.OrderHome().TacticBonus = stored.HomeTacticBonus;
    order.OrderGuest().TacticBonus = stored.GuestTacticBonus;
}

}  // namespace client
