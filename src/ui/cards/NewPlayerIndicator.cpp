#include "ui/cards/NewPlayerIndicator.h"

#include "model/squad/NewPlayerIndicator.h"
#include "platform/scene/Search.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/ScrollRect.h"

namespace client {

static const Registered<NewPlayerIndicator> registeredIndicator("NewPlayerIndicator");

void NewPlayerIndicator::SetPlayer(PlayerPtr player) {
    if (player == _player) return;  // His card is only filled again.
    const bool isNew = NewPlayerIndicatorController::GetNewPlayerIndicatorState(*player);
    GetObject().SetActive(isNew);
    _player = isNew ? std::move(player) : nullptr;
    _wasVisible = false;
}

void NewPlayerIndicator::KeepOnlyFor(const PlayerPtr& player) {
    if (player != _player) GetObject().SetActive(false);
}

void NewPlayerIndicator::Update() {
    const auto* list = GetInParents<ScrollRect>(GetObject());
    if (!list || !_player) return GetObject().SetActive(false);
    // The list itself may lie on a page that is pushed off the screen.
    const auto holds = [this](const RectTransform& view) {
        return view.LocalRect().Contains(vec2(view.ToLocal(Transform().Position())));
    };
    const Canvas* canvas = Transform().RootCanvas();
    const bool isVisible = holds(*list->Viewport()) && canvas && holds(canvas->Transform());
    if (isVisible == _wasVisible) return;
    _wasVisible = isVisible;
    isVisible ? NewPlayerIndicatorController::MarkAsSeen(*_player) : GetObject().SetActive(false);
}

}  // namespace client
