#include "viewer/playback/CameraManager.h"

#include "app/Ranges.h"
#include "platform/input/PointerEvents.h"
#include "platform/scene/Search.h"
#include "platform/space/Camera.h"
#include "viewer/playback/ViewerController.h"

namespace client {

namespace {
constexpr float EASING = .08f, EASINGS_PER_SECOND = 60;
constexpr float HEIGHT_SHARE = .45f;  // It rises a little with a high ball.

// On the surface behind the overlay: the wheel or two fingers bring the 3D camera nearer, until the end of the time.
class Viewer3dCameraController : public Component, public BeginDragHandler, public DragHandler, public ScrollHandler {
public:
    void Describe(Description& d) override {
        d.FIELDS(_zoomSpeedMobile, _zoomSpeedPC, _defZoomCoff, _maxZoom, _minZoom, _camera);
    }
    void Start() override {
        GetWorld().Shared<Input>().multiTouch = true;  // The lineup builder, like every window, has switched it off.
        ResetZoom();
        ViewerController::AddListener(engine::GameEventType::END_TIME, this, &Viewer3dCameraController::ResetZoom);
    }
    void OnScroll(PointerEventData& data) override { Zoom(_zoomSpeedPC * data.scrollDelta.y); }
    void OnBeginDrag(PointerEventData&) override { _oldTouchDistance.reset(); }
    void OnDrag(PointerEventData&) override {
        const std::vector<vec2>& touches = GetWorld().Shared<Input>().touches;
        if (touches.size() < 2) return _oldTouchDistance.reset();
        const float distance = glm::distance(touches[0], touches[1]);
        if (_oldTouchDistance) Zoom((distance - *_oldTouchDistance) * _zoomSpeedMobile);
        _oldTouchDistance = distance;
    }

private:
    void Zoom(float delta) { _camera->ForwardCoff = std::clamp(_camera->ForwardCoff + delta, _minZoom, _maxZoom); }
    void ResetZoom() { _camera->ForwardCoff = _defZoomCoff; }

    float _zoomSpeedMobile = .003f, _zoomSpeedPC = .12f, _defZoomCoff = 0, _maxZoom = 3, _minZoom = -3;
    Weak<CameraManager> _camera;
    std::optional<float> _oldTouchDistance;
};

const Components<CameraManager, CameraManController, CameraManManager, Viewer3dCameraController> registeredZoom;
}  // namespace

void CameraManager::Describe(Description& d) {
    d.FIELDS(CameraHeight, SpecialCameraHeight, TargetZDist, SpecialZDist, TargetXRotation, SpecialXRotation, MinXRight,
             MaxXRight, MinXLeft, MaxXLeft, MinZ, MaxZ, UIScale, _followShare, _specialReach, _penaltyHeight,
             _penaltyDist, _penaltyXRotation, _farthestZ, _closeUpDepth, _cutsAndTurns, _leanToGoal, _leanInwards);
}

void CameraManager::SetShot(Shot shot, float direction) {
    _shot = shot;
    if (!_cutsAndTurns) return;
    _yaw = shot == Shot::PLAY ? 0 : 90 - direction;
    Get<Camera>()->sharpTo = shot == Shot::CLOSE_UP && _closeUpDepth > 0 ? SpecialZDist + _closeUpDepth : 0;
    Snap();
}

// By the clock: counted in pictures, a slow machine would lose the ball.
void CameraManager::Update() { Follow(1 - std::pow(1 - EASING, GetWorld().clock.Delta() * EASINGS_PER_SECOND)); }
void CameraManager::Snap() { Follow(1); }

void CameraManager::Follow(float share) {
    vec3 target = (Target ? Target->Position() : vec3(0)) + Lead, goal;
    quat rotation;
    if (_shot == Shot::PLAY) {
        const float aspect = Get<Camera>()->Aspect();
        const float width = std::clamp(1 - ForwardCoff / EASING / TargetZDist, 0.f, 1.f);  // Less when zoomed in.
        target *= _followShare;
        target.x += std::copysign(_leanToGoal * width, target.x) * glm::smoothstep(2.f, 28.f, std::abs(target.x));
        target.z *= 1 - _leanInwards * width;
        rotation = FromEuler({TargetXRotation, 0, 0});
        goal = {std::clamp(target.x, LerpByAspectRatio(MinXLeft, MaxXLeft, aspect),
                           LerpByAspectRatio(MinXRight, MaxXRight, aspect)),
                CameraHeight + target.y * HEIGHT_SHARE, std::clamp(target.z - TargetZDist, MinZ, MaxZ)};
        goal += rotation * vec3(0, 0, ForwardCoff / EASING);
    } else {
        const bool isWide = _shot != Shot::CLOSE_UP && _cutsAndTurns;
        rotation = FromEuler({isWide ? _penaltyXRotation : SpecialXRotation, _yaw, 0});
        goal = {std::clamp(target.x, -_specialReach, _specialReach), isWide ? _penaltyHeight : SpecialCameraHeight,
                target.z};
        const vec3 foot(goal.x, 0, goal.z);
        goal -= FromEuler({0, _yaw, 0}) * vec3(0, 0, isWide ? _penaltyDist : SpecialZDist);
        if (goal.z > _farthestZ) {
            constexpr float SEES_OVER_THE_BOARDS = .4f;  // How much lower, for how much nearer.
            const float nearer = (_farthestZ - foot.z) / (goal.z - foot.z);
            goal = {glm::mix(foot.x, goal.x, nearer), goal.y * glm::mix(1.f, nearer, SEES_OVER_THE_BOARDS), _farthestZ};
        }
    }
    Transform().SetPosition(glm::mix(Transform().Position(), goal, share));
    Transform().SetRotation(glm::slerp(Transform().Rotation(), rotation, share));
}

float CameraManager::PlateScale(vec3 place) const {
    const View view = Get<Camera>()->GetView();
    const float pixelsPerUnit =
        std::min(static_cast<float>(view.size.x) / 1920, static_cast<float>(view.size.y) / 1080);
    return UIScale * pixelsPerUnit / std::max(view.PixelsPerMetre(place), .01f);
}

void CameraManController::LookAt(const RectTransform& target) {
    const vec3 way = target.Position() - Transform().Position();
    const float angle = glm::degrees(std::atan2(way.x, way.z));
    Transform().SetLocalEulerAngles({0, std::clamp(angle < 0 ? angle + 360 : angle, _minAngle, _maxAngle), 0});
}

void CameraManManager::Start() {
    for (CameraManController* man : GetAllInChildren<CameraManController>(GetObject())) _cameraMans.emplace_back(man);
}

void CameraManManager::LookAt(const RectTransform& target) {
    for (const auto& man : _cameraMans) man->LookAt(target);
}

}  // namespace client
