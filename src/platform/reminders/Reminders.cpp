/*
 * Keeps planned reminders in memory and gives them to the notification bus at the world's END
 * step, once Open has made that bus. Open also deletes the file of an earlier plan. HandOver
 * writes the plan back to that path and starts a separate process with the path as its only
 * argument, so it does nothing unless Open came before.
 */
#include "platform/reminders/Reminders.h"

#include "base/Files.h"
#include "base/Json.h"
#include "platform/scene/World.h"

#include <fcntl.h>
#include <spawn.h>
#include <unistd.h>

namespace platform {

namespace {
// In a session of its own and with none of our files, so that it holds up neither terminal nor server.
bool StartDetached(std::string program, std::string argument) {
    posix_spawn_file_actions_t files;
    posix_spawn_file_actions_init(&files);
    for (const int stream : {STDIN_FILENO, STDOUT_FILENO, STDERR_FILENO})
        posix_spawn_file_actions_addopen(&files, stream, "/dev/null", O_RDWR, 0);
    // File actions run in the order in which they were added: first the three streams get
    // /dev/null, then all from 3 upwards are closed.
    posix_spawn_file_actions_addclosefrom_np(&files, STDERR_FILENO + 1);
    posix_spawnattr_t attributes;
    posix_spawnattr_init(&attributes);
    posix_spawnattr_setflags(&attributes, POSIX_SPAWN_SETSID);
    char* const arguments[] = {program.data(), argument.data(), nullptr};
    const int error = posix_spawn(nullptr, program.c_str(), &files, &attributes, arguments, environ);
    posix_spawnattr_destroy(&attributes);
    posix_spawn_file_actions_destroy(&files);
    return error == 0;
}
}  // namespace

Reminders::Reminders(World& world) {
    world.At(World::Step::END, [this] {
        if (_bus) _bus->ShowDue(_plan);
    });
}

void Reminders::Open(const std::filesystem::path& folder) {
    _file = absolute(folder) / "reminders.json";
    std::error_code ignored;
    remove(_file, ignored);
    _bus.emplace();
}

void Reminders::HandOver() {
    if (!_bus || !_bus->IsThere() || _plan.empty()) return;
    try {
        // Written before the start, since the other process is given only the path.
        ReplaceFile(_file, ToJson(_plan), Outlives::PROCESS);
        if (!StartDetached(std::filesystem::read_symlink("/proc/self/exe").replace_filename("tovik-reminder"), _file))
            Log(LogLevel::Warning, "tovik-reminder cannot be started");
    } catch (const std::exception& error) { Log(LogLevel::Warning, error.what()); }
}

void Reminders::CancelAll() {
    _plan.clear();
    if (_bus) _bus->HideAll();
}

}  // namespace platform
