#include "base/Xml.h"

#include <algorithm>
#include <stdexcept>

namespace base {

XmlFile::XmlFile(std::string name, std::string text, unsigned options)
    : _name(std::move(name)), _text(std::move(text)) {
    const auto result = _document.load_buffer(_text.data(), _text.size(), options, pugi::encoding_utf8);
    if (!result) FailAt(result.offset, result.description());
}

void XmlFile::Fail(pugi::xml_node node, std::string_view reason) const { FailAt(node.offset_debug(), reason); }

int XmlFile::LineAt(std::ptrdiff_t offset) const {
    const auto end = std::clamp<std::ptrdiff_t>(offset, 0, static_cast<std::ptrdiff_t>(_text.size()));
    return 1 + static_cast<int>(std::count(_text.begin(), _text.begin() + end, '\n'));
}
void XmlFile::FailAt(std::ptrdiff_t offset, std::string_view reason) const {
    throw std::runtime_error(_name + ":" + std::to_string(LineAt(offset)) + ": " + std::string(reason));
}

}  // namespace base
