#include "app/connection/NextAnswer.h"
#include "app/connection/SFSVamraConnection.h"
#include "base/Files.h"
#include "model/GameState.h"
#include "platform/scene/Application.h"
#include "rig/HeadlessClient.h"
#include "rig/ServerProcess.h"
#include "rig/TemporaryFolder.h"
#include "ui/windows/WindowsManager.h"

#include <fcntl.h>
#include <gmock/gmock.h>
#include <netinet/in.h>
#include <unistd.h>
#include <csignal>
#include <fstream>

// Whatever happens to files and server, the next start reaches the same club, or the player reads why not.
namespace client {
namespace {

namespace fs = std::filesystem;

class KeptClub : public testing::Test {
protected:
    // The folder stays the same, so the new client finds whatever the last one saved.
    void StartClient() {
        client.reset();
        client.emplace(folder.Path());
    }
    // Another name for `clubs` gives the same client a server with other clubs, which is how a key
    // can meet a server that does not know it.
    void Start(const std::string& clubs = "server") {
        server.reset();
        server.emplace(folder.Path() / clubs);
        StartClient();
    }
    // Login is asked for before Main, so after a popup the client has to go through the log-in
    // again.
    bool ReachesMain() { return client->RunUntilScene("Login") && client->RunUntilScene("Main"); }
    bool Retries() {
        client->ConfirmPopup();
        return ReachesMain();
    }

    // Only sends the request. Play waits for the answer, while a test that expects a popup must
    // not.
    static void AskForMoney() {
        vamra::ExchangeBoosters exchange;
        exchange.set_type(vamra::MONEY);
        exchange.set_currency(10);
        Game::ServerEventSystem().Request(ServerCmd::ExchangeBoosters, exchange);
    }
    void Play() {
        // Listens before the request is sent, so that the answer cannot be missed.
        NextAnswer answer(ServerCmd::ExchangeBoosters);
        AskForMoney();
        ASSERT_TRUE(client->RunUntil([&] { return answer.hasCome; }));
    }
    // The login tells whether it is the same club, the money whether its latest state was kept.
    static std::pair<std::string, int64_t> Club() {
        return {Game::Profile()->account().login(), Game::State().GetResourceCount(vamra::MONEY)};
    }
    static std::string PopupText() { return Game::WindowsManager().GetPersistentPopup()->UiText().GetText(); }
    static void PressOtherButton() {
        // The cast to a reference throws if the popup is of another kind, so a wrong window fails
        // the test here.
        dynamic_cast<PopupDialogWindow&>(*Game::WindowsManager().GetPersistentPopup()).LeftButton().Press();
    }

    // Even for root, who may read and write any file.
    static void Block(const fs::path& file) {
        fs::remove(file);
        // A directory cannot be opened for writing as a file, whatever the rights. The file has to
        // be removed first, since create_directory does not replace one.
        fs::create_directory(file);
    }

    // The order of these members matters: the client is destroyed first, then the server, and the
    // folder under both of them last.
    TemporaryFolder folder;
    std::optional<ServerProcess> server;
    std::optional<HeadlessClient> client;
};

// The parameter is a path below the test's folder: the first two files belong to the server, the
// others lie in the client's own folder.
class DamagedFile : public KeptClub, public testing::WithParamInterface<const char*> {};
INSTANTIATE_TEST_SUITE_P(, DamagedFile,
                         testing::Values("server/1.club", "server/1.club.copy", "preferences.json", "keyChainStore.dat",
                                         "Replays/replaysInfo.json"));

TEST_P(DamagedFile, CostsNothingOfTheClub) {
    const fs::path file = folder.Path() / GetParam();
    // Turns a change of bytes into a damage that can be done later. `change` is captured by copy
    // because, as a parameter, it is gone by then; `file` lives as long as the test.
    const auto rewrite = [&](void (*change)(std::string&)) {
        return [&file, change] {
            std::string bytes = ReadFile(file);
            change(bytes);
            ReplaceFile(file, bytes, Outlives::PROCESS);
        };
    };
    // The flipped bit is in the byte where the login begins, but never beyond the middle. With
    // 1000 bytes and the login at 40, byte 40 is changed; without a login, find returns npos and
    // byte 500 is. Club can still be asked there, because only the server has been killed and the
    // client lives on.
    const std::pair<const char*, std::function<void()>> damages[] = {
        {"a byte cut off", rewrite([](std::string& bytes) { bytes.pop_back(); })},
        {"empty", rewrite([](std::string& bytes) { bytes.clear(); })},
        {"zeroed", rewrite([](std::string& bytes) { bytes.assign(bytes.size(), 0); })},
        {"a bit flipped, in the key if it is there",
         rewrite([](std::string& bytes) { bytes[std::min(bytes.find(Club().first), bytes.size() / 2)] ^= 1; })},
        {"gone", [&] { fs::remove(file); }},
        {"unreadable", [&] { Block(file); }},
    };
    Start();
    ASSERT_TRUE(ReachesMain());
    // Each round goes on with the club that the last one brought back. Money is bought first, so
    // that a return to an older state shows in the comparison.
    for (const auto& [name, damage] : damages) {
        Play();
        const auto club = Club();
        server->Kill();
        damage();
        Start();
        ASSERT_TRUE(ReachesMain()) << name << testing::PrintToString(client->log);
        EXPECT_EQ(Club(), club) << name;
    }
    // A second club file would mean that a new club was founded somewhere on the way.
    EXPECT_FALSE(exists(folder.Path() / "server/2.club"));
}

TEST_F(KeptClub, WaitsForAGoodFileWhenTheCopyIsDamagedToo) {
    const fs::path file = folder.Path() / "server/1.club";
    Start();
    ASSERT_TRUE(ReachesMain());
    const auto club = Club();
    server->Kill();
    const std::string good = ReadFile(file);
    for (const fs::path& damaged : {file, fs::path(file.string() + ".copy")}) ReplaceFile(damaged, "x");
    Start();
    ASSERT_EQ(client->RunUntilPopup(), "club_damaged");
    EXPECT_THAT(PopupText(), testing::HasSubstr(file.string()));

    // Only the club's file is put back; the copy stays damaged. The same client and server must
    // get on from here without a new start.
    ReplaceFile(file, good);
    ASSERT_TRUE(Retries());
    EXPECT_EQ(Club(), club);
}

TEST_F(KeptClub, IsFoundAgainAfterAClubInAnotherFolder) {
    Start();
    ASSERT_TRUE(ReachesMain());
    const auto first = Club();
    Start("elsewhere");
    // The client still holds the key of the first club, which this server does not have. It must
    // ask before founding another, and the other button agrees to that.
    ASSERT_EQ(client->RunUntilPopup(), "club_missing");
    PressOtherButton();
    ASSERT_TRUE(ReachesMain());
    const auto second = Club();
    EXPECT_NE(second, first);

    // Going back to either server must find its club without a popup, so the client has to keep
    // both keys.
    for (const auto& [clubs, club] : {std::pair("server", first), std::pair("elsewhere", second)}) {
        Start(clubs);
        ASSERT_TRUE(ReachesMain());
        EXPECT_EQ(Club(), club);
    }
}

TEST_F(KeptClub, IsFoundAgainIfItWasPlayedOnWithoutItsFolder) {
    Start();
    ASSERT_TRUE(ReachesMain());
    // Client and server are both still running when their files vanish. What is played afterwards
    // must put enough back on disk for the next start.
    fs::remove_all(folder.Path());
    Play();
    const auto club = Club();
    Start();
    ASSERT_TRUE(ReachesMain());
    EXPECT_EQ(Club(), club);
}

TEST_F(KeptClub, IsNotMissedAfterItsFolderWasDeleted) {
    Start();
    ASSERT_TRUE(ReachesMain());
    fs::remove_all(folder.Path());
    fs::create_directory(folder.Path());  // As the reminders do at the end.
    // The client ends while the emptied folder is there, and before the server is replaced.
    // Nothing was played since, so only reaching Main is asked for, not the old club.
    client.reset();
    Start();
    EXPECT_TRUE(ReachesMain());
}

TEST_F(KeptClub, IsNotReplacedUnaskedWhenBothPlacesOfItsKeyAreDamaged) {
    Start();
    ASSERT_TRUE(ReachesMain());
    client.reset();
    // The key lies in two places: one is made unreadable here and the other removed. Either one
    // alone would still lead to the club, as the damaged files above show. The server keeps
    // running, so only the client's side is at fault.
    ReplaceFile(folder.Path() / "keyChainStore.dat", "x");
    fs::remove(folder.Path() / "preferences.json");
    StartClient();
    ASSERT_EQ(client->RunUntilPopup(), "key_damaged");
    EXPECT_THAT(PopupText(), testing::HasSubstr("keyChainStore.dat"));
    EXPECT_FALSE(exists(folder.Path() / "server/2.club"));
}

TEST_F(KeptClub, IsNotFoundedWhereItsKeyCannotBeWritten) {
    server.emplace(folder.Path() / "server");
    // A plain file stands where the client's folder would need a parent directory, so that folder
    // cannot be created.
    ReplaceFile(folder.Path() / "a file", "");
    client.emplace(folder.Path() / "a file/player");
    ASSERT_EQ(client->RunUntilPopup(), "cannot_save");
    EXPECT_FALSE(exists(folder.Path() / "server/1.club"));
}

TEST_F(KeptClub, NamesTheFileThatCannotBeSaved) {
    const fs::path file = folder.Path() / "server/1.club";
    Start();
    ASSERT_TRUE(ReachesMain());
    // Taken before the purchase that cannot be saved. After the retry the money must be the same
    // as here: what was not written does not count.
    const auto club = Club();
    Block(file);
    AskForMoney();
    ASSERT_EQ(client->RunUntilPopup(), "cannot_save");
    EXPECT_THAT(PopupText(), testing::HasSubstr(file.string()));
    fs::remove(file);
    ASSERT_TRUE(Retries());
    EXPECT_EQ(Club(), club);
}

// The server as ./run starts it. Its game only tells what it was given, and the test's next client takes that over.
class KeptServer {
public:
    explicit KeptServer(const fs::path& clubs) {
        // The exec makes the keeper take the place of the shell that popen starts, so $PPID in the
        // inner shell is the keeper. $$ is the inner shell itself, and stays valid when sleep
        // takes it over.
        const std::string command =
            "exec " + fs::read_symlink("/proc/self/exe").replace_filename("tovik-server").string() + " --folder " +
            clubs.string() + " -- sh -c 'echo $PPID $$ $TOVIK_SERVER $TOVIK_LIFELINE; exec sleep 60'";
        _output = popen(command.c_str(), "r");
        int pipe = 0;
        if (std::fscanf(_output, "%d %d 127.0.0.1:%d %d", &keeper, &_game, &port, &pipe) != 4)
            throw std::runtime_error("the server started no game");
        // The descriptor number holds only inside the game's process, so the pipe is opened anew
        // through /proc. Without O_NONBLOCK the open could wait for a writer.
        _lifeline = open(Format("/proc/{0}/fd/{1}", _game, pipe).c_str(), O_RDONLY | O_NONBLOCK);
        // Overwrites what an earlier server has set, so the next client goes to the server that
        // was built last.
        setenv("TOVIK_SERVER", Format("127.0.0.1:{0}", port).c_str(), 1);
        setenv("TOVIK_LIFELINE", ToText(_lifeline).c_str(), 1);
    }
    ~KeptServer() {
        // pclose waits for the keeper to end, so the game goes first instead of sleeping out its
        // 60 seconds.
        EndGame();
        pclose(_output);
        close(_lifeline);
    }

    void EndGame() const { kill(_game, SIGKILL); }

    // false: there is none just now.
    bool SignalServingProcess(int signal) const {
        // Looks for the child of the keeper that is not the game. Zombies are passed over, being
        // dead but not yet collected. Entries of /proc that are no process have no such file to
        // read, so their parent stays 0 and matches nothing.
        for (const auto& process : fs::directory_iterator("/proc")) {
            pid_t id = 0, parent = 0;
            std::string name, state;
            std::ifstream(process.path() / "stat") >> id >> name >> state >> parent;
            if (parent == keeper && id != _game && state != "Z") return kill(id, signal) == 0;
        }
        return false;
    }

    pid_t keeper = 0;
    int port = 0;

private:
    FILE* _output;
    pid_t _game = 0;
    int _lifeline = -1;
};

TEST_F(KeptClub, AKilledServerComesBackUnderTheRunningGame) {
    const KeptServer kept(folder.Path() / "server");
    StartClient();
    ASSERT_TRUE(ReachesMain());
    Play();
    const auto club = Club();
    ASSERT_TRUE(kept.SignalServingProcess(SIGKILL));
    ASSERT_EQ(client->RunUntilPopup(50), "ping_error");
    ASSERT_TRUE(Retries());
    EXPECT_EQ(Club(), club);

    // The condition itself does the killing: each time it is asked, it kills the serving process
    // if there is one. The popup is looked at only when there was none to kill, so the wait ends
    // once the keeper has stopped bringing servers back.
    client->RunUntil(
        [&] { return !kept.SignalServingProcess(SIGKILL) && Game::WindowsManager().GetPersistentPopup(); });
    EXPECT_EQ(client->RunUntilPopup(), "server_ended") << "it keeps dying";
}

TEST_F(KeptClub, AServerThatHangsIsReplacedUnderTheRunningGame) {
    const KeptServer kept(folder.Path() / "server");
    StartClient();
    ASSERT_TRUE(ReachesMain());
    const auto club = Club();
    // A stopped process keeps its sockets open, so unlike after a kill nothing closes the
    // connection. Only the missing answers can tell the client.
    ASSERT_TRUE(kept.SignalServingProcess(SIGSTOP));
    ASSERT_TRUE(client->RunUntil([] { return !Game::SFSVamraConnection->IsConnected(); }));
    ASSERT_EQ(client->RunUntilPopup(50), "ping_error");
    ASSERT_TRUE(Retries());
    EXPECT_EQ(Club(), club);
}

TEST_F(KeptClub, WhatHangsOnBehindAnEndedGameLocksNobodyOut) {
    const KeptServer first(folder.Path() / "server");
    StartClient();
    ASSERT_TRUE(ReachesMain());
    const auto club = Club();
    // Both processes are stopped before the game is killed, so neither can react to its end. They
    // stay behind with the folder, which the second server must get into all the same.
    first.SignalServingProcess(SIGSTOP);
    kill(first.keeper, SIGSTOP);
    first.EndGame();
    client.reset();

    const KeptServer second(folder.Path() / "server");
    StartClient();
    ASSERT_TRUE(ReachesMain()) << testing::PrintToString(client->log);
    EXPECT_EQ(Club(), club);
}

TEST_F(KeptClub, WithoutItsKeeperTheGameEndsAndNobodyGetsThePort) {
    const KeptServer kept(folder.Path() / "server");
    StartClient();
    ASSERT_TRUE(ReachesMain());
    kill(kept.keeper, SIGKILL);
    ASSERT_EQ(client->RunUntilPopup(), "server_ended");

    const sockaddr_in address{AF_INET, htons(static_cast<uint16_t>(kept.port)), {htonl(INADDR_LOOPBACK)}, {}};
    const int impostor = socket(AF_INET, SOCK_STREAM, 0), yes = 1;
    // Keeps bind from being refused merely for closed connections in TIME_WAIT, so that a failure
    // speaks for a port that is still held.
    setsockopt(impostor, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof yes);
    EXPECT_NE(bind(impostor, reinterpret_cast<const sockaddr*>(&address), sizeof address), 0);
    close(impostor);

    // With its keeper gone there is nothing to retry: confirming this popup must quit the program.
    client->ConfirmPopup();
    EXPECT_TRUE(client->RunUntil([] { return Game::World().Shared<Application>().Quits(); }, 2));
}

TEST_F(KeptClub, ASecondCopyOfTheGameSaysSo) {
    // This server already has the folder when the second is started on it, so the client that asks
    // the second must be told why it cannot play.
    server.emplace(folder.Path() / "server");
    const KeptServer second(folder.Path() / "server");
    StartClient();
    EXPECT_EQ(client->RunUntilPopup(), "running_already");
}

}  // namespace
}  // namespace client
