/*
 * Turns enum values of the protocol into the spelling of the tables and back. Reading mostly goes
 * through Find, which looks the text up in a map built from the enum's own descriptor; writing
 * applies the same CamelCase, so both directions share one spelling. Perks and positions use
 * protobuf's names directly. A text that is not known gives false and leaves the caller's value
 * alone.
 */
#include "tables/Names.h"

#include <google/protobuf/descriptor.h>
#include <strings.h>
#include <cctype>
#include <unordered_map>

namespace {

// Keeps the first character and each one after an underscore, lowers the rest and drops the
// underscores: MAX_TALENT gives MaxTalent. A letter after a digit is lowered too, so A1B gives
// A1b.
std::string CamelCase(std::string_view upper) {
    std::string name;
    bool first = true;
    for (const char c : upper) {
        if (c != '_') name += static_cast<char>(first ? c : std::tolower(static_cast<unsigned char>(c)));
        first = c == '_';
    }
    return name;
}
template <class E>
bool Find(std::string_view text, E& value) {
    // Built once per enum type, at the first call for it. The match is exact, case included.
    static const auto names = [] {
        std::unordered_map<std::string, E> all;
        const auto* type = google::protobuf::GetEnumDescriptor<E>();
        for (int i = 0; i < type->value_count(); ++i)
            all.emplace(CamelCase(type->value(i)->name()), static_cast<E>(type->value(i)->number()));
        return all;
    }();
    const auto found = names.find(std::string(text));
    if (found == names.end()) return false;
    value = found->second;
    return true;
}

}  // namespace

namespace vamra {

bool FromText(std::string_view text, ResourceType& value) { return Find(text, value); }
bool FromText(std::string_view text, BuildingBonusType& value) { return Find(text, value); }
// An empty text counts as success and keeps the value that the caller has set.
bool FromText(std::string_view text, DailyRewardType& value) { return text.empty() || Find(text, value); }
bool FromText(std::string_view text, RaceType& value) { return Find(text, value); }
bool FromText(std::string_view text, PerkType& value) { return PerkType_Parse(std::string(text), &value); }
bool FromText(std::string_view text, Position& value) {
    std::string upper(text);
    for (char& c : upper) c = static_cast<char>(std::toupper(static_cast<unsigned char>(c)));
    // Parsed into a local first, because a name can be valid in the enum and still fall outside
    // the accepted range; `value` must not change then.
    Position found;
    if (!Position_Parse(upper, &found) || found <= UNDEFINED_POSITION || found > RF) return false;
    value = found;
    return true;
}

std::string ToText(ResourceType value) { return CamelCase(ResourceType_Name(value)); }
std::string ToText(BuildingBonusType value) { return CamelCase(BuildingBonusType_Name(value)); }
std::string ToText(DailyRewardType value) { return CamelCase(DailyRewardType_Name(value)); }
std::string ToText(RaceType value) { return CamelCase(RaceType_Name(value)); }
std::string ToText(PerkType value) { return PerkType_Name(value); }
std::string ToText(Position value) { return Position_Name(value); }

}  // namespace vamra

namespace tables {

const std::string& NameOf(vamra::ResourceType type) {
    static const auto names = [] {
        std::unordered_map<int, std::string> all;
        const auto* values = vamra::ResourceType_descriptor();
        for (int i = 0; i < values->value_count(); ++i)
            all.emplace(values->value(i)->number(), CamelCase(values->value(i)->name()));
        return all;
    }();
    const auto found = names.find(type);
    // A number that the enum lacks gets the name of value 0, where ToText would give an empty
    // string. The reference stays valid because the map is static and const.
    return found == names.end() ? names.at(0) : found->second;
}

}  // namespace tables
