#include "app/Game.h"
#include "match/Match.h"
#include "model/GameRules.h"
#include "model/GameState.h"
#include "model/base/BuildingsManager.h"
#include "model/competitions/PvPTournamentManager.h"
#include "model/squad/Player.h"
#include "model/squad/PlayerTeam.h"
#include "screens/main/tutorial/TutorialPlayer.h"
#include "tables/Parameters.h"
#include "ui/windows/WindowsManager.h"
#include "ui/windows/WindowsQueue.h"

// Short chains that explain a feature once, when the club comes to it.
namespace client {

namespace {
constexpr int MC_HELP_BASE_LEVEL = 2;

bool IsHelpStateComplete(std::string_view name) {
    const TutorChain* chain = Game::State().TutorData().GetHelpChain(name);
    return !chain || chain->Complete;
}

PlayerPtr PupilForMasterClass() {
    const int bonus = Game::State().BuildingsManager().GetBuildingCurrentBonusValue(
        tables::GetBuildingBonusTypeForMC(vamra::POSITION_TRAINING));
    for (const PlayerPtr& player : Game::State().Team().TeamList())
        if (Game::Parameters().MasterClassParameters.GetMcAvailabilityStatus(
                vamra::POSITION_TRAINING, player->Kicker(), bonus) == tables::McAvailabilityStatus::Available)
            return player;
    return nullptr;
}

bool AreRewardsSeen() {
    return !Game::WindowsManager().GetCurrentPopup() && !Game::WindowsQueue().CurrentWindow &&
           !Game::State().LevelBeforeRise;
}
}  // namespace

void TutorialPlayer::ShowHelpIfNeed(const std::string& helpChainName) {
    if (!IsHelpStateComplete(helpChainName)) StartHelp(helpChainName);
}

void TutorialPlayer::StartHelpChecks() { StartHelp({}); }

void TutorialPlayer::StartHelp(std::string name) {
    if (!IsTutorialComplete() || _currentChain || !Game::WindowsManager().IsMainScene()) return;
    StopTask(_help);
    _help = StartTask(ShowHelp(std::move(name)));
}

Task TutorialPlayer::ShowHelp(std::string name) {
    co_await Until([] { return AreRewardsSeen(); });
    if (!Game::WindowsManager().IsMainScene() || Game::Match().Phase() != MatchPhase::Idle) co_return;
    if (name.empty()) name = DueHelp();
    if (IsHelpStateComplete(name)) co_return;

    TutorChain& chain = *Game::State().TutorData().GetHelpChain(name);
    const bool isAboutBase = name == MC_CHAIN_HELP_NAME || name == MED_KIT_HELP_NAME;
    if (isAboutBase && Game::State().PvPTournamentManager().IsTournamentStarted()) {
        // Who is that far needs it no more, and has no time for it.
        co_return CompleteChainBy(chain);
    }
    Game::State().TutorData().IsHelpStateNow = true;
    _screen->SetActive(true);
    co_await StartChain(chain);
    Finish();
}

std::string TutorialPlayer::DueHelp() {
    const BuildingsManager& buildings = Game::State().BuildingsManager();
    const Building* base = buildings.GetBuildingByID(Building::BASE_ID);
    if (!IsHelpStateComplete(MC_CHAIN_HELP_NAME) && base && base->Level() >= MC_HELP_BASE_LEVEL)
        if ((_targetPlayer = PupilForMasterClass())) return MC_CHAIN_HELP_NAME;

    const Building* hospital = buildings.GetBuildingByID(Building::MED_CENTRE_ID);
    if (!IsHelpStateComplete(MED_KIT_HELP_NAME) && hospital && hospital->Level() < 1 && hospital->CanBuild() &&
        !BuildingsManager::IsInProgress(*hospital))
        return MED_KIT_HELP_NAME;
    return IsPvPTournamentUnlock() ? PVP_TOUR_HELP_NAME : "";
}

}  // namespace client
