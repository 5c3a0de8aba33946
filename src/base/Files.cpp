#include "base/Files.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>
#include <algorithm>
#include <cerrno>
#include <cstring>
#include <stdexcept>

namespace base {

namespace {
[[noreturn]] void Fail(const std::filesystem::path& path, int error) {
    throw std::runtime_error(path.string() + ": " + std::strerror(error));
}

struct Descriptor {
    int number;
    ~Descriptor() {
        if (number >= 0) close(number);
    }
};

std::string ReadAll(const std::filesystem::path& path, int number) {
    std::string content;
    struct stat status {};
    if (fstat(number, &status) == 0 && status.st_size > 0) content.reserve(static_cast<size_t>(status.st_size));
    char part[1 << 16];
    for (;;) {
        const ssize_t got = read(number, part, sizeof part);
        if (got == 0) return content;
        if (got > 0)
            content.append(part, static_cast<size_t>(got));
        else if (errno != EINTR)
            Fail(path, errno);
    }
}

bool WriteAll(int number, std::string_view content) {
    while (!content.empty()) {
        const ssize_t written = write(number, content.data(), content.size());
        if (written < 0 && errno != EINTR) return false;
        if (written > 0) content.remove_prefix(static_cast<size_t>(written));
    }
    return true;
}
}  // namespace

std::string ReadFile(const std::filesystem::path& path) {
    const Descriptor file{open(path.c_str(), O_RDONLY | O_CLOEXEC)};
    if (file.number < 0) Fail(path, errno);
    return ReadAll(path, file.number);
}
std::optional<std::string> ReadFileIfThere(const std::filesystem::path& path) {
    const Descriptor file{open(path.c_str(), O_RDONLY | O_CLOEXEC)};
    if (file.number >= 0) return ReadAll(path, file.number);
    if (errno != ENOENT && errno != ENOTDIR) Fail(path, errno);
    return std::nullopt;
}

void ReplaceFile(const std::filesystem::path& path, std::string_view content, Outlives what) {
    const auto folder = path.has_parent_path() ? path.parent_path() : std::filesystem::path(".");
    std::error_code ignored;  // Opening the file tells more.
    std::filesystem::create_directories(folder, ignored);

    std::string fresh = path.string() + ".unfinished-XXXXXX";  // Two processes may write at once.
    int error = 0;
    {
        const Descriptor file{mkostemp(fresh.data(), O_CLOEXEC)};  // Made with mode 0600.
        if (file.number < 0) Fail(path, errno);
        if (!WriteAll(file.number, content)) error = errno;
        if (!error && what == Outlives::POWER_CUT && fsync(file.number) != 0) error = errno;
    }
    if (!error && rename(fresh.c_str(), path.c_str()) != 0) error = errno;
    if (error) {
        unlink(fresh.c_str());
        Fail(path, error);
    }
    if (what == Outlives::PROCESS) return;
    const Descriptor entry{open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC)};
    if (entry.number >= 0) fsync(entry.number);  // The new name outlives a power cut too.
}

bool IsPlainFileName(std::string_view name) {
    const auto plain = [](char c) {
        return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || (c >= '0' && c <= '9') || c == '_' || c == '-' ||
               c == '.';
    };
    return !name.empty() && name != "." && name.find("..") == name.npos && std::all_of(name.begin(), name.end(), plain);
}

}  // namespace base
