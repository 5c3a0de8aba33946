#include "tables/reading/TableLoader.h"

namespace tables {

void ReadEconomyTables(Parameters& tables, const TableLoader& load) {
    load(tables.ResourcePrices, "resourcePrices");
    load(tables.PacksParameters, "packs");
    load(tables.ResourcePacksParameters, "resourcePacks");
    load(tables.PromoParams, "promo");
    load(tables.AdsParams, "ads");
    load(tables.SubscriptionParams, "subscriptions");
    load(tables.QuestsParams, "quests");
    load(tables.DailyLoginParams, "dailyLogin");
    load(tables.MarathonParams, "marathons");
    load(tables.OldPlayersGiftParams, "OldPlayersGift");
}

}  // namespace tables
