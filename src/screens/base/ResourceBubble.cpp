#include "screens/base/ResourceBubble.h"

#include "app/EventManager.h"
#include "app/Game.h"
#include "model/Formats.h"
#include "model/GameState.h"
#include "model/ResourceTexts.h"
#include "model/TutorialController.h"
#include "model/base/BuildingsManager.h"
#include "platform/time/Changes.h"
#include "screens/base/UIBuildingStatusPanel.h"
#include "ui/sound/SoundManager.h"

namespace client {

namespace {
const Registered<ResourceBubble> registeredResourceBubble("ResourceBubble");

constexpr const char *SHOW_BUBBLE_ANIMATION = "BubbleAnimationOn", *COLLECT_BUBBLE_ANIMATION = "BubbleOnClick",
                     *FULL_BUBBLE_ANIMATOR_FLAG = "IsReady";

struct BubbleDress {
    vamra::ResourceType type;
    const char *tag, *color;
    ResourceNames sound;
};
constexpr BubbleDress BUBBLE_DRESSES[] = {
    {vamra::MONEY, TutorialController::MONEY_BUBBLE_TAG, "Money", ResourceNames::CollectMoneySound},
    {vamra::XP, TutorialController::XP_BUBBLE_TAG, "Xp", ResourceNames::CollectXpProSound},
    {vamra::PRO_POINTS, TutorialController::PRO_BUBBLE_TAG, "ProPoints", ResourceNames::CollectXpProSound}};
}  // namespace

void ResourceBubble::Describe(Description& d) {
    d.FIELDS(_icon, _fillingBg, _particle, _bg, _raycaster, _countLabel, &ResourceBubble::OnPointerClick,
             &ResourceBubble::OnHideAnimationEnd);
}

void ResourceBubble::Awake() {
    EventManager::AddEventListener(InGameEvent::ComplexResourceCountChanged, this, &ResourceBubble::FillUpdate);
}

void ResourceBubble::LateUpdate() {
    constexpr float ABOVE_SIGN = 72;
    if (!_sign) return;
    Transform().SetLocalPosition(_sign->Transform().LocalPosition());
    _raycaster->Transform().SetAnchoredPosition({0, _sign->Height() + ABOVE_SIGN});
}

Complex* ResourceBubble::GetComplex() const {
    return Game::Inited() ? Game::State().BuildingsManager().GetComplexByID(_complexId) : nullptr;
}

void ResourceBubble::SetComplex(const Complex& complex, UIBuildingStatusPanel& sign) {
    _sign = &sign;
    _complexId = complex.Id();
    _icon->SetSprite(GetResourceIconBig(complex.ResourceType()));
    _particle->SetSprite(_icon->GetSprite());
    for (const BubbleDress& dress : BUBBLE_DRESSES) {
        if (dress.type != complex.ResourceType()) continue;
        _bg->tag = dress.tag;
        _sound = dress.sound;
        if (Color color; FromText(dress.color, color)) _fillingBg->SetColor(color);
    }
}

void ResourceBubble::SetShowState(bool show) {
    if (std::exchange(_isShown, show) != show) {
        GetObject().SetActive(true);
        _raycaster->SetBlocksHits(show);
        Get<Animator>()->Play(show ? SHOW_BUBBLE_ANIMATION : COLLECT_BUBBLE_ANIMATION);
        if (!show) ScatterIcons();
    }
    FillUpdate();
}

void ResourceBubble::FillUpdate() {
    const Complex* complex = GetComplex();
    if (!complex || !_isShown) return;
    Get<Animator>()->SetBool(FULL_BUBBLE_ANIMATOR_FLAG, complex->IsFull());
    _fillingBg->SetFillAmount(complex->FillRatio());
}

void ResourceBubble::OnPointerClick() {
    const Complex* complex = GetComplex();
    if (!complex || !Game::State().BuildingsManager().RequestCollectBuildingResource(complex->ResourceType())) return;
    _raycaster->SetBlocksHits(false);  // Once is enough.
    _countLabel->SetText("+" + ToStringNumber(complex->AvailableResourceInt()));
    PlaySound(_sound, &GetObject());
}

void ResourceBubble::ScatterIcons() {
    constexpr int COUNT = 9;
    constexpr float REACH = 120, SECONDS = .7f;
    for (int i = 0; i < COUNT; ++i) {
        Object& icon = _particle->GetObject().CloneInto(*_particle->GetObject().Parent());
        icon.SetActive(true);
        const float angle = glm::radians(360.f * static_cast<float>(i) / COUNT + 10);
        const vec2 goal = vec2(std::cos(angle), std::sin(angle)) * (i % 2 ? REACH : REACH * .7f);
        Tween flight;
        flight.Append(MoveTo(icon.transform, goal, SECONDS).By(Ease::OUT_CUBIC));
        flight.Join(FadeTo(*icon.Get<Image>(), 0, SECONDS).By(Ease::IN_CUBIC));
        StartTween(*this, std::move(flight).OnEnd([icon = Weak(&icon)] { icon->Destroy(); }));
    }
}

void ResourceBubble::OnHideAnimationEnd() { GetObject().SetActive(_isShown); }

}  // namespace client
