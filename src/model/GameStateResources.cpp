/*
 * Brings the server's resource updates into the loaded profile and tells the windows.
 * OnServerOkResponse passes each update of an answer to UpdateResource, which stores the amount
 * and then raises the matching event, while VIP points and manager XP take ways of their own.
 * GetResourceCount reads from the same profile, so a listener already finds the new amount there.
 */
#include "app/EventManager.h"
#include "app/Game.h"
#include "base/Log.h"
#include "base/Text.h"
#include "model/GameState.h"
#include "model/VipRanks.h"
#include "protocol/ClubResources.h"
#include "protocol/Records.h"
#include "tables/Parameters.h"

namespace client {

namespace {
// What windows hear when the amount of a resource has changed.
const std::map<vamra::ResourceType, InGameEvent> CHANGE_EVENTS = {
    {vamra::MONEY, InGameEvent::MoneyCountChange},
    {vamra::XP, InGameEvent::XpCountChange},
    {vamra::BOOSTERS, InGameEvent::BoostCountChange},
    {vamra::PRO_POINTS, InGameEvent::UnionPointsCountChange},
    {vamra::PVP_RATING, InGameEvent::PvpRatingCountChange},
    {vamra::ELO, InGameEvent::EloChange},
    {vamra::MEDKIT, InGameEvent::MedKitChange},
    {vamra::RARE_CONTRACT, InGameEvent::ContractsCountChange},
    {vamra::UNIQUE_CONTRACT, InGameEvent::ContractsCountChange},
    {vamra::LEGENDARY_CONTRACT, InGameEvent::ContractsCountChange},
    {vamra::SUPERIOR_CONTRACT, InGameEvent::ContractsCountChange},
    {vamra::TICKET, InGameEvent::TicketCountChange},
};
}  // namespace

void GameState::OnServerOkResponse(const protocol::Record& answer) {
    for (const auto* update : protocol::ResourceUpdates(answer)) UpdateResource(*update);
}

void GameState::UpdateResource(const vamra::ResourceUpdate& update) {
    const vamra::ResourceType type = update.type();
    Log(LogLevel::Info, Format("ResourceUpdate  Type = {0}, ActualAmount = {1}, Delta = {2}",
                               vamra::ResourceType_Name(type), update.actual_amount(), update.delta()));
    // Before a profile is loaded there is nothing to write to: the update is logged and dropped.
    if (!Game::DetailedProfile()) return;
    // These two go by the delta, the rest by the actual amount. The same manager XP update given
    // twice therefore counts twice, while an amount set twice stays the same.
    if (type == vamra::VIP_POINTS) return VipRank().AddPoints(update.delta());
    if (type == vamra::MANAGER_XP) return AddManagerExperience(update.delta());
    if (!protocol::FieldsOf(type)) return;

    protocol::SetResource(*Game::DetailedProfile(), type, update.actual_amount());
    const auto event = CHANGE_EVENTS.find(type);
    // A resource without an event is stored all the same, but silently.
    if (event == CHANGE_EVENTS.end()) return;
    // The kinds of contract share one event, so the type goes along as its argument; the other
    // events carry an empty one.
    EventManager::CallEvent(event->second,
                            event->second == InGameEvent::ContractsCountChange ? std::any(type) : std::any());
}

void GameState::AddManagerExperience(int64_t experience) {
    vamra::ClubInfo& club = Game::ClubInfo();
    const int before = club.manager_level();
    club.set_manager_xp(club.manager_xp() + experience);
    Game::Parameters().ManagerProgress.RaiseLevels(club);
    if (club.manager_level() != before) {
        // Only the first level is kept until somebody clears it: a rise from 5 to 6 and then to 7
        // leaves 5. It is set before the event, so that listeners can read it.
        if (!LevelBeforeRise) LevelBeforeRise = before;
        EventManager::CallEvent(InGameEvent::ManagerLevelChange);
    }
    EventManager::CallEvent(InGameEvent::ManagerXpCountChange);
}

int64_t GameState::GetResourceCount(vamra::ResourceType type) const {
    // VIP points are counted by their ranks: the profile has only those of the login.
    if (!Game::DetailedProfile() || type == vamra::VIP_POINTS) return 0;
    return protocol::GetResource(*Game::DetailedProfile(), type);
}

}  // namespace client
