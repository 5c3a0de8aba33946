#pragma once

#include "tables/Packs.h"
#include "tables/Times.h"

namespace tables {

struct EventSettingsParams {
    int ID = 0;
    std::string Banner, AliasBanner;

    // The game server's side: when its offers are on.
    Moment Start;
    int Days = 0, RepeatDays = 0;

    void Describe(auto& d) {
        d("ID", ID)("Banner", Banner)("AliasBanner", AliasBanner);
        d("Start", Start)("Days", Days)("RepeatDays", RepeatDays);
    }
};

struct StarterPackItemParam {
    int PromoPackID = 0, League = 0;
    float Value = 0;  // The advantage of the offer: 0.5 is shown as 50 %.
    std::string AliasBanner, Banner, RarityAlias, PerkAlias;
    std::string Label;               // Of the badge in the card's corner; empty for none.
    int SaleCount = 0, PackId = 0;   // Without a count it is never sold out.
    int Event = 0;                   // The game server offers it during this event, from its league on.
    const ShopPack* Pack = nullptr;  // The one with this id; found when the tables are joined.

    void Describe(auto& d) {
        d("PromoPackID", PromoPackID)("League", League)("Value", Value)("AliasBanner", AliasBanner)("Banner", Banner);
        d("RarityAlias", RarityAlias)("PerkAlias", PerkAlias)("SaleCount", SaleCount)("PackId", PackId);
        d("Label", Label)("Event", Event);
    }
};

struct StarterPackPromosParam {
    std::vector<EventSettingsParams> EventSettings;
    std::vector<StarterPackItemParam> Items;

    void Describe(auto& d) { d("EventSettings", EventSettings)("Items", Items); }
};
struct PromoParam {
    StarterPackPromosParam StarterPack;

    void Describe(auto& d) { d("StarterPack", StarterPack); }
};

struct PromoParameters {
    PromoParam Promo;

    const StarterPackItemParam* GetStarterPackItemParam(int promoPackId) const;
    const EventSettingsParams* GetEventSettings(int eventId) const;

    void Join(const PacksParameters& packs);

    void Describe(auto& d) { d("Promo", Promo); }
};

struct OldPlayersGiftParams {
    struct OldPlayersGiftOptionsParam {
        int RequiredLevel = 0;

        void Describe(auto& d) { d("RequiredLevel", RequiredLevel); }
    };
    OldPlayersGiftOptionsParam Options;

    void Describe(auto& d) { d("Options", Options); }
};

// The keys of walls with offers of others, by server branch and platform.
struct AdsParams {
    struct KeyParam {
        std::string Branch, Platform, Key;

        void Describe(auto& d) { d("Branch", Branch)("Platform", Platform)("Key", Key); }
    };
    struct OfferwallParam {
        std::string Name;
        std::vector<KeyParam> Keys;

        void Describe(auto& d) { d("Name", Name)("Keys", Keys); }
    };
    std::vector<OfferwallParam> Offerwalls;

    std::string GetKey(std::string_view name, std::string_view branch, std::string_view platform) const;

    void Describe(auto& d) { d("Offerwalls", Offerwalls); }
};

}  // namespace tables
