#pragma once

#include "engine/config/TextParsing.h"

#include <pugixml.hpp>

#include <concepts>
#include <string>
#include <vector>

namespace engine {

// An XML text whose faults are reported with file and line. Comments and declarations count as nodes, since some
// places allow nothing but elements.
class XmlText {
public:
    // The name is for messages only.
    XmlText(std::string name, const std::string& text);

    pugi::xml_node document() const { return _document; }

    // Throws when there is no such element.
    pugi::xml_node child(pugi::xml_node parent, const char* name) const;

    // Throws when anything but elements stands there.
    std::vector<pugi::xml_node> elements(pugi::xml_node parent) const;

    // Throws when the attribute is missing or given twice.
    std::string attribute(pugi::xml_node element, const char* name) const;

    // "," separates groups of digits: 1,5 is 15.
    double real(pugi::xml_node element, const char* name) const;
    int integer(pugi::xml_node element, const char* name) const;

    // Reads a number that has to meet a condition; the demand, such as "above 0", goes into the message.
    double real(pugi::xml_node element, const char* name, const char* demand, std::predicate<double> auto holds) const {
        const double value = real(element, name);
        if (!holds(value))
            fail(element, name, demand);
        return value;
    }

    template <typename Enumeration>
    Enumeration name(pugi::xml_node element, const char* attributeName, const char* expected) const {
        if (const auto value = readName<Enumeration>(attribute(element, attributeName)))
            return *value;
        fail(element, attributeName, expected);
    }

    [[noreturn]] void fail(pugi::xml_node place, const std::string& message) const;

    // For an attribute that isn't what it should be.
    [[noreturn]] void fail(pugi::xml_node element, const char* attributeName, const std::string& expected) const;

private:
    [[noreturn]] void failAt(ptrdiff_t offset, const std::string& message) const;

    std::string _name;
    std::string _text;
    pugi::xml_document _document;
};

}
