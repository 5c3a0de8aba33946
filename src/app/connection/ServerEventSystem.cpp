#include "app/connection/ServerEventSystem.h"

#include "app/Game.h"
#include "app/connection/ServerCmdHolder.h"
#include "base/Describe.h"
#include "base/Log.h"
#include "base/Text.h"
#include "protocol/StorageCodes.h"
#include "protocol/socket/SocketObject.h"

#include <google/protobuf/empty.pb.h>
#include <google/protobuf/message.h>
#include <algorithm>

namespace client {

namespace {

bool ChangesClub(ServerCmd command) { return ServerCmdHolder::GetCmdData(command)->ChangesClub; }
bool Queues(ServerCmd command) { return ServerCmdHolder::GetCmdData(command)->Queues; }

}  // namespace

bool SFSProtocolResponse::IsCodePvPDisabled() const { return Code == vamra::PVP_DISABLED; }

void AnswerEvent::Raise(const std::shared_ptr<protocol::Record>& answer) const {
    void* const args[] = {const_cast<std::shared_ptr<protocol::Record>*>(&answer)};
    EventCore::Raise(args);
}

const std::shared_ptr<protocol::Record>& AnswerEvent::AnswerOf(void* const* args) {
    return *static_cast<const std::shared_ptr<protocol::Record>*>(args[0]);
}

void ServerEventSystem::WarnOfTwice(ServerCmd command, const std::type_info& listener) {
    Log(LogLevel::Warning, "ServerEventSystem.Add WARNING - [" + ToText(command) + "] callbacks already contain [" +
                               TypeName(listener) + "]");
}

void ServerEventSystem::Remove(const Target* listener) {
    for (auto& [command, listeners] : _listeners) {
        listeners.ok.RemoveAll(listener);
        listeners.error.RemoveAll(listener);
    }
}

// Somebody may be called by one of these events just now: they stay, without listeners.
void ServerEventSystem::ClearAll() {
    for (auto& [command, listeners] : _listeners) {
        listeners.ok.Clear();
        listeners.error.Clear();
    }
    _locked.clear();
    _waiting.clear();
}

bool ServerEventSystem::Request(ServerCmd command) { return Request(command, google::protobuf::Empty()); }

bool ServerEventSystem::Request(ServerCmd command, const protocol::Record& data) {
    if (_locked.contains(command)) {
        if (!Queues(command)) {
            Log(LogLevel::Warning, "Server request " + ToText(command) + " not sent, its last answer is missing");
            return false;
        }
        const std::shared_ptr<protocol::Record> copy(data.New());
        copy->CopyFrom(data);
        _waiting[command].push_back(copy);
        return true;
    }
    _locked.insert(command);  // Before sending: the answer may come at once.
    if (!_sender || !_sender(command, data)) {
        Log(LogLevel::Warning, "Not connected, request " + ToText(command) + " not sent");
        _locked.erase(command);
        return false;
    }
    if (command != ServerCmd::Ping) Log(LogLevel::Info, "Server Request : [" + ToText(command) + "]");
    return true;
}

bool ServerEventSystem::IsClubChanging() const {
    return std::ranges::any_of(_locked, [](ServerCmd command) { return ChangesClub(command) && !Queues(command); });
}

bool ServerEventSystem::IsTooEarly(std::optional<ServerCmd> queued) const {
    const auto isAhead = [queued](ServerCmd command) { return command != queued && ChangesClub(command); };
    const auto isOvertaken = [](const auto& waiting) { return ServerCmdHolder::GetCmdData(waiting.first)->KeepsOrder; };
    return std::ranges::any_of(_locked, isAhead) || std::ranges::any_of(_waiting, isOvertaken);
}

void ServerEventSystem::Unlock(ServerCmd command) {
    _locked.erase(command);
    const auto waiting = _waiting.find(command);
    if (waiting == _waiting.end()) return;
    const auto next = waiting->second.front();
    waiting->second.pop_front();
    if (waiting->second.empty()) _waiting.erase(waiting);
    Request(command, *next);
}

void ServerEventSystem::Receive(std::string_view wireName, const protocol::SocketObject& parameters) {
    const CMDHolder* row = ServerCmdHolder::GetCmdData(wireName);
    if (!row) return Log(LogLevel::Warning, Format("Server response for unknown command - {0}", wireName));
    const ServerCmd command = row->CmdEnum;
    if (const int code = static_cast<int>(parameters.Number("c").value_or(0))) {
        const std::string* message = parameters.Text("m");
        return Refuse(command, {code, message ? *message : std::string()});
    }
    if (command != ServerCmd::Ping) Log(LogLevel::Info, row->Cmd + " Response OK");

    const auto answer = row->ResponseDataType.empty() ? nullptr : protocol::Create(row->ResponseDataType);
    const std::string* bytes = parameters.Data("b");
    if (!answer || !bytes || protocol::Decode(*bytes, *answer)) return Raise(command, answer);
    Log(LogLevel::Error, row->Cmd + " response cannot be read");
    if (IsLocked(command)) Refuse(command, {common::ERROR, "the answer cannot be read"});
}

void ServerEventSystem::Refuse(ServerCmd command, const SFSProtocolResponse& response) {
    Log(LogLevel::Info, ToText(command) + " Response error " + response.Message);
    if (response.Code != protocol::CANNOT_SAVE) {  // No feature could explain that, or go on after it.
        if (HasErrorListeners(command)) return RaiseError(command, response);
        if (response.Code != common::ERROR && ServerCmdHolder::GetCmdData(command)->Expires) {
            Unlock(command);
            return OnTooLate.Raise();
        }
    }
    Log(LogLevel::Warning, Format("unknown server error at {0}, response.Code {1}, response.Message {2}",
                                  ToText(command), response.Code, response.Message));
    OnUnheardError.Raise(command, response);
}

void ServerEventSystem::Raise(ServerCmd command, const std::shared_ptr<protocol::Record>& answer) {
    if (answer) OnAnswer.Raise(*answer);
    Unlock(command);
    _listeners[command].ok.Raise(answer);
}

void ServerEventSystem::RaiseError(ServerCmd command, const SFSProtocolResponse& response) {
    Unlock(command);
    _listeners[command].error.Raise(response);
}

bool ServerEventSystem::HasErrorListeners(ServerCmd command) const {
    const auto listeners = _listeners.find(command);
    return listeners != _listeners.end() && listeners->second.error.HasListeners();
}

}  // namespace client
