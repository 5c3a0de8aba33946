#include "ui/widgets/SmallWidgets.h"

#include "app/EventManager.h"
#include "app/Game.h"
#include "model/GameState.h"
#include "model/ManagerRanks.h"
#include "platform/scene/Search.h"
#include "platform/time/Changes.h"
#include "ui/text/TovikUIText.h"
#include "ui/widgets/SceneHelpers.h"

namespace client {

namespace {
float YawOf(const RectTransform& place) { return ToEuler(place.Rotation()).y; }
void Turn(RectTransform& place, float degrees) { place.SetRotation(FromEuler({0, degrees, 0}) * place.Rotation()); }

// Keeps facing the way that the camera looks, at a fixed tilt.
class ObjRotator : public Component {
public:
    void Describe(Description& d) override { d.FIELDS(_angleX); }
    void Start() override {
        Object* camera = FindByTag(GetWorld(), "CityCamera");
        _camera = camera ? camera : FindByTag(GetWorld(), "MainCamera");
    }
    void LateUpdate() override {
        if (!_camera) return;
        const float yaw = YawOf(_camera->transform);
        if (_angleY && std::abs(yaw - *_angleY) <= ROTATION_PRECISION) return;
        _angleY = yaw;
        Transform().SetLocalEulerAngles({_angleX, yaw, 0});
    }

private:
    static constexpr float ROTATION_PRECISION = .01f;
    Weak<Object> _camera;
    float _angleX = 30;
    std::optional<float> _angleY;
};

// For showing a model: a key starts and stops its turning.
class Rotator : public Component {
public:
    void Describe(Description& d) override { d("Rotate", _key)("speed", _speed)("work", _work); }
    void Update() override {
        if (GetWorld().Shared<Input>().WentDown(static_cast<Key>(_key))) _work = !_work;
        if (_work) Turn(Transform(), _speed * GetWorld().clock.Delta());
    }

private:
    int _key = 'r';
    float _speed = 10;  // Degrees a second.
    bool _work = false;
};

// Switches objects off while a window covers the main screen.
class SceneObjectController : public Component {
public:
    void Describe(Description& d) override { d.FIELDS(_usePreviousState, _sceneObjects); }
    void Awake() override {
        EventManager::AddEventListener(InGameEvent::MainScreenShown, this, &SceneObjectController::Show);
        EventManager::AddEventListener(InGameEvent::MainScreenHide, this, &SceneObjectController::Hide);
    }

private:
    void Hide() {
        _previousState.clear();
        for (const auto& object : _sceneObjects) {
            _previousState.push_back(object && object->IsActive());
            if (object) object->SetActive(false);
        }
    }
    void Show() {
        for (size_t i = 0; i < _sceneObjects.size(); ++i)
            if (_sceneObjects[i])
                _sceneObjects[i]->SetActive(!_usePreviousState || i >= _previousState.size() || _previousState[i]);
    }

    bool _usePreviousState = false;
    std::vector<Weak<Object>> _sceneObjects;
    std::vector<bool> _previousState;
};

// Keeps its size between the minimum and a maximum; -1 is none.
class LayoutMinMaxSize : public LayoutElement {
public:
    void Describe(Description& d) override {
        LayoutElement::Describe(d);
        d("MaxWidth", _maximum.x)("MaxHeight", _maximum.y);
    }
    void OnLayoutCalculated(Axis) override { OnResize(); }
    void OnResize() override {
        vec2 size = Transform().SizeDelta();
        for (const int axis : {0, 1})
            if (Minimum()[axis] >= 0 && size[axis] < Minimum()[axis])
                size[axis] = Minimum()[axis];
            else if (_maximum[axis] >= 0 && size[axis] > _maximum[axis])
                size[axis] = _maximum[axis];
        Transform().SetSizeDelta(size);
    }

private:
    vec2 _maximum{-1};
};

const Components<ObjRotator, Rotator, SceneObjectController, LayoutMinMaxSize, ObjectRotation, TweenPosition,
                 BaseRankBar>
    registeredBaseRankBar;
}  // namespace

void ObjectsEnabler::SetupObjects(const std::vector<std::string>& showObjNames,
                                  const std::vector<std::string>& hideObjNames) {
    for (const auto& object : std::exchange(_objectsToShow, {}))
        if (object) object->SetActive(true);
    for (const auto& object : std::exchange(_objectsToHide, {}))
        if (object) object->SetActive(false);

    const auto set = [this](const std::string& name, bool active) {
        Object* object = _container->Find(name);
        if (!object)
            return Log(LogLevel::Error,
                       Format("{0} object. Object with name '{1}' not found", active ? "Enabling" : "Disabling", name));
        object->SetActive(active);
        (active ? _objectsToHide : _objectsToShow).emplace_back(object);
    };
    for (const std::string& name : showObjNames) set(name, true);
    for (const std::string& name : hideObjNames) set(name, false);
}

void ObjectRotation::Describe(Description& d) {
    d.Optional("_transform", _transform)("_fading", _fading)("_minStep", _minStep)("_canBeMirrored", _canBeMirrored);
    d.FIELDS(_rotateBackDelaySeconds, _rotationFullTimeSeconds);
}

void ObjectRotation::SetTargetTransform(RectTransform* target) {
    _transform = target;
    if (target) _defaultRotation = ToEuler(target->Rotation());
}
void ObjectRotation::SetRotation(vec3 eulerAngles) {
    if (_transform) _transform->SetRotation(FromEuler(eulerAngles));
}
void ObjectRotation::RestAt(vec3 eulerAngles) {
    StopRotationBack();
    _inDrag = _isRotate = false;
    SetRotation(eulerAngles);
}

void ObjectRotation::OnDrag(PointerEventData& data) {
    _isRotate = _inDrag = true;
    _dragged = data.delta.x;
}
void ObjectRotation::OnEndDrag(PointerEventData&) {
    _inDrag = false;
    StartRotationBack();
}

void ObjectRotation::Update() {
    if (!_transform || !_isRotate) return;
    if (_inDrag) {
        _lastY = -std::exchange(_dragged, 0);
    } else {
        _lastY -= _lastY * _fading * GetWorld().clock.Delta();
        _isRotate = std::abs(_lastY) > _minStep;
    }
    Turn(*_transform, _lastY);
}

void ObjectRotation::StartRotationBack() {
    StopRotationBack();
    StartTask(DeferredAction(_rotateBackDelaySeconds, [this] { RotateBack(); }));
}
void ObjectRotation::StopRotationBack() {
    StopAllTasks();
    StopTweens(*this);
}

void ObjectRotation::RotateBack() {
    if (!_transform) return;
    _isRotate = false;  // What is left of the spin would carry it away from its rest again.
    const float away = std::abs(std::remainder(YawOf(*_transform) - _defaultRotation.y, 360.f));
    if (_canBeMirrored && away > 90) Turn(*_transform, 180);
    const quat from = _transform->Rotation(), to = FromEuler(_defaultRotation);
    StartTween(*this, Change(0.f, 1.f, _rotationFullTimeSeconds, [target = _transform, from, to](float part) {
        if (target) target->SetRotation(glm::slerp(from, to, part));
    }));
}

void TweenPosition::Describe(Description& d) {
    d("_startPos", _startPos)("_endPos", _endPos).Optional("_target", _target)("_duration", _duration);
    d.FIELDS(&TweenPosition::PlayForward, &TweenPosition::PlayBackward);
}

void TweenPosition::Play(vec3 from, vec3 to) {
    if (!IsEnabled()) return;
    StopTweens(*this);
    RectTransform& target = _target ? *_target : Transform();
    const bool isOnCanvas = target.RootCanvas();
    isOnCanvas ? target.SetAnchoredPosition(vec2(from)) : target.SetPosition(from);
    StartTween(*this, isOnCanvas ? MoveTo(target, vec2(to), _duration) : MoveWorldTo(target, to, _duration));
}

void BaseRankBar::Describe(Description& d) { d.FIELDS(_bar, _rankLabel, _rankScoresLabel); }

void BaseRankBar::UpdateData() {
    const ManagerRanks& rank = Game::State().ManagerRank();
    _currentValue = rank.Points;
    _maxValue = rank.PointsEndValue;
    _progress = rank.Progress();
    _currentRankAlias = rank.CurrentRankAlias();
}
void BaseRankBar::UpdateUI() {
    _currentRankAlias.empty() ? _rankLabel->SetText(_currentRankValue) : _rankLabel->SetAlias(_currentRankAlias);
    _rankScoresLabel->SetText(Format("{0} / {1}", _currentValue, _maxValue));
    _bar->SetFillAmount(_progress);
}
void BaseRankBar::OnValueChange() {
    UpdateData();
    UpdateUI();
}

}  // namespace client
