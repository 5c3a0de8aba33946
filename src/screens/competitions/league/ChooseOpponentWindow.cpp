#include "app/Game.h"
#include "app/assets/Preloader.h"
#include "app/connection/ServerEventSystem.h"
#include "match/Match.h"
#include "model/CurrentRows.h"
#include "model/Formats.h"
#include "model/GameState.h"
#include "model/TeamBuilderLink.h"
#include "model/Tutorial.h"
#include "model/squad/PlayerTeam.h"
#include "platform/animation/Animator.h"
#include "platform/scene/Layers.h"
#include "screens/competitions/league/OpponentInfoItem.h"
#include "ui/styles/StyleAppliers.h"
#include "ui/text/TovikUIText.h"
#include "ui/widgets/TovikUIButton.h"
#include "ui/windows/WindowsManager.h"

namespace client {
namespace {

using BotsPtr = std::shared_ptr<vamra::PvpBotsResponse>;

// One of the three opponents.
class ChooseOpponentCell : public Component {
public:
    void Describe(Description& d) override {
        d.FIELDS(_animator, _opponentInfo, _best11, _elo, _startMatchBtn, _challenge, _challengeStyles,
                 &ChooseOpponentCell::ChooseAnimationCompleted);
    }

    void Init(const vamra::OpponentShortInfo& bot, int ownBest11) {
        constexpr int EVEN_WITHIN = 5;
        constexpr const char* CHALLENGES[] = {"opponent_weaker", "opponent_even", "opponent_stronger"};
        BotId = bot.id();
        BotBest11 = bot.best11();
        _opponentInfo->Init(bot);
        _best11->SetText(std::to_string(BotBest11));
        _elo->SetText(NumberWithSpaces(bot.elo()));
        const int challenge = 1 + (BotBest11 > ownBest11 + EVEN_WITHIN) - (BotBest11 < ownBest11 - EVEN_WITHIN);
        _challenge->SetAlias(CHALLENGES[challenge]);
        for (const auto& style : _challengeStyles) style->UpdateStyle(challenge);
        SetStartEnabled(true);
    }

    void SetStartEnabled(bool enabled) { _startMatchBtn->SetButtonEnabled(enabled); }

    void SetState(bool selected) {
        SetStartEnabled(false);
        _animator->SetTrigger(selected ? "Choosed" : "NotChoosed");
    }

    int64_t BotId = 0;
    int BotBest11 = 0;
    Event<> OnChosen;  // Its animation has ended.

private:
    void ChooseAnimationCompleted() { OnChosen.Raise(); }

    Weak<Animator> _animator;
    Weak<OpponentInfoItem> _opponentInfo;
    Weak<TovikUIText> _best11, _elo, _challenge;
    std::vector<Weak<UIColorStyle>> _challengeStyles;
    Weak<TovikUIButton> _startMatchBtn;
};

// Arguments: the server's bots, and perhaps the index of one to take at once. It is in no stack: whoever wants it back
// opens it anew, so that a choice is never made twice.
class ChooseOpponentWindow : public BasePopupWindow {
public:
    void Describe(Description& d) override {
        BasePopupWindow::Describe(d);
        d.FIELDS(_backButton, _opponentCells, _ownStrength, &ChooseOpponentWindow::OnStartMatchClick);
    }

    void Awake() override {
        BasePopupWindow::Awake();
        for (const auto& cell : _opponentCells) cell->OnChosen.Add(this, &ChooseOpponentWindow::OnChooseAnimationEnd);
    }

    void SetupLayer() override {
        if (int layer = 0; FindLayer("UI", layer)) SetLayerWithChildren(GetObject(), layer);
    }

    using BasePopupWindow::Open;
    void Open(const WindowArgs& args) override;
    void ReOpen(const WindowArgs& args) override { Open(args); }
    void OnCloseAnimationEnd() override;

private:
    void OnStartMatchClick(int index);
    static void WarnOfStrength(BotsPtr bots, int index);
    void SelectCell(int index);
    void AllowLeaving(bool allowed) { _backButton->SetButtonEnabled(BackIsActive = allowed); }
    void OnChooseAnimationEnd() { CloseWithCheck(true); }
    void CloseWithCheck(bool showPreloader);
    void PvpOpponentReceived();
    void StartMatchError();
    static void OpenBuilder() { Game::WindowsManager().OpenWindow(PrefabNames::TeamBuilder, BuilderType::BeforeMatch); }

    Weak<TovikUIButton> _backButton;
    Weak<TovikUIText> _ownStrength;
    std::vector<Weak<ChooseOpponentCell>> _opponentCells;
    BotsPtr _lastBotsData;
    bool _canCloseWindow = false;  // One of the two has come: the end of the animation, or the answer.
    bool _hasMatch = false;
};
const Components<ChooseOpponentCell, ChooseOpponentWindow> registeredChooseOpponentWindow;

void ChooseOpponentWindow::Open(const WindowArgs& args) {
    BasePopupWindow::Open(args);
    AllowLeaving(true);
    const auto* bots = args.Find<BotsPtr>(0);
    _lastBotsData = bots ? *bots : nullptr;
    const int own = Game::State().Team().Skill();
    _ownStrength->Format(own);
    if (!_lastBotsData || _lastBotsData->bots_size() < std::ssize(_opponentCells)) {
        for (const auto& cell : _opponentCells) cell->SetStartEnabled(false);
        return Log(LogLevel::Error, "args: botdata less than 3");
    }
    for (int i = 0; const auto& cell : _opponentCells) cell->Init(_lastBotsData->bots(i++), own);
    if (const auto index = args.Find<int>(1)) SelectCell(*index);
}

void ChooseOpponentWindow::OnStartMatchClick(int index) {
    const int64_t limit = int64_t{Game::State().Team().Skill()} + CurrentLeagueBest11Delta();
    if (_opponentCells.at(index)->BotBest11 < limit || !IsTutorialComplete()) return SelectCell(index);
    WarnOfStrength(_lastBotsData, index);
}

void ChooseOpponentWindow::WarnOfStrength(BotsPtr bots, int index) {
    const auto train = [] { Game::WindowsManager().OpenWindow(PrefabNames::TeamWindow); };
    const auto dialog = WindowsManager::OpenPopup<PopupDialogWindow>("need_training", train);
    if (!dialog) return;
    dialog->SetHeader("need_training_title");
    dialog->RightButtonText().SetAlias("training");
    dialog->LeftButtonText().SetAlias("continue");
    dialog->LeftButton().OnClick.Do(dialog.Get(), [bots, index] {
        Game::WindowsManager().OpenWindow(PrefabNames::ChooseOpponentWindow, bots, index);
    });
    // The cross and the back key lead back to the choice; neither may start a match.
    dialog->CloseButton().GetObject().SetActive(true);
    dialog->UseLeftBtnActionOnBack = false;
    dialog->OnBack.Do(dialog.Get(),
                      [bots] { Game::WindowsManager().OpenWindow(PrefabNames::ChooseOpponentWindow, bots); });
}

void ChooseOpponentWindow::SelectCell(int index) {
    if (!Game::Match().CreateMatch(_opponentCells.at(index)->BotId, MatchType::PvPLeague)) return;
    AllowLeaving(false);
    _canCloseWindow = false;
    for (int i = 0; const auto& cell : _opponentCells) cell->SetState(i++ == index);
    for (const ServerCmd command : {ServerCmd::StartMatch, ServerCmd::PvpLeagueStartTutorialMatch})
        Game::ServerEventSystem().Add(command, this, &ChooseOpponentWindow::PvpOpponentReceived,
                                      ServerEventPriority::Default, &ChooseOpponentWindow::StartMatchError);
}

void ChooseOpponentWindow::CloseWithCheck(bool showPreloader) {
    if (std::exchange(_canCloseWindow, true))
        Close(true);
    else if (showPreloader && Game::Preloader)
        Game::Preloader->Show();
}

void ChooseOpponentWindow::PvpOpponentReceived() {
    Game::ServerEventSystem().Remove(this);
    if (Game::Preloader) Game::Preloader->Hide();
    if (!IsActive()) return OpenBuilder();  // Another popup has taken its place, but the match is there.
    _hasMatch = true;
    CloseWithCheck(false);
}

void ChooseOpponentWindow::StartMatchError() {
    Game::ServerEventSystem().Remove(this);
    Game::Match().ClearAll();
    if (Game::Preloader) Game::Preloader->Hide();
    WindowsManager::OpenPopup("tech_works_soon");  // In this window's place.
}

void ChooseOpponentWindow::OnCloseAnimationEnd() {
    BasePopupWindow::OnCloseAnimationEnd();
    if (std::exchange(_hasMatch, false) && Game::Match().OpponentTeam()) OpenBuilder();
}

}  // namespace
}  // namespace client
