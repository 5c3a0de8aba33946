#pragma once

#include "protocol/Fwd.h"

#include <cstdint>

// Where a profile keeps each resource. One that it has no field for reads as 0 and cannot be set.
namespace protocol {

int64_t GetResource(const vamra::DetailedProfile& details, vamra::ResourceType type);
void SetResource(vamra::DetailedProfile& details, vamra::ResourceType type, int64_t amount);

}  // namespace protocol
