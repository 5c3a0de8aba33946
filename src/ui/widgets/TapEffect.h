#pragma once

#include "platform/input/PointerEvents.h"
#include "platform/time/Ease.h"
#include "platform/ui/Image.h"

namespace client {

// A mark that grows and fades once, and is then switched off.
class TapEffectObject : public Component {
public:
    void Describe(Description& d) override;
    void Animate(vec2 worldPosition);

private:
    float _lifeTime = .3f;
    vec2 _fromSize{0}, _toSize{100};
    Color _fromColor, _toColor;
    Ease _sizeEase, _colorEase;
};

// Leaves a mark wherever the player presses on something. It keeps as many as were ever seen at once.
class TapEffectSpawner : public Component {
public:
    void Describe(Description& d) override { d.FIELDS(_effect, _showLayers); }
    void Awake() override;

    void Spawn(const PointerEventData& press);
    void SetActive(bool active) { GetObject().SetActive(active); }

private:
    Weak<TapEffectObject> _effect;         // Switched off, to be cloned.
    std::vector<std::string> _showLayers;  // None: all.
    std::vector<Weak<TapEffectObject>> _tapEffects;
};

}  // namespace client
