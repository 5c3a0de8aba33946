#pragma once

#include "base/Namespaces.h"

#include <any>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

namespace client {

// What a window is opened with: plain values, each of which keeps its exact type. Every kind of text is a std::string.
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

    // nullptr: there are fewer, or that one is of another type.
    template <class T>
    const T* Find(size_t index) const {
        return index < _values.size() ? std::any_cast<T>(&_values[index]) : nullptr;
    }
    // Throws instead.
    template <class T>
    const T& Get(size_t index) const {
        return std::any_cast<const T&>(_values.at(index));
    }

private:
    template <class T>
    void Add(T&& value) {
        if constexpr (std::is_same_v<std::decay_t<T>, WindowArgs>)
            _values.insert(_values.end(), value._values.begin(), value._values.end());
        else if constexpr (std::is_convertible_v<T, std::string_view> && !std::is_null_pointer_v<std::decay_t<T>>)
            _values.emplace_back(std::string(value));
        else
            _values.emplace_back(std::forward<T>(value));
    }
    std::vector<std::any> _values;
};

}  // namespace client
