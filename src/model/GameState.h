#pragma once

#include "model/VipRanks.h"
#include "protocol/Fwd.h"

#include <cstdint>
#include <memory>

namespace client {

// The player's side of the game. What he owns lies in the records that the server sent at login; the server tells each
// change, and nothing is ever reckoned here.
class GameState {
public:
    void InitFromProfile(const std::shared_ptr<vamra::Profile>& profile);

    // Takes the resources that an answer or news of the server brings, and tells the windows.
    void OnServerOkResponse(const protocol::Record& answer);
    void UpdateResource(const vamra::ResourceUpdate& update);
    int64_t GetResourceCount(vamra::ResourceType type) const;

    client::VipRanks VipRanks;

private:
    void AddManagerExperience(int64_t experience);
};

}  // namespace client
