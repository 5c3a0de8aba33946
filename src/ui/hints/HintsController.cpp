#include "ui/hints/HintsController.h"

#include "app/Game.h"
#include "platform/scene/Scenes.h"
#include "platform/ui/Canvas.h"

namespace client {

namespace {
const Registered<HintsController> registeredHintsController("HintsController");

constexpr int X = 0, Y = 1;

Rect WorldRect(const RectTransform& rectangle) {
    const auto corners = rectangle.WorldCorners();
    return {glm::min(vec2(corners[0]), vec2(corners[2])), glm::max(vec2(corners[0]), vec2(corners[2]))};
}
vec2 WorldVector(const RectTransform& space, vec2 local) { return vec2(space.ToWorld() * glm::vec4(local, 0, 0)); }
}  // namespace

void HintsController::Awake() {
    Game::HintsController = this;
    GetWorld().Shared<Scenes>().OnLoaded.Add(this, &HintsController::DropHint);
    GetWorld().Shared<Canvases>().OnResize.Add(this, &HintsController::DropHint);
}

void HintsController::ShowHint(const RectTransform& target, const HintData& data) {
    DropHint();
    _lastHint = Game::GOPool->PopOrCreate<BaseHint>(data.PrefabName(), GetObject());
    if (!_lastHint) return;
    _lastHint->Initialize(data);
    Place(*_lastHint, target, data);
    if (data.ShowGlareAnimation) _lastHint->ShowGlareAnimation();
}

void HintsController::Place(BaseHint& hint, const RectTransform& target, const HintData& data) const {
    // By the hint's own scale: its sheet is still growing.
    const vec2 unit = WorldVector(hint.Transform(), vec2(1)), half = hint.HintBgRect().Size() * unit / 2.f;
    const vec2 padding = WorldVector(Transform(), vec2(_hintScreenPadding));
    const Rect aim = WorldRect(target), screen = WorldRect(Transform());
    const Rect room{screen.min + padding + half, screen.max - padding - half};  // For the hint's centre.

    const auto centreOn = [&](HintLayout side) {
        constexpr vec2 DIRECTIONS[] = {{0, 1}, {0, -1}, {-1, 0}, {1, 0}};
        const vec2 mirror(side == HintLayout::Left ? -1 : 1, side == HintLayout::Top ? -1 : 1);
        const vec2 away = aim.Size() / 2.f + hint.HintOffset() * unit + half;
        return aim.Center() + DIRECTIONS[static_cast<int>(side)] * away +
               WorldVector(target, data.PositionOffset * mirror);
    };
    HintLayout side = data.HintLayout;
    if (side == HintLayout::Vertical)
        side = centreOn(HintLayout::Top).y <= room.max.y ? HintLayout::Top : HintLayout::Bottom;
    // Too tall for above and below, it stands beside the target.
    if (data.HintLayout == HintLayout::Vertical && side == HintLayout::Bottom && centreOn(side).y < room.min.y)
        side = HintLayout::Horizontal;
    if (side == HintLayout::Horizontal)
        side = centreOn(HintLayout::Right).x <= room.max.x ? HintLayout::Right : HintLayout::Left;

    // Near an edge of the screen it slides along the target until the arrow is in its corner.
    vec2 centre = centreOn(side);
    const int along = side == HintLayout::Top || side == HintLayout::Bottom ? X : Y;
    const float slide = half[along] - hint.ArrowOffset() * unit[along];
    ArrowLayout arrow = along == X ? ArrowLayout::CenterHorizontal : ArrowLayout::CenterVertical;
    if (centre[along] < room.min[along]) {
        centre[along] += slide;
        arrow = along == X ? ArrowLayout::Left : ArrowLayout::Bottom;
    } else if (centre[along] > room.max[along]) {
        centre[along] -= slide;
        arrow = along == X ? ArrowLayout::Right : ArrowLayout::Top;
    }
    // A tall one would thus leave by the opposite edge: it stays, and its arrow moves instead.
    vec2 kept = centre;
    const float slack = padding[along] / 2;  // To reach a target at the very edge.
    kept[along] = std::max(room.min[along] - slack, std::min(centre[along], room.max[along] + slack));
    hint.Transform().SetPosition(vec3(kept, 0));
    hint.SetLayout(side, arrow, (centre - kept) / unit);
}

void HintsController::CloseHint() {
    if (_lastHint) _lastHint->Close();
}
void HintsController::SetAutoCloseTime(float seconds) {
    if (_lastHint) _lastHint->SetAutoCloseTime(seconds);
}
void HintsController::DropHint() {
    if (const auto hint = std::exchange(_lastHint, nullptr); hint && !Game::GOPool->Push(*hint))
        Log(LogLevel::Info, "BaseHint FailedPush");
}

void HintCreator::Show(const HintData& data) const {
    if (HintEnabled && Game::HintsController) Game::HintsController->ShowHint(Target ? *Target : Transform(), data);
}

}  // namespace client
