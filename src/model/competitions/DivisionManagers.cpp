/*
 * Runs the user's season in both competitions along one path: a server record updates the
 * division, the opponent is asked for anew, and a tick handler watches the deadline.
 * DivisionManager holds this path and the way to lineup, match and reward, and takes its commands
 * and builder types from a Kind. The subclasses handle the records whose types differ, then call
 * AfterLogin, AfterAnswer or AfterNews. The division must be updated before these calls, because
 * they read its phase and deadline.
 */
#include "model/competitions/DivisionManagers.h"

#include "app/EventManager.h"
#include "app/Game.h"
#include "app/IWindows.h"
#include "app/ReinitHandler.h"
#include "app/Routiner.h"
#include "app/connection/ServerEventSystem.h"
#include "model/GameState.h"
#include "model/IMatchFlow.h"
#include "protocol/Values.h"
#include "tables/Parameters.h"
#include "tables/Rows.h"

#include <tournament.pb.h>

namespace client {

namespace {
constexpr auto HIGH = ServerEventPriority::High;

FormationPtr CommonFormation() { return Game::State().Team().GetFormation(vamra::COMMON_MATCH_BUILDER); }
}  // namespace

// Kind is kept by reference and must outlive the manager, as the static KIND tables do. The
// answers to get and reward are left to the subclasses, whose record types differ.
DivisionManager::DivisionManager(const Kind& kind) : _kind(kind) {
    Game::ServerEventSystem().Add(kind.getOpponent, this, &DivisionManager::GetManagerProfileCallback, HIGH);
    Game::ServerEventSystem().Add(kind.watch, this, &DivisionManager::WatchMatchReceived);
}

void DivisionManager::AfterLogin(bool hasRecord) {
    Game::State().Team().SetCompetitionSquad(_kind.match, this);
    if (Division().GetEndTime() > 0) AddEndTimeTimer();
    // Asks for the record if the profile had none or the season has begun. A user who is merely
    // registered, or in no division, goes on with what the profile gave.
    if (!hasRecord || Division().IsStarted()) Game::ServerEventSystem().Request(_kind.get);
}

void DivisionManager::GetOpponentProfile() {
    // Dropped before the request, so that the opponent of a former match isn't shown while the
    // answer is on its way, or when there is no next one.
    _opponent = nullptr;
    if (Division().State() == vamra::DIVISION_PLAY && Division().OpponentProfileId())
        Game::ServerEventSystem().Request(_kind.getOpponent);
}

void DivisionManager::AfterAnswer() {
    GetOpponentProfile();
    if (Division().GetEndTime() > 0) AddEndTimeTimer();
}

void DivisionManager::AfterNews(int64_t formerDeadline) {
    // Worked out before AfterAnswer, which can itself set the flag. If the timer runs towards 100
    // and the record brings 160, the old deadline has been overtaken and timeEnd is due. If the
    // tick has already announced 100, the flag is false and the event isn't sent a second time.
    const bool moved = _isEndTimeTimerTicking && formerDeadline < Division().Time();
    AfterAnswer();
    // A lineup that is already open for the match must go on with the match id of the new record.
    if (Division().IsPrepareForMatchTime() && IsTeamBuilderOpen(_kind.beforeMatch))
        Game::State().MatchFlow->SetCurrentMatchId(Division().MatchId());
    if (moved) EventManager::CallEvent(_kind.timeEnd);  // What the screens counted down to is over.
}

void DivisionManager::GetManagerProfileCallback(const std::shared_ptr<vamra::ChampionshipOpponentInfo>& info) {
    // A mismatch is only logged, and the answer is kept all the same. An empty answer leaves no
    // opponent.
    if (info && info->division_id() != Division().DivisionId()) Log(LogLevel::Error, _kind.wrongDivision);
    _opponent = info;
}

void DivisionManager::AddEndTimeTimer() {
    // The exchange returns the former flag, so repeated calls add one handler. A running timer
    // needs no restart for a new deadline, since each tick reads the division's present one.
    if (!std::exchange(_isEndTimeTimerTicking, true))
        Game::Routiner().AddOnTimerTick(this, &DivisionManager::OnEndTimeTimerTick);
}

void DivisionManager::OnEndTimeTimerTick() {
    if (Division().GetEndTime() > 0) return;
    // The flag and the handler go before the event and OnTimeEnd. Whatever these set off may start
    // the timer again, and a later removal would take that new handler away.
    _isEndTimeTimerTicking = false;
    Game::Routiner().RemoveOnTimerTick(this);
    EventManager::CallEvent(_kind.timeEnd);
    OnTimeEnd();
}

void DivisionManager::RenewPlayerList() { _playerList = Game::State().Team().ClearCopyTeamList(); }

bool DivisionManager::OpenPreSeasonBuilder() {
    RenewPlayerList();
    // In this phase the result is that of StartMatch: false without a known opponent, and
    // otherwise the builder opens only after the server's answer.
    if (Division().State() == vamra::DIVISION_PLAY) return StartMatch();
    Game::State().MatchStatus().Type = _kind.match;  // Before the builder opens: its squad depends on it.
    // Only a user outside any division who has no lineup yet gets a first one. FirstFormation must
    // not return null, as its result is dereferenced. The key's source is then set to this
    // competition's own.
    if (Division().State() == vamra::DIVISION_NONE && !Division().Formation) {
        Division().Formation = std::make_shared<Formation>(*FirstFormation());
        Division().Formation->FormationData().mutable_key()->set_source(_kind.formation);
    }
    OpenTeamBuilder(_kind.preSeason);
    return true;
}

bool DivisionManager::StartMatch() {
    const auto opponent = Division().OpponentProfileId();
    // Without an opponent the && stops before anything is sent. The lambda runs later, from
    // MatchRequest::OnOrder, so a true result means that the request is out, not that the lineup
    // is open.
    return opponent && _matchRequest.Send(*opponent, _kind.match, [this] {
        RenewPlayerList();
        Game::State().MatchStatus().Type = _kind.match;
        OpenTeamBuilder(_kind.beforeMatch);
    });
}

bool DivisionManager::SavePreSeasonFormation(const Formation& formation) {
    // Stored before anything is sent, because Register reads the lineup from the division. It
    // therefore stays there even if the result is false.
    Division().Formation = std::make_shared<Formation>(formation);
    if (Division().State() == vamra::DIVISION_NONE) return Register();
    return Division().IsPlaying() &&
           Game::ServerEventSystem().Request(_kind.updateFormation, Division().Formation->FormationData());
}

void DivisionManager::RegisterError(const SFSProtocolResponse& response) { ShowRefusal(response); }
bool DivisionManager::SendGetReward() { return Game::ServerEventSystem().Request(_kind.reward); }

bool DivisionManager::TryToWatchMatch() {
    return Game::ServerEventSystem().Request(_kind.watch, protocol::Int64(Division().MatchId()));
}

void DivisionManager::WatchMatchReceived(const google::protobuf::BoolValue& canWatch) {
    // A yes restarts the game instead of opening a window; the match is then found in the course
    // of the new start.
    if (canWatch.value())
        Game::Reinit->StartReinit();
    else
        Game::Windows().ShowMessage("chp_cannot_watch_match");
}

// Designated initialisers must follow the order in which Kind declares its fields.
const DivisionManager::Kind ChampionshipManager::KIND{
    .match = MatchType::PvEChampionship,
    .formation = vamra::CHAMPIONSHIP_BUILDER,
    .preSeason = BuilderType::ChampionshipPreSeason,
    .beforeMatch = BuilderType::ChampionshipBeforeMatch,
    .timeEnd = InGameEvent::ChampionshipTimeEnd,
    .get = ServerCmd::ChampionshipGet,
    .getOpponent = ServerCmd::ChampionshipGetOpponent,
    .reward = ServerCmd::ChampionshipReward,
    .updateFormation = ServerCmd::ChampionshipUpdateFormation,
    .watch = ServerCmd::ChampionshipWatch,
    .wrongDivision = "ChampionshipOpponentInfo.DivisionId != CurrentDivision.DivisionId",
};

ChampionshipManager::ChampionshipManager() : DivisionManager(KIND) {
    ServerEventSystem& server = Game::ServerEventSystem();
    server.Add(ServerCmd::ChampionshipUpdatedEvent, this, &ChampionshipManager::UpdateEvent, HIGH);
    server.Add(ServerCmd::ChampionshipRegister, this, &ChampionshipManager::RegisterEvent, HIGH,
               &ChampionshipManager::RegisterError);
    // The base class listens to getOpponent and watch already, so only the commands with
    // championship records are added here.
    server.Add(KIND.get, this, &ChampionshipManager::GetEvent, HIGH);
    server.Add(KIND.reward, this, &ChampionshipManager::OnRewardResponse, HIGH);
}

void ChampionshipManager::InitFromProfile(const std::shared_ptr<const vamra::Championship>& record) {
    // Cleared first, so that without a record nothing of an earlier login remains. AfterLogin then
    // sends the request.
    _championship.Clear();
    if (record) _championship.Update(record);
    AfterLogin(record != nullptr);
}

bool ChampionshipManager::GetChampionship() { return Game::ServerEventSystem().Request(KIND.get); }

void ChampionshipManager::OnTimeEnd() {
    if (!_championship.IsInDivision()) GetChampionship();  // Of all other phases the server tells by itself.
}

FormationPtr ChampionshipManager::FirstFormation() const { return CommonFormation(); }

bool ChampionshipManager::Register() {
    const tables::DivisionsParams* params = _championship.Params();
    // The chosen time must be a row of this division's table. Otherwise false is returned and
    // nothing is sent.
    if (!params || !tables::FindRow(params->TimeChoice, &tables::TimeChoiceParam::id, _timeIndexForReg)) return false;
    vamra::ChampionshipRegister wish;
    wish.set_division_id(_championship.DivisionId());
    wish.set_time_interval_id(_timeIndexForReg);
    // Register is reached only outside a division, where the current deadline is the start of the
    // season.
    wish.set_season_start_time(_championship.Time());
    *wish.mutable_formation() = _championship.Formation->FormationData();
    return Game::ServerEventSystem().Request(ServerCmd::ChampionshipRegister, wish);
}

void ChampionshipManager::Take(const std::shared_ptr<vamra::Championship>& record) {
    _championship.Update(record);
    // The get, register and update handlers all come through here, so the participants are in
    // order before any of them tells others of the change.
    _championship.SortParticipantsByPlace();
}

void ChampionshipManager::GetEvent(const std::shared_ptr<vamra::Championship>& record) {
    if (!record) return;
    Take(record);
    AfterAnswer();
}

void ChampionshipManager::RegisterEvent(const std::shared_ptr<vamra::Championship>& record) {
    if (!record) return;
    // The next opponent isn't asked for at this point; AfterAnswer or AfterNews does that once a
    // record brings the play phase.
    _opponent = nullptr;
    Take(record);
    AddEndTimeTimer();
}

void ChampionshipManager::UpdateEvent(const std::shared_ptr<vamra::Championship>& record) {
    if (!record) return;
    // Read before Take overwrites it, since AfterNews compares the old deadline with the new one.
    const int64_t deadline = _championship.Time();
    Take(record);
    AfterNews(deadline);
}

void ChampionshipManager::OnRewardResponse(const std::shared_ptr<vamra::ChampionshipReward>& reward) {
    if (!reward) return;
    _championship.Clear();
    // The choice of time belonged to the finished season. With -1 the user has to choose again
    // before he can register.
    _timeIndexForReg = -1;
    if (reward->has_championship())
        UpdateEvent(protocol::Part(reward, reward->mutable_championship()));
    else
        GetChampionship();
}

// The same fields as the championship's, with this competition's commands, so the common code
// needs no branch between the two.
const DivisionManager::Kind ChampionsLeagueManager::KIND{
    .match = MatchType::PvEChampionsLeague,
    .formation = vamra::CHAMPIONS_LEAGUE_BUILDER,
    .preSeason = BuilderType::ChampionsLeaguePreSeason,
    .beforeMatch = BuilderType::ChampionsLeagueBeforeMatch,
    .timeEnd = InGameEvent::ChampionsLeagueTimeEnd,
    .get = ServerCmd::ChampionsLeagueGet,
    .getOpponent = ServerCmd::ChampionsLeagueGetOpponent,
    .reward = ServerCmd::ChampionsLeagueReward,
    .updateFormation = ServerCmd::ChampionsLeagueUpdateFormation,
    .watch = ServerCmd::ChampionsLeagueWatch,
    .wrongDivision = "ChampionshipOpponentInfo.DivisionId != ChampionsLeague Division.DivisionId",
};

ChampionsLeagueManager::ChampionsLeagueManager() : DivisionManager(KIND) {
    ServerEventSystem& server = Game::ServerEventSystem();
    server.Add(ServerCmd::ChampionsLeagueUpdatedEvent, this, &ChampionsLeagueManager::UpdateEvent, HIGH);
    server.Add(ServerCmd::ChampionsLeagueRegister, this, &ChampionsLeagueManager::RegisterEvent, HIGH,
               &ChampionsLeagueManager::RegisterError);
    server.Add(KIND.get, this, &ChampionsLeagueManager::GetEvent, HIGH);
    server.Add(KIND.reward, this, &ChampionsLeagueManager::OnRewardResponse, HIGH);
}

void ChampionsLeagueManager::InitFromProfile(const vamra::ChampionsLeagueInfo* info) {
    _league.Clear();
    if (info) _league.Update(*info);
    AfterLogin(info != nullptr);
}

FormationPtr ChampionsLeagueManager::FirstFormation() const {
    // The championship's lineup is preferred. The common match's lineup is the fallback, and
    // taking it is logged as an error.
    if (FormationPtr formation = Game::State().ChampionshipManager().Division().Formation) return formation;
    Log(LogLevel::Error,
        "[ChampionsLeagueManager.OpenPreSeasonBuilder] Championship formation is NULL. Creating formation from common "
        "match.");
    return CommonFormation();
}

bool ChampionsLeagueManager::Register() {
    // Unlike the championship's, this wish carries the lineup alone, without a division or a time,
    // so there is nothing to check first.
    vamra::ChampionsLeagueRegister wish;
    *wish.mutable_formation() = _league.Formation->FormationData();
    return Game::ServerEventSystem().Request(ServerCmd::ChampionsLeagueRegister, wish);
}

void ChampionsLeagueManager::GetEvent(const std::shared_ptr<vamra::ChampionsLeague>& record) {
    if (!record) return;
    _league.Update(record);
    AfterAnswer();
}

void ChampionsLeagueManager::RegisterEvent(const vamra::ChampionsLeagueInfo& info) {
    // Takes the short info rather than the full record. OnRewardResponse also calls this when the
    // reward already brings the next season.
    _league.Update(info);
    AddEndTimeTimer();
}

void ChampionsLeagueManager::UpdateEvent(const std::shared_ptr<vamra::ChampionsLeague>& record) {
    if (!record) return;
    // Must precede the update, as AfterNews needs the deadline that is about to be replaced.
    const int64_t deadline = _league.Time();
    _league.Update(record);
    AfterNews(deadline);
}

void ChampionsLeagueManager::OnRewardResponse(const vamra::ChampionsLeagueReward& reward) {
    for (const vamra::ShopPack& pack : reward.packs()) Game::State().Team().AddFootballersOf(pack);
    // The old season is cleared before the next one is taken, so if the reward brings none, the
    // division stays empty until the answer to get arrives.
    _league.Clear();
    if (reward.has_champions_league())
        RegisterEvent(reward.champions_league());
    else
        Game::ServerEventSystem().Request(KIND.get);
}

}  // namespace client
