#include "model/competitions/PvPTournamentManager.h"

#include "app/Game.h"
#include "app/Routiner.h"
#include "app/connection/ServerEventSystem.h"
#include "model/Formats.h"
#include "model/GameState.h"
#include "model/IMatchFlow.h"
#include "platform/scene/Scenes.h"
#include "platform/scene/World.h"
#include "platform/system/Desktop.h"
#include "protocol/OrderedMap.h"
#include "tables/HappyTime.h"
#include "tables/Parameters.h"

#include <tournament.pb.h>
#include <algorithm>

namespace client {

namespace {
using namespace std::chrono;

const tables::PvPTournamentParameters& Table() { return Game::Parameters().PvPTournamentParameters; }
bool IsMainScene() { return Game::World().Shared<Scenes>().ActiveName() == "Main"; }
milliseconds TimeOfDay() { return milliseconds(GetTovikTimeMs()) % days(1); }
}  // namespace

int TierWon(int eventId) {
    const auto* won = protocol::Find(Game::DetailedProfile()->pvp_tournaments().event_tiers(), eventId);
    return won ? won->value() : 0;
}

PvPTournamentManager::PvPTournamentManager() {
    ServerEventSystem& server = Game::ServerEventSystem();
    const auto high = ServerEventPriority::High;
    server.Add(ServerCmd::PvpTournamentsJoin, this, &PvPTournamentManager::OnJoin, high,
               &PvPTournamentManager::OnJoinError);
    server.Add(ServerCmd::PvpTournamentStartEvent, this, &PvPTournamentManager::OnStart, high);
    server.Add(ServerCmd::PvpTournamentChangeEvent, this, &PvPTournamentManager::OnChange, high);
    server.Add(ServerCmd::PvpTechWinWithNoMatchEvent, this, &PvPTournamentManager::OnAutoTechWin, high);
}

void PvPTournamentManager::Reset() {
    _currentTournamentSchedule = nullptr;
    _tournamentId = -1;
    _tierNumber = 0;
    _tournamentSchedule.Reset();
    _isInTournament = _joinedInHappyTime = false;
    _autoTechWins.clear();
    StopTimer();
}

const tables::PvPTournamentParameter* PvPTournamentManager::CurrentTournamentParam() const {
    return Table().GetTournamentParameters(_tournamentId);
}

const tables::PvPTournamentTiersParameter* PvPTournamentManager::CurrentTournamentTierParam() const {
    const auto* tier = Table().GetTournamentParameters(_tournamentId, _tierNumber);
    return tier && tier->Stage ? tier : nullptr;
}

int PvPTournamentManager::GetTierForEvent(int eventId) const {
    const int next = TierWon(eventId) + 1;
    const auto* event = Game::Parameters().TouramentEventsParam.GetTournamentsEventsByEventId(eventId);
    return event && Table().GetTournamentParameters(event->TournamentId, next) ? next : next - 1;
}

bool PvPTournamentManager::IsInTheRunning() const {
    return _isInTournament && CurrentPlayerStatus() == TournamentPlayerStatus::InGame;
}

void PvPTournamentManager::PrepareTournament(int tournamentEventId, int tournamentId, int tournamentTierNumber) {
    if (IsInTheRunning()) return;
    Reset();
    _tournamentEventId = tournamentEventId;
    _tournamentId = tournamentId;
    _tierNumber = tournamentTierNumber;
}

bool PvPTournamentManager::JoinTournament(int tournamentEventId) {
    const auto* tier = CurrentTournamentTierParam();
    if (!tier || IsInTheRunning()) return false;
    vamra::PvpTournamentJoinRequest wish;
    wish.set_event_id(tournamentEventId);
    wish.set_tier(_tierNumber);
    wish.set_expected_price(static_cast<int>(tier->EntryPrice()));
    return Game::ServerEventSystem().Request(ServerCmd::PvpTournamentsJoin, wish);
}

void PvPTournamentManager::OnJoin(const std::shared_ptr<vamra::TournamentJoinResponse>& answer) {
    if (!answer) return;
    Reset();
    _joinedInHappyTime = answer->is_happy_time();
    Enter(protocol::Part(answer, answer->mutable_tournament()));
}

void PvPTournamentManager::Restore(const std::shared_ptr<vamra::PvPTournament>& record) {
    _tournamentEventId = record->event_id();
    Enter(record);
}

void PvPTournamentManager::Enter(const std::shared_ptr<vamra::PvPTournament>& record) {
    _tournamentId = record->tournament_id();
    _tierNumber = record->tier();
    if (!CurrentTournamentTierParam()) {
        Log(LogLevel::Error, Format("No tier {0} of tournament {1} in the tables", _tierNumber, _tournamentId));
        return Reset();
    }
    LetScreenSleep(false);
    _tournamentStartTime = record->start_time();
    _isInTournament = true;
    _isCupReceivedOnStart = TierWon(_tournamentEventId) >= _tierNumber;
    CreatePlayoff();
    UpdateTournamentSchedule(record);
}

void PvPTournamentManager::LeaveTournament() {
    if (IsInTheRunning()) return;
    Reset();
    LetScreenSleep(true);
    _isCupReceivedOnStart = false;
}

void PvPTournamentManager::CreatePlayoffIfNeeded(int tournamentId, int tournamentTierNumber) {
    if (tournamentId < 0) return;
    _tournamentId = tournamentId;
    _tierNumber = tournamentTierNumber;
    CreatePlayoff();
}

void PvPTournamentManager::CreatePlayoff() {
    if (const auto* tier = CurrentTournamentTierParam(); tier && _tournamentId >= 1)
        _tournamentSchedule.CreatePlayoffIfNeeded(static_cast<int>(tier->Stage->Rounds.size()));
}

bool PvPTournamentManager::IsParticipantsReady() const {
    const auto* tier = CurrentTournamentTierParam();
    return _currentTournamentSchedule && tier &&
           _currentTournamentSchedule->schedule().participants_size() == tier->Stage->Participants;
}

int64_t PvPTournamentManager::GetTournamentStartTime() const { return GetTimeToServerEndTime(_tournamentStartTime); }

float PvPTournamentManager::PrizeMultiplier() const {
    const auto& options = Table().Options;
    const bool happy = _joinedInHappyTime || tables::IsHappyTime(options, _tournamentStartTime, GetTovikTimeMs());
    return happy ? options.HappyTimeCoef : 1;
}

void PvPTournamentManager::OnStart(const std::shared_ptr<vamra::PvPTournament>& record) {
    if (!record) return;
    _tournamentId = record->tournament_id();
    UpdateTournamentSchedule(record);
}

void PvPTournamentManager::OnChange(const std::shared_ptr<vamra::PvPTournament>& record) {
    if (!record) return;
    const int64_t ours = _currentTournamentSchedule ? _currentTournamentSchedule->schedule_id() : -1;
    if (record->schedule_id() == ours) return UpdateTournamentSchedule(record);
    if (Game::ServerEventSystem().IsLocked(ServerCmd::PvpTournamentSchedule)) return;  // The answer will have it.
    Log(LogLevel::Error,
        Format("ATTENTION!!!! WRONG TournamentChange ID: {0}  OURS: {1}", record->schedule_id(), ours));
}

void PvPTournamentManager::UpdateTournamentSchedule(const std::shared_ptr<vamra::PvPTournament>& record) {
    _currentTournamentSchedule = record;
    _tournamentSchedule.UpdateTournamentSchedule(ScheduleOf(record));
    if (!std::exchange(_tournamentSchedule.IsNewTime, false)) return;
    StopTimer();
    Game::Routiner().AddOnTimerTick(this, &PvPTournamentManager::OnTimerTick);
}

void PvPTournamentManager::StopTimer() { Game::Routiner().RemoveOnTimerTick(this); }

int64_t PvPTournamentManager::TimeLeftToOpenBuilder() const {
    return GetTimeToServerEndTime(_tournamentSchedule.TimeToStartMatch) - Table().Options.TimeInBuilder;
}

void PvPTournamentManager::OnTimerTick() {
    const int64_t left = GetTimeToServerEndTime(_tournamentSchedule.TimeToStartMatch);
    if (left >= 1 && left < Table().Options.TimeInBuilder && !IsTeamBuilderOpen(BuilderType::BeforeMatch) &&
        IsMainScene() && !Game::ServerEventSystem().IsLocked(ServerCmd::StartMatch))
        PlayWithOpponent();
}

bool PvPTournamentManager::PlayWithOpponent() {
    const auto opponent = _tournamentSchedule.NextOpponentId();
    return opponent &&
           _matchRequest.Send(*opponent, MatchType::PvPTournament, [] { OpenTeamBuilder(BuilderType::BeforeMatch); });
}

void PvPTournamentManager::OnPvpTournamentWin(const vamra::WonTournament& won) {
    vamra::PvPTournaments& record = *Game::DetailedProfile()->mutable_pvp_tournaments();
    protocol::Raise(*record.mutable_event_tiers(), _tournamentEventId, won.tier());
    protocol::Raise(*record.mutable_won_tournaments(), won.id(), won.tier());
}

void PvPTournamentManager::OnAutoTechWin(const std::shared_ptr<vamra::MatchFinish>& finish) {
    if (!finish || !_isInTournament) return;
    if (finish->has_won_tournament()) OnPvpTournamentWin(finish->won_tournament());
    if (IsMainScene())
        Game::State().MatchFlow->ShowTechWin(finish);
    else
        _autoTechWins.push_back(finish);
}

void PvPTournamentManager::OpenRewardPlayer() {
    IMatchFlow& match = *Game::State().MatchFlow;
    match.OpenLastMatchPack();
    auto wins = std::exchange(_autoTechWins, {});
    std::ranges::stable_sort(wins, std::greater(), &vamra::MatchFinish::tournament_stage);
    for (auto& win : wins) match.ShowTechWin(std::move(win));
}

bool PvPTournamentManager::IsCurrentHappyTimeInterval(const tables::HappyTimeData& data) {
    return data.Start() < TimeOfDay() && TimeOfDay() < data.End();
}

bool PvPTournamentManager::IsHappyTime() {
    return std::ranges::any_of(Table().Options.HappyTime, IsCurrentHappyTimeInterval);
}

float PvPTournamentManager::HappyTimeMultiplier() { return IsHappyTime() ? Table().Options.HappyTimeCoef : 1; }

int64_t PvPTournamentManager::GetCurrentHappyTimeEnd() {
    for (const tables::HappyTimeData& time : Table().Options.HappyTime)
        if (IsCurrentHappyTimeInterval(time)) return duration_cast<seconds>(time.End() - TimeOfDay()).count();
    return 0;
}

std::optional<int64_t> PvPTournamentManager::GetNextHappyTimeStart() {
    const auto& times = Table().Options.HappyTime;
    if (times.empty()) return std::nullopt;
    for (const tables::HappyTimeData& time : times)
        if (time.Start() > TimeOfDay()) return duration_cast<seconds>(time.Start() - TimeOfDay()).count();
    const seconds first = std::ranges::min_element(times, {}, &tables::HappyTimeData::Start)->Start();
    return duration_cast<seconds>(days(1) - TimeOfDay() + first).count();
}

}  // namespace client
