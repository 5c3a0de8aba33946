// Plays every command that the game server has, with requests that are partly nonsense and partly made of what the
// server has told, while days pass: fuzz-server [seconds [seed]]. Each must be answered once, granted or refused; none
// may crash, hang, throw, leave a club with debts, or pay a prize twice. The same seed plays the same requests.

#include "Fitting.h"
#include "base/Content.h"
#include "base/Date.h"
#include "base/Hash.h"
#include "rig/TemporaryFolder.h"
#include "server/Game.h"
#include "server/competitions/Division.h"
#include "server/economy/Buildings.h"
#include "server/economy/Quests.h"
#include "server/economy/Resources.h"
#include "server/matches/MatchSettlement.h"

#include <unistd.h>
#include <chrono>
#include <csignal>
#include <cstdio>
#include <random>
#include <set>

using namespace server;
using fuzz::Roll;
using google::protobuf::FieldDescriptor;
using google::protobuf::Reflection;

namespace {

// Real seconds for one answer, while the server's own time is the made-up clock below.
constexpr unsigned SECONDS_FOR_ONE = 20;
// Rounds before a new club begins, so that the early days of a club are met again and again. A
// round may also walk a whole way, so the requests are more than this.
constexpr int REQUESTS_OF_A_CLUB = 1500;
constexpr vamra::ResourceType PURSES[] = {vamra::MONEY,  vamra::XP,     vamra::BOOSTERS,     vamra::PRO_POINTS,
                                          vamra::MEDKIT, vamra::TICKET, vamra::RARE_CONTRACT};

constexpr int64_t MINUTE_MS = 60'000, HOUR_MS = 60 * MINUTE_MS;

// Commands that chance alone would hardly put in their order. Each step is tried until it is granted or given up.
constexpr int TRIES_OF_A_STEP = 100;
// The pause moves the made-up clock and costs no real time.
struct Step {
    std::string command;  // start_match stands for all the matches that can be played one after the other.
    int64_t pause = 0;    // Between two tries.
};
struct Way {
    std::vector<Step> steps;
    vamra::MatchType match = vamra::PVP_LEAGUE;
};
// The pauses decide how long a step may wait for its moment: start_match in the championship is
// tried over 100 * 30 minutes = 50 hours, its reward over 100 days. The first two ways differ in
// how a pack is opened, by waiting or by a boost.
const Way WAYS[] = {
    {{{"pvp_league_find_bot"}, {"start_match"}, {"s_pack_open"}, {"s_pack_collect", HOUR_MS}}},
    {{{"pvp_league_find_bot"}, {"start_match"}, {"s_pack_boost"}}},
    {{{"world_tournament_join"}, {"start_match"}}, vamra::WORLD_TOUR},
    {{{"pvp_tournaments_join", 2 * HOUR_MS}, {"start_match", 1000}}, vamra::PVP_TOURNAMENT},
    {{{"championship_register"}, {"start_match", 30 * MINUTE_MS}, {"championship_reward", DAY_MS}},
     vamra::CHAMPIONSHIP},
    {{{"champions_league_register"}, {"start_match", 30 * MINUTE_MS}, {"champions_league_reward", DAY_MS}},
     vamra::CHAMPIONS_LEAGUE},
    {{{"mc_start"}, {"mc_boost"}, {"mc_result"}, {"mc_complete"}}},
};

// The same request once more must be refused.
const std::set<std::string> PAID_ONCE = {
    "champions_league_reward", "championship_reward", "collect_manager_pack", "collect_season_reward",
    "finish_pvp_match",        "get_free_shop_pack",  "referral_activate",    "referral_collect_reward",
    "reward_daily_login",      "reward_quest",        "s_pack_boost",         "s_pack_collect",
    "take_ancient_gift"};

std::mt19937_64 dice;
// The server's clock. It moves only where this code moves it, so weeks pass in no time, and the
// fixed start lets a seed give the same run.
Moment now = FromUtc({2026, 3, 2, 12});
// What Fail prints as the place of the failure; Close also judges by it.
std::string doing;
// Counted over all clubs. TryAnything uses it to prefer what has rarely succeeded.
std::map<std::string, size_t> granted;
std::map<vamra::MatchType, size_t> finished;
size_t tried = 0;

[[noreturn]] void Fail(std::string_view why) {
    std::fprintf(stderr, "%.*s\nat: %s\n", static_cast<int>(why.size()), why.data(), doing.c_str());
    std::_Exit(1);
}

// The last few things of each kind that the server has told. Requests made of them get past its first checks.
class Memory {
public:
    // Keeps the record as a whole, then goes down into its messages, so that a kicker inside a
    // profile can later fill a request that wants a kicker. Of a repeated message one element is
    // taken by chance, so a long list does not push out everything else.
    void Learn(const Record& record) {
        Keep(_records[record.GetDescriptor()], record.SerializeAsString());
        const Reflection& access = *record.GetReflection();
        std::vector<const FieldDescriptor*> fields;
        access.ListFields(record, &fields);
        for (const FieldDescriptor* field : fields) {
            // ListFields names a repeated field only when it has elements, so 0 means a single
            // field here. Repeated numbers are not learned.
            const int count = field->is_repeated() ? access.FieldSize(record, field) : 0;
            if (field->message_type())
                Learn(count ? access.GetRepeatedMessage(record, field, Roll(count)) : access.GetMessage(record, field));
            else if (!count && field->cpp_type() == FieldDescriptor::CPPTYPE_INT32)
                LearnNumber(field->name(), access.GetInt32(record, field));
            else if (!count && field->cpp_type() == FieldDescriptor::CPPTYPE_INT64)
                LearnNumber(field->name(), access.GetInt64(record, field));
        }
    }

    // A lone value takes the name of the field that holds it.
    void Fill(Record& record, int depth, const std::string& name = "value") {
        // Wrappers such as Int64Value have just this one field. With the outer name a match_id
        // held in a wrapper draws from the numbers learned as match_id.
        if (record.GetDescriptor()->field_count() == 1 && record.GetDescriptor()->field(0)->name() == "value")
            return Put(record, *record.GetDescriptor()->field(0), depth, name);
        const auto& known = _records[record.GetDescriptor()];
        // Two times in three it starts from a record that was told, and two thirds of those go out
        // unchanged.
        const bool isRemembered = !known.empty() && Roll(3) > 0 && record.ParseFromString(Recent(known));
        if (isRemembered && Roll(3) > 0) return;
        const int count = record.GetDescriptor()->field_count();
        for (int i = 0; i < count; ++i) {
            // In a remembered record about one field is drawn anew, with 8 fields each at a chance
            // of 1 in 8, so the rest still agrees. Otherwise five fields in six are filled.
            if (isRemembered ? Roll(count) > 0 : Roll(6) == 0) continue;
            const FieldDescriptor& field = *record.GetDescriptor()->field(i);
            for (size_t n = field.is_repeated() ? Roll(4) : 1; n > 0; --n) Put(record, field, depth, field.name());
        }
    }

private:
    template <class T>
    static void Keep(std::vector<T>& kept, T value) {
        // Forgets the oldest first; Recent relies on the newest being last.
        if (kept.size() == 24) kept.erase(kept.begin());
        kept.push_back(std::move(value));
    }
    template <class T>
    static const T& Recent(const std::vector<T>& kept) {
        // Two rolls, one inside the other, favour the new: of 24 values the last comes up about
        // once in 6 times, the first once in 576. The list must not be empty.
        return kept[kept.size() - 1 - Roll(1 + Roll(kept.size()))];
    }
    void LearnNumber(const std::string& name, int64_t number) {
        Keep(_numbers[name], number);
        // The space keeps this key apart from the names of fields.
        if (name.ends_with("id")) Keep(_numbers["any id"], number);
    }

    int64_t Number(const std::string& name) {
        constexpr int64_t EDGES[] = {-1, 0, INT32_MAX, INT32_MIN, INT64_MAX, INT64_MIN, 1 << 20};
        static const std::string IDS[] = {"id", "id", "match_id", "any id"};
        // A name that nothing was learned for borrows from the ids, and "id" stands twice to count
        // double. A lone value at the top has no telling name, so it does the same.
        const auto& known = _numbers[_numbers[name].empty() || name == "value" ? IDS[Roll(std::size(IDS))] : name];
        // Of ten numbers five are learned ones, three lie between 0 and 15, one is an edge, and
        // one is random with a random length. When nothing is known, the first five become small
        // ones too.
        const size_t choice = Roll(10);
        if (choice < 5 && !known.empty()) return Recent(known);
        if (choice < 8) return Roll(1 + Roll(16));
        return choice == 8 ? EDGES[Roll(std::size(EDGES))] : static_cast<int64_t>(dice() >> Roll(64));
    }

    void Put(Record& record, const FieldDescriptor& field, int depth, const std::string& name) {
        const Reflection& access = *record.GetReflection();
        const auto put = [&](auto set, auto add, auto value) {
            (access.*(field.is_repeated() ? add : set))(&record, &field, value);
        };
        // Names that are blank, contain tags and a placeholder, look like a path, go beyond ASCII
        // or are far too long.
        static const std::string TEXTS[] = {"",       " ",       "Rovers", "Old Town 09",
                                            "<b>{0}", "../../x", "Ünïted", std::string(5000, 'a')};
        // NAN fails every comparison with < and >, so it slips through a range check that asks
        // only whether a value is too small or too large.
        constexpr float FRACTIONS[] = {0, .5f, 50, 300, 600, -1, 1e30f, NAN, INFINITY};
        switch (field.cpp_type()) {
            case FieldDescriptor::CPPTYPE_INT32:
                return put(&Reflection::SetInt32, &Reflection::AddInt32, static_cast<int32_t>(Number(name)));
            case FieldDescriptor::CPPTYPE_INT64:
                return put(&Reflection::SetInt64, &Reflection::AddInt64, Number(name));
            case FieldDescriptor::CPPTYPE_BOOL:
                return put(&Reflection::SetBool, &Reflection::AddBool, Roll(2) == 0);
            case FieldDescriptor::CPPTYPE_FLOAT:
                return put(&Reflection::SetFloat, &Reflection::AddFloat, FRACTIONS[Roll(std::size(FRACTIONS))]);
            case FieldDescriptor::CPPTYPE_DOUBLE:
                return put(&Reflection::SetDouble, &Reflection::AddDouble, FRACTIONS[Roll(std::size(FRACTIONS))]);
            case FieldDescriptor::CPPTYPE_STRING:
                return put(&Reflection::SetString, &Reflection::AddString, TEXTS[Roll(std::size(TEXTS))]);
            case FieldDescriptor::CPPTYPE_ENUM: {
                const auto& values = *field.enum_type();
                const int value =
                    Roll(10) ? values.value(Roll(values.value_count()))->number() : static_cast<int>(Number("id"));
                return put(&Reflection::SetEnumValue, &Reflection::AddEnumValue, value);
            }
            case FieldDescriptor::CPPTYPE_MESSAGE:
                // At depth 0 the message stays unset, which ends types that contain themselves.
                // The name goes along for wrappers.
                if (depth > 0)
                    Fill(field.is_repeated() ? *access.AddMessage(&record, &field)
                                             : *access.MutableMessage(&record, &field),
                         depth - 1, name);
                return;
            default:
                return;
        }
    }

    // Kept as bytes under their type, so that they can be parsed into any new record of that type.
    std::map<const google::protobuf::Descriptor*, std::vector<std::string>> _records;
    std::map<std::string, std::vector<int64_t>> _numbers;
};

// What takes a real club weeks, or other players.
void BeLucky(Request& request) {
    // Comes before the gift, which could otherwise cover a debt.
    for (const vamra::ResourceType purse : PURSES)
        if (Amount(request, purse) < 0) Fail("debts of " + vamra::ResourceType_Name(purse));
    const vamra::ResourceType gift = Roll(4) ? PURSES[Roll(std::size(PURSES))] : vamra::MANAGER_XP;
    // Compares the enum's numbers: types up to BOOSTERS, and MANAGER_XP, get as much as 100000,
    // the scarcer ones at most 10.
    Change(request, gift, 1 + Roll(gift <= vamra::BOOSTERS || gift == vamra::MANAGER_XP ? 100'000 : 10));
    if (Roll(4) == 0) QualifyForChampionsLeague(request);
    if (Roll(8) == 0) request.details.mutable_referral_indo()->set_referral_count(static_cast<int>(Roll(30)));
    const auto& buildings = request.tables.BuildingsParameters.Buildings;
    // Builds one that is still at level 0 and leaves the others as they are.
    if (const int id = buildings[Roll(buildings.size())].Id; BuildingLevel(request, id) == 0)
        SetBuildingLevel(request, id, 1);
    if (Roll(4) > 0) return;
    // One time in four the quests move on by 5 of each action, and most of the daily ones count as
    // collected.
    for (const tables::QuestParam& quest : request.tables.QuestsParams.Quests) Count(request, quest.Action, 5);
    for (QuestLog::Daily& daily : *request.club.mutable_quests()->mutable_dailies())
        if (Roll(8)) daily.set_collected(true);
}

// A client without a network. Send gathers the replies while the game answers, and Ask judges them
// when it returns. Try makes one request of chance and memory, Reach repeats it until it is
// granted, Walk and PlayMatch put commands in order, and TryAnything mixes in other commands and
// lets time pass. The club is taken from the session anew each time, since a command or a log-in
// may replace it.
class Player : public Session {
public:
    Player(Game& game, const Commands& commands, const tables::Parameters& tables, const Player* invitedBy)
        : _game(game), _commands(commands), _tables(tables) {
        // The friend must have logged in before, as his code is read from his club.
        if (invitedBy)
            _friendsCode = invitedBy->club->club.profile().detailed_profile().referral_indo().referral_code();
        token = "token";
        LogIn("create_profile");
    }
    // The game must still exist here, so main declares it before its players.
    ~Player() override { _game.Leave(*this); }

    // True when it was granted.
    bool Try(const std::string& command) {
        // The command has to be among the handlers, which holds for those from TryAnything; a
        // misspelt step in WAYS would end here.
        const std::unique_ptr<Record> question(_commands.Find(command)->question->New());
        _memory.Fill(*question, 4);
        // Half of the requests stay as chance made them, so that refusals are tried as well. The
        // debug command is fitted each time, to keep its wishes few.
        if (Roll(2) || command == "debug") {
            Request state(club->club, _tables, now);
            fuzz::Fit(command, *question, {state, _wantedMatch, _friendsCode});
        }
        std::string bytes = question->SerializeAsString();
        // Breaks a byte now and then, after the text for Fail was filled in from the record, so
        // the bytes sent can differ from what is printed.
        if (!bytes.empty() && Roll(30) == 0) bytes[Roll(bytes.size())] = static_cast<char>(dice());
        doing = command + " {" + question->ShortDebugString().substr(0, 2000) + "}";
        ++tried;
        if (!Ask(command, bytes)) return false;
        // A granted command can leave the session without a club; what follows needs one.
        if (!club) LogIn("get_profile");
        const bool isTestersGift = _game.admitsTesters && command == "take_ancient_gift";
        // Sends the same bytes again, and only for the commands listed. Testers may take the gift
        // repeatedly, so it is left out for them.
        if (PAID_ONCE.contains(command) && !isTestersGift && Ask(command, bytes)) Fail("paid twice");
        ++granted[command];
        return true;
    }

    // A step that was given up does not end the way, as a later one may still succeed. Matches
    // follow each other until one fails or, once in 8 times, by chance.
    void Walk(const Way& way) {
        _wantedMatch = way.match;
        for (const Step& step : way.steps) {
            if (step.command != "start_match")
                Reach(step);
            else
                while (PlayMatch(step.pause) && Roll(8)) continue;
        }
    }

    void TryAnything() {
        // Of two commands the one that was granted less often: some need many tries, or steps that lead to them.
        const auto any = [this] {
            return std::next(_commands.Handlers().begin(), Roll(_commands.Handlers().size()))->first;
        };
        const std::string one = any(), other = any();
        // A command that was not granted yet counts 0 and wins against those that were; on a tie
        // the first is taken.
        Try(granted[one] <= granted[other] ? one : other);

        doing = "between requests";
        // Usually less than 3 seconds pass. Once in 150 rounds it is up to 4 hours more, and in
        // one of 8 such cases up to 20 days.
        now += Roll(3000);
        if (Roll(150) == 0) now += Roll(Roll(8) == 0 ? 20 * DAY_MS : 4 * HOUR_MS);
        const bool isPutRight = Roll(1000) == 0;  // The clock, which ends the connection.
        if (isPutRight) now -= Roll(3 * DAY_MS);
        if (isPutRight || Roll(300) == 0) LogIn("get_profile");
        // Learns from the stored profile too, since replies tell only part of it.
        if (Roll(8) == 0) _memory.Learn(club->club.profile());
        if (Roll(30) == 0) _game.Change(*this, BeLucky);
    }

    void Send(Reply reply) override { _replies.push_back(std::move(reply)); }
    void Close() override {
        // Closing is allowed during the debug command alone. The space keeps out commands whose
        // names merely begin with the same letters.
        if (!doing.starts_with("debug ")) Fail("the line was closed");
    }
    void Cut() override { Fail("the line was cut"); }

private:
    bool Reach(const Step& step) {
        // The pause is added after a failed try only, so a step granted at once costs no time.
        for (int tries = 0; tries < TRIES_OF_A_STEP; ++tries, now += step.pause)
            if (Try(step.command)) return true;
        return false;
    }

    // Or goes on with the one under way. Other requests come between its steps.
    bool PlayMatch(int64_t pause) {
        // Asked again at each use, because the requests in between change the running match and
        // may replace the club.
        const auto match = [this]() -> const RunningMatch& { return club->club.matches().running(); };
        // Once a time has been played there is no new start, whatever match type was wanted.
        if (match().times().empty() && !(Reach({"start_match", pause}) && Reach({"start_pvp_time", pause})))
            return false;
        while (!IsDecided(match())) {
            // The requests in between may have ended the match or reset the club.
            if (match().times().empty()) return false;
            const PlayedTime& time = *match().times().rbegin();
            // The last time tells what comes next: without a report it is made ready, with one its
            // view is ended, and once watched the next time starts.
            if (!Reach({time.watched()      ? "start_pvp_time"
                        : time.has_report() ? "end_view_pvp_time"
                                            : "ready_to_view_pvp_time"}))
                return false;
            while (Roll(2)) TryAnything();
        }
        // Read before the finish, after which the running match may be another or none.
        const vamra::MatchType type = match().type();
        return Reach({"finish_pvp_match"}) && ++finished[type];
    }

    // Leaves first, so that the same session can come back. The server's login name is kept for
    // later, and the password is the MD5 of token and login together.
    void LogIn(const std::string& command) {
        _game.Leave(*this);
        common::LoginRequest request;
        request.set_version(vamra::VERSION);
        request.mutable_primary_auth_token()->set_type(common::DEVICE);
        request.mutable_primary_auth_token()->set_data(R"({"login":")" + _login + R"(","password":")" +
                                                       Md5(token + _login) + R"("})");
        doing = command;
        // Login returning true counts as a failure, and the command must then be granted as well.
        if (_game.Login(*this, Packed(request.SerializeAsString())) || !Ask(command, "")) Fail("no log-in");
        _login = club->club.profile().account().login();
    }

    static protocol::SocketObject Packed(const std::string& bytes) {
        return protocol::SocketObject().Set("b", protocol::Bytes{bytes});
    }

    bool Ask(const std::string& command, const std::string& bytes) {
        alarm(SECONDS_FOR_ONE);
        _replies.clear();
        _game.Answer(*this, command, Packed(bytes));
        // Replies with other names may come along, but they must all have arrived when Answer
        // returns.
        if (std::ranges::count(_replies, command, &Reply::command) != 1) Fail("not exactly one answer");
        const protocol::SocketObject& answer = std::ranges::find(_replies, command, &Reply::command)->parameters;
        const Record* type = _commands.Find(command)->answer;
        // Refusals are learned from too if they carry a record. Without a body or a known type
        // there is nothing to decode.
        if (const std::string* told = answer.Data("b"); told && type) {
            const std::unique_ptr<Record> record(type->New());
            if (!protocol::Decode(*told, *record)) Fail("an answer that cannot be read");
            _memory.Learn(*record);
        }
        // Code 0 means granted.
        return answer.Number("c") == 0;
    }

    Game& _game;
    const Commands& _commands;
    const tables::Parameters& _tables;
    Memory _memory;
    vamra::MatchType _wantedMatch = vamra::PVP_LEAGUE;
    std::string _login, _friendsCode;
    std::vector<Reply> _replies;
};

}  // namespace

// Declared in Fitting.h and defined here, so that the fitting draws from the same dice and the
// seed covers it. The number of sides must not be 0.
size_t fuzz::Roll(size_t sides) { return dice() % sides; }

int main(int count, char** arguments) {
    const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(count > 1 ? std::atoi(arguments[1]) : 60);
    const uint64_t seed = count > 2 ? std::strtoull(arguments[2], nullptr, 10) : std::random_device{}();
    std::printf("seed %llu\n", static_cast<unsigned long long>(seed));
    // Written out at once, because Fail does not flush stdout.
    std::fflush(stdout);
    dice.seed(seed);
    for (const int signal : {SIGSEGV, SIGABRT, SIGFPE, SIGBUS}) std::signal(signal, [](int) { Fail("crash"); });
    std::signal(SIGALRM, [](int) { Fail("too slow"); });
    SetTimeSource([] { return now; });
    // A logged error counts as a failure even if the request was answered properly.
    SetLogSink([](LogLevel level, std::string_view text) {
        if (level >= LogLevel::Error) Fail(text);
    });
    const google::protobuf::LogSilencer aboutBrokenTexts;

    const tables::TableSource files = tables::TablesIn(ContentPath("tables"));
    // Replaces one table by a single chain called Rovers, which is also among the random texts, so
    // that chance can name a chain that exists.
    const tables::Parameters tables([&](const std::string& name) -> std::string {
        return name == "TutorialSteps" ? R"({"_tutorialChains": [{"Name": "Rovers"}]})" : files(name);
    });
    const Commands commands = AllCommands();

    while (std::chrono::steady_clock::now() < end) {
        // Each club gets a folder of its own, so nothing carries over from the last one. Declared
        // before the game, it is removed after it.
        const client::TemporaryFolder folder;
        Game game(folder.Path(), tables, Outlives::PROCESS);
        game.teachesNewClubs = true;
        game.admitsTesters = Roll(3) == 0;
        // Logged in first, so that his referral code exists when the player under test asks for
        // it.
        const Player hisFriend(game, commands, tables, nullptr);
        Player player(game, commands, tables, &hisFriend);
        // Looks at the time again, since a club's rounds can last long. A way once begun is still
        // walked to its end.
        for (int i = 0; i < REQUESTS_OF_A_CLUB && std::chrono::steady_clock::now() < end; ++i) {
            player.TryAnything();
            if (Roll(60) == 0) player.Walk(WAYS[Roll(std::size(WAYS))]);
        }
    }
    size_t grantedInAll = 0;
    // Summed before the loop below, which adds empty entries for commands that were not granted.
    for (const auto& [name, times] : granted) grantedInAll += times;
    std::printf("%zu requests of %zu commands, %zu granted\nmatches played to their end:", tried,
                commands.Handlers().size(), grantedInAll);
    for (const auto& [type, times] : finished) std::printf(" %zu %s", times, vamra::MatchType_Name(type).c_str());
    std::printf("\nnever granted:");
    for (const auto& [name, handler] : commands.Handlers())
        if (!granted[name]) std::printf(" %s", name.c_str());
    std::printf("\n");
}
