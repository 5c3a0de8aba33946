#include "match/PvPStates.h"

#include "base/Namespaces.h"
#include "protocol/Records.h"

#include <pvp.pb.h>

namespace client {

namespace {
bool IsTime(int state) { return state >= vamra::FIRST_TIME && state <= vamra::PENALTY; }

std::shared_ptr<vamra::Formation> FormationOf(const std::shared_ptr<vamra::MatchRestore>& restore,
                                              vamra::PvPState state, bool first) {
    for (vamra::TimeState& time : *restore->mutable_time_states()) {
        if (time.pvp_state() != state) continue;
        if (!(first ? time.has_first_formation() : time.has_second_formation())) return nullptr;
        return protocol::Part(restore, first ? time.mutable_first_formation() : time.mutable_second_formation());
    }
    return nullptr;
}
}  // namespace

vamra::PvPState ToPvPState(engine::TimeNumber time) {
    const int state = static_cast<int>(time) + 1;
    return IsTime(state) ? static_cast<vamra::PvPState>(state) : vamra::LINE_UP;
}

std::shared_ptr<vamra::Formation> PlayerFormationForPvPState(const std::shared_ptr<vamra::MatchRestore>& restore,
                                                             vamra::PvPState state, int64_t profileId) {
    return FormationOf(restore, state, restore->first_team().profile_id() == profileId);
}

std::shared_ptr<vamra::Formation> OpponentFormationForPvPState(const std::shared_ptr<vamra::MatchRestore>& restore,
                                                               vamra::PvPState state, int64_t profileId) {
    return FormationOf(restore, state, restore->first_team().profile_id() != profileId);
}

}  // namespace client
