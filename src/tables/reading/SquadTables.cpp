#include "tables/reading/TableLoader.h"

namespace tables {

void ReadSquadTables(Parameters& tables, const TableLoader& load) {
    load(tables.MasterClassParameters, "masterClass");
    load(tables.PlayersProgress, "playersProgress");
    load(tables.PlayersGenerationParams, "playersGeneration");
    load(tables.MedKitParams, "medkit");
    load(tables.NamesParams, "names");
    load(tables.PowerForTactics, "powerForTactics");
    load(tables.AutoSchemeParams, "standartSchemes");
    if (std::erase_if(tables.AutoSchemeParams.Schemes, [](const Scheme& scheme) { return scheme.Positions.empty(); }))
        tables.problems.push_back("standartSchemes.json: Schemes: one without positions is left out");
}

}  // namespace tables
