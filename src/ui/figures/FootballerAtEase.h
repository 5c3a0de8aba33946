#pragma once

#include "platform/animation/figure/FigureAnimator.h"
#include "platform/scene/Object.h"

namespace client {

// Animates the PlayerRenderer beside it, outside a match: he breathes and blinks, and now and then passes the time.
//   <FootballerAtEase state="Portrait Idle" pastimes="Idle Ins 0; Idle Ins 2"/>
class FootballerAtEase : public Component {
public:
    void Describe(Description& d) override;
    void OnEnable() override;
    void Update() override;

    void Perform(std::string_view state);  // Once, such as "Goal Happy Stand 0".

private:
    std::string _state = "Portrait Idle";
    std::vector<std::string> _pastimes;

    std::optional<FigureAnimator> _animator;
    float _untilPastime = 0, _untilBlink = 0;
};

}  // namespace client
