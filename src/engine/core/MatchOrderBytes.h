#pragma once

#include "engine/core/MatchOrder.h"

#include <string>
#include <string_view>

namespace engine {

// The whole input of a time, to look into a strange match later.
std::string writeMatchOrder(const MatchOrder& order);
MatchOrder readMatchOrder(std::string_view bytes);  // Throws for bytes that are none.

}  // namespace engine
