#pragma once

#include "protocol/Fwd.h"

#include <cstdint>
#include <span>

namespace protocol {

// Where the records keep one resource. A new one needs its row here, and the game then carries it everywhere.
struct ResourceFields {
    vamra::ResourceType type;
    int64_t (*get)(const vamra::DetailedProfile&);
    void (*set)(vamra::DetailedProfile&, int64_t);
    vamra::Int64ValueAndDelta* (*inReward)(vamra::Reward&);  // nullptr: no quest gives it.
    int64_t (*askedFor)(const vamra::DebugResources&);       // nullptr: the console cannot give it as it is.
};
std::span<const ResourceFields> AllResources();
const ResourceFields* FieldsOf(vamra::ResourceType type);  // nullptr: no club keeps count of it.

// One without a row reads as 0, and setting it is logged as an error; of ultimate contracts no club keeps count.
int64_t GetResource(const vamra::DetailedProfile& details, vamra::ResourceType type);
void SetResource(vamra::DetailedProfile& details, vamra::ResourceType type, int64_t amount);

}  // namespace protocol
