#include "app/Game.h"
#include "app/assets/GObjectPoolManager.h"
#include "app/assets/Preloader.h"
#include "app/assets/SceneLoader.h"
#include "app/text/LocaleString.h"
#include "engine/core/TimeRecord.h"
#include "match/MatchSurroundings.h"
#include "match/replays/MatchForReplay.h"
#include "match/replays/ReplayController.h"
#include "matchui/CompetitionNames.h"
#include "matchui/MatchSides.h"
#include "model/GameState.h"
#include "model/competitions/PvPTournamentManager.h"
#include "tables/Parameters.h"
#include "ui/cards/ShirtItem.h"
#include "ui/styles/StyleAppliers.h"
#include "ui/text/TovikUIText.h"
#include "ui/windows/WindowsManager.h"

namespace client {
namespace {

class ReplayItem : public Component, public IPoolObject {
public:
    PrefabNames Group() const override { return PrefabNames::ReplayItem; }
    void BeforePush() override { OnPlay.Clear(); }
    void Describe(Description& d) override {
        d.FIELDS(_date, _time, _matchStateID, _matchStateStage, _shirt, _opponentName, _score, _scoreStyles,
                 &ReplayItem::OnPlayClick, &ReplayItem::OnShareClick);
    }

    void Init(const ReplayInfo& info) {
        _info = info;
        _date->SetText(Literal(info.Date));
        _time->SetText(Literal(info.Time));
        _shirt->UpdateShirt(info.OpponentTeam.TshirtInfo.ToTshirt());
        _opponentName->SetText(Literal(info.OpponentTeam.Name));
        const CompetitionNames names(info);
        _matchStateID->SetText(names.competition);
        _matchStateStage->SetText(names.stage);
        _matchStateStage->GetObject().SetActive(!names.stage.empty());

        const int own = info.PlayerScore, others = info.OpponentScore;
        const int ownKicks = info.PlayerPenaltyScore, othersKicks = info.OpponentPenaltyScore;
        _score->SetText(ownKicks == -1 || othersKicks == -1
                            ? Format("{0}:{1}", own, others)
                            : Format("{0}:{1}({2}:{3})", own - ownKicks, others - othersKicks, ownKicks, othersKicks));
        for (const auto& style : _scoreStyles) style->UpdateStyle(own > others ? 0 : own == others ? 1 : 2);
    }

    Event<const ReplayInfo&> OnPlay;

private:
    void OnPlayClick() {
        if (!Game::State().PvPTournamentManager().IsInTheRunning()) return OnPlay.Raise(_info);
        WindowsManager::OpenPopup("playing_pvp_tournament_right_now");
    }
    void OnShareClick() { Game::WindowsManager().OpenWindow(PrefabNames::ShareReplayToSupport, _info); }

    Weak<TovikUIText> _date, _time, _matchStateID, _matchStateStage, _opponentName, _score;
    Weak<BaseShirtItem> _shirt;
    std::vector<Weak<UIColorStyle>> _scoreStyles;
    ReplayInfo _info;
};

// The matches that this device has kept, the newest first.
class ReplaysWindow : public Window {
public:
    void Describe(Description& d) override {
        Window::Describe(d);
        d.FIELDS(_content, _noReplays, _replayDescr);
    }

    void OnActivateWindow() override {
        if (Game::Inited()) Fill();
    }

    void OnCloseAnimationEnd() override {
        if (std::exchange(_isLoading, false)) GiveUp();
        ReturnRows();
        Window::OnCloseAnimationEnd();
    }

private:
    static ReplayController& Store() { return Game::ReplayController(); }

    void Fill() {
        ReturnRows();
        _replayDescr->Format(Game::Parameters().GlobalParams.SaveReplayCount);
        const std::vector<ReplayInfo>& replays = Store().Replays();
        _noReplays->SetActive(replays.empty());
        for (auto info = replays.rbegin(); info != replays.rend(); ++info) {
            const auto& row =
                _replayItems.emplace_back(Game::GOPool->PopOrCreate<ReplayItem>(PrefabNames::ReplayItem, *_content));
            row->Init(*info);
            row->OnPlay.Add(this, &ReplaysWindow::LoadReplayClick);
        }
    }

    void ReturnRows() {
        for (const auto& row : std::exchange(_replayItems, {}))
            if (row && Game::GOPool) Game::GOPool->Push(*row);
    }

    void LoadReplayClick(const ReplayInfo& info) {
        if (!_isLoading) StartTask(Load(info));
    }

    // The match is generated before the scene changes: one that would not go as it did is never shown.
    Task Load(ReplayInfo info) {
        const auto replay = Store().LoadReplayById(info.Id);
        if (!replay || replay->AllTimes.empty()) co_return LoadReplayError(info.Id);
        Match& match = CurrentMatch();
        if (!match.LoadReplay(replay)) co_return;
        _isLoading = true;
        if (Game::Preloader) Game::Preloader->Show(Preloader::PreloaderType::Logo);
        const size_t times = replay->AllTimes.size();
        co_await Until([&match, times] { return !match.IsReplayMatch() || match.TimeRecords().size() == times; });
        _isLoading = false;

        const bool isGenerated = match.IsReplayMatch();
        if (isGenerated && IsSameMatch(info, *match.CurrentTimeRecord()))
            co_return Game::SceneLoader().LoadScene(surroundings::VIEWER_SCENE, true);
        GiveUp();
        if (!isGenerated) co_return LoadReplayError(info.Id);
        WindowsManager::OpenPopup("replay_outdated");
    }

    static bool IsSameMatch(const ReplayInfo& info, const engine::TimeRecord& lastTime) {
        return FromUserSide(lastTime.Stats.Scores) == SidePair{info.PlayerScore, info.OpponentScore} &&
               info.WentLike(lastTime);
    }

    static void GiveUp() {
        CurrentMatch().ClearAll();
        if (Game::Preloader) Game::Preloader->Hide();
    }

    void LoadReplayError(int id) {
        Store().DeleteReplay(id);
        Fill();
        WindowsManager::OpenPopup("replay_error");
    }

    Weak<Object> _content, _noReplays;
    Weak<TovikUIText> _replayDescr;
    std::vector<Weak<ReplayItem>> _replayItems;
    bool _isLoading = false;
};

const Components<ReplayItem, ReplaysWindow> registeredReplaysWindow;

}  // namespace
}  // namespace client
