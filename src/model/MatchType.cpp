/*
 * Supplies the pairs of name and value for MatchType.
 */
#include "model/MatchType.h"

#include "base/EnumNames.h"

namespace client {

std::span<const std::pair<std::string_view, MatchType>> Names(MatchType) { return base::EnumNames<MatchType, 16>(); }

}  // namespace client
