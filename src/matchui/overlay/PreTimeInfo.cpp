#include "matchui/overlay/PreTimeInfo.h"

#include "app/Game.h"
#include "app/Routiner.h"
#include "app/connection/ServerEventSystem.h"
#include "matchui/CompetitionNames.h"
#include "matchui/MatchSides.h"
#include "matchui/TeamBadge.h"
#include "matchui/overlay/WinChances.h"
#include "platform/animation/Animator.h"
#include "ui/cards/FootballerBadges.h"
#include "ui/cards/StrategyLabels.h"
#include "ui/text/Durations.h"
#include "ui/text/TovikUIText.h"
#include "viewer/playback/MasterPuppeteer.h"
#include "viewer/playback/ViewerController.h"

namespace client {

// One side of the panel.
class TeamInfoUI : public TeamBadge {
public:
    void Describe(Description& d) override {
        TeamBadge::Describe(d);
        d.FIELDS(_best11, _strategy, _venue);
    }

    void SetInfo(engine::TeamType side) {
        const BaseTeam& team = TeamOf(side);
        Show(team);
        _venue->SetAlias(side == engine::TeamType::HOME ? "side_home" : "side_away");
        const Formation* lineup = team.HalfTimeFormation.get();
        _best11->SetLevel(lineup ? team.GetTop(*lineup) : team.Skill());
        lineup ? _strategy->Show(lineup->FormationCode(), lineup->Strategy()) : _strategy->ShowUnknown();
    }

private:
    Weak<TeamLevelItem> _best11;
    Weak<TovikUIText> _venue;
    Weak<StrategyLabels> _strategy;
};

namespace {
constexpr const char* CLOSE_STATE_NAME = "Close";

bool IsViewReady() {
    const ViewerController* viewer = ViewerController::Current();
    return !viewer || viewer->Puppeteer().IsReady();
}

const Components<TeamInfoUI, PreTimeInfo> registeredPreTimeInfo;
}  // namespace

void PreTimeInfo::Describe(Description& d) {
    d.FIELDS(_animator, _playerTeamInfoUI, _opponentTeamInfoUI, _opponentWaitTimerLabel, _chanceLbl, _chances,
             _timeName, _competition, _playerShare, _opponentShare, _closeSpeed, _showTimeBeforeClose,
             &PreTimeInfo::BackgroundClick, &PreTimeInfo::OnCloseAnimationEnd);
}

void PreTimeInfo::OnDisable() {
    Game::ServerEventSystem().Remove(this);
    Game::Routiner().RemoveOnTimerTick(this);
}

void PreTimeInfo::Show(bool disableCloseTimer, bool playOpenAnimation, std::function<void()> onHide) {
    const Match& match = CurrentMatch();
    GetObject().SetActive(false);  // Whatever ran for the last time ends.
    GetObject().SetActive(true);
    _onHide = std::move(onHide);
    _closeTimerStart = false;
    if (!playOpenAnimation) _animator->Play("Opened");
    Game::ServerEventSystem().Add(ServerCmd::ReceivePvpFormationEvent, this, &PreTimeInfo::UpdateTeamInfo);

    const bool isComing = !match.IsReplayMatch() && match.Restoring() == RestoreType::None;
    _timeName->SetAlias(match.IsReplayMatch() ? "match_replay"
                        : isComing            ? ToText(match.NextTimeNumber())
                                              : "match_goes_on");
    _competition->SetText(CompetitionNames(*match.LastMatchInfo()).InOneLine());
    _chances->SetActive(false);
    UpdateTeamInfo();

    const bool waits =
        match.IsChampOrCLMatchType() || (match.Type() == MatchType::PvPTournament && !match.OpponentReady());
    _opponentWaitTimerLabel->GetObject().SetActive(disableCloseTimer && waits);
    if (!disableCloseTimer) return StartCloseTimer(false);
    if (!waits) return;
    Game::Routiner().AddOnTimerTick(this, &PreTimeInfo::OnOpponentReadyTimerTick);
    OnOpponentReadyTimerTick();
}

void PreTimeInfo::UpdateTeamInfo() {
    _playerTeamInfoUI->SetInfo(UserSide());
    _opponentTeamInfoUI->SetInfo(OpponentSide());
}

void PreTimeInfo::UpdateChances() {
    const Match& match = CurrentMatch();
    const auto& order = match.MatchOrder();
    if (!order || !IsEnabled()) return;
    UpdateTeamInfo();
    if (match.IsReplayMatch()) return;  // Its order is that of the last time, and would tell how long the match went.

    const bool isKnockOut = match.Type() == MatchType::PvEWorldTour || match.Type() == MatchType::PvPTournament;
    const WinChances chances(
        engine::Autobalance::getOutcomeProbabilities(order->OrderHome().RealBestEleven(),
                                                     order->OrderGuest().RealBestEleven(), match.CurrentTimeNumber()),
        isKnockOut ? WinChances::Draws::Shared : WinChances::Draws::Shown);
    _chances->SetActive(true);
    _chanceLbl->SetAlias(isKnockOut ? "time_win_chance" : "time_win_chance_and_draw");
    isKnockOut ? _chanceLbl->Format(chances.win, chances.lose)
               : _chanceLbl->Format(chances.win, chances.draw, chances.lose);
    const SidePair shares = FromUserSide({chances.win, chances.lose});
    _playerShare->SetAnchors({0, 0}, {static_cast<float>(shares.user) / 100, 1});
    _opponentShare->SetAnchors({1 - static_cast<float>(shares.opponent) / 100, 0}, {1, 1});
}

void PreTimeInfo::OnOpponentReadyTimerTick() {
    const int64_t left = GetTimeToServerEndTime(CurrentMatch().MatchStartTime());
    left > 0 ? _opponentWaitTimerLabel->Format(DurationText(left)) : EndWaiting();
}

void PreTimeInfo::EndWaiting() {
    _opponentWaitTimerLabel->GetObject().SetActive(false);
    Game::Routiner().RemoveOnTimerTick(this);
}

void PreTimeInfo::StartCloseTimer(bool fast) {
    if (std::exchange(_closeTimerStart, true)) return;
    EndWaiting();
    StartTask(CloseAfter(fast ? 0 : _showTimeBeforeClose));
}

Task PreTimeInfo::CloseAfter(float seconds) {
    co_await Seconds(seconds);
    co_await Until(IsViewReady);
    Close();
}

// Who is in a hurry once stays so: later panels move as fast.
void PreTimeInfo::BackgroundClick() {
    if (!_closeTimerStart || !IsViewReady()) return;
    _animator->SetSpeed(_closeSpeed);
    Close();
}

void PreTimeInfo::Close() {
    if (_animator->StateName() != CLOSE_STATE_NAME) _animator->Play(CLOSE_STATE_NAME);
}

void PreTimeInfo::OnCloseAnimationEnd() {
    GetObject().SetActive(false);
    if (const auto onHide = std::exchange(_onHide, nullptr)) onHide();
}

}  // namespace client
