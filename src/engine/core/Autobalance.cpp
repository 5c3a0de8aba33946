/*
 * Generates several versions of one time and picks the one to keep. The strengths of the teams,
 * corrected by tactics, give the wanted chances of win, draw and loss; these are blended with how
 * often each result came up among the versions. One random number then chooses the result, and the
 * goals choose the version within it. Scores in the records run on from the times before, so the
 * earlier statistics are subtracted throughout.
 */
#include "engine/core/Autobalance.h"

#include "engine/core/TimeGenerator.h"
#include "engine/math/GMath.h"

#include <array>
#include <stdexcept>

namespace engine::Autobalance {

namespace {

constexpr int VERSIONS = 5;
constexpr int SURPRISE = 41;     // A team that beats one so much stronger does so with few goals.
constexpr int NORMAL_GOALS = 3;  // Of both teams in one time.

using Versions = std::vector<std::shared_ptr<TimeRecord>>;

int getGoals(const TimeRecord& record, const Statistics& before) {
    return record.Stats.Scores.Home - before.Scores.Home + record.Stats.Scores.Guest - before.Scores.Guest;
}

// How many points of strength a style of play is worth against a style of passing.
int getAdvantage(GameStyle style, PassStyle enemy, int win, int balance) {
    // SHOOT beats LONG and loses to SHORT, and TECH is the reverse. The remaining style never
    // gains: it breaks even against MID and loses balance otherwise.
    switch (style) {
        case GameStyle::SHOOT:
            return enemy == PassStyle::LONG ? win : enemy == PassStyle::SHORT ? -win : balance;
        case GameStyle::TECH:
            return enemy == PassStyle::SHORT ? win : enemy == PassStyle::LONG ? -win : balance;
        default:
            return enemy == PassStyle::MID ? 0 : -balance;
    }
}

int calcDifferenceByTactics(const Tactic& home, const Tactic& guest, double averageTeamsLevel) {
    // At an average level of 1000, win is 7 and balance 2. A home team with TECH and MID against a
    // guest with SHOOT and SHORT gets 7 - 2 = 5 points.
    const int win = GMath::Floor(GMath::Pow(averageTeamsLevel, 0.3));
    const int balance = GMath::Floor(win / 3.0);
    return getAdvantage(home.GameStyle, guest.PassStyle, win, balance) -
           getAdvantage(guest.GameStyle, home.PassStyle, win, balance);
}

// Between what was generated and what is wanted: 0 if either is.
double getFinalProbability(double generated, double wanted) {
    const double lower = GMath::Min(generated, wanted);
    const double upper = GMath::Max(generated, wanted);
    // With 0.4 and 0.6 this is 0.4 + 0.4 * 0.2 / 0.8 = 0.5. The 0 matters: a result that no
    // version has gets no share.
    return lower > 0 ? lower + lower * (upper - lower) / (lower + (1 - upper)) : 0;
}

std::shared_ptr<TimeRecord> getTimeWithNormalScore(const Versions& versions, const Statistics& before) {
    std::shared_ptr<TimeRecord> best;
    // Takes the first version with few enough goals, else the one with the fewest; on a tie the
    // earlier stays. No versions give null, which getBestTimeRecord relies on.
    for (const auto& version : versions) {
        const int goals = getGoals(*version, before);
        if (goals <= NORMAL_GOALS) return version;
        if (!best || goals < getGoals(*best, before)) best = version;
    }
    return best;
}

std::shared_ptr<TimeRecord> getTimeWithMinScore(const Versions& versions, const Statistics& before) {
    std::shared_ptr<TimeRecord> best;
    for (const auto& version : versions)
        if (!best || getGoals(*version, before) < getGoals(*best, before)) best = version;
    return best;
}

std::shared_ptr<TimeRecord> selectTimeRecord(const Versions& versions, const Order& winner, const Order& loser,
                                             const Statistics& before) {
    // Only the winner being the weaker side counts, so the caller swaps the two orders for the
    // lost versions.
    const bool isSurprise = loser.RealBestEleven() - winner.RealBestEleven() >= SURPRISE;
    return isSurprise ? getTimeWithMinScore(versions, before) : getTimeWithNormalScore(versions, before);
}

}  // namespace

OutcomeProbabilities getOutcomeProbabilities(int teamHomePower, int teamGuestPower, TimeNumber timeNumber) {
    const int difference = teamHomePower - teamGuestPower;
    // The weaker side's share halves with every 17 points: 0.5 when level, 0.25 at 17, 0.125 at
    // 34.
    const double behind = 0.5 * GMath::Pow(2, -GMath::Abs(difference) / 17.0);
    const double win = difference > 0 ? 1 - behind : behind;
    const double lose = 1 - win;
    if (timeNumber == TimeNumber::PENALTY_SHOOTOUT) return {win, 0, lose};

    // The draw is weighed against win and loss, then all three are scaled to a sum of 1. Level
    // teams get a third each; at 17 points ahead it is about 0.52, 0.30 and 0.17.
    const double draw = GMath::Sqrt(win * lose);
    const double all = lose + (win + draw);
    return {win / all, draw / all, lose / all};
}

std::shared_ptr<TimeRecord> generate(const Configuration& config, MatchOrder& matchOrder, TimeNumber timeNumber,
                                     const Statistics* stats, bool isDebug) {
    TimeGenerator generator(config, matchOrder);
    Versions versions;
    std::string error;
    // A failed attempt is skipped, not repeated, so there may be fewer than five versions; the
    // error matters only when none is left.
    for (int i = 0; i < VERSIONS; ++i)
        if (auto version = generator.tryToGenerate({matchOrder.MatchType(), timeNumber, isDebug}, stats, error))
            versions.push_back(std::move(version));
    if (versions.empty()) throw std::runtime_error(error);

    const double outcome = matchOrder.Random().NextDouble();
    return getBestTimeRecord(versions, matchOrder, outcome, stats ? *stats : Statistics());
}

std::shared_ptr<TimeRecord> getBestTimeRecord(const Versions& timeRecords, const MatchOrder& matchOrder, double outcome,
                                              const Statistics& stats) {
    // A time that was cut off has no last whistle.
    Versions candidates = timeRecords;
    // Versions that were cut off are used only when there are no others.
    std::erase_if(candidates, [](const auto& record) { return record->IsCutOff; });
    if (candidates.empty()) candidates = timeRecords;

    Versions won, lost, drawn;
    for (const auto& record : candidates) {
        const int home = record->Stats.Scores.Home - stats.Scores.Home;
        const int guest = record->Stats.Scores.Guest - stats.Scores.Guest;
        (home > guest ? won : home < guest ? lost : drawn).push_back(record);
    }

    const Order& home = matchOrder.OrderHome();
    const Order& guest = matchOrder.OrderGuest();
    const double averageLevel = (home.RealBestEleven() + guest.RealBestEleven()) * 0.5;
    const int byTactics = calcDifferenceByTactics(home.Tactic, guest.Tactic, averageLevel);
    const OutcomeProbabilities wanted = getOutcomeProbabilities(home.RealBestEleven() + byTactics,
                                                                guest.RealBestEleven(), timeRecords[0]->TimeNumber());

    const double draw = getFinalProbability(double(drawn.size()) / double(candidates.size()), wanted.drawProbability);
    // The chance of a win among decided results only, since the draw is blended separately.
    // Without decided versions it stays as wanted, but then the draw's share is 1 and leaves
    // nothing for it.
    double win = wanted.winProbability / (wanted.winProbability + wanted.loseProbability);
    if (const size_t decided = won.size() + lost.size())
        win = getFinalProbability(double(won.size()) / double(decided), win);

    // Splits 0 to 1 into win, loss and draw, in that order. With win 0.5 and draw 0.3 the ends are
    // 0.35 and 0.7, so an outcome of 0.6 is a loss.
    const double winEnd = win * (1 - draw);
    const double loseEnd = winEnd + ((1 - winEnd) - draw);
    const std::array<std::shared_ptr<TimeRecord>, 3> choices{selectTimeRecord(won, home, guest, stats),
                                                             selectTimeRecord(lost, guest, home, stats),
                                                             getTimeWithNormalScore(drawn, stats)};
    // The search below ends because at least one choice is set, which needs timeRecords not to be
    // empty.
    size_t choice = GMath::LessOrEqual(outcome, winEnd) ? 0 : GMath::LessOrEqual(outcome, loseEnd) ? 1 : 2;
    // An outcome at the very edge may belong to a result that no version has.
    while (!choices[choice]) choice = (choice + 1) % choices.size();
    return choices[choice];
}

}  // namespace engine::Autobalance
