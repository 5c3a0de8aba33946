#pragma once

#include "protocol/Records.h"
#include "server/Dice.h"
#include "tables/Parameters.h"

#include <club.pb.h>
#include <google/protobuf/empty.pb.h>
#include <google/protobuf/wrappers.pb.h>
#include <functional>
#include <map>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

// What the game's features are written with on the server's side.
namespace server {

using google::protobuf::BoolValue;
using google::protobuf::Empty;
using google::protobuf::Int32Value;
using google::protobuf::Int64Value;
using google::protobuf::StringValue;
using protocol::Record;

inline constexpr int64_t DAY_MS = 24 * 60 * 60 * 1000;  // The game's days begin at midnight, UTC.
// What ends by the clock can still be had for so long: the client counts the last second whole, and its request takes a
// moment.
inline constexpr int64_t GRACE_MS = 5000;
inline int64_t NextMidnight(int64_t now) { return (now / DAY_MS + 1) * DAY_MS; }

// Thrown by a handler that does not do what it was asked for. The code is one of the protocol's error enumerations.
struct Refusal : std::runtime_error {
    Refusal(int code, const std::string& text) : std::runtime_error(text), code(code) {}
    int code;
};

// An event for the client. It is sent after the answer, and the client confirms its number.
struct Push {
    std::string command;
    std::string bytes;
    int64_t number;
};

class ClubStore;
class Commands;
class Request;
struct Fixture;
struct Outcome;

// How a competition takes part in Matches.h. Whether a level match goes on to extra time and a shoot-out follows from
// the type, as in the client.
struct Competition {
    vamra::MatchType type;

    // For start_match; refuses an opponent whom the club may not play now. An order that never kicks off settles
    // nothing, and the next order replaces it.
    Fixture (*offer)(Request& request, int64_t opponentId);

    // Enters the result and adds what it pays. Injuries, cards and quests are seen to.
    void (*finish)(Request& request, const Outcome& outcome, vamra::MatchFinish& finish);

    // Only for those who publish a match's id beforehand. Their orders are not kept, since the client also asks for one
    // just to edit its lineup: the match begins when a lineup comes for an id that this knows and lets kick off now.
    std::optional<Fixture> (*scheduled)(Request& request, int64_t matchId) = nullptr;

    // Hears the lineup with which the club kicks off; only for those who keep one for the next match.
    void (*kickedOff)(Request& request, const vamra::Formation& lineup) = nullptr;
};

// Something that the club did, for the quests and whoever else counts.
struct Deed {
    tables::Action action;
    int64_t times;
};

// What a handler has at hand. Whatever it changes in the club is undone when it refuses.
class Request {
public:
    Request(Club& club, const tables::Parameters& tables, int64_t now, const ClubStore* clubs = nullptr);

    Club& club;
    vamra::DetailedProfile& details;  // Of the club's profile.
    vamra::ClubInfo& info;            // Of the details.
    const tables::Parameters& tables;
    const Commands& commands;
    const int64_t now;  // Milliseconds since 1970, UTC.
    Dice dice;

    int League() const { return details.pvp_league().league_level(); }
    vamra::Kicker& Footballer(int id);  // Of the squad; refuses an unknown one.

    std::vector<const Club*> AllClubs() const;  // Of this server, to look at.

    void Push(std::string_view command, const Record& event = Empty());
    std::vector<server::Push> pushes;
    std::vector<Deed> deeds;        // See Count().
    std::optional<Club> successor;  // Takes the club's place after this request, and the connection ends.

private:
    uint64_t _dice;
    const ClubStore* _clubs;
    friend class Game;
};

inline bool IsTester(const Request& request) { return request.details.permissions() & vamra::CHEATING; }

// All that the server can be asked for, and what happens without being asked.
class Commands {
public:
    using Step = void (*)(Request&);
    struct Handler {
        std::function<std::string(Request&, std::string_view bytes)> handle;
        const Record* question;  // Empty records of the types that it takes and gives.
        const Record* answer = nullptr;
    };

    // Answers the request of this wire name: from its message to the answer's message, or to nothing.
    template <class Answer, class Question>
    void On(std::string_view name, Answer (*handle)(Request&, const Question&)) {
        Handler handler{{}, &Question::default_instance()};
        if constexpr (!std::is_void_v<Answer>) handler.answer = &Answer::default_instance();
        handler.handle = [handle](Request& request, std::string_view bytes) {
            const auto question = protocol::Decode<Question>(bytes);
            if (!question) throw Refusal(common::INVALID_REQUEST, "broken message");
            if constexpr (std::is_void_v<Answer>) {
                handle(request, *question);
                return std::string();
            } else {
                return handle(request, *question).SerializeAsString();
            }
        };
        Add(name, std::move(handler));
    }
    void ForNewClub(Step step) { newClub.push_back(step); }  // In the order of the features, see AllCommands().
    void AtLogin(Step step) { atLogin.push_back(step); }     // Fills what the profile tells only once.
    void AsTimePasses(Step step) { asTimePasses.push_back(step); }
    void AfterEach(Step step) { afterEach.push_back(step); }  // Request or passing of time; sees its deeds.
    void AddCompetition(Competition competition) { competitions.push_back(competition); }

    const Handler* Find(std::string_view name) const;
    const std::map<std::string, Handler, std::less<>>& Handlers() const { return _handlers; }

    std::vector<Competition> competitions;
    std::vector<Step> newClub, atLogin, asTimePasses, afterEach;

private:
    void Add(std::string_view name, Handler handler);

    std::map<std::string, Handler, std::less<>> _handlers;
};

Commands AllCommands();

}  // namespace server
