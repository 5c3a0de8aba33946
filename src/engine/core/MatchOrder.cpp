#include "engine/core/MatchOrder.h"

#include <utility>

namespace engine {

MatchOrder::MatchOrder(Order orderHome, Order orderGuest, int32_t seed, bool importantMatch,
                       engine::MatchType matchType)
    : _orderHome(std::move(orderHome)), _orderGuest(std::move(orderGuest)), _random(seed), _matchType(matchType),
      _importantMatch(importantMatch) {
    for (Order* order : {&_orderHome, &_orderGuest})
        for (const auto* list : {&order->FirstTeam, &order->Substitutes})
            for (const FootballerPtr& footballer : *list) footballer->SetTeamType(order->TeamType);

    TeamBeginsMatch = _random.Next(2) == 1 ? TeamType::GUEST : TeamType::HOME;
}

}  // namespace engine
