/*
 * Prepares the game for tutorial states: Operations maps names to functions that open windows,
 * move the camera, change the lineup or fill _staging with tags to light and to drag between. The
 * player's frame code reads _staging afterwards. A check that fails ends the whole chain through
 * SkipChain, and an operation that has to wait hands a condition to CompleteWhen. _targetPlayer,
 * _subsStatePlayer, _substitutionState and _building outlive a single operation, so those that set
 * them have to run before those that read or clear them.
 */
#include "app/EventManager.h"
#include "app/Game.h"
#include "app/assets/Preloader.h"
#include "app/connection/ServerEventSystem.h"
#include "app/services/OutsideServices.h"
#include "match/Match.h"
#include "model/GameState.h"
#include "model/LoginToServices.h"
#include "model/SponsorPacks.h"
#include "model/TeamBuilderLink.h"
#include "model/base/BuildingsManager.h"
#include "model/quests/QuestsManager.h"
#include "model/shop/ShopManager.h"
#include "model/shop/SponsorPacksManager.h"
#include "model/squad/Player.h"
#include "model/squad/PlayerTeam.h"
#include "platform/scene/Search.h"
#include "platform/storage/Preferences.h"
#include "screens/main/tutorial/TutorialPlayer.h"
#include "ui/cards/PlayerCell.h"
#include "ui/hints/HintsController.h"
#include "ui/widgets/CustomInput.h"
#include "ui/widgets/TutorialElement.h"
#include "ui/windows/WindowsManager.h"

// The operations that the table names. Those that open something leave it alone when it is open.
namespace client {

namespace {
constexpr int TUTORIAL_BOT_ID = 0;
constexpr const char* SPONSOR_PACK_BTN_TAG = "TutorialSponsorPackBtn";
constexpr const char* NO_SPONSOR_PACK = "Sponsor pack not found. Go to next chain.";
constexpr const char* NOBODY_TO_TRAIN = "Player for training not found. Go to next chain.";

PlayerPtr FirstOfTeam(const std::function<bool(const Player&)>& fits) {
    for (const PlayerPtr& player : Game::State().Team().TeamList())
        if (fits(*player)) return player;
    return nullptr;
}

// The first pack may have brought a better one than the club had.
PlayerPtr BestGoalkeeper() {
    // Only a greater strength replaces the best so far, so of equals the first in the list stays.
    // Null in a team without a goalkeeper.
    PlayerPtr best;
    for (const PlayerPtr& player : Game::State().Team().TeamList())
        if (player->Position() == engine::Positions::GK && (!best || player->Strength() > best->Strength()))
            best = player;
    return best;
}

// Empty when the club has no pack. An empty optional is unequal to every PackState, which decides
// how the callers below have to compare it.
std::optional<PackState> StateOfFirstPack() {
    const auto& packs = Game::State().SponsorPacksManager().SponsorPacks();
    return packs.empty() ? std::nullopt : std::optional(GetPackState(*packs.front()));
}

template <class... Args>
Weak<Window> EnsureOpen(PrefabNames name, Args... args) {
    // The arguments count only for a window that is opened now; for one that is already open they
    // are ignored.
    const auto open = Game::WindowsManager().GetActiveWindow(name);
    return open ? open : Game::WindowsManager().OpenWindow(name, args...);
}

void EnsureProfileOf(const PlayerPtr& player) {
    if (player && !Game::WindowsManager().GetActiveWindow(PrefabNames::PlayerProfileWindow))
        PlayerProfileWindowBuilder::Open(PlayerCellType::Team, player);
}

void LetDragAndScroll(bool lets) { CustomInputSystem::DisableLeftMouseDrag = CustomInputSystem::DisableScroll = !lets; }

void CloseAllWindows() {
    WindowsManager& windows = Game::WindowsManager();
    windows.CloseWindows(true);
    if (windows.BottomMenu) windows.BottomMenu->ShowWithAnimation();
    // Closing the windows also locks drag and scroll again, whatever an earlier operation had
    // allowed.
    LetDragAndScroll(false);
}

void DisableCameraShifter() {
    if (const auto camera = Game::WindowsManager().BaseCamera) camera->SetTakesPointer(false);
}

// From its home the camera sees every building.
void DisableShifterSetCameraPosition() {
    DisableCameraShifter();
    if (const auto camera = Game::WindowsManager().BaseCamera) camera->ResetCameraPosition();
}

void SendAddResourceToServer() {
    // The local complexes are filled without using an answer from the server, and each one found
    // announces its new amount through an event, so listeners need not wait either.
    Game::ServerEventSystem().Request(ServerCmd::FillTutorialBuildingResources);
    for (const int id : {Building::TRAINING_ID, Building::SHOPPING_ID})
        if (Complex* complex = Game::State().BuildingsManager().GetComplexByID(id)) {
            complex->FullFill();
            EventManager::CallEvent(InGameEvent::ComplexResourceCountChanged, complex);
        }
}
}  // namespace

const std::map<std::string, TutorialPlayer::Operation>& TutorialPlayer::Operations() {
    using Self = TutorialPlayer;
    // Built on the first call and shared by all players: the functions capture nothing and get the
    // player as an argument.
    static const std::map<std::string, Operation> operations{
        {"CheckPackSign", [](Self& self) { self.CheckPackSign(); }},
        {"CheckPackOpen", [](Self& self) { self.CheckPackOpen(); }},
        {"CheckPackState", [](Self& self) { self.CheckPackState(); }},
        {"CheckOffice", [](Self& self) { self.CheckOffice(); }},
        {"CheckQuest", [](Self& self) { self.CheckQuest(); }},
        {"PrepareTrainingPlayer", [](Self& self) { self.PrepareTrainingPlayer(); }},
        {"OpenPlayerProfileForTraining", [](Self& self) { self.OpenPlayerProfileForTraining(); }},
        {"OpenPackFootballerReward", [](Self& self) { self.OpenPackFootballerReward(); }},

        {"EnableDrag", [](Self&) { CustomInputSystem::DisableLeftMouseDrag = false; }},
        {"DisableDrag", [](Self&) { CustomInputSystem::DisableLeftMouseDrag = true; }},
        {"DisableCameraShifter", [](Self&) { DisableCameraShifter(); }},
        {"EnableCameraShifter", [](Self& self) { self.EnableCameraShifter(); }},
        {"DisableShifterSetCameraPosition", [](Self&) { DisableShifterSetCameraPosition(); }},
        {"PrepareHospital", [](Self& self) { self.OpenBuildingToTaps(HOSPITAL_TAG); }},
        {"MoveCameraToOffice", [](Self& self) { self.MoveCameraToOffice(); }},
        {"UnFocusFromBuilding", [](Self& self) { self.UnFocusFromBuilding(); }},
        {"SendAddResourceToServer", [](Self&) { SendAddResourceToServer(); }},

        {"CloseAllWindows", [](Self&) { CloseAllWindows(); }},
        {"ShowChangeFormWindow", [](Self& self) { self.ShowChangeFormWindow(); }},
        {"ShowTeamNameWindow",
         [](Self& self) {
             self.ShowChangeFormWindow();
             EnsureOpen(PrefabNames::GenerateTeamWindow);
         }},
        {"OpenPvpLeagueWindow", [](Self&) { EnsureOpen(PrefabNames::PvpLeagueWindow); }},
        {"OpenAchievements", [](Self&) { EnsureOpen(PrefabNames::QuestsWindow, 1); }},
        {"OpenPlayerProfileForAge", [](Self&) { EnsureProfileOf(BestGoalkeeper()); }},
        {"DisableAutoCloseHint",
         [](Self&) {
             if (Game::HintsController) Game::HintsController->SetAutoCloseTime(-1);
         }},
        {"CutHoleForHint",
         [](Self& self) {
             // Asked once, when the operation runs; without a hint no hole is set. With one
             // IsAboutButton is false, so a state that ends with any click does not open its
             // target to presses.
             if (const BaseHint* hint = Game::HintsController ? Game::HintsController->LastHint() : nullptr)
                 self._staging.hole = &hint->HintBgRect().GetObject();
         }},
        {"CutPackAndDisableScrollRect",
         [](Self& self) {
             self._staging.marks.push_back({TUTORIAL_RARE_PACK, {}});
             self.DisableElementScrollRect();
         }},
        {"DisableElementScrollRect", [](Self& self) { self.DisableElementScrollRect(); }},

        {"GetDefaultBotAndShowBuilder", [](Self& self) { self.GetDefaultBotAndShowBuilder(); }},
        {"GivePlayerInjury", [](Self& self) { self.GivePlayerInjury(); }},
        {"SetupSubstitutionUI", [](Self& self) { self.SetupSubstitutionUI(); }},
        {"EndSubstitutionState", [](Self& self) { self.EndSubstitutionState(); }},
        {"SetupTacticUI", [](Self& self) { self.SetupTacticUI(); }},
        {"AwaitMatchEnd",
         [](Self& self) {
             self._awaitMatchEnd = true;
             Game::Match().OnLastTimeEnded.Add(&self, &Self::OnMatchEnd);
         }},
        {"SetupPlayerTrainingUI",
         [](Self& self) {
             self._staging.marks.push_back({PLAYER_PROFILE_SKILL_TAG, {Touch::WITH_CHILDREN}});
         }},
        {"CheckTrainingState",
         [](Self& self) { self.CompleteWhen([] { return !FirstOfTeam(&Player::IsOnTraining); }); }},
        {"CompleteAwaitLoadingMain",
         [](Self& self) { self.CompleteWhen([] { return Game::WindowsManager().IsMainScene(); }); }},
        {"InitPush", [](Self&) { LoginToPushSDK(); }},
    };
    return operations;
}

void TutorialPlayer::SkipChain(const std::string& warning) {
    Log(LogLevel::Warning, warning);
    CompleteCurrentChain();
}

void TutorialPlayer::CompleteWhen(std::function<bool()> condition) {
    // A condition that already holds ends the state here and is not stored. Otherwise it is kept
    // for later, so whatever it captures must stay valid after the operation has returned.
    if (condition()) return CompleteCurState();
    _staging.endsWhen = std::move(condition);
}

void TutorialPlayer::CheckPackSign() {
    if (StateOfFirstPack() != PackState::OpeningNotStarted) return SkipChain(NO_SPONSOR_PACK);
    EnsureOpen(PrefabNames::PvpLeagueWindow);
}

void TutorialPlayer::CheckPackOpen() {
    // An empty optional would equal no state and slip through this test, so having no pack is read
    // as OpeningNotStarted and skips the chain.
    if (StateOfFirstPack().value_or(PackState::OpeningNotStarted) == PackState::OpeningNotStarted)
        return SkipChain(NO_SPONSOR_PACK);
    EnsureOpen(PrefabNames::PvpLeagueWindow);
}

// Its time may run out before the player skips it: then there is another button to press.
void TutorialPlayer::CheckPackState() {
    // The count on entry is the measure: with 3 packs the state ends once there are 2, and with
    // none it ends at once.
    const size_t packs = Game::State().SponsorPacksManager().SponsorPacks().size();
    CompleteWhen([this, packs] {
        // Asking the condition can also change the target: the next FindMarked searches for the
        // new tag and takes the click handler off the former object.
        if (StateOfFirstPack() == PackState::OpeningComplete) _staging.targetTag = SPONSOR_PACK_BTN_TAG;
        return packs == 0 || Game::State().SponsorPacksManager().SponsorPacks().size() < packs;
    });
}

void TutorialPlayer::CheckOffice() {
    const Building* office = Game::State().BuildingsManager().GetBuildingByID(Building::OFFICE_ID);
    if (!office || office->Level() > 1 || BuildingsManager::IsInProgress(*office) || !office->CanBuild())
        SkipChain("Do not need to upgrade office. Go to next chain.");
}

void TutorialPlayer::CheckQuest() {
    const auto quest = Game::State().Quests().GetQuest(TASK_ROW_ID);
    if (!quest || !quest->Completed())
        SkipChain(Format("Completed quest with id = {0} not found. Go to next chain.", TASK_ROW_ID));
}

void TutorialPlayer::PrepareTrainingPlayer() {
    _targetPlayer = BestGoalkeeper();
    if (!_targetPlayer || _targetPlayer->IsOnTraining() || _targetPlayer->IsTrainingComplete())
        SkipChain(NOBODY_TO_TRAIN);
}

void TutorialPlayer::OpenPlayerProfileForTraining() {
    // When his time is just over, the points are still on their way.
    const PlayerPtr pupil = FirstOfTeam([this](const Player& player) {
        // The last test serves a player who was chosen but whose training has not begun. It
        // compares addresses, so a null _targetPlayer matches nobody.
        return player.IsOnTraining() || player.IsTrainingComplete() || &player == _targetPlayer.get();
    });
    pupil ? EnsureProfileOf(pupil) : SkipChain(NOBODY_TO_TRAIN);
}

void TutorialPlayer::OpenPackFootballerReward() {
    // -1 is used when the key is absent. An id without a player in OwnList skips the chain, and
    // the warning names the id.
    const int id = Game::Preferences().GetInt(ShopManager::PLAYER_ID_FROM_PACK_PREFS_KEY, -1);
    const PlayerPtr player = Game::State().Team().OwnList().GetById(id);
    if (!player) return SkipChain("[TutorialController] PLAYER_ID_FROM_PACK_PREFS_KEY = " + ToText(id));
    EnsureOpen(PrefabNames::FootballerAnimationWindow, player);
}

void TutorialPlayer::OpenBuildingToTaps(const char* tag) {
    // Must come first: it disables the building opened before and empties _building. After the
    // assignment below it would disable the new one.
    EnableCameraShifter();
    const Object* building = FindByTag(GetWorld(), tag);
    _building = building ? building->Get<TutorialElement>() : nullptr;
    if (_building) _building->SetEnabled(true);
}

void TutorialPlayer::MoveCameraToOffice() {
    constexpr vec3 BEFORE_THE_OFFICE(8, 0, 52);
    const auto camera = Game::WindowsManager().BaseCamera;
    if (!camera) return CompleteCurState();
    // The callback may run when this player is gone or another state is current; then it must
    // neither open the building nor complete the wrong state. Without a camera the state completes
    // above, and the building is not opened to taps.
    camera->UnFocus(BEFORE_THE_OFFICE, [self = Weak(this), state = _curreStateInfo] {
        if (!self || self->_curreStateInfo != state) return;
        self->OpenBuildingToTaps(OFFICE_TAG);
        self->CompleteCurState();
    });
}

void TutorialPlayer::EnableCameraShifter() {
    if (const auto camera = Game::WindowsManager().BaseCamera) camera->SetTakesPointer(true);
    if (const auto building = std::exchange(_building, nullptr)) building->SetEnabled(false);
}

void TutorialPlayer::UnFocusFromBuilding() {
    if (const auto camera = Game::WindowsManager().BaseCamera) camera->UnFocus();
    EnableCameraShifter();
    CloseAllWindows();
}

void TutorialPlayer::ShowChangeFormWindow() {
    LetDragAndScroll(true);
    // SceneOfState hands freeWindow to the spotlight, which then bars nothing itself and lets the
    // whole window be touched.
    if (const auto window = EnsureOpen(PrefabNames::ChangeFormWindow)) _staging.freeWindow = &window->GetObject();
}

void TutorialPlayer::GetDefaultBotAndShowBuilder() {
    if (Game::Preloader) Game::Preloader->Show();
    Formation& lineup = *Game::State().Team().BeforeMatchFormation();
    lineup.PlayersOnField().Clear();
    vamra::Strategy strategy = lineup.Strategy();
    strategy.set_general_tactic(50);
    strategy.set_pass_style(300);
    strategy.set_play_style(600);
    // The changes were made to a copy and reach the lineup only here.
    lineup.SetStrategy(strategy);
    // Listening starts before the match is created, so an early answer is not missed.
    Game::ServerEventSystem().Add(ServerCmd::PvpLeagueStartTutorialMatch, this, &TutorialPlayer::OnPvpOpponentReceived);
    Game::Match().CreateMatch(TUTORIAL_BOT_ID, MatchType::PvPLeague);
}

void TutorialPlayer::OnPvpOpponentReceived() {
    // Taken off first, so that one request is answered once, whatever the outcome below.
    Game::ServerEventSystem().Remove(ServerCmd::PvpLeagueStartTutorialMatch, this,
                                     &TutorialPlayer::OnPvpOpponentReceived);
    if (!Game::Match().OpponentTeam()) return Log(LogLevel::Warning, "[TutorialController] Opponent team is null!!!");
    if (Game::Preloader) Game::Preloader->Hide();
    Game::WindowsManager().OpenWindow(PrefabNames::TeamBuilder, BuilderType::BeforeMatch);
}

// The player cannot scroll, so the substitute is from the top of the list: a defender, else the second goalkeeper.
void TutorialPlayer::GivePlayerInjury() {
    constexpr int ROWS_IN_VIEW = 7;
    using enum engine::Positions;
    const Formation& lineup = *Game::State().Team().HalfTimeFormation;
    const auto onField = [&lineup](engine::Positions position) {
        return FirstOfTeam([&](const Player& one) { return one.Position() == position && lineup.ContainsPlayer(one); });
    };
    // A spare goalkeeper is kept but the search goes on, and a later spare who fits replaces him.
    // With a goalkeeper in row 2 and a defender in row 6 the defender wins; were he in row 8, the
    // loop would have stopped and the goalkeeper would stay.
    for (int row = 0; const PlayerPtr& fresh : Game::State().Team().SortedByPosition()) {
        // Rows are counted before anyone is passed over, since players who are on the field take
        // up rows in view too.
        if (++row > ROWS_IN_VIEW) break;
        if (lineup.ContainsPlayer(*fresh) || fresh->FieldProblem(&lineup) != CanBeOnFieldProblem::None) continue;
        const PlayerPtr tired = onField(fresh->Position()) ? onField(fresh->Position()) : onField(CD);
        if (!tired) continue;
        _targetPlayer = fresh;
        _subsStatePlayer = tired;
        _substitutionState = true;
        if (fresh->Position() != GK) break;
    }
    if (_substitutionState)
        Log(LogLevel::Info, "[TutorialController] Injury kicker name = " + _subsStatePlayer->FullName());
}

void TutorialPlayer::SetupSubstitutionUI() {
    CustomInputSystem::DisableLeftMouseDrag = false;
    _staging.marks.push_back({BUILDER_PLAYER_AVATAR_CELL_TAG,
                              {Touch::WITH_CHILDREN, tables::HighLightWithoutShadow, tables::ButtonsTutorialBlue}});
    DisableElementScrollRect();
    // These tags switch on more than the hand: HelpWithDrag runs only while dragFromTag is set,
    // and ShowPointers adds the line between both ends while _substitutionState is true.
    _staging.dragFromTag = BUILDER_PLAYER_CELL_TAG;
    _staging.dragToTag = BUILDER_PLAYER_AVATAR_CELL_TAG;
}

void TutorialPlayer::EndSubstitutionState() {
    // Clears what GivePlayerInjury set: the line is no longer shown, the two players are let go,
    // and dragging is locked again.
    _substitutionState = false;
    _targetPlayer = _subsStatePlayer = nullptr;
    CustomInputSystem::DisableLeftMouseDrag = true;
}

void TutorialPlayer::SetupTacticUI() {
    CustomInputSystem::DisableLeftMouseDrag = false;
    // Only the frame is given, so touch stays Touch::NONE: the box is lit and framed, but this
    // mark opens no presses in it.
    _staging.marks.push_back({TACTICS_BOX_TAG, {.frame = tables::HighLightShadow}});
    _staging.dragFromTag = HAND_START_TAG;
    _staging.dragToTag = HAND_END_TAG;
}

}  // namespace client
