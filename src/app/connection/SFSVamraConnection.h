#pragma once

#include "app/connection/ServerCmd.h"
#include "platform/scene/Component.h"
#include "protocol/Fwd.h"

#include <deque>

namespace protocol {
class SocketObject;
}

namespace client {

class ServerClient;
struct ServerClientEvent;

// The one connection to the game server. Once a frame it hands what has come to the server event system, and tells how
// it fares by the in-game events OnConnection, OnConnectionError, OnConnectionLost, OnLogin and OnLoginError.
// It never connects again by itself: after a failure the game starts anew.
class SFSVamraConnection : public Component {
public:
    SFSVamraConnection();
    ~SFSVamraConnection() override;

    void ConnectionSetup(const std::string& host, uint16_t port);
    void Init();          // Connects.
    void RequestLogin();  // Once connected.
    void RequestLoginAs(const std::string& deviceId);
    const std::string& LoginRefusal() const { return _loginRefusal; }  // The text beside the code of OnLoginError.
    void Disconnect();

    bool IsConnected() const;
    std::string SessionToken() const;  // Empty unless connected.
    double LongestWait() const;        // Seconds since the oldest request that has no answer yet.

    void Awake() override;
    void Update() override;

private:
    bool Send(ServerCmd command, const protocol::Record& data);
    void Take(const ServerClientEvent& event);
    bool ConfirmUnlessRepeated(const protocol::SocketObject& response);

    std::string _serverIP, _loginRefusal;
    uint16_t _tcpServerPort = 0;
    std::unique_ptr<ServerClient> _client;
    std::map<std::string, double> _unanswered;  // Since when, by the command.
    std::deque<int64_t> _lastPushIDs;           // Outlasts connections: a push heard twice might be paid twice.
};

}  // namespace client
