#pragma once

#include "protocol/Fwd.h"

#include <memory>
#include <string>
#include <string_view>
#include <vector>

// What all records have in common: reading them from outside, comparing, logging, holding them and their parts.
namespace protocol {

// An empty record by its full name, such as "vamra.ShopPack" or "google.protobuf.BoolValue"; nullptr for other names.
std::shared_ptr<Record> Create(std::string_view name);

// Reads bytes from outside into an empty record. False when they are broken: use nothing of the record then.
// Fields that the record does not know are dropped.
[[nodiscard]] bool Decode(std::string_view bytes, Record& record);

template <class T>
std::shared_ptr<T> Decode(std::string_view bytes) {
    auto record = std::make_shared<T>();
    return Decode(bytes, *record) ? record : nullptr;
}

// An absent record differs from an empty one; the order of map entries does not matter.
bool Equal(const Record& a, const Record& b);

// One line for the log. Tokens, logins, receipts and referral codes are blanked.
std::string Text(const Record& record);

// The resource changes that an answer brings, in the order in which to apply them. An answer has one field for them:
// of several the one declared last counts, and those deeper inside are only for show.
std::vector<const vamra::ResourceUpdate*> ResourceUpdates(const Record& answer);

// A part of a decoded answer for somebody who keeps it: the answer lives as long as one of its parts is held.
// Never clear or replace a part that may be held so; change it in place.
template <class Whole, class T>
std::shared_ptr<T> Part(const std::shared_ptr<Whole>& whole, T* part) {
    return part ? std::shared_ptr<T>(whole, part) : nullptr;
}

// The same for a list, from which the holder may take elements out: Parts(profile, details.mutable_kickers()).
template <class Whole, template <class> class List, class T>
std::vector<std::shared_ptr<T>> Parts(const std::shared_ptr<Whole>& whole, List<T>* list) {
    std::vector<std::shared_ptr<T>> parts;
    parts.reserve(list->size());
    for (T& part : *list) parts.push_back(Part(whole, &part));
    return parts;
}

}  // namespace protocol
