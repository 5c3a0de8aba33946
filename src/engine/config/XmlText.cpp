#include "engine/config/XmlText.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>

namespace engine {

XmlText::XmlText(std::string name, const std::string& text) : _name(std::move(name)), _text(text) {
    const auto result = _document.load_buffer(_text.data(), _text.size(), pugi::parse_full, pugi::encoding_utf8);
    if (!result)
        failAt(result.offset, result.description());
}

pugi::xml_node XmlText::child(pugi::xml_node parent, const char* name) const {
    for (const pugi::xml_node node : parent.children(name))
        if (node.type() == pugi::node_element)
            return node;
    fail(parent, "element <" + std::string(name) + "> expected in <" + parent.name() + ">");
}

std::vector<pugi::xml_node> XmlText::elements(pugi::xml_node parent) const {
    std::vector<pugi::xml_node> result;
    for (const pugi::xml_node node : parent.children()) {
        if (node.type() != pugi::node_element)
            fail(node, "only elements may stand in <" + std::string(parent.name()) + ">, no comment or text");
        result.push_back(node);
    }
    return result;
}

std::string XmlText::attribute(pugi::xml_node element, const char* name) const {
    const pugi::xml_attribute found = element.attribute(name);
    if (!found)
        fail(element, "attribute " + std::string(name) + " expected in <" + element.name() + ">");
    for (pugi::xml_attribute next = found.next_attribute(); next; next = next.next_attribute())
        if (std::string_view(next.name()) == name)
            fail(element, "attribute " + std::string(name) + " given twice");
    return found.value();
}

double XmlText::real(pugi::xml_node element, const char* name) const {
    std::string digits = attribute(element, name);
    std::erase(digits, ',');
    const auto value = readNumber(digits);
    if (!value || !std::isfinite(*value))
        fail(element, name, "a number");
    return *value;
}

int XmlText::integer(pugi::xml_node element, const char* name) const {
    const auto value = readInteger(attribute(element, name));
    if (!value)
        fail(element, name, "a whole number");
    return *value;
}

void XmlText::fail(pugi::xml_node place, const std::string& message) const {
    failAt(place.offset_debug(), message);
}

void XmlText::fail(pugi::xml_node element, const char* attributeName, const std::string& expected) const {
    fail(element, std::string(attributeName) + "=\"" + element.attribute(attributeName).value() + "\": " + expected + " expected");
}

void XmlText::failAt(ptrdiff_t offset, const std::string& message) const {
    const auto end = _text.begin() + std::clamp<ptrdiff_t>(offset, 0, _text.size());
    const auto line = 1 + std::count(_text.begin(), end, '\n');
    throw std::runtime_error(_name + ":" + std::to_string(line) + ": " + message);
}

}
