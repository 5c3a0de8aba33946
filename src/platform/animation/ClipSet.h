#pragma once

#include "platform/animation/Clip.h"

#include <memory>

namespace platform {

struct ClipSet;
using ClipSetRef = std::shared_ptr<const ClipSet>;

// The clips of one file of content/clips, and the ways between them if they are an animator's states.
//
//   <clips>
//     <clip name="Show">...</clip>                                   the first is played by default; see Clip
//     <transition from="Show" to="Idle"/>                            no condition: when the clip has ended
//     <transition to="Hide" when="close" fade="0.1"/>                no `from`: from every other state
//     <transition from="Idle" to="Glow" when="lit; !busy; level>2" atEnd="true"/>
//   </clips>
//
// A condition names a trigger or bool, or compares a float. Of several ways the first that is open is taken.
struct ClipSet {
    struct Condition {
        enum Test { SET, NOT_SET, ABOVE, BELOW } test;
        std::string parameter;
        float limit = 0;
    };
    struct Transition {
        const Clip* from;  // nullptr: any.
        const Clip* to;
        std::vector<Condition> conditions;
        bool atEnd;
        float fadeSeconds;
    };

    // Both throw std::runtime_error "file:line: what was expected".
    static ClipSetRef Read(const std::string& name, std::string text);
    static ClipSetRef Find(const std::string& name);  // Read once. nullptr: there is no such file.

    const Clip* FindClip(std::string_view name) const;

    std::vector<Clip> clips;  // At least one.
    std::vector<Transition> transitions;
};

bool FromText(std::string_view name, ClipSetRef& set);

}  // namespace platform
