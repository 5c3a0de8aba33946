#pragma once

#include <algorithm>

// A few fields are maps that keep the order in which their keys came, such as Formation.players_on_field: the match
// engine lines a team up by it. They are lists of entries with key() and value(): walk them as lists, use these for the
// rest.
namespace protocol {

template <class Entries, class Key>
auto Find(Entries& entries, const Key& key) -> decltype(&*entries.begin()) {
    const auto found =
        std::find_if(entries.begin(), entries.end(), [&](const auto& entry) { return entry.key() == key; });
    return found == entries.end() ? nullptr : &*found;
}

// A key that is there keeps its place.
template <class Entries, class Key, class Value>
void Set(Entries& entries, const Key& key, const Value& value) {
    auto* entry = Find(entries, key);
    if (!entry) {
        entry = entries.Add();
        entry->set_key(key);
    }
    entry->set_value(value);
}

// The same, but a higher value stays.
template <class Entries, class Key, class Value>
void Raise(Entries& entries, const Key& key, const Value& value) {
    const auto* entry = Find(entries, key);
    if (!entry || entry->value() < value) Set(entries, key, value);
}

template <class Entries, class Key>
void Erase(Entries& entries, const Key& key) {
    entries.erase(std::remove_if(entries.begin(), entries.end(), [&](const auto& entry) { return entry.key() == key; }),
                  entries.end());
}

}  // namespace protocol
