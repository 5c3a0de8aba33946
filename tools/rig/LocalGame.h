#pragma once

#include "app/Game.h"
#include "app/connection/ServerEventSystem.h"
#include "base/Date.h"
#include "protocol/Values.h"
#include "rig/LocalServer.h"
#include "rig/TemporaryFolder.h"

#include <pvp.pb.h>
#include <tournament.pb.h>
#include <functional>
#include <string>
#include <vector>

namespace client {

class Program;

// The client's managers and the game server in one thread, joined by the real bytes and without a socket, on a clock
// that moves only when told to. The same calls give the same game. What goes wrong here throws std::runtime_error.
//
//   LocalGame game;  // A new club, logged in.
//   Game::State().Team().Train(footballer);
//   game.Settle();
//   game.Advance(2 * LocalGame::DAY);
//   game.Restart();
class LocalGame {
public:
    static constexpr double MINUTE = 60, HOUR = 60 * MINUTE, DAY = 24 * HOUR;

    struct Options {
        Moment start = FromUtc({2026, 3, 2, 12});        // A Monday. It also decides a new club's luck.
        std::map<std::string, std::string> tables = {};  // JSON in place of these files of content/tables.
        bool tester = false;
        bool logIn = true;
        bool named = true;      // A new club takes the name that the server made up; without one it has no squad.
        bool tutorial = false;  // A new club is past it, unless it asks for it here or has a table of its own for it.
    };
    LocalGame() : LocalGame(Options()) {}
    explicit LocalGame(Options options);
    ~LocalGame();

    void LogIn();          // The first one founds the club.
    void LogOut();         // As at a re-initialisation: the line is cut, the client forgets the player.
    void Restart();        // The client is killed, started again and logs in. Nothing of the old one may be kept.
    void RestartServer();  // From its files. The client's line is cut.

    // In place of the client, one with its real scenes that has not begun its start-up yet. Restart() goes back.
    Program& NewWholeClient();

    void Frame(double seconds);
    void DelayAnswers(double seconds) { _serverRestsUntil = _seconds + seconds; }  // Until then or the next settling.
    double answersTake = 0;  // Seconds, always; settling waits for none.
    bool IsQuiet() const { return _server->IsQuiet(); }
    void Settle();  // Frames without time, until all that was sent is answered and heard.
    void Run(double seconds, double frame = 0.1);  // Frames on both sides; then it settles.
    bool RunUntil(const std::function<bool()>& done, double seconds = 10, double frame = 0.1);
    void Advance(double seconds);  // One long frame, in no time. Also while logged out.
    void ShiftClock(double seconds) { _options.start += static_cast<Moment>(seconds * 1000); }  // Also backwards.
    Moment Now() const { return _options.start + static_cast<Moment>(_seconds * 1000 + 0.5); }

    // Requests and settles. Nothing when it was refused: see `refusal`. All other listeners hear the answer too.
    template <class Answer = protocol::Record>
    std::shared_ptr<Answer> Ask(ServerCmd command, const protocol::Record& data = server::Empty()) {
        return std::dynamic_pointer_cast<Answer>(AskAny(command, data));
    }
    SFSProtocolResponse refusal;  // Of the last Ask; its Code is 0 when there was none.

    // The last one that was loaded. All are empty here, so nothing follows from it: "Reinit" only tells that the client
    // would start anew.
    std::string Scene() const;

    // The server's side. Change saves the club and delivers what it pushes; of the rest the client learns at its next
    // log-in. Both need a player who is logged in.
    const server::Club& Club() const;
    void Change(const std::function<void(server::Request&)>& change);
    void Give(vamra::ResourceType resource, int64_t amount);  // On both sides.
    server::Faults& Faults() { return _server->Game().faults; }
    const tables::Parameters& Tables() const { return _server->Tables(); }

    std::vector<std::string> log;       // Of both sides.
    std::vector<std::string> problems;  // Logged errors and exceptions, and refusals that would restart the client.
    std::filesystem::path Folder() const { return _folder.Path(); }  // For files that go with this game.

private:
    struct Client;
    std::shared_ptr<protocol::Record> AskAny(ServerCmd command, const protocol::Record& data);
    tables::TableSource TableSource() const;

    Options _options;
    double _seconds = 0, _lastServerSecond = 0, _serverRestsUntil = 0;
    TemporaryFolder _folder;
    struct Surroundings {  // Put back even when the constructor throws.
        ~Surroundings();
        LogSink log;
        TimeSource time;
    } _former;
    std::unique_ptr<LocalServer> _server;
    std::unique_ptr<Client> _client;
};

}  // namespace client
