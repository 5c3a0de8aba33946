#include "protocol/ClubResources.h"

#include "base/Log.h"

#include <resource.pb.h>
#include <vamra.pb.h>

#include <algorithm>

namespace protocol {

using namespace vamra;

namespace {
template <auto GET, auto SET>
constexpr ResourceFields InClub(ResourceType type) {
    return {type, [](const DetailedProfile& details) -> int64_t { return (details.club_info().*GET)(); },
            [](DetailedProfile& details, int64_t amount) {
                (details.mutable_club_info()->*SET)(static_cast<decltype((details.club_info().*GET)())>(amount));
            },
            nullptr, nullptr};
}
template <auto GET, auto SET>
constexpr ResourceFields InLeague(ResourceType type) {
    return {type, [](const DetailedProfile& details) -> int64_t { return (details.pvp_league().*GET)(); },
            [](DetailedProfile& details, int64_t amount) {
                (details.mutable_pvp_league()->*SET)(static_cast<int32_t>(amount));
            },
            nullptr, nullptr};
}
template <auto FIELD>
constexpr ResourceFields Rewarded(ResourceFields fields) {
    fields.inReward = [](Reward& reward) { return (reward.*FIELD)(); };
    return fields;
}
template <auto FIELD>
constexpr ResourceFields Asked(ResourceFields fields) {
    fields.askedFor = [](const DebugResources& asked) -> int64_t { return (asked.*FIELD)(); };
    return fields;
}

using C = ClubInfo;
using R = Reward;
using D = DebugResources;
constexpr ResourceFields RESOURCES[] = {
    Asked<&D::money>(Rewarded<&R::mutable_money>(InClub<&C::money, &C::set_money>(MONEY))),
    Asked<&D::xp>(Rewarded<&R::mutable_xp>(InClub<&C::xp, &C::set_xp>(XP))),
    Asked<&D::boosters>(Rewarded<&R::mutable_boosters>(InClub<&C::boosters, &C::set_boosters>(BOOSTERS))),
    Asked<&D::pro_points>(Rewarded<&R::mutable_pro_points>(InClub<&C::pro_points, &C::set_pro_points>(PRO_POINTS))),
    Rewarded<&R::mutable_vip_points>(InClub<&C::vip_points, &C::set_vip_points>(VIP_POINTS)),
    Rewarded<&R::mutable_manager_xp>(InClub<&C::manager_xp, &C::set_manager_xp>(MANAGER_XP)),
    Asked<&D::rare_contracts>(
        Rewarded<&R::mutable_rare_contracts>(InClub<&C::rare_contracts, &C::set_rare_contracts>(RARE_CONTRACT))),
    Asked<&D::unique_contracts>(Rewarded<&R::mutable_unique_contracts>(
        InClub<&C::unique_contracts, &C::set_unique_contracts>(UNIQUE_CONTRACT))),
    Asked<&D::legendary_contracts>(Rewarded<&R::mutable_legendary_contracts>(
        InClub<&C::legendary_contracts, &C::set_legendary_contracts>(LEGENDARY_CONTRACT))),
    Asked<&D::superior_contracts>(Rewarded<&R::mutable_superior_contracts>(
        InClub<&C::superior_contracts, &C::set_superior_contracts>(SUPERIOR_CONTRACT))),
    Asked<&D::tickets>(Rewarded<&R::mutable_tickets>(InClub<&C::tickets, &C::set_tickets>(TICKET))),
    {MEDKIT, [](const DetailedProfile& details) -> int64_t { return details.club_info().medkit().count(); },
     [](DetailedProfile& details, int64_t amount) {
         details.mutable_club_info()->mutable_medkit()->set_count(static_cast<int32_t>(amount));
     },
     nullptr, [](const D& asked) -> int64_t { return asked.medkit(); }},
    Asked<&D::rating_points>(InLeague<&ProfilePvPLeague::points, &ProfilePvPLeague::set_points>(PVP_RATING)),
    InLeague<&ProfilePvPLeague::elo, &ProfilePvPLeague::set_elo>(ELO),
};
}  // namespace

std::span<const ResourceFields> AllResources() { return RESOURCES; }

const ResourceFields* FieldsOf(ResourceType type) {
    const auto row = std::ranges::find(RESOURCES, type, &ResourceFields::type);
    return row == std::end(RESOURCES) ? nullptr : row;
}

int64_t GetResource(const DetailedProfile& details, ResourceType type) {
    const ResourceFields* fields = FieldsOf(type);
    return fields ? fields->get(details) : 0;
}

void SetResource(DetailedProfile& details, ResourceType type, int64_t amount) {
    if (const ResourceFields* fields = FieldsOf(type)) return fields->set(details, amount);
    if (type != ULTIMATE_CONTRACT)
        base::Log(base::LogLevel::Error, "No club keeps the resource " + ResourceType_Name(type));
}

}  // namespace protocol
