#include "platform/input/PointerEvents.h"

#include "platform/ui/Canvas.h"

#include <glm/geometric.hpp>
#include <glm/matrix.hpp>

#include <algorithm>
#include <tuple>

namespace platform {

static const Components<GraphicRaycaster, InputModule> registeredInputModule;

namespace {
constexpr double DOUBLE_CLICK_SECONDS = .3;
constexpr float DRAG_THRESHOLD = 10;  // Pixels.
constexpr int BEHIND_THE_SCREEN = -1000000;

// Where a straight line along z through a point of the canvas meets the plane of a graphic.
vec2 ToPlane(const mat4& m, vec2 point) {
    const bool flat = m[0][1] == 0 && m[0][2] == 0 && m[1][0] == 0 && m[1][2] == 0;
    if (flat) return (point - vec2(m[3])) / vec2(m[0][0], m[1][1]);
    const mat4 back = glm::inverse(m);
    const vec3 from(back * glm::vec4(point, 0, 1)), along(back * glm::vec4(0, 0, 1, 0));
    return vec2(from - along * (from.z / along.z));
}
}  // namespace

void Raycaster::OnEnable() { GetWorld().Shared<EventSystem>()._raycasters.push_back(this); }
void Raycaster::OnDisable() { std::erase(GetWorld().Shared<EventSystem>()._raycasters, this); }

void GraphicRaycaster::Raycast(const PointerEventData& data, std::vector<PointerHit>& hits) {
    Canvas* canvas = Get<Canvas>();
    if (!canvas || !canvas->IsEnabled()) return;
    const Canvas& root = *canvas->Transform().RootCanvas();
    if (!root.IsSeen()) return;
    const vec2 point = ToPlane(root.ToScreen(), data.position);
    const int sortingOrder = canvas->SortingOrder() + (root.GetSpace() == Canvas::Space::WORLD ? BEHIND_THE_SCREEN : 0);
    const auto& order = GetWorld().Shared<Canvases>().InDrawOrder();
    const size_t drawOrder = std::find(order.begin(), order.end(), canvas) - order.begin();
    const auto& items = canvas->Items();
    std::vector<const CanvasItem*> shapes;
    const auto covers = [&](const CanvasItem* shape) {
        return shape->graphic->Covers(ToPlane(shape->toCanvas, point));
    };
    for (size_t i = 0; i < items.size(); ++i) {
        const CanvasItem& item = items[i];
        if (item.kind == CanvasItem::POP_MASK) shapes.pop_back();
        if (item.kind == CanvasItem::PUSH_MASK) shapes.push_back(&item);
        if (!item.takesHits || !item.clip.Contains(point)) continue;
        if (!item.graphic->IsHitAt(ToPlane(item.toCanvas, point)) || !std::ranges::all_of(shapes, covers)) continue;
        hits.push_back({&item.graphic->GetObject(), vec3(data.position, 0), 0, sortingOrder, drawOrder, i});
    }
}

EventSystem::EventSystem(World& world) {
    world.Shared<Input>();  // Reads its signals before they are processed.
    world.At(World::Step::INPUT, [this] {
        if (_module && _module->IsEnabled()) _module->Process();
    });
}
void EventSystem::Select(Object* object) {
    if (_selected.Get() == object) return;
    SelectEventData data;
    const Weak<Object> former = std::exchange(_selected, object);
    if (former) Execute(*former, &DeselectHandler::OnDeselect, data);
    if (object && _selected.Get() == object) Execute(*object, &SelectHandler::OnSelect, data);
}
void EventSystem::Raycast(PointerEventData& data) const {
    data.hits.clear();
    for (size_t i = 0; i < _raycasters.size(); ++i) _raycasters[i]->Raycast(data, data.hits);
    std::stable_sort(data.hits.begin(), data.hits.end(), [](const PointerHit& a, const PointerHit& b) {
        return std::tie(b.sortingOrder, b.drawOrder, b.item) < std::tie(a.sortingOrder, a.drawOrder, a.item);
    });
}

void InputModule::OnEnable() { GetWorld().Shared<EventSystem>()._module = this; }

void InputModule::Process() {
    ProcessSelected();
    if (!RefreshPointer()) return;
    for (const PointerButton button : {PointerButton::LEFT, PointerButton::RIGHT, PointerButton::MIDDLE})
        ProcessButton(button);
    ProcessWheel();
}

void InputModule::ProcessSelected() {
    EventSystem& events = GetWorld().Shared<EventSystem>();
    Object* selected = events.Selected();
    if (!selected) return;
    if (!selected->IsActiveInHierarchy()) return events.Select(nullptr);
    SelectEventData data;
    Execute(*selected, &UpdateSelectedHandler::OnUpdateSelected, data);
}

bool InputModule::RefreshPointer() {
    const Input& input = GetWorld().Shared<Input>();
    bool anything = input.Delta() != vec2(0) || input.WheelDelta() != vec2(0);
    for (int i = 0; i < POINTER_BUTTONS; ++i) {
        PointerEventData& data = _data[i];
        data.button = static_cast<PointerButton>(i);
        data.position = input.Position();
        data.delta = input.Delta();
        data.scrollDelta = input.WheelDelta();
        data.used = false;
        anything |= input.WentDown(data.button) || input.WentUp(data.button);
    }
    if (!anything) return false;
    GetWorld().Shared<EventSystem>().Raycast(_data[0]);
    for (int i = 1; i < POINTER_BUTTONS; ++i) _data[i].hits = _data[0].hits;
    return true;
}

void InputModule::ProcessButton(PointerButton button, Drags drags) {
    const Input& input = GetWorld().Shared<Input>();
    PointerEventData& data = Data(button);
    if (input.WentDown(button)) {
        data.dragging = false;
        data.usesThreshold = true;
        data.pressPosition = data.position;
        Press(data);
        data.dragged = FindHandler<DragHandler>(data.Hit());
        if (data.dragged) Execute(*data.dragged, &PotentialDragHandler::OnInitializePotentialDrag, data);
    }
    if (input.WentUp(button)) Release(data);
    if (button == PointerButton::LEFT) Hover(data);
    if (drags == Drags::ALLOWED) Drag(data);
}

void InputModule::Press(PointerEventData& data) {
    EventSystem& events = GetWorld().Shared<EventSystem>();
    Object* hit = data.Hit();
    data.eligibleForClick = true;
    if (FindHandler<SelectHandler>(hit) != events.Selected()) events.Select(nullptr);

    Object* receiver = ExecuteUpwards(hit, &PointerDownHandler::OnPointerDown, data);
    if (!receiver) receiver = FindHandler<PointerClickHandler>(hit);
    const double now = GetWorld().clock.RealNow();
    const bool again = receiver && receiver == data.lastPressed.Get() && now - data.clickTime < DOUBLE_CLICK_SECONDS;
    data.clickCount = again ? data.clickCount + 1 : 1;
    data.clickTime = now;
    data.pressed = data.lastPressed = receiver;
}

void InputModule::Release(PointerEventData& data) {
    if (data.pressed) Execute(*data.pressed, &PointerUpHandler::OnPointerUp, data);
    Object* under = FindHandler<PointerClickHandler>(data.Hit());
    if (data.eligibleForClick && data.pressed && data.pressed.Get() == under)
        Execute(*under, &PointerClickHandler::OnPointerClick, data);
    if (data.dragged && data.dragging) ExecuteUpwards(data.Hit(), &DropHandler::OnDrop, data);
    data.eligibleForClick = false;
    data.pressed = nullptr;
    if (data.dragged && data.dragging) Execute(*data.dragged, &EndDragHandler::OnEndDrag, data);
    data.dragging = false;
    data.dragged = nullptr;
}

void InputModule::Hover(PointerEventData& data) {
    std::vector<Weak<Object>> now;
    for (Object* o = data.Hit(); o; o = o->Parent()) now.emplace_back(o);
    const auto before = std::exchange(_hovered, now);
    const auto isIn = [](const std::vector<Weak<Object>>& all, const Weak<Object>& one) {
        return std::find(all.begin(), all.end(), one) != all.end();
    };
    for (const auto& object : before)
        if (object && !isIn(now, object)) Execute(*object, &PointerExitHandler::OnPointerExit, data);
    for (const auto& object : now)
        if (object && !isIn(before, object)) Execute(*object, &PointerEnterHandler::OnPointerEnter, data);
}

void InputModule::Drag(PointerEventData& data) {
    if (data.delta == vec2(0) || !data.dragged) return;
    if (!data.dragging) {
        if (data.usesThreshold && glm::distance(data.position, data.pressPosition) < DRAG_THRESHOLD) return;
        data.dragging = true;
        Execute(*data.dragged, &BeginDragHandler::OnBeginDrag, data);
        if (!data.dragged) data.dragging = false;
    }
    if (!data.dragged) return;
    if (data.pressed.Get() != data.dragged.Get()) {  // It became a drag of something else: no click any more.
        if (data.pressed) Execute(*data.pressed, &PointerUpHandler::OnPointerUp, data);
        data.eligibleForClick = false;
        data.pressed = nullptr;
    }
    if (data.dragged) Execute(*data.dragged, &DragHandler::OnDrag, data);
}

void InputModule::ProcessWheel() {
    PointerEventData& data = Data(PointerButton::LEFT);
    if (data.scrollDelta != vec2(0)) ExecuteUpwards(data.Hit(), &ScrollHandler::OnScroll, data);
}

}  // namespace platform
