/*
 * Finds promo items and events by id and the key of an offer wall. An item's Pack is null until
 * Join has run.
 */
#include "tables/Promo.h"

#include "tables/Rows.h"

namespace tables {

const StarterPackItemParam* PromoParameters::GetStarterPackItemParam(int promoPackId) const {
    return FindRow(Promo.StarterPack.Items, &StarterPackItemParam::PromoPackID, promoPackId);
}

const EventSettingsParams* PromoParameters::GetEventSettings(int eventId) const {
    return FindRow(Promo.StarterPack.EventSettings, &EventSettingsParams::ID, eventId);
}

void PromoParameters::Join(const PacksParameters& packs) {
    for (auto& item : Promo.StarterPack.Items) item.Pack = packs.GetShopPack(item.PackId);
}

// The first key that matches all three values wins; without one the result is an empty string.
std::string AdsParams::GetKey(std::string_view name, std::string_view branch, std::string_view platform) const {
    for (const OfferwallParam& wall : Offerwalls)
        for (const KeyParam& key : wall.Keys)
            if (wall.Name == name && key.Branch == branch && key.Platform == platform) return key.Key;
    return {};
}

}  // namespace tables
