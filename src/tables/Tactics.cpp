/*
 * Completes the formation and tactics tables after they are read, and answers lookups by positions
 * or tactic number. Formations get a text key joined from their positions, by which their names
 * are found. The maps of tactic values are filled from the short lists of fits, under keys joined
 * with underscores.
 */
#include "tables/Tactics.h"

#include "base/Log.h"
#include "tables/Rows.h"

namespace tables {

void Scheme::AfterReading() {
    StringPositions.clear();
    for (const auto position : Positions) StringPositions += vamra::Position_Name(position);
}

// Compares the whole text, so the same positions in another order are not found. It relies on the
// keys that Scheme::AfterReading builds.
const std::string* AutoSchemeParams::NameByStringPositions(std::string_view positions) const {
    const Scheme* scheme = FindRow(Schemes, &Scheme::StringPositions, positions);
    return scheme ? &scheme->Name : nullptr;
}

// Everything goes in with emplace, which leaves an existing key alone: values that the file spells
// out win over the sums.
void PowerForTactics::AfterReading() {
    static const std::vector<std::string> GAME_STYLES = {"TECH", "COMBO", "SHOOT"},
                                          PASS_STYLES = {"SHORT", "MID", "LONG"};
    const auto forAllStyles = [&](const TacticFit& fit, auto add) {
        for (size_t t = 0; t < Tactics.size(); ++t)
            for (size_t g = 0; g < GAME_STYLES.size(); ++g)
                for (size_t p = 0; p < PASS_STYLES.size(); ++p)
                    add(Tactics[t].Name + "_" + GAME_STYLES[g] + "_" + PASS_STYLES[p],
                        Entry(fit.Tactics, static_cast<int>(t)) + Entry(fit.GameStyles, static_cast<int>(g)) +
                            Entry(fit.PassStyles, static_cast<int>(p)));
    };
    for (const TacticFit& fit : Own) {
        forAllStyles(fit, [&](const std::string& styles, int value) {
            // The last part of the key is pressing, 0 or 1: with a sum of 5 and Pressing 2,
            // "..._0" holds 5 and "..._1" holds 7.
            Deltas.emplace(fit.Scheme + "_" + styles + "_0", value);
            Deltas.emplace(fit.Scheme + "_" + styles + "_1", value + fit.Pressing);
        });
        // The outer key is the enemy's, the inner one our formation and tactic, hence a pass for
        // each formation in Own.
        for (const auto& [enemy, values] : Duels)
            for (size_t t = 0; t < Tactics.size(); ++t)
                EnemyTactic[enemy].emplace(fit.Scheme + "_" + Tactics[t].Name, Entry(values, static_cast<int>(t)));
    }
    for (const TacticFit& fit : Enemy)
        forAllStyles(fit,
                     [&](const std::string& styles, int value) { EnemyFormation[fit.Scheme].emplace(styles, value); });
}

std::string PowerForTactics::TacticName(int tactic) const {
    for (const TacticRange& row : Tactics)
        if (row.Range.size() == 2 && row.Range[0] <= tactic && tactic <= row.Range[1]) return row.Name;
    base::Log(base::LogLevel::Error, "Cant find tactic name for " + std::to_string(tactic));
    return {};
}

}  // namespace tables
