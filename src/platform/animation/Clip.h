#pragma once

#include "platform/scene/Object.h"
#include "platform/time/Ease.h"

#include <glm/vec4.hpp>

#include <optional>
#include <string>
#include <vector>

namespace platform {

// How values of an object and of those below it change with time, and what is called meanwhile.
//
//   <clip name="Open" length="0.2" loop="false" speed="1">
//     <curve path="panel/title" of="scale" keys="0: 0.9; 0.2: 1" ease="OutBack"/>      no path: the object itself
//     <event time="0.2" call="OnOpened" with="3"/>       a described handler of any of the object's own components
//   </clip>
//
// Curves are `of` active (0 or 1), position, x, y, size, scale, rotation (degrees: z, or x y z), color, alpha (of the
// canvas group, else of the graphic) and fill. The ease shapes the way from each key to the next; it is linear unless
// named. A curve whose object is not there does nothing, so that one clip serves many templates.
struct Clip {
    enum class Property { active, position, x, y, size, scale, rotation, color, alpha, fill };
    struct Curve {
        struct Key {
            float time;
            glm::vec4 value;
        };
        std::string path;
        Property property = Property::active;
        std::vector<Key> keys;  // At least one, by time.
        Ease ease = Ease::LINEAR;

        glm::vec4 At(float time) const;
    };
    struct Call {
        float time = 0;
        std::string handler;
        std::optional<std::string> argument;
    };

    std::string name;
    float length = 0, speed = 1;  // Without a length it ends with its last key or event.
    bool loops = false;
    std::vector<Curve> curves;
    std::vector<Call> events;  // By time.
};

// One clip as it plays on one object.
class Playback {
public:
    const Clip* Current() const { return _clip; }
    float Time() const { return _time; }  // Seconds; it goes on beyond the end, and through all rounds of a loop.
    float NormalizedTime() const;
    bool HasEnded(bool backwards = false) const;

    // An event at the very start is heard only if it starts from there. While it fades, it is mixed with the values
    // that it found.
    void Start(const Clip& clip, Object& root, float time, float fadeSeconds = 0);
    void Stop();
    void Pose();

    // Poses, then calls the events that were passed, until one of them starts another clip or stops this one.
    void Advance(float seconds);

private:
    void CallEvents(float from, float to);

    const Clip* _clip = nullptr;
    Weak<Object> _root;
    std::vector<Weak<Object>> _targets;  // Of each curve,
    std::vector<glm::vec4> _found;       // and its value when the fade began.
    float _time = 0, _fadeSeconds = 0, _faded = 0;
    bool _isFresh = false, _showsEnd = false;
    unsigned _starts = 0;
};

// Moves its objects once a frame, after the tweens and before the late updates, while it is enabled.
class Animated : public Component {
public:
    void Describe(Description& d) override;  // "realTime"
    void OnEnable() override;

    virtual void Advance(float seconds) = 0;  // With 0: shows the present moment now.

private:
    friend class Animations;
    bool _realTime = false;  // It doesn't care how fast the game's clock runs.
    bool _isListed = false;
};

}  // namespace platform
