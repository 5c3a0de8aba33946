#include "app/Game.h"
#include "app/Routiner.h"
#include "app/assets/GObjectPoolManager.h"
#include "app/assets/Preloader.h"
#include "app/connection/ServerEventSystem.h"
#include "model/GameState.h"
#include "model/competitions/LeagueManager.h"
#include "model/competitions/Top100Manager.h"
#include "tables/Parameters.h"
#include "ui/cards/RewardBox.h"
#include "ui/styles/StyleAppliers.h"
#include "ui/text/TovikUIText.h"
#include "ui/widgets/DynamicScrollView.h"
#include "ui/windows/Window.h"

namespace client {
namespace {

// A range of places and what it is paid.
class PositionRewardItem : public Component, public IPoolObject {
public:
    PrefabNames Group() const override { return PrefabNames::PositionRewardItem; }
    void Describe(Description& d) override { d.FIELDS(_place, _styleBack, _stylePlace, _rewards, _you); }

    void UpdateData(int idx, int playerIdx) {
        const tables::SeasonsParams& seasons = Game::Parameters().SeasonsParams;
        const bool isOwn = idx == playerIdx;
        _styleBack->UpdateStyle(isOwn ? 2 : idx % 2);
        _stylePlace->UpdateStyle(isOwn);
        _you->SetActive(isOwn);
        _place->SetText(seasons.GetPlaceRangeByIndex(idx));
        _rewards->Init(seasons.Prize.Resources.at(idx).Rewards, RewardBox::Packs::Shown, RewardBox::Order::AsGiven);
    }

private:
    Weak<TovikUIText> _place;
    Weak<UIColorStyle> _styleBack, _stylePlace;
    Weak<RewardBox> _rewards;
    Weak<Object> _you;
};

// The season's prizes by place, with the row that the club would get now.
class SeasonRewardPopup : public BasePopupWindow, public IDynamicScrollViewDataSource {
public:
    void Describe(Description& d) override {
        BasePopupWindow::Describe(d);
        d.FIELDS(_caption, _scroll);
    }

    void OnActivateWindow() override {
        if (!Game::Inited()) return;
        _caption->Format(Game::Parameters().SeasonsParams.MinElo);
        _scroll->Init(*this);
        Refresh();
        Game::ServerEventSystem().Add(ServerCmd::PvpSeasonFinishEvent, this, &SeasonRewardPopup::OnSeasonFinish);
        if (!Game::State().LeagueManager().IsInActiveSeason()) return;
        Game::ServerEventSystem().Add(ServerCmd::PlayerLeaderboard, this, &SeasonRewardPopup::Refresh);
        Game::Routiner().AddOnTimerTick(this, &SeasonRewardPopup::OnTimerTick);
    }

    void OnCloseAnimationEnd() override {
        EndWaiting();
        _scroll->Clear();
        Game::ServerEventSystem().Remove(this);
        Game::Routiner().RemoveOnTimerTick(this);
        BasePopupWindow::OnCloseAnimationEnd();
    }

    int ItemCount() const override { return static_cast<int>(Game::Parameters().SeasonsParams.Prize.Resources.size()); }
    Component& GetItem() override {
        return *Weak(
            Game::GOPool->PopOrCreate<PositionRewardItem>(PrefabNames::PositionRewardItem, _scroll->Content()));
    }
    void ReturnItem(Component& view) override { Game::GOPool->Push(static_cast<PositionRewardItem&>(view)); }
    void UpdateItem(int index, Component& view) override {
        static_cast<PositionRewardItem&>(view).UpdateData(index, _playerIndex);
    }

private:
    void OnSeasonFinish() { Close(true); }

    void EndWaiting() {
        if (std::exchange(_isWaiting, false) && Game::Preloader) Game::Preloader->Hide();
    }

    void Refresh() {
        EndWaiting();
        const LeagueManager& league = Game::State().LeagueManager();
        const tables::SeasonsParams& seasons = Game::Parameters().SeasonsParams;
        const bool isPaid =
            league.SeasonRewardWaiting() || (league.IsInActiveSeason() && league.CurrentElo() >= seasons.MinElo);
        _playerIndex = isPaid ? seasons.Prize.GetIndexByPlace(league.RatingPositionInSeason()) : -1;
        _scroll->ScrollTo(std::max(_playerIndex - 2, 0));
        _scroll->UpdateData();
    }

    void OnTimerTick() {
        Top100Manager& boards = Game::State().Top100Manager();
        if (boards.GetGlobalByElo().TimeToUpdate() > 0) return;
        _isWaiting = true;
        if (Game::Preloader) Game::Preloader->Show(Preloader::PreloaderType::Blur, "waiting_raiting_update");
        boards.UpdateLeaderBoards();
    }

    Weak<TovikUIText> _caption;
    Weak<DynamicScrollView> _scroll;
    int _playerIndex = -1;
    bool _isWaiting = false;
};

const Components<PositionRewardItem, SeasonRewardPopup> registeredSeasonRewardPopup;

}  // namespace
}  // namespace client
