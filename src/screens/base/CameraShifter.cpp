#include "screens/base/CameraShifter.h"

#include "app/Game.h"
#include "app/Ranges.h"
#include "model/Tutorial.h"
#include "platform/scene/Search.h"
#include "platform/space/Collider.h"
#include "platform/ui/Canvas.h"
#include "screens/base/BuildingWorldView.h"
#include "ui/widgets/TutorialElement.h"
#include "ui/windows/WindowsManager.h"

namespace client {

namespace {
const Registered<CameraShifter> registeredCameraShifter("CameraShifter");

constexpr float FRAMES_PER_SECOND = 60;  // For which the damping is given.
constexpr float FASTEST_GLIDE = 1200;    // Metres or degrees in a second.
constexpr float SLOWEST_GLIDE = .6f;
constexpr float SPEED_MEMORY = .05f;  // Seconds of a drag that count for the glide.
constexpr float NARROW_SCREEN_ZOOM = 1.35f, LONGEST_RAY = 10000, CANVAS_HEIGHT = 1080;

float Damping(float coefficient, float seconds) { return std::pow(coefficient, seconds * FRAMES_PER_SECOND); }

// Eases towards a goal, and does get there.
float Approach(float from, float to, float force, float seconds) {
    const float step = std::max(std::abs(to - from) * std::min(force * seconds, 1.f), seconds);
    return from + std::clamp(to - from, -step, step);
}
}  // namespace

CameraShifter* CameraShifter::Current() {
    return dynamic_cast<CameraShifter*>(Game::WindowsManager().BaseCamera.Get());
}

void CameraShifter::Describe(Description& d) {
    d.FIELDS(_dragObject, _shiftObject, _camera, _surface, _buildingsLayer, _rotationSpeedPC, _focusRotationSpeedPC,
             _dragDampingCoefficient, _rotateDampingCoefficient, _zoomSpeedPC, _zoomDampingCoefficient,
             _radialCentralPoint, _maxRadialZone, _softBorder, _softBorderForce, _minMaxZoom, _zoomSoftBorders,
             _zoomSoftBorderForce, _focusSpeed, _unFocusSpeed, _maxDistanceDiv, _flightCurve);
}

void CameraShifter::Awake() {
    _home = {.point = _dragObject->LocalPosition(),
             .yaw = _dragObject->LocalEulerAngles().y,
             .distance = -_camera->Transform().LocalPosition().z,
             .pitch = _shiftObject->LocalEulerAngles().x};
    _pose = _lastPose = _home;
    Game::WindowsManager().BaseCamera = this;
    EventManager::AddEventListener({InGameEvent::MainScreenShown, InGameEvent::MainScreenHide}, this,
                                   &CameraShifter::OnSight);
    Show();
}

bool CameraShifter::IgnoreInput() const {
    return _state == State::FOCUSING || _state == State::UNFOCUSING || IsInTutorial();
}

void CameraShifter::FocusBuilding(int id) { BuildingWorldView::Focus(id, BuildingWorldView::WithWindow::YES); }

void CameraShifter::CloseBuildingWindow() {
    if (const auto window = Game::WindowsManager().GetActiveWindow(PrefabNames::BuildingWindow)) window->Close(true);
}

void CameraShifter::Update() {
    // Its window may also have gone with the whole stack.
    if (_state == State::FOCUSED && !Game::WindowsManager().ContainsInStack(PrefabNames::BuildingWindow)) UnFocus();
    if (const float seconds = GetWorld().clock.RealDelta(); !IgnoreInput() && seconds > 0) {
        _isInputNow ? MeasureSpeed(seconds) : Coast(seconds);
        const float zoomed = std::abs(_inertialZoom) < .05f ? 1 : 1 - Damping(_zoomDampingCoefficient, seconds);
        Zoom(_inertialZoom * zoomed);
        _inertialZoom -= _inertialZoom * zoomed;
        ClampPositions(seconds);
    }
    HoldStillForWindow();
    _lastPose = _pose;
    Show();
}

// While a window comes in, or covers the base but for its fading, the frames belong to it: the base keeps its picture.
void CameraShifter::HoldStillForWindow() {
    constexpr double WINDOW_COMES_SECONDS = .3;
    const double now = GetWorld().clock.RealNow();
    if (!Game::WindowsManager().HasOpenedWindow(false)) _lastSeenFree = now;
    const bool isComing = now > _lastSeenFree && now < _lastSeenFree + WINDOW_COMES_SECONDS;
    _camera->SetFrozen((isComing || _isHidden) && _state == State::FREE);
    if (_pose != _lastPose) _camera->Redraw();
}

void CameraShifter::OnSight(const CallEventArgs& args) { _isHidden = args.Event == InGameEvent::MainScreenHide; }

void CameraShifter::OnBeginDrag(PointerEventData& data) {
    _oldInputPositions = {data.position - data.delta};
    _inertialVector = vec3(0);
    _inertialAngle = 0;
}

void CameraShifter::OnDrag(PointerEventData& data) {
    _isInputNow = !IgnoreInput();
    const std::vector<vec2>& fingers = GetWorld().Shared<Input>().touches;
    if (fingers.size() >= 2) return DragByFingers(fingers);
    // A finger that is left over from a pinch starts anew.
    if (_isInputNow && _oldInputPositions.size() < 2) DragByMouse(data);
    _oldInputPositions = {data.position};
}

void CameraShifter::DragByMouse(const PointerEventData& data) {
    const float across = data.delta.x * CANVAS_HEIGHT / GetWorld().Shared<Canvases>().ScreenSize().y;
    if (data.button == PointerButton::RIGHT)
        _pose.yaw += across * _rotationSpeedPC;
    else if (_state == State::FOCUSED)
        _pose.yaw += across * _focusRotationSpeedPC;
    else
        DragMe(data.delta);
}

void CameraShifter::DragByFingers(const std::vector<vec2>& fingers) {
    const std::vector<vec2> old = std::exchange(_oldInputPositions, {fingers[0], fingers[1]});
    if (!_isInputNow || old.size() < 2 || old[0] == old[1] || fingers[0] == fingers[1]) return;
    const vec2 before = old[0] - old[1], now = fingers[0] - fingers[1];
    _pose.yaw += glm::degrees(std::atan2(before.x * now.y - before.y * now.x, glm::dot(before, now)));
    Zoom(_pose.distance * (1 - glm::length(before) / glm::length(now)));
}

// The ground keeps up with the pointer, whatever the zoom and the size of the screen.
void CameraShifter::DragMe(vec2 pixels) {
    const vec2 metres = pixels / _camera->GetView().PixelsPerMetre(_pose.point);
    vec3 move = FromEuler({0, _pose.yaw, 0}) * vec3(metres.x, 0, metres.y / std::sin(glm::radians(_pose.pitch)));
    if (glm::dot(move, _pose.point - _radialCentralPoint) > 0) move *= FreedomAtEdge();
    _pose.point += move;
}

// 1 within the zone, and 0 at the outer edge of its soft border.
float CameraShifter::FreedomAtEdge() const {
    const float beyond = glm::distance(_pose.point, _radialCentralPoint) - _maxRadialZone;
    return std::clamp(1 - beyond / _softBorder, 0.f, 1.f);
}

void CameraShifter::OnScroll(PointerEventData& data) {
    if (!IgnoreInput() && _state == State::FREE) _inertialZoom += data.scrollDelta.y * _zoomSpeedPC;
}

void CameraShifter::Zoom(float closer) {
    if (_state != State::FREE) return;
    const float border = closer > 0 ? _zoomSoftBorders.x : _zoomSoftBorders.y;
    const float beyond = closer > 0 ? _minMaxZoom.x - _pose.distance : _pose.distance - _minMaxZoom.y;
    if (beyond > 0) closer *= beyond < border ? 1 - beyond / border : 0;
    _pose.distance =
        std::clamp(_pose.distance - closer, _minMaxZoom.x - _zoomSoftBorders.x, _minMaxZoom.y + _zoomSoftBorders.y);
}

void CameraShifter::MeasureSpeed(float seconds) {
    const float share = std::min(seconds / SPEED_MEMORY, 1.f);
    _inertialVector = glm::mix(_inertialVector, (_pose.point - _lastPose.point) / seconds, share);
    _inertialAngle = std::lerp(_inertialAngle, (_pose.yaw - _lastPose.yaw) / seconds, share);
}

void CameraShifter::Coast(float seconds) {
    if (const float speed = glm::length(_inertialVector); speed > SLOWEST_GLIDE) {
        _inertialVector *= std::min(1.f, FASTEST_GLIDE / speed) * Damping(_dragDampingCoefficient, seconds);
        _pose.point += _inertialVector * FreedomAtEdge() * seconds;
    }
    if (std::abs(_inertialAngle) > SLOWEST_GLIDE) {
        _inertialAngle =
            std::clamp(_inertialAngle, -FASTEST_GLIDE, FASTEST_GLIDE) * Damping(_rotateDampingCoefficient, seconds);
        _pose.yaw += _inertialAngle * seconds;
    }
}

void CameraShifter::ClampPositions(float seconds) {
    if (_state != State::FREE) return;
    const float allowed = std::clamp(_pose.distance, _minMaxZoom.x, _minMaxZoom.y);
    _pose.distance = Approach(_pose.distance, allowed, _zoomSoftBorderForce, seconds);

    const vec3 away = _pose.point - _radialCentralPoint;
    const float distance = glm::length(away);
    if (distance <= _maxRadialZone + .01f) return;
    float kept = std::min(distance, _maxRadialZone + _softBorder);
    if (!_isInputNow) kept = Approach(kept, _maxRadialZone, _softBorderForce, seconds);
    _pose.point = _radialCentralPoint + away * (kept / distance);
}

void CameraShifter::OnPointerClick(PointerEventData& data) {
    if (data.dragging || data.button != PointerButton::LEFT) return;
    if (_state == State::FOCUSED && !IsInTutorial()) return CloseBuildingWindow();
    if (_state != State::FREE) return;
    if (Object* building = BuildingAt(data.position))
        ExecuteUpwards(building, &PointerClickHandler::OnPointerClick, data);
    else
        Game::WindowsManager().CloseMainMenu();
}

// All that a lesson has lit up counts as the building: its arrow points at the sign, which is above the roof.
Object* CameraShifter::BuildingAt(vec2 pixel) const {
    for (const BuildingWorldView* view : GetAllInChildren<BuildingWorldView>(GetObject()))
        if (const TutorialElement* lesson = view->Lesson(); lesson && lesson->PlaceOnScreen().Contains(pixel))
            return &view->GetObject();
    const auto hit = Collider::Raycast(GetWorld(), _camera->ScreenPointToRay(pixel), LONGEST_RAY, _buildingsLayer.mask);
    return hit ? hit->object.Get() : nullptr;
}

float CameraShifter::AspectRatioZoom() const { return LerpByAspectRatio(1, NARROW_SCREEN_ZOOM, _camera->Aspect()); }

void CameraShifter::Show() {
    const float distance = _pose.distance * AspectRatioZoom();
    _dragObject->SetLocalPosition(_pose.point);
    _dragObject->SetLocalEulerAngles({0, _pose.yaw, 0});
    _shiftObject->SetLocalPosition({_pose.offset, 0, 0});
    _shiftObject->SetLocalEulerAngles({_pose.pitch, 180, 0});
    _camera->Transform().SetLocalPosition({0, 0, -distance});
    _camera->lens.nearPlane = distance / 4;  // As far as can be: edges are smoothed by a depth of only eight bits.
}

}  // namespace client
