#include "model/competitions/WorldTournamentManager.h"

#include "app/Game.h"
#include "app/connection/ServerEventSystem.h"
#include "model/Formats.h"
#include "model/GameState.h"
#include "model/IMatchFlow.h"
#include "protocol/Values.h"
#include "tables/Parameters.h"

#include <tournament.pb.h>

namespace client {

WorldTournamentManager::WorldTournamentManager() {
    ServerEventSystem& server = Game::ServerEventSystem();
    server.Add(ServerCmd::WorldTournamentJoin, this, &WorldTournamentManager::OnJoin, ServerEventPriority::High,
               &WorldTournamentManager::OnJoinError);
    server.Add({ServerCmd::WorldTourChangeEvent, ServerCmd::WorldTournamentSchedule}, this,
               &WorldTournamentManager::OnTournamentChange, ServerEventPriority::High);
}

void WorldTournamentManager::OnTournamentChange(const std::shared_ptr<vamra::WorldTournament>& record) {
    if (!record) return;
    _worldTourCompleted = record->won_countries() >= Game::Parameters().WorldTourParameters.CountriesCount();
    Take(record);
    Log(LogLevel::Info, "<color=red>TournamentChange</color>");
}

void WorldTournamentManager::OpenRewardPlayer() { Game::State().MatchFlow->OpenLastMatchPack(); }

void WorldTournamentManager::OnJoin(const std::shared_ptr<vamra::WorldTournament>& record) {
    if (!record) return;
    _currentTournamentParam = nullptr;
    _tournamentSchedule.Reset();
    _isInTournament = true;
    Take(record);
    Log(LogLevel::Info, "<color=red>TournamentJoin</color>");
}

void WorldTournamentManager::Take(const std::shared_ptr<vamra::WorldTournament>& record) {
    _cooldownTime = record->available_since_time();
    _maxStageReached.reset();
    if (record->has_max_stage_reached()) _maxStageReached = record->max_stage_reached().value();
    CreatePlayoffIfNeeded(record->country_id());
    _tournamentSchedule.UpdateTournamentSchedule(ScheduleOf(record));
}

void WorldTournamentManager::CreatePlayoffIfNeeded(int countryId) {
    if (countryId < 1) return;
    if (!_currentTournamentParam)
        _currentTournamentParam = Game::Parameters().WorldTourParameters.GetCountrisParams(countryId);
    if (!_currentTournamentParam)
        Log(LogLevel::Error, "The world tour doesn't visit country " + std::to_string(countryId));
    else if (!_worldTourCompleted)
        _tournamentSchedule.CreatePlayoffIfNeeded(static_cast<int>(_currentTournamentParam->Rounds.size()));
}

const tables::Country* WorldTournamentManager::CurrentCountryParam() const {
    if (!_currentTournamentParam) return nullptr;
    return Game::Parameters().CountriesParams.GetCountryById(_currentTournamentParam->CountryID);
}

const tables::ShopPack* WorldTournamentManager::GetShopPackRewardParams() const {
    if (!_currentTournamentParam) return nullptr;
    for (const auto& round : _currentTournamentParam->Rounds)
        for (const auto& reward : round.Rewards)
            if (!reward.IsResourceType() && reward.Amount > 0)
                return Game::Parameters().PacksParameters.GetShopPack(static_cast<int>(reward.Amount));
    return nullptr;
}

int64_t WorldTournamentManager::CooldownTime() const { return GetTimeToServerEndTime(_cooldownTime); }

bool WorldTournamentManager::JoinTournament() {
    return Game::ServerEventSystem().Request(ServerCmd::WorldTournamentJoin, protocol::Bool(CooldownTime() > 0));
}

bool WorldTournamentManager::PlayWithOpponent() {
    const auto opponent = _tournamentSchedule.NextOpponentId();
    return opponent &&
           _matchRequest.Send(*opponent, MatchType::PvEWorldTour, [] { OpenTeamBuilder(BuilderType::BeforeMatch); });
}

}  // namespace client
