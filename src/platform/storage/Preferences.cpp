#include "platform/storage/Preferences.h"

#include "base/Files.h"
#include "base/Json.h"
#include "base/Log.h"

#include <climits>
#include <cstdlib>

namespace platform {

Preferences::Preferences(std::filesystem::path file) : _file(std::move(file)) {
    try {
        if (const auto text = ReadFileIfThere(_file)) ReadJson(_values, *text, _file.string());
    } catch (const std::exception& error) {
        // Somebody may still want to mend it by hand.
        const std::string kept = _file.string() + ".damaged";
        Log(LogLevel::Error, std::string(error.what()) + "; starting without, kept as " + kept);
        std::error_code ignored;
        std::filesystem::rename(_file, kept, ignored);
        _values.clear();
    }
}

int Preferences::GetInt(const std::string& name, int otherwise) const {
    const auto value = _values.find(name);
    if (value == _values.end()) return otherwise;
    const auto number = ReadInteger(value->second);
    return number && *number >= INT_MIN && *number <= INT_MAX ? static_cast<int>(*number) : otherwise;
}
std::string Preferences::GetText(const std::string& name, const std::string& otherwise) const {
    const auto value = _values.find(name);
    return value == _values.end() ? otherwise : value->second;
}
void Preferences::SetText(const std::string& name, const std::string& value) {
    const auto [known, isNew] = _values.try_emplace(name, value);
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

void Preferences::Write() {
    try {
        ReplaceFile(_file, ToJson(_values, 1), Outlives::PROCESS);
    } catch (const std::exception& error) { Log(LogLevel::Error, error.what()); }
}
void Preferences::Save() {
    try {
        ReplaceFile(_file, ToJson(_values, 1), Outlives::POWER_CUT);
    } catch (const std::exception& error) { Log(LogLevel::Error, error.what()); }
}

}  // namespace platform
