/*
 * Runs a client and a game server in one thread and moves both by hand. Frame is the single step
 * beneath everything: the server works, the clock moves on, then the client has its frame. Settle
 * repeats it without time until nothing is under way, and most other calls settle before or after
 * their own work, so that each starts from a quiet game. The constructor puts its own clock and
 * log in place first, then builds the server and lastly the client, whose sockets lead to that
 * server.
 */
#include "rig/LocalGame.h"

#include "app/EventManager.h"
#include "app/connection/AuthManager.h"
#include "app/connection/SFSVamraConnection.h"
#include "app/connection/TovikSFSProtocol.h"
#include "app/text/Localization.h"
#include "base/Content.h"
#include "model/GameState.h"
#include "model/squad/PlayerTeam.h"
#include "platform/net/Web.h"
#include "platform/scene/Scenes.h"
#include "server/economy/Resources.h"
#include "server/link/Pages.h"
#include "server/link/ReplayReports.h"
#include "startup/Program.h"

namespace client {

namespace {
enum class Staging { EMPTY_SCENES, REAL_SCENES };

std::optional<std::string> PageAt(const LocalGame& game, const std::string& url, const std::string& form) {
    if (url.ends_with(server::REPLAY_REPORT_PATH)) return server::TakeReplayReport(game.Folder() / "server", form);
    // The search starts behind the "//", so it finds the slash that ends the host: with "//" at 5
    // and a host of 4 letters, that is 11. Without a question mark the length becomes huge and
    // substr takes all that is left.
    const size_t path = url.find('/', url.find("//") + 2);
    return server::Pages{1, 1, ContentPath("bundles")}.At(url.substr(path, url.find('?') - path));
}
}  // namespace

struct LocalGame::Client : Target {
    explicit Client(LocalGame& local, Staging scenes = Staging::EMPTY_SCENES) : program(local.Folder()) {
        if (scenes == Staging::EMPTY_SCENES) {
            static const Object emptyScene("empty", nullptr);
            Localization::InitWith(Language::English);
            world.Shared<Scenes>().SetSource([](const std::string&) -> const Object& { return emptyScene; });
        }
        world.Shared<Web>().SetSource(std::bind_front(PageAt, std::cref(local)));
        // Host and port are ignored: whatever the client dials, it reaches this game's server.
        world.Shared<Sockets>().SetSource([&local](const std::string&, uint16_t) { return local._server->Connect(); });
        Game::SetParameters(std::make_unique<tables::Parameters>(local.TableSource()));
        // A refusal that no listener takes would otherwise pass unnoticed; here it ends up among
        // the problems.
        Game::ServerEventSystem().OnUnheardError.Do(this, [&local](ServerCmd command, const SFSProtocolResponse& why) {
            local.problems.push_back(ToText(command) + " refused with " + ToText(why.Code) + ": " + why.Message);
        });
    }

    // A chain of events: the connection requests the login, joining the zone asks for a profile,
    // and the profile initialises the game. Init comes last, when all listeners are in place.
    // Nothing is finished on return; the frames of a Settle carry it through.
    void LogIn() {
        ServerEventSystem& server = Game::ServerEventSystem();
        EventManager::AddEventListener(InGameEvent::OnConnection, &connection, &SFSVamraConnection::RequestLogin);
        server.Add(ServerCmd::JoinZoneEvent, this, &Client::AskForProfile);
        server.Add({ServerCmd::GetProfile, ServerCmd::CreateProfile}, this, &Client::TakeProfile);
        connection.Init();
    }
    void AskForProfile(const vamra::SocialAccounts& accounts) {
        if (accounts.profile_exists())
            Game::ServerEventSystem().Request(ServerCmd::GetProfile);
        else
            Game::ServerEventSystem().Request(ServerCmd::CreateProfile,
                                              TovikSFSProtocol::GetAccountRequest(common::NONE));
    }
    void TakeProfile(const std::shared_ptr<vamra::Profile>& profile) {
        AuthManager::InitFromProfile(profile->account());
        if (!Game::InitializeProfile(profile)) throw std::runtime_error("the player belongs to another group");
    }

    Program program;
    // A reference into `program`, which must therefore be declared before it.
    World& world = program.world;
    SFSVamraConnection& connection = *Game::SFSVamraConnection;
};

// As a finished member this is destroyed even if LocalGame's constructor throws later. It is
// declared before the server and the client, so both are gone before the former log and clock
// return.
LocalGame::Surroundings::~Surroundings() {
    SetLogSink(std::move(log));
    SetTimeSource(std::move(time));
}

LocalGame::LocalGame(Options options) : _options(std::move(options)) {
    _former.time = SetTimeSource([this] { return Now(); });
    _former.log = SetLogSink([this](LogLevel level, std::string_view text) {
        log.push_back("[" + std::string(Name(level)) + "] " + std::string(text));
        if (level >= LogLevel::Error) problems.push_back(log.back());
    });
    _server = std::make_unique<LocalServer>(Folder() / "server", TableSource());
    _server->Game().admitsTesters = _options.tester;
    _server->Game().teachesNewClubs = _options.tutorial || _options.tables.contains("TutorialSteps");
    _client = std::make_unique<Client>(*this);
    if (_options.logIn) LogIn();
}

// Defined here because Client is a complete type only in this file, and unique_ptr needs that to
// delete it.
LocalGame::~LocalGame() = default;

tables::TableSource LocalGame::TableSource() const {
    // The function holds its own copy of the tables, so it does not depend on this object. A table
    // given in the options wins over the file of that name.
    return [own = _options.tables, files = tables::TablesIn(ContentPath("tables"))](const std::string& name) {
        return own.contains(name) ? own.at(name) : files(name);
    };
}

void LocalGame::LogIn() {
    LogOut();
    _client->LogIn();
    Settle();
    if (!Game::Inited()) throw std::runtime_error("no log-in: " + (problems.empty() ? log.back() : problems.back()));
    // A club that already has its name, as after a restart, is left alone.
    if (!_options.named || Club().squad().named()) return;
    PlayerTeam& team = Game::State().Team();
    team.GenerateTeam(team.Name, team.CountryID);
    Settle();
}

void LocalGame::LogOut() {
    _client->connection.Disconnect();
    Game::OnReinit();
    _server->Work();
}

void LocalGame::Restart() {
    // The old client must be gone before the new one is built; assigning alone would have both
    // alive for a while.
    _client.reset();
    _client = std::make_unique<Client>(*this);
    LogIn();
}

Program& LocalGame::NewWholeClient() {
    _client.reset();
    _client = std::make_unique<Client>(*this, Staging::REAL_SCENES);
    return _client->program;
}

void LocalGame::RestartServer() {
    _server->Restart();
    // The restart made a new server game, which knows nothing of these options, so they are set
    // again.
    _server->Game().admitsTesters = _options.tester;
    _server->Game().teachesNewClubs = _options.tutorial || _options.tables.contains("TutorialSteps");
    Settle();
}

// The server is first, so that the client hears within the frame what its time has brought.
void LocalGame::Frame(double seconds) {
    // A frame without time always lets the server work, even during a delay. After DelayAnswers(5)
    // at second 10, frames with time leave it idle until the clock shows 15.
    if (seconds == 0)
        _server->Work();
    else if (_seconds >= _serverRestsUntil)
        _server->Work(_seconds, answersTake);
    _seconds += seconds;
    // At most one PassTime per frame, however long: an Advance over two days brings a single one,
    // with the clock already at its new time.
    if (_seconds >= _lastServerSecond + 1) {
        _lastServerSecond = _seconds;
        _server->Game().PassTime();
    }
    _client->world.Frame(seconds);
}

void LocalGame::Settle() {
    constexpr int QUIET_FRAMES = 2;  // A listener may wait for the next frame before it asks.
    // Ends a delay set by DelayAnswers.
    _serverRestsUntil = 0;
    for (int frames = 0, quiet = 0; quiet < QUIET_FRAMES; ++frames) {
        if (frames == 1000) throw std::runtime_error("client and server never fall silent: " + log.back());
        Frame(0);
        // The quiet frames must follow each other; any traffic starts the count again.
        quiet = _server->IsQuiet() ? quiet + 1 : 0;
    }
}

void LocalGame::Run(double seconds, double frame) {
    RunUntil([] { return false; }, seconds, frame);
    Settle();
}

bool LocalGame::RunUntil(const std::function<bool()>& done, double seconds, double frame) {
    // Half a frame is taken off so that rounding errors add no extra one: 1 second in frames of
    // 0.1 ends at 0.95, after exactly ten.
    for (const double end = _seconds + seconds - frame / 2; !done() && _seconds < end;) Frame(frame);
    return done();
}

void LocalGame::Advance(double seconds) {
    // What was asked before is answered at the old time, not after the leap.
    Settle();
    Frame(seconds);
    Settle();
}

std::shared_ptr<protocol::Record> LocalGame::AskAny(ServerCmd command, const protocol::Record& data) {
    struct Listener : Target {
        void Take(const std::shared_ptr<protocol::Record>& record) {
            // An answer without data becomes an empty record, so that a null result is left to
            // mean that no answer came.
            answer = record ? record : std::make_shared<server::Empty>();
        }
        void TakeRefusal(const SFSProtocolResponse& response) { refusal = response; }
        std::shared_ptr<protocol::Record> answer;
        SFSProtocolResponse refusal;
    } listener;
    // Answers still under way are heard before the listener is added, or it could take an earlier
    // one for its own.
    Settle();
    Game::ServerEventSystem().Add(command, &listener, &Listener::Take, ServerEventPriority::Default,
                                  &Listener::TakeRefusal);
    if (!Game::ServerEventSystem().Request(command, data)) throw std::runtime_error(log.back());
    Settle();
    refusal = listener.refusal;
    return listener.answer;
}

std::string LocalGame::Scene() const { return _client->world.Shared<Scenes>().ActiveName(); }

const server::Club& LocalGame::Club() const { return _server->Player().club->club; }

void LocalGame::Change(const std::function<void(server::Request&)>& change) {
    Settle();
    _server->Game().Change(_server->Player(), change);
    Settle();
}

void LocalGame::Give(vamra::ResourceType resource, int64_t amount) {
    Change([&](server::Request& request) {
        vamra::ResourceUpdateList updates;
        server::Change(request, resource, amount, updates);
        // The same updates go to the client; without this it would learn of them only at its next
        // log-in.
        request.Push("update_resource_event", updates);
    });
}

}  // namespace client
