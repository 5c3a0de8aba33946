#pragma once

#include "engine/core/MatchOrder.h"

#include <string>
#include <string_view>

// For developers: the engine's whole input of a time, to look into a strange match later.
namespace client {

std::string WriteMatchOrder(const engine::MatchOrder& order);
engine::MatchOrder ReadMatchOrder(std::string_view bytes);  // Throws for bytes that are none.

// To MatchOrderSaves/FIRST_TIME.order and so on; the one before is kept as .old. A failure is only logged.
void SaveMatchOrder(const engine::MatchOrder& order, engine::TimeNumber time);

}  // namespace client
