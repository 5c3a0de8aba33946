#pragma once

#include "base/Namespaces.h"

#include <span>
#include <string_view>
#include <utility>
#include <vector>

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

// The names of all values from 0 to LAST. For sources only, as it compiles a function for each number:
//   std::span<const std::pair<std::string_view, Cup>> Names(Cup) { return EnumNames<Cup, 20>(); }
template <class E, int LAST>
std::span<const std::pair<std::string_view, E>> EnumNames() {
    static_assert(
        []<int... I>(std::integer_sequence<int, I...>) {
            return (EnumName<static_cast<E>(LAST + 1 + I)>().empty() && ...);
        }(std::make_integer_sequence<int, 64>()),
        "a value stands behind LAST: name the new last one here");
    static const auto all = []<int... I>(std::integer_sequence<int, I...>) {
        std::vector<std::pair<std::string_view, E>> names;
        for (const auto& name : {std::pair(EnumName<static_cast<E>(I)>(), static_cast<E>(I))...})
            if (!name.first.empty()) names.push_back(name);
        return names;
    }
    (std::make_integer_sequence<int, LAST + 1>());
    return all;
}

}  // namespace base
