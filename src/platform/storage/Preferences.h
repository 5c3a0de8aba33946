#pragma once

#include "base/Files.h"

#include <filesystem>
#include <map>
#include <optional>
#include <string>

namespace platform {

// Small settings by name that outlive the program. Each change is in the file when the call returns, so that a killed
// process loses none; only the user may read it. A number may be read as a text and the other way round. A file that
// cannot be read just now stays as it is, for the next time; until then there are no settings, and none are written.
class Preferences {
public:
    explicit Preferences(std::filesystem::path file);

    std::filesystem::path Folder() const { return _file.parent_path(); }  // For the other files of this user.

    bool IsLocked() const { return _isLocked; }  // There is a file, and it could not be read.
    bool Has(const std::string& name) const { return _values.contains(name); }
    int GetInt(const std::string& name, int otherwise = 0) const;
    std::string GetText(const std::string& name, const std::string& otherwise = {}) const;
    void SetInt(const std::string& name, int value) { SetText(name, std::to_string(value)); }
    void SetText(const std::string& name, const std::string& value);
    void Remove(const std::string& name);
    void RemoveAll();

    // Waits until a power cut could take nothing away either.
    void Save() { Write(base::Outlives::POWER_CUT); }

private:
    void Write(base::Outlives what = base::Outlives::PROCESS);

    std::filesystem::path _file;
    std::map<std::string, std::string> _values;
    bool _isLocked = false;
};

}  // namespace platform
