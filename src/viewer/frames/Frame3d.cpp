#include "viewer/frames/Frame3d.h"

#include "viewer/frames/AnimationVamra.h"

#include <glm/common.hpp>

#include <algorithm>

namespace client {

const AnimationVamra* UnitInfo3d::GetAnimation(float time) const {
    if (!Animation) return nullptr;
    const float progress = Animation->GetNormalizedTime(time);
    return progress >= 0 && progress < 1 ? Animation.get() : nullptr;
}

const AnimationVamra* UnitInfo3d::Deed() const {
    return Animation && Animation->Cue == UnitMovingState::STAND ? Animation.get() : nullptr;
}

Frame3d::Frame3d(Frame2d source, int startFrameIndex)
    : Frame2d(std::move(source)), StartFrameIndex(startFrameIndex), BallCoords3d(BallCoords2d) {
    for (size_t i = 0; i < BallAdditionalCoords.size(); ++i)
        BallAdditionalCoords[i] = ToVector(FrameSource->additionalBallCoords[i]);
    FootballersInfo.Reserve(Frame2d::FootballersInfo.size());
    for (const auto& [unit, info] : Frame2d::FootballersInfo) FootballersInfo.Add(unit, UnitInfo3d(info));
}

bool IsBallMetInClip(const Frame3d& frame, int number) {
    return std::ranges::any_of(frame.FootballersInfo, [number](const auto& entry) {
        const AnimationVamra* clip = entry.second.Animation.get();
        return clip && clip->HasContact() && clip->EventTime() == static_cast<float>(number);
    });
}

glm::vec3 BallBetween(const Frame3d& from, const Frame3d& to, float bias) {
    if (&from == &to || IsCut(from, to)) return from.BallCoords3d;
    const auto& way = to.BallAdditionalCoords;
    const float steps = bias * static_cast<float>(way.size());
    const size_t step = std::min(static_cast<size_t>(steps), way.size() - 1);
    return glm::mix(step == 0 ? from.BallCoords3d : way[step - 1], way[step], steps - static_cast<float>(step));
}

}  // namespace client
