#include "Match.h"

#include "base/Files.h"
#include "base/Hash.h"
#include "engine/config/TextParsing.h"
#include "engine/core/MatchOrderBytes.h"

#include <ctime>
#include <random>

namespace lab {
namespace {

using namespace engine;

double ThreadMilliseconds() {
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return double(time.tv_sec) * 1e3 + double(time.tv_nsec) / 1e6;
}

std::shared_ptr<TimeRecord> PlayTime(const Generator& generator, const MatchPlan& plan, MatchOrder& order,
                                     TimeNumber time, Match& match) {
    double begin = ThreadMilliseconds();
    order.OnVersionGenerated = [&](const TimeRecord* version) {
        const double now = ThreadMilliseconds();
        match.milliseconds.push_back(now - std::exchange(begin, now));
        match.scriptErrors += !version;
        match.ceilingHits += version && version->IsCutOff;
        if (version) match.mostFrames = std::max(match.mostFrames, int(version->Frames.size()));
    };
    const Statistics* before = match.times.empty() ? nullptr : &match.Stats();
    if (plan.mode == Mode::TUTORIAL_WIN)
        return generator.generateTutorialTimeWithWinner(order, time, true, before, plan.withTriggers);
    if (plan.mode == Mode::TUTORIAL_DRAW)
        return generator.generateTutorialTimeWithDraw(order, time, before, plan.withTriggers);
    return generator.generateAutobalancedTime(order, time, before, plan.withTriggers);
}

OutcomeProbabilities ChancesOf(const Order& home, const Order& guest) {
    return Autobalance::getOutcomeProbabilities(home.RealBestEleven(), guest.RealBestEleven(), TimeNumber::FIRST_TIME);
}

// The engine knows a footballer by his address: those who were booked or hurt before must be the same ones.
void TakeOverFootballers(Order& order, const TimeRecord& before) {
    const auto takeOver = [&](FootballerPtr& footballer) {
        for (const FootballerPtr& former : before.Cast)
            if (former != footballer && former->TeamType() == order.TeamType && former->Compare(*footballer)) {
                *former = *footballer;
                footballer = former;
            }
    };
    for (const auto list : Order::LISTS) std::ranges::for_each(order.*list, takeOver);
    for (auto& change : order.SubstitutionsInHalfTime) takeOver(change.First), takeOver(change.Second);
}

// The times before lie beside it: its score and who kicks off depend on them.
Match PlayStoredMatch(const Generator& generator, const MatchPlan& plan) {
    const auto last = readName<TimeNumber>(plan.order.stem().string());
    if (!last) throw std::runtime_error(plan.order.string() + " is not called after a time, such as FIRST_TIME.order");
    Match match;
    for (const auto& [name, time] : base::Names(TimeNumber())) {
        if (time > *last) break;
        const auto file = plan.order.parent_path() / (std::string(name) + ".order");
        MatchOrder order = readMatchOrder(base::ReadFile(file));
        if (match.times.empty())
            match.chances = ChancesOf(order.OrderHome(), order.OrderGuest());
        else
            for (Order* side : {&order.OrderHome(), &order.OrderGuest()})
                TakeOverFootballers(*side, *match.times.back());
        match.times.push_back(PlayTime(generator, plan, order, time, match));
    }
    return match;
}

template <class... Values>
void Append(std::string& bytes, const Values&... values) {
    (bytes.append(reinterpret_cast<const char*>(&values), sizeof values), ...);
}

void AppendUnit(std::string& bytes, const UnitInfo& unit) {
    Append(bytes, unit.Coords.X, unit.Coords.Y, unit.Sight.X, unit.Sight.Y, unit.Stamina, unit.State);
}

}  // namespace

Match PlayMatch(const Generator& generator, const MatchPlan& plan, int seed) {
    if (!plan.order.empty()) return PlayStoredMatch(generator, plan);
    Order home = MakeOrder(plan.home, TeamType::HOME, seed);
    Order guest = MakeOrder(plan.guest, TeamType::GUEST, seed);
    std::mt19937 seeds{uint32_t(seed)};
    Match match;
    match.chances = ChancesOf(home, guest);

    using enum TimeNumber;
    for (const TimeNumber time : {FIRST_TIME, SECOND_TIME, EXTRA_TIME, PENALTY_SHOOTOUT}) {
        if (time >= EXTRA_TIME && (plan.mode != Mode::CUP || match.Stats().Scores.Home != match.Stats().Scores.Guest))
            break;
        MatchOrder order(home, guest, int32_t(seeds()), false, MatchType::PLAYOFF);
        match.times.push_back(PlayTime(generator, plan, order, time, match));
        FollowTime(home, match.Stats());
        FollowTime(guest, match.Stats());
    }
    return match;
}

std::string Digest(const Match& match) {
    std::string bytes;
    for (const auto& time : match.times)
        for (const auto& frame : time->Frames) {
            for (const auto& [footballer, unit] : frame->FootballersInfo) {
                Append(bytes, footballer->FootballerId());
                AppendUnit(bytes, unit);
            }
            AppendUnit(bytes, frame->refereeInfo);
            for (const Coords3d& ball : frame->additionalBallCoords) Append(bytes, ball.X, ball.Y, ball.Z);
            Append(bytes, frame->currentGameSeconds, frame->scores.Home, frame->scores.Guest);
            for (const GameEventPtr& event : frame->GameEvents) Append(bytes, event->EventType);
        }
    return base::Sha256(bytes);
}

}  // namespace lab
