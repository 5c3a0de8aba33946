#pragma once

#include "base/Namespaces.h"

#include <pugixml.hpp>
#include <string>
#include <string_view>

namespace base {

// A read XML file that knows in which line each node stands. Nothing outside the file is ever read: external entities
// stay unread, as do those that a file declares itself.
class XmlFile {
public:
    // Throws std::runtime_error "name:line: reason". pugi::parse_full shows comments and declarations as nodes too.
    XmlFile(std::string name, std::string text, unsigned options = pugi::parse_default);

    const pugi::xml_document& Document() const { return _document; }
    pugi::xml_node Root() const { return _document.document_element(); }
    const std::string& Name() const { return _name; }

    int Line(pugi::xml_node node) const { return LineAt(node.offset_debug()); }
    [[noreturn]] void Fail(pugi::xml_node node, std::string_view reason) const;

private:
    int LineAt(std::ptrdiff_t offset) const;
    [[noreturn]] void FailAt(std::ptrdiff_t offset, std::string_view reason) const;

    std::string _name, _text;
    pugi::xml_document _document;
};

}  // namespace base
