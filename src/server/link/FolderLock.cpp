#include "server/link/FolderLock.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>
#include <chrono>
#include <csignal>
#include <system_error>
#include <thread>

namespace server {

namespace {
// Beside the lock itself a folder bears two marks, each on a byte that need not exist.
constexpr off_t KEEPER = 0;  // Names its process, which a lock that children share cannot.
constexpr off_t GAME = 1;

struct flock MarkOn(off_t byte, short type) {
    struct flock mark {};
    mark.l_type = type;
    mark.l_whence = SEEK_SET;
    mark.l_start = byte;
    mark.l_len = 1;
    return mark;
}

int Open(const std::filesystem::path& folder) {
    const int file = open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    if (file < 0) throw std::system_error(errno, std::generic_category());
    return file;
}

bool HasGame(int folder) {
    struct flock game = MarkOn(GAME, F_WRLCK);
    return fcntl(folder, F_GETLK, &game) != 0 || game.l_type != F_UNLCK;
}

void MarkKeeper(int folder) {
    struct flock mark = MarkOn(KEEPER, F_RDLCK);
    fcntl(folder, F_SETLK, &mark);
}

void EndKeeper(int folder) {
    struct flock keeper = MarkOn(KEEPER, F_WRLCK);
    if (fcntl(folder, F_GETLK, &keeper) == 0 && keeper.l_type != F_UNLCK && keeper.l_pid > 0)
        kill(keeper.l_pid, SIGKILL);  // Its server ends with it.
}
}  // namespace

std::optional<int> LockFolder(const std::filesystem::path& folder) {
    constexpr std::chrono::milliseconds PAUSE{20}, TIME_TO_CLOSE{500}, TIME_TO_END{3000}, TIME_TO_DIE{2000};
    const int lock = Open(folder), game = Open(folder);
    for (auto waited = PAUSE; flock(lock, LOCK_EX | LOCK_NB) != 0; waited += PAUSE) {
        if (waited >= (HasGame(lock) ? TIME_TO_CLOSE : TIME_TO_END + TIME_TO_DIE)) return std::nullopt;
        if (waited >= TIME_TO_END) EndKeeper(lock);
        std::this_thread::sleep_for(PAUSE);
    }
    MarkKeeper(lock);
    return game;
}

void MarkGame(int descriptor) {
    struct flock mark = MarkOn(GAME, F_RDLCK);
    fcntl(descriptor, F_OFD_SETLK, &mark);
}

void LeaveMarkToGame(int descriptor) {
    const int folder = openat(descriptor, ".", O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    MarkGame(descriptor);
    close(descriptor);  // This takes the keeper's mark away as well.
    MarkKeeper(folder);
}

}  // namespace server
