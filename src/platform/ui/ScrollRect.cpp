#include "platform/ui/ScrollRect.h"

#include <algorithm>
#include <cmath>

namespace platform {

static const Registered<ScrollRect> registeredScrollRect("ScrollRect");

namespace {
constexpr float AT_END = .001f;         // Of the way.
constexpr float TOUCHING = .01f;        // Canvas units: sums of positions miss the end by a hair.
constexpr float NEARLY = .1f;           // Canvas units.
constexpr float STANDSTILL = 1;         // Canvas units a second.
constexpr float VELOCITY_MEMORY = .1f;  // Seconds of the drag that decide how fast it is thrown.
constexpr float SPRING_SECONDS = .1f;   // About what it takes to spring back.
constexpr float KEPT_SPEED = .135f;     // What is left of it after a second.

float GiveWay(float over, float view) {
    if (view <= 0) return 0;
    return std::copysign(view * (1 - 1 / (std::abs(over) * .55f / view + 1)), over);
}
// A spring that comes to rest without swinging. `away` is the distance from its rest.
void Spring(float& away, float& velocity, float dt) {
    const float w = 2 / SPRING_SECONDS, push = velocity + w * away, fade = std::exp(-w * dt);
    away = (away + push * dt) * fade;
    velocity = (velocity - w * push * dt) * fade;
}
}  // namespace

void ScrollRect::Describe(Description& d) {
    d("content", _content).Optional("viewport", _viewport);
    d("horizontal", _horizontal)("vertical", _vertical)("movement", _movement)("inertia", _inertia);
    d("wheelSpeed", _wheelSpeed);
    d.FIELDS(OnValueChanged);
}
void ScrollRect::OnDisable() {
    _dragging = false;
    StopMovement();
}

Rect ScrollRect::ContentInView() const {
    const RectTransform &content = *_content, &viewport = *Viewport();
    const Rect own = content.LocalRect(), view = viewport.LocalRect();
    const mat4 m = content.Parent() == &viewport ? content.ToParent() : mat4(1);
    Rect r;
    if (content.Parent() == &viewport)
        r = {vec2(m * glm::vec4(own.min, 0, 1)), vec2(m * glm::vec4(own.max, 0, 1))};
    else
        r = {vec2(viewport.ToLocal(content.ToWorld(vec3(own.min, 0)))),
             vec2(viewport.ToLocal(content.ToWorld(vec3(own.max, 0))))};
    // Content that is too small stays at the end where its pivot is.
    const vec2 missing = glm::max(view.Size() - r.Size(), vec2(0));
    return {r.min - missing * content.Pivot(), r.max + missing * (1.f - content.Pivot())};
}
vec2 ScrollRect::WayBack(vec2 moved) const {
    const Rect view = Viewport()->LocalRect(), all = ContentInView();
    vec2 way(0);
    if (_horizontal) {
        if (all.min.x + moved.x > view.min.x)
            way.x = view.min.x - all.min.x - moved.x;
        else if (all.max.x + moved.x < view.max.x)
            way.x = view.max.x - all.max.x - moved.x;
    }
    if (_vertical) {
        if (all.max.y + moved.y < view.max.y)
            way.y = view.max.y - all.max.y - moved.y;
        else if (all.min.y + moved.y > view.min.y)
            way.y = view.min.y - all.min.y - moved.y;
    }
    for (const int axis : {0, 1})
        if (std::abs(way[axis]) < TOUCHING) way[axis] = 0;
    return way;
}
void ScrollRect::MoveTo(vec2 position) {
    const vec2 now = _content->AnchoredPosition();
    _content->SetAnchoredPosition({_horizontal ? position.x : now.x, _vertical ? position.y : now.y});
}

vec2 ScrollRect::ToContentUnits(const PointerEventData& data) const {
    return vec2(Viewport()->ToLocal(data.WorldPosition()));
}
void ScrollRect::OnInitializePotentialDrag(PointerEventData& data) {
    if (data.button == PointerButton::LEFT) StopMovement();
}
void ScrollRect::OnBeginDrag(PointerEventData& data) {
    if (data.button != PointerButton::LEFT || !_content) return;
    _dragging = true;
    _dragStart = ToContentUnits(data);
    _contentStart = _before = _content->AnchoredPosition();
}
void ScrollRect::OnDrag(PointerEventData& data) {
    if (data.button != PointerButton::LEFT || !_dragging || !_content) return;
    vec2 position = _contentStart + ToContentUnits(data) - _dragStart;
    const vec2 over = WayBack(position - _content->AnchoredPosition());
    position += over;
    const vec2 view = Viewport()->Size();
    if (_movement == Movement::Elastic) position -= vec2(GiveWay(over.x, view.x), GiveWay(over.y, view.y));
    MoveTo(position);
}
void ScrollRect::OnEndDrag(PointerEventData& data) {
    if (data.button == PointerButton::LEFT) _dragging = false;
}
void ScrollRect::OnScroll(PointerEventData& data) {
    if (!_content) return;
    // Turning the wheel towards oneself goes on in the list, whichever way the list runs.
    vec2 way(-data.scrollDelta.x, -data.scrollDelta.y);
    if (_horizontal && !_vertical && way.x == 0) way.x = data.scrollDelta.y;
    StopMovement();
    const vec2 moved = way * _wheelSpeed;
    MoveTo(_content->AnchoredPosition() + moved + WayBack(moved));
}

void ScrollRect::LateUpdate() {
    const float dt = GetWorld().clock.RealDelta();
    if (!_content || dt <= 0) return;
    vec2 position = _content->AnchoredPosition();
    if (_dragging) {
        const float fresh = std::min(1.f, dt / VELOCITY_MEMORY);
        if (_inertia) _velocity += ((position - _before) / dt - _velocity) * fresh;
    } else if (const vec2 back = WayBack(vec2(0)); back != vec2(0) || _velocity != vec2(0)) {
        for (const int axis : {0, 1}) {
            float& speed = _velocity[axis];
            if (back[axis] != 0 && _movement == Movement::Elastic) {
                float away = -back[axis];
                Spring(away, speed, dt);
                const bool there = std::abs(away) < NEARLY && std::abs(speed) < STANDSTILL;
                if (there) away = speed = 0;
                position[axis] += back[axis] + away;
            } else {
                speed = _inertia ? speed * std::pow(KEPT_SPEED, dt) : 0;
                if (std::abs(speed) < STANDSTILL) speed = 0;
                position[axis] += speed * dt;
            }
        }
        if (_movement == Movement::Clamped) {
            const vec2 over = WayBack(position - _content->AnchoredPosition());
            for (const int axis : {0, 1})
                if (over[axis] != 0) _velocity[axis] = 0;
            position += over;
        }
        MoveTo(position);
    }
    _before = _content->AnchoredPosition();
    const vec2 now(NormalizedPosition(Axis::HORIZONTAL), NormalizedPosition(Axis::VERTICAL));
    if (std::exchange(_told, now) != now) OnValueChanged.Raise(now);
}

float ScrollRect::NormalizedPosition(Axis axis) const {
    if (!_content) return 0;
    const int i = static_cast<int>(axis);
    const Rect view = Viewport()->LocalRect(), all = ContentInView();
    const float hidden = all.Size()[i] - view.Size()[i];
    if (hidden <= TOUCHING) return axis == Axis::HORIZONTAL ? 0 : 1;
    const float part = (view.min[i] - all.min[i]) / hidden;
    return part < AT_END ? 0 : part > 1 - AT_END ? 1 : part;
}
void ScrollRect::SetNormalizedPosition(Axis axis, float position) {
    if (!_content) return;
    const int i = static_cast<int>(axis);
    const Rect view = Viewport()->LocalRect(), all = ContentInView();
    vec2 place = _content->AnchoredPosition();
    place[i] += view.min[i] - position * (all.Size()[i] - view.Size()[i]) - all.min[i];
    _velocity[i] = 0;
    _content->SetAnchoredPosition(place);
}

}  // namespace platform
