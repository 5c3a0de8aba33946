#pragma once

#include <memory>

namespace engine {
class TimeRecord;
}

namespace client {

struct Frame3d;

// What the match flow asks of whoever shows a match; it must be a Target as well. It begins paused, and calls back:
//
//   Match::OnViewerReadyToGenerate   once, when it wakes
//   Match::OnViewerReadyToShowMatch  when it has prepared a time
//   Match::ShowMatchStatistics       shortly before the end of its frames
//   Match::OnViewerTimeEnded         at their end, where it pauses
//
// A restored match and a replay need nothing more of it: it gets several times in a row, and is put where play stands.
class IMatchViewer {
public:
    virtual void ProcessFrames(const std::shared_ptr<const engine::TimeRecord>& time) = 0;  // Adds them at the end.
    virtual int CurrentCountFrames() const = 0;
    virtual bool Pause() const = 0;
    virtual void SetPause(bool pause) = 0;
    virtual void RewindOn(float seconds) = 0;  // From the kick-off.

    virtual const Frame3d* GetFrame(int) const { return nullptr; }  // nullptr: there is none of that number.
    virtual void RewindOn(int /*frame*/, bool /*resetPauseIfNeed*/) {}
    virtual void OnTimeStart() {}  // The lineup is sent, the next time is awaited.
    virtual void OnMatchEnd() {}
    virtual void HideMatchUI() {}
    virtual void SetCameraActive(bool) {}

protected:
    virtual ~IMatchViewer() = default;
};

}  // namespace client
