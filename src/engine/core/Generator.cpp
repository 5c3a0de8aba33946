/*
 * Generates one time of a match by playing it several times and keeping the attempt nearest to a
 * wanted result. The public methods mostly differ in the measure they hand to generateWantedTime,
 * which counts how far a record is from the goal. Evenly matched teams go to Autobalance instead.
 * Both ways run inside generateTime, which checks the orders, refreshes stamina, and afterwards
 * either writes the new stamina to the footballers or restores everything. The configuration is
 * only read; what changes lives in the match order and its footballers.
 */
#include "engine/core/Generator.h"

#include "engine/config/Configuration.h"
#include "engine/core/Autobalance.h"
#include "engine/core/TimeGenerator.h"

#include <algorithm>
#include <cstdlib>
#include <stdexcept>

namespace engine {

namespace {

// Replaces the default number of attempts in generateTimeWithScores. It is an upper limit, since
// the search stops at the first attempt without a flaw.
constexpr int MAX_EXACT_ATTEMPTS = 200;  // At a certain score.
constexpr double REST = 0.1;             // Stamina that a footballer wins back between two times.

using Staminas = std::vector<std::pair<Footballer*, double>>;

// Returns what they had before.
Staminas refreshFootballersStamina(const MatchOrder& matchOrder, TimeNumber timeNumber) {
    // The raw pointers are good only while the order keeps its footballers, which covers the one
    // call that uses them.
    Staminas former;
    for (const Order* order : {&matchOrder.OrderHome(), &matchOrder.OrderGuest()})
        for (const auto* footballers : {&order->FirstTeam, &order->Substitutes})
            for (const FootballerPtr& footballer : *footballers)
                former.emplace_back(footballer.get(), footballer->Stamina());
    // Computed from the saved value, so somebody listed twice still rests once. After the first
    // time 0.6 becomes 0.7 and 0.95 is capped at 1; for the first time everybody starts at 1.
    for (const auto& [footballer, stamina] : former)
        footballer->SetStamina(timeNumber == TimeNumber::FIRST_TIME ? 1 : GMath::Min(stamina + REST, 1.0));
    return former;
}

void updateAccordingTimeRecord(TimeRecord& record) {
    Statistics& stats = record.Stats;
    for (const TeamType team : {TeamType::HOME, TeamType::GUEST}) {
        // Keeps goals <= shots on goal <= shots. Shots on goal must be raised first, as the next
        // line builds on them: 2 goals with 1 shot on goal and 1 shot end as 2, 2 and 2.
        stats.ShotsOnGoal.SetScoresTo(team, std::max(stats.ShotsOnGoal.Of(team), stats.Scores.Of(team)));
        stats.Shots.SetScoresTo(team, std::max(stats.Shots.Of(team), stats.ShotsOnGoal.Of(team)));
    }
    // Those who finished the time on the pitch take their stamina from the last frame. Others in
    // the cast are not found there and are passed over.
    for (const FootballerPtr& footballer : record.Cast)
        if (const UnitInfo* info = record.GetLastFrame()->FootballersInfo.Find(footballer.get()))
            footballer->SetStamina(info->Stamina);
    // Written last, so for a footballer who was taken off this value wins.
    for (const auto& [footballer, stamina] : record.RemovedFootballerStamina) footballer->SetStamina(stamina);
}

// What comes before and after every way of choosing a time. A failure leaves order and footballers as they were.
std::shared_ptr<TimeRecord> generateTime(MatchOrder& matchOrder, TimeNumber timeNumber, auto generate) {
    // Both checks come before anything is changed, so a faulty order can throw here with nothing
    // to restore.
    matchOrder.OrderHome().Check();
    matchOrder.OrderGuest().Check();
    // A copy, not a reference, so that the catch block can put the random state back. After a
    // success the order keeps the state that generate left.
    const Random random = matchOrder.Random();
    const Staminas former = refreshFootballersStamina(matchOrder, timeNumber);
    try {
        const std::shared_ptr<TimeRecord> record = generate();
        // Stays inside the try block so that a failure while stamina is being written is rolled
        // back too.
        updateAccordingTimeRecord(*record);
        return record;
    } catch (...) {
        matchOrder.Random() = random;
        for (const auto& [footballer, stamina] : former) footballer->SetStamina(stamina);
        throw;
    }
}

std::vector<FootballerPtr> copyOf(const std::vector<FootballerPtr>& footballers) {
    std::vector<FootballerPtr> copies;
    for (const FootballerPtr& footballer : footballers) copies.push_back(std::make_shared<Footballer>(*footballer));
    return copies;
}

// The lists of takers must point to the new footballers and not to the client's, so each taker is
// looked up by number in the copied first team. This relies on numbers being unique within a team.
Order copyOf(const Order& order) {
    Order copy(order.TeamType);
    copy.BestEleven = order.BestEleven;
    copy.TacticBonus = order.TacticBonus;
    copy.FormationMod = order.FormationMod;
    copy.FirstTeam = copyOf(order.FirstTeam);
    copy.Substitutes = copyOf(order.Substitutes);
    copy.Tactic = order.Tactic;

    for (const auto takers : {&Order::RightCornerList, &Order::LeftCornerList, &Order::RightFreekickList,
                              &Order::LeftFreekickList, &Order::PenaltyList})
        for (const FootballerPtr& taker : order.*takers) {
            const auto same = std::find_if(copy.FirstTeam.begin(), copy.FirstTeam.end(),
                                           [&](const auto& other) { return other->Number() == taker->Number(); });
            // A taker who is not in the first team is dropped from the list.
            if (same != copy.FirstTeam.end()) (copy.*takers).push_back(*same);
        }
    return copy;
}

}  // namespace

Generator::Generator(const std::string& configText, const std::string& triggersText,
                     const std::vector<std::pair<std::string, std::string>>& multsTexts)
    : _config(std::make_unique<Configuration>(configText, triggersText, multsTexts)) {}

// Defined here because the header only declares Configuration, and unique_ptr needs the complete
// type to delete it.
Generator::~Generator() = default;

// A gap in strength above LevelDiffToWin decides the winner beforehand. If the limit were 10, 80
// against 65 gives 15 and the home team has to win, while a gap of exactly 10 is still left to
// Autobalance.
std::shared_ptr<TimeRecord> Generator::generateAutobalancedTime(MatchOrder& matchOrder, TimeNumber timeNumber,
                                                                const Statistics* stats, bool isDebug) const {
    const int difference = matchOrder.OrderHome().RealBestEleven() - matchOrder.OrderGuest().RealBestEleven();
    if (std::abs(difference) > _config->LevelDiffToWin)
        return generateTimeWithWinner(matchOrder, {matchOrder.MatchType(), timeNumber, isDebug}, difference > 0, stats);

    // Only this branch calls generateTime itself. The one above reaches it through
    // generateWantedTime, so stamina is refreshed once either way.
    return generateTime(matchOrder, timeNumber,
                        [&] { return Autobalance::generate(*_config, matchOrder, timeNumber, stats, isDebug); });
}

std::shared_ptr<TimeRecord> Generator::generateTutorialTimeWithWinner(MatchOrder& matchOrder, TimeNumber timeNumber,
                                                                      bool teamHomeWin, const Statistics* stats,
                                                                      bool isDebug) const {
    return generateTimeWithWinner(matchOrder, {matchOrder.MatchType(), timeNumber, isDebug, true}, teamHomeWin, stats);
}

std::shared_ptr<TimeRecord> Generator::generateTutorialTimeWithDraw(MatchOrder& matchOrder, TimeNumber timeNumber,
                                                                    const Statistics* stats, bool isDebug) const {
    // Measures the score of the whole match, not of this time alone: 3:1 misses a draw by 2 goals.
    return generateWantedTime(
        matchOrder, {matchOrder.MatchType(), timeNumber, isDebug, true}, stats,
        [](const TimeRecord& record) { return std::abs(record.Stats.Scores.Home - record.Stats.Scores.Guest); });
}

std::shared_ptr<TimeRecord> Generator::generateTimeWithScores(MatchOrder& matchOrder, TimeNumber timeNumber,
                                                              const Scores& scores, const Statistics* stats) const {
    const auto losses = [](const Statistics& match) {
        return static_cast<int>(match.RedCardFootballers.size() + match.SeriousInjuredFootballers.size());
    };
    // The statistics run on through the match, so earlier losses are subtracted and only those of
    // this time count against an attempt.
    const int before = stats ? losses(*stats) : 0;
    // Each new loss weighs as much as a wrong goal. With 2:1 wanted, an attempt that ends 1:1 with
    // one new red card scores 1 + 0 + 1 = 2.
    const auto goalsMissing = [&](const TimeRecord& record) {
        const Scores& reached = record.Stats.Scores;
        return std::abs(reached.Home - scores.Home) + std::abs(reached.Guest - scores.Guest) + losses(record.Stats) -
               before;
    };
    const auto record =
        generateWantedTime(matchOrder, {matchOrder.MatchType(), timeNumber}, stats, goalsMissing, MAX_EXACT_ATTEMPTS);
    // The best attempt may still miss the score, so the statistics are given the wanted one in any
    // case.
    record->Stats.Scores = scores;
    return record;
}

std::shared_ptr<TimeRecord> Generator::generateTimeWithWinner(MatchOrder& matchOrder,
                                                              const GenerationParameters& parameters, bool teamHomeWin,
                                                              const Statistics* stats) const {
    // The first time may also end in a draw.
    const int wantedLead = parameters.TimeNumber == TimeNumber::FIRST_TIME ? 0 : 1;
    return generateWantedTime(matchOrder, parameters, stats, [=](const TimeRecord& record) {
        // In a tutorial it is the match that he wins, otherwise this time.
        const Scores before = stats && !record.IsTutorial() ? stats->Scores : Scores();
        const Scores& scores = record.Stats.Scores;
        const int homeLead = (scores.Home - before.Home) - (scores.Guest - before.Guest);
        // A larger win than needed counts as 0, not as better. Say the second time starts at 1:0
        // and ends at 1:1 outside a tutorial: homeLead is -1, so a home win misses by 2 and a
        // guest win by 0.
        return std::max(wantedLead - (teamHomeWin ? homeLead : -homeLead), 0);
    });
}

std::shared_ptr<TimeRecord> Generator::generateWantedTime(MatchOrder& matchOrder,
                                                          const GenerationParameters& parameters,
                                                          const Statistics* stats, const GoalsMissing& goalsMissing,
                                                          int attempts) const {
    return generateTime(matchOrder, parameters.TimeNumber, [&] {
        // Created inside the lambda, and so after generateTime has refreshed the stamina. All
        // attempts share this generator.
        TimeGenerator generator(*_config, matchOrder);
        std::shared_ptr<TimeRecord> best;
        std::string error;
        // Pairs compare by their first part first: a complete time that misses by 5 goals beats a
        // cut-off one that misses by none.
        const auto flaws = [&](const TimeRecord& record) { return std::pair(record.IsCutOff, goalsMissing(record)); };
        for (int i = 0; i < attempts && (!best || flaws(*best) > std::pair(false, 0)); ++i) {
            const auto record = generator.tryToGenerate(parameters, stats, error);
            // Strictly less, so among equals the earliest attempt stays.
            if (record && (!best || flaws(*record) < flaws(*best))) best = record;
        }
        // Reached only when no attempt gave a record. A flawed best one is returned without an
        // error, so callers cannot count on the wanted result.
        if (!best) throw std::runtime_error(error);
        return best;
    });
}

// Carries over the seed, not the present state of Random. The match type becomes PLAYOFF whatever
// the source has.
MatchOrder Generator::getSerializableMatchOrder(const MatchOrder& matchOrder) {
    return {copyOf(matchOrder.OrderHome()), copyOf(matchOrder.OrderGuest()), matchOrder.Seed(), false,
            MatchType::PLAYOFF};
}

int Generator::KeyFramesByRealSecond() const { return _config->CalcsPerRealSecond; }

// Needs an instance because the flight depends on the configured ball physics; getBallSpinBySpeed
// does without and is static.
std::vector<Coords3d> Generator::getBallTrajectory(const Coords3d& startCoords, const Coords3d& endCoords,
                                                   int iterations) const {
    return _config->ballPhysics.getTrajectoryByAir(startCoords, endCoords, iterations, true);
}

Coords3d Generator::getBallSpinBySpeed(const Coords3d& speed) { return BallPhysics::getBallSpinBySpeed(speed); }

}  // namespace engine
