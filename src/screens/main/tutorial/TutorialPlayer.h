#pragma once

#include "app/connection/ServerCmd.h"
#include "model/TutorialController.h"
#include "screens/main/tutorial/TutorialSpotlight.h"

#include <optional>

namespace client {

class TutorArrow;
class TutorialElement;
class TutorialGuide;
class TutorialHandController;
class TutorialUILine;

// Plays the chains of the table "TutorialSteps" state by state, and later the helps. README.md tells what ends a state.
class TutorialPlayer : public TutorialController {
public:
    void Describe(Description& d) override;
    void Awake() override;
    void LateUpdate() override;

    void Init() override;
    void Reinit() override;
    bool AwaitsAnswer() const override;
    void ShowHelpIfNeed(const std::string& helpChainName) override;

    void OnMatchEnd() override;
    void OnRewardWindowAnimationEnd() override { CompleteStateIf("Await Reward"); }
    void OnSwapAvatarsOnField() override { CompleteStateIf("Await Swap"); }
    void EndPlayerSkillsState() override { CompleteStateIf("Await Skill Points"); }
    void OnManagerLvlUp() override { CompleteStateIf("Await Level Up"); }
    void OnFootballerPackOpen() override { CompleteStateIf("Await Footballer"); }
    void TeamBuilderOpened() override { CompleteStateIf("Await Builder"); }
    void OnGeneralTacticChange(int value) override;
    void MatchStatisticWindowAnimationEnd() override { CompleteStateIf("Await Statistics"); }
    void OnPackInfoOpenComplete() override { CompleteStateIf("Await pack Info Open"); }
    void OnShowMatchUI() override { CompleteStateIf("Await PreTimeInfoHide"); }
    void WorldTournamentScheduleWindowOpen() override { CompleteStateIf("Await WT open"); }

    const TutorStateInfo* ShownState() const;  // nullptr between two states, and while the target is not there.
    Object* TargetObject() const { return _currentElement.Get(); }
    static bool HasOperation(const std::string& name) { return Operations().contains(name); }

private:
    using Touch = TutorialSpotlight::Touch;
    using Operation = void (*)(TutorialPlayer&);

    // Chains and states: TutorialPlayer.cpp
    void OnSceneLoaded(const std::string& name);
    Task StartTutorial();
    Task StartChain(TutorChain& chain);
    Task PlayState(TutorStateInfo& state);
    void BeginState();
    bool IsWaiting() const { return _curreStateInfo && _curreStateInfo->State == TutorialStepState::InProgress; }
    void CompleteCurState();
    void CompleteStateIf(std::string_view stateName);
    void CompleteNextState() { _isNextStateComplete = true; }
    void CompleteCurrentChain() { CompleteChainBy(*_currentChain); }
    static void CompleteChainBy(TutorChain& chain);
    void LeaveState();
    void ListenFor(const TutorStateInfo* state, void (TutorialPlayer::*listener)());
    void StopListening();
    void Finish();
    void Call(const std::string& operation);

    // What is seen and can be pressed: TutorialScreen.cpp
    void ResetObjectsState();
    void FindMarked();
    void KeepInView(const Object& target);
    bool IsAboutButton() const;
    void OnBackgroundClick();
    Object* PopupInTheWay() const;
    TutorialSpotlight::Scene SceneOfState() const;
    void LogWhatIsAsked() const;
    void HelpWithDrag();
    Task Drag(vec2 from, vec2 to);
    void ShowPointers(bool shows);

    // What the table can name: TutorialSteps.cpp
    static const std::map<std::string, Operation>& Operations();
    void SkipChain(const std::string& warning);
    void CompleteWhen(std::function<bool()> condition);
    void CheckPackSign();
    void CheckPackOpen();
    void CheckPackState();
    void CheckOffice();
    void CheckQuest();
    void PrepareTrainingPlayer();
    void OpenPlayerProfileForTraining();
    void OpenPackFootballerReward();
    void OpenBuildingToTaps(const char* tag);
    void MoveCameraToOffice();
    void EnableCameraShifter();
    void UnFocusFromBuilding();
    void ShowChangeFormWindow();
    void DisableElementScrollRect() { _staging.holdsList = true; }
    void GetDefaultBotAndShowBuilder();
    void OnPvpOpponentReceived();
    void GivePlayerInjury();
    void SetupSubstitutionUI();
    void EndSubstitutionState();
    void SetupTacticUI();

    // TutorialHelps.cpp
    void StartHelpChecks();
    void StartHelp(std::string name);  // Empty: the first whose time has come.
    Task ShowHelp(std::string name);
    std::string DueHelp();

    // What one state has on the screen.
    struct Mark {
        std::string tag;
        TutorialSpotlight::Look look;
    };
    struct Staging {
        std::string targetTag;
        std::vector<Mark> marks;
        std::string dragFromTag, dragToTag;
        Weak<Object> freeWindow, hole;
        std::function<bool()> endsWhen;
        bool holdsList = false;  // The one that the target lies in.
        Weak<Component> heldList;
        std::vector<TutorialSpotlight::Spot> found;  // Of the marks.
        Weak<Object> dragFrom, dragTo;
        int dragTries = 0;
        double shownFor = 0, missedFor = 0, untilSearch = 0;  // Seconds.
    } _staging;

    Weak<TutorialSpotlight> _spotlight;
    Weak<TutorialGuide> _guide;
    Weak<TutorArrow> _arrow;
    Weak<TutorialHandController> _handController;
    Weak<TutorialUILine> _uiLine;
    Weak<Object> _screen, _inputLocker, _currentElement;
    Weak<TutorialElement> _building;

    TutorChain* _currentChain = nullptr;
    TutorStateInfo* _curreStateInfo = nullptr;
    std::optional<ServerCmd> _awaitedAnswer;
    void (TutorialPlayer::*_answerListener)() = nullptr;
    Tasks::Id _help;
    bool _tutorialStart = false, _isNextStateComplete = false, _awaitMatchEnd = false, _keepsScene = false;
};

}  // namespace client
