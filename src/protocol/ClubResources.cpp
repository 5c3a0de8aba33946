#include "protocol/ClubResources.h"

#include <vamra.pb.h>

namespace protocol {

using namespace vamra;

int64_t GetResource(const DetailedProfile& details, ResourceType type) {
    const ClubInfo& club = details.club_info();
    switch (type) {
        case MONEY:
            return club.money();
        case XP:
            return club.xp();
        case BOOSTERS:
            return club.boosters();
        case PRO_POINTS:
            return club.pro_points();
        case VIP_POINTS:
            return club.vip_points();
        case MANAGER_XP:
            return club.manager_xp();
        case RARE_CONTRACT:
            return club.rare_contracts();
        case UNIQUE_CONTRACT:
            return club.unique_contracts();
        case LEGENDARY_CONTRACT:
            return club.legendary_contracts();
        case SUPERIOR_CONTRACT:
            return club.superior_contracts();
        case TICKET:
            return club.tickets();
        case MEDKIT:
            return club.medkit().count();
        case PVP_RATING:
            return details.pvp_league().points();
        case ELO:
            return details.pvp_league().elo();
        default:
            return 0;
    }
}

void SetResource(DetailedProfile& details, ResourceType type, int64_t amount) {
    ClubInfo& club = *details.mutable_club_info();
    const auto count = static_cast<int32_t>(amount);
    switch (type) {
        case MONEY:
            return club.set_money(amount);
        case XP:
            return club.set_xp(amount);
        case BOOSTERS:
            return club.set_boosters(amount);
        case PRO_POINTS:
            return club.set_pro_points(amount);
        case VIP_POINTS:
            return club.set_vip_points(amount);
        case MANAGER_XP:
            return club.set_manager_xp(amount);
        case RARE_CONTRACT:
            return club.set_rare_contracts(count);
        case UNIQUE_CONTRACT:
            return club.set_unique_contracts(count);
        case LEGENDARY_CONTRACT:
            return club.set_legendary_contracts(count);
        case SUPERIOR_CONTRACT:
            return club.set_superior_contracts(count);
        case TICKET:
            return club.set_tickets(count);
        case MEDKIT:
            return club.mutable_medkit()->set_count(count);
        case PVP_RATING:
            return details.mutable_pvp_league()->set_points(count);
        case ELO:
            return details.mutable_pvp_league()->set_elo(count);
        default:
            return;
    }
}

}  // namespace protocol
