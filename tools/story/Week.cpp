// A manager's first week, without a window: he collects, builds, trains, plays, opens packs and takes his rewards,
// across midnights and restarts of client and server. Tells it as a story, and fails on the first wrong outcome.
//
//   story week [--every-match]   Without the option he plays only until his first win.
#include "app/text/Localization.h"
#include "model/CurrentRows.h"
#include "model/GameRules.h"
#include "model/base/BuildingsManager.h"
#include "model/quests/DailyLoginManager.h"
#include "model/quests/QuestsManager.h"
#include "model/shop/ShopManager.h"
#include "model/shop/SponsorPacksManager.h"
#include "rig/AutoMatch.h"
#include "rig/LocalGame.h"
#include "story/Story.h"

#include <iostream>

namespace client::story {
namespace {

constexpr double HOUR = LocalGame::HOUR;

std::string Named(const std::string& key) { return Localization::Get(key).String; }
BuildingsManager& Base() { return State().BuildingsManager(); }
QuestsManager& Quests() { return State().Quests(); }

// Holds one local game for the whole week and the counts for the closing summary. Play moves the
// clock and calls Visit three times a day; Visit runs the single deeds, which ask the server and
// compare its answer with what the client showed before.
class Week {
public:
    explicit Week(bool everyMatch) : _everyMatch(everyMatch) {}
    void Play();

private:
    void Visit(const std::string& when, int matches);
    void Tell(const std::string& sentence) { std::cout << ' ' << sentence; }
    void Tell(const std::string& verb, const std::vector<std::string>& things);
    template <class Deed>
    std::string Gains(Deed deed);

    void ClaimDailyReward(int day);
    void ExpectNoSecondReward();
    void Collect();
    void Build();
    void Train();
    void PlayMatches(int count);
    void OpenSponsorPacks();
    void FinishQuests();
    void TakePacks();

    // _hasWon is set by the first victory and stays set. From then on PlayMatches plays nothing
    // unless _everyMatch is true.
    bool _everyMatch, _hasWon = false;
    LocalGame _game;
    int _constructions = 0, _quests = 0, _packs = 0, _sponsorPacks = 0, _dailyPacks = 0;
};

void Week::Tell(const std::string& verb, const std::vector<std::string>& things) {
    std::string list;
    for (const std::string& thing : things) list += (list.empty() ? " " : ", ") + thing;
    // A deed that did nothing leaves the list empty and is passed over in silence.
    if (!list.empty()) Tell(verb + list + ".");
}

// Does it, waits for the answer, and says what the club has more than before.
template <class Deed>
std::string Week::Gains(Deed deed) {
    std::map<vamra::ResourceType, int64_t> before;
    // The counts must be taken before the deed, since the client may change them as soon as the
    // request goes out.
    for (const vamra::ResourceType type : OWNED) before[type] = Has(type);
    const size_t squad = Team().OwnList().size();
    Expect(deed(), "a request that is sent");
    _game.Settle();
    std::string text;
    // Counts on new players being added at the end of the own list: with 18 before and 20 after,
    // entries 18 and 19 are named.
    for (size_t i = squad; i < Team().OwnList().size(); ++i) text += " + " + Team().OwnList()[i]->FullName();
    for (const vamra::ResourceType type : OWNED)
        if (Has(type) > before[type]) text += Format(" + {0} {1}", Has(type) - before[type], tables::NameOf(type));
    // Also guards the line below, because substr(3) would throw on an empty text.
    Expect(!text.empty(), "a gain");
    // Each gain begins with " + ", so the first three characters are cut: " + 200 A + 5 B" becomes
    // "200 A + 5 B".
    return text.substr(3);
}

void Week::ClaimDailyReward(int day) {
    DailyLoginManager& daily = State().DailyLoginManager();
    Expect(daily.HasReward(vamra::DAILY_LOGIN) && daily.CurrentIndex(vamra::DAILY_LOGIN) == day, "today's reward");
    // The index counts from 0 and the calendar from 1, so Monday passes 0 and looks up day 1.
    const auto promised = GetRewardByDay(Game::Parameters().DailyLoginParams.Items[0].Tiers[0], day + 1);
    const int64_t before = Has(promised.ResourceType());
    const int squad = Team().PlayersCount();
    Tell("The day's reward is " + Gains([&] { return daily.ClaimReward(vamra::DAILY_LOGIN); }) + ".");
    // A resource must grow by exactly the promised amount. Any other reward is checked only by the
    // squad having grown.
    Expect(promised.IsResourceType() ? Has(promised.ResourceType()) == before + promised.Amount
                                     : Team().PlayersCount() > squad,
           "the reward that the calendar shows");
}

void Week::ExpectNoSecondReward() {
    vamra::DailyRewardRequest again;
    again.set_type(vamra::DAILY_LOGIN);
    // Checks both sides: the client offers nothing more, and the server refuses a request sent
    // past the client's own manager.
    Expect(!State().DailyLoginManager().HasAnyReward() && !_game.Ask(ServerCmd::RewardDailyLogin, again),
           "one reward a day");
}

void Week::Collect() {
    std::vector<std::string> collected;
    for (const auto& building : Base().Buildings()) {
        const Complex* complex = Base().GetComplexByID(building->Id());
        // Buildings without a complex have nothing to collect and are skipped, as are those that
        // show no bubble yet.
        if (!complex || !complex->ShowBubble()) continue;
        // Added up before the request, because collecting changes both numbers. The check below
        // lets one unit of difference pass: 120 expected accepts 119 to 121.
        const int64_t shown = Has(complex->ResourceType()) + complex->AvailableResourceInt();
        collected.push_back(Gains([&] { return Base().RequestCollectBuildingResource(complex->ResourceType()); }));
        Expect(std::abs(Has(complex->ResourceType()) - shown) <= 1 && !complex->ShowBubble(), "what the bubble showed");
    }
    Tell("Collects", collected);
}

// What is lowest comes first.
void Week::Build() {
    std::vector<const Building*> buildings;
    for (const auto& building : Base().Buildings()) buildings.push_back(building.get());
    // Stable, so buildings of the same level keep the order of the base and the choice between
    // them is the same on each run.
    std::ranges::stable_sort(buildings, {}, &Building::Level);
    std::vector<std::string> begun;
    for (const Building* building : buildings) {
        const Complex* complex = Base().GetComplexByID(building->Id());
        // A complex with a next part gets that part built; without one, the building itself is
        // upgraded. A null part stands for the second case in the rest of the loop.
        const ComplexPart* part = complex ? complex->GetNextComplexPart() : nullptr;
        const IBuildableItem& site = part ? static_cast<const IBuildableItem&>(*part) : *building;
        // Asked anew for each building, after the previous one has been paid for, so money already
        // spent is no longer counted on.
        const ShopProblems problems =
            part ? State().CheckUpgradeComplexPart(*part) : State().CheckUpgradeBuilding(*building);
        if (problems != ShopProblems::None || site.BuildTimeLeft() > 0) continue;
        // Looked up before the request, so that price, time and level below are those of the step
        // that was ordered, whatever the item reports as its next level afterwards.
        const tables::UpgradeParams* next = building->GetNextLevelUpgrade();
        if (part) next = part->GetNextLevelUpgrade();
        const int64_t money = Has(vamra::MONEY);
        part ? Base().RequestComplexPartBuild(*part) : Base().RequestBuildingUpgrade(*building);
        _game.Settle();
        const Moment end = part ? part->BuildFinishTime() : building->BuildFinishTime();
        // The table counts in seconds and the game clock in milliseconds: 90 becomes 90,000, added
        // to the present time. A step that takes no time must leave a finish time of 0.
        const int64_t takes = next->ConstructionTime * 1000;
        Expect(Has(vamra::MONEY) == money - next->Price && end == (takes > 0 ? _game.Now() + takes : 0),
               "the table's price and time for " + site.ToString());
        begun.push_back(Named(part ? part->UpgradeParamList().Name : building->Name()) + " " + ToText(next->Level));
        ++_constructions;
    }
    Tell("Builds", begun);
}

void Week::Train() {
    int trained = 0;
    // Goes through a copy of the list, so the loop doesn't depend on what the requests do to the
    // team's own list.
    for (const PlayerPtr& player : PlayerList(Team().OwnList())) {
        if (player->IsTrainingComplete()) {
            // All points go into a single skill, chosen by level: level 7 takes index 2. The
            // position's list therefore needs at least five skills.
            const engine::Skill skill = GetSkillsForPosition(player->Position())[player->Level() % 5];
            player->SetSkill(skill, player->GetSkill(skill) + player->SkillPoints());
            // Must come after the line above, which still reads the points, and before the update,
            // so that the player is sent with his points spent.
            player->ResetSkillPoints();
            Team().UpdatePlayerSkills(*player);
            _game.Settle();
        }
        // Not an else: a player whose training was just completed can start the next one in the
        // same visit.
        if (player->IsOnTraining() || State().CheckTrainPlayer(*player) != ShopProblems::None) continue;
        Team().TrainPlayer(*player);
        _game.Settle();
        ++trained;
    }
    if (trained > 0) Tell(Format("Trains {0}.", trained));
}

void Week::PlayMatches(int count) {
    std::vector<std::string> scores;
    // With four matches allowed and a win in the third, the fourth isn't played unless every match
    // is wanted.
    for (int i = 0; i < count && (_everyMatch || !_hasWon); ++i) {
        // The result's number is the index here, so the order must follow the values of
        // PlayerMatchResult.
        const char* const results[] = {"a win", "a draw", "a defeat"};
        const PlayerMatchResult result = PlayBotMatch(_game, 0).Result;
        _hasWon |= result == PlayerMatchResult::Victory;
        scores.push_back(results[static_cast<int>(result)]);
    }
    Tell("Plays", scores);
}

void Week::OpenSponsorPacks() {
    SponsorPacksManager& manager = State().SponsorPacksManager();
    for (const auto& pack : SponsorPacksManager::Packs(manager.SponsorPacks())) {
        if (GetPackState(*pack) != PackState::OpeningComplete) continue;
        Tell("A sponsor pack holds " + Gains([&] { return manager.RequestPackCollect(*pack); }) + ".");
        ++_sponsorPacks;
    }
    // One pack opens at a time. The check for an empty list also protects front() below.
    if (manager.SponsorPacks().empty() || manager.IsAnyPackState(PackState::OpeningInProgress)) return;
    manager.RequestPackOpen(*manager.SponsorPacks().front());
    _game.Settle();
    Expect(manager.IsAnyPackState(PackState::OpeningInProgress), "a sponsor pack that opens");
}

void Week::FinishQuests() {
    std::vector<std::string> done;
    // Ends only because each reward collected lowers the count. While the count is above zero, a
    // completed quest must be among the active ones, since the search result is used without a
    // check.
    while (Quests().TotalCompletedQuests() > 0) {
        const auto quest = *std::ranges::find_if(Quests().ActiveQuests(), &Quest::Completed);
        // Worked out before collecting. The comparison below is exact, so a quest that changes
        // anything else in money or boosters would fail.
        const int64_t money = Has(vamra::MONEY) + quest->Reward().money().delta();
        const int64_t boosters = Has(vamra::BOOSTERS) + quest->Reward().boosters().delta();
        // The returned text isn't used, but the call still sends the request, waits for the answer
        // and insists on some gain.
        Gains([&] { return Quests().CollectQuestReward(*quest); });
        Expect(Has(vamra::MONEY) == money && Has(vamra::BOOSTERS) == boosters, "the reward that the quest showed");
        // Asks the server directly for the same quest again, and it has to refuse.
        Expect(!_game.Ask(ServerCmd::RewardQuest, protocol::Int32(quest->Id())), "one reward for a quest");
        done.push_back('"' + Named(quest->Name()) + '"');
        ++_quests;
    }
    Tell("Finishes", done);
}

void Week::TakePacks() {
    ShopManager& shop = State().ShopManager();
    if (Quests().DailyPackReady()) {
        Tell("The day's pack holds " + Gains([] { return Quests().CollectManagerQuestReward(); }) + ".");
        Expect(!_game.Ask(ServerCmd::CollectManagerPack), "one such pack a day");
        ++_dailyPacks;
    }
    if (Quests().AchievementPackReady()) {
        Tell("His achievements earn " + Gains([&] { return shop.GetFreeShopPack(); }) + ".");
        ++_packs;
    }
    // Used without a check, so the tables must contain a pack with the number 2.
    const tables::ShopPack& unique = *Game::Parameters().PacksParameters.GetShopPack(2);
    // If the check finds a problem, the purchase is left out and the visit goes on; a visit
    // without a purchase is no failure.
    if (State().CheckBuyShopPack(unique) == ShopProblems::None) {
        Tell("Buys a pack with " + Gains([&] { return shop.PurchaseShopPack(unique.Id); }) + ".");
        ++_packs;
    }
    if (State().CheckRequestContractedPlayer(vamra::RARE_CONTRACT) == ShopProblems::None)
        Tell("Signs " + Gains([&] { return shop.RequestContractedPlayer(vamra::RARE_CONTRACT); }) + ".");
}

// The order matters: matches come before quests, so quests they complete are rewarded in the same
// visit, and building comes last, with the money from the rewards already in hand. Both sides are
// compared once all requests are through.
void Week::Visit(const std::string& when, int matches) {
    std::cout << "\n  " << when << ':';
    _game.Advance(2);
    Collect();
    Train();
    PlayMatches(matches);
    OpenSponsorPacks();
    FinishQuests();
    TakePacks();
    Build();
    ExpectAllIsWell(_game);
}

void Week::Play() {
    const char* const days[] = {"Monday", "Tuesday", "Wednesday", "Thursday", "Friday", "Saturday", "Sunday"};
    // The clock's start is taken as Monday noon, so midnight lies 12 hours, or 43,200,000
    // milliseconds, before it.
    const Moment monday = _game.Now() - 12 * 3'600'000;
    for (int day = 0; day < 7; ++day) {
        // He stays online over every other night.
        const auto waitUntil = [&](double hour, bool online) {
            if (!online) _game.LogOut();
            // Aims at a fixed point of the week, so time used up by matches and visits doesn't add
            // up. From Monday 23.99 to Tuesday noon that is 36 - 23.99 = 12.01 hours. Advance
            // takes seconds, hence the division by 1000.
            _game.Advance((day * 24 + hour) * HOUR - static_cast<double>(_game.Now() - monday) / 1000);
            if (!online) _game.LogIn();
        };
        waitUntil(12, day % 2 == 0);
        std::cout << days[day] << '.';
        // Has to be asked before the visit, which may already collect rewards for daily quests.
        Expect(Quests().DailyQuestsRewardedCount() == 0 && Quests().DailyQuestsTotalCount() > 0, "new daily quests");
        ClaimDailyReward(day);
        Visit("Noon", day == 0 ? 4 : 1);
        waitUntil(17, false);
        Visit("Afternoon", 0);
        waitUntil(22, true);
        Visit("Evening", 1);
        // Odd days, from Tuesday on, restart the server as well; the others only the client.
        RestartAndCompare(_game, day % 2 ? Restarted::ClientAndServer : Restarted::Client);
        Tell(day % 2 ? "Client and server restart." : "The client restarts.");
        waitUntil(23.99, true);
        // Still before midnight, so the reward claimed at noon must count for this day. The
        // evening's restart lies in between, so this also shows that the claim outlived it.
        ExpectNoSecondReward();
        std::cout << "\n  At midnight: " << Inventory() << ".\n\n";
    }
    std::cout << Format("{0} constructions, {1} quests, {2} packs of the day, {3} sponsor packs, {4} other packs.\n",
                        _constructions, _quests, _dailyPacks, _sponsorPacks, _packs);
    // Guards against a week that passes only because hardly anything happened. Packs of the day
    // are told but not required.
    Expect(_constructions >= 10 && _quests >= 10 && _sponsorPacks > 0 && _packs > 0, "a week with more in it");
}

}  // namespace

void TellWeek(bool everyMatch) { Week(everyMatch).Play(); }

}  // namespace client::story
