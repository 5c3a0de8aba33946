/*
 * Plays a saved club through its plan round after round, kills and freezes the processes at random
 * and compares each ending with that of a first, undisturbed round. PlayDisturbed gives each round
 * a fresh copy of the folder and a Disturber. The Disturber opens a new Sitting for each start of
 * the game and carries the remaining disturbances and the frozen processes from one start to the
 * next. What the player achieved comes back through two files in the folder, the ending and the
 * diary.
 */
#include "Disturbances.h"
#include "Journey.h"
#include "base/Files.h"
#include "rig/TemporaryFolder.h"

#include <fcntl.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>
#include <algorithm>
#include <chrono>
#include <csignal>
#include <fstream>
#include <iostream>
#include <iterator>
#include <random>
#include <thread>

namespace client {

namespace fs = std::filesystem;
using std::chrono::milliseconds;

namespace {
// A dead child stays in /proc as a zombie until it is waited for, so the ended ones are reaped
// first. If the process is gone, the file does not open, the state stays empty and the answer is
// false.
bool Lives(pid_t process) {
    while (waitpid(-1, nullptr, WNOHANG) > 0) {}  // Whose parent was killed is this program's child.
    std::string id, name, state;
    std::ifstream(Format("/proc/{0}/stat", process)) >> id >> name >> state;
    return !state.empty() && state != "Z" && state != "X";
}

// A process that is gone gives an empty list, because the stream does not open and both iterators
// are equal at once.
std::vector<pid_t> ChildrenOf(pid_t process) {
    std::ifstream list(Format("/proc/{0}/task/{0}/children", process));
    return {std::istream_iterator<pid_t>(list), {}};
}

// From a start of the game until its process has ended.
class Sitting {
public:
    // The command after "--" is this same program with --follow-plan, so the client is another run
    // of this executable. The keeper's first child is taken for the client. If the keeper dies
    // before it has one, the loop ends with client still 0.
    explicit Sitting(const fs::path& folder) {
        const fs::path self = fs::read_symlink("/proc/self/exe");
        const std::string server = fs::path(self).replace_filename("tovik-server"), clubs = folder / "server";
        if ((keeper = fork()) == 0) {
            // This setting outlasts execl, so the keeper does not survive its parent.
            prctl(PR_SET_PDEATHSIG, SIGKILL);
            dup2(open((folder / "log").c_str(), O_WRONLY | O_CREAT | O_APPEND, 0600), STDERR_FILENO);
            execl(server.c_str(), server.c_str(), "--no-tutorial", "--folder", clubs.c_str(), "--", self.c_str(),
                  "--follow-plan", folder.c_str(), nullptr);
            // Reached only when execl fails. Unlike exit, _exit does not flush output buffers that
            // were copied from the parent.
            _exit(1);
        }
        for (std::vector<pid_t> children; Lives(keeper) && children.empty();
             std::this_thread::sleep_for(milliseconds(5)))
            if (children = ChildrenOf(keeper); !children.empty()) client = children.front();
        if (!client) throw std::runtime_error("the server started no game");
    }
    ~Sitting() { kill(client, SIGKILL); }

    pid_t Server() const {  // 0: there is none just now.
        for (const pid_t child : ChildrenOf(keeper))
            if (child != client && Lives(child)) return child;
        return 0;
    }

    pid_t keeper = 0, client = 0;
};

class Disturber {
public:
    Disturber(const fs::path& folder, int seed) : _folder(folder), _dice(static_cast<uint64_t>(seed)) {}

    // Returns the club in the end.
    std::string Play(int disturbances) {
        constexpr int MOST_STARTS = 30;
        for (int start = 0; start < MOST_STARTS; ++start) {
            const Sitting sitting(_folder);
            // A client that ends by itself costs no disturbance, and the rest go over to the next
            // start: of 5, if the second one ends the client, 3 are left.
            for (; disturbances > 0 && !Ends(sitting, milliseconds(_dice() % LONGEST_PEACE)); --disturbances)
                Disturb(sitting);
            if (!Ends(sitting, PATIENCE)) Fail("nothing goes on");
            if (const auto ending = ReadFileIfThere(_folder / "ending")) return *ending;
            if (Diary().find(PROBLEM) != std::string::npos) Fail("the player came to a dead end");
            if (Diary().find("running_already") != std::string::npos) Fail("the next start is locked out");
        }
        Fail("he never gets to the end");
    }
    std::string Diary() const { return ReadFileIfThere(_folder / "diary").value_or(""); }

private:
    using Clock = std::chrono::steady_clock;
    static constexpr uint64_t LONGEST_PEACE = 3000;
    // Far longer than a freeze of 14 s but shorter than the one of 1000 s, so the player has to
    // get on without a server or keeper that stays frozen.
    static constexpr milliseconds PATIENCE{150'000};

    template <class Items>
    const auto& OneOf(const Items& items) {
        return items[_dice() % std::size(items)];
    }

    [[noreturn]] void Fail(const std::string& what) const {
        throw std::runtime_error(what + " after\n" + _told + "popups:\n" + Diary());
    }

    // Also wakes the processes whose freeze is over, which happens nowhere else. With a time of 0
    // it returns false without looking at the client.
    bool Ends(const Sitting& sitting, milliseconds within) {
        for (const auto end = Clock::now() + within; Clock::now() < end; std::this_thread::sleep_for(milliseconds(5))) {
            std::erase_if(_frozen, [](const Frozen& process) {
                return process.until < Clock::now() && (kill(process.id, SIGCONT), true);
            });
            if (!Lives(sitting.client)) return true;
        }
        return false;
    }

    // Two of the six freezes are 0, so one draw in three kills. If the server is drawn while there
    // is none, nothing is sent, yet Play counts the disturbance.
    void Disturb(const Sitting& sitting) {
        constexpr const char* NAMES[] = {"client", "server", "keeper"};
        constexpr int FREEZES[] = {0, 0, 100, 2000, 14'000, 1'000'000};  // Milliseconds; 0 kills instead.
        const size_t who = _dice() % std::size(NAMES);
        const int freeze = OneOf(FREEZES);
        const pid_t process = who == 0 ? sitting.client : who == 1 ? sitting.Server() : sitting.keeper;
        if (process == 0) return;
        _told += Format("  {0} {1}\n", NAMES[who], freeze ? Format("frozen for {0} ms", freeze) : "killed");
        kill(process, freeze ? SIGSTOP : SIGKILL);
        if (freeze) _frozen.push_back({process, Clock::now() + milliseconds(freeze)});
        if (process != sitting.client || freeze < 1'000'000) return;
        std::this_thread::sleep_for(milliseconds(_dice() % LONGEST_PEACE));
        kill(process, SIGKILL);  // The player closes the window that hangs.
    }

    struct Frozen {
        pid_t id;
        Clock::time_point until;
    };
    // Kept beyond a single Sitting, so a process frozen during one start can be woken during a
    // later one.
    std::vector<Frozen> _frozen;
    fs::path _folder;
    std::mt19937_64 _dice;
    std::string _told;
};
}  // namespace

void PlayDisturbed(const fs::path& saved, int disturbances, int seed) {
    // Orphans of a killed keeper now become children of this program, which lets Lives reap them.
    prctl(PR_SET_CHILD_SUBREAPER, 1);
    std::string expected;
    for (int done = 0; done < disturbances; ++seed) {
        const TemporaryFolder folder;
        copy(saved, folder.Path(), fs::copy_options::recursive);
        // The first round has no disturbances and sets the expected ending, so it adds nothing to
        // done. After that a seed of 7 gives 8 disturbances, and the total may exceed what was
        // asked for.
        const int now = expected.empty() ? 0 : 1 + seed % 10;
        Disturber disturber(folder.Path(), seed);
        const std::string ending = disturber.Play(now);
        if (expected.empty()) expected = ending;
        if (ending != expected)
            throw std::runtime_error("seed " + ToText(seed) + ": " + ending + "\nin place of " + expected);
        std::string diary = disturber.Diary();
        std::ranges::replace(diary, '\n', ' ');
        std::cout << Format("seed {0}: {1} disturbances, popups: {2}", seed, now, diary) << std::endl;
        done += now;
    }
    std::cout << Format("\nAfter {0} disturbances always {1}\n", disturbances, expected);
}

}  // namespace client
