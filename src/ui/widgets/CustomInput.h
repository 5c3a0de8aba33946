#pragma once

#include "platform/input/PointerEvents.h"

#include <optional>
#include <string>
#include <tuple>
#include <vector>

namespace client {

class Window;

// The game's input module: a press also closes the open hint and leaves a tap effect.
class CustomInputSystem : public InputModule {
public:
    void Process() override;

    // For the tutorial. A re-initialisation clears them.
    static inline bool DisableMouseRightButton = false;  // And the middle one.
    static inline bool DisableScroll = false, DisableLeftMouseDrag = false;
    static inline bool DisableDoubleTap = false;  // While it teaches substitutions.
    static void EnableAll();

protected:
    void Press(PointerEventData& data) override;

private:
    // What a press would do, as one can see it: the button's name, the key of its words, and on whose card it is.
    struct Offer {
        const Window* window = nullptr;       // None: the base, or the veil of a request.
        std::string button = {}, words = {};  // Without a button: nothing, or an animation that is cut short.
        int playerId = 0;
        bool hasPrice = false;
        // Also in another window: one hurries back by the arrows, and on through rewards.
        bool IsLike(const Offer& other) const {
            return std::tie(button, words, playerId, hasPrice) ==
                   std::tie(other.button, other.words, other.playerId, other.hasPrice);
        }
    };
    static Offer OfferOf(Object* hit);

    // Whoever presses a place again means what he has pressed there. If something else has taken its stead, such as a
    // question that has opened, a double click does not reach it; and a new price in the same window, such as that of
    // a list's next row, can be read first. This does not go for what he has brought there by the wheel or a key.
    void WatchPressedPlace();

    std::optional<Offer> _pressed;  // What lies there now; none: he has moved on, or rests.
    vec2 _pressedPlace{};
    double _pressedAt = 0, _takesPressesAt = 0;
};

// During the tutorial only objects of its layers can be hit, whichever raycaster found them before this one, and the
// overlay that covers all while the game waits.
class CustomGraphicRaycaster : public GraphicRaycaster {
public:
    void Describe(Description& d) override { d.FIELDS(_tutorialLayer); }
    void Raycast(const PointerEventData& data, std::vector<PointerHit>& hits) override;

private:
    std::vector<std::string> _tutorialLayer{"TutorialRaycastUI", "PopupWindow"};
};

// Makes taps, double taps and long taps of the presses on its object. A tap is told only when no second press has
// followed; moving or dragging away cancels all. The three times are seconds.
class AdvancedInputScript : public Component,
                            public PointerDownHandler,
                            public PointerUpHandler,
                            public BeginDragHandler {
public:
    void Describe(Description& d) override;
    void OnPointerDown(PointerEventData& data) override;
    void OnPointerUp(PointerEventData& data) override;
    void OnBeginDrag(PointerEventData&) override { Cancel(); }

    float SingleClickDeltaMs = .15f, LongStartClickDeltaMs = .16f, LongClickDeltaMs = .45f;
    Event<PointerEventData&> OnTap, OnLongTapStart, OnLongTap, OnLongTapEnd, OnDoubleTap;

private:
    void Cancel();
    Task ReportTap();
    Task ReportLongTap();

    PointerEventData _lastDownData;
    Tasks::Id _singleTapTask, _longTapTask;
    bool _isLongTapInProgress = false;
};

// Whether an object lies in one of these layers; a name that the program has not given counts for none.
bool IsInNamedLayers(const Object& object, const std::vector<std::string>& layers);

}  // namespace client
