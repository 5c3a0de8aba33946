#pragma once

#include "platform/scene/Component.h"
#include "protocol/Fwd.h"

namespace client {

// Watches the connection from the log-in on, and keeps the server's clock. A line that is gone, half a minute without
// the answer to a ping or to any other request, and a kick each end in a popup that starts the game anew.
class NetworkChecker : public Component {
public:
    void Awake() override;

    void StartCheck();
    void StopCheck();

private:
    Task KeepPinging();
    void OnPing(const common::PingResponse& answer);
    void OnKick(const common::KickEvent& kick);

    int _pingCounter = 0;  // Since the last answer.
};

}  // namespace client
