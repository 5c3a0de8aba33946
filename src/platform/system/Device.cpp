/*
 * Collects facts about the machine and the user's language from system files, sysconf and the
 * environment. Find does so once, at the first call of ThisDevice, and puts a default where a
 * source gives nothing.
 */
#include "platform/system/Device.h"

#include "base/Files.h"
#include "base/Text.h"

#include <unistd.h>
#include <cstdlib>
#include <thread>

namespace platform {

namespace {
std::string FirstLine(const char* file) {
    const std::string text = ReadFileIfThere(file).value_or("");
    return std::string(Trim(Split(text, '\n').front()));
}

std::string OperatingSystem() {
    const std::string release = ReadFileIfThere("/etc/os-release").value_or("");
    constexpr std::string_view key = "PRETTY_NAME=";
    for (std::string_view line : Split(release, '\n')) {
        if (!line.starts_with(key)) continue;
        line.remove_prefix(key.size());
        // The size check keeps a lone quotation mark from counting as both the opening and the
        // closing one.
        if (line.size() > 1 && line.front() == '"' && line.back() == '"') line = line.substr(1, line.size() - 2);
        return std::string(line);
    }
    return "Linux";
}

// As in "de_AT.UTF-8"; "C" and "POSIX" name no country.
std::string UsersLocale() {
    // In the order in which POSIX lets them override each other; an empty one counts as unset.
    for (const char* name : {"LC_ALL", "LC_MESSAGES", "LANG"})
        if (const char* value = std::getenv(name); value && *value) return value;
    return {};
}

Device Find() {
    Device device;
    device.model = FirstLine("/sys/devices/virtual/dmi/id/product_name");
    if (device.model.empty()) device.model = "Computer";
    device.operatingSystem = OperatingSystem();
    // The standard library gives 0 where it cannot tell.
    device.cores = static_cast<int>(std::max(1u, std::thread::hardware_concurrency()));
    // Dividing both factors first keeps the product small: 4194304 pages of 4096 bytes give 4096 *
    // 4 = 16384.
    device.memory = static_cast<int>(sysconf(_SC_PHYS_PAGES) / 1024 * (sysconf(_SC_PAGESIZE) / 1024));
    const std::string locale = UsersLocale();
    // "de_AT.UTF-8" gives "de" and "AT"; "C.UTF-8" has no underscore at index 2 and becomes "en"
    // and "US".
    const bool named = locale.size() >= 5 && locale[2] == '_';
    device.language = named ? locale.substr(0, 2) : "en";
    device.region = named ? locale.substr(3, 2) : "US";
    return device;
}
}  // namespace

const Device& ThisDevice() {
    static const Device device = Find();
    return device;
}

}  // namespace platform
