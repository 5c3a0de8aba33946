/*
 * Converts between boosters and other resources by ratios that say how many boosters one unit
 * costs in a league. GetCountBooster multiplies by the ratio and GetCurrentAmount divides by it,
 * both through GetRatio.
 */
#include "tables/ResourcePrices.h"

#include "base/Log.h"
#include "tables/Rounding.h"
#include "tables/Rows.h"

#include <cmath>
#include <limits>

namespace tables {

float ResourcePrice::GetRatio(vamra::ResourceType type, int league) const {
    switch (type) {
        case vamra::MONEY:
            return Entry(BoostersForOneGold.Leagues, league);
        case vamra::XP:
            return Entry(BoostersForOneExp.Leagues, league);
        case vamra::PRO_POINTS:
            return Entry(BoostersForOneUnionPoint.Leagues, league);
        case vamra::MEDKIT:
            return Entry(BoostersForOneMedkit.Leagues, league);
        case vamra::TICKET:
            return Entry(BoostersForOneTicket.Leagues, league);
        default:
            base::Log(base::LogLevel::Error, "Wrong resource type : [" + NameOf(type) + "]");
            // With this value a positive count costs 1 booster, and a pack falls back to the
            // smallest amount.
            return std::numeric_limits<float>::lowest();
    }
}

int64_t ResourcePrice::GetCountBooster(vamra::ResourceType type, int64_t resourceCount, int league) const {
    // Rounds down: 25 units at 0.3 make 7.5, so 7 boosters, and never fewer than 1.
    const float boosters = std::floor(GetRatio(type, league) * static_cast<float>(resourceCount));
    return boosters > 1 ? static_cast<int64_t>(boosters) : 1;
}

vamra::ResourceType ResourcePackParam::ResourceType() const {
    auto type = vamra::UNDEFINED_RESOURCE_TYPE;
    FromText(Type, type);
    return type;
}

int64_t ResourcePackParam::GetCurrentAmount(const ResourcePrice& prices, int league) const {
    const float ratio = prices.GetRatio(ResourceType(), league);
    // An Amount of 100 at 0.3 gives 333; the test avoids dividing by 0.
    const float amount = ratio > 0 ? std::trunc(static_cast<float>(Amount) / ratio) : 0;
    return RoundUpToFirstDigits(std::max(amount, 1.f), 2);
}

}  // namespace tables
