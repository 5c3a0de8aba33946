#pragma once

#include "base/Describe.h"
#include "base/Xml.h"

namespace base {

enum class Presence { OPTIONAL, REQUIRED };

// Reads an attribute through its type's FromText, or fails with file and line. An absent one leaves the value as it is.
template <class V>
void ReadAttribute(const XmlFile& file, pugi::xml_node node, const char* name, V& value,
                   Presence presence = Presence::OPTIONAL) {
    const pugi::xml_attribute attribute = node.attribute(name);
    if (!attribute && presence == Presence::REQUIRED) file.Fail(node, std::string(name) + " expected");
    if (attribute && !FromText(attribute.value(), value))
        file.Fail(node, std::string(name) + ": \"" + attribute.value() + "\" does not fit");
}

}  // namespace base
