/*
 * Draws bots of graded strength, plays rounds between them and the player's club, and describes
 * the clubs to the client. DrawBots packs each bot's strength into its id; PlayRound reads it back
 * from there and adds one score for each pairing to the draw. A match that isn't played takes its
 * dice from the draw's seed and the number of scores so far, so rounds must be played in order,
 * and the same draw with the same strengths ends the same way again.
 */
#include "server/competitions/Draws.h"

#include "server/squad/Lineups.h"

#include <cmath>
#include <set>

namespace server {

namespace {
// The odds of all matches that nobody plays: what each side scores on average, as the match engine has it between clubs
// of 60 to 1,150 (match-lab play --home-strength 270 --guest-strength 235).
constexpr double GOALS_AMONG_EQUALS = 1.4, WEIGHT_OF_STRENGTH = .31, MOST_ADVANTAGE = 1.4;
// One throw a minute. Even at the greatest advantage its chance is 1.4 * e^1.4 / 90 = .063, well
// below 1.
constexpr int MINUTES = 90;
constexpr int TRIES_FOR_A_NAME = 8;

// Some levels more count for less among the best.
double AdvantageOver(double other, double own) {
    // With 270 against 235 this is .31 * 35 / sqrt(252.5) = .68, which makes about 2.8 goals
    // against .7.
    return std::clamp(WEIGHT_OF_STRENGTH * (own - other) / std::sqrt((own + other) / 2), -MOST_ADVANTAGE,
                      MOST_ADVANTAGE);
}

int Goals(Dice& dice, double advantage) {
    const double expected = GOALS_AMONG_EQUALS * std::exp(advantage);
    int goals = 0;
    for (int minute = 0; minute < MINUTES; ++minute) goals += dice.Chance(expected / MINUTES);
    return goals;
}

Score ScoreOf(int first, int second, int firstPenalties, int secondPenalties) {
    Score score;
    score.set_first(first);
    score.set_second(second);
    score.set_first_penalties(firstPenalties);
    score.set_second_penalties(secondPenalties);
    return score;
}

Score Reversed(const Score& score) {
    return ScoreOf(score.second(), score.first(), score.second_penalties(), score.first_penalties());
}

Score ByChance(Dice& dice, double advantage, Ties ties) {
    const int first = Goals(dice, advantage), second = Goals(dice, -advantage);
    // Penalties of -1 on both sides mark a match without a shoot-out.
    if (first != second || ties == Ties::Stand) return ScoreOf(first, second, -1, -1);
    // The winner scores 3 to 5 and the loser one or two fewer, such as 4:2. The last throw decides
    // which side that is.
    const int winner = dice.Between(3, 5);
    const Score score = ScoreOf(first, second, winner, winner - dice.Between(1, 2));
    return dice.Chance(0.5) ? score : Reversed(score);
}

Score ScoreBetween(const Request& request, const Draw& draw, int64_t first, int64_t second, Ties ties,
                   const OwnMatch& match) {
    const int64_t own = request.details.profile_id();
    // An outcome is told from the club's side, so it is turned round when the club stands second
    // in the pairing.
    if (const Outcome* played = match.played; played && (first == own || second == own)) {
        const Score score = ScoreOf(played->goals, played->goalsAgainst, played->penalties, played->penaltiesAgainst);
        return first == own ? score : Reversed(score);
    }
    const auto strengthOf = [&](int64_t id) -> double { return id == own ? match.strength : BotOf(id).value().best11; };
    FixedDice dice(draw.seed(), draw.scores_size());
    const Score score = ByChance(dice, AdvantageOver(strengthOf(second), strengthOf(first)), ties);
    // Without a shoot-out the two -1 cancel out. A draw passes for a win of the second, which
    // changes nothing: turned round, it is the same score.
    const bool firstWins = score.first() + score.first_penalties() > score.second() + score.second_penalties();
    const int64_t winner = firstWins ? first : second, loser = firstWins ? second : first;
    // The host never loses to another bot, since such a score is turned in its favour. Only the
    // player's club can beat it.
    return loser == draw.host() && winner != own ? Reversed(score) : score;
}
}  // namespace

std::vector<int64_t> DrawBots(const Request& request, uint64_t seed, int count, double least, double most) {
    FixedDice dice(seed);
    std::set<std::string> names{request.details.display_name()};
    std::vector<int64_t> bots;
    for (int i = 0; i < count; ++i) {
        // Five bots from 200 to 300 get 200, 225, 250, 275 and 300. A single one gets `most`,
        // without a division by zero.
        const auto best11 = static_cast<int>(std::lround(std::lerp(least, most, count > 1 ? i / (count - 1.0) : 1)));
        int64_t id = 0;
        // When all eight names are taken the last bot stays, so the count is reached in any case.
        for (int tries = 0; tries < TRIES_FOR_A_NAME; ++tries) {
            id = BotId(static_cast<uint32_t>(dice.Next()), best11);
            if (names.insert(BotInfo(request.tables, *BotOf(id)).team_name()).second) break;
        }
        bots.push_back(id);
    }
    return bots;
}

BotOrder BotIn(const Draw& draw, int64_t id) {
    BotOrder order = BotOf(id).value();
    order.countryId = draw.country_id();
    if (id == draw.host()) order.name = draw.host_name();
    return order;
}

vamra::OpponentShortInfo ClubIn(const Request& request, const Draw& draw, int64_t id) {
    if (id != request.details.profile_id()) return BotInfo(request.tables, BotIn(draw, id));
    vamra::OpponentShortInfo own;
    own.set_id(id);
    own.set_team_name(request.details.display_name());
    own.set_country_id(request.info.country_id());
    own.set_best11(Best11(request.tables, request.details.kickers()));
    *own.mutable_tshirt() = request.details.tshirt();
    return own;
}

void PlayRound(const Request& request, Draw& draw, const std::vector<Pairing>& round, Ties ties, const OwnMatch& own) {
    for (const auto [first, second] : round) {
        // Worked out before the new entry is added, because ScoreBetween picks its dice by the
        // number of scores.
        Score score = ScoreBetween(request, draw, draw.clubs(first), draw.clubs(second), ties, own);
        *draw.add_scores() = std::move(score);
    }
}

int64_t OpponentIn(const Request& request, const Draw& draw, const std::vector<Pairing>& round) {
    for (const auto [first, second] : round) {
        if (draw.clubs(first) == request.details.profile_id()) return draw.clubs(second);
        if (draw.clubs(second) == request.details.profile_id()) return draw.clubs(first);
    }
    return 0;
}

}  // namespace server
