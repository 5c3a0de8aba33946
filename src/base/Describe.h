#pragma once

#include "base/EnumNames.h"
#include "base/Event.h"
#include "base/Text.h"

#include <charconv>
#include <cstddef>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <type_traits>
#include <typeinfo>
#include <utility>
#include <vector>

namespace base {

class Description;

// Turns text into a value; overload it for more types.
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
template <class E>
requires(std::is_enum_v<E>) bool FromText(std::string_view text, E& value) {
    for (const auto& [name, named] : Names(E{}))
        if (name == text) {
            value = named;
            return true;
        }
    return false;
}
template <class E>
requires(std::is_enum_v<E>) std::string ToText(E value) {
    for (const auto& [name, named] : Names(E{}))
        if (named == value) return std::string(name);
    return {};
}
inline const std::string& ToText(const std::string& value) { return value; }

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

// How a value looks in a text of records.
enum class ValueKind { TEXT, NUMBER, FLAG, RECORD, LIST, FREE_KEYS };

// What can be done with a value of one type, whoever holds it.
struct ValueType {
    ValueKind kind = ValueKind::TEXT;
    bool (*read)(void* value, std::string_view text) = nullptr;
    std::string (*write)(const void* value) = nullptr;
    void (*copy)(void* to, const void* from, Remap) = nullptr;

    // Slots only.
    bool (*point)(void* slot, Target* target) = nullptr;
    bool (*isSet)(const void* slot) = nullptr;

    const std::type_info* arguments = nullptr;  // Events only.

    // Lists and objects with free keys only.
    const ValueType* element = nullptr;
    void* (*append)(void* list) = nullptr;
    void* (*insert)(void* map, std::string_view key) = nullptr;  // nullptr: the key does not fit.
    void (*clear)(void* list) = nullptr;
    void (*walk)(const void* list, const std::function<void(std::string_view key, const void* element)>&) = nullptr;

    // Records only.
    const Description& (*record)() = nullptr;
    void (*afterReading)(void* record) = nullptr;
};
template <class V>
constexpr ValueKind KindOf() {
    if constexpr (std::is_same_v<V, bool>)
        return ValueKind::FLAG;
    else if constexpr (std::is_arithmetic_v<V>)
        return ValueKind::NUMBER;
    else if constexpr (requires(V & v, Description & d) { v.Describe(d); })
        return ValueKind::RECORD;
    else
        return ValueKind::TEXT;
}
template <class V>
const Description& RecordOf();

template <class V>
struct Values {
    static constexpr ValueType Make() {
        ValueType type;
        type.kind = KindOf<V>();
        if constexpr (requires(V & value) { FromText(std::string_view(), value); })
            type.read = [](void* v, std::string_view text) { return FromText(text, *static_cast<V*>(v)); };
        if constexpr (requires(const V& value) { std::string(ToText(value)); })
            type.write = [](const void* v) { return std::string(ToText(*static_cast<const V*>(v))); };
        type.copy = [](void* to, const void* from, Remap) { *static_cast<V*>(to) = *static_cast<const V*>(from); };
        if constexpr (KindOf<V>() == ValueKind::RECORD) type.record = &RecordOf<V>;
        if constexpr (requires(V & value) { value.AfterReading(); })
            type.afterReading = [](void* v) { static_cast<V*>(v)->AfterReading(); };
        return type;
    }
    static constexpr ValueType type = Make();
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
    using List = std::vector<T>;
    static constexpr ValueType type{
        .kind = ValueKind::LIST,
        .copy =
            [](void* to, const void* from, Remap map) {
                auto& target = *static_cast<List*>(to);
                const auto& source = *static_cast<const List*>(from);
                target.resize(source.size());
                for (size_t i = 0; i < source.size(); ++i) Values<T>::type.copy(&target[i], &source[i], map);
            },
        .element = &Values<T>::type,
        .append = [](void* list) -> void* { return &static_cast<List*>(list)->emplace_back(); },
        .clear = [](void* list) { static_cast<List*>(list)->clear(); },
        .walk =
            [](const void* list, const std::function<void(std::string_view, const void*)>& visit) {
                for (const T& element : *static_cast<const List*>(list)) visit({}, &element);
            },
    };
};
// An object with free keys: std::map<Key, T>, or a list of pairs, which keeps the order.
template <class Map, class Key, class T>
struct FreeKeyValues {
    static constexpr ValueType type{
        .kind = ValueKind::FREE_KEYS,
        .copy = [](void* to, const void* from, Remap) { *static_cast<Map*>(to) = *static_cast<const Map*>(from); },
        .element = &Values<T>::type,
        .insert = [](void* map, std::string_view text) -> void* {
            Key key{};
            if (!FromText(text, key)) return nullptr;
            if constexpr (requires(Map & m) { m[key]; })
                return &(*static_cast<Map*>(map))[key];
            else
                return &static_cast<Map*>(map)->emplace_back(key, T{}).second;
        },
        .clear = [](void* map) { static_cast<Map*>(map)->clear(); },
        .walk =
            [](const void* map, const std::function<void(std::string_view, const void*)>& visit) {
                for (const auto& [key, element] : *static_cast<const Map*>(map)) visit(ToText(key), &element);
            },
    };
};
template <class Key, class T, class Order>
struct Values<std::map<Key, T, Order>> : FreeKeyValues<std::map<Key, T, Order>, Key, T> {};
template <class Key, class T>
struct Values<std::vector<std::pair<Key, T>>> : FreeKeyValues<std::vector<std::pair<Key, T>>, Key, T> {};

// Several members, each by the name that it has in the code: d.FIELDS(_title, _price, &Shop::OnBuy);
#define FIELDS(...) Fields(#__VA_ARGS__, __VA_ARGS__)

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
    Description& operator()(std::string_view name, V& field) {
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
    Description& operator()(std::string_view name, void (T::*method)(Args...)) {
        Handler handler{CallOf<T>(method), &typeid(void(std::decay_t<Args>...)), nullptr};
        if constexpr (sizeof...(Args) == 1) handler.fix = &FixArgument<Args...>;
        handlers.insert_or_assign(name, std::move(handler));
        return *this;
    }
    template <class... Members>
    Description& Fields(std::string_view names, Members&&... members) {
        ((*this)(TakeName(names), std::forward<Members>(members)), ...);
        return *this;
    }
    const Field* Find(std::string_view name) const {  // A derived type's field hides one of its base.
        for (auto field = fields.rbegin(); field != fields.rend(); ++field)
            if (field->name == name) return &*field;
        return nullptr;
    }
    std::vector<Field> fields;
    std::map<std::string_view, Handler> handlers;

private:
    // Of "_title, &Shop::OnBuy" first "_title", then "OnBuy". Inlined for each member it would swell the program.
    [[gnu::noinline]] static std::string_view TakeName(std::string_view& names) {
        const std::string_view name = names.substr(0, names.find(','));
        names.remove_prefix(std::min(name.size() + 1, names.size()));
        return name.substr(name.find_last_of(" :&") + 1);
    }

    char* _sample;
};

template <class V>
const Description& RecordOf() {
    static const Description description = [] {
        V sample{};
        Description d(&sample);
        sample.Describe(d);
        return d;
    }();
    return description;
}

}  // namespace base
