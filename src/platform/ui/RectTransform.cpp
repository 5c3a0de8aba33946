#include "platform/ui/RectTransform.h"

#include "platform/scene/Object.h"
#include "platform/ui/Canvas.h"

#include <glm/ext/matrix_transform.hpp>
#include <glm/trigonometric.hpp>

#include <algorithm>
#include <cmath>

namespace platform {

quat FromEuler(vec3 degrees) {
    const vec3 r = glm::radians(degrees);
    return glm::angleAxis(r.y, vec3(0, 1, 0)) * glm::angleAxis(r.x, vec3(1, 0, 0)) * glm::angleAxis(r.z, vec3(0, 0, 1));
}
vec3 ToEuler(quat q) {
    const glm::mat3 m = glm::mat3_cast(q);  // m = Ry * Rx * Rz, columns first.
    const float sine = std::clamp(-m[2][1], -1.f, 1.f);
    vec3 r(std::asin(sine), 0, 0);
    if (std::abs(sine) < .99999f) {
        r.y = std::atan2(m[2][0], m[2][2]);
        r.z = std::atan2(m[0][1], m[1][1]);
    } else {
        r.y = std::atan2(-m[0][2], m[0][0]);  // Looking straight up or down: y and z turn about one line.
    }
    const vec3 degrees = glm::degrees(r);
    return {degrees.x < 0 ? degrees.x + 360 : degrees.x, degrees.y < 0 ? degrees.y + 360 : degrees.y,
            degrees.z < 0 ? degrees.z + 360 : degrees.z};
}

RectTransform& RectTransform::operator=(const RectTransform& other) {
    _v = other._v;
    Resized();
    return *this;
}
RectTransform* RectTransform::Parent() const {
    Object* parent = _object.Parent();
    return parent ? &parent->transform : nullptr;
}

void RectTransform::SetAnchors(vec2 min, vec2 max) {
    if (_v.anchorMin == min && _v.anchorMax == max) return;
    const bool stretch = _v.anchorMin != _v.anchorMax || min != max;
    _v.anchorMin = min;
    _v.anchorMax = max;
    stretch ? Resized() : Moved();
}
void RectTransform::SetPivot(vec2 pivot) {
    if (_v.pivot == pivot) return;
    _v.pivot = pivot;
    Moved();
}
void RectTransform::SetSizeDelta(vec2 delta) {
    if (_v.sizeDelta == delta) return;
    _v.sizeDelta = delta;
    Resized();
}
void RectTransform::SetAnchoredPosition(vec2 position) {
    if (_v.position == position) return;
    _v.position = position;
    Moved();
}

vec2 RectTransform::Size() const {
    if (_v.anchorMin == _v.anchorMax) return _v.sizeDelta;
    const RectTransform* parent = Parent();
    return Size(parent ? parent->Size() : vec2(0));
}
Rect RectTransform::LocalRect() const {
    const vec2 size = Size();
    return {-_v.pivot * size, (1.f - _v.pivot) * size};
}
void RectTransform::SetSize(vec2 size) { SetSizeDelta(_v.sizeDelta + size - Size()); }
void RectTransform::SetSize(Axis axis, float size) {
    vec2 all = Size();
    all[static_cast<int>(axis)] = size;
    SetSize(all);
}
vec2 RectTransform::OffsetMin() const { return _v.position - _v.pivot * _v.sizeDelta; }
vec2 RectTransform::OffsetMax() const { return _v.position + (1.f - _v.pivot) * _v.sizeDelta; }
void RectTransform::SetOffsets(vec2 min, vec2 max) {
    SetSizeDelta(max - min);
    SetAnchoredPosition(min + _v.pivot * (max - min));
}

vec2 RectTransform::AnchorPoint(vec2 parentSize) const {
    const RectTransform* parent = Parent();
    if (!parent) return {0, 0};
    return (_v.anchorMin + (_v.anchorMax - _v.anchorMin) * _v.pivot - parent->_v.pivot) * parentSize;
}
vec3 RectTransform::LocalPosition() const {
    const RectTransform* parent = Parent();
    return {AnchorPoint(parent ? parent->Size() : vec2(0)) + _v.position, _v.z};
}
void RectTransform::SetLocalPosition(vec3 position) {
    const vec2 flat = vec2(position) - vec2(LocalPosition()) + _v.position;
    if (_v.position == flat && _v.z == position.z) return;
    _v.position = flat;
    _v.z = position.z;
    Moved();
}
void RectTransform::SetPosition(vec3 position) {
    const RectTransform* parent = Parent();
    SetLocalPosition(parent ? parent->ToLocal(position) : position);
}
void RectTransform::SetLocalRotation(quat rotation) {
    if (_v.rotation == rotation) return;
    _v.rotation = rotation;
    Moved();
}
vec3 RectTransform::LocalEulerAngles() const { return ToEuler(_v.rotation); }
void RectTransform::SetLocalEulerAngles(vec3 degrees) { SetLocalRotation(FromEuler(degrees)); }
quat RectTransform::Rotation() const {
    const RectTransform* parent = Parent();
    return parent ? parent->Rotation() * _v.rotation : _v.rotation;
}
void RectTransform::SetRotation(quat rotation) {
    const RectTransform* parent = Parent();
    SetLocalRotation(parent ? glm::inverse(parent->Rotation()) * rotation : rotation);
}
void RectTransform::SetLocalScale(vec3 scale) {
    if (_v.scale == scale) return;
    _v.scale = scale;
    Moved();
}

mat4 RectTransform::ToParent() const {
    const RectTransform* parent = Parent();
    return ToParent(parent ? parent->Size() : vec2(0));
}
mat4 RectTransform::ToParent(vec2 parentSize) const {
    mat4 m = _v.rotation == quat(1, 0, 0, 0) ? mat4(1) : glm::mat4_cast(_v.rotation);
    m[0] *= _v.scale.x;
    m[1] *= _v.scale.y;
    m[2] *= _v.scale.z;
    m[3] = {AnchorPoint(parentSize) + _v.position, _v.z, 1};
    return m;
}
mat4 RectTransform::ToWorld() const {
    const RectTransform* parent = Parent();
    return parent ? parent->ToWorld() * ToParent() : ToParent();
}
vec3 RectTransform::ToLocal(vec3 world) const {
    const mat4 m = ToWorld();
    if (std::abs(glm::determinant(glm::mat3(m))) < 1e-20f) return vec3(0);  // Scaled to nothing: no point is better.
    return vec3(glm::inverse(m) * glm::vec4(world, 1));
}
std::array<vec3, 4> RectTransform::WorldCorners() const {
    const mat4 m = ToWorld();
    const Rect r = LocalRect();
    const auto corner = [&m](float x, float y) { return vec3(m * glm::vec4(x, y, 0, 1)); };
    return {corner(r.min.x, r.min.y), corner(r.min.x, r.max.y), corner(r.max.x, r.max.y), corner(r.max.x, r.min.y)};
}

namespace {
void AddBounds(const Object& object, const mat4& toOrigin, Rect& bounds) {
    const Rect r = object.transform.LocalRect();
    for (const vec2 corner : {r.min, vec2(r.min.x, r.max.y), r.max, vec2(r.max.x, r.min.y)}) {
        const vec2 p(toOrigin * glm::vec4(corner, 0, 1));
        bounds = Union(bounds, {p, p});
    }
    for (const auto& child : object.Children())
        if (child->IsActive()) AddBounds(*child, toOrigin * child->transform.ToParent(), bounds);
}
}  // namespace

Rect RectTransform::Bounds() const {
    Rect bounds = LocalRect();
    AddBounds(_object, mat4(1), bounds);
    return bounds;
}

namespace {
constexpr std::string_view ATTRIBUTES[] = {"at",       "anchors",  "pivot", "size",
                                           "position", "rotation", "scale", "margins"};

// "top left", "stretch", "top stretch", "center", ...: one word for each axis, or one for both.
bool ReadPlace(std::string_view text, vec2& min, vec2& max) {
    min = vec2(.5f);
    max = vec2(.5f);
    bool known = false, stretch = false, horizontal = false, vertical = false;
    while (!text.empty()) {
        const auto word = text.substr(0, text.find(' '));
        text.remove_prefix(std::min(text.size(), word.size() + 1));
        known = true;
        if (word == "left" || word == "right") {
            min.x = max.x = word == "right";
            horizontal = true;
        } else if (word == "top" || word == "bottom") {
            min.y = max.y = word == "top";
            vertical = true;
        } else if (word == "stretch") {
            stretch = true;
        } else if (word != "center") {
            return false;
        }
    }
    if (stretch && !horizontal) min.x = 0, max.x = 1;
    if (stretch && !vertical) min.y = 0, max.y = 1;
    return known;
}
}  // namespace

bool RectTransform::HasAttribute(std::string_view name) {
    return std::find(std::begin(ATTRIBUTES), std::end(ATTRIBUTES), name) != std::end(ATTRIBUTES);
}
bool RectTransform::ReadAttribute(std::string_view name, std::string_view text) {
    float n[4] = {};
    if (name == "at") {
        if (!ReadPlace(text, _v.anchorMin, _v.anchorMax)) return false;
        _v.pivot = (_v.anchorMin + _v.anchorMax) * .5f;
        for (int axis : {0, 1})
            if (_v.anchorMin[axis] != _v.anchorMax[axis]) _v.sizeDelta[axis] = 0;
    } else if (name == "anchors") {
        if (!ReadNumbers(text, n, 4)) return false;
        _v.anchorMin = {n[0], n[1]};
        _v.anchorMax = {n[2], n[3]};
    } else if (name == "pivot") {
        return ReadNumbers(text, &_v.pivot.x, 2);
    } else if (name == "size") {
        return ReadNumbers(text, &_v.sizeDelta.x, 2);
    } else if (name == "position") {
        if (ReadNumbers(text, n, 3) && text.find(' ') != text.npos)
            _v.z = n[2];
        else if (!ReadNumbers(text, n, 2))
            return false;
        _v.position = {n[0], n[1]};
    } else if (name == "rotation") {
        if (!ReadNumbers(text, n, 3)) return false;
        _v.rotation = FromEuler({n[0], n[1], n[2]});
    } else if (name == "scale") {
        return ReadNumbers(text, &_v.scale.x, 3);
    } else if (name == "margins") {
        if (!ReadNumbers(text, n, 4)) return false;
        SetOffsets({n[0], n[3]}, {-n[2], -n[1]});
    }
    return true;
}

Canvas* RectTransform::RootCanvas() const {
    Canvas* top = nullptr;
    for (const RectTransform* t = this; t; t = t->Parent())
        if (t->parts.canvas) top = t->parts.canvas;
    return top;
}
void RectTransform::SetDirty() {
    if (Canvas* canvas = RootCanvas()) canvas->SetDirty();
}
void RectTransform::Moved() {
    // What a canvas draws is kept in its own space, so that the canvas itself can move freely.
    Canvas* canvas = RootCanvas();
    if (canvas && canvas != parts.canvas) canvas->SetDirty();
}
void RectTransform::Resized() {
    if (Canvas* canvas = RootCanvas()) {
        canvas->SetDirty();
        if (!layout.hears) canvas->SetLayoutDirty(_object);
    }
}
void RectTransform::HierarchyChanged() {
    if (Canvas* canvas = RootCanvas()) {
        canvas->SetDirty();
        canvas->SetLayoutDirty(_object);
    }
}

void RectTransform::Place(Axis axis, float start, float size) {
    const int i = static_cast<int>(axis);
    const Values before = _v;
    _v.anchorMin[i] = _v.anchorMax[i] = i;  // Upper left: x 0, y 1.
    _v.sizeDelta[i] = size;
    _v.position[i] = i == 0 ? start + size * _v.pivot.x : -start - size * (1 - _v.pivot.y);
    if (before.position != _v.position || before.sizeDelta != _v.sizeDelta || before.anchorMin != _v.anchorMin) Moved();
}
void RectTransform::SetLayoutSize(Axis axis, float size) {
    const int i = static_cast<int>(axis);
    const float grown = size - Size()[i];
    if (grown == 0) return;
    _v.sizeDelta[i] += grown;
    Moved();
}

}  // namespace platform
