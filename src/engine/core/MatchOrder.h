#pragma once

#include "engine/core/Random.h"
#include "engine/units/Footballer.h"

#include <array>
#include <functional>
#include <vector>

namespace engine {

class TimeRecord;

struct Tactic {
    int GeneralTactic = 50;  // 0 defends, 100 attacks.
    engine::PassStyle PassStyle = engine::PassStyle::MID;
    engine::GameStyle GameStyle = engine::GameStyle::COMBO;
    bool Pressing = false;
};

// What one team brings to a time of the match.
struct Order {
    explicit Order(engine::TeamType teamType) : TeamType(teamType) {}

    // The team's power wherever the two are compared.
    int RealBestEleven() const { return BestEleven + TacticBonus; }

    void Check() const;  // Throws with what keeps the team from playing.

    engine::TeamType TeamType;
    int BestEleven = 0;  // Rating of the starting eleven. Skills are scaled by it, so it must be above 0.
    int TacticBonus = 0;
    int FormationMod = 0;
    std::vector<FootballerPtr> FirstTeam;  // 7 to 11, exactly one of them at GK.
    std::vector<FootballerPtr> Substitutes;
    engine::Tactic Tactic;

    // Who takes set pieces, the first choice first. Whoever is not on the pitch is passed over.
    std::vector<FootballerPtr> RightCornerList;
    std::vector<FootballerPtr> LeftCornerList;
    std::vector<FootballerPtr> RightFreekickList;
    std::vector<FootballerPtr> LeftFreekickList;
    std::vector<FootballerPtr> PenaltyList;

    static constexpr std::array LISTS{&Order::FirstTeam,      &Order::Substitutes,       &Order::RightCornerList,
                                      &Order::LeftCornerList, &Order::RightFreekickList, &Order::LeftFreekickList,
                                      &Order::PenaltyList};

    std::vector<Pair<FootballerPtr, FootballerPtr>> SubstitutionsInHalfTime;  // (off, on), before this time.
    double InjuryCoef = 1;
};

// The whole input of one time of a match, with the random stream that everything of it draws from.
// A copy continues the stream from where the original stands.
class MatchOrder {
public:
    // Drops empty places from the lists of the two orders, tells every footballer his team, and draws who begins.
    MatchOrder(Order orderHome, Order orderGuest, int32_t seed, bool importantMatch, engine::MatchType matchType);

    const Order& OrderHome() const { return _orderHome; }
    const Order& OrderGuest() const { return _orderGuest; }
    // For the bonuses of tactic and formation, which need both orders.
    Order& OrderHome() { return _orderHome; }
    Order& OrderGuest() { return _orderGuest; }
    engine::Random& Random() { return _random; }
    engine::MatchType MatchType() const { return _matchType; }
    int32_t Seed() const { return _random.Seed(); }
    bool ImportantMatch() const { return _importantMatch; }

    TeamType LeftTeam = TeamType::HOME;  // Who defends the left half in the first time and in extra time.
    TeamType TeamBeginsMatch;            // Who kicks off the match. Later times go by their statistics instead.
    // For those who measure: hears of each version of a time, chosen or not. nullptr: it ended in an error.
    std::function<void(const TimeRecord*)> OnVersionGenerated;

private:
    Order _orderHome;
    Order _orderGuest;
    engine::Random _random;
    engine::MatchType _matchType;
    bool _importantMatch;
};

}  // namespace engine
