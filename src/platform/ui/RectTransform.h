#pragma once

#include "base/Weak.h"
#include "platform/ui/Geometry.h"

#include <array>

namespace platform {

class Canvas;
class CanvasGroup;
class Graphic;
class LayoutElement;
class LayoutGroup;
class Mask;
class Object;
class Selectable;
class SizeFitter;

// Where an object lies. In a window it is a rectangle: stretched between two anchors (0 to 1 of the parent's
// rectangle), grown by a size and shifted by a position. Left at its defaults it is a plain place in 3D space.
//
// Every object has exactly one, `object.transform`; components say `Transform()`, templates `Weak<RectTransform>`.
// Setting one stored value leaves the others as they are: new anchors or a new pivot move the rectangle.
class RectTransform : public Target {
public:
    explicit RectTransform(Object& owner) : _object(owner) {}
    RectTransform& operator=(const RectTransform& other);  // Takes the values over, not the owner.

    Object& GetObject() const { return _object; }
    RectTransform* Parent() const;

    vec2 AnchorMin() const { return _v.anchorMin; }
    vec2 AnchorMax() const { return _v.anchorMax; }
    vec2 Pivot() const { return _v.pivot; }
    vec2 SizeDelta() const { return _v.sizeDelta; }  // What is added to the room between the anchors.
    vec2 AnchoredPosition() const { return _v.position; }
    void SetAnchors(vec2 min, vec2 max);
    void SetPivot(vec2 pivot);
    void SetSizeDelta(vec2 delta);
    void SetAnchoredPosition(vec2 position);

    vec2 Size() const;
    vec2 Size(vec2 parentSize) const { return (_v.anchorMax - _v.anchorMin) * parentSize + _v.sizeDelta; }
    Rect LocalRect() const;  // In its own space, where the pivot is the origin.
    void SetSize(vec2 size);
    void SetSize(Axis axis, float size);
    vec2 OffsetMin() const;  // From the lower left anchor to the lower left corner.
    vec2 OffsetMax() const;
    void SetOffsets(vec2 min, vec2 max);

    // The pivot point, in the parent's space and in the world's. A screen canvas measures the world in pixels.
    vec3 LocalPosition() const;
    void SetLocalPosition(vec3 position);
    vec3 Position() const { return vec3(ToWorld()[3]); }
    void SetPosition(vec3 position);
    quat LocalRotation() const { return _v.rotation; }
    void SetLocalRotation(quat rotation);
    vec3 LocalEulerAngles() const;  // Degrees, applied z, then x, then y.
    void SetLocalEulerAngles(vec3 degrees);
    quat Rotation() const;
    void SetRotation(quat rotation);
    vec3 LocalScale() const { return _v.scale; }
    void SetLocalScale(vec3 scale);
    vec3 Forward() const { return Rotation() * vec3(0, 0, 1); }

    mat4 ToParent() const;
    mat4 ToParent(vec2 parentSize) const;
    mat4 ToWorld() const;
    vec3 ToWorld(vec3 local) const { return vec3(ToWorld() * glm::vec4(local, 1)); }
    vec3 ToLocal(vec3 world) const;
    std::array<vec3, 4> WorldCorners() const;  // Bottom left, top left, top right, bottom right.
    Rect Bounds() const;                       // Its own and its active descendants' rectangles, in its own space.

    // Attributes of <object> in templates:
    //   at="top left"               anchors and pivot there; also "stretch", "top stretch", "center", "stretch right"
    //   anchors="0 0 1 1"           lower left, upper right
    //   pivot="0.5 0" size="200 80" position="10 -20" (or with z) rotation="0 0 45" scale="1 1 1"
    //   margins="left top right bottom"   distances inwards from the anchors, instead of size and position
    static bool HasAttribute(std::string_view name);
    bool ReadAttribute(std::string_view name, std::string_view text);  // false: the text does not fit.

    void HierarchyChanged();  // For Object: its parent, place among its siblings or activity is another.

    // The components of the object that have a part in drawing and layout, while they are enabled; each enters itself.
    struct Parts {
        Canvas* canvas = nullptr;
        CanvasGroup* group = nullptr;
        Graphic* graphic = nullptr;
        Mask* mask = nullptr;
        Selectable* selectable = nullptr;
        LayoutElement* layoutElement = nullptr;
        LayoutGroup* layoutGroup = nullptr;
        SizeFitter* sizeFitter = nullptr;
    } parts;
    struct {
        bool dirty = false, hears = false;
        vec2 arranged{-1};  // The size at the last layout,
        vec2 seen{-1};      // and when the layout element last heard of it.
    } layout;

    Canvas* RootCanvas() const;  // nullptr outside any.
    void SetDirty();             // What is drawn here or below changes.

    // For layout: sets one axis, measured from the parent's upper left corner, without asking for another layout.
    void Place(Axis axis, float start, float size);
    void SetLayoutSize(Axis axis, float size);

private:
    struct Values {
        vec2 anchorMin{.5f}, anchorMax{.5f}, pivot{.5f}, sizeDelta{100}, position{0};
        float z = 0;
        quat rotation{1, 0, 0, 0};
        vec3 scale{1};
    };
    vec2 AnchorPoint(vec2 parentSize) const;  // Where an anchored position of 0 lies in the parent's space.
    void Moved();
    void Resized();

    Object& _object;
    Values _v;
};

// Degrees applied z, then x, then y.
quat FromEuler(vec3 degrees);
vec3 ToEuler(quat rotation);

}  // namespace platform
