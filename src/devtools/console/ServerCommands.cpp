#include "app/Game.h"
#include "base/Utf8.h"
#include "devtools/console/CheatPanel.h"
#include "devtools/console/Commands.h"
#include "model/GameState.h"
#include "model/base/BuildingsManager.h"
#include "model/competitions/DivisionManagers.h"
#include "model/competitions/MarathonsManager.h"
#include "model/shop/ShopManager.h"
#include "model/shop/SponsorPacksManager.h"
#include "model/squad/AutoSchemesCombination.h"
#include "model/squad/PlayerTeam.h"
#include "protocol/Values.h"
#include "tables/Parameters.h"
#include "ui/SharedFlows.h"
#include "ui/buildings/BuildingsUtils.h"
#include "ui/cards/PlayerUtils.h"
#include "ui/widgets/CustomInput.h"

namespace client::commands {

namespace {
const std::string NO_SUCH_NUMBER = "No player found with number: ";

void Send(ServerCmd command, const protocol::Record& data = google::protobuf::Empty()) {
    Game::CheatPanel->Request(command, data);
}

void UpdateKickers(protocol::Record* answer) {
    for (const vamra::Kicker& kicker : dynamic_cast<vamra::UpdatedKickers&>(*answer).updated_kickers()) {
        const PlayerPtr player = Game::State().Team().OwnList().GetById(kicker.id());
        if (!player) continue;
        Log(LogLevel::Info, "Updating kicker with id: " + ToText(kicker.id()));
        player->UpdateFromKicker(std::make_shared<vamra::Kicker>(kicker));
        Game::State().SchemesCombination().ClearSchemes();
    }
}

void SendKickers(vamra::DebugRequestType type, int kickerId, int injuryMinutes, int level = 0) {
    vamra::DebugKickers request;
    request.set_type(type);
    request.set_kicker_id(kickerId);
    request.set_injury_minutes(injuryMinutes);
    request.set_kickers_level(level);
    Game::CheatPanel->Request(ServerCmd::DebugKickers, request, UpdateKickers);
}

TovikConsole::CommandFunction ByShirtNumber(vamra::DebugRequestType type, std::string typeName) {
    return [=](Arguments arguments) {
        const int number = Number(arguments, 0, 0);
        const PlayerPtr player = Wearing(number);
        if (number != 0 && !player) return NO_SUCH_NUMBER + ToText(number);
        SendKickers(type, player ? player->PlayerId() : 0, arguments.size() == 2 ? Number(arguments, 1) : 0);
        return Format("Debug request [{0}] for player number [{1}] - OK", typeName, number);
    };
}

std::string Injury(Arguments arguments) {
    if (arguments.empty() || arguments.size() > 2) return BAD_ARGUMENTS;
    const bool namesOne = arguments.size() == 2;
    SendKickers(vamra::PUT_LIGHT_INJURY, namesOne ? Number(arguments, 0) : 0, Number(arguments, namesOne));
    return OK;
}

std::string Workout(Arguments arguments) {
    const int level = Number(arguments, 0);
    const PlayerPtr player = arguments.size() > 1 ? Wearing(Number(arguments, 1)) : nullptr;
    if (arguments.size() > 1 && !player) Log(LogLevel::Error, NO_SUCH_NUMBER + arguments[1]);
    SendKickers(vamra::CHANGE_LEVEL, player ? player->PlayerId() : 0, 0, level);
    return OK;
}

std::string SkipTutorial(Arguments arguments) {
    Send(ServerCmd::SkipTutorial, protocol::Bool(Number(arguments, 0, 0) == 1));
    CustomInputSystem::EnableAll();
    return "skip_tutorial";
}

std::string MakeTester(Arguments arguments) {
    if (!Game::State().AdminOn()) return "You need admin permission to do that";
    vamra::AssignRoleRequest request;
    request.set_player_id(Number(arguments, 0));
    request.set_role(vamra::TESTER);
    Send(ServerCmd::AssignUserRole, request);
    return Format("tester role requested for user {0}", request.player_id());
}

void UpdateMarathon(int eventId, const vamra::MarathonsInfo& info) {
    const auto run = std::ranges::find(info.marathons(), eventId, &vamra::MarathonData::event_id);
    const auto marathon = Game::State().MarathonsManager().Find(eventId);
    if (!marathon || run == info.marathons().end()) return;
    marathon->SetScore(run->score());
    marathon->SetClaimedRewardScore(run->last_claimed_reward_score());
    Log(LogLevel::Info, Format("Marathon event id = {0}, score = {1}, claimed_score = {2}", eventId, marathon->Score(),
                               marathon->ClaimedRewardScore()));
}

std::string MarathonScore(Arguments arguments) {
    const auto eventId = TryNumber(arguments, 0), score = TryNumber(arguments, 1);
    if (!eventId || !score) return BAD_ARGUMENTS;
    if (!Game::State().MarathonsManager().Find(*eventId)) return Format("Marathon event {0} not found", *eventId);
    if (*score < 0) return "score < 0";
    vamra::DebugMarathons request;
    request.set_event_id(*eventId);
    request.set_score(*score);
    Game::CheatPanel->Request(ServerCmd::DebugMarathons, request, [id = *eventId](protocol::Record* answer) {
        UpdateMarathon(id, dynamic_cast<vamra::MarathonsInfo&>(*answer));
    });
    return OK;
}

std::string SetTier(Arguments arguments) {
    const auto id = TryNumber(arguments, 0), tier = TryNumber(arguments, 1);
    if (!id || !tier) return BAD_ARGUMENTS;
    vamra::TournamentTierDebugUpdate request;
    request.set_tournament_id(*id);
    request.set_current_tournament_tier(*tier);
    Game::CheatPanel->Request(ServerCmd::PvpTournamentsDebugTierUpdate, request, [](protocol::Record* answer) {
        Game::DetailedProfile()->mutable_pvp_tournaments()->CopyFrom(dynamic_cast<vamra::PvPTournaments&>(*answer));
    });
    return OK;
}

vamra::DebugDailyWinsRequest GetDebugWinCount(int count) {
    vamra::DebugDailyWinsRequest request;
    request.set_daily_wins(count);
    return request;
}

std::string WinCount(Arguments arguments) {
    Send(ServerCmd::DebugDailyWins, GetDebugWinCount(Number(arguments, 0, 0)));
    return OK;
}

vamra::DebugPvpRequest GetResetSuggestedOpponentsTimeoutRequest() {
    vamra::DebugPvpRequest request;
    request.mutable_reset_suggested_opponents_timeout()->set_value(true);
    return request;
}

void ResetOpponents() { Send(ServerCmd::DebugPvp, GetResetSuggestedOpponentsTimeoutRequest()); }

std::string ManagerInfo(Arguments arguments) {
    if (arguments.empty()) return BAD_ARGUMENTS;
    const auto id = ReadInteger(arguments[0]);
    if (!id) throw std::invalid_argument("a profile's id is a whole number");
    ShowManagerProfile(*id, false);
    return "StateCompleteServerEvent.GetManagerProfile = " + ToText(*id);
}

std::string SponsorPacks(Arguments arguments) {
    if (arguments.empty() || (arguments[0] != "o" && arguments[0] != "c")) return BAD_ARGUMENTS;
    const bool opens = arguments[0] == "o";
    SponsorPacksManager& manager = Game::State().SponsorPacksManager();
    for (const auto& pack : manager.SponsorPacks())
        opens ? manager.RequestPackBoost(*pack) : manager.RequestPackCollect(*pack);
    return opens ? "Opened all sponsor packs" : "Collect all sponsor packs";
}

std::string UpgradeBuilding(Arguments arguments) {
    const auto id = TryNumber(arguments, 0);
    if (!id) return BAD_ARGUMENTS;
    BuildingsUtils::TryUpgradeBuilding(*id);
    return Format("Upgrade building with id {0}", *id);
}

std::string UpgradePart(Arguments arguments) {
    const auto complex = TryNumber(arguments, 0), part = TryNumber(arguments, 1);
    if (!complex || !part) return BAD_ARGUMENTS;
    BuildingsUtils::TryBuildComplexPart(*complex, *part);
    return Format("Upgrade complex {0} part with id {1}", *complex, *part);
}

std::string Collect(Arguments arguments) {
    for (int number = 0; number <= vamra::ResourceType_MAX; ++number) {
        const auto type = static_cast<vamra::ResourceType>(number);
        if (arguments.at(0) != LowerCase(tables::NameOf(type)) && arguments[0] != ToText(number)) continue;
        Game::State().BuildingsManager().RequestCollectBuildingResource(type);
        return "collecting " + tables::NameOf(type);
    }
    throw std::invalid_argument("no resource " + arguments[0]);
}

std::string ContractedPlayer(Arguments arguments) {
    const tables::RarePlayer* rarity = Game::Parameters().PlayersProgress.GetPlayerRarityById(Number(arguments, 0));
    if (!rarity) throw std::invalid_argument("no rarity " + arguments[0]);
    PlayerUtils::TryGetContractedPlayer(rarity->ResourceType());
    return "trying to request contracted player with rarity " + tables::NameOf(rarity->ResourceType());
}

TovikConsole::CommandFunction Purchase(bool (ShopManager::*purchase)(int), std::string reply) {
    return [=](Arguments arguments) { return (Game::State().ShopManager().*purchase)(Number(arguments, 0, 3)), reply; };
}

ChampionshipManager& Championship() { return Game::State().ChampionshipManager(); }

std::string ChampionshipBuilder(Arguments arguments) {
    Championship().SetChampionshipTimeId(Number(arguments, 0, 1));
    Championship().OpenPreSeasonBuilder();
    return OK;
}

List Cheats() {
    const std::string orAll = " Leave no params or 0 for default behaviour.";
    return {
        {"st", "Skip all tutorial chains", SkipTutorial},
        {"tester", "gives tester rights for player with id [int]", MakeTester},
        Plain(
            "addbots", "fill tournament with bots", [] { Send(ServerCmd::PvpTournamentFillBots); },
            "PvpTournamentFillBots "),
        Plain("resetopp", "Refresh opponents", ResetOpponents, "RefreshOpponents"),
        Plain("wu", "Update WorldTournamentTable", [] { Send(ServerCmd::WorldTourChangeEvent); }),
        {"marathon", "set marathon event [int] score [int]", MarathonScore},
        {"settier", "Set tournament event [int] tier [int]", SetTier},
        {"wincount", "Set [int] win count for injury coefficient", WinCount},
        Plain("age", "Increment kickers age", [] { Send(ServerCmd::DebugAgeKickers); }),
        {"injury",
         "gives player [int] injury based on [int] time (light -> time < 2 hours). If only one param set - it will be "
         "treated as injury time for all team.",
         Injury},
        {"redcard", "disqualification of [int] player in PvP league." + orAll,
         ByShirtNumber(vamra::DISQUAL, "Disqual")},
        {"heal", "heals [int] player from injury." + orAll, ByShirtNumber(vamra::HEAL, "Heal")},
        {"unlock", "removes red card from [int] player." + orAll, ByShirtNumber(vamra::RESET_DISQUAL, "ResetDisqual")},
        {"workout", "set level [int] and kicker number [int]", Workout},
    };
}

List Flows() {
    return {
        {"getmanagerinfo", "show info about profile id [long]", ManagerInfo},
        {"sppacks", "[o] open all sponsor packs for boosters,[c] collect all sponsor packs", SponsorPacks},
        {"bu", "Upgrade building with id [int]", UpgradeBuilding},
        {"cu", "Upgrade complex part, complex id [int], upgrade id [int]", UpgradePart},
        {"collect", "collect resources, [string] - vamra.ResourceType value", Collect},
        {"gcp", "gets contracted player for contracts with [int] rarity", ContractedPlayer},
        {"prp", "Purchase resource pack [id], default - [3]",
         Purchase(&ShopManager::PurchaseResourcePack, "PurchaseResourcePack - ok")},
        {"psp", "Purchase shop pack [id], default - [3]",
         Purchase(&ShopManager::PurchaseShopPack, "PurchaseShopPack - ok")},
        Plain("chpget", "Get Championship", [] { Championship().GetChampionship(); }),
        {"chpbuilder", "Open Championship Builder [int] = time id", ChampionshipBuilder},
        Plain("chpgetreward", "Championship Send reward request", [] { Championship().SendGetReward(); }),
        Plain("chpmatch", "Championship start match", [] { Championship().StartChampionshipMatch(); }),
    };
}
}  // namespace

PlayerPtr Wearing(int number) {
    for (const PlayerPtr& player : Game::State().Team().TeamList())
        if (player->Number() == number) return player;
    return nullptr;
}

void AddServerCommands(List& list) {
    for (const List& part : {Cheats(), Flows()}) list.insert(list.end(), part.begin(), part.end());
}

}  // namespace client::commands
