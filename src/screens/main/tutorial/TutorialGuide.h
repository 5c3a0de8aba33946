#pragma once

#include "platform/ui/CanvasGroup.h"
#include "tables/TutorData.h"
#include "ui/text/TovikUIText.h"

namespace client {

// The club's assistant: in person with a speech bubble, or as a short message at the top or the bottom.
class TutorialGuide : public Component {
public:
    void Describe(Description& d) override;

    // Once a frame; nullptr: she is silent. A message keeps clear of `keepFree`, which is in the overlay's space.
    void Show(const tables::TutorStateInfo* state, const Rect& keepFree);
    void Reset();  // At once, and her picture or figure is given back.

private:
    void Begin(const tables::TutorStateInfo& state);
    void LoadGirlIfNeeded();
    void UnloadGirlIfExist();
    void PlaceMessage(const Rect& keepFree);
    void AnimatePortrait();

    Weak<CanvasGroup> _girlObj, _infoMessage;
    Weak<RectTransform> _girlHolder, _bubble;
    Weak<TovikUIText> _girlLbl, _dialogLbl;
    Weak<Object> _dialogArrow, _girlMount;
    const tables::TutorStateInfo* _state = nullptr;
    float _spoken = 0, _girlShown = 0, _messageShown = 0;  // Seconds; from 0 to 1.
    vec2 _corner{0};                                       // Where the message lies: -1, 0 or 1 for each axis.
};

}  // namespace client
