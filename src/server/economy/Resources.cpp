/*
 * Changes the club's resources in one place, Change, which refuses a shortage and sets off what
 * follows from a change: levels from manager experience, a deed from spent boosters. PayToSkip is
 * built on it.
 */
#include "server/economy/Resources.h"

#include "protocol/ClubResources.h"
#include "server/Tutorial.h"
#include "server/economy/Quests.h"

namespace server {

namespace {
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
}  // namespace

int64_t Amount(Request& request, vamra::ResourceType type) { return protocol::GetResource(request.details, type); }

vamra::ResourceUpdate Change(Request& request, vamra::ResourceType type, int64_t delta) {
    const int64_t amount = Amount(request, type) + delta;
    // Thrown before anything is stored, so a refusal leaves the amount as it was.
    if (amount < 0) throw Refusal(ShortageCode(type), "not enough of resource " + std::to_string(type));
    protocol::SetResource(request.details, type, amount);
    vamra::ResourceUpdate update;
    update.set_type(type);
    update.set_delta(delta);
    update.set_actual_amount(Amount(request, type));
    if (type == vamra::MANAGER_XP) request.tables.ManagerProgress.RaiseLevels(request.info);
    // A delta of -5 notes 5 boosters, which quests and VIP points read later.
    if (type == vamra::BOOSTERS && delta < 0) Count(request, tables::Action::BoosterSpent, -delta);
    return update;
}

// Whole seconds, rounded down: never more than the client has shown.
vamra::ResourceUpdate PayToSkip(Request& request, int64_t end) {
    // A free skip still answers with an update, of 0 boosters, and notes no spending.
    if (TakeFreeSkip(request)) return Change(request, vamra::BOOSTERS, 0);
    // With 90,500 ms left, 90 seconds are paid.
    const int64_t seconds = (end - request.now) / 1000;
    return Change(request, vamra::BOOSTERS, -request.tables.GlobalParams.GetBoostCost(static_cast<float>(seconds)));
}

}  // namespace server
