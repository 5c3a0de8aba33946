#include "server/Features.h"
#include "server/matches/Matches.h"

// A bot reads the manager's emotes and texts, and now and then answers after a moment's thought.
namespace server {

namespace {
constexpr int FIRST_TEXT_MESSAGE = 100, GOOD_LUCK = 100, NOT_OVER_YET = 104, WELL_PLAYED = 105;
constexpr int THUMBS_UP = 2, EMOTES = 9;
constexpr double BOT_ANSWERS = .6;
constexpr int BOT_THINKS_MS = 1200;

void ReadMessage(Request& request, const vamra::PvpMessage& message) {
    if (!MatchUnderWay(request) || request.club.matches().running().answer() != 0) return;
    RunningMatch& match = *request.club.mutable_matches()->mutable_running();
    FixedDice dice(match.seed(), request.now);
    const int heard = message.message_id();
    const bool isCourtesy = heard == GOOD_LUCK || heard == WELL_PLAYED;  // Always returned.
    if (!isCourtesy && !dice.Chance(BOT_ANSWERS)) return;
    const bool inWords = heard >= FIRST_TEXT_MESSAGE && dice.Chance(.3);
    match.set_answer(heard == GOOD_LUCK ? GOOD_LUCK
                     : isCourtesy       ? THUMBS_UP
                     : inWords          ? NOT_OVER_YET
                                        : dice.Between(1, EMOTES));
    match.set_answer_time(request.now + BOT_THINKS_MS);
}

void AnswerMessage(Request& request) {
    const RunningMatch& match = request.club.matches().running();
    if (match.answer() == 0 || request.now < match.answer_time()) return;
    Int32Value answer;
    answer.set_value(match.answer());
    request.Push("pvp_message_event", answer);
    request.club.mutable_matches()->mutable_running()->clear_answer();
}
}  // namespace

void AddBotMessages(Commands& commands) {
    commands.On("pvp_message", ReadMessage);
    commands.AsTimePasses(AnswerMessage);
}

}  // namespace server
