#include "model/competitions/TournamentSchedule.h"

#include "base/Log.h"
#include "model/competitions/Flows.h"
#include "protocol/Records.h"

#include <tournament.pb.h>
#include <algorithm>
#include <bit>

namespace client {

namespace {
constexpr int MAX_STAGES = 5;

// 0 for a number that makes no bracket.
int StagesFor(int participants) {
    const auto count = static_cast<unsigned>(participants);
    return std::has_single_bit(count) && count <= 1u << MAX_STAGES ? std::countr_zero(count) : 0;
}

void Fill(ClientTournamentParticipant& place, const vamra::TeamScore& score,
          const std::shared_ptr<const vamra::TournamentSchedule>& schedule) {
    place.Score = protocol::Part(schedule, &score);
    if (place.TeamInfo || score.profile_id() == 0) return;
    const auto& all = schedule->participants();
    const auto found = std::ranges::find(all, score.profile_id(), &vamra::TournamentParticipant::profile_id);
    if (found != all.end()) place.TeamInfo = protocol::Part(schedule, &*found);
}
}  // namespace

int ClientTournamentParticipant::TopTournament11() const { return TeamInfo ? TeamInfo->power_points() : 0; }
int64_t ClientTournamentParticipant::ProfileID() const { return TeamInfo ? TeamInfo->profile_id() : 0; }
bool ClientTournamentParticipant::IsPlayer() const { return ProfileID() == UserProfileId(); }

std::string ClientTournamentParticipant::GetScoreString() const {
    if (!Score || Score->score() < 0) return "-";
    const std::string goals = std::to_string(Score->score());
    return Score->penalty() < 0 ? goals : goals + "(" + std::to_string(Score->penalty()) + ")";
}

const ClientTournamentParticipant* TournamentParticipantPair::GetPlayerOpponent() const {
    if (!IsPlayerPair()) return nullptr;
    return Opponent1.IsPlayer() ? &Opponent2 : &Opponent1;
}

const ClientTournamentParticipant* TournamentParticipantPair::GetWinnerParticipant() const {
    if (!Opponent1.Score || !Opponent2.Score) return nullptr;
    const auto sum = [](const vamra::TeamScore& side) { return int64_t{side.score()} + side.penalty(); };
    const int64_t lead = sum(*Opponent1.Score) - sum(*Opponent2.Score);
    if (lead == 0) return nullptr;
    return lead > 0 ? &Opponent1 : &Opponent2;
}

void ClientTournamentSchedule::CreatePlayoffIfNeeded(int stagesCount) {
    if (_pairs.empty()) CreatePlayoff(std::min(stagesCount, MAX_STAGES), 0);
}

TournamentParticipantPair* ClientTournamentSchedule::CreatePlayoff(int stagesCount, int stage) {
    if (stage >= stagesCount) return nullptr;
    TournamentParticipantPair* pair = _pairs.emplace_back(std::make_unique<TournamentParticipantPair>()).get();
    pair->PvpStage = stage;
    pair->Id = static_cast<int>(_pairs.size()) - 1;
    pair->First = CreatePlayoff(stagesCount, stage + 1);
    pair->Second = CreatePlayoff(stagesCount, stage + 1);
    return pair;
}

void ClientTournamentSchedule::UpdateTournamentSchedule(
    const std::shared_ptr<const vamra::TournamentSchedule>& schedule) {
    if (!schedule) return Reset();
    CreatePlayoffIfNeeded(StagesFor(schedule->participants_size()));
    if (_pairs.empty())
        Log(LogLevel::Error, "No bracket for " + std::to_string(schedule->participants_size()) + " participants");
    else if (schedule->has_playoff())
        ProcessPlayoff(*_pairs.front(), schedule->playoff(), schedule);
}

void ClientTournamentSchedule::ProcessPlayoff(TournamentParticipantPair& pair, const vamra::TournamentMatch& node,
                                              const std::shared_ptr<const vamra::TournamentSchedule>& schedule) {
    Fill(pair.Opponent1, node.team1(), schedule);
    Fill(pair.Opponent2, node.team2(), schedule);
    pair.MatchState = node.state();
    pair.StartTime = node.start_time();
    if (pair.IsPlayerPair()) FollowPlayer(pair);
    if (pair.First && node.has_first_prev()) ProcessPlayoff(*pair.First, node.first_prev(), schedule);
    if (pair.Second && node.has_second_prev()) ProcessPlayoff(*pair.Second, node.second_prev(), schedule);
}

void ClientTournamentSchedule::FollowPlayer(const TournamentParticipantPair& pair) {
    _playerLastStage = std::min(_playerLastStage, pair.PvpStage);
    if (_status != TournamentPlayerStatus::InGame || pair.MatchState != vamra::FINISHED) return;
    const ClientTournamentParticipant* winner = pair.GetWinnerParticipant();
    if (!winner || !winner->IsPlayer())
        _status = TournamentPlayerStatus::Lose;
    else if (pair.PvpStage == 0)
        _status = TournamentPlayerStatus::Win;
}

void ClientTournamentSchedule::Reset() {
    _pairs.clear();
    _playerLastStage = NO_STAGE;
    _status = TournamentPlayerStatus::InGame;
}

TournamentParticipantPair* ClientTournamentSchedule::GetPair(int id) const {
    return id >= 0 && id < std::ssize(_pairs) ? _pairs[static_cast<size_t>(id)].get() : nullptr;
}

std::vector<TournamentParticipantPair*> ClientTournamentSchedule::GetStagePairs(int stage) const {
    std::vector<TournamentParticipantPair*> pairs;
    for (const auto& pair : _pairs)
        if (pair->PvpStage == stage) pairs.push_back(pair.get());
    return pairs;
}

vamra::MatchState ClientTournamentSchedule::GetStageStatus(int stage) const {
    const auto pairs = GetStagePairs(stage);
    for (const vamra::MatchState state : {vamra::NOT_STARTED, vamra::FINISHED})
        if (std::ranges::count(pairs, state, &TournamentParticipantPair::MatchState) == std::ssize(pairs)) return state;
    return vamra::STARTED;
}

const TournamentParticipantPair* ClientTournamentSchedule::PlayerPair() const {
    for (const auto& pair : _pairs)
        if (pair->PvpStage == _playerLastStage && pair->IsPlayerPair()) return pair.get();
    return nullptr;
}

const ClientTournamentParticipant* ClientTournamentSchedule::PlayerOpponent() const {
    const TournamentParticipantPair* pair = PlayerPair();
    return pair ? pair->GetPlayerOpponent() : nullptr;
}

std::optional<int64_t> ClientTournamentSchedule::NextOpponentId() const {
    const TournamentParticipantPair* pair = PlayerPair();
    if (!pair || pair->MatchState == vamra::FINISHED || !pair->GetPlayerOpponent()->TeamInfo) return std::nullopt;
    return pair->GetPlayerOpponent()->ProfileID();
}

bool ClientTournamentSchedule::HasPlayerPassed(int stage) const {
    return _status == TournamentPlayerStatus::Win || _playerLastStage < stage;
}

void ClientPvPTournamentSchedule::UpdateTournamentSchedule(
    const std::shared_ptr<const vamra::TournamentSchedule>& schedule) {
    ClientTournamentSchedule::UpdateTournamentSchedule(schedule);
    // His own pair's time: others of the stage may start later.
    const TournamentParticipantPair* pair = PlayerPair();
    if (!pair || !pair->GetPlayerOpponent()->TeamInfo || pair->StartTime <= TimeToStartMatch) return;
    TimeToStartMatch = pair->StartTime;
    IsNewTime = true;
}

}  // namespace client
