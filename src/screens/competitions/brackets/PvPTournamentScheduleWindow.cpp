#include "app/Game.h"
#include "model/GameState.h"
#include "model/competitions/CompetitionRows.h"
#include "model/competitions/PvPTournamentManager.h"
#include "screens/competitions/LiveScreen.h"
#include "screens/competitions/brackets/Bracket.h"
#include "tables/Parameters.h"
#include "ui/cards/PackRewards.h"
#include "ui/cups/Cup3D.h"
#include "ui/text/Durations.h"
#include "ui/windows/WindowsManager.h"

namespace client {
namespace {

// The tournament that the user is in.
class PvPTournamentScheduleWindow : public LiveScreen {
public:
    void Describe(Description& d) override {
        Window::Describe(d);
        d.FIELDS(_title, _bracket, _side, _cup3D, _shopPackReward, &PvPTournamentScheduleWindow::OnStateBtnClick);
    }

    // While he is in the running the match centre is passed over; afterwards it is where he belongs.
    void OnBackReaction() override {
        WindowsManager& windows = Game::WindowsManager();
        if (IsOver()) {
            if (!windows.ContainsInStack(PrefabNames::MatchCentre))
                windows.AddToStack("Main", PrefabNames::MatchCentre, true);
            Manager().LeaveTournament();
        } else {
            windows.RemoveFromStack(PrefabNames::MatchCentre);
        }
        Window::OnBackReaction();
    }

private:
    static PvPTournamentManager& Manager() { return Game::State().PvPTournamentManager(); }
    static bool IsOver() { return Manager().CurrentPlayerStatus() != TournamentPlayerStatus::InGame; }

    void OnOpen() override {
        const auto* tier = Manager().CurrentTournamentTierParam();
        if (!tier || !Manager().IsInTournament()) return Close(true);
        Follow({ServerCmd::PvpTournamentStartEvent, ServerCmd::PvpTournamentChangeEvent});
        Manager().CreatePlayoffIfNeeded(Manager().TournamentId(), tier->Tier);
        _title->SetAlias(Manager().CurrentTournamentParam()->Name);
        _cup3D->SetPvPTourCup(tier->Cup);
        _bracket->Init(MatchType::PvPTournament, static_cast<int>(tier->Stage->Rounds.size()));
        ShowPrizes(*tier->Stage);
        Manager().OpenRewardPlayer();
    }

    void ShowPrizes(const tables::PvPTournamentStageParameter& stages) {
        using enum RewardBox::Packs;
        _shownMultiplier = Manager().PrizeMultiplier();
        for (int stage = 0; stage < _bracket->StagesCount(); ++stage)
            if (const auto* prize = stages.PrizeByRound(stage))
                _bracket->Stage(stage).Reward().Init(RewardsWithMultiplier(*prize, _shownMultiplier),
                                                     stage > 0 ? Shown : Hidden);

        const auto* once = Manager().IsCupReceivedOnStart() ? nullptr : CurrentOneTimeReward(stages);
        if (once && _bracket->StagesCount() > 0)
            _bracket->Stage(0).Reward().Init(std::vector<tables::ResourcesParameter>{*once}, Hidden);
        _shopPackReward->Init(once && !once->IsResourceType()
                                  ? Game::Parameters().PacksParameters.GetShopPack(static_cast<int>(once->Amount))
                                  : nullptr);
    }

    void OnNews() override { _bracket->UpdateInfo(Manager().GetPair(0), Manager().PlayerLastStage()); }

    void OnTimerTick() override {
        const auto* tier = Manager().CurrentTournamentTierParam();
        if (tier && !IsOver() && Manager().PrizeMultiplier() != _shownMultiplier) ShowPrizes(*tier->Stage);
        UpdateStatePanel();
    }

    void UpdateStatePanel() {
        const PvPTournamentManager& manager = Manager();
        const ClientTournamentParticipant* opponent = manager.PlayerOpponent();
        if (IsOver()) return _side->ShowResult(manager.CurrentPlayerStatus());
        if (manager.IsParticipantsReady() && opponent && opponent->TeamInfo) {
            _side->ShowOpponent(*opponent, manager.PlayerLastStage());
            _side->ShowNote("tournament_start_note");
            _side->ShowButton("start_match_timer", true).Format(DurationText(manager.TimeLeftToOpenBuilder()));
            return;
        }
        if (manager.IsParticipantsReady())
            _side->ShowWaiting("waiting_for_opponent", {}, true);
        else
            _side->ShowWaiting("searching_for_opponents", DurationText(manager.GetTournamentStartTime()), true);
        _side->ShowButton("start", false);
    }

    void OnStateBtnClick() {
        if (IsOver()) {
            Manager().LeaveTournament();
            return Close(true);
        }
        Manager().PlayWithOpponent();
        UpdateStatePanel();
    }

    Weak<TovikUIText> _title;
    Weak<TournamentBracket> _bracket;
    Weak<TournamentStatePanel> _side;
    Weak<Cup3DWithCamera> _cup3D;
    Weak<TournamentShopPackRewardItem> _shopPackReward;
    float _shownMultiplier = 1;
};

const Registered<PvPTournamentScheduleWindow> registeredPvPTournamentWindow("PvPTournamentScheduleWindow");

}  // namespace
}  // namespace client
