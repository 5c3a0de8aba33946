#pragma once

#include "base/Xml.h"
#include "engine/config/TextParsing.h"

#include <concepts>
#include <string>
#include <vector>

namespace engine {

// One of the engine's XML texts. Comments and declarations count as nodes, since some places allow only elements.
// Everything that is asked for has to be there: each fault is an exception with file and line.
class XmlText : public base::XmlFile {
public:
    // The name is for messages only.
    XmlText(std::string name, std::string text) : XmlFile(std::move(name), std::move(text), pugi::parse_full) {}

    pugi::xml_node child(pugi::xml_node parent, const char* name) const;

    // Throws when anything but elements stands there.
    std::vector<pugi::xml_node> elements(pugi::xml_node parent) const;

    std::string attribute(pugi::xml_node element, const char* name) const;

    // "," separates groups of digits: 1,5 is 15.
    double real(pugi::xml_node element, const char* name) const;
    int integer(pugi::xml_node element, const char* name) const;

    // A number that has to meet a condition, which the message puts in words: "above 0".
    double real(pugi::xml_node element, const char* name, std::predicate<double> auto holds,
                const char* condition) const {
        const double value = real(element, name);
        if (!holds(value)) failAttribute(element, name, std::string("a number ") + condition);
        return value;
    }

    template <typename Enumeration>
    Enumeration name(pugi::xml_node element, const char* attributeName, const char* expected) const {
        if (const auto value = readName<Enumeration>(attribute(element, attributeName))) return *value;
        failAttribute(element, attributeName, expected);
    }

    [[noreturn]] void failAttribute(pugi::xml_node element, const char* name, const std::string& expected) const;
};

}  // namespace engine
