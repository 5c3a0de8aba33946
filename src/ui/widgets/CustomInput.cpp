#include "ui/widgets/CustomInput.h"

#include "app/Game.h"
#include "app/assets/Preloader.h"
#include "model/Tutorial.h"
#include "platform/scene/Layers.h"
#include "platform/scene/Search.h"
#include "platform/ui/Selectable.h"
#include "ui/cards/PlayerCell.h"
#include "ui/hints/HintsController.h"
#include "ui/text/TovikUIText.h"
#include "ui/widgets/TapEffect.h"
#include "ui/windows/Window.h"

namespace client {

namespace {
const Components<CustomInputSystem, CustomGraphicRaycaster, AdvancedInputScript> registeredAdvancedInputScript;

constexpr float TAP_REACH = 5;  // Pixels between press and release.
constexpr PointerButton BUTTONS[] = {PointerButton::LEFT, PointerButton::RIGHT, PointerButton::MIDDLE};
}  // namespace

void CustomInputSystem::Process() {
    WatchPressedPlace();
    ProcessSelected();
    if (!RefreshPointer()) return;
    Input& input = GetWorld().Shared<Input>();
    const auto isPressed = [&input](PointerButton button) { return input.WentDown(button); };
    const std::span heard(BUTTONS, DisableMouseRightButton ? 1 : std::size(BUTTONS));

    if (Game::Preloader && std::ranges::any_of(BUTTONS, isPressed) &&
        Game::Preloader->HoldsPress(Data(PointerButton::LEFT).Hit()))
        input.PostponePresses();
    if (Game::HintsController && std::ranges::any_of(heard, isPressed)) Game::HintsController->CloseHint();
    for (const PointerButton button : heard)
        ProcessButton(button, button == PointerButton::LEFT && DisableLeftMouseDrag ? Drags::IGNORED : Drags::ALLOWED);
    // A list that moves gives its cards to others: not the one that is held, and not under its hint.
    if (DisableScroll || Data(PointerButton::LEFT).dragging) return;
    if (Game::HintsController && input.WheelDelta() != vec2(0)) Game::HintsController->CloseHint();
    ProcessWheel();
}

void CustomInputSystem::Press(PointerEventData& data) {
    if (data.button == PointerButton::LEFT) {
        const double now = GetWorld().clock.RealNow();
        if (_pressed && now < _takesPressesAt) return;  // It can still become a drag.
        _pressedAt = now;
        _pressedPlace = data.position;
        if (const Offer offer = OfferOf(data.Hit()); offer.window || !_pressed) _pressed = offer;
        _takesPressesAt = 0;
    }
    InputModule::Press(data);
    if (Game::TapEffectSpawner) Game::TapEffectSpawner->Spawn(data);
}

CustomInputSystem::Offer CustomInputSystem::OfferOf(Object* hit) {
    if (!hit) return {};
    Offer offer{GetInParents<Window>(*hit)};
    const Object* button = FindHandler<PointerClickHandler>(hit);
    if (!button || button->Get<Window>()) return offer;
    offer.button = button->Get<PlayerCell>() ? "card" : button->name;  // Its name tells whether he is in the lineup.
    if (!button->Get<Button>()) return offer;
    for (const TovikUIText* label : GetAllInChildren<TovikUIText>(*button)) {
        if (offer.words.empty()) offer.words = label->Alias();
        offer.hasPrice |= label->NeedFormat();  // With the picture of what is paid.
    }
    if (const auto* card = GetInParents<PlayerCell>(*button); card && card->Player())
        offer.playerId = card->Player()->PlayerId();
    return offer;
}

void CustomInputSystem::WatchPressedPlace() {
    constexpr float REACH = 20;  // Pixels: no hand is quite still.
    constexpr double DOUBLE_CLICK_SECONDS = .5, SECONDS_TO_SEE = .3, SECONDS_TO_READ = 1.2, LONGEST_WATCH = 5;
    if (!_pressed) return;
    const double now = GetWorld().clock.RealNow();
    const Input& input = GetWorld().Shared<Input>();
    const bool hasMovedOn = glm::distance(input.Position(), _pressedPlace) > REACH || input.WheelDelta() != vec2(0) ||
                            !input.Typing().empty();
    if (hasMovedOn || now > std::max(_pressedAt + LONGEST_WATCH, _takesPressesAt)) return _pressed.reset();
    PointerEventData place;
    place.position = _pressedPlace;
    GetWorld().Shared<EventSystem>().Raycast(place);
    const Offer offer = OfferOf(place.Hit());
    if (!offer.window) return;
    const Offer former = std::exchange(*_pressed, offer);
    // The button at the end of what was cut short is meant.
    const bool wasCutShort = former.window && former.button.empty() && !offer.hasPrice;
    if (offer.IsLike(former) || wasCutShort) return;
    const bool isNextPrice = offer.hasPrice && offer.window == former.window && !former.words.empty();
    _takesPressesAt =  // A window's first picture can take longer than the whole double click.
        isNextPrice ? now + SECONDS_TO_READ : std::max(_pressedAt + DOUBLE_CLICK_SECONDS, now + SECONDS_TO_SEE);
}

void CustomInputSystem::EnableAll() {
    DisableMouseRightButton = DisableScroll = DisableLeftMouseDrag = DisableDoubleTap = false;
}

bool IsInNamedLayers(const Object& object, const std::vector<std::string>& layers) {
    return std::ranges::any_of(layers, [&](const std::string& name) {
        int layer = 0;
        return FindLayer(name, layer) && layer == object.layer;
    });
}

void CustomGraphicRaycaster::Raycast(const PointerEventData& data, std::vector<PointerHit>& hits) {
    GraphicRaycaster::Raycast(data, hits);
    if (!IsInTutorial()) return;
    std::erase_if(hits, [this](const PointerHit& hit) {
        return !IsInNamedLayers(*hit.object, _tutorialLayer) && !GetInParents<Preloader>(*hit.object);
    });
}

void AdvancedInputScript::Describe(Description& d) {
    d.FIELDS(SingleClickDeltaMs, LongStartClickDeltaMs, LongClickDeltaMs, OnTap, OnDoubleTap, OnLongTapStart, OnLongTap,
             OnLongTapEnd);
}

void AdvancedInputScript::OnPointerDown(PointerEventData& data) {
    _lastDownData = data;
    _isLongTapInProgress = false;
    if (!_singleTapTask && !_longTapTask) {
        _longTapTask = StartTask(ReportLongTap());
        return;
    }
    Cancel();
    if (!CustomInputSystem::DisableDoubleTap) OnDoubleTap.Raise(_lastDownData);
}

void AdvancedInputScript::OnPointerUp(PointerEventData& data) {
    if (glm::distance(data.position, data.pressPosition) >= TAP_REACH) return Cancel();
    if (std::exchange(_isLongTapInProgress, false)) OnLongTapEnd.Raise(data);
    if (!_longTapTask) return;
    StopTask(std::exchange(_longTapTask, nullptr));
    _singleTapTask = StartTask(ReportTap());
}

void AdvancedInputScript::Cancel() {
    StopAllTasks();
    _singleTapTask = _longTapTask = nullptr;
}

Task AdvancedInputScript::ReportTap() {
    co_await Seconds(SingleClickDeltaMs);
    _singleTapTask = nullptr;
    OnTap.Raise(_lastDownData);
}

Task AdvancedInputScript::ReportLongTap() {
    co_await Seconds(LongStartClickDeltaMs);
    OnLongTapStart.Raise(_lastDownData);
    co_await Seconds(LongClickDeltaMs);
    _longTapTask = nullptr;
    _isLongTapInProgress = true;
    OnLongTap.Raise(_lastDownData);
}

}  // namespace client
