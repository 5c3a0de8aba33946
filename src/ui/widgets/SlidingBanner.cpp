#include "ui/widgets/SlidingBanner.h"

#include "app/EventManager.h"
#include "app/Game.h"
#include "app/Routiner.h"
#include "app/connection/ServerEventSystem.h"
#include "platform/time/Changes.h"

namespace client {

void SlidingBanner::UpdateBanner() {
    if (!std::exchange(_listeningEvents, true)) Listen();
    if (!Fill()) return Hide(false, false);
    if (std::exchange(_active, true)) return;
    GetObject().SetActive(true);
    SlideIn();
    Game::Routiner().AddOnTimerTick(this, &SlidingBanner::OnTimerTick);
}

void SlidingBanner::Hide(bool instantly, bool removeListeners) {
    if (removeListeners && std::exchange(_listeningEvents, false)) {
        Game::ServerEventSystem().Remove(this);
        EventManager::RemoveEventListeners(this);
    }
    Game::Routiner().RemoveOnTimerTick(this);
    Slide(0).AddComplete([this] { GetObject().SetActive(false); });
    if (!std::exchange(_active, false) || instantly) _slide->Complete();
}

void SlidingBanner::SlideOutAndBack() {
    Slide(0).AddComplete([this] {
        UpdateBanner();
        if (_active) SlideIn();
    });
}

void SlidingBanner::SlideIn() {
    Slide(1).Call([this] { OnArrived(); });
}

Tween& SlidingBanner::Slide(float shown) {
    constexpr float SECONDS = .25f, WAY = 120;
    if (_slide) _slide->Stop();
    _slide = StartTween(*this, Tween());
    return _slide->Append(FadeTo(*_face, shown, SECONDS)).Join(MoveXTo(_face->Transform(), (shown - 1) * WAY, SECONDS));
}

}  // namespace client
