/*
 * Keeps named texts in a map and writes the whole map as JSON to a file and to a second copy of
 * it. The constructor fills the map, and each change that alters something goes through Write. A
 * file that exists but cannot be read sets _isLocked, after which Write does nothing.
 */
#include "platform/storage/Preferences.h"

#include "base/Json.h"
#include "base/KeptFiles.h"
#include "base/Log.h"

#include <climits>
#include <cstdlib>

namespace platform {

Preferences::Preferences(std::filesystem::path file) : _file(std::move(file)) {
    try {
        // Only a probe: what it reads is dropped, but it throws for a file that is there and
        // unreadable.
        ReadFileIfThere(_file);
    } catch (const std::runtime_error& error) {
        Log(LogLevel::Error, error.what());
        _isLocked = true;
        return;
    }
    ReadOrCopy(_file, [this](const std::string& text) { _values = FromJson<decltype(_values)>(text, _file.string()); });
}

int Preferences::GetInt(const std::string& name, int otherwise) const {
    const auto value = _values.find(name);
    if (value == _values.end()) return otherwise;
    const auto number = ReadInteger(value->second);
    // A number beyond int counts as none: "3000000000" gives `otherwise` instead of a wrapped
    // value.
    return number && *number >= INT_MIN && *number <= INT_MAX ? static_cast<int>(*number) : otherwise;
}
std::string Preferences::GetText(const std::string& name, const std::string& otherwise) const {
    const auto value = _values.find(name);
    return value == _values.end() ? otherwise : value->second;
}
void Preferences::SetText(const std::string& name, const std::string& value) {
    const auto [known, isNew] = _values.try_emplace(name, value);
    // try_emplace has already stored a new value, so only isNew tells that it must still be
    // written.
    if (!isNew && known->second == value) return;
    known->second = value;
    Write();
}
void Preferences::Remove(const std::string& name) {
    if (_values.erase(name)) Write();
}
void Preferences::RemoveAll() {
    _values.clear();
    Write();
}

void Preferences::Write(Outlives what) try {
    if (_isLocked) return;
    const std::string text = ToJson(_values, 1);
    ReplaceFile(_file, text, what);
    ReplaceFile(CopyOf(_file), text, Outlives::PROCESS);
} catch (const std::exception& error) { Log(LogLevel::Error, error.what()); }

}  // namespace platform
