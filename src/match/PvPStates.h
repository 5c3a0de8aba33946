#pragma once

#include "engine/core/Enumerations.h"
#include "protocol/Fwd.h"

#include <memory>

// The times of a match as the server counts them.
namespace client {

vamra::PvPState ToPvPState(engine::TimeNumber time);

// The lineups of a time, as parts of the record; nullptr when the server has not got them.
std::shared_ptr<vamra::Formation> PlayerFormationForPvPState(const std::shared_ptr<vamra::MatchRestore>& restore,
                                                             vamra::PvPState state, int64_t profileId);
std::shared_ptr<vamra::Formation> OpponentFormationForPvPState(const std::shared_ptr<vamra::MatchRestore>& restore,
                                                               vamra::PvPState state, int64_t profileId);

}  // namespace client
