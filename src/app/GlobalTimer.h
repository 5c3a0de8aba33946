#pragma once

#include "base/Date.h"
#include "platform/time/Clock.h"

namespace client {

// The server's time. All deadlines are the server's; the device's clock may be wrong, or be set while the game runs.
// Between two messages that tell the time, the frames' clock carries it on.
class GlobalTimer {
public:
    explicit GlobalTimer(const Clock& clock) : _clock(clock), _syncTime(clock.RealNow()) {}

    void SetServerTime(Moment time) {
        _serverTime = time;
        _syncTime = _clock.RealNow();
    }

    Moment UnixTimeMs() const;
    int64_t UnixTimeS() const;

private:
    const Clock& _clock;
    Moment _serverTime = Now();  // The device's time until the server tells its own.
    double _syncTime;
};

}  // namespace client
