#include "platform/assets/Assets.h"
#include "platform/space/Space.h"
#include "viewer/frames/AnimationVamra.h"
#include "viewer/stadium/FootballerPuppet3d.h"
#include "viewer/stadium/PitchShadows.h"
#include "viewer/stadium/StadiumCurtain.h"
#include "viewer/stadium/ViewerWatchersSpawner.h"

namespace client {
namespace {

const engine::GoalEventParams* AsGoal(const engine::AbstractGameEvent& event) {
    const auto* ofTheGame = dynamic_cast<const engine::GameEvent*>(&event);
    return ofTheGame ? ofTheGame->As<engine::GoalEventParams>() : nullptr;
}

vec2 OnlyFor(engine::TeamType side, float joy) { return side == engine::TeamType::HOME ? vec2(joy, 0) : vec2(0, joy); }

// Those who have lined up behind the ball.
engine::TeamType WinnersIn(const Frame3d& frame) {
    const auto fromBall = [&frame](const auto& entry) {
        return entry.first == RefereePlayer() ? 1e9f : glm::distance(entry.second.Coords, vec2(frame.BallCoords3d));
    };
    return std::ranges::min_element(frame.FootballersInfo, {}, fromBall)->first->TeamType();
}

// Of the home crowd and the guests: it leaps up at their goal, and ebbs away or ends with the next cut.
vec2 JoyAt(const Playhead& at) {
    constexpr int RISES_IN = 4, EBBS_FROM = 40, OVER_AFTER = 65;  // Frames.
    if (at.From().IsTeamPicture) return OnlyFor(WinnersIn(at.From()), 1);
    for (int ago = 0; ago <= std::min(OVER_AFTER, at.frameIndex - at.From().StartFrameIndex); ++ago) {
        const Frame3d& frame = at.frames[static_cast<size_t>(at.frameIndex - ago)];
        for (const auto& event : frame.FrameSource->GameEvents)
            if (const engine::GoalEventParams* goal = AsGoal(*event)) {
                const float since = static_cast<float>(ago) + at.bias;
                const float ebbed = glm::smoothstep<float>(EBBS_FROM, OVER_AFTER, since);
                return OnlyFor(goal->InitiatorTeam, std::min(since / RISES_IN, 1 - ebbed));
            }
        if (frame.IsFadeOut) break;
    }
    return vec2(0);
}

// The match in the stadium: figures, their shadows, the ball and the referee's cards.
class MasterPuppeteer3d : public MasterPuppeteer {
public:
    void Describe(Description& d) override {
        MasterPuppeteer::Describe(d);
        d.FIELDS(_shadows, _crowd, _curtain);
    }
    bool IsReady() const override { return _curtain->IsOpen(); }

private:
    Object& Make(const char* name) { return ContentTemplates().Make(name, GetObject()); }

    Object& AddBall() override {
        _redCard = &Make("MatchRedCard");
        _yellowCard = &Make("MatchYellowCard");
        return Make("MatchBall");
    }
    FootballerPuppet& AddPuppet() override { return *Make("FootballerLow").Get<FootballerPuppet3d>(); }

    void MoveFootballer(FootballerPuppet& figure, const engine::Footballer* footballer, const Playhead& at) override {
        auto& puppet = static_cast<FootballerPuppet3d&>(figure);
        puppet.Move(at, footballer);
        const FootballerMover& mover = puppet.Mover();
        _shadows->AddFigure(mover.Place(), mover.GetPose());
        if (const auto ball = mover.BallBone()) _heldBall = ball;
        if (puppet.IsReferee()) AnimateCards(mover, at);
    }

    void AnimateCards(const FootballerMover& referee, const Playhead& at) {
        const auto* clip = dynamic_cast<const RefereeAnimationVamra*>(referee.Clip());
        const int frame = at.frameIndex - at.From().StartFrameIndex;
        const bool showsYellow = clip && clip->IsYellowCardAtFrame(frame, at.bias);
        _yellowCard->SetActive(showsYellow);
        _redCard->SetActive(clip && !showsYellow && clip->IsRedCardAtFrame(frame, at.bias));
        RectTransform& card = (showsYellow ? _yellowCard : _redCard)->transform;
        const BonePlace place = referee.InScene(Sided(HAND, RIGHT_SIDE)) * BonePlace{{0, -.19f, 0}, Turned({0, 65, 0})};
        card.SetLocalPosition(place.position);
        card.SetLocalRotation(place.rotation);
    }

    void MoveBall(const Playhead& at) override {
        const Frame3d &from = at.From(), &to = at.To();
        RectTransform& ball = *Ball();
        const std::optional<vec3> held = std::exchange(_heldBall, {});
        ball.SetLocalPosition(held.value_or(ConvertBallCoords(BallBetween(from, to, at.bias))));
        if (!held)
            ball.SetLocalRotation(
                glm::normalize(FromEuler(glm::mix(from.BallSpin, to.BallSpin, at.bias)) * ball.LocalRotation()));
        _crowd->SetJoy(JoyAt(at));
        _shadows->Finish(ball.LocalPosition());
        GetWorld().Shared<Space>().globals.Set("ballAt", ball.LocalPosition());
    }

    Weak<PitchShadows> _shadows;
    Weak<ViewerWatchersSpawner> _crowd;
    Weak<StadiumCurtain> _curtain;
    Weak<Object> _yellowCard, _redCard;
    std::optional<vec3> _heldBall;
};
const Registered<MasterPuppeteer3d> registeredMasterPuppeteer3d("MasterPuppeteer3d");

}  // namespace
}  // namespace client
