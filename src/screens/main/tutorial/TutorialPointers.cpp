#include "screens/main/tutorial/TutorialPointers.h"

#include "platform/scene/World.h"
#include "platform/ui/CanvasGroup.h"
#include "platform/ui/Graphic.h"

namespace client {

namespace {
const Components<TutorArrow, TutorialHandController, TutorialUILine> registeredTutorialLine;
}  // namespace

void TutorArrow::PointAt(const Rect& target, float angle, float offset) {
    constexpr float ROOM = 170, GAP = 10, BOUNCE = 26, BEAT = 4.5f;
    if (angle == 0 && target.max.y + ROOM > Transform().Parent()->LocalRect().max.y) angle = 180;
    const vec2 away(-std::sin(glm::radians(angle)), std::cos(glm::radians(angle)));
    const auto bounce = static_cast<float>(std::abs(std::sin(GetWorld().clock.RealNow() * BEAT)));
    Transform().SetAnchoredPosition(target.Center() + away * (target.Size() / 2.f + GAP + BOUNCE * bounce) +
                                    vec2(0, offset));
    Transform().SetLocalEulerAngles({0, 0, angle});
}

void TutorialHandController::Describe(Description& d) { d.FIELDS(_handImg, _ripple, _animSpeed); }

void TutorialHandController::Advance() { _bias = std::fmod(_bias + GetWorld().clock.RealDelta() * _animSpeed, 1.f); }

void TutorialHandController::ShowHandOnElement(vec2 position) {
    Advance();
    Show(position, .5f - .5f * std::cos(_bias * 2 * glm::two_pi<float>()), 1);
}

void TutorialHandController::Animate(vec2 startPos, vec2 endPos) {
    Advance();
    const auto between = [this](float from, float to) { return glm::smoothstep(from, to, _bias); };
    Show(glm::mix(startPos, endPos, between(.2f, .78f)), between(.06f, .18f) - between(.8f, .9f),
         between(0, .08f) - between(.9f, 1));
}

void TutorialHandController::Show(vec2 position, float pressed, float alpha) {
    Transform().SetAnchoredPosition(position);
    Get<CanvasGroup>()->SetAlpha(alpha);
    _handImg->SetAnchoredPosition(vec2(14, -18) * (1 - pressed));
    _handImg->SetLocalScale(vec3(1.1f - .14f * pressed));
    _ripple->SetLocalScale(vec3(pressed));
}

void TutorialUILine::SetPoints(vec2 start, vec2 end) {
    const vec2 way = end - start;
    Transform().SetAnchoredPosition((start + end) / 2.f);
    Transform().SetSize(Axis::HORIZONTAL, glm::length(way));
    Transform().SetLocalEulerAngles({0, 0, glm::degrees(std::atan2(way.y, way.x))});
}

}  // namespace client
