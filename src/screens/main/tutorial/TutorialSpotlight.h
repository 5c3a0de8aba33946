#pragma once

#include "base/Event.h"
#include "platform/input/PointerEvents.h"
#include "platform/ui/Graphic.h"
#include "tables/TutorData.h"

namespace client {

// Dims the screen but for some objects, frames them, and decides what the pointer can reach. It is told anew in every
// frame, so holes and frames keep up with whatever moves, in every size of the window.
class TutorialSpotlight : public Graphic, public PointerClickHandler {
public:
    enum class Touch {
        NONE,
        ITSELF,  // Not the buttons and hints that lie on it.
        WITH_CHILDREN,
    };
    struct Look {
        Touch touch = Touch::NONE;
        int frame = tables::HighLightNone, style = tables::ButtonsTutorialGreen;
    };
    struct Spot {
        Weak<Object> object;
        Look look;
    };
    struct Scene {
        std::vector<Spot> spots = {};
        bool dims = false;
        // All of it can be used. Without one, and with spots or dimming, all else is barred.
        Weak<Object> freeWindow = {};
        bool catchesTaps = false;
    };

    void Show(const Scene& scene);
    Rect PlaceOf(const Object& object) const;  // With some air around it, in this graphic's own space.
    Event<> OnClick;

    void Draw(UiMesh& mesh) override;
    bool IsHitAt(vec2 local) const override;
    void OnPointerClick(PointerEventData& data) override;

private:
    void LetTouch(Object& object, Touch touch);
    void ShowFrames(const std::vector<Spot>& spots);
    void CutHoles(const std::vector<Spot>& spots);

    std::vector<Rect> _holes, _openings;                // Seen through; pressed through.
    std::vector<std::pair<Weak<Object>, int>> _layers;  // To which those that can be touched go back.
    std::map<int, std::vector<Weak<Object>>> _frames;   // By their HighLightElementType.
    float _dimness = 0;
};

}  // namespace client
