#include "app/EventManager.h"
#include "app/Game.h"
#include "app/services/NativeBridges.h"
#include "model/GameState.h"
#include "model/ManagerRanks.h"
#include "platform/storage/Preferences.h"
#include "playtest/Sight.h"
#include "playtest/Stage.h"
#include "playtest/Walk.h"
#include "server/squad/Footballers.h"
#include "server/squad/Squad.h"
#include "tables/Names.h"
#include "tables/Parameters.h"
#include "ui/rewards/RewardQueue.h"
#include "ui/windows/WindowsManager.h"
#include "ui/windows/WindowsQueue.h"

#include <google/protobuf/text_format.h>

// Steps that show what the local server gives no cause for, or only after days of play.
namespace client::playtest {
namespace {

template <class Record>
Record HandMade(const std::string& text) {
    Record record;
    if (!google::protobuf::TextFormat::ParseFromString(text, &record))
        throw std::runtime_error("that is no " + record.GetTypeName());
    return record;
}

const Verb winPackVerb("win-pack", [](Stage&, const Line& line) {
    Game::State().OnShopPackWon.Raise(HandMade<vamra::ShopPack>(line.Text(1)));
});
const Verb winStepVerb("win-step", [](Stage&, const Line& line) {
    ShowRewardsCollectionQueue(HandMade<vamra::ScoreStepRewards>(line.Text(1)));
});
const Verb seeRewardsVerb("see-rewards", [](Stage& stage, const Line&) {
    for (int turn = 0; turn < 80 && Game::WindowsQueue().CurrentWindow; ++turn) {
        stage.Run(.75);
        if (Game::WindowsQueue().CurrentWindow && !CutPack(stage)) Game::WindowsManager().Back();
    }
    if (Game::WindowsQueue().CurrentWindow) throw std::runtime_error("the rewards do not end");
    stage.Run(.5);
});
const Verb fillSquadVerb("fill-squad", [](Stage& stage, const Line&) {
    constexpr int COMMON_FOOTBALLER = 11;
    stage.game.Change([](server::Request& request) {
        while (request.details.kickers_size() < request.tables.PlayersGenerationParams.Options.PlayersTransferLimit)
            server::AddToSquad(request, server::MakeFootballer(request, COMMON_FOOTBALLER));
    });
    stage.Restart();
});
// The club stays on the server, and somebody else founds his own.
const Verb nextPlayerVerb("next-player", [](Stage& stage, const Line&) {
    stage.Backstage([&stage] {
        KeyChainBinding::DeleteKeyChainData();
        Game::Preferences().Remove("deviceID");
        stage.game.Restart();
        stage.game.Ask(ServerCmd::AcceptTermsOfUse, protocol::Bool(true));
    });
});

const Verb licenceVerb("licence", [](Stage&, const Line& line) {
    Game::State().ManagerRank().Points = static_cast<int64_t>(line.Number(1));
    Game::State().ManagerRank().PointsEndValue = static_cast<int64_t>(line.Number(2));
    EventManager::CallEvent(InGameEvent::ManagerRankPointsChange);
});
const Verb betaVerb("beta-until", [](Stage&, const Line& line) {
    const_cast<int&>(Game::Parameters().OldPlayersGiftParams.Options.RequiredLevel) = static_cast<int>(line.Number(1));
    Game::WindowsManager().OnMainScreenShow();
});
const Verb profileVerb("profile", [](Stage&, const Line& line) {
    const auto info = std::make_shared<vamra::ManagerProfileInfo>(HandMade<vamra::ManagerProfileInfo>(line.Text(1)));
    Game::WindowsManager().OpenWindow(PrefabNames::ManagerInfo, info, line.Count() > 1);
});

const Verb clubChoiceVerb("club-choice", [](Stage&, const Line& line) {
    const std::vector links{HandMade<vamra::AuthTypeProfileLink>(line.Text(1))};
    Game::WindowsManager().OpenWindow(PrefabNames::LoadingProgressWindow, links, false);
});

// What the player wanted is, here, to see the settings.
const Verb lackVerb("lack", [](Stage&, const Line& line) {
    vamra::ResourceType type{};
    if (!FromText(line.Word(1), type)) throw std::runtime_error("no resource " + line.Word(1));
    const std::function<void()> goOn = [] { Game::WindowsManager().OpenWindow(PrefabNames::SettingsWindow); };
    Game::WindowsManager().OpenWindow(PrefabNames::ExchangeCurrency, type, static_cast<int64_t>(line.Number(2)), goOn);
});

}  // namespace

bool CutPack(Stage& stage) {
    const std::vector<Object*> lines = FindNamed("PackOpenAnimationWindow/cutZone");
    if (lines.empty()) return false;
    const Rect line = OnScreen(lines[0]->transform.LocalRect(), lines[0]->transform.ToWorld());
    stage.MoveTo({line.min.x - 5, line.Center().y});
    stage.SetButton(true);
    stage.SlideTo({line.max.x + 5, line.Center().y});
    stage.SetButton(false);
    return true;
}

}  // namespace client::playtest
