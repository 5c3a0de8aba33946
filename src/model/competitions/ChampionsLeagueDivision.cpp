/*
 * Takes the state of the champions league either from the general info alone or from the full
 * record with its schedule. Both ways end by asking the schedule for a playoff if one is needed,
 * with as many rounds as the division's table row lists. The user's status and opponent are then
 * read from that schedule.
 */
#include "model/competitions/ChampionsLeagueDivision.h"

#include "app/Game.h"
#include "base/Log.h"
#include "tables/Parameters.h"

#include <tournament.pb.h>

namespace client {

void ChampionsLeagueDivision::Update(const vamra::ChampionsLeagueInfo& info) {
    TakePhase(info);
    _unlocked = info.champions_league_unlocked();
    _finishTime = info.finish_time();
    if (_unlocked && !Params()) Log(LogLevel::Error, "No champions league division " + std::to_string(DivisionId()));
    CreatePlayoffIfUnlocked();
}

void ChampionsLeagueDivision::Update(const std::shared_ptr<const vamra::ChampionsLeague>& record) {
    Update(record->general_info());
    _tournamentSchedule.UpdateTournamentSchedule(ScheduleOf(record));
    // The check inside Update(info) still saw the old schedule, so it is repeated once the new one
    // is in.
    CreatePlayoffIfUnlocked();
}

void ChampionsLeagueDivision::CreatePlayoffIfUnlocked() {
    // Without a row the number of rounds is unknown, so no playoff is made.
    if (_unlocked && Params()) _tournamentSchedule.CreatePlayoffIfNeeded(static_cast<int>(Params()->Rounds.size()));
}

const tables::CLDivisionParams* ChampionsLeagueDivision::Params() const {
    return Game::Parameters().ChampionsLeagueParameters.GetDivision(DivisionId());
}
const tables::BaseDivisionsParams* ChampionsLeagueDivision::BaseParams() const { return Params(); }

bool ChampionsLeagueDivision::IsRewardPending() const {
    return IDivision::IsRewardPending() || State() == vamra::DIVISION_WAIT_FINISH;
}

const ClientTournamentParticipant* ChampionsLeagueDivision::Opponent() const {
    const TournamentParticipantPair* pair = _tournamentSchedule.PlayerPair();
    return pair && pair->MatchState != vamra::FINISHED ? pair->GetPlayerOpponent() : nullptr;
}

}  // namespace client
