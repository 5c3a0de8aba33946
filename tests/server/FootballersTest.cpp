/*
 * Checks the making of footballers, squads, bots, names and looks against the limits in the
 * tables. Some tests go through a Player and its commands, while others call the generators
 * directly, with seeded dice or with a request on an empty club. Chance is covered by repetition
 * over many seeds, ids, leagues or strengths, and seeded dice let a failure be repeated.
 */
#include "base/Utf8.h"
#include "server/matches/Bots.h"
#include "server/squad/Footballers.h"
#include "server/squad/Lineups.h"
#include "tables/Looks.h"
#include "tests/server/Player.h"

#include <numeric>
#include <set>

using namespace server;

class FootballersTest : public GameTest {};

TEST_F(FootballersTest, ANewClubCanPlayOnceItIsNamed) {
    Player player(*game);
    EXPECT_EQ(player.Profile().detailed_profile().kickers_size(), 0);
    vamra::GenerateTeamRequest wish;
    wish.set_display_name("Ours");
    wish.set_country_id(1);
    player.Ask("generate_team", wish);
    const vamra::DetailedProfile club = player.Ask<vamra::Profile>("get_profile").detailed_profile();
    EXPECT_EQ(club.club_info().money(), 3000);
    EXPECT_EQ(club.pvp_league().league_level(), 1);
    EXPECT_EQ(Best11(Tables(), club.kickers()), 60);
    ASSERT_EQ(club.club_info().formations_size(), 2);
    for (const vamra::Formation& lineup : club.club_info().formations()) {
        // A lineup that breaks the rules is reported by an exception.
        EXPECT_NO_THROW(CheckLineup(lineup, club.kickers()));
        EXPECT_EQ(lineup.players_on_field_size(), 11);
        for (const auto& place : lineup.players_on_field()) {
            // The ids of a new squad run from 1 in the order of the list, so id 1 is at index 0.
            const vamra::Kicker& man = club.kickers(place.key() - 1);
            // Positions are bits: one bit shared between the place and either of the man's two
            // position fields is enough.
            EXPECT_TRUE((man.position() | man.combination()) & protocol::Primary(place.value()));
        }
    }
}

TEST_F(FootballersTest, AMadeUpNameIsOneThatAPlayerMayKeep) {
    for (int seed = 0; seed < 2000; ++seed) {
        FixedDice dice(seed);
        const std::string name = AnyClubName(Tables(), dice, LONGEST_NAME);
        ASSERT_FALSE(name.empty());
        // Counts characters and not bytes, which differ as soon as a name has letters outside
        // ASCII.
        ASSERT_LE(CountCharacters(name), LONGEST_NAME) << name;
    }
}

TEST_F(FootballersTest, ABotHasTheStrengthAskedForAndLooksAsAnnounced) {
    for (int best11 = 11; best11 < 1300; best11 += 37) {
        // The strength travels within the id: an id made with 11 has to lead to a team of strength
        // 11. The first number stays close to the top of 32 bits, and value() throws if the id is
        // not recognised as a bot.
        const BotOrder order = BotOf(-BotId(0xffffffff - best11, best11)).value();
        const vamra::Team team = BotTeam(Tables(), order);
        const vamra::OpponentShortInfo info = BotInfo(Tables(), order);
        EXPECT_EQ(Best11(Tables(), team.kickers()), best11);
        EXPECT_EQ(team.name(), info.team_name());
        EXPECT_EQ(protocol::FormationCode(team.formation()), info.short_formation());
        EXPECT_EQ(team.formation().players_on_field_size(), 11);
        EXPECT_NO_THROW(CheckLineup(team.formation(), team.kickers()));
        // The same order must give the same team again, with no chance left over, so a bot can be
        // rebuilt whenever it is needed.
        EXPECT_TRUE(protocol::Equal(team, BotTeam(Tables(), order)));
    }
}

TEST_F(FootballersTest, NoTwoOfASquadShareTheirFamilyName) {
    // Counts the footballers beyond the number of different names: 11 men with 10 names give 1.
    const auto namesakes = [](const Kickers& squad) {
        std::set<std::string> names;
        for (const vamra::Kicker& kicker : squad) names.insert(kicker.last_name_en());
        return squad.size() - std::ssize(names);
    };
    Player player(*game);
    player.Profile();
    vamra::GenerateTeamRequest wish;
    wish.set_display_name("Ours");
    wish.set_country_id(1);
    const auto founded = player.Ask<vamra::InitialTeam>("generate_team", wish);
    ASSERT_GE(founded.kickers_size(), 11);
    EXPECT_EQ(namesakes(founded.kickers()), 0);
    for (int id = -20; id < 0; ++id) EXPECT_EQ(namesakes(BotTeam(Tables(), {.id = id}).kickers()), 0);
}

TEST_F(FootballersTest, ATemplateKeepsWhatTheShopPromises) {
    Club club;
    Request request(club, Tables(), 0);
    const auto& generation = Tables().PlayersGenerationParams;
    for (const tables::PlayersTemplate& row : generation.PlayersTemplates)
        for (int league = 0; league <= 10; ++league) {
            const vamra::Kicker kicker = MakeFootballer(request, row.Id, vamra::UNDEFINED_POSITION, league);
            EXPECT_EQ(kicker.rarity(), row.Rarity);
            EXPECT_GE(kicker.talent(), generation.GetMinTalent({row.Id}, league, {}));
            EXPECT_LE(kicker.talent(), generation.GetMaxTalent({row.Id}, league, {}));
            EXPECT_LE(kicker.level(), Tables().PlayersProgress.GetMaxLevel(kicker, 1));
            const Skills skills = SkillsOf(kicker.skill(), kicker.position());
            // Five points of skill make one of strength, and each perk adds one that is not in the
            // skills. A man of strength 60 with 2 perks therefore has 5 * 58 = 290 points.
            EXPECT_EQ(std::accumulate(skills.begin(), skills.end(), 0),
                      5 * (Tables().PlayersProgress.GetStrength(kicker) - kicker.perks_size()));
        }
}

TEST_F(FootballersTest, HisLooksSuitHimAndStoredOnesAreMadeSound) {
    FixedDice dice(1);
    for (int man = 0; man < 300; ++man) {
        vamra::Kicker kicker = MakeFootballer(Tables(), dice, {});
        kicker.set_age(17);
        // The comparison relies on the order of the beard styles: at 17 nothing after Shadow is
        // allowed.
        EXPECT_LE(tables::LooksOf(kicker).beard, tables::BeardStyle::Shadow);
        kicker.set_age(25);
        // At 25 the parts he was made with come back unchanged, so a new footballer needs no
        // correction.
        EXPECT_TRUE(std::ranges::equal(tables::LooksOf(kicker).HeadParts(), kicker.head_parts()));

        kicker.set_race(vamra::NEGROID);
        kicker.clear_head_parts();
        // Makes lists of 0 to 7 parts with values from -1 to 8, so that short lists and a negative
        // value are met as well.
        for (int part = 0; part < man % 8; ++part) kicker.add_head_parts(dice.Between(-1, 8));
        const tables::Looks looks = tables::LooksOf(kicker);
        // The race sets a lower limit for the skin, whatever the stored parts say.
        EXPECT_GE(looks.skin, 5);
        kicker.set_id(man);
        // Looks depend on the stored features alone; a changed id must not alter them.
        EXPECT_EQ(tables::LooksOf(kicker), looks);
    }
}

TEST_F(FootballersTest, ReinforcementsAndSigningsBeatTheWeakestStarter) {
    for (const int level : {5, 11, 17}) {
        Club club;
        Request request(club, Tables(), 0);
        // All are made for the same level, so there is no especially weak man who would be easy to
        // beat.
        for (const vamra::Position position : Tables().ServerRules.NewClub.Squad)
            *request.details.add_kickers() = MakeFootballer(Tables(), request.dice, {position, level, 2});
        for (int man = 0; man < 50; ++man) {
            // Template 1 is made with Worth::Reinforcement and template 12 without it, yet both
            // must bring a gain of at least 2. Fifty tries for each level cover the chance in
            // them.
            EXPECT_GE(GainFor(request, MakeFootballer(request, 1, vamra::UNDEFINED_POSITION, 1, Worth::Reinforcement)),
                      2);
            EXPECT_GE(GainFor(request, MakeFootballer(request, 12, vamra::UNDEFINED_POSITION, 1)), 2);
        }
    }
}
