#pragma once

#include "match/MatchViewer.h"
#include "platform/scene/Object.h"
#include "viewer/frames/Frame3d.h"
#include "viewer/frames/ViewerTimings.h"
#include "viewer/playback/GameEventObserver.h"
#include "viewer/playback/TimeController.h"

#include <deque>

namespace platform {
class Image;
}

namespace client {

class CameraManManager;
class MasterPuppeteer;
class MatchOverlay;
class PostProcessor3d;

// Drives the match scene: takes each time from the match flow, and plays the frames of the whole match in one of the
// two views, with overlay, fades and the crowd. Times are generated beside the frame loop, so at first it has no
// frames.
class ViewerController : public Component, public IMatchViewer {
public:
    ViewerController();
    ~ViewerController() override;
    static ViewerController* Current() { return _current.Get(); }  // nullptr outside the match scene.

    // From anybody's Start on. The method takes nothing or `const engine::AbstractGameEvent&`.
    template <class T, class Method>
    static void AddListener(engine::GameEventType type, T* listener, Method method) {
        if (_current) _current->_eventObserver.Of(type).Add(listener, method);
    }

    void Describe(Description& d) override;
    void Awake() override;
    void Start() override;
    void Update() override;

    void ProcessFrames(const std::shared_ptr<const engine::TimeRecord>& time) override;
    int CurrentCountFrames() const override { return static_cast<int>(_gameFrames.size()); }
    const Frame3d* GetFrame(int frameNumber) const override;
    int CurrentFrame() const { return _timeController.Frame(); }

    bool Pause() const override { return _pause; }
    void SetPause(bool pause) override;
    void FlipPause() { SetPause(!_pause); }
    void Skip() { _timeController.Skip(); }  // It ends the time as soon as it plays.
    void RewindOn(float seconds) override { _timeController.RewindOn(static_cast<double>(seconds)); }
    void RewindOn(int frame, bool resetPauseIfNeed) override;

    void OnTimeStart() override;
    void OnMatchEnd() override;
    void HideMatchUI() override;
    void SetCameraActive(bool enable) override;
    void ToggleMatchView();  // To the one that the settings have.
    void ForceUpdateUI();

    MasterPuppeteer& Puppeteer() const;  // Of that view.

    Event<float> OnWatchersSpeed;  // For the crowd, in every frame that is shown: 1 is its usual pace.

private:
    void AppendFrames(Frames3d frames);
    void OnDebugKeys();
    void Play();
    void ShowScene(bool hasJumped);
    void UpdateStatisticsWindow();
    void OnTimeEnd();
    void OnMainScreenShow() { SetCameraActive(true); }
    void OnMainScreenHide() { SetCameraActive(false); }
    bool Is3d() const;

    static inline Weak<ViewerController> _current;

    Weak<MasterPuppeteer> _puppeteer2d, _puppeteer3d;
    Weak<MatchOverlay> _uiController;
    Weak<Image> _fade;
    Weak<CameraManManager> _cameraManManager;
    int _rewindFrameCnt = 50;

    ViewerTimings _eventTimings;
    TimeController _timeController;
    GameEventObserver _eventObserver;
    std::vector<std::shared_ptr<const engine::TimeRecord>> _times;  // They keep the frames' footballers alive.
    std::unique_ptr<PostProcessor3d> _postProcessor3d;
    std::deque<Frame3d> _gameFrames;
    double _shownTime = -1;
    int _shownFrame = -1, _lastFrameUpdateStats = 0;
    bool _pause = true, _camerasOn = true;
};

}  // namespace client
