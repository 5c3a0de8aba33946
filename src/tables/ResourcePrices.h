#pragma once

#include "tables/Rewards.h"

namespace tables {

struct BoostersForOne {
    std::vector<float> Leagues;

    void Describe(auto& d) { d("Leagues", Leagues); }
};

// What one unit of a resource costs in boosters, by league.
struct ResourcePrice {
    BoostersForOne BoostersForOneGold, BoostersForOneExp, BoostersForOneUnionPoint, BoostersForOneMedkit,
        BoostersForOneTicket;

    float GetRatio(vamra::ResourceType type, int league) const;  // The lowest float, and an error, for the others.
    int64_t GetCountBooster(vamra::ResourceType type, int64_t resourceCount, int league) const;

    void Describe(auto& d) {
        d("BoostersForOneGold", BoostersForOneGold)("BoostersForOneExp", BoostersForOneExp);
        d("BoostersForOneUnionPoint", BoostersForOneUnionPoint)("BoostersForOneMedkit", BoostersForOneMedkit);
        d("BoostersForOneTicket", BoostersForOneTicket);
    }
};

struct ResourcePackParam {
    int Id = 0;
    std::string Image, Type;
    int64_t Amount = 0;  // Worth in boosters; what it gives follows from the league's price.
    std::string Label;
    int64_t Price = 0;

    vamra::ResourceType ResourceType() const;
    int64_t GetCurrentAmount(const ResourcePrice& prices, int league) const;

    void Describe(auto& d) {
        d("Id", Id)("Image", Image)("Type", Type)("Amount", Amount)("Label", Label)("Price", Price);
    }
};

struct ResourcePacksParameters {
    std::vector<ResourcePackParam> ResourcePacks;

    void Describe(auto& d) { d("ResourcePacks", ResourcePacks); }
};

}  // namespace tables
