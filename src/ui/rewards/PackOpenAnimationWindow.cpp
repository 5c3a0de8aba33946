#include "app/EventManager.h"
#include "app/Game.h"
#include "platform/assets/Assets.h"
#include "platform/audio/AudioClip.h"
#include "platform/scene/World.h"
#include "platform/time/Changes.h"
#include "platform/ui/CanvasGroup.h"
#include "tables/Parameters.h"
#include "ui/rewards/AnimationWindow.h"
#include "ui/rewards/PackItem.h"
#include "ui/rewards/RewardLight.h"
#include "ui/sound/SoundManager.h"
#include "ui/text/TovikUIText.h"

#include <pack.pb.h>

namespace client {
namespace {

// The player cuts a pack open by dragging along a line. Argument: the vamra::ShopPack; without one it is the manager's
// pack.
class PackOpenAnimationWindow : public AnimationWindow, public DragHandler, public EndDragHandler {
public:
    void Describe(Description& d) override {
        AnimationWindow::Describe(d);
        d.FIELDS(_packContainer, _cursor, _cutZone, _cutLine, _guide, _hand, _title, _light, _beam, _flash, _trail,
                 _explosionParticles);
    }

    void Close(bool removeFromStack) override {
        if (!IsActive()) return;
        StopTweens(*this);
        if (_pack) _pack->GetObject().Destroy();
        _pack = nullptr;
        AnimationWindow::Close(removeFromStack);
    }

    void OnPointerClick(PointerEventData& data) override {
        if (!data.dragging) OnClick();
    }

    // A cut begins, or goes on after the pointer has left the line, only from behind its front.
    void OnDrag(PointerEventData& data) override {
        if (_isCut) return;
        const Rect zone = _cutZone->LocalRect();
        const auto along = [&](vec2 pixels) {
            return (vec2(_cutZone->ToLocal(vec3(pixels, 0))) - zone.min) / zone.Size();
        };
        const vec2 now = along(data.position),
                   before = along(_dragging ? data.position - data.delta : data.pressPosition);
        _dragging = true;
        _dragInCutZone = (_dragInCutZone || before.x < _front) && now.y >= 0 && now.y <= 1;
        if (!_dragInCutZone || now.x <= _front) return;
        CutTo(std::min(now.x, 1.f));
        const float seconds = std::max(GetWorld().clock.RealDelta(), .001f);
        if (_front >= 1) TearOff(std::clamp((now.x - before.x) * zone.Size().x / seconds, 0.f, 8000.f));
    }

    void OnEndDrag(PointerEventData&) override {
        _dragging = _dragInCutZone = false;
        if (_isCut || _front == 0) return;
        _springBack = StartTween(*this, Change(_front, 0.f, .25, [this](float lift) { LiftTop(lift); }));
        ShowGuide();
    }

private:
    void InitWindow() override {
        _pack = ContentTemplates().Make("ManagerPack", _packContainer->GetObject()).Get<ManagerPackItem>();
        OpenWindow(Game::Parameters().PacksParameters.ManagerPack);
    }

    void InitWindow(const WindowArgs& args) override {
        const auto* opened = FindRecord<vamra::ShopPack>(args, 0);
        if (opened) EventManager::CallEvent(InGameEvent::ShopPackOpened, std::make_shared<vamra::ShopPack>(*opened));
        const tables::ShopPack* row = opened ? Game::Parameters().PacksParameters.GetShopPack(opened->id()) : nullptr;
        if (!row) {
            Log(LogLevel::Error, Format("there is no pack {0} to open", opened ? opened->id() : 0));
            _isCut = true;
            NewSequence().AddComplete([this] { Close(true); });
            return;
        }
        auto* pack = ContentTemplates().Make("ShopPackItem", _packContainer->GetObject()).Get<ShopPackItem>();
        pack->Init(*row);
        _pack = pack;
        OpenWindow(*row);
    }

    void OpenWindow(const tables::ShopPack& row) {
        _pack->InitForOpenPack();
        _isCut = false;
        _front = 0;
        _dragging = _dragInCutZone = false;
        _title->SetAlias(row.AliasHeader);
        _title->SetColor(Color());
        _light->SetColor(_pack->GetColor());
        for (Graphic* lit : std::initializer_list<Graphic*>{&*_trail, &*_explosionParticles, &*_beam, &*_flash})
            lit->SetColor(_pack->GetColor());
        _flash->GetObject().SetActive(false);
        _cutZone->GetObject().SetActive(true);
        _beam->Transform().SetLocalScale(vec3(1));
        ShowFront();
        LiftTop(0);
        ShowGuide();

        _light->Transform().SetLocalScale(vec3(.4f));
        _packContainer->SetLocalScale(vec3(.3f));
        _packContainer->SetLocalEulerAngles({0, 0, -14});
        _packContainer->SetAnchoredPosition({0, -900});
        _guide->SetAlpha(0);
        Tween& arrive = NewSequence();
        arrive.Append(MoveYTo(*_packContainer, 0, .45).By(Ease::OUT_BACK)).Join(ScaleTo(*_packContainer, vec3(1), .45));
        arrive.Join(Change(-14.f, 0.f, .45, [this](float tilt) { _packContainer->SetLocalEulerAngles({0, 0, tilt}); }));
        arrive.Join(ScaleTo(_light->Transform(), vec3(.8f), .45)).Append(FadeTo(*_guide, 1, .2));
        Play("ui/pack_arrive");
    }

    // A hand shows the way from the scissors to the end of the line, again and again.
    void ShowGuide() {
        if (_pointing) _pointing->Stop();
        _hand->GetObject().SetActive(true);
        const auto point = [this](float part) {
            const float width = _cutZone->Size().x, start = _front * width - _cursor->Size().x / 2;
            _hand->Transform().SetAnchoredPosition({std::lerp(start, width, part), 0});
            _hand->SetTint(Color().WithAlpha(std::min(1.f, 8 * std::min(part, 1 - part))));
        };
        _pointing = StartTween(*this, Change(0.f, 1.f, 1.6, point).By(Ease::IN_OUT_SINE).Loop());
    }

    void ShowFront() {
        _cursor->SetAnchoredPosition({_front * _cutZone->Size().x, 0});
        _cutLine->SetFillAmount(_front);
    }

    void CutTo(float part) {
        constexpr float NOTCHES = 9;
        if (_sequence) _sequence->Complete();
        if (_springBack) _springBack->Stop();
        _hand->GetObject().SetActive(false);
        if (std::ceil(part * NOTCHES) > std::ceil(_front * NOTCHES)) Play("ui/pack_cut");
        for (float at = _front; at < part; at += .012f) _trail->Emit({at * _cutZone->Size().x, 0});
        _front = part;
        ShowFront();
        LiftTop(part);
    }

    // Light comes out of the gap.
    void LiftTop(float part) {
        _pack->Top().Transform().SetLocalEulerAngles({0, 0, -7 * part * part});
        _beam->SetTint(Color().WithAlpha(part * .6f));
    }

    // The top flies off as fast as it was cut; then the pack gives way to the light.
    void TearOff(float swipeSpeed) {
        _isCut = true;
        _cutZone->GetObject().SetActive(false);
        _light->Burst();
        _explosionParticles->Burst();
        Play("ui/pack_burst");
        RectTransform& top = _pack->Top().Transform();
        const vec2 start = top.AnchoredPosition(), velocity(260 + swipeSpeed * .16f, 900);
        const auto fly = [top = Weak(&top), start, velocity, spin = 200 + swipeSpeed * .06f](float time) {
            top->SetAnchoredPosition(start + velocity * time + vec2(0, -1300) * time * time);
            top->SetLocalEulerAngles({0, 0, -7 - spin * time});
        };
        _flash->SetColor(_flash->GetColor().WithAlpha(0));
        Tween& open = NewSequence();
        open.Append(Change(0.f, 1.2f, 1.2, fly).By(Ease::LINEAR));
        open.Join(Change(.6f, 1.f, .2, [this](float bright) { _beam->SetTint(Color().WithAlpha(bright)); }));
        open.Join(ScaleTo(_beam->Transform(), {1.25f, 2.2f, 1}, .5)).Join(ScaleTo(_light->Transform(), vec3(1.3f), .6));
        open.Join(FadeTo(*_title, 0, .3))
            .Join(FadeTo(*_guide, 0, .2))
            .Join(ScaleTo(*_packContainer, vec3(1.07f), .3).By(Ease::OUT_BACK));
        open.Insert(.55, MoveYTo(*_packContainer, -700, .65).By(Ease::IN_BACK));
        open.Insert(.95, Change(0.f, .85f, .25, [this](float bright) {
                        _flash->GetObject().SetActive(true);
                        _flash->SetColor(_flash->GetColor().WithAlpha(bright));
                    }));
        open.AddComplete([this] { Close(true); });
    }

    static void Play(const char* sound) {
        if (Game::SoundManager) Game::SoundManager->PlayOneShot(AudioClip::Find(sound), 1);
    }

    Weak<RectTransform> _packContainer, _cursor, _cutZone;
    Weak<platform::Image> _cutLine, _hand, _beam, _flash;
    Weak<CanvasGroup> _guide;
    Weak<TovikUIText> _title;
    Weak<RewardLight> _light;
    Weak<Sparks> _trail, _explosionParticles;
    Weak<BasePackItem> _pack;
    float _front = 0;  // How much of the line is cut.
    bool _isCut = false, _dragging = false, _dragInCutZone = false;
    TweenId _pointing, _springBack;
};
const Registered<PackOpenAnimationWindow> registeredPackOpening("PackOpenAnimationWindow");

}  // namespace
}  // namespace client
