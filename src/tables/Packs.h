#pragma once

#include "tables/Prizes.h"

namespace tables {

struct AchievementPackInfo {
    int Id = 0;
    int Count = 0;  // Collected achievements, from the first one on, at which it is earned.

    void Describe(auto& d) { d("Id", Id)("Count", Count); }
};

struct ShopPack : Pack {
    std::string AliasHeader, AliasDescription, AddText;
    bool ExactParam = false;  // Shown footballer by footballer.
    std::string PrefabName, PackIcon;
    int64_t BoosterPrice = 0;
    int ViewPosition = 0;
    bool IsRandomRarity = false;
    std::string UIStyle = "Default";

    bool ShowPosition() const { return ViewPosition >= 1 && !Prize.Positions.Order.empty(); }
    std::string PackIconSprite() const { return PackIcon + ".png"; }

    void Describe(auto& d) {
        Pack::Describe(d);
        d("AliasHeader", AliasHeader)("AliasDescription", AliasDescription)("AddText", AddText);
        d("ExactParam", ExactParam)("PrefabName", PrefabName)("PackIcon", PackIcon)("BoosterPrice", BoosterPrice);
        d("ViewPosition", ViewPosition)("IsRandomRarity", IsRandomRarity)("UIStyle", UIStyle);
    }
};

// A chest that a league win can bring; its rarity is the id less 4.
struct SponsorPack : Pack {
    std::vector<std::string> Type;  // The names that such a pack can have.
    int64_t Timer = 0;              // Seconds that opening takes.

    void Describe(auto& d) {
        Pack::Describe(d);
        d("Type", Type)("Timer", Timer);
    }
};

struct ManagerPack : ShopPack {
    PackReward GetReward(int, int managerLevel) const override {
        return Split(Prize.GetRewardsForManagerLevel(managerLevel));
    }
};

struct PacksParameters {
    std::vector<int> CapContracts;  // By rarity: so many contracts sign one footballer.
    std::vector<AchievementPackInfo> AchievPackQueue;
    std::vector<ShopPack> ShopPacks;
    std::vector<SponsorPack> SponsorPacks;
    tables::ManagerPack ManagerPack;

    const ShopPack* GetShopPack(int id) const;
    const SponsorPack* GetSponsorPack(int id) const;
    int GetContractCap(vamra::ResourceType contract) const;  // 0 for what is no contract.

    // The achievement pack at an index of the queue, and how many achievements it takes after the one before. Beyond
    // the end the last one counts.
    AchievementPackInfo GetCurrentAchievPackInfo(int index) const;
    int GetCurrentAchievPackMaxCount(int index) const;

    void Join(const PlayersGenerationParameters& generation, const PlayersProgress& progress);

    void Describe(auto& d) {
        d("CapContracts", CapContracts)("AchievPackQueue", AchievPackQueue)("ShopPacks", ShopPacks);
        d("SponsorPacks", SponsorPacks)("ManagerPack", ManagerPack);
    }

private:
    const PlayersProgress* _progress = nullptr;
};

}  // namespace tables
