#include "viewer/playback/MasterPuppeteer.h"

#include "engine/core/TimeRecord.h"
#include "model/squad/Player.h"
#include "viewer/frames/AnimationVamra.h"
#include "viewer/frames/PostProcessorUtils.h"
#include "viewer/playback/CameraManager.h"
#include "viewer/playback/CloseUp.h"
#include "viewer/playback/FootballerPuppet.h"

namespace client {

namespace {
constexpr int BOOKING_FRAMES = 20;

vec3 InScene(vec3 onPitch) { return {onPitch.x, onPitch.z, onPitch.y}; }

// The frames know what comes: aimed there, the camera is neither late for a long ball nor shaken by short ones.
vec3 WherePlayGoes(const Playhead& at) {
    constexpr int FRAMES = 7;
    vec3 sum(0);
    for (int i = 0; i < FRAMES; ++i) sum += glm::mix(at.Ahead(i).Focus, at.Ahead(i + 1).Focus, at.bias);
    return InScene(sum / static_cast<float>(FRAMES));
}

vec2 PlaceAhead(const Playhead& at, int frames, const engine::Footballer* footballer) {
    const UnitInfo3d* unit = at.Ahead(frames).FootballersInfo.Find(footballer);
    return unit ? unit->Coords : frames > 0 ? PlaceAhead(at, frames - 1, footballer) : vec2(0);
}

// Where the set piece is taken that is shown from behind its taker. The frames ask for it up to the kick; it takes half
// a second more until the ball is on its way.
std::optional<vec2> SetPiece(const Playhead& at) {
    constexpr int FRAMES_AFTER_THE_KICK = 5;
    using enum engine::CameraMode;
    const auto frame = [&at](int index) -> const Frame3d& { return at.frames[static_cast<size_t>(index)]; };
    const int earliest = std::max(at.frameIndex - FRAMES_AFTER_THE_KICK, 0);
    int index = at.frameIndex;
    while (index > earliest && frame(index).FrameSource->cameraMode == BALL && !frame(index).IsFadeOut) --index;
    if (frame(index).FrameSource->cameraMode != PENALTY) return {};
    while (index > 0 && !frame(index).IsFadeOut) --index;
    return vec2(frame(index).BallCoords3d);
}

bool IsPenaltySpot(vec2 place) {
    return glm::distance(vec2(std::abs(place.x), place.y), vec2(Pitch::PENALTY_SPOT, 0)) < 1;
}

// Past the taker, so that he doesn't cover the goal. From a corner flag it looks before it, where the others wait.
float FromBehindTaker(vec2 ball) {
    constexpr float BEFORE_THE_GOAL = 5.5f, BESIDE_THE_TAKER = 9;
    const vec2 goal(std::copysign(Pitch::GOAL_LINE - BEFORE_THE_GOAL * std::abs(ball.y) / Pitch::TOUCH_LINE, ball.x),
                    0);
    return GetAngleNorm(ball, goal) +
           (IsPenaltySpot(ball) ? BESIDE_THE_TAKER : -std::copysign(BESIDE_THE_TAKER, ball.x * ball.y));
}

// From the referee's reaching for a card up to the cut that follows.
bool IsBooking(const Playhead& at) {
    for (int index = at.frameIndex; index >= std::max(at.frameIndex - BOOKING_FRAMES, 0); --index) {
        const Frame3d& frame = at.frames[static_cast<size_t>(index)];
        if (dynamic_cast<const RefereeAnimationVamra*>(frame.FootballersInfo.Find(RefereePlayer())->Animation.get()))
            return true;
        if (frame.IsFadeOut) break;
    }
    return false;
}
}  // namespace

const Frame3d& Playhead::Ahead(int count) const {
    auto index = static_cast<size_t>(frameIndex);
    while (count-- > 0 && index + 1 < frames.size() && !frames[index + 1].IsFadeOut) ++index;
    return frames[index];
}

void MasterPuppeteer::Describe(Description& d) { d.FIELDS(_camera); }

void MasterPuppeteer::Awake() { _camera->Target = _ball = &AddBall().transform; }

void MasterPuppeteer::InitPlayers(const engine::TimeRecord& time) {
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
    ShowHolder(at);
    SetCameraMode(at);
}

FootballerPuppet* MasterPuppeteer::PuppetOf(const engine::Footballer* footballer) const {
    const Weak<FootballerPuppet>* puppet = _players.Find(footballer);
    return puppet ? puppet->Get() : nullptr;
}

void MasterPuppeteer::ShowHolder(const Playhead& at) {
    const engine::Frame& frame = *at.Ahead(1).FrameSource;
    const engine::Footballer* holder = frame.FootballerWithBall;
    if (holder != _lastFootballerWithBall) {
        if (FootballerPuppet* former = PuppetOf(_lastFootballerWithBall)) former->SetShowInfo(false);
        if (FootballerPuppet* next = PuppetOf(holder)) next->SetShowInfo(true);
        _lastFootballerWithBall = holder;
    }
    if (const engine::UnitInfo* info = frame.FootballersInfo.Find(holder); info && PuppetOf(holder))
        PuppetOf(holder)->UpdateStamina(static_cast<float>(info->Stamina));
}

void MasterPuppeteer::SetCameraMode(const Playhead& at) {
    using enum engine::CameraMode;
    using Shot = CameraManager::Shot;
    const engine::Frame& frame = *at.From().FrameSource;
    std::optional<vec2> setPiece = SetPiece(at);
    if (setPiece && !_camera->CutsAndTurns() && !IsPenaltySpot(*setPiece)) setPiece = {};
    const engine::CameraMode mode = _camera->CutsAndTurns() && IsBooking(at) ? REFEREE
                                    : setPiece                               ? PENALTY
                                    : frame.cameraMode == PENALTY            ? BALL
                                                                             : frame.cameraMode;
    const engine::Footballer* followed = mode == SCORED_PLAYER                        ? frame.unitFollowedByCamera
                                         : mode == REFEREE || mode == MATCH_SUSPENDED ? RefereePlayer()
                                                                                      : nullptr;
    const FootballerPuppet* puppet = PuppetOf(followed);
    _camera->Target = puppet ? &puppet->Transform() : _ball.Get();
    const vec3 aim = setPiece ? InScene({*setPiece, 0}) : WherePlayGoes(at);
    const vec2 stride = PlaceAhead(at, 2, followed) - PlaceAhead(at, 0, followed);
    _camera->Lead = puppet ? InScene({stride, 0}) : aim - _ball->Position();

    if (std::exchange(_cameraMode, mode) == mode && !at.hasJumped && !at.From().IsFadeOut) return;
    if (mode == PENALTY)
        _camera->SetShot(Shot::SET_PIECE, FromBehindTaker(*setPiece));
    else if (at.From().IsTeamPicture)
        _camera->SetShot(Shot::TEAM, 90);
    else if (puppet && mode != MATCH_SUSPENDED)
        _camera->SetShot(Shot::CLOSE_UP, DirectionOfCloseUp(at, followed));
    else if (_camera->GetShot() != Shot::PLAY)
        _camera->SetShot(Shot::PLAY, 90);
}

}  // namespace client
