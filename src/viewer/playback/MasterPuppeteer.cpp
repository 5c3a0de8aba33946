#include "viewer/playback/MasterPuppeteer.h"

#include "engine/core/TimeRecord.h"
#include "match/Player.h"
#include "viewer/playback/CameraManager.h"
#include "viewer/playback/FootballerPuppet.h"

namespace client {

void MasterPuppeteer::Describe(Description& d) { d("_camera", _camera); }

void MasterPuppeteer::InitPlayers(const engine::TimeRecord& time) {
    if (!_ball) _camera->Target = _ball = &AddBall().transform;
    AddPlayer(RefereePlayer());
    for (const engine::FootballerPtr& footballer : time.Cast) AddPlayer(footballer.get());
}

void MasterPuppeteer::AddPlayer(const engine::Footballer* footballer) {
    if (_players.Find(footballer)) return;
    FootballerPuppet& puppet = AddPuppet();
    puppet.SetCameraManager(*_camera);
    puppet.SetPlayer(dynamic_cast<const Player*>(footballer));
    puppet.GetObject().SetActive(false);
    _players.Add(footballer, &puppet);
}

void MasterPuppeteer::ParseEvents(const std::vector<std::shared_ptr<const engine::GameEvent>>& events) {
    _playersEvents.clear();
    for (const auto& event : events)
        if (const auto* params = event->As<engine::FootballerEventParams>(); params && params->Footballer)
            _playersEvents[params->Footballer.get()].push_back(event.get());
}

void MasterPuppeteer::Show(const Playhead& at) {
    const Frame3d &from = at.From(), &to = at.To();
    const engine::Frame& ahead = *(IsCut(from, to) ? from : to).FrameSource;
    for (const auto& [footballer, puppet] : _players) {
        const bool plays = from.FootballersInfo.Find(footballer) && to.FootballersInfo.Find(footballer);
        puppet->GetObject().SetActive(plays);
        if (!plays) continue;
        MoveFootballer(*puppet, footballer, at);
        if (const auto events = _playersEvents.find(footballer); events != _playersEvents.end())
            puppet->UpdateStatuses(events->second, at.frameIndex);
        puppet->UpdatePerks(from.PerksEvents.Find(footballer), to.PerksEvents.Find(footballer), at.bias);
    }
    MoveBall(at);
    ShowHolder(ahead);
    SetCameraMode(ahead);
}

FootballerPuppet* MasterPuppeteer::PuppetOf(const engine::Footballer* footballer) const {
    const Weak<FootballerPuppet>* puppet = _players.Find(footballer);
    return puppet ? puppet->Get() : nullptr;
}

void MasterPuppeteer::ShowHolder(const engine::Frame& frame) {
    const bool celebrates = frame.cameraMode == engine::CameraMode::SCORED_PLAYER;
    const engine::Footballer* holder = celebrates ? frame.unitFollowedByCamera : frame.FootballerWithBall;
    if (holder != _lastFootballerWithBall) {
        if (FootballerPuppet* former = PuppetOf(_lastFootballerWithBall)) former->SetShowInfo(false);
        if (FootballerPuppet* next = PuppetOf(holder)) next->SetShowInfo(true);
        _lastFootballerWithBall = holder;
    }
    if (const engine::UnitInfo* info = frame.FootballersInfo.Find(holder); info && PuppetOf(holder))
        PuppetOf(holder)->UpdateStamina(static_cast<float>(info->Stamina));
}

void MasterPuppeteer::SetCameraMode(const engine::Frame& frame) {
    using enum engine::CameraMode;
    const engine::CameraMode mode = frame.cameraMode;
    const FootballerPuppet* followed = mode == SCORED_PLAYER ? PuppetOf(frame.unitFollowedByCamera)
                                       : mode == REFEREE || mode == MATCH_SUSPENDED ? PuppetOf(RefereePlayer())
                                                                                    : nullptr;
    _camera->Target = followed ? &followed->Transform() : _ball.Get();
    _camera->SetSpecialMode(mode != BALL && mode != MATCH_SUSPENDED);
}

}  // namespace client
