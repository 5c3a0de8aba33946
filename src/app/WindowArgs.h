#pragma once

#include "base/Namespaces.h"

#include <any>
#include <cstdint>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

namespace client {

// What a window is opened with: plain values, each of which keeps its type. Only what is easily mixed up counts as one
// kind: all whole numbers, all texts (read them as std::string), and pointers to changeable and to constant things
// (read them as const T*).
class WindowArgs {
public:
    WindowArgs() = default;
    template <class... Values>
    static WindowArgs Of(Values&&... values) {
        WindowArgs args;
        (args.Add(std::forward<Values>(values)), ...);
        return args;
    }

    size_t Count() const { return _values.size(); }
    bool IsEmpty() const { return _values.empty(); }

    // None: there are fewer, or that one is of another type.
    template <class T>
    auto Find(size_t index) const {
        static_assert(!std::is_pointer_v<T> || std::is_const_v<std::remove_pointer_t<T>>, "read it as const T*");
        const std::any* value = index < _values.size() ? &_values[index] : nullptr;
        if constexpr (IS_NUMBER<T>) {
            const auto* number = std::any_cast<int64_t>(value);
            return number ? std::optional(static_cast<T>(*number)) : std::nullopt;
        } else {
            return std::any_cast<T>(value);
        }
    }
    // Throws instead.
    template <class T>
    std::conditional_t<std::is_integral_v<T>, T, const T&> Get(size_t index) const {
        const auto value = Find<T>(index);
        if (!value) throw std::runtime_error("a window was opened without its argument " + std::to_string(index));
        return *value;
    }

private:
    template <class T>
    static constexpr bool IS_NUMBER = std::is_integral_v<T> && !std::is_same_v<T, bool>;

    template <class T>
    void Add(T&& value) {
        using Value = std::decay_t<T>;
        if constexpr (std::is_same_v<Value, WindowArgs>)
            _values.insert(_values.end(), value._values.begin(), value._values.end());
        else if constexpr (std::is_convertible_v<T, std::string_view> && !std::is_null_pointer_v<Value>)
            _values.emplace_back(std::string(value));
        else if constexpr (IS_NUMBER<Value>)
            _values.emplace_back(static_cast<int64_t>(value));
        else if constexpr (std::is_pointer_v<Value> && std::is_object_v<std::remove_pointer_t<Value>>)
            _values.emplace_back(static_cast<const std::remove_pointer_t<Value>*>(value));
        else
            _values.emplace_back(std::forward<T>(value));
    }
    std::vector<std::any> _values;
};

}  // namespace client
