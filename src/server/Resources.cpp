#include "server/Resources.h"

#include "server/Quests.h"
#include "server/Tutorial.h"

namespace server {

namespace {
// Where a resource is kept; the fields are of two sizes.
template <class Use>
int64_t With(Request& request, vamra::ResourceType type, Use use) {
    vamra::ClubInfo& info = request.info;
    vamra::ProfilePvPLeague& league = *request.details.mutable_pvp_league();
#define FIELD(record, name) use(record.name(), [&](int64_t amount) { record.set_##name(amount); })
    switch (type) {
        case vamra::MONEY:
            return FIELD(info, money);
        case vamra::XP:
            return FIELD(info, xp);
        case vamra::BOOSTERS:
            return FIELD(info, boosters);
        case vamra::PRO_POINTS:
            return FIELD(info, pro_points);
        case vamra::VIP_POINTS:
            return FIELD(info, vip_points);
        case vamra::PVP_RATING:
            return FIELD(league, points);
        case vamra::MANAGER_XP:
            return FIELD(info, manager_xp);
        case vamra::ELO:
            return FIELD(league, elo);
        case vamra::MEDKIT:
            return FIELD((*info.mutable_medkit()), count);
        case vamra::RARE_CONTRACT:
            return FIELD(info, rare_contracts);
        case vamra::UNIQUE_CONTRACT:
            return FIELD(info, unique_contracts);
        case vamra::LEGENDARY_CONTRACT:
            return FIELD(info, legendary_contracts);
        case vamra::SUPERIOR_CONTRACT:
            return FIELD(info, superior_contracts);
        case vamra::TICKET:
            return FIELD(info, tickets);
        default:
            return 0;
    }
#undef FIELD
}

int ShortageCode(vamra::ResourceType type) {
    switch (type) {
        case vamra::BOOSTERS:
            return vamra::NOT_ENOUGH_BOOSTERS;
        case vamra::XP:
            return vamra::LOW_XP;
        default:
            return vamra::NOT_ENOUGH_MONEY;
    }
}

// As the client counts: experience is lost on the last level, but not what is left over on reaching it.
void RaiseLevels(Request& request) {
    vamra::ClubInfo& info = request.info;
    const auto* level = request.tables.ManagerProgress.GetManagerLevelParm(info.manager_level());
    if (level && level->Experience == tables::ManagerProgress::NEVER) info.set_manager_xp(0);
    while (level && info.manager_xp() >= level->Experience) {
        info.set_manager_xp(info.manager_xp() - level->Experience);
        info.set_manager_level(info.manager_level() + 1);
        level = request.tables.ManagerProgress.GetManagerLevelParm(info.manager_level());
    }
}
}  // namespace

int64_t Amount(Request& request, vamra::ResourceType type) {
    return With(request, type, [](int64_t amount, const auto&) { return amount; });
}

vamra::ResourceUpdate Change(Request& request, vamra::ResourceType type, int64_t delta) {
    vamra::ResourceUpdate update;
    update.set_type(type);
    update.set_delta(delta);
    update.set_actual_amount(With(request, type, [&](int64_t amount, const auto& set) {
        if (amount + delta < 0) throw Refusal(ShortageCode(type), "not enough of resource " + std::to_string(type));
        set(amount + delta);
        return amount + delta;
    }));
    if (type == vamra::MANAGER_XP) RaiseLevels(request);
    if (type == vamra::BOOSTERS && delta < 0) Count(request, tables::Action::BoosterSpent, -delta);
    return update;
}

// Whole seconds, rounded down: never more than the client has shown.
vamra::ResourceUpdate PayToSkip(Request& request, int64_t end) {
    if (TakeFreeSkip(request)) return Change(request, vamra::BOOSTERS, 0);
    const int64_t seconds = (end - request.now) / 1000;
    return Change(request, vamra::BOOSTERS, -request.tables.GlobalParams.GetBoostCost(static_cast<float>(seconds)));
}

}  // namespace server
