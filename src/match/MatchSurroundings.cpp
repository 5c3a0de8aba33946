#include "match/MatchSurroundings.h"

#include "app/Game.h"
#include "app/ReinitHandler.h"
#include "app/assets/Preloader.h"
#include "app/assets/SceneLoader.h"
#include "model/GameRules.h"
#include "model/GameState.h"
#include "model/Tutorial.h"
#include "model/competitions/DivisionManagers.h"
#include "model/competitions/LeagueManager.h"
#include "model/competitions/PvPTournamentManager.h"
#include "model/competitions/Top100Manager.h"
#include "model/competitions/WorldTournamentManager.h"
#include "model/shop/SponsorPacksManager.h"
#include "platform/system/Desktop.h"
#include "tables/Countries.h"

namespace client::surroundings {

void LoadMainScene() { Game::SceneLoader().LoadScene(MAIN_SCENE, true); }

void ShowWaiting(bool show) {
    if (!Game::Preloader) return;
    if (show)
        Game::Preloader->Show();
    else
        Game::Preloader->Hide();
}

void KeepScreenAwake() { LetScreenSleep(false); }

void ShowFailure() { Game::Reinit->ShowError("something_goes_wrong"); }

bool IsTutorialOver() {
    const TutorData& data = Game::State().TutorData();
    return data.IsLoaded() && data.TutorComplete();
}

int League() { return CurrentLeague(); }

void FillPlaceInCompetition(LastMatchInfo& info) {
    GameState& state = Game::State();
    const auto place = [&info](int id, int stage) {
        info.MatchStateID = id;
        info.MatchStateStage = stage;
    };
    if (info.Type == MatchType::PvPLeague) {
        place(CurrentLeague(), CurrentLeague());
    } else if (info.Type == MatchType::PvEChampionship) {
        const ChampionshipDivision& division = state.ChampionshipManager().Division();
        place(division.DivisionId(), division.DailyGameIndex());
    } else if (info.Type == MatchType::PvEChampionsLeague) {
        const ChampionsLeagueDivision& division = state.ChampionsLeagueManager().Division();
        place(division.DivisionId(), division.PlayerLastStage());
    } else if (info.Type == MatchType::PvEWorldTour) {
        const WorldTournamentManager& tour = state.WorldTournamentManager();
        place(tour.CurrentCountryParam() ? tour.CurrentCountryParam()->id : 0, tour.PlayerLastStage());
    } else if (info.Type == MatchType::PvPTournament) {
        const PvPTournamentManager& cup = state.PvPTournamentManager();
        place(cup.TournamentId(), cup.PlayerLastStage());
        info.MatchStateTier = cup.TournamentTierNumber();
    }
}

void TellCompetitions(const LastMatchInfo& info) {
    GameState& state = Game::State();
    const vamra::MatchFinish& finish = *info.Rewards;
    if (finish.has_league()) state.LeagueManager().SetCurrentLeague(finish.league().value());
    if (finish.has_won_tournament()) {
        const vamra::WonTournament& won = finish.won_tournament();
        Log(LogLevel::Info, Format("Won tour: {0}  Tier: {1}", won.id(), won.tier()));
        state.PvPTournamentManager().OnPvpTournamentWin(won);
    }
    if (info.Type != MatchType::PvPLeague) return;
    state.Top100Manager().OnLeagueMatchPlayed(info.Result);
    state.LeagueManager().OnLeagueMatchPlayed();
}

void TakeSponsorPacks(LastMatchInfo& info) {
    info.SponsorPack = nullptr;
    if (!info.Rewards->has_sponsor_packs()) return;
    SponsorPacksManager& manager = Game::State().SponsorPacksManager();
    for (const vamra::SponsorPack& pack : info.Rewards->sponsor_packs().packs()) {
        const auto slot = &vamra::SponsorPack::index_in_player_packs_list;
        if (!info.SponsorPack && !std::ranges::count(manager.SponsorPacks(), (pack.*slot)(), slot))
            info.SponsorPack = {info.Rewards, &pack};
    }
    manager.OnMatchResult(&info.Rewards->sponsor_packs());
}

}  // namespace client::surroundings
