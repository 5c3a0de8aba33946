/*
 * Starts the game as one child and the server as another, and stands between them until the game
 * ends. A server that dies or falls silent is replaced, until too many in a row were short-lived;
 * then the game is told through a pipe. Signals stay blocked in this process and are fetched one
 * by one in WaitForEndOf, so no handler runs at an odd moment.
 */
#include "server/link/Keeper.h"

#include "base/Log.h"
#include "base/Namespaces.h"
#include "server/link/Door.h"

#include <fcntl.h>
#include <spawn.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>
#include <chrono>
#include <csignal>
#include <cstring>
#include <thread>

extern char** environ;

namespace server {

namespace {
constexpr int LONGEST_SILENCE = 10;                              // Seconds.
constexpr int MOST_SHORT_LIVES = 5;                              // In a row.
// A server that hangs at once is killed after about 10 seconds, which is below these 15.
constexpr std::chrono::seconds SHORT_LIFE{LONGEST_SILENCE + 5};  // So one that hangs from its start counts too.
constexpr int SIGN_OF_LIFE = SIGUSR1;

bool IsWishToEnd(int signal) { return signal == SIGINT || signal == SIGTERM || signal == SIGHUP; }

sigset_t SignalsOfKeeper() {
    sigset_t signals;
    sigemptyset(&signals);
    // SIGCHLD is here to wake the wait as soon as a child ends. SIGPIPE is here so that writing to
    // a game that is gone fails instead of ending this process.
    for (const int signal : {SIGCHLD, SIGINT, SIGTERM, SIGHUP, SIGPIPE, SIGN_OF_LIFE}) sigaddset(&signals, signal);
    return signals;
}
}  // namespace

// The first of the held descriptors must be the listening socket, as its port goes into the
// environment; an empty list throws.
Keeper::Keeper(char** game, const std::vector<int>& held) {
    int pipe[2];
    if (pipe2(pipe, O_CLOEXEC) != 0) throw std::runtime_error(std::strerror(errno));
    _lifeline = pipe[1];
    std::string descriptors = std::to_string(pipe[0]);
    posix_spawn_file_actions_t files;
    posix_spawn_file_actions_init(&files);
    posix_spawn_file_actions_adddup2(&files, pipe[0], pipe[0]);  // So it stays open in the game.
    for (const int descriptor : held) {
        posix_spawn_file_actions_adddup2(&files, descriptor, descriptor);
        // The pipe's end comes first, then the held ones in order, such as "5 7 8".
        descriptors += " " + std::to_string(descriptor);
    }
    setenv("TOVIK_LIFELINE", descriptors.c_str(), 1);
    setenv("TOVIK_SERVER", ("127.0.0.1:" + std::to_string(PortOf(held.at(0)))).c_str(), 1);

    sigset_t awaited = SignalsOfKeeper(), former;
    // Blocked before the game starts, so that its end cannot be missed. A blocked mask would
    // survive into the new program, hence the game gets the former one.
    sigprocmask(SIG_BLOCK, &awaited, &former);
    posix_spawnattr_t attributes;
    posix_spawnattr_init(&attributes);
    posix_spawnattr_setflags(&attributes, POSIX_SPAWN_SETSIGMASK);
    posix_spawnattr_setsigmask(&attributes, &former);
    const int error = posix_spawnp(&_game, *game, &files, &attributes, game, environ);
    posix_spawnattr_destroy(&attributes);
    posix_spawn_file_actions_destroy(&files);
    // With the game as its only reader, the pipe breaks when the game ends, and GiveUp notices.
    close(pipe[0]);
    if (error) throw std::runtime_error(std::string(*game) + ": " + std::strerror(error));
}

int Keeper::KeepServing(const std::function<int()>& serve) {
    for (int shortLives = 0; shortLives < MOST_SHORT_LIVES;) {
        const auto start = std::chrono::steady_clock::now();
        const pid_t server = StartServer(serve);
        if (server < 0) break;
        if (!WaitForEndOf(server)) {
            End(server);
            return _exitCode;
        }
        Log(LogLevel::Warning, "the server has ended");
        // Only an unbroken row counts: after four short lives, one of 20 seconds sets this back to
        // 0.
        shortLives = std::chrono::steady_clock::now() - start < SHORT_LIFE ? shortLives + 1 : 0;
    }
    return GiveUp("server_ended", {});
}

// To be called in the server's process, whose parent is the keeper, and more often than
// LONGEST_SILENCE allows.
void Keeper::SignOfLife() { kill(getppid(), SIGN_OF_LIFE); }

// Whatever it answered is in the clubs' files, so one that hangs loses nothing.
void Keeper::End(pid_t server) {
    constexpr std::chrono::milliseconds PAUSE{5}, PATIENCE{2000};
    kill(server, SIGTERM);
    for (auto waited = PAUSE; waitpid(server, nullptr, WNOHANG) == 0; waited += PAUSE) {
        // The steps of 5 ms meet 2000 exactly, so this happens once; the loop then goes on until
        // the process is reaped.
        if (waited == PATIENCE) kill(server, SIGKILL);
        std::this_thread::sleep_for(PAUSE);
    }
}

int Keeper::GiveUp(const std::string& textKey, const std::string& detail) {
    const std::string words = textKey + "\n" + detail;
    if (write(_lifeline, words.data(), words.size()) < 0) Log(LogLevel::Info, "the game has ended already");
    close(_lifeline);
    // 0 stands for no server: only the game's end is awaited, however long it takes.
    WaitForEndOf(0);
    return 1;
}

pid_t Keeper::StartServer(const std::function<int()>& serve) const {
    const pid_t keeper = getpid(), server = fork();
    if (server != 0) return server;
    prctl(PR_SET_PDEATHSIG, SIGKILL);
    // The death signal covers only what happens after prctl; a keeper that died just before shows
    // by the changed parent.
    if (getppid() != keeper) _exit(1);
    // Otherwise the pipe would stay open through this copy after the keeper has closed its own.
    close(_lifeline);
    const sigset_t awaited = SignalsOfKeeper();
    // The child inherits the blocked mask, under which SIGTERM from End would not reach it.
    sigprocmask(SIG_UNBLOCK, &awaited, nullptr);
    try {
        // The child must not return into the keeper's loop, nor run the exit handlers it copied.
        _exit(serve());
    } catch (const std::exception&) { LogException("the server"); }
    _exit(1);
}

// True: the server has ended and may be replaced. False: the game has ended, and _exitCode is set.
// The game is looked at first, so its end counts when both are gone.
bool Keeper::WaitForEndOf(pid_t server) {
    const sigset_t awaited = SignalsOfKeeper();
    bool isEnding = false;  // A terminal tells the server too, which then need not come back.
    for (int status = 0, silence = 0;;) {
        if (waitpid(_game, &status, WNOHANG) != 0) {
            // In its first moments the game has no window that could take the wish to end, and nothing to save.
            _exitCode = WIFEXITED(status) ? WEXITSTATUS(status) : IsWishToEnd(WTERMSIG(status)) ? 0 : 1;
            // An exit with 3 stays 3 and a death by SIGTERM gives 0, but one by SIGSEGV gives 1
            // and is logged.
            if (WIFSIGNALED(status) && _exitCode)
                Log(LogLevel::Error, std::string("the game has crashed: ") + strsignal(WTERMSIG(status)));
            return false;
        }
        if (server && !isEnding && waitpid(server, nullptr, WNOHANG) != 0) return true;
        if (server && silence == LONGEST_SILENCE) {
            Log(LogLevel::Warning, "the server hangs");
            // The next rounds find it ended and return true.
            kill(server, SIGKILL);
        }
        // Seconds are counted one by one: while the whole machine or a terminal's job rests, none passes.
        constexpr timespec SECOND{1, 0};
        // Any signal ends the wait early, and that second is not counted; only a full quiet one
        // gives EAGAIN.
        const int signal = sigtimedwait(&awaited, nullptr, &SECOND);
        if (signal == SIGN_OF_LIFE) silence = 0;
        if (signal < 0 && errno == EAGAIN) ++silence;
        if (!IsWishToEnd(signal)) continue;
        isEnding = true;
        // The wish is passed on, and the loop waits until the game has really ended.
        kill(_game, SIGTERM);
    }
}

}  // namespace server
