/*
 * Turns the text of a reward row into a resource type and a range; fewer than two numbers give the
 * empty range.
 */
#include "tables/Rewards.h"

namespace tables {

vamra::ResourceType RewardRow::ResourceType() const {
    auto type = vamra::UNDEFINED_RESOURCE_TYPE;
    FromText(Type, type);
    return type;
}

bool RewardRow::IsResourceType() const {
    vamra::ResourceType type;
    return FromText(Type, type);
}

Range RewardRow::ResourceRange() const {
    return Range.size() < 2 ? tables::Range{} : tables::Range{Range[0], Range[1]};
}

}  // namespace tables
