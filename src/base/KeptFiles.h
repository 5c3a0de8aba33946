#pragma once

#include "base/Files.h"

#include <chrono>
#include <functional>

// For files that a player would miss: noticing damage, and keeping what is damaged.
namespace base {

// Content behind one line "kind format checksum", by which any change shows.
struct Sealed {
    int format;
    std::string content;
};
std::string Seal(std::string_view kind, const Sealed& sealed);
std::optional<Sealed> Unseal(std::string_view kind, std::string_view bytes);  // nullopt: damaged, or of another kind.

std::filesystem::path CopyOf(const std::filesystem::path& file);  // Where its last good copy lies.

// Renames it to "file.damaged" or "file.damaged2" and so on, since somebody may want to mend it. Nothing when there is
// no such file. Throws std::runtime_error when it has to stay where it is.
void SetAside(const std::filesystem::path& file);

// Gives `read` the file's bytes, or the copy's when it throws or the file cannot be read; that file is then set aside
// and put back from the copy. false: there is no such file, or neither can be read. Failures are logged.
bool ReadOrCopy(const std::filesystem::path& file, const std::function<void(const std::string&)>& read);

// What ReplaceFile left in this folder when it was killed. Younger ones may be another process's work.
void RemoveUnfinishedFiles(const std::filesystem::path& folder, std::chrono::seconds olderThan);

}  // namespace base
