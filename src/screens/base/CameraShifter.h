#pragma once

#include "app/EventManager.h"
#include "platform/input/PointerEvents.h"
#include "platform/space/Camera.h"
#include "platform/time/Ease.h"
#include "platform/ui/Graphic.h"
#include "ui/windows/MainScreenParts.h"

namespace client {

class BuildingWorldView;

// The camera over the club's base. The left button or one finger pans, the right button or a twist turns, the wheel or
// a pinch zooms; it glides on, and springs back from the edges. It flies to a building whose window opens, and then
// only turns round it. It hears of whatever the pointer does below its object that nobody else takes.
class CameraShifter : public Component,
                      public IBaseCamera,
                      public BeginDragHandler,
                      public DragHandler,
                      public EndDragHandler,
                      public ScrollHandler,
                      public PointerClickHandler {
public:
    static CameraShifter* Current();  // nullptr outside the main scene.

    void Describe(Description& d) override;
    void Awake() override;
    void Update() override;

    void OnBeginDrag(PointerEventData& data) override;
    void OnDrag(PointerEventData& data) override;
    void OnEndDrag(PointerEventData&) override { _isInputNow = false; }
    void OnScroll(PointerEventData& data) override;
    void OnPointerClick(PointerEventData& data) override;

    void FocusBuilding(int id) override;
    void SetTakesPointer(bool takes) override { _surface->SetTakesHits(takes); }
    bool IgnoreInput() const;

    void FocusOn(BuildingWorldView& target);
    void UnFocus(std::optional<vec3> pos = {}, std::function<void()> onMoveComplete = {}) override;
    void ResetCameraPosition() override;                                   // By flight, or at once under a window.
    BuildingWorldView* FocusTarget() const { return _focusTarget.Get(); }  // Until the flight home has ended.
    bool IsUnfocusing() const { return _state == State::UNFOCUSING; }
    static void CloseBuildingWindow();

    struct Pose {
        vec3 point{0};       // Of the ground, round which it turns.
        float yaw = 0;       // Degrees; at 0 it looks against z.
        float distance = 0;  // For a wide screen: a narrower one steps back.
        float pitch = 30;
        float offset = 0;  // Metres by which it looks past that point, to its left.

        bool operator==(const Pose&) const = default;
    };
    const Pose& GetPose() const { return _pose; }

private:
    enum class State { FREE, FOCUSING, FOCUSED, UNFOCUSING };

    Object* BuildingAt(vec2 pixel) const;
    void HoldStillForWindow();
    void OnSight(const CallEventArgs& args);
    void DragByMouse(const PointerEventData& data);
    void DragByFingers(const std::vector<vec2>& fingers);
    void DragMe(vec2 pixels);
    void Zoom(float closer);
    void MeasureSpeed(float seconds);
    void Coast(float seconds);
    void ClampPositions(float seconds);
    float FreedomAtEdge() const;
    float AspectRatioZoom() const;
    void Show();

    void Fly(State state, const Pose& to, float speed, std::function<void()> onArrival);
    Task Flight(Pose from, Pose to, float speed, std::function<void()> onArrival);
    bool CheckHomeDelta() const;

    Weak<RectTransform> _dragObject, _shiftObject;
    Weak<Camera> _camera;
    Weak<Graphic> _surface;
    LayerSet _buildingsLayer;
    float _rotationSpeedPC = .25f, _focusRotationSpeedPC = .25f;  // Degrees for each unit of the canvas.
    float _zoomSpeedPC = 30;                                      // Metres for each line of the wheel.
    float _dragDampingCoefficient = .9f, _rotateDampingCoefficient = .9f, _zoomDampingCoefficient = .78f;  // At 60 Hz.
    vec3 _radialCentralPoint{0};
    float _maxRadialZone = 500, _softBorder = 50, _softBorderForce = 3.5f;
    vec2 _minMaxZoom{50, 100}, _zoomSoftBorders{0};
    float _zoomSoftBorderForce = 8;
    float _focusSpeed = .7f, _unFocusSpeed = 2.75f, _maxDistanceDiv = 300;
    Ease _flightCurve{Ease::IN_OUT_SINE};

    Pose _pose, _home, _lastPose;
    State _state = State::FREE;
    Weak<BuildingWorldView> _focusTarget;
    bool _isInputNow = false;
    double _lastSeenFree = 0;  // Of windows.
    bool _isHidden = false;
    std::vector<vec2> _oldInputPositions;
    vec3 _inertialVector{0};   // For each second,
    float _inertialAngle = 0;  // as well.
    float _inertialZoom = 0;   // What the wheel has asked for and not yet got.
};

}  // namespace client
