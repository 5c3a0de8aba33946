#include "app/connection/NetworkChecker.h"

#include "app/Game.h"
#include "app/GlobalTimer.h"
#include "app/ReinitHandler.h"
#include "app/connection/SFSVamraConnection.h"
#include "app/connection/ServerEventSystem.h"
#include "app/connection/TovikSFSProtocol.h"

namespace client {

namespace {
constexpr double PING_SECONDS = 10;
constexpr int MOST_UNANSWERED_PINGS = 2;
constexpr double LONGEST_WAIT_SECONDS = 30;

const char* TextKeyOf(common::KickReason reason) {
    switch (reason) {
        case common::ANOTHER_SESSION_LOGIN:
            return "login_another_session";
        case common::BAN:
            return "ban";
        case common::INVALID_VERSION:
            return "version_error";
        case common::LOCK_FOR_MAINTENANCE:
            return "login_error";
        default:
            return "unknown_error";
    }
}
}  // namespace

const Registered<NetworkChecker> registeredNetworkChecker("NetworkChecker");

void NetworkChecker::Awake() { Game::NetworkChecker = this; }

void NetworkChecker::StartCheck() {
    StopCheck();
    Game::ServerEventSystem().Add(ServerCmd::Kick, this, &NetworkChecker::OnKick);
    Game::ServerEventSystem().Add(ServerCmd::Ping, this, &NetworkChecker::OnPing);
    _pingCounter = 0;
    StartTask(KeepPinging());
}

void NetworkChecker::StopCheck() {
    Game::ServerEventSystem().Remove(this);
    StopAllTasks();
}

// A server that answers pings but not a request would leave its screen waiting for ever.
Task NetworkChecker::KeepPinging() {
    SFSVamraConnection& connection = *Game::SFSVamraConnection;
    ServerEventSystem& server = Game::ServerEventSystem();
    while (connection.IsConnected() && _pingCounter <= MOST_UNANSWERED_PINGS &&
           connection.LongestWait() < LONGEST_WAIT_SECONDS) {
        if (!server.IsLocked(ServerCmd::Ping)) server.Request(ServerCmd::Ping, TovikSFSProtocol::GetTimestamp());
        ++_pingCounter;
        co_await RealSeconds(PING_SECONDS);
    }
    Log(LogLevel::Warning, "Reason of disconnected - lost connection");
    connection.Disconnect();
    Game::Reinit->ShowError("ping_error");
}

void NetworkChecker::OnPing(const common::PingResponse& answer) {
    _pingCounter = 0;
    if (const Moment time = answer.servertimestamp().value()) Game::Timer().SetServerTime(time);
}

void NetworkChecker::OnKick(const common::KickEvent& kick) {
    StopCheck();
    Game::SFSVamraConnection->Disconnect();
    Game::Reinit->ShowError(TextKeyOf(kick.reason()));
}

}  // namespace client
