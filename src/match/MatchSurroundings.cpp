#include "match/MatchSurroundings.h"

#include "app/Game.h"
#include "app/Preloader.h"
#include "app/ReinitHandler.h"
#include "app/SceneLoader.h"
#include "model/GameRules.h"
#include "model/GameState.h"
#include "model/Tutorial.h"
#include "model/shop/SponsorPacksManager.h"
#include "platform/system/Desktop.h"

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

bool IsTutorialOver() { return IsTutorialComplete(); }

int League() { return CurrentLeague(); }

void FillPlaceInCompetition(LastMatchInfo& info) {
    if (info.Type == MatchType::PvPLeague) info.MatchStateID = info.MatchStateStage = CurrentLeague();
}

void TellCompetitions(const LastMatchInfo& info) {
    if (info.Rewards->has_league())
        Game::DetailedProfile()->mutable_pvp_league()->set_league_level(info.Rewards->league().value());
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
