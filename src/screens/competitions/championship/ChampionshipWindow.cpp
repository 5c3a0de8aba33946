#include "app/Game.h"
#include "app/assets/AssetsManager.h"
#include "app/connection/ServerEventSystem.h"
#include "model/GameState.h"
#include "model/competitions/CompetitionRows.h"
#include "screens/competitions/championship/ChampionshipRows.h"
#include "screens/competitions/championship/DivisionScreen.h"
#include "ui/cups/Cup3D.h"
#include "ui/widgets/TovikUIToggle.h"
#include "ui/windows/WindowsManager.h"
#include "ui/windows/WindowsQueue.h"

#include <champ.pb.h>

namespace client {
namespace {

// Leaves so many rows in the list, and gives each to `fill` with its index.
template <class Row>
void FillRows(Object& list, PrefabNames pattern, size_t count, const auto& fill) {
    while (list.Children().size() > count) list.Children().back()->Destroy();
    for (size_t i = 0; i < count; ++i) {
        if (i == list.Children().size() && !Game::AssetsManager().AddObject(pattern, list)) return;
        fill(*list.Children()[i]->Get<Row>(), i);
    }
}

class ChampionshipWindow : public DivisionScreen {
public:
    void Describe(Description& d) override {
        DivisionScreen::Describe(d);
        d.FIELDS(_tabsObj, _prizesTitle, _tabs, _pages, _tableRows, _rewardRows, _matchesTable, _legend,
                 &ChampionshipWindow::OnTabChange);
    }

private:
    enum Tab { TABLE, MATCHES, REWARDS };

    ChampionshipManager& Manager() const override { return Game::State().ChampionshipManager(); }
    ChampionshipDivision& Division() const { return Manager().Division(); }
    bool HasNextMatch() const override { return Division().DailyGameIndex() != -1; }
    void TakePart() override { Game::WindowsManager().OpenWindow(PrefabNames::ChampionshipRegisterPopup); }
    void StartMatch() override { Manager().StartChampionshipMatch(); }
    int Place() const {
        const auto own = Division().FindParticipant(UserProfileId());
        return own ? own->Place() : std::numeric_limits<int>::max();
    }
    bool IsWinnerPlace() const { return Division().Params() && Place() <= Division().Params()->PlayersWinCount; }

    void OnOpen() override {
        _wasStarted.reset();
        Follow({ServerCmd::ChampionshipUpdatedEvent, ServerCmd::ChampionshipRegister, ServerCmd::ChampionshipGet,
                ServerCmd::ChampionshipGetOpponent});
        Game::ServerEventSystem().Add(ServerCmd::ChampionshipReward, this, &ChampionshipWindow::OnGetReward);
    }

    void OnNews() override {
        const ChampionshipDivision& division = Division();
        if (!division.Params()) return Close(true);
        _divisionNumber = division.DivisionNumber();
        _divisionNumberString = division.DivisionNumberString();
        _winnerPlace = IsWinnerPlace();
        const bool started = division.IsStarted();
        _title->SetAlias(started ? "champ_sheet_title" : "PvPChampionship");
        if (started) _title->Format(_divisionNumberString);
        _divisionName->Format(_divisionNumberString);
        _cup3D->SetChampionshipCup(division.DivisionId());
        _legend->SetAlias(_divisionNumber == 1                   ? "champ_legend_highest"
                          : HasLowerDivision(*division.Params()) ? "champ_legend"
                                                                 : "champ_legend_lowest");

        _tabsObj->SetActive(started);
        _prizesTitle->SetActive(!started);
        if (std::exchange(_wasStarted, started) != started) {
            _tab = started ? TABLE : REWARDS;
            _tabs.at(_tab)->Toggle().SetIsOn(true);
        }
        ShowTab();
    }

    void OnTabChange(int tab) {
        _tab = static_cast<Tab>(tab);
        if (!IsActive()) return;
        ShowTab();
        if (_tab == MATCHES) _matchesTable->ScrollToCurrentTour();
    }

    void ShowTab() {
        const ChampionshipDivision& division = Division();
        for (size_t page = 0; page < _pages.size(); ++page) _pages[page]->SetActive(page == _tab);
        if (_tab == MATCHES) return _matchesTable->UpdateData(division);
        if (_tab == TABLE) {
            const auto& clubs = division.Participants();
            return FillRows<ChampionshipTableRow>(*_tableRows, PrefabNames::ChampionshipTableRow, clubs.size(),
                                                  [&](auto& row, size_t i) { row.Init(*clubs[i], division); });
        }
        const auto places = GetSortedRewards(*division.Params());
        FillRows<ChampionshipRewardsRow>(
            *_rewardRows, PrefabNames::ChampionshipRewardsRow, places.size(),
            [&](auto& row, size_t i) { row.Init(static_cast<int>(i) + 1, places[i], division); });
    }

    void ShowTour(TovikUIText& label) const override {
        label.SetAlias("champ_card_tour");
        label.Format(Division().DailyGameIndex() + 1, Division().DailyGames().size());
    }

    bool ShowFinish(TovikUIText& info, RewardBox&) const override {
        info.SetAlias("champ_end_descr");
        info.Format(Place());
        return IsWinnerPlace();
    }

    // The manager holds the next season already.
    void OnGetReward(const vamra::ChampionshipReward& reward) {
        WindowsQueue& queue = Game::WindowsQueue();
        if (reward.resource_updates().resource_updates_size() > 0)
            queue.AddWindow(PrefabNames::ChampionshipRewardsWindow, true, MatchType::PvEChampionship,
                            _divisionNumberString, reward.resource_updates());
        const int next = Division().DivisionNumber();
        const bool up = next < _divisionNumber || (next == 1 && _winnerPlace);
        if (up || next != _divisionNumber)
            queue.AddWindow(PrefabNames::DivisionChangeAnimationWindow, true, &Division(), up, _divisionNumber);
        Refresh();
    }

    Weak<Object> _tabsObj, _prizesTitle, _tableRows, _rewardRows;
    std::vector<Weak<NumberTabButton>> _tabs;
    std::vector<Weak<Object>> _pages;
    Weak<TovikUIText> _legend;
    Weak<ChampionshipMatchesTable> _matchesTable;
    Tab _tab = REWARDS;
    std::optional<bool> _wasStarted;
    int _divisionNumber = 0;
    std::string _divisionNumberString;
    bool _winnerPlace = false;
};

const Registered<ChampionshipWindow> registeredChampionshipWindow("ChampionshipWindow");

}  // namespace
}  // namespace client
