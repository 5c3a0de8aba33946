#include "matchui/overlay/MatchEventContainer.h"

#include "app/Game.h"
#include "app/assets/AssetsManager.h"
#include "matchui/MatchSides.h"
#include "platform/time/Changes.h"
#include "platform/ui/CanvasGroup.h"
#include "viewer/playback/ViewerController.h"

namespace client {

namespace {
constexpr double PLAYER_EVENT_SHOW_TIME = 5, SUBSTITUTION_EVENT_SHOW_TIME = 4;
constexpr float PLATE_SLIDE = 240;
const Registered<MatchEventContainer> registeredMatchEventContainer("MatchEventContainer");
}  // namespace

void MatchEventContainer::Describe(Description& d) { d.FIELDS(_containerType, _group, _shadowFadeTime); }

void MatchEventContainer::Start() {
    using enum engine::GameEventType;
    for (const auto type :
         {GOAL, MINOR_INJURY, SERIUOS_INJURY, YELLOW_CARD, SECOND_YELLOW_CARD, RED_CARD, SUBSTITUTION})
        ViewerController::AddListener(type, this, &MatchEventContainer::OnGameEvent);
}

void MatchEventContainer::SetShown(bool shown) {
    if (std::exchange(_isShown, shown) == shown) return;
    shown ? CheckNextEvent() : Clear();
}

void MatchEventContainer::Clear() {
    StopAllTasks();
    StopTweens(*this);
    _showDelay = {};
    _eventsQueue.clear();
    RemovePlates();
}

void MatchEventContainer::OnGameEvent(const engine::AbstractGameEvent& event) {
    const auto* full = dynamic_cast<const engine::GameEvent*>(&event);
    const auto* params = full ? full->As<engine::FootballerEventParams>() : nullptr;
    if (!params || (params->InitiatorTeam == UserSide()) != IsLeft()) return;
    _eventsQueue.push_back(*full);
    CheckNextEvent();
}

void MatchEventContainer::CheckNextEvent() {
    if (_isShown && !_showDelay && !_eventsQueue.empty()) _showDelay = StartTask(ShowEvents());
}

Task MatchEventContainer::ShowEvents() {
    constexpr auto SUBSTITUTION = engine::GameEventType::SUBSTITUTION;
    co_await NextFrame();  // All events of a frame wait before the first is shown.
    RectTransform& plates = _group->Transform();
    const float outside = IsLeft() ? -PLATE_SLIDE : PLATE_SLIDE;
    while (!_eventsQueue.empty()) {
        const bool isChange = ProcessNextEvent() == SUBSTITUTION;
        while (isChange && !_eventsQueue.empty() && _eventsQueue.front().EventType == SUBSTITUTION) ProcessNextEvent();

        _group->SetAlpha(0);
        plates.SetAnchoredPosition({outside, 0});
        const TweenId show = StartTween(*this, Tween());
        show->Append(MoveXTo(plates, 0, _shadowFadeTime).By(Ease::OUT_CUBIC)).Join(FadeTo(*_group, 1, _shadowFadeTime));
        show->Pause(isChange ? SUBSTITUTION_EVENT_SHOW_TIME : PLAYER_EVENT_SHOW_TIME);
        show->Append(MoveXTo(plates, outside, _shadowFadeTime).By(Ease::IN_CUBIC))
            .Join(FadeTo(*_group, 0, _shadowFadeTime));
        co_await Over(show);
        RemovePlates();
    }
}

engine::GameEventType MatchEventContainer::ProcessNextEvent() {
    using enum PrefabNames;
    const engine::GameEvent event = std::move(_eventsQueue.front());
    _eventsQueue.pop_front();
    const PrefabNames ofChange = IsLeft() ? EventSubstitutionPlateLeft : EventSubstitutionPlateRight;
    const PrefabNames ofPlayer = IsLeft() ? EventPlayerPlateLeft : EventPlayerPlateRight;
    const PrefabNames name = event.EventType == engine::GameEventType::SUBSTITUTION ? ofChange : ofPlayer;
    try {
        Weak(Game::AssetsManager().AddObject<MatchEventPlate>(name, _group->GetObject()))->Init(event);
    } catch (const std::exception&) { LogException("filling a plate"); }  // It still goes, and the next ones come.
    return event.EventType;
}

void MatchEventContainer::RemovePlates() {
    const auto& plates = _group->GetObject().Children();
    while (!plates.empty()) plates.back()->Destroy();
}

}  // namespace client
