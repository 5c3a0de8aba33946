#include "Disturbances.h"
#include "Journey.h"
#include "app/connection/NextAnswer.h"
#include "base/Files.h"
#include "base/Random.h"
#include "match/replays/ReplayController.h"
#include "model/GameState.h"
#include "model/quests/QuestsManager.h"
#include "model/squad/PlayerTeam.h"

#include <unistd.h>
#include <vamra.pb.h>
#include <fstream>

namespace client {

namespace {
constexpr int64_t BOOSTERS_TO_KEEP = 20;
constexpr int SQUAD_TO_KEEP = 17;

// Each step looks whether it has been done already: he may have been stopped before he saw the answer.
void FollowPlan(Journey& journey) {
    GameState& state = Game::State();
    PlayerTeam& team = state.Team();
    const auto answered = [&](ServerCmd command, const std::function<bool()>& ask) {
        NextAnswer answer(command);
        if (!ask()) journey.Await("the popup that tells of the lost line", [] { return false; });
        journey.Await("an answer", [&] { return answer.hasCome; });
    };
    if (Game::Match().Phase() != MatchPhase::Idle) journey.PlayToTheEnd();
    journey.LookAround(RandomInteger(0, 4));

    const bool hasPlayed = !Game::ReplayController().Replays().empty();  // What that brings is not for spending.
    while (!hasPlayed && state.GetResourceCount(vamra::BOOSTERS) > BOOSTERS_TO_KEEP)
        answered(ServerCmd::ExchangeBoosters, [] {
            vamra::ExchangeBoosters exchange;
            exchange.set_type(vamra::MONEY);
            exchange.set_currency(5);
            return Game::ServerEventSystem().Request(ServerCmd::ExchangeBoosters, exchange);
        });
    while (team.PlayersCount() > SQUAD_TO_KEEP)
        answered(ServerCmd::SellKicker, [&] {
            const auto spare = std::ranges::find_if(team.OwnList(), [&](const PlayerPtr& player) {
                return !player->IsGoalkeeper() && !team.BeforeMatchFormation()->ContainsPlayer(*player);
            });
            return team.SellPlayer(**spare);
        });
    journey.LookAround(RandomInteger(0, 4));

    if (!hasPlayed) {
        journey.FindBots();
        journey.PlayToTheEnd();
    }
    for (;;) {
        const auto& quests = state.Quests().ActiveQuests();
        const auto ready = std::ranges::find_if(quests, [](const auto& quest) {
            return quest->PanelType() == tables::QuestPanelType::Achievement && quest->Completed();
        });
        if (ready == quests.end()) break;
        answered(ServerCmd::RewardQuest, [&] { return state.Quests().CollectQuestReward(*std::shared_ptr(*ready)); });
    }
    journey.LookAround(RandomInteger(0, 4));
}
}  // namespace

int PlayPlan(const std::filesystem::path& folder) {
    constexpr int MOST_POPUPS = 3;
    alarm(600);  // Nobody may be left to end him.
    std::ofstream diary(folder / "diary", std::ios::app);
    Journey journey(folder, Journey::Server::GIVEN);
    for (int popups = 0;;) {
        try {
            popups ? journey.ConfirmPopup() : journey.StartClient();
            FollowPlan(journey);
            ReplaceFile(folder / "ending", journey.Holdings() + ", match " + journey.OnlyReplay().Course);
            return 0;
        } catch (const StoppedByPopup& popup) {
            diary << popup.what() << std::endl;
            if (popup.what() == std::string_view("server_ended") || ++popups > MOST_POPUPS) return 1;
        } catch (const std::exception& error) {
            diary << PROBLEM << error.what() << std::endl;
            return 1;
        }
    }
}

}  // namespace client
