#include "tables/Tactics.h"

#include "base/Log.h"
#include "tables/Rows.h"

namespace tables {

void Scheme::AfterReading() {
    StringPositions.clear();
    for (const auto position : Positions) StringPositions += vamra::Position_Name(position);
}

const std::string* AutoSchemeParams::NameByStringPositions(std::string_view positions) const {
    const Scheme* scheme = FindRow(Schemes, &Scheme::StringPositions, positions);
    return scheme ? &scheme->Name : nullptr;
}

std::string PowerForTactics::TacticName(int tactic) const {
    for (const TacticRange& row : Tactics)
        if (row.Range.size() == 2 && row.Range[0] <= tactic && tactic <= row.Range[1]) return row.Name;
    base::Log(base::LogLevel::Error, "Cant find tactic name for " + std::to_string(tactic));
    return {};
}

}  // namespace tables
