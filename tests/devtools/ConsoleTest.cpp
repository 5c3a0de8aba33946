#include "base/Utf8.h"
#include "devtools/console/CheatPanel.h"
#include "model/GameState.h"
#include "model/Settings.h"
#include "model/VipRanks.h"
#include "model/base/BuildingsManager.h"
#include "model/competitions/MarathonsManager.h"
#include "model/quests/QuestsManager.h"
#include "model/squad/PlayerTeam.h"
#include "model/squad/TransferManager.h"
#include "platform/storage/Preferences.h"
#include "platform/system/Desktop.h"
#include "playtest/Sight.h"
#include "playtest/Stage.h"
#include "ui/windows/WindowsManager.h"

#include <gmock/gmock.h>

using testing::HasSubstr;
using testing::IsEmpty;

namespace client::playtest {
namespace {

using namespace vamra;
using Check = std::function<bool()>;

TEST(Console, ReadsLinesInLowerCaseAndPartsThemAtBlanks) {
    TovikConsole console;
    const auto echo = [](const TovikConsole::Arguments& words) {
        return Format("{0}:{1}", words.size(), words.empty() ? "" : words.back());
    };
    console.RegisterCommand("Money", echo, "x");
    console.RegisterCommand("b", echo, "y");
    for (const auto& [line, reply] : std::map<std::string, std::string>{{"", "Command IsNullOrEmpty!"},
                                                                        {"   ", "Unknown command!"},
                                                                        {"  MONEY   500 Much ", "2:much"},
                                                                        {"money\t5", "Unknown command!"}})
        EXPECT_EQ(console.ExecuteCommand(line), reply);
    EXPECT_THROW(console.RegisterCommand("money", echo, ""), std::logic_error);
    EXPECT_EQ(console.GetAllDefinitions(), "<b>money:</b> x\n<b>b:</b> y\n");
}

int64_t Has(ResourceType type) { return Game::State().GetResourceCount(type); }
const Kicker& First() { return Game::State().Team().OwnList().at(0)->Kicker(); }
Check Owns(ResourceType type, int64_t amount) {
    return [=] { return Has(type) == amount; };
}
Check Shows(std::string name) {
    return [=] { return !FindNamed(name).empty(); };
}
Check Prefers(std::string key, int value) {
    return [=] { return Game::Preferences().GetInt(key, -1) == value; };
}
Check AllQuestsDone(QuestType type) {
    return [=] {
        const auto& quests = Game::DetailedProfile()->quests().quests();
        return std::ranges::count_if(quests,
                                     [=](const auto& quest) { return quest.type() == type && quest.complete(); }) > 4;
    };
}

struct Row {
    std::string line, reply;  // A part of the reply, or of the refusal that follows it.
    Check effect = {};
    bool onlyAfterRestart = false;
};

std::vector<Row> EveryCommand(const Stage& stage) {
    const auto club = [&stage]() -> const server::Club& { return stage.game.Club(); };
    const auto level = [](int id) { return Game::State().BuildingsManager().GetBuildingByID(id)->Level(); };
    const int marathon = Game::State().MarathonsManager().Marathons().at(0)->EventID();
    const int offer = stage.game.Tables().PromoParams.Promo.StarterPack.Items.empty()
                          ? 1
                          : stage.game.Tables().PromoParams.Promo.StarterPack.Items.back().PromoPackID;
    const auto marketEnd = [] { return Game::State().Transfer().Players().at(0)->FullName(); };
    return {
        {"zeroresources", "Zero Money", Owns(UNIQUE_CONTRACT, 0)},
        {"money 500", "add money - 500", Owns(MONEY, 500)},
        {"money 0", "add money - -500", Owns(MONEY, 0)},
        {"money", "Arguments parsing error"},
        {"xp 7", "add xp - 7", Owns(XP, 7)},
        {"boost -7", "add boosters - -7", Owns(BOOSTERS, 0)},
        {"proPoints 8", "add union points - 8", Owns(PRO_POINTS, 8)},
        {"pvpPoints 9", "add PvP points - 9", Owns(PVP_RATING, 9)},
        {"gcrare 1", "rare", Owns(RARE_CONTRACT, 1)},
        {"gcunique 2", "unique", Owns(UNIQUE_CONTRACT, 2)},
        {"gcleg 3", "legendary", Owns(LEGENDARY_CONTRACT, 3)},
        {"gcsup 4", "superior", Owns(SUPERIOR_CONTRACT, 4)},
        {"medkit 5", "medkits", Owns(MEDKIT, 5)},
        {"tickets 0", "tickets", Owns(TICKET, 0)},
        {"contracts", "Superior:\t4/"},
        {"resources", "Money: 2000000", Owns(MONEY, 2'000'000)},
        {"elo 2500", "Set Actual Elo - 2500", Owns(ELO, 2500)},
        {"vip 3", "set vip level - 3", [] { return Game::State().VipRank().Level() == 3; }},
        {"manager 20", "set manager level - 20", [] { return Game::ClubInfo().manager_level() == 20; }, true},
        {"all", "get - Money", Owns(MONEY, 2'200'000)},
        {"speed 3", "Refused"},
        {"pvpMulct", "Refused"},
        {"cooldownChampionship", "Refused"},
        {"addbots", "Refused"},
        {"tester 42", "You need admin permission to do that"},
        {"spleague 2", "Sponsor Pack League 2"},
        {"sppacks o", "Opened all sponsor packs"},
        {"finishWT", "FinishWT", [=] { return club().competitions().world_tour().won_countries() == 1; }},
        {"wu", "Ok"},
        {"settier 1 2", "Ok", [] { return Game::DetailedProfile()->pvp_tournaments().won_tournaments_size() == 1; }},
        {"resetCups", "Reset Cups",
         [] { return Game::DetailedProfile()->pvp_tournaments().won_tournaments_size() == 0; }, true},
        {Format("marathon {0} 40", marathon), "Ok",
         [=] { return Game::State().MarathonsManager().Find(marathon)->Score() == 40; }},
        {"marathon 987654 1", "Marathon event 987654 not found"},
        {"completedaily", "complete daily quests", AllQuestsDone(DAILY), true},
        {"dailyQuests", "reset daily quests", std::not_fn(AllQuestsDone(DAILY)), true},
        {"completeachievements", "complete achievements", AllQuestsDone(ACHIEVEMENT), true},
        {"dqupdate 5", "updated in 5 minutes",
         [&] { return Game::State().Quests().DailyQuestsUpdateTime() - stage.game.Now() < 300'000; }},
        {"medkitupdate 2", "updated in 2 minutes",
         [&] { return Game::ClubInfo().medkit().next_update_time() - stage.game.Now() < 120'000; }},
        {"updatetransfer", "Update Transfer", [=, before = marketEnd()] { return marketEnd() != before; }},
        {Format("offer {0} 600", offer), "Ok", [=] { return club().special_offer() == offer; }},
        {"blevel 6", "Ok", [=] { return level(1) == 6; }},
        {"bubble 0", "percent - 0"},
        {"collect money", "collecting Money", Owns(MONEY, 2'200'000)},
        {"bu 7", "Upgrade building with id 7",
         [] { return Game::State().BuildingsManager().GetBuildingInProgress() == 7; }},
        {"cu 2 2", "Upgrade complex 2 part with id 2",
         [] { return Game::State().BuildingsManager().BuildingSlots() == 0; }},
        {"injury 30", "Ok", [] { return First().injury() == LIGHT; }},
        {"heal", "[Heal] for player number [0]", [] { return First().injury() == NONE; }},
        {"redcard 1", "[Disqual] for player number [1]", [] { return First().disqual() != 0; }},
        {"redcard 99", "No player found with number: 99"},
        {"unlock 1", "[ResetDisqual]", [] { return First().disqual() == 0; }},
        {"workout 33 1", "Ok", [] { return First().level() == 33; }},
        {"age", "Ok", [age = First().age()] { return First().age() == age + 1; }},
        {"wincount 4", "Refused"},
        {"resetopp", "RefreshOpponents", [=] { return club().bot_matches().offers().empty(); }},
        {"st 1", "skip_tutorial"},
        {"gcp 1", "RareContract", [] { return Game::State().Team().PlayersCount() == 25; }},
        {"prp", "PurchaseResourcePack - ok", [] { return Has(BOOSTERS) < 2'200'000; }},
        {"psp 1", "PurchaseShopPack - ok", [] { return Game::State().Team().PlayersCount() > 25; }},
        {"getmanagerinfo -1", "= -1", Shows("ManagerInfo")},
        {"chpget", "Ok"},
        {"chpshowopponent", "CurrentOpponent is NULL"},
        {"chpmatch", "Ok"},
        {"chpgetreward", "Refused"},
        {"chpbuilder", "Ok", Shows("TeamBuilder")},
        {"? money", "money: add [int] money, or 0 to set"},
        {"stats", "DebugStatsGUI enable = True", Shows("\"Mini Profiler\"")},
        {"stats", "False", std::not_fn(Shows("\"Mini Profiler\""))},
        {"preloader 1", "Show Preloader", Shows("Preloader/overlay")},
        {"preloader 0", "Hide Preloader"},
        {"ui 0", "Ok", std::not_fn(Shows("Main/root"))},
        {"ui 1", "Ok", Shows("Main/root")},
        {"langWnd", "Ok", Shows("LanguageWindow")},
        {"openrename", "Open Team Rename Window", Shows("TeamRenameWindow")},
        {"settings", "Ok", Shows("SettingsWindow")},
        {"anim 1", "number 1", Shows("FootballerAnimationWindow")},
        {"showpq 1", "Ok", Shows("FootballerAnimationWindow")},
        {"showpackopen", "Ok", Shows("PackOpenAnimationWindow")},
        {"fopen shop_packs", "", Shows("Shop")},
        {"oldusergift 30", "Ok"},
        {"setfs x 0", "FirstStart, value 0", Prefers("FirstStart", 0)},
        {"setfs 0", "Arguments parsing error"},
        {"proto 0", "ProtoVersion", Prefers("ProtoVersion", 0)},
        {"sound OFF", "sound off", [] { return !Game::Settings().SoundOn(); }},
        {"sound maybe", "wrong argument"},
        {"newquests", "Ok"},
        {"newcups", "Ok"},
        {"mclrshwd", "Ok"},
        {"clrr", "Review cache clear - ok"},
        {"clrn", "ok"},
        {"rqp", "removed"},
        {"sqp", "[None]"},
        {"cqp", "Available presets : "},
        {"sharetext", "Ok", [] { return !ClipboardText().empty(); }},
        {"shareimage", "Ok", [] { return exists(Game::Preferences().Folder() / "invitevamra.png"); }},
        {"refinfo", "CodeUsed = False"},
        {"replayjson", "Replays"},
        {"cleanreplays", "Ok"},
        {"place100", "OK"},
        {"token", "Token not received yet"},
        {"id", "1"},
        {"cname", "None"},
        {"locale", "region: "},
        {"gc", "malloc_trim"},
        {"fps 30", "Ok"},
        {"lreplay", "only in editor"},
        {"crash 7", "Ok"},
        {"tapjoy", "Ok"},
        {"helpshift", "Ok"},
        {"logout", "Ok"},
        {"useless", "useless"},
        {"logs", "Log enabled: [False]"},
        {"showlog", "Ok"},
        {"shower", "Ok"},
        {"showex", "Ok"},
        {"clearlogs", "Ok"},
        {"off", "Ok", std::not_fn(Shows("CheatPanel"))},
        {"load main", "load - main"},
        {"reinit", "Ok", Shows("CheatPanel/handle")},
        {"clearBundle", "Ok", Prefers("ClearCache", 0)},
        {"reset 1", "reset", [] { return Has(ELO) == 1000 && Game::State().Team().PlayersCount() > 0; }},
        {"delete", "delete", Shows("TermOfUse")},
        {"error", "", Shows("@ping_error")},
    };
}

TEST(Console, EveryCommandHasItsEffectAndNoneRestartsTheGameUnasked) {
    Stage stage({.club = Stage::Club::GROWN, .tester = true});
    std::string untried = Game::CheatPanel->Console().GetAllDefinitions();
    ASSERT_EQ(std::ranges::count(untried, '\n'), 113);
    for (const Row& row : EveryCommand(stage)) {
        SCOPED_TRACE(row.line);
        const size_t logged = stage.game.log.size();
        Game::CheatPanel->ActivateCommand(row.line);
        stage.Run(2, .1);
        std::string said;
        for (size_t at = logged; at < stage.game.log.size(); ++at) said += stage.game.log[at] + "\n";
        for (const std::string tag : {"<b>", "</b>"})
            if (const size_t at = said.find(tag); at != said.npos) said.erase(at, tag.size());
        EXPECT_THAT(said, HasSubstr(row.reply));
        EXPECT_EQ(said.find("Refused") != said.npos, row.reply == "Refused") << said;
        if (row.onlyAfterRestart) stage.Restart();
        EXPECT_TRUE(!row.effect || row.effect());
        EXPECT_EQ(Game::WindowsManager().GetPersistentPopup() != nullptr, row.line == "error");
        EXPECT_THAT(std::exchange(stage.game.problems, {}), IsEmpty());
        Game::WindowsManager().CloseWindows(true);
        const std::string name = "<b>" + LowerCase(row.line.substr(0, row.line.find(' '))) + ":";
        if (const size_t at = untried.find(name); at != untried.npos)
            untried.erase(at, untried.find('\n', at) + 1 - at);
    }
    EXPECT_EQ(untried, "");
}

TEST(Console, WithoutThePermissionThereIsNoPanelAndEveryDebugRequestIsRefused) {
    LocalGame game;
    EXPECT_FALSE(Game::CheatPanel);
    const std::string before = game.Club().SerializeAsString();
    DebugResources money;
    money.set_money(500);
    EXPECT_FALSE(game.Ask(ServerCmd::Debug, money));
    using enum ServerCmd;
    for (const ServerCmd command :
         {DebugKickers, DebugMarathons, DebugPvp, DebugDailyWins, DebugAgeKickers, AssignUserRole,
          PvpTournamentsDebugTierUpdate, PvpTournamentFillBots, WorldTourChangeEvent})
        EXPECT_FALSE(game.Ask(command)) << ToText(command);
    EXPECT_EQ(game.Club().SerializeAsString(), before);
}

}  // namespace
}  // namespace client::playtest
