/*
 * Answers questions about the user's phase in a division from three values that TakePhase stores
 * together: state, deadline and match id. The questions build on one another, so a change to
 * IsPrepareForMatchTime also shifts the three match states below it.
 */
#include "model/competitions/Division.h"

#include "model/Formats.h"
#include "model/squad/Formation.h"
#include "tables/Championship.h"

#include <champ.pb.h>

namespace client {

int IDivision::DivisionNumber() const { return BaseParams() ? BaseParams()->DivisionNum : 0; }
std::string IDivision::DivisionNumberString() const { return BaseParams() ? BaseParams()->DivisionNumberString() : ""; }

int64_t IDivision::GetEndTime() const { return GetTimeToServerEndTime(_time); }

bool IDivision::IsInDivision() const { return _state != vamra::DIVISION_NONE; }
bool IDivision::IsStarted() const { return IsInDivision() && _state != vamra::DIVISION_REGISTERED; }
// Registered counts as playing here although IsStarted denies it.
bool IDivision::IsPlaying() const { return _state == vamra::DIVISION_PLAY || _state == vamra::DIVISION_REGISTERED; }
bool IDivision::IsRewardPending() const { return _state == vamra::DIVISION_REWARD; }
bool IDivision::IsPrepareForMatchTime() const { return _state == vamra::DIVISION_PLAY && _matchId > 0; }
bool IDivision::IsMatchStartingState() const { return IsPrepareForMatchTime() && GetEndTime() > 0; }
// With match 7 set up, 30 seconds left mean starting, and 0 or -5 mean finish, so the two never
// hold together.
bool IDivision::IsMatchFinishState() const { return IsPrepareForMatchTime() && GetEndTime() <= 0; }

bool IDivision::IsMatchPrepareState() const {
    return _state == vamra::DIVISION_PLAY && !IsPrepareForMatchTime() && GetEndTime() > 0;
}

std::string IDivision::OpponentProfileIdString() const { return std::to_string(OpponentProfileId().value_or(-1)); }

void IDivision::TakeFormation(const vamra::Formation& record) {
    // The record is copied, so the lineup doesn't depend on the message's lifetime.
    Formation = std::make_shared<client::Formation>(std::make_shared<vamra::Formation>(record));
}

}  // namespace client
