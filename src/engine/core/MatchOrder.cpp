/*
 * Prepares and validates the input of one time. The constructor cleans both orders and consumes
 * the first draw of the random stream, so all later draws start from the second. Check is separate
 * and reads the footballers directly, so it relies on the empty places being gone.
 */
#include "engine/core/MatchOrder.h"

#include <algorithm>
#include <stdexcept>
#include <string>
#include <utility>

namespace engine {

void Order::Check() const {
    if (FirstTeam.size() < 7 || FirstTeam.size() > 11)
        throw std::runtime_error("Incorrect footballers count in first team: " + std::to_string(FirstTeam.size()));

    // Counts by the position on the field, not by the footballer's usual one, so an outfielder
    // placed at GK counts as goalkeeper.
    const auto goalkeepers = std::count_if(FirstTeam.begin(), FirstTeam.end(), [](const FootballerPtr& footballer) {
        return footballer->CurrentPositionOnField() == Positions::GK;
    });
    if (goalkeepers != 1)
        throw std::runtime_error("Incorrect goalkeepers count in first team: " + std::to_string(goalkeepers));

    if (BestEleven <= 0) throw std::runtime_error("Incorrect strength of the team: " + std::to_string(BestEleven));
}

MatchOrder::MatchOrder(Order orderHome, Order orderGuest, int32_t seed, bool importantMatch,
                       engine::MatchType matchType)
    : _orderHome(std::move(orderHome)), _orderGuest(std::move(orderGuest)), _random(seed), _matchType(matchType),
      _importantMatch(importantMatch) {
    // Must come before the loop below, which dereferences each entry of two of these lists.
    for (Order* order : {&_orderHome, &_orderGuest})
        for (const auto list : Order::LISTS) std::erase(order->*list, nullptr);

    for (Order* order : {&_orderHome, &_orderGuest})
        for (const auto* list : {&order->FirstTeam, &order->Substitutes})
            for (const FootballerPtr& footballer : *list) footballer->SetTeamType(order->TeamType);

    TeamBeginsMatch = _random.Next(2) == 1 ? TeamType::GUEST : TeamType::HOME;
}

}  // namespace engine
