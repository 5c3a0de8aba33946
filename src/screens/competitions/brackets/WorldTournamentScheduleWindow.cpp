#include "app/Game.h"
#include "app/connection/ServerEventSystem.h"
#include "model/Formats.h"
#include "model/GameState.h"
#include "model/ResourceTexts.h"
#include "model/TutorialController.h"
#include "model/competitions/WorldTournamentManager.h"
#include "platform/space/ModelView.h"
#include "screens/competitions/LiveScreen.h"
#include "screens/competitions/brackets/Bracket.h"
#include "tables/Parameters.h"
#include "ui/cards/PackRewards.h"
#include "ui/cups/Cup3D.h"
#include "ui/windows/WindowsManager.h"

namespace client {
namespace {

// The knock-out of the country that the tour has come to.
class WorldTournamentScheduleWindow : public LiveScreen {
public:
    void Describe(Description& d) override {
        Window::Describe(d);
        d.FIELDS(_title, _bracket, _side, _medal, _shopPackReward, &WorldTournamentScheduleWindow::OnStateBtnClick);
    }

    void OnBackReaction() override {
        if (Manager().CurrentPlayerStatus() != TournamentPlayerStatus::Win) return Window::OnBackReaction();
        GetNewSchedulerAndClose();
    }

private:
    static WorldTournamentManager& Manager() { return Game::State().WorldTournamentManager(); }
    static int64_t SkipCost() { return Game::Parameters().WorldTourParameters.Options().SkipCooldownCost; }

    void OnOpen() override {
        _closesOnJoin = _timerActive = false;
        Follow({ServerCmd::WorldTourChangeEvent, ServerCmd::WorldTournamentSchedule});
        Game::ServerEventSystem().Add(ServerCmd::WorldTournamentJoin, this, &WorldTournamentScheduleWindow::OnJoin,
                                      ServerEventPriority::Default, &WorldTournamentScheduleWindow::OnJoin);
        Manager().OpenRewardPlayer();
        Tutor().WorldTournamentScheduleWindowOpen();
    }

    void OnNews() override {
        const WorldTournamentManager& manager = Manager();
        const auto* visit = manager.CurrentTournamentParam();
        const tables::Country* country = manager.CurrentCountryParam();
        if (!visit || !country) return Close(true);
        _title->SetText(LocalizedName(*country));
        _medal->SetWorldTourMedal(country->region_code);
        const bool lost = manager.CurrentPlayerStatus() == TournamentPlayerStatus::Lose;
        _medal->Get<ModelView>()->SetMaterial(lost ? Material::Grey : Material::Usual);
        _shopPackReward->Init(manager.GetShopPackRewardParams());

        _bracket->Init(MatchType::PvEWorldTour, static_cast<int>(visit->Rounds.size()));
        for (int stage = 0; stage < _bracket->StagesCount(); ++stage)
            if (const auto* round = visit->GetRound(stage))
                _bracket->Stage(stage).Reward().Init(round->Rewards,
                                                     stage > 0 ? RewardBox::Packs::Shown : RewardBox::Packs::Hidden);
        _bracket->UpdateInfo(manager.GetPair(0), manager.PlayerLastStage());
    }

    void OnTimerTick() override {
        WorldTournamentManager& manager = Manager();
        if (!manager.CurrentTournamentParam()) return;
        const int64_t cooldown = manager.CooldownTime();
        if (cooldown > 0) return ShowCooldown(cooldown);
        if (std::exchange(_timerActive, false) && manager.CurrentPlayerStatus() == TournamentPlayerStatus::Lose)
            manager.JoinTournament();

        const ClientTournamentParticipant* opponent = manager.PlayerOpponent();
        if (manager.WorldTourCompleted()) {
            _side->ShowResult(TournamentPlayerStatus::Win);
            _side->ShowNote("world_tour_end");
        } else if (manager.CurrentPlayerStatus() != TournamentPlayerStatus::InGame) {
            _side->ShowResult(manager.CurrentPlayerStatus());
        } else if (opponent && opponent->TeamInfo) {
            _side->ShowOpponent(*opponent, manager.PlayerLastStage());
            _side->ShowButton("start", true);
        } else {
            _side->ShowWaiting("waiting_for_opponent", {}, true);
            _side->ShowButton("start", false);
        }
    }

    void ShowCooldown(int64_t seconds) {
        constexpr int64_t DAY = 24 * 3600;
        _timerActive = true;
        _side->ShowWaiting("world_tour_next_try", ToTimeFormat(static_cast<double>(seconds), seconds >= DAY), false);
        _side->ShowNote("tournament_recommended_best11", std::to_string(Manager().CurrentTournamentParam()->Best11));
        _side->ShowButton("pvp_tournament_skip_btn")
            .Format(GetResourceIconBig(vamra::BOOSTERS), ToStringNumber(SkipCost()));
    }

    void OnStateBtnClick() {
        WorldTournamentManager& manager = Manager();
        if (manager.CooldownTime() > 0 && Game::State().GetResourceCount(vamra::BOOSTERS) < SkipCost())
            Game::WindowsManager().OpenWindow(PrefabNames::NotEnoughBoosters);
        else if (_timerActive)
            manager.JoinTournament();
        else if (manager.WorldTourCompleted() || manager.CurrentPlayerStatus() != TournamentPlayerStatus::InGame)
            return GetNewSchedulerAndClose();
        else
            manager.PlayWithOpponent();
        OnTimerTick();
    }

    // Never while joining would cost boosters: nobody has asked for that.
    void GetNewSchedulerAndClose() {
        WorldTournamentManager& manager = Manager();
        _closesOnJoin = !manager.WorldTourCompleted() && manager.CooldownTime() <= 0 && manager.JoinTournament();
        if (!_closesOnJoin) Close(true);
    }

    void OnJoin() {
        _timerActive = false;
        if (!_closesOnJoin) return Refresh();
        Close(true);
    }

    Weak<TovikUIText> _title;
    Weak<TournamentBracket> _bracket;
    Weak<TournamentStatePanel> _side;
    Weak<Cup3DWithCamera> _medal;
    Weak<TournamentShopPackRewardItem> _shopPackReward;
    bool _timerActive = false, _closesOnJoin = false;
};

const Registered<WorldTournamentScheduleWindow> registeredWorldTourWindow("WorldTournamentScheduleWindow");

}  // namespace
}  // namespace client
