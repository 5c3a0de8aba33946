// The squad's requests, with the local game server on the other side.
#include "model/Formats.h"
#include "model/GameState.h"
#include "model/squad/NewPlayerIndicator.h"
#include "model/squad/PlayerTeam.h"
#include "model/squad/TransferManager.h"
#include "rig/LocalGame.h"
#include "server/matches/Bots.h"
#include "server/matches/Matches.h"
#include "server/squad/Footballers.h"
#include "server/squad/Squad.h"
#include "tests/model/EvenSquad.h"

#include <gmock/gmock.h>
#include <google/protobuf/text_format.h>

namespace client {
namespace {

using protocol::Int32;
using server::Request;

// Each call asks the game state anew, so tests can go on using these helpers after a restart
// instead of holding an old reference.
PlayerTeam& Team() { return Game::State().Team(); }
// The id must belong to the squad, because the pointer is dereferenced unchecked.
Player& Man(int id) { return *Team().GetPlayer(id); }
int64_t Owned(vamra::ResourceType type) { return Game::State().GetResourceCount(type); }

// Builds a message from protobuf text format. Text that can't be parsed fails the test and is
// printed, but the record is still returned with whatever it holds.
template <class Record>
Record Parsed(const std::string& text) {
    Record record;
    EXPECT_TRUE(google::protobuf::TextFormat::ParseFromString(text, &record)) << text;
    return record;
}

// Every test starts from the evened-out squad and talks to the local server in two ways: through
// the client's own methods followed by Settle, or by raw commands that the client would not send.
struct SquadTest : testing::Test {
    SquadTest() { EvenOutSquad(game); }
    // The change is made on the server's side first and the restart follows, so that the client
    // starts from the changed club.
    void Prepare(const std::function<void(Request&)>& change) {
        game.Change(change);
        game.Restart();
    }
    // Sets the level of building 6, reusing its entry if there is one so that the id doesn't occur
    // twice. The pro points and rare contracts are there so that a shortage of them doesn't decide
    // the test.
    void BuildClubBase(int level) {
        Prepare([&](Request& request) {
            auto& buildings = *request.details.mutable_buildings();
            const auto found = std::ranges::find(buildings, 6, &vamra::Building::id);
            vamra::Building& base = found == buildings.end() ? *buildings.Add() : *found;
            base.set_id(6);
            base.set_level(level);
            request.info.set_pro_points(100000);
            request.info.set_rare_contracts(100);
        });
    }
    // Takes a player through a class up to the point where its result can be collected; the caller
    // still has to complete it. A failed ASSERT leaves only this helper, and the calling test goes
    // on.
    void Attend(int id, vamra::MasterClassType type) {
        Team().StartMasterClassPlayer(Man(id), type);
        game.Settle();
        ASSERT_TRUE(Man(id).IsOnMasterClass());
        game.Advance(Man(id).MasterClassTime());
        ASSERT_TRUE(Man(id).IsMasterClassComplete());
    }
    // Sends a raw command and returns the server's error code, which is 0 when the command was
    // accepted.
    int Refusal(ServerCmd command, const protocol::Record& data) {
        game.Ask(command, data);
        return game.refusal.Code;
    }
    // Problems gathered by the game fail a test even when its own expectations hold.
    void TearDown() override { EXPECT_THAT(game.problems, testing::IsEmpty()); }

    LocalGame game;
};

TEST_F(SquadTest, TheServerRefusesWhatTheClientWouldNeverSend) {
    using enum ServerCmd;
    // Player 3 is now in training and player 4 gets level 14, the highest, which the refusals
    // below rely on.
    Team().TrainPlayer(Man(3));
    game.Settle();
    game.Change([](Request& request) { request.Footballer(4).set_level(14); });
    const auto lineup = [](const std::string& text) {
        return Parsed<vamra::UpdateFormationRequest>("formations {" + text + "}");
    };
    const auto info = Parsed<vamra::UpdateCommonInfo>;
    // Taken after the preparations, so that any later difference comes from a command that should
    // have been refused.
    const std::string before = game.Club().SerializeAsString();
    const auto refused = [&](ServerCmd command, const protocol::Record& data, int code) {
        EXPECT_EQ(Refusal(command, data), code) << protocol::Text(data);
    };
    refused(Training, Int32(99), vamra::UNKNOWN_KICKER);
    refused(Training, Int32(3), vamra::KICKER_ALREADY_IN_TRAINING);
    refused(Training, Int32(4), vamra::KICKER_MAX_LEVEL_REACHED);
    refused(BoostTraining, Int32(5), vamra::KICKER_TRAINING_NOT_IN_PROGRESS);
    refused(UpdateKicker, Parsed<vamra::UpdateKickerSkill>("kicker_id: 5"), vamra::BAD_REQUEST);
    // Added up in 32 bits, the two large values could wrap to -2 and the whole sum to 295, which
    // might look affordable. The request has to fail on its true total.
    refused(
        UpdateKicker,
        Parsed<vamra::UpdateKickerSkill>("kicker_id: 5 skill {shooting: 2147483647 passing: 2147483647 dribbling: 99 "
                                         "tackling: 99 athleticism: 99}"),
        vamra::NOT_ENOUGH_SKILL_POINTS);
    refused(McStart, Parsed<vamra::MasterClassStartRequest>("kicker_id: 5"), vamra::BAD_REQUEST);
    refused(McStart, Parsed<vamra::MasterClassStartRequest>("kicker_id: 5 type: TALENT_TRAINING"),
            vamra::NOT_ENOUGH_BUILDING_LEVEL);
    refused(McComplete, Parsed<vamra::MasterClassComplete>("kicker_id: 5"), vamra::NOT_MASTER_CLASS_FOR_COMPLETION);
    refused(PurchaseTransfer, Int32(5), vamra::UNKNOWN_KICKER);
    refused(ChangeKickerNumber, Parsed<vamra::ChangeKickerNumber>("kicker_id: 5 new_kicker_number: 100"),
            vamra::BAD_REQUEST);
    refused(GenerateTeam, Parsed<vamra::GenerateTeamRequest>("display_name: 'Again' country_id: 1"),
            vamra::BAD_REQUEST);
    refused(PurchaseNickname, info("display_name {value: '  '}"), vamra::TOO_SHORT_STRING);
    // Seventeen characters with the space, which is already over the limit.
    refused(PurchaseNickname, info("display_name {value: 'Seventeen letters'}"), vamra::TOO_LONG_STRING);
    // The name alone would do, but the unknown country has to sink the whole request; the final
    // comparison shows that the name wasn't kept either.
    refused(PurchaseNickname, info("display_name {value: 'New'} country_id {value: 999}"), vamra::BAD_REQUEST);
    for (const char* look : {"display_name {value: 'Free'}", "t_shirt {type: 101}", "t_shirt {primary_color: -1}"})
        refused(UpdateCommonInfo, info(look), vamra::BAD_REQUEST);
    // Each text breaks one rule, among them a man who isn't in the squad, a mask in place of a
    // single position, two goalkeepers and a corner taker who doesn't exist.
    for (const char* text :
         {"players_on_field {key: 99 value: GK}", "players_on_field {key: 1 value: POS_MASK}",
          "players_on_field {key: 1 value: GK} players_on_field {key: 2 value: GK}", "roles {corner_left: 99}",
          "strategy {pass_style: 7}", "key {source: CHAMPIONSHIP_BUILDER}"})
        refused(UpdateTeamFormation, lineup(text), vamra::BAD_REQUEST);
    // Bots are looked up by negative ids, and this is the one value whose negation doesn't fit
    // into 64 bits.
    refused(GetManagerProfile, protocol::Int64(INT64_MIN), vamra::PROFILE_NOT_FOUND);
    // Compared inside EXPECT_TRUE so that a failure doesn't print the serialized bytes.
    EXPECT_TRUE(game.Club().SerializeAsString() == before);
}

TEST_F(SquadTest, ABoostCostsWhatIsShownAndNothingWhenItComesTooLate) {
    // One level below the highest, so the boosted training is also his last.
    Prepare([](Request& request) { request.Footballer(3).set_level(13); });
    Team().TrainPlayer(Man(3));
    game.Settle();
    // The price has to be read while the training runs, before the boost ends it.
    const int64_t left = Owned(vamra::BOOSTERS) - Man(3).FinishTrainingCost();
    // The second tap finds the training already over: it must neither take boosters again nor add
    // to the 5 skill points.
    for (int tap = 0; tap < 2; ++tap) {
        Team().BoostTrainPlayer(Man(3));
        game.Settle();
        EXPECT_EQ(Owned(vamra::BOOSTERS), left);
        EXPECT_EQ(Man(3).SkillPoints(), 5);
    }
    EXPECT_EQ(Game::State().CheckTrainPlayer(Man(3)), ShopProblems::MaxLevelAlreadyReached);
}

TEST_F(SquadTest, NobodyTrainsAnewBeforeTheNewsOfHisLastTraining) {
    vamra::TrainKickerResult over;
    over.set_id(3);
    // The training ended two seconds ago by the clock, but no result has arrived from the server,
    // so the client must not start another.
    over.set_end_time(GetTovikTimeMs() - 2000);
    Team().GetPlayer(3)->StartTraining(over);
    EXPECT_FALSE(Team().TrainPlayer(Man(3)));
}

TEST_F(SquadTest, MasterClassesBringTalentRarityAndAPosition) {
    BuildClubBase(3);
    EXPECT_EQ(Man(3).GetAvailableMCs(), 3);
    for (const auto type : {vamra::TALENT_TRAINING, vamra::RARITY_TRAINING, vamra::POSITION_TRAINING}) {
        Attend(3, type);
        // The class is finished but not collected, so a position he can't combine is refused and
        // the class stays open for the valid choice below.
        if (type == vamra::POSITION_TRAINING) {
            EXPECT_EQ(
                Refusal(ServerCmd::McComplete, Parsed<vamra::MasterClassComplete>("kicker_id: 3 combination: CD")),
                vamra::NOT_ALLOWED_COMBINATION);
        }
        Team().CompleteMasterClassPlayer(Man(3), {}, vamra::LWD);
        game.Settle();
    }
    EXPECT_EQ(Man(3).Talent(), 2);
    EXPECT_EQ(Man(3).Strength(), 7);
    EXPECT_EQ(Man(3).SummarySkill(), 35);
    EXPECT_EQ(Man(3).CombinationPosition(), engine::Positions::LWD);

    // Giving the negative of what is owned brings the contracts to zero, so the 3 counted at the
    // end all come from the sale.
    game.Give(vamra::RARE_CONTRACT, -Owned(vamra::RARE_CONTRACT));
    EXPECT_EQ(Game::State().CheckMasterClassPlayer(Man(4), vamra::RARITY_TRAINING), ShopProblems::NotEnoughContracts);
    Team().SellPlayer(Man(3));
    game.Settle();
    EXPECT_EQ(Owned(vamra::RARE_CONTRACT), 3);
}

TEST_F(SquadTest, ThePerksOnOfferStayTheSameAndOnlyOpenOnesCanBeTaken) {
    // Needs no restart of its own, because BuildClubBase restarts the game right after.
    game.Change([](Request& request) { server::SetRarity(request.tables, request.Footballer(1), 1); });
    BuildClubBase(3);
    Attend(1, vamra::PERK_TRAINING);
    // These offers are fetched before both server and client restart. Checking the perk he gains
    // against this older list shows that the offers were kept and not drawn again.
    const auto offers = game.Ask<vamra::MasterClassResult>(ServerCmd::McResult, Int32(1));
    game.RestartServer();
    game.Restart();
    Team().RequestMasterClassResult(Man(1));
    game.Settle();
    // Must stop the test here, since the list is indexed below.
    ASSERT_EQ(Man(1).MasterClassPerks().size(), 3u);
    auto choice = Parsed<vamra::MasterClassComplete>("kicker_id: 1");
    *choice.mutable_perk() = offers->perks(0);
    // The first offer isn't open to him, so it is refused even though the server itself offered
    // it.
    EXPECT_EQ(Refusal(ServerCmd::McComplete, choice), vamra::BAD_REQUEST);
    Team().CompleteMasterClassPlayer(Man(1), Man(1).MasterClassPerks()[1]);
    game.Settle();
    EXPECT_EQ(Man(1).getPerkLevel(static_cast<engine::Perk>(offers->perks(1).type())), 1);

    Attend(1, vamra::PERK_TRAINING);  // His one slot is taken: only its next level is left.
    Team().RequestMasterClassResult(Man(1));
    game.Settle();
    ASSERT_EQ(Man(1).MasterClassPerks().size(), 1u);
    Team().CompleteMasterClassPlayer(Man(1), Man(1).MasterClassPerks()[0]);
    game.Settle();
    EXPECT_EQ(Man(1).PerksCount(), 1);
    // The second class raised the perk he already had, so the count stays at one.
    EXPECT_EQ(Man(1).AdditionalLevelForPerk(), 2);
}

TEST_F(SquadTest, BoostersPayForMissingMedkitsAndTimeHealsForNothing) {
    Prepare([](Request& request) {
        // One medkit is too few for this injury, so healing has to use it up and charge boosters
        // for the rest.
        request.info.mutable_medkit()->set_count(1);
        request.Footballer(3).set_level(30);
        for (const int id : {3, 4}) Injure(request, request.Footballer(id), vamra::HEAVY);
    });
    ASSERT_FALSE(Man(3).IsMedkitsHealAvailable());
    // Read before healing, as the price belongs to the injury that is about to go.
    const int64_t left = Owned(vamra::BOOSTERS) - Man(3).BoostersForHeal();
    Team().HealPlayer(Man(3));
    game.Settle();
    EXPECT_EQ(Owned(vamra::MEDKIT), 0);
    EXPECT_EQ(Owned(vamra::BOOSTERS), left);
    // Player 4 gets no treatment; the passing of his injury time alone has to heal him.
    game.Advance(Man(4).InjuryTime());
    EXPECT_FALSE(Man(3).IsInjured() || Man(4).IsInjured());
}

TEST_F(SquadTest, NobodyChangesWhileAMatchIsUnderWay) {
    Team().TrainPlayer(Man(3));
    game.Settle();
    // The match is started directly on the server while the training is under way. The ASSERT
    // leaves only the lambda, not the test.
    game.Change([](Request& request) {
        const server::Fixture fixture{.opponent = server::BotTeam(request.tables, {})};
        ASSERT_TRUE(KickOff(request, vamra::PVP_LEAGUE, fixture, request.info.formations(0)));
    });
    game.Advance(LocalGame::MINUTE);
    EXPECT_EQ(Man(3).Level(), 5);
    // The refusal code speaks of a championship match, but a league match brings it about too.
    EXPECT_EQ(Refusal(ServerCmd::SellKicker, Parsed<vamra::SellKickerRequest>("kicker_id: 5")),
              vamra::HAS_ACTIVE_CHAMP_MATCH);
}

TEST_F(SquadTest, TheSquadKeepsAGoalkeeperAndItsSize) {
    const auto sell = [&](int id) {
        return Refusal(ServerCmd::SellKicker, Parsed<vamra::SellKickerRequest>("kicker_id: " + ToText(id)));
    };
    // The braces guarantee evaluation from left to right, so each sale meets the squad left by the
    // one before: once 1 has gone, goalkeeper 2 must stay, and once 3 has gone, the squad is too
    // small to lose 4.
    EXPECT_THAT((std::array{sell(1), sell(2), sell(3), sell(4)}),
                testing::ElementsAre(0, vamra::BAD_REQUEST, 0, vamra::BAD_REQUEST));
    // Fills the squad to 32 and empties the purse, so that two reasons against buying apply at
    // once.
    Prepare([](Request& request) {
        request.info.set_money(0);
        request.info.set_boosters(0);
        while (request.details.kickers_size() < 32) AddToSquad(request, MakeFootballer(request, 1));
    });
    const TransferSlot& offer = *Game::State().Transfer().Players().front();
    // The client reports both reasons as combined flags. The offer may be priced in either
    // currency, so the expected flag follows its price type.
    EXPECT_EQ(Game::State().CheckBuyPlayer(offer),
              ShopProblems::NotEnoughSpaceForPlayer |
                  (offer.PriceType == vamra::MONEY ? ShopProblems::NotEnoughResourcesMoney
                                                   : ShopProblems::NotEnoughResourcesBoosters));
    // Money is missing as well, but the server answers with the squad limit.
    EXPECT_EQ(Refusal(ServerCmd::PurchaseTransfer, Int32(offer.PlayerId())), vamra::TRANSFER_LIMIT_REACHECD);
}

TEST_F(SquadTest, AnOfferIsSoldOnceAndTheMarketIsRenewed) {
    game.Give(vamra::MONEY, 100000);
    game.Give(vamra::BOOSTERS, 1000);
    TransferManager& market = Game::State().Transfer();
    // Held by value, because the purchase takes the entry off the market list and its id is needed
    // afterwards.
    const auto offer = market.Players().front();
    market.BuyPlayer(*offer);
    game.Settle();
    EXPECT_EQ(market.Players().size(), 3u);
    EXPECT_TRUE(NewPlayerIndicatorController::GetNewPlayerIndicatorState(*Team().OwnList().back()));
    EXPECT_EQ(Refusal(ServerCmd::PurchaseTransfer, Int32(offer->PlayerId())), vamra::UNKNOWN_KICKER);
    // Goes exactly to the end of the period, when the old list of three still stands; the renewal
    // to four shows only a little later.
    game.Advance(static_cast<double>(market.TimeLeft()));
    EXPECT_EQ(market.Players().size(), 3u) << "a purchase of the last second is on its way";
    game.Advance(5);
    EXPECT_EQ(market.Players().size(), 4u);
    EXPECT_GT(market.TimeLeft(), 0);
}

// Builds its own game, since the faulty table has to be passed in at construction. The healed
// injury shows that the server's other timed work goes on although no offers can be made.
TEST(SquadWithFaultyTables, TimeGoesOnWhenTheMarketHasNothingToMakeOffersFrom) {
    LocalGame game({.tables = {{"playersGeneration", "{}"}}});
    game.Change([](Request& request) { Injure(request, request.Footballer(1), vamra::HEAVY); });
    game.Advance(7 * LocalGame::DAY);
    EXPECT_EQ(game.Club().profile().detailed_profile().kickers(0).injury(), vamra::NONE);
}

TEST_F(SquadTest, NamesNumbersAndKitsLastAndTheSecondRenamingCosts) {
    Team().PurchaseNickname("first", 3);
    // Taking a number that is in use swaps the two: player 18 gets 3 and player 3 gets 18.
    Team().ChangePlayerNumber(3, Man(18).Number());
    Team().UpdateTshirt(Parsed<vamra::Tshirt>("type: 4 primary_color: 7"));
    game.Settle();
    EXPECT_EQ(Man(18).Number(), 3);
    // A country of -1 leaves the earlier choice of 3 in place.
    Team().PurchaseNickname("second", -1);
    game.Settle();
    EXPECT_EQ(Owned(vamra::BOOSTERS), 150);
    EXPECT_EQ(Team().CountryID, 3);

    game.Restart();
    EXPECT_EQ(Man(3).Number(), 18);
    const auto own =
        game.Ask<vamra::ManagerProfileInfo>(ServerCmd::GetManagerProfile, protocol::Int64(Team().ProfileID));
    // Sent as "second" and kept with a capital letter.
    EXPECT_EQ(own->display_name(), "Second");
    EXPECT_EQ(own->tshirt().primary_color(), 7);
    // A bot's profile is requested by its negated id; the 300 put into the id comes back as its
    // best11.
    const auto bot =
        game.Ask<vamra::ManagerProfileInfo>(ServerCmd::GetManagerProfile, protocol::Int64(-server::BotId(7, 300)));
    EXPECT_EQ(bot->best11(), 300);
    EXPECT_EQ(bot->pvp_league_level(), 5);
}

TEST_F(SquadTest, VeteransLoseSkillButNeverAllTheirStrength) {
    Prepare([](Request& request) {
        vamra::Kicker& kicker = request.Footballer(3);
        // The assignment replaces the whole record, so the id has to be set again for Man(3) to
        // find him, and the age is set afterwards for the same reason.
        kicker = server::MakeFootballer(request.tables, request.dice, {.position = vamra::LD, .level = 12});
        kicker.set_id(3);
        kicker.set_age(32);
        for (int season = 0; season < 9; ++season) AgeSquad(request);
    });
    EXPECT_TRUE(Man(3).IsRetired());
    // Nine seasons of ageing leave him retired but still in the squad, with some strength above
    // zero.
    EXPECT_EQ(Man(3).Strength(), 2);
}

}  // namespace
}  // namespace client
