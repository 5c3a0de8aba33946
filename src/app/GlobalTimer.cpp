#include "app/GlobalTimer.h"

#include <cmath>

namespace client {

Moment GlobalTimer::UnixTimeMs() const {
    return _serverTime + static_cast<Moment>(std::floor((_clock.RealNow() - _syncTime) * 1000));
}

int64_t GlobalTimer::UnixTimeS() const {
    const Moment time = UnixTimeMs();
    return time / 1000 - (time % 1000 < 0);
}

}  // namespace client
