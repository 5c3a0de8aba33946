#pragma once

#include "base/Describe.h"

#include <string>
#include <string_view>

namespace base {

// JSON into records that describe their fields, and back. Keys are the fields' exact names; a field that the text does
// not mention keeps its value, a key that names no field is skipped. Objects with free keys fill a std::map, or a
// std::vector of pairs, which keeps their order. A record with a method `AfterReading` is told when it is complete.
//
// A mistake throws std::runtime_error "file: Levels[3].Price: a whole number expected, not \"x\"".
void ReadJson(void* value, const ValueType& type, std::string_view text, std::string_view file);
std::string WriteJson(const void* value, const ValueType& type, int indent);

template <class T>
void ReadJson(T& value, std::string_view text, std::string_view file) {
    ReadJson(&value, Values<T>::type, text, file);
}
template <class T>
T FromJson(std::string_view text, std::string_view file) {
    T value{};
    ReadJson(value, text, file);
    return value;
}

// In one line unless an indent is given.
template <class T>
std::string ToJson(const T& value, int indent = -1) {
    return WriteJson(&value, Values<T>::type, indent);
}

}  // namespace base
