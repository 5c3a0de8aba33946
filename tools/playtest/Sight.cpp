/*
 * Tells what is drawn, what takes hits and where a press would land. Look lists the graphics in
 * drawing order, and both the search by name and the description of the screen start from it. A
 * press is judged by asking the event system what lies at a point and climbing from there to
 * whoever handles it; things in space are probed over a grid. Nothing is kept between calls, so
 * pointers in the results last only as long as the world's objects.
 */
#include "playtest/Sight.h"

#include "app/Game.h"
#include "base/Utf8.h"
#include "platform/scene/Scenes.h"
#include "platform/scene/Search.h"
#include "platform/space/Camera.h"
#include "platform/space/Collider.h"
#include "platform/ui/ScrollRect.h"
#include "platform/ui/Selectable.h"
#include "playtest/English.h"
#include "ui/text/RichLayout.h"
#include "ui/text/TovikUIText.h"
#include "ui/windows/Window.h"

#include <algorithm>
#include <unordered_set>

namespace client::playtest {

namespace {
constexpr float FAINTEST = .05f;
constexpr std::string_view WORD_JOINER = "\u2060";

Rect WholeScreen() { return {vec2(0), Game::World().Shared<Canvases>().ScreenSize()}; }

// False for things in space, which have no root canvas, as well as for a canvas that is not seen.
bool IsOnScreenCanvas(const Object& object) {
    const Canvas* canvas = object.transform.RootCanvas();
    return canvas && canvas->IsSeen();
}

// One step of a name: thing, "text", @key or thing["text"].
struct NameStep {
    std::string object, key;
    std::optional<std::string> text;
};

// Splits the name at slashes. Shop/buy["Get"]#2 gives the step Shop, the step buy with the text
// get, and the number 2; without # the number stays as the caller set it.
std::vector<NameStep> ReadName(std::string_view name, size_t& number) {
    std::vector<NameStep> steps(1);
    for (size_t at = 0; at < name.size(); ++at) {
        const char sign = name[at];
        if (sign == '"') {
            // Jumping to the closing quote keeps slashes and other signs inside a text from being
            // read as marks. An unclosed text runs to the end.
            const size_t end = std::min(name.find('"', at + 1), name.size());
            steps.back().text = LowerCase(std::string(name.substr(at + 1, end - at - 1)));
            at = end;
        } else if (sign == '#') {
            const auto count = ReadInteger(name.substr(at + 1));
            if (!count || *count < 1) throw std::invalid_argument(std::string(name) + ": only a number at its end");
            number = static_cast<size_t>(*count);
            break;
        } else if (sign == '/') {
            steps.emplace_back();
        } else if (sign != '[' && sign != ']') {
            (sign == '@' || !steps.back().key.empty() ? steps.back().key : steps.back().object) += sign;
        }
    }
    return steps;
}

class Finder {
public:
    // Marks what shows together with all that is above it, so a group counts as shown through any
    // of its parts.
    explicit Finder(Where where) {
        for (const Seen& seen : Look()) {
            Object* object = &seen.graphic->GetObject();
            const bool counts =
                !seen.Visible().IsEmpty() || (where == Where::ALSO_SCROLLED_AWAY && GetInParents<ScrollRect>(*object));
            // Climbing ends at the first object already marked, since those above it were marked
            // with it.
            if (counts && (seen.alpha > FAINTEST || seen.takesHits))
                while (object && _shown.insert(object).second) object = object->Parent();
        }
    }

    // A whole text goes before a part of one.
    std::vector<Object*> Find(std::span<const NameStep> steps) {
        std::vector<Object*> found;
        for (const bool whole : {true, false}) {
            _wholeTexts = whole;
            if (found.empty()) Search(Game::World().Root(), steps, found);
        }
        return found;
    }

private:
    // What is not on a seen canvas is let through unjudged, so things in space can be found by
    // name.
    bool IsShown(const Object& object) const { return _shown.contains(&object) || !IsOnScreenCanvas(object); }

    bool Says(const Object& object, const NameStep& step) const {
        if (!object.Get<Text>() || !IsShown(object)) return false;
        const auto* label = object.Get<TovikUIText>();
        if (!step.key.empty()) return label && label->Alias() == step.key.substr(1);
        if (!label && object.Parent()->Get<TovikUIText>()) return false;  // A piece of a rich text.
        // The step's text is already in lower case, so only the reading is changed. For play, a
        // whole match takes "Play" but not "Play again", while a part takes both.
        return std::ranges::any_of(Readings(PlainText(object)), [&](const auto& reading) {
            const std::string text = LowerCase(reading);
            return _wholeTexts ? text == *step.text : text.find(*step.text) != text.npos;
        });
    }

    bool Fits(const Object& object, const NameStep& step) const {
        if (step.object.empty()) return Says(object, step);
        if (object.name != step.object || !IsShown(object)) return false;
        return (!step.text && step.key.empty()) || WalkActive(object, [&](Object& part) { return Says(part, step); });
    }

    // Goes depth first, which gives the order of the tree and so the meaning of #2. A child that
    // does not fit passes the same steps on, so levels between two named things may be left out.
    void Search(const Object& from, std::span<const NameStep> steps, std::vector<Object*>& found) const {
        for (const auto& child : from.Children()) {
            if (!child->IsActive()) continue;
            const bool fits = Fits(*child, steps[0]);
            if (fits && steps.size() == 1) found.push_back(child.get());
            // For a name such as title/"shop" where title itself carries the text; the search
            // below it would miss that.
            if (fits && steps.size() == 2 && steps[1].object.empty() && Says(*child, steps[1]))
                found.push_back(child.get());
            Search(*child, fits && steps.size() > 1 ? steps.subspan(1) : steps, found);
        }
    }

    std::unordered_set<const Object*> _shown;
    bool _wholeTexts = true;
};

// A label or picture that takes no hits itself is reached through the button that it lies on.
bool Reaches(vec2 position, const Object& object) {
    Object* hit = HitAt(position);
    if (!hit) return false;
    const Object* receiver = ReceiverOf(hit);
    // Three ways to reach it: the hit lies in the object, the object lies in what was hit, or both
    // lie under the same receiver.
    return IsWithin(*hit, object) || IsWithin(object, *hit) || (receiver && IsWithin(object, *receiver));
}

// What takes hits without showing anything may hand them on to the colliders behind it.
const Object* HitInSpace(vec2 point) {
    const Object* hit = HitAt(point);
    const Camera* camera = Camera::Main(Game::World());
    // Only a hit on a NonDrawingGraphic is looked through; any other covers what is behind it.
    if (!hit || !camera || !hit->Get<NonDrawingGraphic>()) return hit;
    const auto behind = Collider::Raycast(Game::World(), camera->ScreenPointToRay(point), camera->lens.farPlane);
    return behind ? behind->object.Get() : hit;
}

std::optional<vec2> ReachablePointInSpace(const Object& object) {
    constexpr int COLUMNS = 64, ROWS = 36;
    std::vector<vec2> points;
    vec2 sum(0);
    for (int cell = 0; cell < COLUMNS * ROWS; ++cell) {
        // The middle of a cell: at 1280 by 720 a cell is 20 pixels wide and high, so cell 65 gives
        // 30, 30. What is smaller than a cell may slip through the grid.
        const vec2 point = (vec2(cell % COLUMNS, cell / COLUMNS) + .5f) / vec2(COLUMNS, ROWS) * WholeScreen().max;
        if (const Object* hit = HitInSpace(point); hit && IsWithin(*hit, object)) sum += points.emplace_back(point);
    }
    if (points.empty()) return std::nullopt;
    const vec2 middle = sum / static_cast<float>(points.size());
    // The middle itself may be covered or lie in a gap, so the nearest probed point is taken,
    // which is known to hit.
    return std::ranges::min(points, {}, [middle](vec2 point) { return glm::distance(point, middle); });
}
}  // namespace

// All four corners are needed, since a turned item can have any of them outermost. A rectangle
// from 0, 0 to 2, 1, turned a quarter to the left about 0, 0, spans x from -1 to 0 and y from 0 to
// 2.
Rect OnScreen(const Rect& local, const mat4& toScreen) {
    const auto corner = [&toScreen](float x, float y) {
        const vec2 point(toScreen * glm::vec4(x, y, 0, 1));
        return Rect{point, point};
    };
    return Union(Union(corner(local.min.x, local.min.y), corner(local.min.x, local.max.y)),
                 Union(corner(local.max.x, local.min.y), corner(local.max.x, local.max.y)));
}

std::vector<Seen> Look() {
    std::vector<Seen> all;
    for (Canvas* canvas : Game::World().Shared<Canvases>().InDrawOrder()) {
        if (!IsOnScreenCanvas(canvas->GetObject())) continue;
        const mat4 canvasToScreen = canvas->Transform().RootCanvas()->ToScreen();
        for (const CanvasItem& item : canvas->Items()) {
            // The end of a mask shows nothing. Its beginning is kept where it takes hits, and is
            // listed with an alpha of zero.
            if (item.kind == CanvasItem::POP_MASK || (item.kind == CanvasItem::PUSH_MASK && !item.takesHits)) continue;
            const mat4 toScreen = canvasToScreen * item.toCanvas;
            all.push_back({item.graphic, toScreen, OnScreen(item.graphic->Transform().LocalRect(), toScreen),
                           Intersection(OnScreen(item.clip, canvasToScreen), WholeScreen()),
                           item.kind == CanvasItem::DRAW ? item.tint.a * item.graphic->GetColor().a : 0,
                           item.takesHits});
        }
    }
    return all;
}

std::string PlainText(const Object& object) {
    const auto* label = object.Get<TovikUIText>();
    const Text* text = object.Get<Text>();
    if (!text) return {};
    std::string shown = label ? label->ShownText() : text->GetText();
    for (const std::string_view mark : {INLINE_MARK, WORD_JOINER})
        for (size_t at; (at = shown.find(mark)) != shown.npos;) shown.erase(at, mark.size());
    if (text->Settings().richText) shown = WithoutMarkup(std::move(shown));
    // Line breaks and no-break spaces become plain spaces, so a text can be named on one line.
    // Trimming comes last, to catch those at the ends.
    for (const std::string_view blank : {"\n", "\u00A0"})
        for (size_t at; (at = shown.find(blank)) != shown.npos;) shown.replace(at, blank.size(), " ");
    return std::string(Trim(shown));
}

std::string PathOf(const Object& object) {
    const Object* parent = object.Parent();
    // A window starts its path anew, as in ShopWindow/buy; elsewhere the path begins at the root's
    // child. Siblings of one name share a path.
    if (object.Get<Window>() || !parent || !parent->Parent()) return object.name;
    return PathOf(*parent) + "/" + object.name;
}

bool IsWithin(const Object& object, const Object& outer) {
    for (const Object* above = &object; above; above = above->Parent())
        if (above == &outer) return true;
    return false;
}

std::vector<std::string> OpenWindows() {
    std::vector<std::string> names;
    for (const Window* window : GetAllInChildren<Window>(Game::World().Root()))
        if (window->IsActive()) names.push_back(window->GetObject().name);
    return names;
}

std::vector<Object*> FindNamed(const std::string& name, Where where) {
    size_t number = 0;
    const std::vector<NameStep> steps = ReadName(name, number);
    std::vector<Object*> found = Finder(where).Find(steps);
    // Zero means that no number was asked for. Numbers count from one: #2 takes found[1], and one
    // past the end gives an empty list.
    if (number == 0) return found;
    return number <= found.size() ? std::vector{found[number - 1]} : std::vector<Object*>();
}

Object* HitAt(vec2 position) {
    PointerEventData data;
    data.position = position;
    Game::World().Shared<EventSystem>().Raycast(data);
    return data.Hit();
}

Object* ReceiverOf(Object* hit) {
    // Takes the nearest object, from the hit upwards, with an enabled handler of clicks, presses
    // or drags. A null hit gives null.
    for (Object* object = hit; object; object = object->Parent())
        for (const auto& component : object->Components())
            if (Component* c = component.get();
                c->IsEnabled() && (dynamic_cast<PointerClickHandler*>(c) || dynamic_cast<PointerDownHandler*>(c) ||
                                   dynamic_cast<DragHandler*>(c)))
                return object;
    return nullptr;
}

bool IsDisabled(const Object& object) {
    const Selectable* control = GetInParents<Selectable>(object);
    // Without a control, or with one that is itself switched off, the object does not count as
    // disabled.
    return control && control->IsEnabled() && !control->IsInteractable();
}

std::optional<vec2> ReachablePoint(const Object& object) {
    if (!IsOnScreenCanvas(object)) return ReachablePointInSpace(object);
    const Canvas& canvas = *object.transform.RootCanvas();
    const mat4 toScreen = canvas.ToScreen() * glm::inverse(canvas.Transform().ToWorld());
    const auto placeOf = [&](const Object& shown) {
        return OnScreen(shown.transform.LocalRect(), toScreen * shown.transform.ToWorld());
    };
    // Where its list has scrolled it away, a press would reach only the list.
    Rect place = placeOf(object);
    // Lists may lie in lists, so the viewport of each one further out cuts the place again.
    for (const auto* list = place.IsEmpty() ? nullptr : GetInParents<ScrollRect>(object); list;
         list = GetInParents<ScrollRect>(*list->GetObject().Parent())) {
        place = Intersection(place, placeOf(list->Viewport()->GetObject()));
        if (place.IsEmpty()) return std::nullopt;
    }
    // Tries 25 points, the middle first, so a thing partly covered can still be pressed. In a
    // place from 0, 0 to 100, 100 they begin with 50, 50 and then 25, 50.
    for (const float y : {.5f, .25f, .75f, .06f, .94f})
        for (const float x : {.5f, .25f, .75f, .06f, .94f})
            if (const vec2 point = place.min + place.Size() * vec2(x, y);
                WholeScreen().Contains(point) && Reaches(point, object))
                return point;
    return std::nullopt;
}

std::string DescribeScreen() {
    std::string lines = "scene " + Game::World().Shared<Scenes>().ActiveName() + ", windows:";
    for (const std::string& window : OpenWindows()) lines += " " + window;
    std::unordered_set<const Object*> told;
    for (const Seen& seen : Look()) {
        Object& object = seen.graphic->GetObject();
        if (seen.Visible().IsEmpty()) continue;
        const Object* receiver = seen.takesHits ? ReceiverOf(&object) : nullptr;
        // The receiver is marked before it is probed, so a covered one is not probed again for its
        // other graphics.
        if (receiver && told.insert(receiver).second && ReachablePoint(*receiver))
            lines += "\n  " + PathOf(*receiver) + (IsDisabled(*receiver) ? " (disabled)" : " (to press)");
        if (const std::string text = PlainText(object);
            !text.empty() && seen.alpha > FAINTEST && !object.Parent()->Get<TovikUIText>())
            lines += "\n    " + object.Parent()->name + "/" + object.name + " \"" + text + "\"";
    }
    return lines + "\n";
}

}  // namespace client::playtest
