#pragma once

#include "platform/input/PointerEvents.h"
#include "platform/ui/Canvas.h"

#include <optional>
#include <string>
#include <vector>

// What a player sees of the game's world, and what he can reach. Places are pixels from the lower left corner.
namespace client::playtest {

// A graphic on the screen.
struct Seen {
    Graphic* graphic;
    mat4 toScreen;
    Rect place;  // Whole, also where it is cut off.
    Rect clip;   // By masks and the screen's edges.
    float alpha;
    bool takesHits;

    Rect Visible() const { return Intersection(place, clip); }
};
std::vector<Seen> Look();  // Back to front, also what is transparent or cut off.
Rect OnScreen(const Rect& local, const mat4& toScreen);

std::string PlainText(const Object& object);  // Of its label, without markup; empty when it has none.
std::string PathOf(const Object& object);     // From its window or scene down.
bool IsWithin(const Object& object, const Object& outer);
std::vector<std::string> OpenWindows();

// The objects that a walk's name means, as tests/walks/README.md tells, in the order of the tree.
enum class Where { SHOWN, ALSO_SCROLLED_AWAY };
std::vector<Object*> FindNamed(const std::string& name, Where where = Where::SHOWN);

Object* HitAt(vec2 position);
Object* ReceiverOf(Object* hit);  // Who hears of a press on it.
bool IsDisabled(const Object& object);
std::optional<vec2> ReachablePoint(const Object& object);  // Where a press reaches it; nullopt: it is covered.

std::string DescribeScreen();  // The shown texts and what can be pressed, for whoever writes a walk.

}  // namespace client::playtest
