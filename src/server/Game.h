#pragma once

#include "protocol/socket/SocketObject.h"
#include "server/ClubStore.h"
#include "server/Commands.h"
#include "server/link/Faults.h"

#include <set>

namespace server {

// What goes back to a client, in this order.
struct Reply {
    std::string command;
    protocol::SocketObject parameters;
};

// One client that is connected.
class Session {
public:
    virtual ~Session() = default;
    virtual void Send(Reply reply) = 0;
    virtual void Close() = 0;  // Once what was sent is gone.
    virtual void Cut() = 0;    // At once.

    std::string token;                    // Proves that a password was made for this connection.
    StoredClub* club = nullptr;           // Once logged in with a club.
    std::vector<LinkedAccount> accounts;  // That the log-in named besides the device.
    bool loggedIn = false;
    bool hasProfile = false;  // Before that it could do nothing with a push.
};

// The game's rules as the server sees them: log-in, requests, the passing of time. One thread.
class Game {
public:
    Game(std::filesystem::path folder, const tables::Parameters& tables, Outlives saved = Outlives::POWER_CUT);

    // nullopt: welcome. Otherwise the refusal, "202_text".
    std::optional<std::string> Login(Session& session, const protocol::SocketObject& parameters);
    void Welcome(Session& session);  // Once the client knows that it is logged in.
    void Answer(Session& session, const std::string& command, const protocol::SocketObject& parameters);
    void Leave(Session& session);
    void PassTime();  // Once a second.

    int64_t Now() const;  // Milliseconds since 1970, UTC.
    void Advance(int64_t milliseconds) { _ahead += milliseconds; }

    // Changes a player's club like a request of his, and sends the pushes. What throws is undone.
    void Change(Session& session, const std::function<void(Request&)>& change);

    void WhileSaving(std::function<void()> work) { _clubs.whileSaving = std::move(work); }

    Faults faults;
    bool admitsTesters = false;    // Each log-in gives the tester's permission, or else takes it away.
    bool teachesNewClubs = false;  // Or else they are founded past the tutorial and its helps.
    std::function<tables::TableSource(const std::string& group)> groupTables;  // Without it all play by the same.

private:
    void Work(Session& session, const std::string& command, const std::string& bytes);
    void CatchUp(Session& session);
    StoredClub& CreateClub();
    StoredClub& LinkedClub(const Session& session, const std::string& bytes);
    void Enter(Session& session, StoredClub* club);
    void SendPushes(Session& session, const Request& request, bool twice = false);
    void Run(const std::vector<Commands::Step>& steps, Request& request);
    void Kick(Session& session, common::KickReason reason);
    const tables::Parameters& TablesFor(const Club& club);

    const tables::Parameters& _tables;
    std::map<std::string, tables::Parameters> _groupTables;
    ClubStore _clubs;
    const Commands _commands;
    std::set<Session*> _sessions;
    int64_t _ahead = 0;
};

}  // namespace server
