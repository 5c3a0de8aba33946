#pragma once

#include "platform/scene/Object.h"

#include <functional>

namespace platform {

// Object trees from XML. A file is read once; windows are clones of what it made.
//
//   <object name="dialog" size="800 432">
//     <PopupInfoWindow _text="text" _rightButton="ok"/>           component, fields by name; slots name an object
//     <object name="text"><Label key="hello"/></object>
//     <use name="ok" template="Button">                           another template, here with changes
//       <Button OnClick="dialog.RightButtonClick; music.Play(3)"/>
//       <at path="label"><Label key="ok"/></at>
//     </use>
//   </object>
//
// Every mistake throws std::runtime_error "file:line: what was expected".
class Templates {
public:
    explicit Templates(std::function<std::string(const std::string& name)> read) : _read(std::move(read)) {}
    const Object& Get(const std::string& name);
    Object& Make(const std::string& name, Object& parent) { return Get(name).Children().at(0)->CloneInto(parent); }

private:
    std::function<std::string(const std::string&)> _read;
    std::map<std::string, std::unique_ptr<Object>> _loaded;
};

}  // namespace platform
