#include "screens/main/ManagerLevel.h"
#include "app/EventManager.h"
#include "app/Game.h"
#include "app/InternalSettings.h"
#include "app/services/OutsideServices.h"
#include "app/text/Localization.h"
#include "model/CurrentRows.h"
#include "model/GameRules.h"
#include "model/GameState.h"
#include "model/ManagerRanks.h"
#include "model/TutorialController.h"
#include "model/VipRanks.h"
#include "platform/storage/Preferences.h"
#include "platform/time/Changes.h"
#include "platform/ui/CanvasGroup.h"
#include "tables/Parameters.h"
#include "ui/rewards/AnimationWindow.h"
#include "ui/rewards/RewardLight.h"
#include "ui/sound/SoundManager.h"
#include "ui/text/TovikUIText.h"
#include "ui/widgets/SmallWidgets.h"
#include "ui/widgets/TovikUIButton.h"
#include "ui/windows/WindowsManager.h"
#include "ui/windows/WindowsQueue.h"

#include <vamra.pb.h>

// The manager's level: its bars, and the window for a new one with the question whether he likes the game.
namespace client {
namespace {

constexpr const char* SHOW_REVIEW_KEY = "ShowReview";
constexpr const char* LEVEL_UP_KEY = "LevelUp";
constexpr int LevelUpToShowReview[] = {3, 4, 5};

std::string LevelUpFlag(int level) { return LEVEL_UP_KEY + ToText(level); }
void SetShowReview(bool enable) { Game::Preferences().SetInt(SHOW_REVIEW_KEY, enable); }

bool IsShowReviewEnabled() {
    if (!Game::Preferences().Has(SHOW_REVIEW_KEY)) SetShowReview(true);
    return Game::Preferences().GetInt(SHOW_REVIEW_KEY) == 1;
}

bool IsFirstLevelUp() {
    const int level = Game::ClubInfo().manager_level();
    if (!std::ranges::count(LevelUpToShowReview, level) || Game::Preferences().Has(LevelUpFlag(level))) return false;
    Game::Preferences().SetInt(LevelUpFlag(level), 1);
    return true;
}

// Its texts are "rating_wind_STEP", "rating_STEP_yes" and "rating_STEP_no".
void AskAboutRating(const std::string& step, std::function<void()> yes, std::function<void()> no = {}) {
    Game::WindowsQueue().AddShowWindowFunc(
        [=]() -> Weak<Window> {
            const auto dialog = WindowsManager::OpenPopup<PopupDialogWindow>("rating_wind_" + step, yes);
            if (!dialog) return nullptr;
            dialog->SetHeader("rating_window_title");
            dialog->RightButtonText().SetAlias("rating_" + step + "_yes");
            dialog->LeftButtonText().SetAlias("rating_" + step + "_no");
            if (no) dialog->LeftButton().OnClick.Do(dialog.Get(), no);
            return dialog.Get();
        },
        true);
}

void OfferPage(const std::string& step, const std::string& address, void (*open)()) {
    if (address.empty()) return;
    AskAboutRating(step, [open] {
        SetShowReview(false);
        open();
    });
}

void ShowReviewWindow() {
    const auto& paths = Game::InternalSettings().Paths;
    if (paths.PlayMarket.empty() || !IsTutorialComplete() || !IsShowReviewEnabled() || !IsFirstLevelUp()) return;
    AskAboutRating(
        "base", [&paths] { OfferPage("yes", paths.PlayMarket, AppReviewService::Request); },
        [&paths] { OfferPage("no", paths.Support, HelpshiftHandler::ShowFAQ); });
}

// The key of its name; nullptr when these levels open none. One gain can bring several levels.
const char* ModeUnlocked(int from, int level) {
    const tables::ManagerProgress& table = Game::Parameters().ManagerProgress;
    for (const auto& [needed, mode] : {std::pair{table.WTLevelUnlock, "PvEWorldTour"},
                                       {table.PvPTourLevelUnlock, "PvPTournament"},
                                       {table.ChampLevelUnlock, "PvPChampionship"},
                                       {table.ChampionsLeagueUnlock, "PvEChampionsLeague"}})
        if (needed > from && needed <= level) return mode;
    return nullptr;
}

// Argument: the level that he had, if it is not the one before.
class ManagerLevelUpAnimationWindow : public AnimationWindow {
public:
    void Describe(Description& d) override {
        AnimationWindow::Describe(d);
        d.FIELDS(_levelText, _newGameModeText, _newMode, _emblem, _title, _light);
    }

    void RightButtonClick() override {
        if (_sequence) return OnClick();  // The back key, before there is a button.
        if (IsPvPTournamentUnlock()) Tutor().ShowHelpIfNeed(TutorialController::PVP_TOUR_HELP_NAME);
        ShowReviewWindow();
        AnimationWindow::RightButtonClick();
    }

private:
    void InitWindow() override { InitWindow(WindowArgs()); }
    void InitWindow(const WindowArgs& args) override {
        const int level = Game::ClubInfo().manager_level();
        const int before = args.Find<int>(0).value_or(level - 1);
        const char* mode = ModeUnlocked(before, level);
        _levelText->SetText(ToText(before));
        _newMode->GetObject().SetActive(mode);
        if (mode) _newGameModeText->Format(Localization::Get(mode).String);
        RightButton().GetObject().SetActive(false);
        _light->SetColor(ResourceColor(vamra::MANAGER_XP));
        Animate(level);
    }

    // The emblem rises with the old number, which the new one knocks out.
    void Animate(int level) {
        RectTransform& number = _levelText->Transform();
        for (RectTransform* part : {_emblem.Get(), _title.Get(), &_light->Transform()}) part->SetLocalScale(vec3(0));
        number.SetLocalScale(vec3(1));
        _newMode->SetAlpha(0);
        Tween& show = NewSequence();
        show.Append(ScaleTo(*_emblem, vec3(.85f), .5).By(Ease::OUT_BACK))
            .Join(ScaleTo(_light->Transform(), vec3(.5f), .5));
        show.Pause(.25).Append(ScaleTo(number, vec3(0), .2).By(Ease::IN_BACK)).Call([this, level] {
            _levelText->SetText(ToText(level));
            _light->Burst();
            _light->Confetti();
            PlaySound(ResourceNames::RewardSound);
        });
        show.Append(ScaleTo(number, vec3(1), .7).By(Ease::OUT_ELASTIC))
            .Join(ScaleTo(*_emblem, vec3(1), .4).By(Ease::OUT_BACK));
        show.Join(ScaleTo(_light->Transform(), vec3(1), .4)).Join(ScaleTo(*_title, vec3(1), .45).By(Ease::OUT_BACK));
        show.Append(FadeTo(*_newMode, 1, .3)).AddComplete([this] { OnAnimationEnd(); });
    }

    void OnAnimationEnd() {
        _sequence = nullptr;
        RightButton().GetObject().SetActive(true);
        if (!IsTutorialComplete()) Tutor().OnManagerLvlUp();
    }

    Weak<TovikUIText> _levelText, _newGameModeText;
    Weak<CanvasGroup> _newMode;
    Weak<RectTransform> _emblem, _title;
    Weak<RewardLight> _light;
};

// In the main scene. It also shows a level that was reached in another one.
class ManagerLevelUpHandler : public Component {
public:
    void Start() override {
        EventManager::AddEventListener(InGameEvent::ManagerLevelChange, this,
                                       &ManagerLevelUpHandler::OnManagerLevelChange);
        OnManagerLevelChange();
    }

private:
    void OnManagerLevelChange() {
        if (Game::State().LevelBeforeRise && !_showing) _showing = StartTask(ShowLevelUpWindow());
    }

    // Behind the rewards of the same answer, and not in the place of a popup that the player is reading.
    Task ShowLevelUpWindow() {
        co_await NextFrame();
        co_await Until([] { return Game::WindowsQueue().CurrentWindow || !Game::WindowsManager().GetCurrentPopup(); });
        if (const auto before = std::exchange(Game::State().LevelBeforeRise, {}))
            Game::WindowsQueue().AddWindow(PrefabNames::ManagerLevelUpAnimationWindow, true, *before);
    }

    Tasks::Id _showing;
};

template <InGameEvent... EVENTS>
class RankBarOf : public BaseRankBar {
public:
    void Start() override {
        if (!Game::Inited()) return;
        BaseRankBar::Start();
        EventManager::AddEventListener({EVENTS...}, this, &RankBarOf::Refresh);
        Localization::LanguageSwitched.Do(this, [this] { Refresh(); });
    }

private:
    void Refresh() { OnValueChange(); }
};

class ManagerLevelBar : public RankBarOf<InGameEvent::ManagerXpCountChange> {
    void UpdateData() override {
        const tables::ManagerProgressLevel* row = GetCurrentManagerLevelParm();
        _maxValue = row && row->Experience != tables::ManagerProgress::NEVER ? row->Experience : 0;
        _currentValue = _maxValue > 0 ? Game::ClubInfo().manager_xp() : 0;
        _progress = _maxValue > 0 ? static_cast<float>(_currentValue) / static_cast<float>(_maxValue) : 0;
        _currentRankValue = Localization::Format("manager_pack_level", Game::ClubInfo().manager_level());
    }
};

// Not shown while there is no next licence to work for.
class ManagerRankBar : public RankBarOf<InGameEvent::ManagerRankPointsChange> {
    void UpdateData() override {
        BaseRankBar::UpdateData();
        GetObject().SetActive(_maxValue > 0);
    }
};

class VipRankBar : public RankBarOf<InGameEvent::VipRankChange> {
    void UpdateData() override {
        const VipRanks& vip = Game::State().VipRank();
        _currentValue = vip.Points();
        _maxValue = vip.ProgressEndValue();
        _progress = vip.Progress();
        _currentRankValue = "VIP " + ToText(vip.Level());
    }
};

const Components<ManagerLevelUpAnimationWindow, ManagerLevelUpHandler, ManagerLevelBar, ManagerRankBar, VipRankBar>
    registeredVipBar;

}  // namespace

void ClearReviewCache() {
    Game::Preferences().Remove(SHOW_REVIEW_KEY);
    for (const int level : LevelUpToShowReview) Game::Preferences().Remove(LevelUpFlag(level));
}

}  // namespace client
