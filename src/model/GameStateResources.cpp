#include "app/Game.h"
#include "base/Log.h"
#include "base/Text.h"
#include "model/EventManager.h"
#include "model/GameState.h"
#include "model/VipRanks.h"
#include "protocol/Records.h"
#include "tables/Parameters.h"

namespace client {

void GameState::OnServerOkResponse(const protocol::Record& answer) {
    for (const auto* update : protocol::ResourceUpdates(answer)) UpdateResource(*update);
}

void GameState::UpdateResource(const vamra::ResourceUpdate& update) {
    const int64_t amount = update.actual_amount();
    Log(LogLevel::Info, Format("ResourceUpdate  Type = {0}, ActualAmount = {1}, Delta = {2}",
                               vamra::ResourceType_Name(update.type()), amount, update.delta()));
    if (!Game::DetailedProfile()) return;

    vamra::ClubInfo& club = Game::ClubInfo();
    vamra::ProfilePvPLeague& league = *Game::DetailedProfile()->mutable_pvp_league();
    const auto count = static_cast<int32_t>(amount);
    switch (update.type()) {
        case vamra::MONEY:
            club.set_money(amount);
            return EventManager::CallEvent(InGameEvent::MoneyCountChange);
        case vamra::XP:
            club.set_xp(amount);
            return EventManager::CallEvent(InGameEvent::XpCountChange);
        case vamra::BOOSTERS:
            club.set_boosters(amount);
            return EventManager::CallEvent(InGameEvent::BoostCountChange);
        case vamra::PRO_POINTS:
            club.set_pro_points(amount);
            return EventManager::CallEvent(InGameEvent::UnionPointsCountChange);
        case vamra::VIP_POINTS:
            return VipRank().AddPoints(update.delta());
        case vamra::PVP_RATING:
            league.set_points(count);
            return EventManager::CallEvent(InGameEvent::PvpRatingCountChange);
        case vamra::MANAGER_XP:
            return AddManagerExperience(update.delta());
        case vamra::ELO:
            league.set_elo(count);
            return EventManager::CallEvent(InGameEvent::EloChange);
        case vamra::MEDKIT:
            club.mutable_medkit()->set_count(count);
            return EventManager::CallEvent(InGameEvent::MedKitChange);
        case vamra::RARE_CONTRACT:
            club.set_rare_contracts(count);
            return EventManager::CallEvent(InGameEvent::ContractsCountChange, update.type());
        case vamra::UNIQUE_CONTRACT:
            club.set_unique_contracts(count);
            return EventManager::CallEvent(InGameEvent::ContractsCountChange, update.type());
        case vamra::LEGENDARY_CONTRACT:
            club.set_legendary_contracts(count);
            return EventManager::CallEvent(InGameEvent::ContractsCountChange, update.type());
        case vamra::SUPERIOR_CONTRACT:
            club.set_superior_contracts(count);
            return EventManager::CallEvent(InGameEvent::ContractsCountChange, update.type());
        case vamra::TICKET:
            club.set_tickets(count);
            return EventManager::CallEvent(InGameEvent::TicketCountChange);
        default:
            return;  // The club keeps no count of it.
    }
}

void GameState::AddManagerExperience(int64_t experience) {
    vamra::ClubInfo& club = Game::ClubInfo();
    const auto& progress = Game::Parameters().ManagerProgress;
    const int before = club.manager_level();
    const auto* level = progress.GetManagerLevelParm(before);

    int64_t total = club.manager_xp() + experience;
    if (level && level->Experience == progress.NEVER) total = 0;  // Nothing is left to reach.
    while (level && total >= level->Experience) {
        total -= level->Experience;
        club.set_manager_level(club.manager_level() + 1);
        level = progress.GetManagerLevelParm(club.manager_level());
    }
    club.set_manager_xp(total);

    if (club.manager_level() != before) EventManager::CallEvent(InGameEvent::ManagerLevelChange);
    EventManager::CallEvent(InGameEvent::ManagerXpCountChange);
}

int64_t GameState::GetResourceCount(vamra::ResourceType type) const {
    if (!Game::DetailedProfile()) return 0;
    const vamra::ClubInfo& club = Game::ClubInfo();
    const vamra::ProfilePvPLeague& league = Game::DetailedProfile()->pvp_league();
    switch (type) {
        case vamra::MONEY:
            return club.money();
        case vamra::XP:
            return club.xp();
        case vamra::BOOSTERS:
            return club.boosters();
        case vamra::PRO_POINTS:
            return club.pro_points();
        case vamra::PVP_RATING:
            return league.points();
        case vamra::MANAGER_XP:
            return club.manager_xp();
        case vamra::ELO:
            return league.elo();
        case vamra::MEDKIT:
            return club.medkit().count();
        case vamra::RARE_CONTRACT:
            return club.rare_contracts();
        case vamra::UNIQUE_CONTRACT:
            return club.unique_contracts();
        case vamra::LEGENDARY_CONTRACT:
            return club.legendary_contracts();
        case vamra::SUPERIOR_CONTRACT:
            return club.superior_contracts();
        case vamra::TICKET:
            return club.tickets();
        default:
            return 0;
    }
}

}  // namespace client
