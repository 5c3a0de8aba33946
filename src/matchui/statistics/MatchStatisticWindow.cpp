#include "app/Game.h"
#include "app/Routiner.h"
#include "matchui/MatchSides.h"
#include "matchui/statistics/StatisticTabs.h"
#include "model/Formats.h"
#include "model/TutorialController.h"
#include "platform/scene/Layers.h"
#include "platform/scene/Search.h"
#include "ui/text/TovikUIText.h"
#include "ui/widgets/SceneHelpers.h"
#include "ui/widgets/TovikUIButton.h"
#include "ui/widgets/TovikUIToggle.h"
#include "ui/windows/WindowsManager.h"
#include "viewer/playback/MatchOverlay.h"
#include "viewer/playback/ViewerController.h"

namespace client {
namespace {

// Arguments: whether a time has ended, and whether the match may go on at once. After a time only "continue" leads out
// of it, and on; during play it has a cross.
class MatchStatisticWindow : public BasePopupWindow, public IMatchStatistics {
public:
    void Describe(Description& d) override;
    using BasePopupWindow::Open;
    void Open(const WindowArgs& args) override;
    void ReOpen(const WindowArgs& args) override { Open(args); }
    void Close(bool removeFromStack) override;
    void OnCloseAnimationEnd() override;

    bool IsPostTimeStats() const override { return _isPostTimeStats; }
    void UpdateUi(int frameIndex, const Frame2d& frame) override;
    void CloseByCross() override { CloseWindow(ClosingSource::CrossButton); }

private:
    enum class ClosingSource { WindowsManager, ContinueButton, CrossButton };

    static bool MayGoOn();
    void AllowContinue();
    void InitializeContinueButtonTimer();
    void OnTimerTick();
    void MoveContinueTo(std::string_view layerName);
    void TutorialStep();
    void OnContinueClick() { CloseWindow(ClosingSource::ContinueButton); }
    void CloseWindow(ClosingSource source);

    Weak<Object> _crossObj, _statsTabObj;
    Weak<TovikUIButton> _continueBtn;
    Weak<TovikUIText> _continueBtnText, _period;
    Weak<TovikUIToggle> _timeLineToggle;
    std::vector<Weak<StatisticPart>> _parts;
    int64_t _timeToClose = 0;
    bool _isPostTimeStats = false;
    ClosingSource _closingSource = ClosingSource::WindowsManager;
};
const Registered<MatchStatisticWindow> registeredMatchStatisticWindow("MatchStatisticWindow");

void MatchStatisticWindow::Describe(Description& d) {
    BasePopupWindow::Describe(d);
    d.FIELDS(_crossObj, _statsTabObj, _continueBtn, _period, _continueBtnText, _timeLineToggle, _parts,
             &MatchStatisticWindow::OnContinueClick);
}

void MatchStatisticWindow::Open(const WindowArgs& args) {
    BasePopupWindow::Open(args);
    Match& match = CurrentMatch();
    _isPostTimeStats = args.Get<bool>(0);
    _closingSource = ClosingSource::WindowsManager;
    BackIsActive = !_isPostTimeStats;
    _crossObj->SetActive(!_isPostTimeStats);
    _statsTabObj->SetActive(_isPostTimeStats);  // Its figures are those of the whole time.
    _timeLineToggle->SetIsOn(true);
    _timeLineToggle->GetObject().Parent()->SetActive(IsTutorialComplete());  // The lesson lets nobody press the tabs.
    _period->SetAlias(!_isPostTimeStats ? "match_so_far" : match.IsItLastTime() ? "end_match" : "half_time_in_match");

    for (const auto& part : _parts) part->Setup();
    if (const ViewerController* viewer = ViewerController::Current())
        if (const Frame3d* frame = viewer->GetFrame(viewer->CurrentFrame())) UpdateUi(viewer->CurrentFrame(), *frame);

    _continueBtn->GetObject().SetActive(_isPostTimeStats);
    _continueBtn->SetButtonEnabled(false);
    _continueBtnText->SetAlias("continue");
    MoveContinueTo(IsTutorialComplete() ? "ScreenOverlayObject" : "Ignore Raycast");
    if (!_isPostTimeStats) return;
    Game::WindowsManager().RemoveFromStack(PrefabNames::ManagerInfo);  // Looked at during play, it does not come back.
    match.UpdateMatchStatistics.Add(this, &MatchStatisticWindow::AllowContinue);
    if (MayGoOn()) AllowContinue();
}

// The match's word may have come while another window covered this one.
bool MatchStatisticWindow::MayGoOn() {
    const Match& match = CurrentMatch();
    if (match.IsReplayMatch()) return match.Pause();
    return match.Phase() == MatchPhase::Break || match.Phase() == MatchPhase::LineUp ||
           match.Phase() == MatchPhase::Finishing;
}

void MatchStatisticWindow::UpdateUi(int frameIndex, const Frame2d& frame) {
    for (const auto& part : _parts) part->UpdateUI(frameIndex, frame);
}

void MatchStatisticWindow::AllowContinue() {
    _continueBtn->SetButtonEnabled(true);
    IsTutorialComplete() ? InitializeContinueButtonTimer() : TutorialStep();
}

void MatchStatisticWindow::TutorialStep() {
    MoveContinueTo(TutorialController::TUTORIAL_UI_LAYER);
    StartTask(DeferredAction(0, [] { Tutor().MatchStatisticWindowAnimationEnd(); }));
}

void MatchStatisticWindow::MoveContinueTo(std::string_view layerName) {
    if (int layer = 0; FindLayer(layerName, layer)) SetLayerWithChildren(_continueBtn->GetObject(), layer);
}

void MatchStatisticWindow::InitializeContinueButtonTimer() {
    const Match& match = CurrentMatch();
    if (!match.IsPvPMatchType() || match.IsReplayMatch()) return;
    _timeToClose = match.TimeToCloseMatchStatistics();
    const int64_t left = GetTimeToServerEndTime(_timeToClose);
    _continueBtnText->SetAlias(left > 0 ? "continue_with_timer" : "continue");
    _continueBtnText->Format(left);
    Game::Routiner().RemoveOnTimerTick(this);
    Game::Routiner().AddOnTimerTick(this, &MatchStatisticWindow::OnTimerTick);
}

void MatchStatisticWindow::OnTimerTick() {
    const int64_t left = GetTimeToServerEndTime(_timeToClose);
    left > 0 ? _continueBtnText->Format(left) : OnContinueClick();
}

void MatchStatisticWindow::CloseWindow(ClosingSource source) {
    _closingSource = source;
    _continueBtn->SetButtonEnabled(false);
    Close(true);
}

void MatchStatisticWindow::Close(bool removeFromStack) {
    Game::Routiner().RemoveOnTimerTick(this);
    if (Game::Inited()) CurrentMatch().UpdateMatchStatistics.RemoveAll(this);
    BasePopupWindow::Close(removeFromStack);
}

void MatchStatisticWindow::OnCloseAnimationEnd() {
    const bool goesOn = std::exchange(_closingSource, ClosingSource::WindowsManager) == ClosingSource::ContinueButton;
    BasePopupWindow::OnCloseAnimationEnd();
    if (goesOn) CurrentMatch().OnCloseMatchStatistic();
}

}  // namespace
}  // namespace client
