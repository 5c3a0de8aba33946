#pragma once

#include "base/Namespaces.h"

#include <memory>
#include <string>

namespace platform {

// A sound by its name. "ui/click" is content/sounds/ui/click.wav or .ogg, there or in a bundle, or else what the build
// made of the recipe click.xml there (see tools/make-sound).
struct AudioClip {
    static std::shared_ptr<const AudioClip> Find(std::string_view name);  // nullptr: there is none.

    std::string name;
    std::string path;  // As an asset; it is read when it is first heard.
};
using AudioClipRef = std::shared_ptr<const AudioClip>;

bool FromText(std::string_view name, AudioClipRef& clip);  // An empty name: none.

}  // namespace platform
