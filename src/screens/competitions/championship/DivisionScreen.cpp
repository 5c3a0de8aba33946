#include "screens/competitions/championship/DivisionScreen.h"

#include "app/Game.h"
#include "platform/space/ModelView.h"
#include "screens/competitions/Dates.h"
#include "screens/competitions/league/OpponentInfoItem.h"
#include "ui/cards/RewardBox.h"
#include "ui/cups/Cup3D.h"
#include "ui/text/Durations.h"
#include "ui/widgets/Controls.h"
#include "ui/windows/WindowsManager.h"

#include <champ.pb.h>

namespace client {

void DivisionScreen::Describe(Description& d) {
    Window::Describe(d);
    d.FIELDS(_title, _cup3D, _victory, _timerTxt, _dateTxt, _startInfo, _divisionName, _opponentInfo, _tourInfo,
             _opponent, _topValue, _opponentWait, _finishInfo, _infoTxt, _rewards, _button, _waitForEnd, _rulesTitle,
             _rulesText, &DivisionScreen::OnButtonClick, &DivisionScreen::OnInfoClick);
}

void DivisionScreen::OnTimerTick() {
    const IDivision& division = Manager().Division();
    const bool plays = division.State() == vamra::DIVISION_PLAY && HasNextMatch();
    const bool isFinished = division.IsStarted() && !plays, waits = division.State() == vamra::DIVISION_WAIT_FINISH;
    _startInfo->SetActive(!division.IsStarted());
    _opponentInfo->SetActive(plays);
    _finishInfo->SetActive(isFinished);
    _button->GetObject().SetActive(!waits);
    _waitForEnd->GetObject().SetActive(waits);
    if (waits) _waitForEnd->Format(WhenText(division.Time()));
    if (isFinished) return ShowFinishInfo(division);
    _victory->SetActive(false);
    _cup3D->Get<ModelView>()->SetMaterial(Material::Usual);
    plays ? ShowOpponentInfo(division) : ShowStartInfo(division);
}

void DivisionScreen::ShowStartInfo(const IDivision& division) {
    const bool registered = division.IsInDivision(), isOpen = division.GetEndTime() > 0;
    if (isOpen)
        ShowTimer(registered ? "champ_time_to_start" : "champ_registration", true);
    else
        ShowTimer(registered ? "champ_start_wait" : "champ_new_season_wait", false);
    ShowButton(registered ? "champ_btn_change" : "champ_btn_participate", !registered, isOpen);
}

void DivisionScreen::ShowOpponentInfo(const IDivision& division) {
    const bool prepared = division.IsPrepareForMatchTime(), ahead = division.GetEndTime() > 0;
    ShowTour(*_tourInfo);
    if (ahead)
        ShowTimer(prepared ? "champ_state_match_starts" : "champ_next_match", true);
    else
        ShowTimer(prepared ? "champ_match_running" : "champ_state_waiting", false);

    const auto& record = Manager().Opponent();
    const bool known = record && record->has_opponent_info() && (prepared || ahead);
    _opponentWait->SetActive(!known);
    _opponent->GetObject().SetActive(known);
    _topValue->GetObject().SetActive(known);
    if (known) {
        _opponent->Init(record->opponent_info());
        _topValue->Format(record->opponent_info().best11());
    }
    ShowButton(prepared ? "champ_btn_view" : "champ_btn_change", prepared, prepared || ahead);
}

void DivisionScreen::ShowFinishInfo(const IDivision& division) {
    const bool isDecided = division.IsRewardPending();
    if (!isDecided) _infoTxt->SetAlias("champ_end_wait");
    const bool won = isDecided && ShowFinish(*_infoTxt, *_rewards);
    _rewards->GetObject().SetActive(isDecided && _rewards->Count() > 0);
    _victory->SetActive(won);
    _cup3D->Get<ModelView>()->SetMaterial(won || !isDecided ? Material::Usual : Material::Grey);
    _timerTxt->GetObject().SetActive(false);
    _dateTxt->GetObject().SetActive(false);
    ShowButton("champ_end_btn", true, division.State() == vamra::DIVISION_REWARD);
}

void DivisionScreen::ShowTimer(const char* alias, bool counts) {
    const IDivision& division = Manager().Division();
    _timerTxt->GetObject().SetActive(true);
    _timerTxt->SetAlias(alias);
    _dateTxt->GetObject().SetActive(counts);
    if (!counts) return;
    _timerTxt->Format(DurationText(division.GetEndTime(), true));
    _dateTxt->SetText(WhenLine(division.Time()));
}

void DivisionScreen::ShowButton(const char* alias, bool isGreen, bool enabled) {
    _button->SetButtonType(isGreen ? WindowButtonType::Green : WindowButtonType::Blue);
    _button->SetButtonEnabled(enabled && IsOpen());
    _button->Label()->SetAlias(alias);
}

void DivisionScreen::OnButtonClick() {
    DivisionManager& manager = Manager();
    const IDivision& division = manager.Division();
    if (division.State() == vamra::DIVISION_NONE)
        TakePart();
    else if (division.State() == vamra::DIVISION_REWARD)
        manager.SendGetReward();
    else if (division.IsMatchFinishState())
        manager.TryToWatchMatch();
    else if (division.IsMatchStartingState())
        StartMatch();
    else if (division.IsPlaying())
        manager.OpenPreSeasonBuilder();
    if (IsActive()) OnTimerTick();
}

void DivisionScreen::OnInfoClick() {
    Game::WindowsManager().OpenWindow(PrefabNames::TextInfoPopup, _rulesTitle, _rulesText);
}

}  // namespace client
