#include "base/Json.h"

#include <algorithm>
#include <nlohmann/json.hpp>
#include <stdexcept>

namespace base {

namespace {
using Json = nlohmann::ordered_json;  // Objects with free keys keep their order.
constexpr int DEEPEST = 64;

class Reader {
public:
    explicit Reader(std::string_view file) : _place(std::string(file) + ":") {}

    void Read(void* value, const ValueType& type, const Json& json) {
        if (json.is_null()) return;  // As if it were not there.
        switch (type.kind) {
            case ValueKind::RECORD:
                return ReadRecord(value, type, json);
            case ValueKind::LIST:
                return ReadList(value, type, json);
            case ValueKind::FREE_KEYS:
                return ReadFreeKeys(value, type, json);
            case ValueKind::FLAG:
                return ReadScalar(value, type, json, json.is_boolean(), "true or false");
            case ValueKind::NUMBER:
                return ReadScalar(value, type, json, json.is_number(), "a number that fits");
            case ValueKind::TEXT:
                return ReadScalar(value, type, json, json.is_string(), "a text that fits");
        }
    }

private:
    // Adds a step to the place that errors name, for as long as it is in there.
    class Step {
    public:
        Step(std::string& place, const std::string& step) : _place(place), _length(place.size()) {
            place += place.back() == ':' ? " " + step : step.front() == '[' ? step : "." + step;
        }
        ~Step() { _place.resize(_length); }

    private:
        std::string& _place;
        size_t _length;
    };

    [[noreturn]] void Fail(const std::string& expected, const Json& json) const {
        std::string found = json.dump(-1, ' ', false, Json::error_handler_t::replace);
        if (found.size() > 40) found = found.substr(0, 40) + "...";
        throw std::runtime_error(_place + (_place.back() == ':' ? " " : ": ") + expected + " expected, not " + found);
    }
    void ReadScalar(void* value, const ValueType& type, const Json& json, bool fits, const char* expected) {
        if (fits && type.read) {
            if (json.is_string() ? type.read(value, json.get_ref<const std::string&>())
                                 : ReadNumberInto(value, type, json))
                return;
        }
        Fail(expected, json);
    }
    static bool ReadNumberInto(void* value, const ValueType& type, const Json& json) {
        if (type.read(value, json.dump())) return true;
        if (!json.is_number_float()) return false;
        // 3.0 is a whole number as well.
        const double number = json.get<double>();
        return number == static_cast<double>(static_cast<int64_t>(std::clamp(number, -9e15, 9e15))) &&
               type.read(value, std::to_string(static_cast<int64_t>(number)));
    }
    void ReadRecord(void* value, const ValueType& type, const Json& json) {
        if (!json.is_object()) Fail("an object", json);
        const Description& description = type.record();
        for (const auto& [key, element] : json.items()) {
            const auto* field = description.Find(key);
            if (!field || field->type->point || field->type->arguments) continue;
            const Step step(_place, key);
            Read(static_cast<char*>(value) + field->offset, *field->type, element);
        }
        if (type.afterReading) type.afterReading(value);
    }
    void ReadList(void* value, const ValueType& type, const Json& json) {
        if (!json.is_array()) Fail("a list", json);
        type.clear(value);
        for (size_t i = 0; i < json.size(); ++i) {
            const Step step(_place, "[" + std::to_string(i) + "]");
            Read(type.append(value), *type.element, json[i]);
        }
    }
    void ReadFreeKeys(void* value, const ValueType& type, const Json& json) {
        if (!json.is_object()) Fail("an object", json);
        type.clear(value);
        for (const auto& [key, element] : json.items()) {
            const Step step(_place, key.empty() ? "\"\"" : key);
            void* to = type.insert(value, key);
            if (!to) Fail("another key", Json(key));
            Read(to, *type.element, element);
        }
    }

    std::string _place;
};

Json Written(const void* value, const ValueType& type) {
    switch (type.kind) {
        case ValueKind::RECORD: {
            Json object = Json::object();
            const Description& description = type.record();
            for (const auto& field : description.fields)
                if (!field.type->point && !field.type->arguments && description.Find(field.name) == &field)
                    object[std::string(field.name)] =
                        Written(static_cast<const char*>(value) + field.offset, *field.type);
            return object;
        }
        case ValueKind::LIST: {
            Json list = Json::array();
            type.walk(value, [&](std::string_view, const void* e) { list.push_back(Written(e, *type.element)); });
            return list;
        }
        case ValueKind::FREE_KEYS: {
            Json object = Json::object();
            type.walk(value, [&](std::string_view key, const void* e) {
                object[std::string(key)] = Written(e, *type.element);
            });
            return object;
        }
        case ValueKind::FLAG:
            return type.write(value) == "true";
        case ValueKind::NUMBER: {
            Json number = Json::parse(type.write(value), nullptr, false);
            return number.is_discarded() ? Json() : number;  // JSON has no word for infinity.
        }
        case ValueKind::TEXT:
            break;
    }
    return type.write ? Json(type.write(value)) : Json();
}
}  // namespace

void ReadJson(void* value, const ValueType& type, std::string_view text, std::string_view file) {
    // Copying and printing a value are recursive: a text from outside could use up the stack.
    const auto refuseDepth = [file](int depth, Json::parse_event_t, Json&) {
        if (depth > DEEPEST) throw std::runtime_error(std::string(file) + ": nested too deeply");
        return true;
    };
    Json json;
    try {
        json = Json::parse(text, refuseDepth);
    } catch (const Json::parse_error& error) {
        const auto end = text.begin() + static_cast<std::ptrdiff_t>(std::min(error.byte, text.size()));
        throw std::runtime_error(std::string(file) + ":" + std::to_string(1 + std::count(text.begin(), end, '\n')) +
                                 ": no valid JSON here");
    } catch (const Json::out_of_range&) { throw std::runtime_error(std::string(file) + ": a number is too large"); }
    Reader(file).Read(value, type, json);
}

std::string WriteJson(const void* value, const ValueType& type, int indent) {
    return Written(value, type).dump(indent, ' ', false, Json::error_handler_t::replace);
}

}  // namespace base
