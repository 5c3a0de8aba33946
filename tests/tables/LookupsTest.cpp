/*
 * Checks what the tables answer when they are fed small JSON texts, so that an expected number can
 * be worked out from the text beside it. Each test builds a Tables, which mutes the log, hands the
 * texts to Parameters by key and gives access to the result through its arrow operator. Two
 * default texts about players are added unless the test brings its own. Mistakes in a text end up
 * in the problems list, which the tests of faulty input read.
 */
#include "base/Log.h"
#include "tables/Parameters.h"

#include <gmock/gmock.h>
#include <team.pb.h>
#include <map>

using namespace tables;
using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::StartsWith;

namespace {

// Ages start at 18, so a list by age is read at index 0 for 18 and at index 1 for 19. The two
// templates differ in rarity, which lets the pack test see which set was taken.
constexpr const char* GENERATION = R"({"Options": {"AgeRange": [18, 38], "LeagueMinTalents": [1, 3],
    "LeagueMaxTalents": [4, 6]}, "PlayersTemplates": [
    {"Id": 1, "Rarity": 0, "DistributionParameters": {"Talents": [{"Talent": -1}, {"Talent": 0}, {"Talent": 2}]}},
    {"Id": 2, "Rarity": 2, "TalentDependsOnTeam": true, "DistributionParameters": {"Talents": [{"Talent": 2}]}}]})";
// Lists by rarity count from 0 and lists by talent from 1: rarity 1 takes the 3 of BonusForRarity,
// talent 2 the 0.5 of TrainDiscountForTalent. The Id in RarePlayers ties a rarity to its contract,
// so rarity 2 is paid in UniqueContract.
constexpr const char* PROGRESS = R"({"Progress": {"RarePlayers": [{"Id": 0}, {"Id": 1, "Resource": "RareContract"},
    {"Id": 2, "Resource": "UniqueContract"}], "AgeCoeff": [1, 1.5], "TrainDiscountForTalent": [1, 0.5],
    "Thresholds": [{"Level": 7, "Experience": 12345}], "MaxLevelForTalent": [{"Talent": 2, "MaxLevel": 20}],
    "PositionCombination": {"AllowedPositions": [{"MainPosition": "CF", "SecondPositions": [
        {"Positions": ["AM"]}, {"Positions": ["AM", "LF"]}]}]}},
    "SellPrice": {"Contracts": [{"RarityGive": 1, "RarityGet": 1, "Amount": 2}]}, "LevelsForManagerLvl": [0, 1, 2],
    "MaxLevelForRarity": [0, 5], "BonusForRarity": [0, 3], "BonusForPerkLevel": [1, 2], "PerksForRarity": [1, 2],
    "Limits": {"MaxPerks": 2, "MaxPerkLevel": 3, "BestRarity": 2}})";

// The tables of a few texts; what is missing is empty.
class Tables {
public:
    using Files = std::map<std::string, std::string>;

    explicit Tables(Files files = {}) : _files(std::move(files)) {
        // emplace leaves an existing key alone, so a test's own text for these two keys wins over
        // the default.
        _files.emplace("playersGeneration", GENERATION);
        _files.emplace("playersProgress", PROGRESS);
        // The sink is shared by the whole program, so the old one is put back as soon as loading
        // is done.
        const auto sink = base::SetLogSink([](auto, auto) {});
        // operator[] adds an empty text for a key nobody gave, so a missing table arrives as an
        // empty string. It also means _files cannot be const.
        _all = std::make_unique<Parameters>([this](const std::string& key) { return _files[key]; });
        base::SetLogSink(sink);
    }
    const Parameters* operator->() const { return _all.get(); }

private:
    Files _files;
    std::unique_ptr<Parameters> _all;
};

// The defaults are neutral: rarity 0 adds no bonus and age 18 takes the first age coefficient, 1,
// so a test sets only what it is about.
vamra::Kicker Footballer(int level, int talent, int rarity = 0, int age = 18) {
    vamra::Kicker player;
    player.set_position(vamra::CF);
    player.set_level(level);
    player.set_talent(talent);
    player.set_rarity(rarity);
    player.set_age(age);
    return player;
}

}  // namespace

TEST(Tables, MistakesAreNamedAndTheOtherTablesLoad) {
    const Tables all(Tables::Files{{"vipranks", R"({"VipRanks": [{"Lvl": 1}, {"Lvl": "two"}]})"},
                                   {"medkit", "{"},
                                   {"packs", R"({"AchievPackQueue": [{"Id": 12, "Count": 5}]})"},
                                   {"managerProgress", R"({"Levels": [{"Experience": 40}, {"Experience": 0}]})"}});
    // The message gives the path to the value, with rows counted from 0.
    EXPECT_THAT(all->problems, Contains(StartsWith("vipranks.json: VipRanks[1].Lvl")));
    EXPECT_THAT(all->problems, Contains(StartsWith("medkit.json:1")));
    EXPECT_THAT(all->problems, Contains(StartsWith("buildings.json")));
    EXPECT_THAT(all->problems, Contains("packs.json: AchievPackQueue: no shop pack 12"));
    // One bad row empties the whole table: the first rank was readable, yet it is gone too.
    EXPECT_THAT(all->VipRankParams.VipRanks, IsEmpty());
    // Levels count from 1. The Experience of 0 in the second row becomes NEVER, and past the last
    // row there is no level at all.
    EXPECT_EQ(all->ManagerProgress.GetManagerLevelParm(2)->Experience, ManagerProgress::NEVER);
    EXPECT_EQ(all->ManagerProgress.GetManagerLevelParm(3), nullptr);
    EXPECT_EQ(all->MedKitParams.GetMedkitsForHeal(5, -1), 1);  // Empty tables answer too.
    EXPECT_EQ(all->SeasonsParams.Prize.GetRewardsByPlace(1), nullptr);
    EXPECT_EQ(all->GlobalParams.CurrentBest11DeltaOnField(1), -1);
}

TEST(Tables, RowsThatAreWrittenOutMeanJustWhatTheySay) {
    const Tables all(
        {{"pvp", R"({"Leagues": [{"LeagueNumber": 0}, {"LeagueNumber": 1}]})"},
         {"playersProgress", R"({"Progress": {"Thresholds": [{"Level": 1}, {"Level": 3}]}})"},
         {"packs", R"({"ManagerPack": {"Prize": {"Resources": [{"ManagerLevel": 2}, {"FromManagerLevel": 5}]}},
            "ShopPacks": [{"Prize": {"Resources": [{}, {"League": 1, "Rewards": [{"Type": "Xp"}]}]}}]})"},
         {"WorldTour", R"({"Countries": [{"CountryID": 1, "Rounds": [{"Round": 1}, {"Round": 0}]}]})"},
         {"dailyLogin", R"({"Items": [{"Type": ""}]})"}});
    // Only levels 1 and 3 have a threshold, and the gap is not filled from a neighbour.
    EXPECT_EQ(all->PlayersProgress.GetTrainingThreshold(2), nullptr);
    // ManagerLevel fits that level alone, FromManagerLevel also those above it: 3 falls between
    // the rows, 6 is covered by the row from 5. The first pair names its type because the braces
    // after it take theirs from it.
    for (const auto& [level, rewarded] : {std::pair(2, true), {3, false}, {6, true}})
        EXPECT_EQ(all->PacksParameters.ManagerPack.Prize.GetRewardsForManagerLevel(level) != nullptr, rewarded);
    // The row without a League does not answer for league 1; the row found is the one with the
    // single Xp reward.
    EXPECT_EQ(all->PacksParameters.ShopPacks.at(0).Prize.GetRewardsForLeague(1)->size(), 1u);
    // A Round of 0 that is written out is kept as a row.
    EXPECT_EQ(all->WorldTourParameters.Countries().at(0).Rounds.size(), 2u);
    EXPECT_NE(all->DailyLoginParams.GetItemParams(vamra::UNKNOWN_DAILY_REWARD), nullptr);
}

TEST(Tables, AFootballersStrengthAndPrices) {
    const Tables all;
    vamra::Kicker player = Footballer(7, 2, 1, 19);
    player.add_perks()->set_level(2);
    player.mutable_base_skill()->set_shooting(9);
    player.mutable_skill()->set_shooting(5);
    player.mutable_skill()->set_reaction(50);  // No skill of his.
    const auto& progress = all->PlayersProgress;
    // Level 7, plus 3 for rarity 1, plus 2 for a perk of level 2, minus 4 because shooting stands
    // at 5 against a base of 9.
    EXPECT_EQ(progress.GetStrength(player), 7 + 3 + 2 - 4);
    // Talent 2 gives 20, rarity 1 gives 5, and the second argument picks the second entry of
    // LevelsForManagerLvl, which is 1.
    EXPECT_EQ(progress.GetMaxLevel(player, 2), 20 + 5 + 1);
    // The exact product is 9258.75. The 0.5 belongs to talent 2 and the 1.5 to age 19, one year
    // past the start of the range.
    EXPECT_EQ(progress.GetTrainCost(player), 9250);  // 12345 x 0.5 x 1.5, cut to three digits.
    // Level 8 has no threshold, and the cost is then 0.
    EXPECT_EQ(progress.GetTrainCost(Footballer(8, 2)), 0);
    EXPECT_THAT(progress.GetPossibleCombinations(vamra::CF, 0), ElementsAre(vamra::AM));
    // The second argument is an index into SecondPositions that stops at the last entry, so 9
    // still finds a list.
    EXPECT_THAT(progress.GetPossibleCombinations(vamra::CF, 9), ElementsAre(vamra::AM, vamra::LF));
    EXPECT_THAT(progress.GetPossibleCombinations(vamra::GK, 1), IsEmpty());
}

TEST(Tables, MasterClassesFollowTableAndBase) {
    using enum McAvailabilityStatus;
    const Tables all(Tables::Files{{"masterClass", R"({"RarityMultiplier": [1, 2], "AgeCoeff": [1, 2],
        "BaseTalentPrices": [{"Lvl": 1, "Price": 100}, {"Lvl": 2, "Price": 200}], "Trainings": {
        "TalentTraining": {"PriceCoeff": 1.5, "PriceMultiplierUpgrade": 2, "Training": [{"Talent": 1, "Price": 111}]},
        "RarityTraining": {"PriceCoeff": 0.5, "Training": [{"Rarity": 1, "ContractRarity": 2, "NeedContractCount": 9}]}
        }})"}});
    const auto& master = all->MasterClassParameters;
    vamra::Kicker perks = Footballer(1, 1);
    perks.add_perks()->set_level(3);
    vamra::Kicker goalkeeper = Footballer(1, 1);
    goalkeeper.set_position(vamra::GK);
    // Each row aims at one reason. One perk of level 3 is all that rarity 0 allows, since
    // PerksForRarity gives it one perk and MaxPerkLevel is 3. Talent training is blocked at bonus
    // 1 and open at 2. Rarity 2 is BestRarity, hence mastered, while rarity 0 has no row in
    // RarityTraining, hence unavailable.
    const struct {
        vamra::MasterClassType type;
        vamra::Kicker player;
        int bonus;
        McAvailabilityStatus status;
    } cases[] = {{vamra::PERK_TRAINING, perks, 1, MaxForRarity},
                 {vamra::PERK_TRAINING, Footballer(1, 1), 0, BlockedByBuilding},
                 {vamra::POSITION_TRAINING, goalkeeper, 1, Unavailable},
                 {vamra::TALENT_TRAINING, Footballer(1, 1), 1, BlockedByBuilding},
                 {vamra::TALENT_TRAINING, Footballer(1, 1), 2, Available},
                 {vamra::TALENT_TRAINING, Footballer(1, 2), 5, TotalMax},
                 {vamra::RARITY_TRAINING, Footballer(1, 1, 2), 5, MasteredRarity},
                 {vamra::RARITY_TRAINING, Footballer(1, 1, 0), 5, Unavailable}};
    for (const auto& c : cases)
        EXPECT_EQ(master.GetMcAvailabilityStatus(c.type, c.player, c.bonus), c.status)
            << c.type << " " << c.player.ShortDebugString();

    perks.set_rarity(1);
    // The exact product is 2664, cut to three digits like the training cost.
    EXPECT_EQ(master.GetTrainPrice(vamra::TALENT_TRAINING, perks), 2660);                  // 111 x 2^3 x 2 x 1.5
    // The 2 in the brackets is the multiplier of rarity 1, the last one is for age 19.
    EXPECT_EQ(master.GetTrainPrice(vamra::RARITY_TRAINING, Footballer(1, 1, 1, 19)), 16);  // (9 - 0.5 x 2) x 2
    // The club has just enough unique contracts: at age 18 the price is (9 - 0.5 x 2) x 1 = 8. The
    // second function answers 2 whatever it is asked.
    const ClubView club{[](auto resource) { return resource == vamra::UNIQUE_CONTRACT ? 8 : 0; },
                        [](auto) { return 2; }};
    // Has no value until CanBuyStartMC writes into it the resource that belongs to ContractRarity
    // 2.
    vamra::ResourceType paidIn;
    EXPECT_TRUE(master.CanBuyStartMC(vamra::RARITY_TRAINING, Footballer(1, 2, 1), club, paidIn));
    EXPECT_EQ(paidIn, vamra::UNIQUE_CONTRACT);
    // Talent 2 is at its total maximum, as in the cases above.
    EXPECT_EQ(master.GetAvailableMCsForPlayer(Footballer(1, 2, 1), club), 3);  // All but the talent.
}

TEST(Tables, PacksPromiseWhatTheyCanBring) {
    const Tables all(Tables::Files{{"packs", R"({"AchievPackQueue": [{"Id": 1, "Count": 5}, {"Id": 1, "Count": 15},
        {"Id": 1, "Count": 30}], "CapContracts": [0, 10, 20], "ShopPacks": [{"Id": 1, "Prize": {
            "Positions": {"Order": ["GK", "cf"]}, "ContractsChance": [0, 0.2, 0],
            "SetTemplates": [{"PlayersTemplates": [{"Id": 1}]}, {"PlayersTemplates": [{"Id": 2}]}],
            "ResourcesChance": [{"Type": "Money", "Chance": 0.3}, {"Type": "Xp", "Chance": 0}],
            "Resources": [{"League": 1, "Rewards": [{"Type": "Money", "Amount": 5}, {"Type": "Xp", "Amount": 5},
                {"Type": "Boosters", "Amount": 1}, {"Type": "RareContract", "Amount": 2}]}]}}]})"}});
    const auto& packs = all->PacksParameters;
    const ShopPack& pack = *packs.GetShopPack(1);
    const auto types = [](const std::vector<ResourcesParameter>& rows) {
        std::vector<std::string> names;
        for (const auto& row : rows) names.push_back(row.Type);
        return names;
    };
    // Boosters have no chance listed, so they are certain. Money has 0.3 and RareContract takes
    // the 0.2 at index 1 of ContractsChance, so both are only possible. Xp has a chance of 0 and
    // is in neither list.
    const PackReward reward = pack.GetReward(1, 1);
    EXPECT_THAT(types(reward.guaranteed), ElementsAre("Boosters"));
    EXPECT_THAT(types(reward.possible), ElementsAre("Money", "RareContract"));
    EXPECT_THAT(pack.Prize.GetRarities(2), ElementsAre(0));  // The third footballer is of the first set again.
    EXPECT_EQ(pack.Prize.GetMinTalent(1, {}), 3);
    EXPECT_EQ(pack.Prize.GetMaxTalent(1, {}), 5);
    // A team talent of 5 moves the maximum from 5 to 6.
    EXPECT_EQ(pack.Prize.GetMaxTalent(1, 5), 6);
    EXPECT_EQ(packs.GetContractCap(vamra::UNIQUE_CONTRACT), 20);
    // Count runs on from pack to pack, and the result is the step between two of them: index 1
    // gives 15 - 5 = 10. An index past the end uses the last step, 30 - 15 = 15.
    EXPECT_EQ(packs.GetCurrentAchievPackMaxCount(1), 10);
    EXPECT_EQ(packs.GetCurrentAchievPackMaxCount(7), 15);
    EXPECT_EQ(GetTeamTalent({4, 7}, {1, 9, 9, 9, 9, 9, 9, 9, 9, 9, 5}), 5);
    // An empty first list gives -1, however many talents the second one has.
    EXPECT_EQ(GetTeamTalent({}, std::vector(20, 3)), -1);
}

TEST(Tables, PricesAndPlaces) {
    const Tables all(
        {{"resourcePrices", R"({"BoostersForOneGold": {"Leagues": [0.3, 0.4]}})"},
         {"resourcePacks", R"({"ResourcePacks": [{"Id": 1, "Type": "Money", "Amount": 1000}]})"},
         {"globalParameters", R"({"CooldownCoeff": 2, "CooldownDegree": 1, "NickRenamePrices": [0, 100],
                          "NonOptimalComposition": [{"League": 1, "AutoDelta": 5}, {"League": 3, "AutoDelta": 9}]})"},
         {"pvp", R"({"Leagues": [{"LeagueNumber": 1, "MinPoints": 0}, {"LeagueNumber": 2, "MinPoints": 100},
                          {"LeagueNumber": 3, "MinPoints": 300}]})"},
         {"seasons", R"({"Prize": {"Resources": [{"Place": 1}, {"Place": 3}, {"Place": 10000}, {"Place": 99999}]}})"}});
    const auto& prices = all->ResourcePrices;
    // League 9 is past the end of the list and takes the last rate, 0.4. One unit of money would
    // bring 0.4 boosters and counts as 1; a hundred bring 40.
    EXPECT_EQ(prices.GetCountBooster(vamra::MONEY, 1, 9), 1);
    EXPECT_EQ(prices.GetCountBooster(vamra::MONEY, 100, 9), 40);
    // Here the rate divides: 1000 / 0.4 = 2500 in league 1, and 1000 / 0.3 = 3333.3 in league 0,
    // which goes up to 3400.
    EXPECT_EQ(all->ResourcePacksParameters.ResourcePacks[0].GetCurrentAmount(prices, 1), 2500);
    EXPECT_EQ(all->ResourcePacksParameters.ResourcePacks[0].GetCurrentAmount(prices, 0), 3400);

    EXPECT_EQ(all->GlobalParams.GetBoostCost(90), 4);
    EXPECT_EQ(all->GlobalParams.GetBoostCost(-5), 1);
    // Past the end of the list the last price stays.
    EXPECT_EQ(all->GlobalParams.NickNameRenamePrice(4), 100);
    // League 2 has no row, so the next one above, league 3, answers.
    EXPECT_EQ(all->GlobalParams.CurrentBest11DeltaOnField(2), 9);

    // MinPoints is inclusive, so 100 is league 2 already. Points below the lowest bound still give
    // league 1.
    for (const auto& [points, league] : {std::pair(-5, 1), {50, 1}, {100, 2}, {1000, 3}})
        EXPECT_EQ(all->LeaguesParameters.GetLeagueNumberByPoints(points), league) << points;
    const auto& prize = all->SeasonsParams.Prize;
    // Place is the last place a row covers, so 2 belongs to the row of 3. Places beyond the final
    // row stay with it.
    for (const auto& [place, row] : {std::pair(1, 0), {2, 1}, {3, 1}, {4, 2}, {10000, 2}, {500000, 3}})
        EXPECT_EQ(prize.GetIndexByPlace(place), row) << place;
    std::vector<std::string> ranges;
    for (int i = 0; i < 4; ++i) ranges.push_back(all->SeasonsParams.GetPlaceRangeByIndex(i));
    EXPECT_THAT(ranges, ElementsAre("1", "2-3", "4-10K", "10K+"));
}

TEST(Tables, RewardsOfDaysAndDivisions) {
    const Tables all(
        Tables::Files{{"dailyLogin", R"({"Items": [{"Type": "DailyLogin", "Tiers": [{"Tier": 1,
            "BaseRewards": [{"League": 1, "Rewards": [{"Type": "Money", "Amount": 200}]}],
            "DaysRewardsCoefs": [{"Day": 1, "Type": "Money", "Amount": 1.5}, {"Day": 2, "Type": "PackId", "Amount": 7},
                {"Day": 3, "Type": "PackId", "Amount": 7}, {"Day": 4, "Type": "PackId", "Amount": 8}]}]}]})"},
                      {"championship", R"({"Divisions": [{"DivisionID": 4, "DivisionNum": 2, "BaseRewards": [
            {"League": 1, "Rewards": [{"Type": "Money", "Amount": 1000}]}], "RewardsCoefs": [
            {"Place": 10, "Rewards": [{"Type": "Money", "Amount": 0.3333}, {"Type": "Xp", "Amount": 1}]},
            {"Place": 1, "Rewards": [{"Type": "Money", "Amount": 0.35}]}]}]})"}});
    const auto& tier = *all->DailyLoginParams.GetItemParams(vamra::DAILY_LOGIN)->GetTierParams(1);
    // The day comes first, then the league. Day 1 pays 200 x 1.5 = 300 in league 1. League 2 has
    // no base rewards, so the 1.5 stands alone and comes out as 2.
    EXPECT_EQ(tier.GetRewardByDay(1, 1).Amount, 300);
    EXPECT_EQ(tier.GetRewardByDay(1, 2).Amount, 2);
    EXPECT_EQ(tier.GetRewardByDay(9, 1).Type, "");
    // Four days make three rows: money, pack 7 with a PackAmount of 2, and pack 8. For a pack,
    // Amount is its id and is not added up.
    const auto sum = tier.RewardsSum(1);
    ASSERT_EQ(sum.size(), 3u);
    EXPECT_EQ(sum[1].PackAmount, 2);
    EXPECT_EQ(sum[2].Amount, 8);

    // The lookup goes by DivisionID, the Roman numeral comes from DivisionNum.
    const auto& division = *all->ChampionshipParameters.GetDivision(4);
    EXPECT_EQ(division.DivisionNumberString(), "II");
    // Rows come out by place, although the text has place 10 first. Amounts are rounded up: 1000 x
    // 0.3333 = 333.3 becomes 334.
    const auto places = division.GetSortedRewards(1);
    ASSERT_EQ(places.size(), 2u);
    EXPECT_EQ(places[0][0].Amount, 350);
    ASSERT_EQ(places[1].size(), 1u);  // Nothing for what the league's base does not have.
    EXPECT_EQ(places[1][0].Amount, 334);
}

TEST(Tables, TimesOfTournamentsAndNotifications) {
    const Tables all(Tables::Files{{"tournamentsEvents", R"({"PvpTournamentsEvents": [{"EventId": 5, "TournamentId": 1,
            "PreviewShowDate": "2027-01-01", "StartDate": "2027-01-02 12:00", "StopDate": "2027-01-03T00:00:00Z",
            "RepeatDays": 7, "Repeats": 1},
            {"EventId": 6, "PreviewShowDate": "01/31/2027 18:00", "StartDate": "soon", "StopDate": "2028-01-01"}]})"},
                                   {"push", R"({"TimeOutStart": "22:00:00", "TimeOutFinish": "08:00", "Notifications": [
            {"TimeOffset": "-1.02:00:00"}]})"}});
    const auto& events = all->TouramentEventsParam;
    const auto& first = *events.GetTournamentsEventsByEventId(5);
    // TimeToEnd is in seconds, ms in milliseconds. The twelve hours hold only if a date without a
    // zone is read as UTC, like the stop with its Z.
    EXPECT_EQ(first.TimeToEnd(first.StartDateTime.ms), 12 * 3600);
    // The stop itself still counts as active; one millisecond later the event is out of sight.
    EXPECT_TRUE(first.IsActive(first.StopDateTime.ms));
    EXPECT_FALSE(first.IsVisible(first.StopDateTime.ms + 1));
    // The repeat gets the id 5 + 100 and starts RepeatDays later.
    EXPECT_EQ(events.GetTournamentsEventsByEventId(105)->StartDateTime.ms - first.StartDateTime.ms,
              7 * 24 * 3600 * 1000);
    EXPECT_EQ(events.VisibleEvents(first.PreviewShowDateTime.ms).size(), 1u);
    const auto& faulty = *events.GetTournamentsEventsByEventId(6);
    // The preview is kept although the start cannot be read, but the stop stays 0 even though its
    // own text is a proper date.
    EXPECT_GT(faulty.PreviewShowDateTime.ms, first.StopDateTime.ms);
    EXPECT_EQ(faulty.StopDateTime.ms, 0);
    EXPECT_THAT(all->problems, Contains(testing::EndsWith("Not valid date in 6")));

    using namespace std::chrono_literals;
    const auto& push = all->NotificationsParams;
    // The zone runs over midnight, from 22:00 to 08:00, so both late evening and early morning are
    // inside. The end itself is outside.
    EXPECT_TRUE(push.TimeInDeadZone(23h + 30min));
    EXPECT_TRUE(push.TimeInDeadZone(7h + 59min));
    EXPECT_FALSE(push.TimeInDeadZone(8h));
    // The minus covers days and hours together: -(24 + 2) hours.
    EXPECT_EQ(push.Notifications[0].GetTimeOffset(), -26h);
    Moment moment;
    TimeSpan span;
    // The calendar is checked as well as the form: there is no month 13 and no February 30.
    for (const char* wrong : {"", "2027-13-01", "2027-02-30", "soon", "2027-01-02 25:00"})
        EXPECT_FALSE(FromText(wrong, moment)) << wrong;
    for (const char* wrong : {"25:00", "1:2:3:4", "noon"}) EXPECT_FALSE(FromText(wrong, span)) << wrong;
}

TEST(Tables, SchemesAndQuality) {
    const Tables all(
        Tables::Files{{"standartSchemes", R"({"Schemes": [{"Name": "4-4-2", "Positions": ["GK", "LD", "CD", "CD"]}]})"},
                      {"quality_presets", R"({"Devices": {"old one": {"PresetName": "Low"}},
            "Quality": {"Low": {"TextureResolution": 1.9}, "High": {}}, "Selectors": [
            {"Cores": 2, "Memory": 1024, "PresetName": "Low"}, {"Cores": 4, "Memory": 3000, "PresetName": "High"}]})"}});
    // The key is all positions joined without a separator, and a part of it finds nothing.
    EXPECT_EQ(*all->AutoSchemeParams.NameByStringPositions("GKLDCDCD"), "4-4-2");
    EXPECT_EQ(all->AutoSchemeParams.NameByStringPositions("GK"), nullptr);
    const auto& quality = all->QualityParams;
    // A preset that exists and is asked for by name wins; "Gone" does not exist and is passed
    // over. Next comes the device's name in any case, which beats its hardware: eight cores still
    // give Low. Last come the selectors, where both Cores and Memory must be reached, so 2048
    // stops at Low and 3000 is enough for High.
    EXPECT_EQ(quality.ChoosePreset("", {"New", 4, 2048}), "Low");
    EXPECT_EQ(quality.ChoosePreset("Gone", {"New", 4, 3000}), "High");
    EXPECT_EQ(quality.ChoosePreset("High", {"Old One", 1, 1}), "High");
    EXPECT_EQ(quality.ChoosePreset("", {"Old One", 8, 9000}), "Low");
    EXPECT_EQ(quality.ChoosePreset("", {"New", 1, 512}), "");
}
