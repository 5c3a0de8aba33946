#pragma once

#include "protocol/OrderedMap.h"

#include <team.pb.h>
#include <array>
#include <string>

// What client and server both do with the record of a lineup.
namespace protocol {

// CD for CD_2_3.
inline vamra::Position Primary(int position) { return static_cast<vamra::Position>(position & vamra::POS_MASK); }

// 2 for CD_2_3; 0 for somebody who has his position to himself.
inline int PlaceOn(int position) { return (position & vamra::NUMBER_MASK) >> 16; }

// CD_2_3 for (CD, 2, 3); the plain position for the only one there.
inline vamra::Position Shared(int primary, int place, int count) {
    return static_cast<vamra::Position>(count > 1 ? primary | place << 16 | count << 20 : primary);
}

// Counts off those who share a central position. They keep their order; a newcomer without a number comes first.
void NumberSharedPositions(vamra::Formation& lineup);

std::string FormationCode(const vamra::Formation& lineup);  // "4-4-2"; wingers count as midfield.

// From the field, the bench and the set pieces; substitutions stay.
void RemoveFromLineup(vamra::Formation& lineup, int footballerId);

// The takers of all five set pieces.
std::array<const google::protobuf::RepeatedField<int>*, 5> RoleLists(const vamra::TeamRoles& roles);
std::array<google::protobuf::RepeatedField<int>*, 5> RoleLists(vamra::TeamRoles& roles);

}  // namespace protocol
