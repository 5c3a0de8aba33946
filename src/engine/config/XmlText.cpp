/*
 * Looks up elements and attributes in a parsed XML text and converts their values. The number
 * readers go through attribute(), so a missing or doubled attribute fails before any conversion,
 * and faults end in Fail with the node they belong to.
 */
#include "engine/config/XmlText.h"

#include "base/Text.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace engine {

pugi::xml_node XmlText::child(pugi::xml_node parent, const char* name) const {
    // Other kinds of node, such as processing instructions, can bear a name too, hence the check
    // of the type.
    for (const pugi::xml_node node : parent.children(name))
        if (node.type() == pugi::node_element) return node;
    const std::string place =
        parent.type() == pugi::node_document ? "at the top" : "in <" + std::string(parent.name()) + ">";
    Fail(parent, "element <" + std::string(name) + "> expected " + place);
}

std::vector<pugi::xml_node> XmlText::elements(pugi::xml_node parent) const {
    std::vector<pugi::xml_node> result;
    for (const pugi::xml_node node : parent.children()) {
        if (node.type() != pugi::node_element)
            Fail(node, "only elements may stand in <" + std::string(parent.name()) + ">, no comment or text");
        result.push_back(node);
    }
    return result;
}

std::string XmlText::attribute(pugi::xml_node element, const char* name) const {
    // pugixml's attribute() returns the first match and says nothing of a second one, so they are
    // counted here.
    const auto count =
        std::ranges::count(element.attributes(), std::string_view(name),
                           [](const pugi::xml_attribute& attribute) { return std::string_view(attribute.name()); });
    if (count != 1) Fail(element, "attribute " + std::string(name) + " expected once in <" + element.name() + ">");
    return element.attribute(name).value();
}

double XmlText::real(pugi::xml_node element, const char* name) const {
    std::string digits = attribute(element, name);
    // Works on a copy: "1,500" is read as 1500, while a message still quotes the attribute as
    // written.
    std::erase(digits, ',');
    const auto value = base::ReadNumber(digits);
    // Infinity and NaN are refused even if they can be read as numbers.
    if (!value || !std::isfinite(*value)) failAttribute(element, name, "a number");
    return *value;
}

int XmlText::integer(pugi::xml_node element, const char* name) const {
    const auto value = base::ReadInteger(attribute(element, name));
    // The range is checked before the cast, which would otherwise change a value too large for
    // int.
    if (!value || !std::in_range<int>(*value)) failAttribute(element, name, "a whole number");
    return static_cast<int>(*value);
}

void XmlText::failAttribute(pugi::xml_node element, const char* name, const std::string& expected) const {
    Fail(element, std::string(name) + "=\"" + element.attribute(name).value() + "\": " + expected + " expected");
}

}  // namespace engine
