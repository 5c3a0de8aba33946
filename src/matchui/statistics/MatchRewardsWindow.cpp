#include "app/Game.h"
#include "app/GlobalTimer.h"
#include "app/Routiner.h"
#include "app/assets/AssetsManager.h"
#include "engine/core/TimeRecord.h"
#include "matchui/MatchSides.h"
#include "matchui/TeamBadge.h"
#include "model/Formats.h"
#include "model/GameState.h"
#include "model/TutorialController.h"
#include "model/competitions/LeagueManager.h"
#include "platform/time/Changes.h"
#include "tables/Parameters.h"
#include "ui/rewards/AnimationRewardItem.h"
#include "ui/rewards/BaseRewardsWindow.h"
#include "ui/rewards/RewardLight.h"
#include "ui/sound/SoundManager.h"
#include "ui/styles/StyleAppliers.h"
#include "ui/text/TovikUIText.h"

namespace client {
namespace {

// The competition of a match, and how far in it.
class MatchTypeLbl : public Component {
public:
    void Describe(Description& d) override { d.FIELDS(_matchTypeLbl, _matchStateLbl, _leaguesColors, _stageColors); }

    void Show(const LastMatchInfo& info) {
        const int stage = info.MatchStateStage;
        const std::string round = "tour_stage_" + ToText(stage);
        switch (info.Type) {
            case MatchType::PvPLeague:
                return Show("league_name_stat", "upper_league_" + ToText(stage), *_leaguesColors, stage);
            case MatchType::PvEChampionship:
                Show("championship_name_stat", "champ_round", *_stageColors, 0);
                return _matchStateLbl->Format(stage + 1);
            case MatchType::PvEWorldTour:
                return Show("world_tour_name_stat", round, *_stageColors, stage);
            case MatchType::PvPTournament:
                return Show("pvp_tour_name_stat", round, *_stageColors, stage);
            case MatchType::PvEChampionsLeague:
                return Show("champions_league_name_stat", round, *_stageColors, stage);
            default:
                Log(LogLevel::Error, "can't format MatchType " + ToText(info.Type));
        }
    }

    void SetFontSize(float size) {
        _matchTypeLbl->SetFontSize(size);
        _matchStateLbl->SetFontSize(size);
    }

private:
    void Show(const char* type, const std::string& state, const ColorStyle& colors, int index) {
        _matchTypeLbl->SetAlias(type);
        _matchStateLbl->SetAlias(state);
        _matchStateLbl->SetColor(colors.Has(index) ? colors.GetColorByIndex(index) : Color());
    }

    Weak<TovikUIText> _matchTypeLbl, _matchStateLbl;
    const ColorStyle *_leaguesColors = nullptr, *_stageColors = nullptr;
};

enum class RewardScreenStyle {
    VictoryGlow,
    DefeatGlow,
    DefeatAlphaGradient,
    VictoryAlphaGradient,
    DrawGlow,
    DrawAlphaGradient
};

// How a match ended and what it brought. Argument: its LastMatchInfo, else that of the current match.
class MatchRewardsWindow : public BaseRewardsWindow {
public:
    void Describe(Description& d) override;
    void Open() override { Open(WindowArgs()); }
    void Open(const WindowArgs& args) override;
    void Close(bool removeFromStack) override;
    void RightButtonClick() override;

private:
    bool CheckResource(const vamra::ResourceUpdate& upd) override;
    void UpdateElements(PlayerMatchResult result);
    void UpdateElements(RewardScreenStyle glow, RewardScreenStyle gradient, const char* alias, ResourceNames sound);
    void UpdateTextElements(MatchResultType resultType);
    void ShowScore(const LastMatchInfo& info);
    void InitializeSponsorPack(const vamra::SponsorPack& pack);
    void InitializeResources(const LastMatchInfo& info);
    void InitializeFonts();
    static void AddEloUpdate(std::vector<vamra::ResourceUpdate>& updates, const LastMatchInfo& info);
    static int64_t TimeInRewardScreen(MatchResultType resultType);
    void UpdatePvpTournament(const LastMatchInfo& info);
    void OnTimerTick();

    Weak<MatchTypeLbl> _matchText;
    Weak<TovikUIText> _infoText, _score;
    Weak<TeamBadge> _leftSide, _rightSide;
    Weak<RewardLight> _light;
    Weak<UIColorStyle> _glowStyle, _alphaGradientStyle;
    Weak<RectTransform> _textPlacement;
    ResourceNames _victorySound = ResourceNames::RewardSound, _drawSound = ResourceNames::Click2Sound,
                  _defeatSound = ResourceNames::Click2Sound;
    int64_t _timeToClose = 0;
    bool _limitedResources = false;
};
const Components<MatchTypeLbl, MatchRewardsWindow> registeredMatchRewardsWindow;

void MatchRewardsWindow::Describe(Description& d) {
    BaseRewardsWindow::Describe(d);
    d.FIELDS(_matchText, _infoText, _score, _leftSide, _rightSide, _light, _glowStyle, _alphaGradientStyle,
             _textPlacement);
}

void MatchRewardsWindow::Open(const WindowArgs& args) {
    BaseRewardsWindow::Open(args);
    if (Game::SoundManager) Game::SoundManager->StopMatchBgSound();
    const auto* given = args.Find<std::shared_ptr<LastMatchInfo>>(0);
    const LastMatchInfo& info = given && *given ? **given : *CurrentMatch().LastMatchInfo();
    _matchText->Show(info);
    UpdateElements(info.Result);
    UpdateTextElements(info.ResultType);
    ShowScore(info);

    PopupHeader->Transform().SetLocalScale(vec3(2.2f));
    _sequence->Append(ScaleTo(PopupHeader->Transform(), vec3(1), .4).By(Ease::OUT_BACK));
    if (info.Result == PlayerMatchResult::Victory) _sequence->Call([this] { _light->Confetti(); });
    if (info.SponsorPack) InitializeSponsorPack(*info.SponsorPack);
    InitializeResources(info);
    _sequence->AddComplete([] { Tutor().OnRewardWindowAnimationEnd(); });

    InitializeFonts();
    UpdatePvpTournament(info);
}

// Without rewards the words have the stage to themselves.
void MatchRewardsWindow::InitializeFonts() {
    const bool isAlone = _rewards.empty();
    _textPlacement->SetAnchoredPosition({0, isAlone ? 0 : 310});
    _matchText->SetFontSize(isAlone ? 82 : 60);
    TextSettings header = PopupHeader->Settings();
    header.maxSize = isAlone ? 205 : 140;
    PopupHeader->SetSettings(header);
}

void MatchRewardsWindow::UpdateElements(PlayerMatchResult result) {
    using enum RewardScreenStyle;
    _light->GetObject().SetActive(result != PlayerMatchResult::Defeat);
    if (result == PlayerMatchResult::Victory)
        UpdateElements(VictoryGlow, VictoryAlphaGradient, "win", _victorySound);
    else if (result == PlayerMatchResult::Draw)
        UpdateElements(DrawGlow, DrawAlphaGradient, "draw", _drawSound);
    else
        UpdateElements(DefeatGlow, DefeatAlphaGradient, "lose", _defeatSound);
}

void MatchRewardsWindow::UpdateElements(RewardScreenStyle glow, RewardScreenStyle gradient, const char* alias,
                                        ResourceNames sound) {
    _glowStyle->UpdateStyle(static_cast<int>(glow));
    _alphaGradientStyle->UpdateStyle(static_cast<int>(gradient));
    _light->SetColor(_glowStyle->TargetGraphic()->GetColor());
    PopupHeader->SetAlias(alias);
    PlaySound(sound);
}

void MatchRewardsWindow::UpdateTextElements(MatchResultType resultType) {
    _infoText->GetObject().SetActive(resultType != MatchResultType::Standard);
    if (resultType == MatchResultType::Standard) return;
    PopupHeader->SetAlias(resultType == MatchResultType::TechWin ? "tech_win" : "tech_lose");
    _infoText->SetAlias(resultType == MatchResultType::TechWin ? "tech_win_descr" : "tech_lose_descr");
}

void MatchRewardsWindow::ShowScore(const LastMatchInfo& info) {
    const auto& lastTime = CurrentMatch().CurrentTimeRecord();
    const bool wasPlayed = info.ResultType == MatchResultType::Standard && lastTime && info.Opponent;
    _score->GetObject().Parent()->SetActive(wasPlayed);
    if (!wasPlayed) return;
    _leftSide->Show(CurrentMatch().PlayerTeam());
    _rightSide->Show(*info.Opponent);
    const ShownScore score = ScoreOf(*lastTime->GetLastFrame());
    const std::string kicks =
        score.shootOut ? Format(" <size=32>({0} - {1})</size>", score.shootOut->user, score.shootOut->opponent) : "";
    _score->SetText(Format("{0} - {1}", score.goals.user, score.goals.opponent) + kicks);
}

void MatchRewardsWindow::InitializeSponsorPack(const vamra::SponsorPack& pack) {
    auto* item =
        Game::AssetsManager().AddObject<AnimationSponsorPackRewardItem>(PrefabNames::SponsorPackRewardItem, Content());
    Weak(item)->Initialize(pack);
    AddReward(*item);
}

// A league match that was not won always tells where the rating stands.
void MatchRewardsWindow::AddEloUpdate(std::vector<vamra::ResourceUpdate>& updates, const LastMatchInfo& info) {
    if (info.Type != MatchType::PvPLeague || info.Result == PlayerMatchResult::Victory) return;
    if (std::ranges::count(updates, vamra::ELO, &vamra::ResourceUpdate::type) > 0) return;
    updates.emplace_back().set_type(vamra::ELO);
    updates.back().set_actual_amount(Game::State().LeagueManager().CurrentElo());
}

void MatchRewardsWindow::InitializeResources(const LastMatchInfo& info) {
    std::vector<vamra::ResourceUpdate> updates;
    if (info.Rewards)
        updates.assign(info.Rewards->resource_updates().resource_updates().begin(),
                       info.Rewards->resource_updates().resource_updates().end());
    _limitedResources = info.Rewards && info.Rewards->resource_limited().value();

    if (info.Rewards) AddEloUpdate(updates, info);
    InitializeTween(updates);
    for (const auto& item : _rewards)
        if (auto* elo = dynamic_cast<AnimationEloRewardItem*>(item.Get())) elo->Initialize(info.Result);
}

bool MatchRewardsWindow::CheckResource(const vamra::ResourceUpdate& upd) {
    return upd.delta() > 0 || (upd.delta() == 0 && _limitedResources) || upd.type() == vamra::ELO;
}

int64_t MatchRewardsWindow::TimeInRewardScreen(MatchResultType resultType) {
    const auto& options = Game::Parameters().PvPTournamentParameters.Options;
    return resultType == MatchResultType::TechWin ? options.TimeInRewardsScreenTechWin : options.TimeInRewardsScreen;
}

void MatchRewardsWindow::UpdatePvpTournament(const LastMatchInfo& info) {
    RightButtonText().SetAlias(info.Type == MatchType::PvPTournament ? "continue_with_timer" : "continue");
    if (info.Type != MatchType::PvPTournament) return;
    const int64_t seconds = TimeInRewardScreen(info.ResultType);
    _timeToClose = Game::Timer().UnixTimeMs() + 1000 * seconds;
    RightButtonText().Format(seconds);
    Game::Routiner().AddOnTimerTick(this, &MatchRewardsWindow::OnTimerTick);
}

void MatchRewardsWindow::OnTimerTick() {
    const int64_t left = GetTimeToServerEndTime(_timeToClose);
    left > 0 ? RightButtonText().Format(left) : RightButtonClick();
}

void MatchRewardsWindow::RightButtonClick() {
    if (!IsActive()) return;
    BaseRewardsWindow::RightButtonClick();
    CurrentMatch().OnCloseMatchRewards();
}

void MatchRewardsWindow::Close(bool removeFromStack) {
    Game::Routiner().RemoveOnTimerTick(this);
    BaseRewardsWindow::Close(removeFromStack);
}

}  // namespace
}  // namespace client
