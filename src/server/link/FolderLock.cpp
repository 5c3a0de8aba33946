#include "server/link/FolderLock.h"

#include <fcntl.h>
#include <chrono>
#include <csignal>
#include <system_error>
#include <thread>

namespace server {

namespace {
// Two bytes of a file in the folder. Such a lock names its process and no child inherits it, but a process loses all
// that it has in a file when it closes that anywhere: so the game's mark is on the folder itself.
constexpr off_t KEEPER = 0, SERVER = 1;

struct flock LockOf(off_t first, off_t count, short type) {
    struct flock lock {};
    lock.l_type = type;
    lock.l_whence = SEEK_SET;
    lock.l_start = first;
    lock.l_len = count;
    return lock;
}

int Open(const std::filesystem::path& path, int how) {
    const int file = open(path.c_str(), how | O_CLOEXEC, 0600);
    if (file < 0) throw std::system_error(errno, std::generic_category());
    return file;
}
int OpenLock(const std::filesystem::path& folder) { return Open(folder / "lock", O_RDWR | O_CREAT); }

bool Take(int file, off_t first, off_t count) {
    struct flock lock = LockOf(first, count, F_WRLCK);
    return fcntl(file, F_SETLK, &lock) == 0;
}

bool HasGame(int folder) {
    struct flock game = LockOf(0, 1, F_WRLCK);
    return fcntl(folder, F_GETLK, &game) != 0 || game.l_type != F_UNLCK;
}

void EndWhoeverHolds(int file) {
    struct flock lock = LockOf(KEEPER, 2, F_WRLCK);
    if (fcntl(file, F_GETLK, &lock) == 0 && lock.l_type != F_UNLCK && lock.l_pid > 0) kill(lock.l_pid, SIGKILL);
}
}  // namespace

std::optional<int> LockFolder(const std::filesystem::path& folder) {
    constexpr std::chrono::milliseconds PAUSE{20}, TIME_TO_CLOSE{500}, TIME_TO_END{3000}, TIME_TO_DIE{2000};
    const int file = OpenLock(folder), game = Open(folder, O_RDONLY | O_DIRECTORY);
    for (auto waited = PAUSE; !Take(file, KEEPER, 2); waited += PAUSE) {
        if (waited >= (HasGame(game) ? TIME_TO_CLOSE : TIME_TO_END + TIME_TO_DIE)) return std::nullopt;
        if (waited >= TIME_TO_END) EndWhoeverHolds(file);
        std::this_thread::sleep_for(PAUSE);
    }
    struct flock server = LockOf(SERVER, 1, F_UNLCK);
    fcntl(file, F_SETLK, &server);
    return game;
}

bool LockForServing(const std::filesystem::path& folder) { return Take(OpenLock(folder), SERVER, 1); }

void MarkGame(int descriptor) {
    struct flock mark = LockOf(0, 1, F_RDLCK);
    fcntl(descriptor, F_OFD_SETLK, &mark);
}

}  // namespace server
