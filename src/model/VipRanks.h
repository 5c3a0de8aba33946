#pragma once

#include "protocol/Fwd.h"

#include <cstdint>

namespace client {

// The club's VIP level, which follows from its points.
class VipRanks {
public:
    void InitFromProfile(const vamra::ClubInfo& club);
    void AddPoints(int64_t points);

    int Level() const { return _level; }
    int64_t Points() const { return _points; }
    int64_t ProgressEndValue() const { return _progressEnd; }  // The points of the next level, at the top of the last.
    float Progress() const;

private:
    void Update();

    int _level = 0;
    int64_t _points = 0, _progressEnd = 0;
};

}  // namespace client
