#pragma once

#include "platform/scene/Object.h"

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

namespace platform {

// Object trees from XML. A file is read once; windows are clones of what it made.
//
//   <object name="dialog" size="800 432">
//     <PopupInfoWindow _text="text" _rightButton="ok" sizes="1; 2">   a component with its fields by name
//       <tabs><tab Title="a" page="first"/></tabs>                    and its lists of records
//     </PopupInfoWindow>
//     <object name="text" layer="UI" tag="Hint" active="false"><Label key="hello"/></object>
//     <use name="ok" template="Button">                               another template, here with changes
//       <Button OnClick="dialog.RightButtonClick; music.Play(3); text.SetActive(true)"/>
//       <at path="label"><Label key="ok"/></at>
//     </use>
//   </object>
//
// A slot names the nearest object: below its own component, else around it. One that isn't mentioned takes the object
// of its own name. Every mistake throws std::runtime_error "file:line: what was expected".
class Templates {
public:
    // `read` gives a template's text by its name and throws if there is none.
    explicit Templates(std::function<std::string(const std::string& name)> read) : _read(std::move(read)) {}

    const Object& Get(const std::string& name);
    Object& Make(const std::string& name, Object& parent) { return Get(name).CloneInto(parent); }

private:
    struct Loaded {
        std::unique_ptr<Object> holder;  // The template is its only child.
        std::string text;
        bool isLoading = false;
    };
    Loaded& Read(const std::string& name);

    std::function<std::string(const std::string&)> _read;
    std::map<std::string, Loaded> _loaded;
};

}  // namespace platform
