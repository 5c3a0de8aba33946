#include "screens/main/tutorial/TutorialPlayer.h"

#include "app/EventManager.h"
#include "app/Game.h"
#include "app/connection/ServerCmdHolder.h"
#include "app/connection/ServerEventSystem.h"
#include "app/services/OutsideServices.h"
#include "model/GameState.h"
#include "platform/scene/Layers.h"
#include "platform/scene/Scenes.h"
#include "platform/scene/World.h"
#include "protocol/Values.h"
#include "screens/main/tutorial/TutorialGuide.h"
#include "screens/main/tutorial/TutorialPointers.h"
#include "ui/widgets/CustomInput.h"
#include "ui/widgets/TutorialElement.h"

namespace client {

namespace {
const Registered<TutorialPlayer> registeredTutorialPlayer("TutorialController");

constexpr const char* AWAIT_LOADING_MAIN_ID = "Await Loading Main";
constexpr int GENERAL_TACTIC_VALUE = 25;
// Windows slide in and answers take their time. What is only talked about is not worth a long wait.
constexpr double TARGET_PATIENCE = 12, SUBJECT_PATIENCE = 1;

void LogLesson(const std::string& text) { Log(LogLevel::Info, "[TutorialController] " + text); }
}  // namespace

void TutorialPlayer::Describe(Description& d) {
    d.FIELDS(_screen, _spotlight, _guide, _inputLocker, _arrow, _handController, _uiLine);
}

void TutorialPlayer::Awake() {
    Game::TutorController = this;
    if (int layer = 0; FindLayer(TUTORIAL_UI_LAYER, layer)) SetLayerWithChildren(GetObject(), layer);
    GetWorld().Shared<Scenes>().OnLoaded.Add(this, &TutorialPlayer::OnSceneLoaded);
    _spotlight->OnClick.Add(this, &TutorialPlayer::OnBackgroundClick);
}

void TutorialPlayer::Init() {
    if (IsTutorialComplete()) return;
    CustomInputSystem::DisableMouseRightButton = CustomInputSystem::DisableScroll = true;
    CustomInputSystem::DisableLeftMouseDrag = CustomInputSystem::DisableDoubleTap = true;
    _screen->SetActive(true);
}

void TutorialPlayer::Reinit() {
    StopAllTasks();
    LeaveState();
    _awaitedAnswer.reset();  // All listeners of the server go anyway.
    _currentChain = nullptr;
    _curreStateInfo = nullptr;
    _help = nullptr;
    _targetPlayer = _subsStatePlayer = nullptr;
    _tutorialStart = _isNextStateComplete = _awaitMatchEnd = _substitutionState = false;
    OnTutorialComplete = {};
    ResetObjectsState();
}

void TutorialPlayer::OnSceneLoaded(const std::string& name) {
    if (name != "Main" || !Game::Inited()) return;
    if (!std::exchange(_tutorialStart, true)) {
        Game::ServerEventSystem().Add(ServerCmd::BuildingLevelChangeEvent, this, &TutorialPlayer::StartHelpChecks);
        if (!IsTutorialComplete()) StartTask(StartTutorial());
    }
    CompleteStateIf(AWAIT_LOADING_MAIN_ID);
    StartHelpChecks();
}

Task TutorialPlayer::StartTutorial() {
    LogLesson("StartTutorial()");
    Init();
    co_await NextFrame();
    while (TutorChain* chain = Game::State().TutorData().GetNextTutorChain()) co_await StartChain(*chain);
    LogLesson("Main Tutorial complete!");
    Finish();
}

// Its restore method always runs, so that a chain begins alike after the one before it and after a new start.
Task TutorialPlayer::StartChain(TutorChain& chain) {
    LogLesson("StartChain( chain name = " + chain.Name + " );");
    _currentChain = &chain;
    _curreStateInfo = nullptr;
    _isNextStateComplete = false;
    Call(chain.OnChainRestorMethod);
    if (!chain.Complete)
        for (TutorStateInfo* state = chain.CurrentStateInfo(); state; state = chain.CompleteCurrentAndGiveNextState())
            co_await PlayState(*state);
    LogLesson("OnChainComplete( chain name = " + chain.Name + " );");
    CompleteCurrentChain();
    co_await Until([] { return !Game::ServerEventSystem().IsLocked(ServerCmd::UpdateTutorialProgress); });
}

Task TutorialPlayer::PlayState(TutorStateInfo& state) {
    co_await NextFrame();
    Log(LogLevel::Info, "=================== Tutorial State ID = " + state.Id + " ===================");
    _curreStateInfo = &state;
    LeaveState();  // Of what the restore method has staged.
    _staging.targetTag = state.TutorialElementTag;
    for (const std::string& tag : state.SelectUIElemetsTag)
        _staging.marks.push_back({tag, {.frame = tables::HighLightWithoutShadow}});
    if (!state.SendLogToServer.empty())
        Game::ServerEventSystem().Request(ServerCmd::LogTutorial, protocol::Text(state.SendLogToServer));
    state.State = TutorialStepState::InProgress;
    ListenFor(&state, &TutorialPlayer::CompleteCurState);
    if (std::exchange(_isNextStateComplete, false)) CompleteCurState();
    if (IsWaiting()) BeginState();

    while (IsWaiting()) {
        co_await NextFrame();
        if (!IsWaiting()) break;
        if (_staging.endsWhen && _staging.endsWhen()) {
            CompleteCurState();
        } else if (state.ClickInAnyPlace && _staging.missedFor > SUBJECT_PATIENCE) {
            _staging.targetTag.clear();
        } else if (_staging.missedFor > TARGET_PATIENCE) {
            Log(LogLevel::Warning,
                "Tutorial game object cant be found! By tag = " + _staging.targetTag + ". Go to next state!");
            CompleteCurState();
        }
    }
}

void TutorialPlayer::BeginState() {
    Call(_curreStateInfo->CallMethodWhenStart);
    if (IsWaiting()) FindMarked();
}

void TutorialPlayer::CompleteCurState() {
    if (!IsWaiting()) return;
    TutorStateInfo& state = *_curreStateInfo;
    state.State = TutorialStepState::Complete;
    ListenFor(_currentChain->GetNext(&state), &TutorialPlayer::CompleteNextState);
    LeaveState();
    _keepsScene = state.SaveTutorObjState;
    Call(state.CallMethodWhenEnd);
    if (state.CompleteThisChain) CompleteCurrentChain();
}

// What the next state waits for may happen before it has begun, even before this one has ended.
void TutorialPlayer::CompleteStateIf(std::string_view stateName) {
    const auto awaits = [stateName](const TutorStateInfo* state) {
        return state && state->Id.find(stateName) != std::string::npos;
    };
    if (IsWaiting() && awaits(_curreStateInfo))
        CompleteCurState();
    else if (_currentChain && awaits(_currentChain->GetNext(_curreStateInfo)))
        CompleteNextState();
}

void TutorialPlayer::CompleteChainBy(TutorChain& chain) {
    if (std::exchange(chain.Complete, true)) return;
    LogLesson("CompleteChain _currentChain.Name = " + chain.Name);
    Game::ServerEventSystem().Request(ServerCmd::UpdateTutorialProgress, protocol::Text(chain.Name));
}

void TutorialPlayer::LeaveState() {
    if (auto* element = _currentElement ? _currentElement->Get<TutorialElement>() : nullptr)
        element->OnClick.RemoveAll(this);
    _currentElement = nullptr;
    if (_staging.heldList) _staging.heldList->SetEnabled(true);
    _staging = {};
}

void TutorialPlayer::ListenFor(const TutorStateInfo* state, void (TutorialPlayer::*listener)()) {
    StopListening();
    if (!state || state->StateCompleteServerEvent.empty()) return;
    ServerCmd command{};
    if (!FromText(state->StateCompleteServerEvent, command))
        return Log(LogLevel::Error, "[TutorialController] no such command: " + state->StateCompleteServerEvent);
    _awaitedAnswer = command;
    Game::ServerEventSystem().Add(command, this, _answerListener = listener);
}

void TutorialPlayer::StopListening() {
    if (const auto command = std::exchange(_awaitedAnswer, {}))
        Game::ServerEventSystem().Remove(*command, this, _answerListener);
}

// Other answers bring the veil by themselves, or their button tells that it waits.
bool TutorialPlayer::AwaitsAnswer() const {
    return IsWaiting() && _awaitedAnswer && ServerCmdHolder::GetCmdData(*_awaitedAnswer)->Queues &&
           Game::ServerEventSystem().IsLocked(*_awaitedAnswer);
}

void TutorialPlayer::Finish() {
    _currentChain = nullptr;
    _curreStateInfo = nullptr;
    _targetPlayer = nullptr;
    EnableCameraShifter();
    CustomInputSystem::EnableAll();
    Game::State().TutorData().IsHelpStateNow = false;
    ResetObjectsState();
    OnTutorialComplete.Raise();
    EventManager::CallEvent(InGameEvent::UpdateNotificationIcon);
    TrackingEventHelper::TrackEventCompletedTutorial();
}

void TutorialPlayer::Call(const std::string& operation) try {
    if (operation.empty()) return;
    LogLesson(operation);
    if (!HasOperation(operation)) return Log(LogLevel::Error, "[TutorialController] no such operation: " + operation);
    Operations().at(operation)(*this);
} catch (...) { LogException("a step of the tutorial"); }

void TutorialPlayer::OnMatchEnd() {
    if (std::exchange(_awaitMatchEnd, false)) CompleteCurState();
}

void TutorialPlayer::OnGeneralTacticChange(int value) {
    if (value <= GENERAL_TACTIC_VALUE) CompleteStateIf("Await Tactic");
}

}  // namespace client
