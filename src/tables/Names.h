#pragma once

#include <enum.pb.h>
#include <string>
#include <string_view>

// The tables name the protocol's values in their own spelling: "ProPoints", "MaxTalent". Positions keep theirs: "CF".
namespace vamra {
bool FromText(std::string_view text, ResourceType& value);
bool FromText(std::string_view text, BuildingBonusType& value);
bool FromText(std::string_view text, DailyRewardType& value);
bool FromText(std::string_view text, RaceType& value);
bool FromText(std::string_view text, PerkType& value);
bool FromText(std::string_view text, Position& value);  // Single positions only, in any case.
std::string ToText(ResourceType value);
std::string ToText(BuildingBonusType value);
std::string ToText(DailyRewardType value);
std::string ToText(RaceType value);
std::string ToText(PerkType value);
std::string ToText(Position value);
}  // namespace vamra

namespace tables {

// "ProPoints" for PRO_POINTS: also what icons and reward templates are called.
const std::string& NameOf(vamra::ResourceType type);

}  // namespace tables
