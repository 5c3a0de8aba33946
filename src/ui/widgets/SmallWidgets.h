#pragma once

#include "platform/input/PointerEvents.h"
#include "platform/time/Tween.h"
#include "platform/ui/Image.h"

namespace client {

class TovikUIText;

// Shows and hides the objects below a container that a table names. Each set-up first undoes the last one.
class ObjectsEnabler {
public:
    explicit ObjectsEnabler(Object& container) : _container(&container) {}
    void SetupObjects(const std::vector<std::string>& showObjNames, const std::vector<std::string>& hideObjNames);

private:
    Weak<Object> _container;
    std::vector<Weak<Object>> _objectsToShow, _objectsToHide;
};

// Dragging its object spins a target about the upright axis. It spins on for a while, and then turns back.
class ObjectRotation : public Component, public BeginDragHandler, public DragHandler, public EndDragHandler {
public:
    void Describe(Description& d) override;
    void Awake() override { SetTargetTransform(_transform.Get()); }
    void OnEnable() override { ResetRotation(); }
    void OnDisable() override { ResetRotation(); }
    void Update() override;

    void OnBeginDrag(PointerEventData&) override { StopRotationBack(); }
    void OnDrag(PointerEventData& data) override;
    void OnEndDrag(PointerEventData&) override;

    RectTransform* TargetTransform() const { return _transform.Get(); }
    void SetTargetTransform(RectTransform* target);  // It rests as it is turned now.
    void SetRotation(vec3 eulerAngles);
    void ResetRotation() { RestAt(_defaultRotation); }
    void ResetToZeroRotation() { RestAt(vec3(0)); }
    void StartRotationBack();
    void StopRotationBack();

private:
    void RestAt(vec3 eulerAngles);
    void RotateBack();

    Weak<RectTransform> _transform;
    float _fading = .9f;   // Of the spin, in a second.
    float _minStep = .2f;  // Degrees in a frame.
    float _rotateBackDelaySeconds = 2, _rotationFullTimeSeconds = 1;
    bool _canBeMirrored = false;  // Its back looks like its front, so that half a turn can be skipped.

    vec3 _defaultRotation{0};
    float _dragged = 0, _lastY = 0;
    bool _inDrag = false, _isRotate = false;
};

// Slides its target, or else its own object, between two places.
class TweenPosition : public Component {
public:
    void Describe(Description& d) override;

    void PlayForward() { Play(_startPos, _endPos); }
    void PlayBackward() { Play(_endPos, _startPos); }
    void Play(vec3 from, vec3 to);  // Anchored positions on a canvas, else places in the world.

private:
    vec3 _startPos{0}, _endPos{0};
    Weak<RectTransform> _target;
    float _duration = 1;
};

// A rank's name and the way to the next. This one shows the manager's licence; see the template RankBar.
class BaseRankBar : public Component {
public:
    void Describe(Description& d) override;
    void Start() override { OnValueChange(); }

    virtual void UpdateData();
    void UpdateUI();
    void OnValueChange();

protected:
    int64_t _maxValue = 0, _currentValue = 0;
    float _progress = 0;
    std::string _currentRankValue, _currentRankAlias;  // The text counts where there is no key.

private:
    Weak<Image> _bar;
    Weak<TovikUIText> _rankLabel, _rankScoresLabel;
};

}  // namespace client
