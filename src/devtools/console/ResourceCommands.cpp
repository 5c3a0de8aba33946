/*
 * Turns typed commands into one kind of message, a Wish, which AskFor sends through the panel as
 * the Debug request. Small factories build most commands from a pointer to the Wish setter they
 * fill; the rest have handlers of their own. The reply is returned as soon as the request is
 * handed over, so it tells what was asked for, not what the server granted. Some commands also
 * change the club, settings or buildings held by the client at once, without waiting for the
 * answer.
 */
#include "app/EventManager.h"
#include "app/Game.h"
#include "app/ReinitHandler.h"
#include "devtools/console/CheatPanel.h"
#include "devtools/console/Commands.h"
#include "model/GameState.h"
#include "model/Settings.h"
#include "model/base/BuildingsManager.h"
#include "model/base/Complex.h"
#include "model/quests/QuestsManager.h"
#include "platform/storage/Preferences.h"
#include "tables/Parameters.h"

namespace client::commands {

namespace {
using Wish = vamra::DebugResources;

// The defaults come before fill, so a command that wants a level overwrites them, and one that
// only asks for money does not ask for level 0 along with it.
Wish GetDebugResources(const std::function<void(Wish&)>& fill) {
    Wish wish;
    wish.set_vip_level(-1);  // 0 would be a level.
    wish.set_manager_lvl(-1);
    fill(wish);
    return wish;
}

// fill runs before this call returns, so callers may capture their locals by reference. onAnswer
// runs later and must own whatever it uses.
void AskFor(const std::function<void(Wish&)>& fill, std::function<void(protocol::Record*)> onAnswer = {}) {
    Game::CheatPanel->Request(ServerCmd::Debug, GetDebugResources(fill), std::move(onAnswer));
}

int64_t Owned(vamra::ResourceType type) { return Game::State().GetResourceCount(type); }
// Narrowed because the setters for contracts and medkits take an int, unlike those for money and
// XP.
int OwnedCount(vamra::ResourceType type) { return static_cast<int>(Owned(type)); }

// 0 takes all away.
template <class Amount>
TovikConsole::Command AddOrSet(std::string name, std::string description, void (Wish::*set)(Amount),
                               vamra::ResourceType type, std::string prefix) {
    return {name, description, [=](Arguments arguments) {
                if (arguments.empty()) return BAD_ARGUMENTS;
                const auto amount =
                    static_cast<Amount>(Number(arguments, 0) != 0 ? Number(arguments, 0) : -Owned(type));
                AskFor([&](Wish& wish) { (wish.*set)(amount); });
                return prefix + ToText(amount);
            }};
}

// The setter may be a member pointer or a lambda: std::function calls either with the wish first
// and the value second. atHome is optional and mirrors the change in the client.
TovikConsole::Command Set(std::string name, std::string description, std::function<void(Wish&, int)> set,
                          std::string prefix, std::function<void(int)> atHome = {}) {
    return {name, description, [=](Arguments arguments) {
                if (arguments.empty()) return BAD_ARGUMENTS;
                const int value = Number(arguments, 0);
                AskFor([&](Wish& wish) { set(wish, value); });
                // Runs right after the request is issued, with the number as typed, so atHome must
                // limit the range itself.
                if (atHome) atHome(value);
                return prefix + ToText(value);
            }};
}

TovikConsole::Command Flag(std::string name, std::string description, void (Wish::*set)(bool), std::string reply) {
    return Plain(
        name, description, [set] { AskFor([set](Wish& wish) { (wish.*set)(true); }); }, reply);
}

TovikConsole::Command Timer(std::string name, std::string description, void (Wish::*set)(int), std::string what,
                            std::function<void()> atHome = {}) {
    return {name, description, [=](Arguments arguments) {
                const int minutes = Number(arguments, 0, 0);
                // A missing word was read as 0, so this one check refuses both. Negative minutes
                // pass through to the request.
                if (minutes == 0) return BAD_ARGUMENTS;
                AskFor([&](Wish& wish) { (wish.*set)(minutes); });
                if (atHome) atHome();
                return Format("{0} will be updated in {1} minutes", what, minutes);
            }};
}

// Shows the new level without waiting for the server. The level is held between 1 and the table's
// top: with 100 levels, 250 becomes 100 and 0 becomes 1. The wish itself has already gone out with
// the number as typed.
void ShowManagerLevel(int level) {
    const int top = Game::Parameters().ManagerProgress.ManagerLevelParmCount();
    Game::ClubInfo().set_manager_xp(0);
    Game::ClubInfo().set_manager_level(std::clamp(level, 1, top));
    // Raised after both values are set, so that listeners read the new level and XP together.
    EventManager::CallEvent(InGameEvent::ManagerLevelChange);
    EventManager::CallEvent(InGameEvent::ManagerXpCountChange);
}

void FillBubbles(int percent) {
    const BuildingsManager& base = Game::State().BuildingsManager();
    // The cast comes before the division, since 50 / 100 in whole numbers would be 0. 50 percent
    // of a capacity of 400 gives 200, and negative percentages count as 0.
    const float part = std::clamp(static_cast<float>(percent) / 100, 0.f, 100.f);
    // Buildings for which no Complex is found are passed over.
    for (const auto& building : base.Buildings())
        if (Complex* complex = base.GetComplexByID(building->Id()))
            complex->SetAvailableResource(part * static_cast<float>(complex->TotalCapacity()));
}

// The new end is no new day: the quests keep their marks.
class DailyQuestsWatch : public Target {
public:
    void Begin() {
        // Drops an earlier subscription first, so repeating the command before an update arrives
        // leaves one listener, not two.
        EventManager::RemoveEventListeners(this);
        EventManager::AddEventListener(InGameEvent::QuestsUpdate, this, &DailyQuestsWatch::OnQuestsUpdate);
    }

private:
    // Works once: it unsubscribes on the first quests update after Begin and copies that update's
    // end time into the settings. Later updates are handled as usual.
    void OnQuestsUpdate() {
        EventManager::RemoveEventListeners(this);
        Game::Settings().SetDailyQuestsUpdateTime(Game::State().Quests().DailyQuestsUpdateTime());
    }
};

// The server ends the connection after its answer.
void ForgetClub(const std::function<void(Wish&)>& fill, const std::vector<std::string>& keptKeys) {
    // The request goes out first, and the restart waits for its answer. The wiping below does not
    // wait: it is done as soon as the request has been issued.
    AskFor(fill, [](protocol::Record*) { Game::Reinit->StartReinit(); });
    Game::Settings().Reset();
    Preferences& preferences = Game::Preferences();
    // The kept values must be copied out before RemoveAll and written back after it. Keys that
    // were not set are skipped, so they do not reappear as empty entries.
    std::map<std::string, std::string> kept;
    for (const std::string& key : keptKeys)
        if (preferences.Has(key)) kept[key] = preferences.GetText(key);
    preferences.RemoveAll();
    for (const auto& [key, value] : kept) preferences.SetText(key, value);
    preferences.Save();
}

std::string Reset(Arguments arguments) {
    // Only 1 skips the initialisation; "reset", "reset 0" and "reset 2" all do the plain reset.
    const bool skipsInit = Number(arguments, 0, 0) == 1;
    ForgetClub([skipsInit](Wish& wish) { wish.set_reset(true), wish.set_reset_and_skip_init(skipsInit); },
               {"deviceID", "ShowPlayerInPvp", "WinNextMatch", "LoseNextMatch", "DontShowViewer"});
    return "reset";
}

// Fills in amounts to add, not totals to reach. The setters are looped in two groups because a
// braced list needs one type for all its pointers, and those for contracts take a narrower number.
void Plenty(Wish& wish) {
    for (const auto set : {&Wish::set_money, &Wish::set_xp, &Wish::set_boosters, &Wish::set_pro_points})
        (wish.*set)(2'000'000);
    for (const auto set : {&Wish::set_rare_contracts, &Wish::set_unique_contracts, &Wish::set_legendary_contracts,
                           &Wish::set_superior_contracts})
        (wish.*set)(1000);
    wish.set_tickets(200);
    wish.set_medkit(200);
}

// Asks for the negative of each amount the client counts, which brings the sum to 0: 1200 XP
// becomes -1200. Tickets are not part of it.
void Nothing(Wish& wish) {
    using namespace vamra;
    wish.set_money(-Owned(MONEY));
    wish.set_xp(-Owned(XP));
    wish.set_boosters(-Owned(BOOSTERS));
    wish.set_pro_points(-Owned(PRO_POINTS));
    wish.set_rare_contracts(-OwnedCount(RARE_CONTRACT));
    wish.set_unique_contracts(-OwnedCount(UNIQUE_CONTRACT));
    wish.set_legendary_contracts(-OwnedCount(LEGENDARY_CONTRACT));
    wish.set_superior_contracts(-OwnedCount(SUPERIOR_CONTRACT));
    wish.set_medkit(-OwnedCount(MEDKIT));
}

void AllNeeded(Wish& wish) {
    // The client's own level is raised to the table's top first, because the last line reads it
    // back to fill the request.
    Game::ClubInfo().set_manager_level(Game::Parameters().ManagerProgress.ManagerLevelParmCount());
    for (const auto set : {&Wish::set_money, &Wish::set_xp, &Wish::set_boosters}) (wish.*set)(200'000);
    wish.set_pro_points(999'999);
    wish.set_vip_level(15);
    wish.set_manager_lvl(Game::ClubInfo().manager_level());
}

std::string BuildingLevel(Arguments arguments) {
    const bool namesBuilding = arguments.size() > 1;
    // The flag doubles as an index: false is place 0 and true is place 1. "blevel 5" gives id 1
    // and level 5, while "blevel 3 5" gives id 3 and level 5.
    const auto id = namesBuilding ? TryNumber(arguments, 0) : 1, level = TryNumber(arguments, namesBuilding);
    if (!id || !level) return BAD_ARGUMENTS;
    AskFor([&](Wish& wish) { wish.set_building_id(*id), wish.set_building_level(*level); });
    return OK;
}

std::string SpecialOffer(Arguments arguments) {
    if (arguments.empty() || arguments.size() > 2) return OK;
    // With a single word the seconds are 0. The optional keeps that apart from a second word that
    // cannot be read, which is refused below.
    const auto id = TryNumber(arguments, 0), seconds = arguments.size() == 2 ? TryNumber(arguments, 1) : 0;
    if (!id || !seconds) return BAD_ARGUMENTS;
    AskFor([&](Wish& wish) { wish.set_special_offer_pack_id(*id), wish.set_special_offer_pack_seconds(*seconds); });
    return OK;
}

// In each AddOrSet entry the setter and the resource type must belong together, because 0 uses the
// count of that type to cancel what the setter adds to.
List Amounts() {
    using namespace vamra;
    return {
        AddOrSet("money", "add [int] money, or 0 to set", &Wish::set_money, MONEY, "add money - "),
        AddOrSet("xp", "add [int] xp, or 0 to set", &Wish::set_xp, XP, "add xp - "),
        AddOrSet("boost", "add [int] boost, or 0 to set", &Wish::set_boosters, BOOSTERS, "add boosters - "),
        AddOrSet("proPoints", "add [int] unionPoints, or 0 to set", &Wish::set_pro_points, PRO_POINTS,
                 "add union points - "),
        AddOrSet("pvpPoints", "add [int] pvpPoints, or 0 to set", &Wish::set_rating_points, PVP_RATING,
                 "add PvP points - "),
        AddOrSet("gcrare", "get [int] amount of rare contracts", &Wish::set_rare_contracts, RARE_CONTRACT,
                 "add rare contracts - "),
        AddOrSet("gcunique", "get [int] amount of unique contracts", &Wish::set_unique_contracts, UNIQUE_CONTRACT,
                 "add unique contracts - "),
        AddOrSet("gcleg", "get [int] amount of legendary contracts", &Wish::set_legendary_contracts, LEGENDARY_CONTRACT,
                 "add legendary contracts - "),
        AddOrSet("gcsup", "get [int] amount of superior contracts", &Wish::set_superior_contracts, SUPERIOR_CONTRACT,
                 "add superior contracts - "),
        AddOrSet("medkit", "add [int] medkits, or 0 to set", &Wish::set_medkit, MEDKIT, "add medkits - "),
        AddOrSet("tickets", "add [int] tickets, or 0 to set", &Wish::set_tickets, TICKET, "add tickets - "),
        Plain(
            "resources", "get 200k of Money, XP, Boost, proPoints", [] { AskFor(Plenty); },
            "Money: 2000000, XP: 2000000, Boost: 2000000, proPoints: 2000000, rareContracts: 1000, uniqueContracts: "
            "1000, legendaryContracts: 1000, superiorContracts: 1000, addMedkits: 200, tickets: 200"),
        Plain(
            "zeroresources", "set Money, XP, Boost, proPoints to 0", [] { AskFor(Nothing); },
            "Zero Money, XP, Boost, proPoints, rareContracts, uniqueContracts, legendaryContracts, superiorContracts, "
            "Medkits"),
        Plain(
            "all", "get all needed", [] { AskFor(AllNeeded); },
            "get - Money: 200000, XP: 200000, Boost: 200000, proPoints: 999999, vipLevel: 15, managerLevel: 100"),
    };
}

List Levels() {
    const auto setSpeed = [](Wish& wish, int speed) {
        // mutable_speed() alone would already make the field present, so the check comes first.
        // For 0 or less the wish is still sent, but without a speed.
        if (speed > 0) wish.mutable_speed()->set_value(speed);
    };
    const auto setPackLeague = [](Wish& wish, int league) { wish.mutable_sponsor_pack_league()->set_value(league); };
    const auto setStores = [](Wish& wish, int percent) {
        wish.mutable_set_building_resource_percent()->set_value(percent);
    };
    return {
        Set("elo", "set [int] Elo", &Wish::set_actual_elo, "Set Actual Elo - "),
        Set("vip", "set [int] vip level", &Wish::set_vip_level, "set vip level - "),
        Set("manager", "set [int] manager level", &Wish::set_manager_lvl, "set manager level - ", ShowManagerLevel),
        Set("speed", "set [int] speed", setSpeed, "set speed - "),
        Set("spleague", "set SponsorPackLeague [int]", setPackLeague, "Sponsor Pack League "),
        Set("bubble", "Set building resource bubbles filled to [int] percent", setStores,
            "Building resource bubbles filled to percent - ", FillBubbles),
        {"blevel", "change building [int 1-7] level [int], or only level [int] for each building", BuildingLevel},
        {"offer", "Set offer [int]", SpecialOffer},
    };
}

List Resets() {
    // Unlike reset, it keeps no keys, so the device forgets its preferences entirely.
    const auto deleteProfile = [] { ForgetClub([](Wish& wish) { wish.set_delete_(true); }, {}); };
    // Shared with the command's action, which keeps it alive after this function returns. The
    // event manager is given its bare address, so it must outlive the subscription.
    const auto watch = std::make_shared<DailyQuestsWatch>();
    return {
        {"reset", "reset profile", Reset},
        Plain("delete", "delete profile", deleteProfile, "delete"),
        Flag("finishWT", "finish world tour", &Wish::set_finish_world_tour, "FinishWT"),
        Flag("dailyQuests", "reset daily quests", &Wish::set_reset_daily_quests, "reset daily quests"),
        Flag("cooldownChampionship", "reset cooldown of championship", &Wish::set_cooldown_championship,
             "reset Cooldown Championship"),
        Flag("pvpMulct", "reset pvp mulct", &Wish::set_reset_pvp_mulct, "reset Pvp Mulct"),
        Flag("resetCups", "reset cups", &Wish::set_reset_won_tournaments, "Reset Cups"),
        Flag("completedaily", "Complete all daily quests", &Wish::set_complete_daily_ui_quests,
             "complete daily quests"),
        Flag("completeachievements", "Complete all achievements", &Wish::set_complete_achievements,
             "complete achievements"),
        Flag("updatetransfer", "Forcefully refresh transfer", &Wish::set_update_transfer, "Update Transfer"),
        Timer("dqupdate", "update daily quests in [int] minutes", &Wish::set_reset_daily_quests_minutes, "Daily quests",
              [watch] { watch->Begin(); }),
        Timer("medkitupdate", "update medkits in [int] minutes", &Wish::set_refresh_medkit_minutes, "Medkits"),
    };
}
}  // namespace

// Copies the three groups to the end of the caller's list, leaving earlier entries in place.
void AddResourceCommands(List& list) {
    for (const List& part : {Amounts(), Levels(), Resets()}) list.insert(list.end(), part.begin(), part.end());
}

}  // namespace client::commands
