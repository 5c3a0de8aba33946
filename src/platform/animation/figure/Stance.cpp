/*
 * Solves a stance into a pose, and mirrors and mixes stances. The solver works from the trunk
 * outwards: pelvis, spine and chest come first, because arms start at the chest and legs at the
 * pelvis. Hands and feet are targets, and Reach finds the elbow or knee between them and the body.
 * Hands are given relative to the chest with x pointing outwards on either side, whereas feet and
 * hips are in the figure's space, which is why mirroring treats them differently.
 */
#include "platform/animation/figure/Stance.h"

#include <algorithm>

namespace platform {

namespace {
constexpr glm::quat NO_TURN(1, 0, 0, 0);
constexpr float ANKLE_HEIGHT = .085f, TOE_AHEAD = .18f, HEEL_BEHIND = -.05f, LOWEST_WRIST = .07f, LOWEST_KNEE = .04f,
                CLEARANCE = .04f;

class StanceSolver {
public:
    StanceSolver(const Skeleton& skeleton, const Stance& stance) : _skeleton(skeleton), _stance(stance) {
        PlaceTrunk();
        for (const BodySide side : {RIGHT_SIDE, LEFT_SIDE}) PlaceArm(side), PlaceLeg(side);
    }
    Pose pose;

private:
    void Attach(size_t bone, size_t parent, glm::quat turn = NO_TURN) {
        pose[bone] = pose[parent] * BonePlace{_skeleton.offsets[bone], turn};
    }

    void PlaceTrunk() {
        pose[PELVIS] = {glm::vec3(_stance[Stance::HIPS]), Turned(_stance[Stance::LEAN])};
        // Spine and chest take half each, so the twist adds up along the back.
        const glm::quat halfTwist = Turned(_stance[Stance::TWIST] * .5f);
        Attach(SPINE, PELVIS, halfTwist);
        Attach(CHEST, SPINE, halfTwist);
        // Eyes seek the horizon.
        const glm::quat gaze = glm::slerp(pose[CHEST].rotation, NO_TURN, .55f) * Turned(_stance[Stance::LOOK]);
        // The turn from chest to gaze is shared between neck and head. Both are attached with the
        // same half, so the head ends up at the full gaze.
        const glm::quat halfGaze = glm::slerp(NO_TURN, glm::conjugate(pose[CHEST].rotation) * gaze, .5f);
        Attach(NECK, CHEST, halfGaze);
        Attach(HEAD, NECK, halfGaze);
    }

    // Bends the limb that starts at `top` so that it ends at the target, with its middle joint towards `bend`.
    void Reach(size_t top, glm::vec3 target, glm::vec3 bend, float front) {
        // Relies on the limb's three bones following each other in the enum, as ARM, FOREARM, HAND
        // and THIGH, SHIN, FOOT do.
        const float upper = glm::length(_skeleton.offsets[top + 1]), lower = glm::length(_skeleton.offsets[top + 2]);
        const glm::vec3 start = pose[top].position, line = glm::normalize(target - start + 1e-5f);
        // Never quite straight and never folded to nothing, so the middle joint keeps a side to
        // bend to and the division below a divisor. A target out of reach is only pointed at.
        const float span = std::clamp(glm::distance(target, start), .12f, (upper + lower) * .999f);
        // The cosine rule: how far along the line the middle joint lies. Lengths of .4 and .3 over
        // a span of .5 give .32 along and, two lines on, .24 sideways.
        const float along = (upper * upper - lower * lower + span * span) / (2 * span);
        // Only the part of the bend square to the line counts; otherwise the bones would change
        // their length.
        bend = glm::normalize(bend - line * glm::dot(bend, line) + 1e-6f);
        pose[top + 1].position = start + line * along + bend * std::sqrt(std::max(upper * upper - along * along, 0.f));
        pose[top + 2].position = start + line * span;
        // With front 1 the bones' own z faces the side the joint bends to, as for a knee; with -1
        // it faces away, as for an elbow.
        const glm::vec3 hinge = glm::cross(bend, line) * front;
        for (const size_t bone : {top, top + 1}) {
            const glm::vec3 up = glm::normalize(pose[bone].position - pose[bone + 1].position);
            pose[bone].rotation = glm::normalize(glm::quat_cast(glm::mat3(hinge, up, glm::cross(hinge, up))));
        }
    }

    void PlaceArm(BodySide side) {
        const float out = side == RIGHT_SIDE ? 1 : -1, grip = _stance[Stance::HAND_R + int{side}].w;
        const glm::vec3 hand = glm::vec3(_stance[Stance::HAND_R + int{side}]) * glm::vec3(out, 1, 1);
        const size_t collar = Sided(COLLAR, side), arm = Sided(ARM, side);
        // The shoulder goes along with the hand, forwards with z and upwards with y: a hand at y
        // .2 lifts it by (.2 + .3) * 34 = 17 degrees. This must precede the arm, which starts
        // where the collar ends.
        Attach(collar, CHEST, Turned(glm::vec3(0, -hand.z * 22, std::max(hand.y + .3f, -.1f) * 34) * out));
        Attach(arm, collar);
        glm::vec3 wrist = pose[arm].position + pose[CHEST].rotation * hand;
        wrist.y = std::max(wrist.y, LOWEST_WRIST);
        // The loose elbow hangs below the line to the hand and moves outwards as the hand rises;
        // ELBOWS blends from there to an elbow held straight out.
        const glm::vec3 loose = glm::quat(glm::vec3(0, 0, 1), glm::normalize(hand + 1e-5f)) *
                                glm::vec3((.2f + std::max(hand.y + .25f, 0.f)) * out, -.9f, 0);
        const glm::vec3 elbow = glm::mix(loose, glm::vec3(out, 0, -.15f), _stance[Stance::ELBOWS][side]);
        Reach(arm, wrist, pose[CHEST].rotation * elbow, -1);

        // The sleeve swings with the arm but takes little of its twist, which would wring the shoulder.
        const glm::quat hung = pose[collar].rotation * _skeleton.rest[arm].rotation, swung = pose[arm].rotation;
        const glm::vec3 up(0, 1, 0);
        pose[Sided(SLEEVE, side)] = {pose[arm].position,
                                     glm::slerp(glm::quat(hung * up, swung * up) * hung, swung, .2f)};
        // Needs the forearm's rotation from Reach. A grip of 0 leaves the fingers 10 degrees open,
        // a grip of 1 closes them to -115.
        Attach(Sided(HAND, side), Sided(FOREARM, side), Turned({0, -25 * out, (8 - 16 * grip) * out}));
        Attach(Sided(FINGERS, side), Sided(HAND, side), Turned({0, 0, (10 - 125 * grip) * out}));
    }

    // A foot on the ground rolls over its heel or its toes; in the air, or under a lying body, it hangs loose.
    void PlaceLeg(BodySide side) {
        const float out = side == RIGHT_SIDE ? 1 : -1, opening = _stance[Stance::KNEES][side] * out;
        const glm::vec4 foot = _stance[Stance::FOOT_R + int{side}];
        const glm::quat heading = Turned({0, _stance[Stance::LEAN].y * .3f + 7 * out + opening, 0});
        const glm::quat rolled = heading * Turned({foot.w, 0, 0});
        const glm::vec3 pivot(0, -ANKLE_HEIGHT, foot.w > 0 ? TOE_AHEAD : HEEL_BEHIND);
        // Places the ankle so that the toe or heel stays put while the foot pitches about it. For
        // a flat foot this comes down to ANKLE_HEIGHT above the foot's position.
        glm::vec3 ankle = glm::vec3(foot) + heading * glm::vec3(0, 0, pivot.z) - rolled * pivot;
        const size_t thigh = Sided(THIGH, side);
        Attach(thigh, PELVIS);
        // 0 keeps the boot's pitch as given, 1 lets it follow the shin. It is 1 for a foot .14 or
        // more above the ground, or for hips at .25 or lower.
        const float loose =
            std::max(glm::smoothstep(0.f, .14f, foot.y), 1 - glm::smoothstep(.25f, .45f, _stance[Stance::HIPS].y));
        const auto reach = [&](float spread) {
            const glm::quat hinge = pose[PELVIS].rotation * Turned({0, (7 + spread) * out + opening * .8f, 0});
            Reach(thigh, ankle, glm::cross(ankle - pose[thigh].position, hinge * glm::vec3(1, 0, 0)), 1);
        };
        // A knee that would be in the ground gives way to the side.
        reach(0);
        // A knee at height -.06 lacks .1 and is spread by 48 degrees.
        const float spread = std::clamp((LOWEST_KNEE - pose[Sided(SHIN, side)].position.y) * 480, 0.f, 75.f);
        BonePlace& boot = pose[Sided(FOOT, side)];
        // A second time if the hanging boot would scrape the ground.
        for (int tries = 0; tries < 2; ++tries) {
            if (tries > 0 || spread > 0) reach(spread);
            const glm::quat hanging =
                pose[Sided(SHIN, side)].rotation * Turned({std::clamp(foot.w, -10.f, 55.f), 0, 0});
            boot.rotation = glm::slerp(rolled, hanging, loose);
            const auto heightOf = [&](float ahead) { return (boot * BonePlace{{0, -ANKLE_HEIGHT, ahead}}).position.y; };
            // How far the lower of toe and heel is beneath the height asked for, of which at most
            // CLEARANCE is demanded. A foot at .1 whose boot dips to .01 has its ankle raised by
            // .03, and the next round reaches for it.
            const float lacking = std::min(foot.y, CLEARANCE) - std::min(heightOf(TOE_AHEAD), heightOf(HEEL_BEHIND));
            if (lacking < .002f) break;
            ankle.y += lacking;
        }
    }

    const Skeleton& _skeleton;
    const Stance& _stance;
};
}  // namespace

Stance::Stance() {
    values[HIPS] = {0, .95f, 0, 0};
    values[LEAN] = {3, 0, 0, 0};
    values[FOOT_R] = {.14f, 0, 0, 0};
    values[FOOT_L] = {-.14f, 0, 0, 0};
    values[HAND_R] = values[HAND_L] = {.09f, -.5f, .08f, .35f};
    values[PROP] = {0, 0, 0, 1};
}

// Positions change the sign of x and turns that of yaw and roll. Knees and elbows hold the right
// side in x and the left in y, so these trade places; hands already count x outwards and stay.
glm::vec4 Stance::Mirrored(int channel, glm::vec4 value) {
    switch (channel) {
        case LEAN:
        case TWIST:
        case LOOK:
            return value * glm::vec4(1, -1, -1, 1);
        case KNEES:
        case ELBOWS:
            return {value.y, value.x, 0, 0};
        case HAND_R:
        case HAND_L:
        case MOUTH:
            return value;
        default:
            return value * glm::vec4(-1, 1, 1, 1);
    }
}

Stance Stance::Mirrored() const {
    Stance mirrored;
    for (int channel = 0; channel < COUNT; ++channel) mirrored[channel] = Mirrored(channel, (*this)[channel]);
    // Without these swaps the right foot's target would stay with the right leg on the left side,
    // and the legs would cross.
    std::swap(mirrored[FOOT_R], mirrored[FOOT_L]);
    std::swap(mirrored[HAND_R], mirrored[HAND_L]);
    return mirrored;
}

// A weight of 0 keeps this stance's channel and 1 takes the other's. A channel's place in the
// enum, before or after FIRST_OF_UPPER_BODY, decides which weight it gets.
void Stance::MixIn(const Stance& other, float lowerBody, float upperBody) {
    for (int channel = 0; channel < COUNT; ++channel)
        (*this)[channel] =
            glm::mix((*this)[channel], other[channel], channel < FIRST_OF_UPPER_BODY ? lowerBody : upperBody);
}

Pose Stance::Solve(const Skeleton& skeleton) const { return StanceSolver(skeleton, *this).pose; }

glm::vec3 Stance::PropPosition(const Pose& pose) const {
    const auto palm = [&](BodySide side) {
        const BonePlace& hand = pose[Sided(HAND, side)];
        return hand.position + hand.rotation * glm::vec3(side == RIGHT_SIDE ? -.11f : .11f, -.08f, 0);
    };
    // PALM's x runs from -1, the left palm, over 0, midway between both, to 1, the right one.
    // PROP's w then blends from its own position at 0 to the held one at 1.
    const glm::vec3 held = glm::mix(palm(LEFT_SIDE), palm(RIGHT_SIDE), values[PALM].x * .5f + .5f);
    return glm::mix(glm::vec3(values[PROP]), held, values[PROP].w);
}

}  // namespace platform
