#include "app/connection/SFSVamraConnection.h"

#include "app/EventManager.h"
#include "app/Game.h"
#include "app/connection/AuthManager.h"
#include "app/connection/ServerClient.h"
#include "app/connection/ServerCmdHolder.h"
#include "app/connection/ServerEventSystem.h"
#include "app/connection/TovikSFSProtocol.h"
#include "base/Text.h"
#include "platform/net/Socket.h"
#include "platform/scene/World.h"
#include "protocol/Values.h"

#include <algorithm>

namespace client {

namespace {
constexpr size_t MAX_PUSH_ID_COUNT = 64;
constexpr auto ZONE_NAME = "vamra-lobby";

// A refusal reads "202_text".
int CodeOf(std::string_view refusal) {
    return static_cast<int>(ReadInteger(refusal.substr(0, refusal.find('_'))).value_or(common::ERROR));
}
}  // namespace

const Registered<SFSVamraConnection> registeredSFSVamraConnection("SFSVamraConnection");

SFSVamraConnection::SFSVamraConnection() = default;
SFSVamraConnection::~SFSVamraConnection() = default;

void SFSVamraConnection::Awake() {
    Game::SFSVamraConnection = this;
    Game::ServerEventSystem().SetSender([](ServerCmd command, const protocol::Record& data) {
        return Game::SFSVamraConnection && Game::SFSVamraConnection->Send(command, data);
    });
}

void SFSVamraConnection::ConnectionSetup(const std::string& host, uint16_t port) {
    _serverIP = host;
    _tcpServerPort = port;
}

void SFSVamraConnection::Init() {
    Log(LogLevel::Info, Format("Connecting to {0}:{1}", _serverIP, _tcpServerPort));
    World& world = GetWorld();
    _client = std::make_unique<ServerClient>(world.Shared<Sockets>().Open(_serverIP, _tcpServerPort), world.clock);
}

void SFSVamraConnection::RequestLogin() { RequestLoginAs(AuthManager::GetDeviceID()); }

void SFSVamraConnection::RequestLoginAs(const std::string& deviceId) {
    Log(LogLevel::Info, Format("ServerConnection.RequestLogin, zoneName {0}", ZONE_NAME));
    if (!IsConnected()) return;
    _client->Login(ZONE_NAME, TovikSFSProtocol::PackToSFS(TovikSFSProtocol::GetLoginRequest(SessionToken(), deviceId)));
}

void SFSVamraConnection::Disconnect() {
    Log(LogLevel::Info, "ServerConnection.Disconnect");
    _client.reset();
    _unanswered.clear();
}

bool SFSVamraConnection::IsConnected() const { return _client && _client->IsConnected(); }
std::string SFSVamraConnection::SessionToken() const { return _client ? _client->SessionToken() : std::string(); }

double SFSVamraConnection::LongestWait() const {
    double longest = 0;
    for (const auto& [command, since] : _unanswered) longest = std::max(longest, GetWorld().clock.RealNow() - since);
    return longest;
}

bool SFSVamraConnection::Send(ServerCmd command, const protocol::Record& data) {
    const CMDHolder* row = ServerCmdHolder::GetCmdData(command);
    if (!row) Log(LogLevel::Error, Format("Server Event:{0} is not found!", static_cast<int>(command)));
    if (!row || !IsConnected()) return false;
    if (row->RequestDataType != data.GetTypeName())
        Log(LogLevel::Error, Format("{0} is sent with {1}, but its row says otherwise", row->Cmd, data.GetTypeName()));
    _client->Request(row->Cmd, TovikSFSProtocol::PackToSFS(data));
    if (command != ServerCmd::ConfirmDelivery) _unanswered[row->Cmd] = GetWorld().clock.RealNow();
    return true;
}

void SFSVamraConnection::Update() {
    if (_client) _client->Receive();
    while (_client) {  // A listener may disconnect.
        const auto event = _client->NextEvent();
        if (!event) return;
        Take(*event);
    }
}

void SFSVamraConnection::Take(const ServerClientEvent& event) {
    using enum ServerClientEvent::Kind;
    switch (event.kind) {
        case CONNECTED:
            return EventManager::CallEvent(InGameEvent::OnConnection);
        case CONNECTION_FAILED:
            Log(LogLevel::Warning, "Connection failed: " + event.text);
            Disconnect();
            return EventManager::CallEvent(InGameEvent::OnConnectionError);
        case CONNECTION_LOST:
            Log(LogLevel::Warning, "ServerConnection.OnConnectionLost: " + event.text);
            Disconnect();
            return EventManager::CallEvent(InGameEvent::OnConnectionLost);
        case LOGGED_IN:
            return EventManager::CallEvent(InGameEvent::OnLogin);
        case LOGIN_FAILED:
            Log(LogLevel::Warning, "Login failed: " + event.text);
            _loginRefusal = event.text.substr(event.text.find('_') + 1);
            Disconnect();
            return EventManager::CallEvent(InGameEvent::OnLoginError, CodeOf(event.text));
        case RESPONSE:
            _unanswered.erase(event.text);
            if (ConfirmUnlessRepeated(event.parameters))
                Game::ServerEventSystem().Receive(event.text, event.parameters);
    }
}

// Before anything is decoded, or the server would repeat for ever what can never be read.
bool SFSVamraConnection::ConfirmUnlessRepeated(const protocol::SocketObject& response) {
    const int64_t id = response.Number("ack").value_or(0);
    if (id < 1) return true;
    if (std::ranges::count(_lastPushIDs, id)) {
        Log(LogLevel::Warning, Format("Push with id = {0} already processed!", id));
        return false;
    }
    Send(ServerCmd::ConfirmDelivery, protocol::Int64(id));
    _lastPushIDs.push_back(id);
    if (_lastPushIDs.size() > MAX_PUSH_ID_COUNT) _lastPushIDs.pop_front();
    return true;
}

}  // namespace client
