/*
 * Checks that no wait grows long when a clock that ran more than a year ahead is put right. The
 * fixture founds a club at the right time and logs in again with the clock ahead. The test then
 * starts many kinds of waits, collects the future dates of the whole club by reflection, turns the
 * clock back and compares the waits by their names.
 */
#include "server/competitions/Division.h"
#include "server/economy/Buildings.h"
#include "server/economy/Resources.h"
#include "server/economy/Rewards.h"
#include "server/squad/Footballers.h"
#include "server/squad/Squad.h"
#include "tests/server/Player.h"

#include <champ.pb.h>

using namespace vamra;
using server::DAY_MS;

namespace {
// The odd 5 hours make the error something other than whole days, so the time of day is wrong as
// well.
constexpr int64_t HOUR_MS = DAY_MS / 24, WRONG_BY = 365 * DAY_MS + 5 * HOUR_MS;

class ClubDatesTest : public GameTest {
protected:
    // The first round has an empty login and founds the club with the clock unmoved. The second
    // comes back to it after the jump.
    ClubDatesTest() {
        std::string login;
        for (const int64_t clock : {int64_t{0}, WRONG_BY}) {
            game->Advance(clock);
            // The old session has to end first: make_unique logs the new one in before the
            // assignment would destroy the old one.
            player.reset();
            player = std::make_unique<Player>(*game, login);
            player->Profile();
            login = player->login;
        }
    }

    // Returns a copy, so waits read from it do not shift with later requests.
    server::Club Club() {
        server::Club club;
        game->Change(*player, [&](server::Request& request) { club = request.club; });
        return club;
    }
    void Ask(const std::string& command, const server::Record& question) {
        player->Ask(command, question);
        EXPECT_EQ(player->code, 0) << command;
    }
    void Ask(const std::string& command, int number) {
        server::Int32Value value;
        value.set_value(number);
        Ask(command, value);
    }

    // Of whatever in the record looks like a moment.
    using Waits = std::map<std::string, int64_t>;
    // Goes down through nested records and joins the field names with dots. Entries of a list get
    // their index appended, which gives names such as
    // "club.profile.detailed_profile.buildings0.build_finish_time". The wait is stored in
    // milliseconds from now.
    void FindWaits(const server::Record& record, const std::string& way, Waits& waits) const {
        const auto& fields = *record.GetReflection();
        std::vector<const google::protobuf::FieldDescriptor*> present;
        // Lists only fields that are set, so absent records are not entered.
        fields.ListFields(record, &present);
        for (const auto* field : present)
            for (int i = 0; i < (field->is_repeated() ? fields.FieldSize(record, field) : 1); ++i) {
                const bool isList = field->is_repeated();
                const std::string name = way + "." + field->name() + (isList ? std::to_string(i) : "");
                if (field->message_type()) {
                    FindWaits(isList ? fields.GetRepeatedMessage(record, field, i) : fields.GetMessage(record, field),
                              name, waits);
                } else if (field->type() == field->TYPE_INT64) {
                    const int64_t value =
                        isList ? fields.GetRepeatedInt64(record, field, i) : fields.GetInt64(record, field);
                    // The range sorts out past dates and numbers that are no dates. If now were
                    // 1000, then 1500 would be a wait of 500, while 900 and 2000 would be passed
                    // over.
                    if (value > game->Now() && value < 2 * game->Now()) waits[name] = value - game->Now();
                }
            }
    }
    Waits AllWaits() {
        Waits waits;
        FindWaits(Club(), "club", waits);
        return waits;
    }

    // Writes the preconditions straight into the club, then starts the waits with ordinary
    // commands, each of which must be answered with 0. The profile is read in between, because the
    // commands need ids and a lineup from the changed club.
    void SetEverythingGoing() {
        game->Change(*player, [](server::Request& request) {
            request.club.mutable_squad()->set_named(true);
            request.info.set_manager_level(20);
            for (const ResourceType type : {MONEY, XP, PRO_POINTS, TICKET}) server::Change(request, type, 1'000'000);
            for (const auto& building : request.tables.BuildingsParameters.Buildings)
                SetBuildingLevel(request, building.Id, 1);
            // Footballer 0 is hurt, so training takes number 1 and the master class number 2. The
            // names compared at the end rely on these indices.
            Injure(request, *request.details.mutable_kickers(0), HEAVY);
            GrantSponsorPack(request);
            server::QualifyForChampionsLeague(request);
            server::Competitions& competitions = *request.club.mutable_competitions();
            // These two dates are written directly, an hour ahead, instead of being started by a
            // command.
            competitions.mutable_world_tour()->set_available_since(request.now + HOUR_MS);
            competitions.mutable_tournament()->add_kick_offs(request.now + HOUR_MS);
        });
        const auto profile = player->Ask<Profile>("get_profile");
        const DetailedProfile& club = profile.detailed_profile();
        Ask("training", club.kickers(1).id());
        Ask("s_pack_open", 0);
        MasterClassStartRequest masterClass;
        masterClass.set_kicker_id(club.kickers(2).id());
        masterClass.set_type(TALENT_TRAINING);
        Ask("mc_start", masterClass);
        DailyRewardRequest gift;
        gift.set_type(DAILY_LOGIN);
        Ask("reward_daily_login", gift);
        ChampionshipRegister championship;
        championship.set_division_id(club.championship().division_id());
        championship.set_time_interval_id(1);
        *championship.mutable_formation() = club.club_info().formations(0);
        Ask("championship_register", championship);
        ChampionsLeagueRegister championsLeague;
        *championsLeague.mutable_formation() = club.club_info().formations(0);
        Ask("champions_league_register", championsLeague);
        server::Int64Value office;
        office.set_value(club.buildings(0).id());
        Ask("build_building", office);
    }

    std::unique_ptr<Player> player;
};
}  // namespace

TEST_F(ClubDatesTest, NothingTakesLongerOnceTheClockIsPutRight) {
    SetEverythingGoing();
    const Waits before = AllWaits();
    game->Advance(-WRONG_BY);
    game->PassTime();
    // The old session must be closed by now, so another can be made without a reset.
    EXPECT_TRUE(player->closed);  // Its client would show the old dates.
    player = std::make_unique<Player>(*game, player->login);
    player->Profile();

    // Not const, because the lookup below uses []. A wait that has vanished then counts as 0 and
    // fails the comparison, whereas at() on the earlier waits throws if the name was never there.
    Waits waits = AllWaits();
    // A date that was not moved along would now lie more than 365 days ahead, far beyond this
    // limit.
    for (const auto& [way, wait] : waits) EXPECT_LT(wait, 60 * DAY_MS) << way;
    const std::string details = "club.profile.detailed_profile.";
    // These waits must keep their length, give or take ten seconds for the time that passes during
    // the test itself.
    for (const char* way : {"buildings0.build_finish_time", "kickers0.injury_update_time", "kickers1.training_end_date",
                            "kickers2.master_class.masterClassEndDate", "sponsor_packs0.open_time",
                            "transfer.update_time", "club_info.medkit.next_update_time"})
        EXPECT_NEAR(waits[details + way], before.at(details + way), 10'000) << way;
}
