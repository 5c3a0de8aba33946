#pragma once

#include "base/Namespaces.h"

#include <array>
#include <span>
#include <string_view>
#include <type_traits>
#include <utility>

namespace base {

// The name of one value as its declaration spells it, as the compiler writes it into the name of a function;
// empty for a number that has none.
template <auto VALUE>
constexpr std::string_view EnumName() {
    std::string_view name = __PRETTY_FUNCTION__;  // "... [with auto VALUE = client::Cup::GOLD; ...]"
    name.remove_prefix(name.find("VALUE = ") + 8);
    name = name.substr(0, name.find_first_of(";]"));
    return name[0] == '(' ? std::string_view() : name.substr(name.rfind(':') + 1);
}

// The same for a type, without its namespace.
template <class T>
constexpr std::string_view TypeName() {
    std::string_view name = __PRETTY_FUNCTION__;  // "... [with T = client::Cup; ...]"
    name.remove_prefix(name.find("T = ") + 4);
    name = name.substr(0, name.find_first_of(";]"));
    return name.substr(name.rfind(':') + 1);
}

// The names of all values from 0 to LAST, for an enumeration with many. For sources only:
//   std::span<const std::pair<std::string_view, Cup>> Names(Cup) { return EnumNames<Cup, 20>(); }
template <class E, int LAST>
std::span<const std::pair<std::string_view, E>> EnumNames() {
    static_assert(
        []<int... I>(std::integer_sequence<int, I...>) {
            return (EnumName<static_cast<E>(LAST + 1 + I)>().empty() && ...);
        }(std::make_integer_sequence<int, 64>()),
        "a value stands behind LAST: name the new last one here");
    static constexpr auto all = [] {
        std::pair<std::array<std::pair<std::string_view, E>, LAST + 1>, size_t> names;
        const auto add = [&names](std::string_view name, E value) {
            if (!name.empty()) names.first[names.second++] = {name, value};
        };
        [&]<int... I>(std::integer_sequence<int, I...>) {
            (add(EnumName<static_cast<E>(I)>(), static_cast<E>(I)), ...);
        }
        (std::make_integer_sequence<int, LAST + 1>());
        return names;
    }();
    return {all.first.data(), all.second};
}

// For every enumeration that has no Names of its own beside it: all its values, from 0 to 31.
template <class E>
requires std::is_enum_v<E> std::span<const std::pair<std::string_view, E>> Names(E) { return EnumNames<E, 31>(); }

}  // namespace base
