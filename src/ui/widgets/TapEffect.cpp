#include "ui/widgets/TapEffect.h"

#include "app/Game.h"
#include "platform/time/Changes.h"
#include "ui/widgets/CustomInput.h"

namespace client {

static const Components<TapEffectObject, TapEffectSpawner> registeredTapEffectSpawner;

void TapEffectObject::Describe(Description& d) {
    d.FIELDS(_lifeTime, _fromSize, _toSize, _fromColor, _toColor, _sizeEase, _colorEase);
}

void TapEffectObject::Animate(vec2 worldPosition) {
    Image& image = *Weak(Get<Image>());
    GetObject().SetActive(true);
    Transform().SetPosition(vec3(worldPosition, 0));
    Transform().SetSizeDelta(_fromSize);
    image.SetColor(_fromColor);
    StartTween(*this, Tween().InRealTime().OnComplete([this] { GetObject().SetActive(false); }))
        ->Append(SizeTo(Transform(), _toSize, _lifeTime).By(_sizeEase))
        .Join(ColorTo(image, _toColor, _lifeTime).By(_colorEase));
}

void TapEffectSpawner::Awake() { Game::TapEffectSpawner = this; }

void TapEffectSpawner::Spawn(const PointerEventData& press) {
    const auto counts = [this](const PointerHit& hit) {
        return _showLayers.empty() || (hit.object && IsInNamedLayers(*hit.object, _showLayers));
    };
    if (std::ranges::none_of(press.hits, counts)) return;
    auto idle = std::ranges::find_if(_tapEffects, [](const auto& effect) { return !effect->GetObject().IsActive(); });
    if (idle == _tapEffects.end())
        idle = _tapEffects.emplace(idle, _effect->GetObject().CloneInto(GetObject()).Get<TapEffectObject>());
    (*idle)->Animate(press.position);
}

}  // namespace client
