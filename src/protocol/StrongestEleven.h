#pragma once

#include <enum.pb.h>
#include <span>
#include <vector>

// The choice of an eleven by strength. Both sides must agree on it: its strength is what a club's strength means.
namespace protocol {

struct Candidate {
    vamra::Position position, combination;  // His own place, and a second one or UNDEFINED_POSITION.
    int strength;
};

// For each of them his place on the field, or UNDEFINED_POSITION. As many as possible stand on places of their own, and
// of all such elevens it is the strongest, in whatever formation of three to five defenders and one to three forwards
// that gives. Shared places are not numbered yet.
std::vector<vamra::Position> StrongestEleven(std::span<const Candidate> candidates);

}  // namespace protocol
