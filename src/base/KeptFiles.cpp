#include "base/KeptFiles.h"

#include "base/Hash.h"
#include "base/Log.h"
#include "base/Text.h"

#include <stdexcept>

namespace base {

std::string Seal(std::string_view kind, const Sealed& sealed) {
    const std::string head = std::string(kind) + ' ' + std::to_string(sealed.format) + ' ';
    return head + Sha256(head + sealed.content) + '\n' + sealed.content;
}

std::optional<Sealed> Unseal(std::string_view kind, std::string_view bytes) {
    const size_t lineEnd = bytes.find('\n');
    if (lineEnd == bytes.npos) return std::nullopt;
    const auto words = Split(bytes.substr(0, lineEnd), ' ');
    const auto format = words.size() == 3 ? ReadInteger(words[1]) : std::nullopt;
    if (!format) return std::nullopt;
    Sealed sealed{static_cast<int>(*format), std::string(bytes.substr(lineEnd + 1))};
    if (Seal(kind, sealed) != bytes) return std::nullopt;
    return sealed;
}

std::filesystem::path CopyOf(const std::filesystem::path& file) { return file.string() + ".copy"; }

void SetAside(const std::filesystem::path& file) {
    std::error_code error;
    if (!exists(file, error)) return;
    std::string kept = file.string() + ".damaged";
    for (int number = 2; std::filesystem::exists(kept, error); ++number)
        kept = file.string() + ".damaged" + std::to_string(number);
    std::filesystem::rename(file, kept, error);
    if (error) throw std::runtime_error(file.string() + ": " + error.message());
    Log(LogLevel::Warning, "kept as " + kept);
}

bool ReadOrCopy(const std::filesystem::path& file, const std::function<void(const std::string&)>& read) {
    try {
        const auto bytes = ReadFileIfThere(file);
        if (bytes) read(*bytes);
        return bytes.has_value();
    } catch (const std::exception& error) { Log(LogLevel::Error, error.what()); }

    bool isRead = false;
    try {
        SetAside(file);
        if (const auto bytes = ReadFileIfThere(CopyOf(file))) {
            read(*bytes);
            isRead = true;
            ReplaceFile(file, *bytes);
        }
    } catch (const std::exception& error) { Log(LogLevel::Error, error.what()); }
    return isRead;
}

void RemoveUnfinishedFiles(const std::filesystem::path& folder, std::chrono::seconds olderThan) {
    std::error_code ignored;
    const auto latest = std::filesystem::file_time_type::clock::now() - olderThan;
    for (const auto& entry : std::filesystem::directory_iterator(folder, ignored))
        if (entry.path().extension().string().starts_with(".unfinished-") && entry.last_write_time(ignored) <= latest)
            std::filesystem::remove(entry.path(), ignored);
}

}  // namespace base
