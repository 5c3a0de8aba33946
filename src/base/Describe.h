#pragma once

#include "base/Event.h"

#include <charconv>
#include <cstddef>
#include <functional>
#include <map>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <type_traits>
#include <typeinfo>
#include <vector>

namespace base {

class Description;

// Turns text into a value; overload it for more types, enumerations need only Names().
inline bool FromText(std::string_view text, std::string& value) {
    value = text;
    return true;
}
inline bool FromText(std::string_view text, bool& value) {
    value = text == "true";
    return value || text == "false";
}
template <class T>
requires(std::is_arithmetic_v<T>) bool FromText(std::string_view text, T& value) {
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    return error == std::errc{} && end == text.data() + text.size();
}
// Names(E{}) gives the names of an enumeration, found beside it.
template <class E>
requires(std::is_enum_v<E>) bool FromText(std::string_view text, E& value) {
    for (const auto& [name, named] : Names(E{}))
        if (name == text) {
            value = named;
            return true;
        }
    return false;
}

// A method that templates can name, and how to give it a constant: false when the text is no value for it.
struct Handler {
    EventCore::Call call;
    const std::type_info* arguments;
    bool (*fix)(const EventCore::Call& call, std::string_view text, EventCore::Call& fixed);
};
template <class A>
bool FixArgument(const EventCore::Call& call, std::string_view text, EventCore::Call& fixed) {
    std::decay_t<A> value{};
    if constexpr (requires { FromText(text, value); })
        if (FromText(text, value)) {
            fixed = [call, value](Target& t, void* const*) mutable {
                void* const args[] = {&value};
                call(t, args);
            };
            return true;
        }
    return false;
}

using Remap = Target* (*)(Target*);  // From an object of the original to that of the clone.

// What can be done with a value of one type, whoever holds it.
struct ValueType {
    bool (*read)(void* value, std::string_view text) = nullptr;
    void (*copy)(void* to, const void* from, Remap) = nullptr;
    bool (*point)(void* slot, Target* target) = nullptr;  // Slots only.
    bool (*isSet)(const void* slot) = nullptr;
    const std::type_info* arguments = nullptr;  // Events only.
    void* (*append)(void* list) = nullptr;      // Lists only.
    const ValueType* element = nullptr;
    void (*describe)(void* record, Description&) = nullptr;  // Records only.
};
template <class V>
struct Values {
    static constexpr ValueType type{
        .read =
            [](void* v, std::string_view text) {
                if constexpr (requires(V & value) { FromText(text, value); })
                    return FromText(text, *static_cast<V*>(v));
                else
                    return false;
            },
        .copy = [](void* to, const void* from, Remap) { *static_cast<V*>(to) = *static_cast<const V*>(from); },
        .describe =
            [](void* record, Description& d) {
                if constexpr (requires(V & v) { v.Describe(d); }) static_cast<V*>(record)->Describe(d);
            },
    };
};
template <class T>
struct Values<Weak<T>> {
    static constexpr ValueType type{
        .copy =
            [](void* to, const void* from, Remap map) {
                T* target = static_cast<const Weak<T>*>(from)->Get();
                *static_cast<Weak<T>*>(to) = target ? dynamic_cast<T*>(map(target)) : nullptr;
            },
        .point =
            [](void* slot, Target* target) {
                T* fitting = dynamic_cast<T*>(target);
                if (fitting) *static_cast<Weak<T>*>(slot) = fitting;
                return fitting != nullptr;
            },
        .isSet = [](const void* slot) { return static_cast<const Weak<T>*>(slot)->Get() != nullptr; },
    };
};
template <class... Args>
struct Values<Event<Args...>> {
    static constexpr ValueType type{
        .copy = [](void* to, const void* from,
                   Remap map) { static_cast<EventCore*>(to)->CopyBound(*static_cast<const EventCore*>(from), map); },
        .arguments = &typeid(void(std::decay_t<Args>...)),
    };
};
template <class T>
struct Values<std::vector<T>> {
    static constexpr ValueType type{
        .copy =
            [](void* to, const void* from, Remap map) {
                auto& target = *static_cast<std::vector<T>*>(to);
                const auto& source = *static_cast<const std::vector<T>*>(from);
                target.resize(source.size());
                for (size_t i = 0; i < source.size(); ++i) Values<T>::type.copy(&target[i], &source[i], map);
            },
        .append = [](void* list) -> void* { return &static_cast<std::vector<T>*>(list)->emplace_back(); },
        .element = &Values<T>::type,
    };
};

// The fields and handlers of one type by name. Each type lists its own in Describe, after those of its base.
class Description {
public:
    struct Field {
        std::string_view name;
        std::ptrdiff_t offset;
        const ValueType* type;
        bool optional = false;
    };

    explicit Description(void* sample) : _sample(static_cast<char*>(sample)) {}
    template <class V>
    Description& operator()(const char* name, V& field) {
        fields.push_back({name, reinterpret_cast<char*>(&field) - _sample, &Values<V>::type});
        return *this;
    }
    // A slot that a template may leave empty; all others must be filled.
    template <class V>
    Description& Optional(const char* name, V& field) {
        (*this)(name, field);
        fields.back().optional = true;
        return *this;
    }
    template <class T, class... Args>
    Description& operator()(const char* name, void (T::*method)(Args...)) {
        Handler handler{CallOf<T>(method), &typeid(void(std::decay_t<Args>...)), nullptr};
        if constexpr (sizeof...(Args) == 1) handler.fix = &FixArgument<Args...>;
        handlers.insert_or_assign(name, std::move(handler));
        return *this;
    }
    const Field* Find(std::string_view name) const {
        for (const Field& field : fields)
            if (field.name == name) return &field;
        return nullptr;
    }
    std::vector<Field> fields;
    std::map<std::string_view, Handler> handlers;

private:
    char* _sample;
};

}  // namespace base
