#include "app/Game.h"
#include "screens/base/BuildingWorldView.h"
#include "screens/base/CameraShifter.h"
#include "ui/windows/WindowsManager.h"

namespace client {

namespace {
float ShortestTurn(float from, float to) { return std::remainder(to - from, 360.f); }

CameraShifter::Pose Between(const CameraShifter::Pose& a, const CameraShifter::Pose& b, float part) {
    return {.point = glm::mix(a.point, b.point, part),
            .yaw = a.yaw + ShortestTurn(a.yaw, b.yaw) * part,
            .distance = std::lerp(a.distance, b.distance, part),
            .pitch = std::lerp(a.pitch, b.pitch, part),
            .offset = std::lerp(a.offset, b.offset, part)};
}
}  // namespace

void CameraShifter::FocusOn(BuildingWorldView& target) {
    _focusTarget = &target;
    const Pose to = target.Framing();
    const float way = std::max({glm::distance(_pose.point, to.point), std::abs(_pose.distance - to.distance),
                                std::abs(_pose.offset - to.offset), std::abs(ShortestTurn(_pose.yaw, to.yaw))});
    Fly(State::FOCUSING, to, std::max(_focusSpeed, way / _maxDistanceDiv), [this] { _state = State::FOCUSED; });
}

void CameraShifter::UnFocus(std::optional<vec3> pos, std::function<void()> onMoveComplete) {
    Pose to = _home;
    to.point = pos.value_or(_home.point);
    Fly(State::UNFOCUSING, to, _unFocusSpeed, [this, onMoveComplete] {
        _state = State::FREE;
        _focusTarget = nullptr;
        if (onMoveComplete) onMoveComplete();
    });
}

void CameraShifter::ResetCameraPosition() {
    if (IsUnfocusing() || (_state == State::FREE && CheckHomeDelta())) return;
    UnFocus();
    if (!Game::WindowsManager().HasOpenedWindow(false)) return;
    StopAllTasks();
    _pose = _lastPose = _home;
    _state = State::FREE;
    _focusTarget = nullptr;
}

bool CameraShifter::CheckHomeDelta() const {
    return std::abs(ShortestTurn(_pose.yaw, _home.yaw)) < 1 && glm::distance(_pose.point, _home.point) < 1 &&
           std::abs(_pose.distance - _home.distance) < 1;
}

// What is left of a glide ends here, or it would carry the camera off its goal.
void CameraShifter::Fly(State state, const Pose& to, float speed, std::function<void()> onArrival) {
    StopAllTasks();
    _state = state;
    _isInputNow = false;
    _inertialVector = vec3(0);
    _inertialAngle = _inertialZoom = 0;
    StartTask(Flight(_pose, to, speed, std::move(onArrival)));
}

Task CameraShifter::Flight(Pose from, Pose to, float speed, std::function<void()> onArrival) {
    for (float progress = 0; progress < 1;) {
        co_await NextFrame();
        progress += GetWorld().clock.RealDelta() * speed;
        _pose = _lastPose = progress < 1 ? Between(from, to, _flightCurve.At(progress)) : to;
        Show();
    }
    onArrival();
}

}  // namespace client
