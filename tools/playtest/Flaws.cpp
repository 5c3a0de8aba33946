/*
 * Inspects one frame for things a player would take for mistakes, and describes each by path, text
 * and flaw. An Inspection takes a single snapshot of what is on the screen and walks it in order,
 * checking controls, texts and pictures. The text lines met so far are kept, so that each new one
 * can be compared with those before it. The results form a set, so a flaw found twice with the
 * same words is reported once.
 */
#include "playtest/Flaws.h"

#include "app/Game.h"
#include "app/text/Localization.h"
#include "platform/scene/Search.h"
#include "platform/ui/Image.h"
#include "platform/ui/InputField.h"
#include "platform/ui/ScrollRect.h"
#include "playtest/Sight.h"
#include "ui/sound/SoundPlayers.h"
#include "ui/text/TovikUIText.h"
#include "ui/widgets/ContentTransitions.h"
#include "ui/windows/Window.h"
#include "viewer/playback/MasterPuppeteer.h"

#include <algorithm>

namespace client::playtest {

namespace {
constexpr float LEGIBLE_ALPHA = .3f, SLACK = 2;  // Pixels.

bool SticksOut(const Rect& inner, const Rect& outer) {
    // With a slack of 2, an edge at 101.5 still fits an outer edge at 100, and one at 103 does
    // not.
    return inner.min.x < outer.min.x - SLACK || inner.min.y < outer.min.y - SLACK ||
           inner.max.x > outer.max.x + SLACK || inner.max.y > outer.max.y + SLACK;
}

// From base line to the height of capitals.
std::vector<Rect> InkOf(const Text& text, const mat4& toScreen) {
    const Rect box = text.Transform().LocalRect();
    const TextLayout& layout = text.Layout();
    std::vector<Rect> lines;
    for (const TextLayout::Line& line : layout.lines) {
        const vec2 start(box.min.x + line.left, box.max.y + line.baseline);
        // With a font size of 20 the ink is 14 high, so tails below the base line don't count as
        // touching another text. Empty lines leave no ink.
        if (line.width > 0)
            lines.push_back(OnScreen({start, start + vec2(line.width, layout.fontSize * .7f)}, toScreen));
    }
    return lines;
}

const char* WordingFlaw(const Text& text) {
    const auto* label = dynamic_cast<const TovikUIText*>(&text);
    const std::string shown = label ? label->ShownText() : text.GetText();
    for (const char* mark : {"Error_", "ERROR_", "err_"})
        if (shown.find(mark) != shown.npos) return "has no text for its key";
    for (const char* mark : {"{0", "{1", "{2", "{3", "{image", "{object"})
        if (shown.find(mark) != shown.npos) return "has an unfilled placeholder";
    // A label that has a key but shows nothing is a flaw only if the text of that key isn't a
    // simple one.
    if (label && shown.empty() && !label->Alias().empty() && !Localization::Get(label->Alias()).Simple)
        return "was given no values";
    return nullptr;
}

const char* FittingFlaw(const Text& text) {
    const TextLayout& layout = text.Layout();
    const std::string& letters = text.GetText();
    // "Goalkeeper" with a line starting at index 4 is reported, as both "l" and "k" are letters.
    // The cast is needed because isalnum doesn't accept the negative values that a char may have.
    for (const TextLayout::Line& line : layout.lines)
        if (line.first > 0 && line.first < letters.size() && std::isalnum(static_cast<uint8_t>(letters[line.first])) &&
            std::isalnum(static_cast<uint8_t>(letters[line.first - 1])))
            return "breaks within a word";
    TextSettings whole = text.Settings();
    whole.box = text.Transform().Size();
    // Several lines may exceed the box by .6 of the font size, which is 12 at size 20; a single
    // line is not judged by its height.
    if (layout.lines.size() > 1 && layout.size.y > whole.box.y + layout.fontSize * .6f) return "runs out of its box";
    // Reads the old setting and replaces it in one go. A text that may overflow anyway can't lose
    // lines, so it needs no second layout.
    if (std::exchange(whole.vertical, VerticalFit::Overflow) == VerticalFit::Overflow) return nullptr;
    // The second layout must use the size that the first one arrived at. Then only the height
    // limit differs, and additional lines are those that were dropped.
    whole.bestFit = false;
    whole.size = layout.fontSize;
    return LayOutText(letters, whole).lines.size() > layout.lines.size() ? "loses its end" : nullptr;
}

// Listeners are not the only way to act: another component on the same object may take the press
// or the drag. A sound player also handles clicks, but a mere sound leads nowhere.
bool LeadsNowhere(const Button& button) {
    const auto acts = [&button](const auto& component) {
        const Component* c = component.get();
        return c != &button && !dynamic_cast<const SoundPlayer*>(c) &&
               (dynamic_cast<const PointerClickHandler*>(c) || dynamic_cast<const PointerDownHandler*>(c) ||
                dynamic_cast<const DragHandler*>(c));
    };
    return !button.OnClick.HasListeners() && std::ranges::none_of(button.GetObject().Components(), acts);
}

class Inspection {
public:
    std::set<std::string> Run() {
        for (size_t index = 0; index < _all.size(); ++index) {
            const Seen& seen = _all[index];
            // What is nearly transparent, as in the middle of a fade, is not judged at all.
            if (seen.alpha < LEGIBLE_ALPHA) continue;
            // This comes before the test for visibility, because a control outside the screen may
            // have no visible part left.
            CheckControl(seen);
            if (seen.Visible().IsEmpty()) continue;
            if (const auto* text = dynamic_cast<const Text*>(seen.graphic)) CheckText(*text, index);
            if (const auto* image = dynamic_cast<const Image*>(seen.graphic)) CheckPicture(*image, seen);
        }
        // Empties the member, so an Inspection is good for one run.
        return std::move(_flaws);
    }

private:
    struct Ink {
        Rect place;
        size_t index;
    };

    static std::string Named(const Component& part) {
        const std::string text = PlainText(part.GetObject());
        return PathOf(part.GetObject()) + (text.empty() ? "" : " \"" + text + "\"");
    }
    void Add(const Component& part, const std::string& what) { _flaws.insert(Named(part) + " " + what); }

    void CheckText(const Text& text, size_t index) {
        // What stands in an input field is not judged, neither its wording nor its place.
        if (GetInParents<InputField>(text.GetObject())) return;
        if (GetInParents<MasterPuppeteer>(text.GetObject())) return;  // It goes where its footballer goes.
        for (const char* flaw : {WordingFlaw(text), FittingFlaw(text)})
            if (flaw) Add(text, flaw);
        const Seen& seen = _all[index];
        const ScrollRect* scroll = GetInParents<ScrollRect>(text.GetObject());
        const bool floats = text.Transform().RootCanvas()->GetSpace() == Canvas::Space::WORLD;  // Out of sight, too.
        for (const Rect& line : InkOf(text, seen.toScreen)) {
            // Only the part inside the clip can collide with others, while the test for being cut
            // off needs the whole line.
            const Ink ink{Intersection(line, seen.clip), index};
            if (ink.place.IsEmpty()) continue;
            // Within a scroll view it is normal for a line to be cut at the edge.
            if (!scroll && !floats && SticksOut(line, seen.clip)) Add(text, "is cut off");
            for (const Ink& below : _inks)
                if (Overlap(below, ink)) Add(text, "lies over " + Named(*_all[below.index].graphic));
            // Added after the comparison, so that a line never meets itself.
            _inks.push_back(ink);
        }
    }

    // Not when a card, a sheet or a veil lies between them.
    bool Overlap(const Ink& below, const Ink& above) const {
        const Rect both = Intersection(below.place, above.place);
        // Lines of the same text share an index and are not held against each other. An overlap of
        // up to 2 pixels in either direction is let pass.
        if (below.index == above.index || both.Size().x <= SLACK || both.Size().y <= SLACK) return false;
        // Looks through what comes between the two in the snapshot. The range starts with the
        // lower text itself, which the test for Text leaves out. Something more than half opaque
        // over the centre of the overlap is enough to hide it.
        return std::none_of(&_all[below.index], &_all[above.index], [&both](const Seen& between) {
            return between.alpha > .5f && !dynamic_cast<const Text*>(between.graphic) &&
                   between.Visible().Contains(both.Center());
        });
    }

    // An image without a sprite is a plain rectangle, and nobody wants a white one of that size.
    void CheckPicture(const Image& image, const Seen& seen) {
        const vec2 size = image.Transform().Size();
        // The shorter side decides: 30 by 30 is reported, a bar of 400 by 20 is not.
        if (!image.GetSprite() && image.GetColor() == Color() && seen.alpha > .95f && std::min(size.x, size.y) > 20)
            Add(image, "has no picture");
    }

    void CheckControl(const Seen& seen) {
        const Object& object = seen.graphic->GetObject();
        // The graphic that takes the hit may be a child of the control, so the control is looked
        // for upwards from it.
        const auto* control = seen.takesHits ? GetInParents<Selectable>(object) : nullptr;
        if (!control || !control->IsEnabled() || !control->IsInteractable()) return;
        if (const auto* button = dynamic_cast<const Button*>(control); button && LeadsNowhere(*button))
            Add(*button, "leads nowhere");

        // Bars, menus and the pages of other tabs wait beside the screen.
        if (GetInParents<ContentTransitionBase>(object)) return;
        const Rect screen{vec2(0), Game::World().Shared<Canvases>().ScreenSize()};
        const Rect place = OnScreen(control->Transform().LocalRect(), control->Transform().ToWorld());
        // The centre decides, so a control that is half outside still passes. Those in a scroll
        // view can be brought in by scrolling.
        if (!screen.Contains(place.Center()) && GetInParents<Window>(object) && !GetInParents<ScrollRect>(object))
            Add(*control, "is outside the screen");
    }

    const std::vector<Seen> _all = Look();
    std::vector<Ink> _inks;
    std::set<std::string> _flaws;
};
}  // namespace

std::set<std::string> FindFlaws() { return Inspection().Run(); }

}  // namespace client::playtest
