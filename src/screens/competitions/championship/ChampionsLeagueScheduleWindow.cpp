#include "app/Game.h"
#include "app/connection/ServerEventSystem.h"
#include "app/text/Localization.h"
#include "model/GameState.h"
#include "screens/competitions/brackets/Bracket.h"
#include "screens/competitions/championship/DivisionScreen.h"
#include "tables/Parameters.h"
#include "ui/SharedFlows.h"
#include "ui/cups/Cup3D.h"
#include "ui/rewards/RewardQueue.h"
#include "ui/windows/WindowsQueue.h"

#include <tournament.pb.h>

namespace client {
namespace {

class ChampionsLeagueScheduleWindow : public DivisionScreen {
public:
    void Describe(Description& d) override {
        DivisionScreen::Describe(d);
        d.FIELDS(_bracket);
    }

private:
    ChampionsLeagueManager& Manager() const override { return Game::State().ChampionsLeagueManager(); }
    ChampionsLeagueDivision& Division() const { return Manager().Division(); }
    bool HasNextMatch() const override { return Division().IsInProcess(); }
    void TakePart() override { Manager().OpenPreSeasonBuilder(); }
    void StartMatch() override { Manager().StartChampionsLeagueMatch(); }
    bool IsOpen() const override { return Division().ChampionsLeagueUnlocked(); }
    // The final is 0, and having won it -1.
    int LastStage() const {
        return Division().CurrentPlayerStatus() == TournamentPlayerStatus::Win ? -1 : Division().PlayerLastStage();
    }
    bool IsWinnerStage() const {
        return LastStage() <= Game::Parameters().ChampionsLeagueParameters.Options.RoundWinners;
    }

    void OnOpen() override {
        _isLeaving = false;
        Follow({ServerCmd::ChampionsLeagueUpdatedEvent, ServerCmd::ChampionsLeagueRegister,
                ServerCmd::ChampionsLeagueGet, ServerCmd::ChampionsLeagueGetOpponent});
        Game::ServerEventSystem().Add(ServerCmd::ChampionsLeagueReward, this,
                                      &ChampionsLeagueScheduleWindow::OnGetReward);
    }

    void OnNews() override {
        const ChampionsLeagueDivision& division = Division();
        if (!division.ChampionsLeagueUnlocked() || !division.Params()) return Leave();
        _played = {division.DivisionId(), division.DivisionNumber(), division.DivisionNumberString(), IsWinnerStage()};
        _title->SetAlias(division.IsStarted() ? "champ_league_division_title" : "champ_league_title");
        if (division.IsStarted()) _title->Format(_played.numberString);
        _divisionName->Format(_played.numberString);
        _cup3D->SetChampionsLeagueCup(division.DivisionId());

        _bracket->Init(MatchType::PvEChampionsLeague, static_cast<int>(division.Params()->Rounds.size()));
        for (int stage = 0; stage < _bracket->StagesCount(); ++stage)
            if (const auto* prize = division.Params()->PrizeByRound(stage))
                _bracket->Stage(stage).Reward().Init(prize->Rewards, RewardBox::Packs::Shown);
        _bracket->UpdateInfo(division.GetPair(0), division.PlayerLastStage());
    }

    void OnTimerTick() override {
        if (!_isLeaving) DivisionScreen::OnTimerTick();
    }

    void Leave() {
        if (std::exchange(_isLeaving, true)) return;
        const Weak<Window> self = this;
        const auto close = [self] {
            if (self) self->Close(true);
        };
        const auto tell = [close]() -> Weak<Window> { return ShowCLUnavailableWindow(close).Get(); };
        Game::WindowsQueue().AddShowWindowFunc(tell, true);
    }

    void ShowTour(TovikUIText& label) const override {
        const int stage = Division().PlayerLastStage();
        label.SetAlias(stage == ClientTournamentSchedule::NO_STAGE ? "champ_league_title" : StageAlias(stage));
    }

    bool ShowFinish(TovikUIText& info, RewardBox& box) const override {
        const tables::CLDivisionParams* params = Division().Params();
        if (!params || LastStage() == ClientTournamentSchedule::NO_STAGE) {
            info.SetAlias("champ_end_wait");
            return false;
        }
        info.SetAlias(LastStage() < 0 ? "cl_winner_descr" : "cl_reward_descr");
        if (LastStage() >= 0) info.Format(Localization::Get(StageAlias(LastStage())).String);
        std::vector<tables::ResourcesParameter> rewards;
        for (const auto& round : params->Rounds)
            if (round.Round > LastStage())
                for (const auto& reward : round.Rewards) AddUp(rewards, reward);
        box.Init(rewards, RewardBox::Packs::Shown);
        return IsWinnerStage();
    }

    void OnGetReward(const vamra::ChampionsLeagueReward& reward) {
        const Played played = _played;
        ShowRewardsCollectionQueue(reward, played.numberString);
        Game::WindowsQueue().AddWindow(PrefabNames::DivisionChangeAnimationWindow, true, &Division(),
                                       played.isWinnerStage, played.number, played.id);
        Refresh();
    }

    Weak<TournamentBracket> _bracket;
    struct Played {  // When the reward comes, the manager holds the next season already.
        int id = 0, number = 0;
        std::string numberString;
        bool isWinnerStage = false;
    } _played;
    bool _isLeaving = false;
};

const Registered<ChampionsLeagueScheduleWindow> registeredChampionsLeague("ChampionsLeagueScheduleWindow");

}  // namespace
}  // namespace client
