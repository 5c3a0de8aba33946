// Plays every command that the game server has, with requests that are partly nonsense and partly made of what the
// server has told, while days pass: fuzz-server [seconds [seed]]. Each must be answered once, granted or refused; none
// may crash, hang, throw, or leave a club with debts. The same seed plays the same requests.

#include "base/Content.h"
#include "base/Date.h"
#include "base/Hash.h"
#include "rig/TemporaryFolder.h"
#include "server/Game.h"
#include "server/Resources.h"

#include <unistd.h>
#include <chrono>
#include <csignal>
#include <cstdio>
#include <random>

using namespace server;
using google::protobuf::FieldDescriptor;
using google::protobuf::Reflection;

namespace {

constexpr unsigned SECONDS_FOR_ONE = 20;
constexpr int REQUESTS_OF_A_CLUB = 3000;
constexpr vamra::ResourceType PURSES[] = {vamra::MONEY,  vamra::XP,     vamra::BOOSTERS,     vamra::PRO_POINTS,
                                          vamra::MEDKIT, vamra::TICKET, vamra::RARE_CONTRACT};

// Commands that chance alone would hardly put in their order. Each step is tried until it is granted.
constexpr int TRIES_OF_A_STEP = 150;
const std::vector<std::string> WAYS[] = {
    {"pvp_league_find_bot", "start_match", "start_pvp_time", "ready_to_view_pvp_time", "end_view_pvp_time",
     "start_pvp_time", "ready_to_view_pvp_time", "finish_pvp_match", "s_pack_open", "s_pack_boost"},
    {"world_tournament_join", "start_match", "start_pvp_time", "ready_to_view_pvp_time", "restore_pvp_match"},
    {"pvp_tournaments_join", "pvp_tournament_schedule", "start_match", "start_pvp_time"},
    {"mc_start", "mc_boost", "mc_result", "mc_complete"},
};

std::mt19937_64 dice;
Moment now = FromUtc({2026, 3, 2, 12});
std::string doing;
std::map<std::string, size_t> granted;
size_t tried = 0;

size_t Roll(size_t sides) { return dice() % sides; }

[[noreturn]] void Fail(std::string_view why) {
    std::fprintf(stderr, "%.*s\nat: %s\n", static_cast<int>(why.size()), why.data(), doing.c_str());
    std::_Exit(1);
}

// The last few things of each kind that the server has told. Requests made of them get past its first checks.
class Memory {
public:
    void Learn(const Record& record) {
        Keep(_records[record.GetDescriptor()], record.SerializeAsString());
        const Reflection& access = *record.GetReflection();
        std::vector<const FieldDescriptor*> fields;
        access.ListFields(record, &fields);
        for (const FieldDescriptor* field : fields) {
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
        if (record.GetDescriptor()->field_count() == 1 && record.GetDescriptor()->field(0)->name() == "value")
            return Put(record, *record.GetDescriptor()->field(0), depth, name);
        const auto& known = _records[record.GetDescriptor()];
        const bool isRemembered = !known.empty() && Roll(3) > 0 && record.ParseFromString(Recent(known));
        if (isRemembered && Roll(3) > 0) return;
        const int count = record.GetDescriptor()->field_count();
        for (int i = 0; i < count; ++i) {
            if (isRemembered ? Roll(count) > 0 : Roll(6) == 0) continue;
            const FieldDescriptor& field = *record.GetDescriptor()->field(i);
            for (size_t n = field.is_repeated() ? Roll(4) : 1; n > 0; --n) Put(record, field, depth, field.name());
        }
    }

private:
    template <class T>
    static void Keep(std::vector<T>& kept, T value) {
        if (kept.size() == 24) kept.erase(kept.begin());
        kept.push_back(std::move(value));
    }
    template <class T>
    static const T& Recent(const std::vector<T>& kept) {
        return kept[kept.size() - 1 - Roll(1 + Roll(kept.size()))];
    }
    void LearnNumber(const std::string& name, int64_t number) {
        Keep(_numbers[name], number);
        if (name.ends_with("id")) Keep(_numbers["any id"], number);
    }

    int64_t Number(const std::string& name) {
        constexpr int64_t EDGES[] = {-1, 0, INT32_MAX, INT32_MIN, INT64_MAX, INT64_MIN, 1 << 20};
        static const std::string IDS[] = {"id", "id", "match_id", "any id"};
        const auto& known = _numbers[_numbers[name].empty() || name == "value" ? IDS[Roll(std::size(IDS))] : name];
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
        static const std::string TEXTS[] = {"",       " ",       "Rovers", "Old Town 09",
                                            "<b>{0}", "../../x", "Ünïted", std::string(5000, 'a')};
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
                if (depth > 0)
                    Fill(field.is_repeated() ? *access.AddMessage(&record, &field)
                                             : *access.MutableMessage(&record, &field),
                         depth - 1, name);
                return;
            default:
                return;
        }
    }

    std::map<const google::protobuf::Descriptor*, std::vector<std::string>> _records;
    std::map<std::string, std::vector<int64_t>> _numbers;
};

// A match asks for several things to agree at once. These agree; all else in the request stays as chance made it.
void FitToMatch(Record& question, const Club& club, const tables::Parameters& tables) {
    const RunningMatch& match = club.matches().running();
    const vamra::DetailedProfile& details = club.profile().detailed_profile();
    if (auto* order = dynamic_cast<vamra::StartMatchRequest*>(&question); order && club.bot_matches().offers_size()) {
        order->set_match_type(vamra::PVP_LEAGUE);
        order->mutable_opponent_id()->set_value(club.bot_matches().offers(0).bot());
    } else if (auto* join = dynamic_cast<vamra::PvpTournamentJoinRequest*>(&question)) {
        for (const auto& event : tables.TouramentEventsParam.PvpTournamentsEvents)
            if (event.IsActive(now)) join->set_event_id(event.EventId);
    } else if (auto* lineups = dynamic_cast<vamra::PvPTimeInfo*>(&question)) {
        lineups->set_match_id(match.id());
        lineups->set_state(static_cast<vamra::PvPState>(match.times_size() + 1));
        *lineups->mutable_formation() = details.club_info().formations(0);
        if (Roll(4)) *lineups->mutable_bot_formation() = match.opponent().formation();
    } else if (auto* view = dynamic_cast<vamra::PvPTimeView*>(&question)) {
        view->set_match_id(match.id());
        view->set_state(static_cast<vamra::PvPState>(match.times_size()));
        view->mutable_last_time_result()->mutable_first_team_score()->set_profile_id(details.profile_id());
        view->mutable_last_time_result()->mutable_second_team_score()->set_profile_id(match.opponent().profile_id());
    }
}

class Player : public Session {
public:
    Player(Game& game, const Commands& commands, const tables::Parameters& tables)
        : _game(game), _commands(commands), _tables(tables) {
        token = "token";
        LogIn("create_profile");
    }
    ~Player() override { _game.Leave(*this); }

    // True when it was granted.
    bool Try(const std::string& command) {
        const std::unique_ptr<Record> question(_commands.Find(command)->question->New());
        _memory.Fill(*question, 4);
        if (Roll(2)) FitToMatch(*question, club->club, _tables);
        std::string bytes = question->SerializeAsString();
        if (!bytes.empty() && Roll(30) == 0) bytes[Roll(bytes.size())] = static_cast<char>(dice());
        doing = command + " {" + question->ShortDebugString().substr(0, 2000) + "}";
        ++tried;
        return Ask(command, bytes) && ++granted[command];
    }

    void Walk(const std::vector<std::string>& way) {
        for (const std::string& command : way)
            for (int tries = 1; !Try(command); ++tries)
                if (tries == TRIES_OF_A_STEP) return;
    }

    void LiveOn() {
        doing = "between requests";
        now += Roll(3000);
        if (Roll(150) == 0) now += Roll(Roll(8) == 0 ? 10 * 86'400'000ll : 4 * 3'600'000);
        if (Roll(300) == 0) LogIn("get_profile");
        if (Roll(8) == 0) _memory.Learn(club->club.profile());
        if (Roll(100) > 0) return;
        _game.Change(*this, [](Request& request) {
            for (const vamra::ResourceType purse : PURSES)
                if (Amount(request, purse) < 0) Fail("debts of " + vamra::ResourceType_Name(purse));
            const vamra::ResourceType gift = Roll(4) ? PURSES[Roll(std::size(PURSES))] : vamra::MANAGER_XP;
            Change(request, gift, 1 + Roll(gift <= vamra::BOOSTERS || gift == vamra::MANAGER_XP ? 100'000 : 10));
        });
    }

    void Send(Reply reply) override { _replies.push_back(std::move(reply)); }
    void Close() override { Fail("the line was closed"); }
    void Cut() override { Fail("the line was cut"); }

private:
    void LogIn(const std::string& command) {
        const std::string login = club ? club->club.profile().account().login() : "";
        _game.Leave(*this);
        common::LoginRequest request;
        request.set_version(vamra::VERSION);
        request.mutable_primary_auth_token()->set_type(common::DEVICE);
        request.mutable_primary_auth_token()->set_data(R"({"login":")" + login + R"(","password":")" +
                                                       Md5(token + login) + R"("})");
        doing = command;
        if (_game.Login(*this, Packed(request.SerializeAsString())) || !Ask(command, "")) Fail("no log-in");
    }

    static protocol::SocketObject Packed(const std::string& bytes) {
        return protocol::SocketObject().Set("b", protocol::Bytes{bytes});
    }

    bool Ask(const std::string& command, const std::string& bytes) {
        alarm(SECONDS_FOR_ONE);
        _replies.clear();
        _game.Answer(*this, command, Packed(bytes));
        if (std::ranges::count(_replies, command, &Reply::command) != 1) Fail("not exactly one answer");
        const protocol::SocketObject& answer = std::ranges::find(_replies, command, &Reply::command)->parameters;
        const Record* type = _commands.Find(command)->answer;
        if (const std::string* told = answer.Data("b"); told && type) {
            const std::unique_ptr<Record> record(type->New());
            if (!protocol::Decode(*told, *record)) Fail("an answer that cannot be read");
            _memory.Learn(*record);
        }
        return answer.Number("c") == 0;
    }

    Game& _game;
    const Commands& _commands;
    const tables::Parameters& _tables;
    Memory _memory;
    std::vector<Reply> _replies;
};

}  // namespace

int main(int count, char** arguments) {
    const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(count > 1 ? std::atoi(arguments[1]) : 60);
    const uint64_t seed = count > 2 ? std::strtoull(arguments[2], nullptr, 10) : std::random_device{}();
    std::printf("seed %llu\n", static_cast<unsigned long long>(seed));
    std::fflush(stdout);
    dice.seed(seed);
    for (const int signal : {SIGSEGV, SIGABRT, SIGFPE, SIGBUS}) std::signal(signal, [](int) { Fail("crash"); });
    std::signal(SIGALRM, [](int) { Fail("too slow"); });
    SetTimeSource([] { return now; });
    SetLogSink([](LogLevel level, std::string_view text) {
        if (level >= LogLevel::Error) Fail(text);
    });
    const google::protobuf::LogSilencer aboutBrokenTexts;

    const tables::Parameters tables(tables::TablesIn(ContentPath("tables")));
    const Commands commands = AllCommands();
    std::vector<std::string> names;
    for (const auto& [name, handler] : commands.Handlers()) names.push_back(name);

    while (std::chrono::steady_clock::now() < end) {
        const client::TemporaryFolder folder;
        Game game(folder.Path(), tables, Outlives::PROCESS);
        Player player(game, commands, tables);
        for (int i = 0; i < REQUESTS_OF_A_CLUB && std::chrono::steady_clock::now() < end; ++i) {
            // Of two commands the one that was granted less often: some need many tries, or steps that lead to them.
            const std::string &one = names[Roll(names.size())], &other = names[Roll(names.size())];
            const std::string& command = granted[one] <= granted[other] ? one : other;
            player.Try(command);
            if (Roll(60) == 0) player.Walk(WAYS[Roll(std::size(WAYS))]);
            player.LiveOn();
        }
    }
    size_t grantedInAll = 0;
    for (const auto& [name, times] : granted) grantedInAll += times;
    std::printf("%zu requests of %zu commands, %zu granted; never granted:", tried, names.size(), grantedInAll);
    for (const std::string& name : names)
        if (!granted[name]) std::printf(" %s", name.c_str());
    std::printf("\n");
}
