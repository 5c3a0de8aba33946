/*
 * Holds the protobuf records to the bytes exchanged with the server and checks the helpers around
 * them. Most records are made by Make from a type name and protobuf text, written with
 * SerializeAsString and read back with Decode; tables of cases drive one loop each. Further tests
 * cover broken bytes, comparison by Equal, the readable Text, maps kept in order, the resource
 * updates found in an answer, and parts that keep their whole record alive.
 */
#include "protocol/Records.h"

#include "protocol/OrderedMap.h"
#include "tests/protocol/Bytes.h"

#include <gmock/gmock.h>
#include <google/protobuf/text_format.h>
#include <pvp.pb.h>
#include <tournament.pb.h>

using namespace protocol;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::Not;

namespace {

// Reports a failure if the type is unknown or the text doesn't fit it. The test goes on after that
// and callers dereference the result, so the type must be one that Create knows.
std::shared_ptr<Record> Make(const std::string& type, const std::string& text) {
    auto record = Create(type);
    EXPECT_TRUE(record && google::protobuf::TextFormat::ParseFromString(text, record.get())) << type << ": " << text;
    return record;
}

std::vector<int> Keys(const vamra::Formation& formation) {
    std::vector<int> keys;
    for (const auto& entry : formation.players_on_field()) keys.push_back(entry.key());
    return keys;
}

}  // namespace

// What the server expects and sends, byte for byte.
TEST(Records, AreWrittenAsTheServerReadsThem) {
    struct Case {
        // text is protobuf's text format; bytes must look exactly as ToHex prints them, since
        // strings are compared.
        const char *type, *text, *bytes;
    };
    // Each field starts with a key, its number times 8 plus its kind, followed by the value. In
    // the first case 08 01 is field 1 with MONEY, which is 1. 10 96 01 is field 2 with 150: the
    // low seven bits, 22, get the high bit for "more follows" and give 96, and 150 / 128 leaves
    // 01. In the packed list of Arrangement 12 is field 2 of kind 2, 05 the length in bytes, 01 is
    // GK, and CD_1_2 takes the other four.
    const Case cases[] = {
        // Negative numbers take ten bytes, zeros none.
        {"vamra.ResourceUpdate", "type: MONEY actual_amount: 150 delta: -50",
         "08 01 10 96 01 18 CE FF FF FF FF FF FF FF FF 01"},
        {"vamra.ResourceUpdate", "type: UNDEFINED_RESOURCE_TYPE actual_amount: 0", ""},
        {"vamra.ResourceUpdateList",
         "resource_updates { type: MONEY actual_amount: 150 delta: -50 }"
         "resource_updates { type: XP actual_amount: 1000 delta: 200 }",
         "0A 10 08 01 10 96 01 18 CE FF FF FF FF FF FF FF FF 01 0A 08 08 02 10 E8 07 18 C8 01"},
        {"vamra.DebugResources", "money: -1234 vip_level: -1 manager_lvl: -1",
         "18 AE F6 FF FF FF FF FF FF FF 01 40 FF FF FF FF FF FF FF FF FF 01 50 FF FF FF FF FF FF FF FF FF 01"},
        {"vamra.PvPTournaments", "tournament_id: -1", "18 FF FF FF FF FF FF FF FF FF 01"},
        {"vamra.ChampTeamScore", "profile_id: 7 score: -1", "08 07 10 FF FF FF FF FF FF FF FF FF 01"},
        {"vamra.DailyRewardShortInfo", "next_reward_time: -9223372036854775808", "18 80 80 80 80 80 80 80 80 80 01"},
        // Present but empty records and wrappers are written.
        {"common.LoginRequest", "primary_auth_token {}", "12 00"},
        {"vamra.DebugResources", "speed {}", "4A 00"},
        {"vamra.DebugResources", "speed { value: 5 }", "4A 02 08 05"},
        {"vamra.MatchFinish", "resource_limited { value: true } league {}", "12 02 08 01 22 00"},
        {"vamra.StartMatchRequest", "match_type: PVP_LEAGUE opponent_id {}", "08 01 12 00"},
        {"vamra.UpdateCommonInfo", "country_id {}", "1A 00"},
        {"vamra.AccountRequest", "language {} auth_type: FB", "0A 00 50 05"},
        {"vamra.Kicker", "skill {}", "52 00"},
        {"vamra.ManagerProfileInfo", "alliance {}", "42 00"},
        {"vamra.CountryChampion", "country_id: 7 champion {}", "08 07 12 00"},
        {"vamra.DebugResourcesResponse", "sponsor_packs_update {}", "12 00"},
        {"vamra.PvPTimeResult", "first_team_score {} second_team_score {}", "22 00 2A 00"},
        {"vamra.LoginNotifications", "promo_notification {}", "5A 00"},
        // Numbers from 16 on take two bytes for the field.
        {"vamra.DebugResources", "reset_won_tournaments: true complete_achievements: true building_level: 1",
         "80 01 01 80 02 01 A0 02 01"},
        {"vamra.ManagerProfileInfo", "profile_id: 1234567 online: true", "08 87 AD 4B B0 01 01"},
        {"vamra.ManagerProfileInfo", "create_date: 1600000000000 favourite_tactic: 50",
         "A8 01 80 80 BA BB C8 2E C8 01 32"},
        {"vamra.DetailedProfile", "tutorials: '' terms_of_use_accepted: true extra_tshirts: [3, 7] championsLeague {}",
         "9A 01 00 80 02 01 92 02 02 03 07 B2 02 00"},
        {"vamra.ClubInfo", "nicknameCount: 1 tickets: 5", "80 01 01 C8 01 05"},
        // Lists of numbers are packed.
        {"vamra.TeamRoles", "penalty_shooters: [7, 300]", "2A 03 07 AC 02"},
        {"vamra.Arrangement", "positions: [GK, CD_1_2]", "12 05 01 84 80 84 01"},
        {"vamra.ShopPack", "tshirts: [5, 300]", "22 03 05 AC 02"},
        // Maps keep their order and leave zeros out.
        {"vamra.Formation",
         "players_on_field { key: 12 value: GK } players_on_field { key: 5 value: CD_1_2 }"
         "substitutions { who_id: 3 by_whom_id: 15 }",
         "22 04 08 0C 10 01 22 07 08 05 10 84 80 84 01 2A 04 08 03 10 0F"},
        {"vamra.DetailedProfile", "receipts { key: 'a' value: 'b' }", "FA 01 06 0A 01 61 12 01 62"},
        {"vamra.ChangeKickerNumberResponse", "updated_kicker_numbers { key: 12 value: 7 }", "0A 04 08 0C 10 07"},
        {"vamra.ManagerProfileInfo", "won_tournaments { key: 5 value: 3 }", "4A 04 08 05 10 03"},
        {"vamra.PvPTournaments", "won_tournaments { key: 5 }", "0A 02 08 05"},
        // Floats.
        {"vamra.Building", "available_resource: 12.5", "25 00 00 48 41"},
        {"vamra.PvPTimeOrder", "injury_coef: 1.5", "75 00 00 C0 3F"},
        // Fields whose number or order is easily mistaken.
        {"vamra.Tshirt", "primary_color: 5 secondary_color: 12 type: 3 ternary_color: 20", "08 05 10 0C 18 03 20 14"},
        {"vamra.AllianceMemberInfo", "level: 3 vip_lvl: 2", "28 02 30 03"},
        {"vamra.AllianceAnticipantInfo", "level: 3 vipLevel: 2", "28 03 30 02"},
        {"vamra.Alliance", "ads { ads_cnt: 1 } place: 4294967296", "5A 02 08 01 60 80 80 80 80 10"},
        {"vamra.OpponentShortInfo", "alliance_id: 9 best11: 850 elo: 1500", "20 09 38 D2 06 50 DC 0B"},
        {"vamra.ExchangeBoosters", "currency: 1500 type: MONEY", "08 DC 0B 18 01"},
        {"vamra.UpdatedKicker", "kicker_id: 9 injury: LIGHT position: CD current_position: CD_1_2",
         "08 09 18 03 20 04 28 84 80 84 01"},
        {"vamra.InjuryKicker", "kicker_id: 5 injury: HEAVY injury_update_time: 1700000000000",
         "08 05 18 04 20 80 D0 95 FF BC 31"},
        {"vamra.SellKickerRequest",
         "kicker_id: 42 expected_resource_updates {"
         " resource_updates { type: PRO_POINTS delta: 150 } resource_updates { type: RARE_CONTRACT delta: 1 } }",
         "08 2A 12 0D 0A 05 08 04 18 96 01 0A 04 08 0A 18 01"},
        {"vamra.MasterClassComplete", "kicker_id: 3 perk { type: PENALTIST level: 1 }", "08 03 1A 02 10 01"},
        {"vamra.AssignRoleRequest", "player_id: 123 role: TESTER", "08 7B 10 90 80 01"},
        {"vamra.MarathonsInfo", "marathons { event_id: 12 marathon_id: 3 start_time: 1099511627776 }",
         "0A 0B 08 0C 10 03 28 80 80 80 80 80 20"},
        {"vamra.TshirtCompensation",
         "type: 7 resources { resource_updates { type: MONEY actual_amount: 1000 delta: 250 } }",
         "08 07 12 0A 0A 08 08 01 10 E8 07 18 FA 01"},
        {"vamra.UpdateFormationRequest", "formations { key {} strategy {} roles {} }", "0A 06 0A 00 12 00 1A 00"},
        {"vamra.Strategy", "general_tactic: 50 pass_style: 300 play_style: 600 pressing: true",
         "08 32 10 AC 02 18 D8 04 20 01"},
        // Commands that carry a single value.
        {"google.protobuf.Int64Value", "value: 300", "08 AC 02"},
        {"google.protobuf.EnumValue", "number: 14", "10 0E"},
        {"google.protobuf.Empty", "", ""},
    };
    for (const auto& [type, text, bytes] : cases) {
        const auto record = Make(type, text);
        // Order counts here: Formation's entry with key 12 must come before the one with key 5,
        // which a sorting map would turn round. Field 16 has the key 16 * 8 = 128, too big for
        // seven bits, hence 80 01.
        EXPECT_EQ(ToHex(record->SerializeAsString()), bytes) << type << ": " << text;
        const auto read = Create(type);
        // Read into a fresh record, so that nothing can be left from the first one.
        EXPECT_TRUE(Decode(FromHex(bytes), *read)) << type << ": " << text;
        EXPECT_TRUE(Equal(*record, *read)) << Text(*record) << " and " << Text(*read);
    }
}

// What is read, and what of it is written again.
TEST(Records, AreReadTolerantly) {
    struct Case {
        // again is what writing gives after bytes were read; where the two differ, reading or
        // writing has dropped, merged or packed something.
        const char *type, *bytes, *again;
    };
    // In ClubInfo field 14 comes in two pieces: the first sets 5 and 9, the second only 7, so 7
    // and 9 remain. In PvPTournaments the first entry has no key and counts as key 0 with value 3;
    // the second has key 0 and no value. The key is the same, the later value 0 wins, and the one
    // entry left is written as 0A 00. Floats have their low byte first, so in 00 00 00 80 only the
    // sign bit is set.
    const Case cases[] = {
        {"vamra.TeamRoles", "28 07 28 AC 02", "2A 03 07 AC 02"},                   // Numbers one by one,
        {"vamra.Int32List", "08 01 0A 02 02 03", "0A 03 01 02 03"},                // and mixed with packed ones.
        {"vamra.Alliance", "10 02 50 01 52 01 41 18 03", "10 02 18 03"},           // An unknown field.
        {"vamra.Building", "08 01 20 05", "08 01"},                                // A number where a float belongs.
        {"vamra.ResourceUpdate", "0A 01 05 10 03", "10 03"},                       // A text where a number belongs.
        {"vamra.ResourceUpdate", "08 E8 07", "08 E8 07"},                          // A resource of a later version.
        {"vamra.ClubInfo", "72 04 08 05 10 09 72 02 08 07", "72 04 08 07 10 09"},  // One record in two pieces.
        {"vamra.DebugResources", "4A 02 08 05 4A 00", "4A 02 08 05"},  // A later empty value replaces nothing.
        {"vamra.Formation", "22 04 08 0C 10 04 22 04 08 03 10 02 22 04 08 0C 10 01",
         "22 04 08 0C 10 01 22 04 08 03 10 02"},                       // A key twice: the last value, first place.
        {"vamra.PvPTournaments", "0A 02 10 03 0A 02 08 00", "0A 00"},  // Key and value may be missing.
        {"vamra.Building", "25 00 00 00 80", ""},                      // -0
        {"vamra.ChampionshipDivision", "08 01 12 01 41", ""},
    };
    for (const auto& [type, bytes, again] : cases) {
        const auto read = Create(type);
        // Dropped fields are no failure: Decode must still answer true.
        EXPECT_TRUE(Decode(FromHex(bytes), *read)) << type << ": " << bytes;
        EXPECT_EQ(ToHex(read->SerializeAsString()), again) << type << ": " << bytes;
    }
}

TEST(Records, RefuseBrokenBytes) {
    // 52 is field 10, skill, and its length follows: 7F promises 127 bytes where two are left. 0F
    // is field 1 of kind 7, while protobuf's kinds end at 5. C3 announces a second byte from 80 to
    // BF, which 28 is not.
    for (const char* bytes : {
             "10",                                   // Ends before the value.
             "08 FF FF FF FF FF FF FF FF FF FF 01",  // A number of eleven bytes.
             "52 7F 08 01",                          // A part longer than the whole.
             "52 FF FF FF FF 0F",                    // The same, with four gigabytes.
             "00 01",                                // Field 0.
             "0F",                                   // A kind of field that doesn't exist.
             "1A 02 C3 28",                          // A name that is no UTF-8.
         })
        EXPECT_FALSE(Decode<vamra::Kicker>(FromHex(bytes))) << bytes;

    vamra::TournamentMatch final;  // Of more rounds than there are people.
    auto* match = &final;
    // Each call makes a record within the last one, 200 deep. Decode is expected to give up on
    // such depth instead of following it however far the bytes go.
    for (int round = 0; round < 200; ++round) match = match->mutable_first_prev();
    EXPECT_FALSE(Decode<vamra::TournamentMatch>(final.SerializeAsString()));
}

TEST(Records, CompareByWhatTheyMean) {
    const auto lineup =
        Make("vamra.Formation", "players_on_field { key: 7 value: GK } players_on_field { key: 3 value: CD }");
    // The order of a map's entries doesn't count in a comparison, though it is kept in writing.
    EXPECT_TRUE(Equal(*lineup, *Make("vamra.Formation",
                                     "players_on_field { key: 3 value: CD } players_on_field { key: 7 value: GK }")));
    EXPECT_FALSE(Equal(*lineup, *Make("vamra.Formation",
                                      "players_on_field { key: 3 value: CD } players_on_field { key: 7 value: CD }")));
    // In a plain list the order does count.
    EXPECT_FALSE(Equal(*Make("vamra.Formation", "players_in_reserve: [1, 2]"),
                       *Make("vamra.Formation", "players_in_reserve: [2, 1]")));
    // An empty record that is present differs from an absent one, just as speed {} above still
    // writes 4A 00.
    EXPECT_FALSE(Equal(*Make("vamra.WorldTournament", "max_stage_reached {}"), *Make("vamra.WorldTournament", "")));
    EXPECT_FALSE(Equal(*Make("vamra.Euro", "active: true"), *Make("vamra.DoubleBoosters", "active: true")));
}

TEST(Records, AreMadeByName) {
    EXPECT_EQ(Create("common.PingResponse")->GetTypeName(), "common.PingResponse");
    // Unknown names give null and no exception, which Make relies on when it tests the result.
    EXPECT_EQ(Create("vamra.Nothing"), nullptr);
    EXPECT_EQ(Create(""), nullptr);
}

TEST(Records, LogNoSecrets) {
    // All values that must stay out are the same word, so one search over the three joined texts
    // covers map keys, tokens and a bare StringValue alike.
    const std::string text =
        Text(*Make("vamra.Profile",
                   "account { login: 'SECRET' } detailed_profile { display_name: 'Rovers' receipts { key: 'SECRET' "
                   "value: 'SECRET' }"
                   " referral_indo { referral_code: 'SECRET' } championsLeague { state: DIVISION_PLAY } }")) +
        Text(*Make("common.LoginRequest",
                   "primary_auth_token { data: 'SECRET' } secondary_auth_token { data: 'SECRET' }")) +
        Text(*Make("google.protobuf.StringValue", "value: 'SECRET'"));
    EXPECT_THAT(text, Not(HasSubstr("SECRET")));
    // A Text that returned nothing would pass the check before, so two harmless values must be
    // there. Names appear in protobuf's JSON form, display_name as displayName.
    EXPECT_THAT(text, HasSubstr(R"("displayName":"Rovers")"));
    EXPECT_THAT(text, HasSubstr(R"("championsLeague":{"state":"DIVISION_PLAY"})"));
}

TEST(OrderedMap, KeepsTheOrderOfItsKeys) {
    vamra::Formation formation;
    // The map is stored as a list of entries, so the keys are looked after by Set, Find and Erase:
    // Set changes the entry of a key that is there and puts a new key at the end.
    auto& field = *formation.mutable_players_on_field();
    for (const int id : {7, 3, 9}) Set(field, id, vamra::CM);
    // 3 keeps its place between 7 and 9.
    Set(field, 3, vamra::GK);
    EXPECT_THAT(Keys(formation), ElementsAre(7, 3, 9));
    EXPECT_EQ(Find(formation.players_on_field(), 3)->value(), vamra::GK);

    Erase(field, 7);
    EXPECT_EQ(Find(field, 7), nullptr);
    // Erased and set again, 7 counts as new and goes last.
    Set(field, 7, vamra::CM);
    EXPECT_THAT(Keys(formation), ElementsAre(3, 9, 7));
    EXPECT_THAT(Keys(*Decode<vamra::Formation>(formation.SerializeAsString())), ElementsAre(3, 9, 7));
}

TEST(ResourceUpdates, AreTheOnesToApply) {
    struct Case {
        const char *type, *text;
        // The updates to be found, in order; actual_amount serves only as a label to tell them
        // apart.
        std::vector<int64_t> amounts;
    };
    // The type decides about a pack: DailyRewardResponse yields its own 1 but not the pack's 2,
    // while MatchFinish yields the pack's 2 before its own 1, though its text names them the other
    // way round. In Profile the update lies in a notification feed and is not to be applied.
    const Case cases[] = {
        {"vamra.ResourceUpdate", "actual_amount: 1", {1}},
        {"vamra.ResourceUpdateList",
         "resource_updates { actual_amount: 1 } resource_updates { actual_amount: 2 }",
         {1, 2}},
        {"vamra.PurchaseKicker", "id: 7 resource_update { actual_amount: 1 }", {1}},
        {"vamra.DailyRewardResponse",  // What is in the pack is already part of the resources.
         "resources { resource_updates { actual_amount: 1 } } pack { resource_updates { resource_updates { "
         "actual_amount: 2 } } }",
         {1}},
        {"vamra.MatchFinish",  // Here it is not, and goes first.
         "resource_updates { resource_updates { actual_amount: 1 } }"
         "shop_pack_reward { resource_updates { resource_updates { actual_amount: 2 } } }",
         {2, 1}},
        {"vamra.Profile",
         "login_notifications { feed { resource_update { resource_updates { actual_amount: 1 } } } }",
         {}},
    };
    for (const auto& [type, text, amounts] : cases) {
        const auto answer = Make(type, text);
        std::vector<int64_t> found;
        for (const auto* update : ResourceUpdates(*answer)) found.push_back(update->actual_amount());
        EXPECT_EQ(found, amounts) << type;
    }
}

TEST(Records, LiveAsLongAsAPartIsHeld) {
    std::vector<std::shared_ptr<vamra::Kicker>> squad;
    {
        // Field 1 twice, a kicker of three bytes each time: B0 01 is the key 176, field 22, which
        // is the id, here 5 and 6.
        const auto team = Decode<vamra::InitialTeam>(FromHex("0A 03 B0 01 05 0A 03 B0 01 06"));
        // Each pointer in squad must keep the whole record alive, since the kickers live inside it
        // and team itself goes at the closing brace.
        squad = Parts(team, team->mutable_kickers());
    }
    // Letting go of one part must not take the record from the other, which is written and read
    // next.
    squad.erase(squad.begin());
    squad[0]->set_number(9);
    EXPECT_EQ(squad[0]->id(), 6);
    // A part that is null gives null, even with an owner that is not.
    EXPECT_EQ(Part(squad[0], static_cast<vamra::Skill*>(nullptr)), nullptr);
}
