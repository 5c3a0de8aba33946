#pragma once

#include "app/connection/ServerCmd.h"
#include "base/Event.h"
#include "protocol/Records.h"

#include <deque>
#include <functional>
#include <initializer_list>
#include <map>
#include <memory>
#include <optional>
#include <set>
#include <string>

namespace protocol {
class SocketObject;
}

namespace client {

// Listeners are called from High to Default, those of equal priority in the order in which they came. The managers of
// the game's state take High, so that windows find the state up to date.
enum class ServerEventPriority { High = 0, Low = 200, Default = 1000 };

// Why the server refused.
struct SFSProtocolResponse {
    int Code = 0;
    std::string Message;

    bool IsCodePvPDisabled() const;  // Matches are switched off for maintenance.
};

// The listeners of one command. What they take of the answer: nothing, the record (const vamra::Quests&), or the record
// to hold parts of it (const std::shared_ptr<vamra::Quests>&). Their sources must know the record's whole type.
class AnswerEvent : public EventCore {
public:
    template <class T, class M>
    bool Add(T* listener, M method, ServerEventPriority priority) {
        return Insert(listener, KeyOf(method), CallWith<T>(method), false, static_cast<int>(priority));
    }
    template <class T, class M>
    void Remove(T* listener, M method) {
        EventCore::Remove(listener, KeyOf(method));
    }
    void Raise(const std::shared_ptr<protocol::Record>& answer) const;

private:
    static const std::shared_ptr<protocol::Record>& AnswerOf(void* const* args);

    template <class T, class U>
    static Call CallWith(void (U::*method)()) {
        return CallOf<T>(method);
    }
    template <class T, class U, class R>
    static Call CallWith(void (U::*method)(const std::shared_ptr<R>&)) {
        return [method](Target& listener, void* const* args) {
            (static_cast<T&>(listener).*method)(std::dynamic_pointer_cast<R>(AnswerOf(args)));
        };
    }
    template <class T, class U, class R>
    static Call CallWith(void (U::*method)(const R&)) {
        return [method](Target& listener, void* const* args) {
            (static_cast<T&>(listener).*method)(dynamic_cast<const R&>(*AnswerOf(args)));
        };
    }
};

// Between the game's features and the server: brings requests on their way, and answers and news to whoever listens.
//
//   Game::ServerEventSystem().Add(ServerCmd::Training, this, &Squad::OnTraining, ServerEventPriority::High);
//   Game::ServerEventSystem().Request(ServerCmd::Training, protocol::Int32(player.id()));
class ServerEventSystem {
public:
    template <class T, class Ok>
    void Add(ServerCmd command, T* listener, Ok ok, ServerEventPriority priority = ServerEventPriority::Default) {
        if (!_listeners[command].ok.Add(listener, ok, priority)) WarnOfTwice(command, typeid(*listener));
    }
    // `error` takes const SFSProtocolResponse& or nothing. Where nobody hears an error, the game starts anew.
    template <class T, class Ok, class Error>
    void Add(ServerCmd command, T* listener, Ok ok, ServerEventPriority priority, Error error) {
        Add(command, listener, ok, priority);
        if (!_listeners[command].error.Add(listener, error)) WarnOfTwice(command, typeid(*listener));
    }
    template <class T, class Ok>
    void Add(std::initializer_list<ServerCmd> commands, T* listener, Ok ok,
             ServerEventPriority priority = ServerEventPriority::Default) {
        for (const ServerCmd command : commands) Add(command, listener, ok, priority);
    }

    template <class T, class Ok>
    void Remove(ServerCmd command, T* listener, Ok ok) {
        _listeners[command].ok.Remove(listener, ok);
    }
    template <class T, class Ok, class Error>
    void Remove(ServerCmd command, T* listener, Ok ok, Error error) {
        Remove(command, listener, ok);
        _listeners[command].error.Remove(listener, error);
    }
    void Remove(const Target* listener);  // From everything.

    // False when nothing was sent: there is no connection, or the last request of this command still waits for its
    // answer. Commands that queue wait for that answer instead.
    bool Request(ServerCmd command, const protocol::Record& data);
    bool Request(ServerCmd command);

    // What brings a request to the server; false without a connection.
    using Sender = std::function<bool(ServerCmd, const protocol::Record& data)>;
    void SetSender(Sender sender) { _sender = std::move(sender); }

    bool IsLocked(ServerCmd command) const { return _locked.contains(command); }

    // An answer is on its way that changes what the windows offer. Of commands that queue, the pressed button tells.
    bool IsClubChanging() const;
    // Whether what a press asks for may be gone, or have another price, once the server hears of it. A press that only
    // sends `queued` comes after its likes.
    bool IsTooEarly(std::optional<ServerCmd> queued = {}) const;

    // An answer or news as it comes from the connection: decoded by the command table and raised.
    void Receive(std::string_view wireName, const protocol::SocketObject& parameters);
    // A refusal that no listener takes. Its command stays locked: the game must start anew.
    Event<ServerCmd, const SFSProtocolResponse&> OnUnheardError;
    Event<> OnTooLate;  // In its place where the clock was faster than the request: the game goes on.

    // An answer or news of the server has come.
    void Raise(ServerCmd command, const std::shared_ptr<protocol::Record>& answer);
    void RaiseError(ServerCmd command, const SFSProtocolResponse& response);
    bool HasErrorListeners(ServerCmd command) const;
    Event<const protocol::Record&> OnAnswer;  // Before its listeners: the game's state takes the resources.

    void ClearAll();

private:
    struct Listeners {
        AnswerEvent ok;
        Event<const SFSProtocolResponse&> error;
    };
    static void WarnOfTwice(ServerCmd command, const std::type_info& listener);
    void Unlock(ServerCmd command);
    void Refuse(ServerCmd command, const SFSProtocolResponse& response);

    std::map<ServerCmd, Listeners> _listeners;
    std::set<ServerCmd> _locked;  // Sent and not answered yet.
    std::map<ServerCmd, std::deque<std::shared_ptr<const protocol::Record>>> _waiting;
    Sender _sender;
};

}  // namespace client
