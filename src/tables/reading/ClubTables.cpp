/*
 * Fills the club's part of the parameters, handing the loader each member together with the name
 * of its table. The names follow no single spelling, as "vipranks", "TutorialSteps" and
 * "quality_presets" show, so they can't be derived from the members.
 */
#include "tables/reading/TableLoader.h"

namespace tables {

void ReadClubTables(Parameters& tables, const TableLoader& load) {
    load(tables.BuildingsParameters, "buildings");
    load(tables.ComplexesUpgradesParameters, "complexUpgrades");
    load(tables.ManagerProgress, "managerProgress");
    load(tables.ManagerRankParams, "managerRanks");
    load(tables.VipRankParams, "vipranks");
    load(tables.GlobalParams, "globalParameters");
    load(tables.CountriesParams, "countries");
    load(tables.PlayerKitsParams, "playersKits");
    load(tables.TutorData, "TutorialSteps");
    load(tables.NotificationsParams, "push");
    load(tables.QualityParams, "quality_presets");
    load(tables.ServerRules, "server");
}

}  // namespace tables
