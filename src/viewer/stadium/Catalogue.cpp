#include "viewer/stadium/Catalogue.h"

#include "ui/figures/FootballerBody.h"

namespace client {

namespace {
constexpr int GRID_POINTS = 3;
constexpr float LOWEST_BALL_MIDDLE = .15f;

template <class T>
T ReadNote(const FigureState& state, std::string_view key,
           std::initializer_list<std::pair<std::string_view, T>> choices) {
    const std::string_view note = state.Note(key, choices.begin()->first);
    for (const auto& [name, value] : choices)
        if (name == note) return value;
    throw std::runtime_error("state \"" + state.name + "\": unknown " + std::string(key) + " " + std::string(note));
}

AnimationListData EntryWithoutTables(const FigureState& state) {
    using enum BoneTarget;
    using enum LoopAnimation;
    const auto moment = [&](std::string_view mark) {
        return state.motion->Mark(mark).value_or(0) / state.motion->Seconds();
    };
    AnimationListData entry;
    entry.AnimationName = state.name;
    entry.BoneTarget = ReadNote<BoneTarget>(state, "bone",
                                            {{"root", Root},
                                             {"foot", state.mirrored ? LeftFoot : RightFoot},
                                             {"knee", state.mirrored ? LeftKnee : RightKnee},
                                             {"chest", Chest},
                                             {"head", Body},
                                             {"ball", Ball}});
    entry.EndAnimation = ReadNote<LoopAnimation>(
        state, "then",
        {{"IDLE", IDLE}, {"Run", Run}, {"Walk", Walk}, {"BallIdle", BallIdle}, {"GkIdle", GkIdle}, {"Self", Self}});
    entry.TimeToEventNormalized = moment("event");
    entry.StartBallAnimationNormalizedTime = moment("take");
    entry.StopBallAnimationNormalizedTime = moment("release");
    entry.BlendTreeType = static_cast<BlendTreeType>(state.blends.size());
    entry.TableSize = state.blends.empty() ? 1 : GRID_POINTS;
    for (size_t i = 0; i < state.blends.size(); ++i) {
        const FigureState::Blend& blend = state.blends[i];
        (i == 0 ? entry.Parametr1 : entry.Parametr2) = {blend.parameter, std::min(blend.atZero, blend.atOne),
                                                        std::max(blend.atZero, blend.atOne)};
    }
    return entry;
}

void MeasureGridPoint(const FigureState& state, Motion::Dials dials, AnimationListData& entry) {
    const auto placeAt = [&](float normalizedTime, bool ofBall) {
        const Stance stance = state.At(normalizedTime * state.motion->Seconds(), dials);
        const Pose pose = stance.Solve(FootballerBody::Get().skeleton);
        const glm::vec3 place = Turned({0, stance[Stance::TURN].x, 0}) *
                                (ofBall ? stance.PropPosition(pose) : ContactPoint(state, stance, pose));
        return glm::vec3(place.z, -place.x, std::max(place.y, LOWEST_BALL_MIDDLE));
    };
    entry.Duration.push_back(state.motion->Seconds());
    entry.FixAngleTable.push_back(0);
    entry.EndAngleTable.push_back(-state.At(state.motion->Seconds(), dials)[Stance::TURN].x);
    entry.EventCoordsTable.push_back(placeAt(entry.TimeToEventNormalized, false));
    if (entry.StopBallAnimationNormalizedTime == 0) return;
    entry.StartBallCoordsTable.push_back(placeAt(entry.StartBallAnimationNormalizedTime, true));
    entry.EndBallCoordsTable.push_back(placeAt(entry.StopBallAnimationNormalizedTime, true));
}

AnimationListData Measure(const FigureState& state) {
    AnimationListData entry = EntryWithoutTables(state);
    const int points = state.blends.size() == 2 ? GRID_POINTS * GRID_POINTS : entry.TableSize;
    for (int point = 0; point < points; ++point) {
        Motion::Dials dials = state.dials;
        for (size_t i = 0; i < state.blends.size(); ++i) {
            const AnimatorParametr& range = i == 0 ? entry.Parametr1 : entry.Parametr2;
            const float share =
                static_cast<float>(i == 0 ? point % GRID_POINTS : point / GRID_POINTS) / (GRID_POINTS - 1);
            state.TurnDial(dials, state.blends[i].hash, glm::mix(range.min, range.max, share));
        }
        MeasureGridPoint(state, dials, entry);
    }
    return entry;
}
}  // namespace

glm::vec3 ContactPoint(const FigureState& state, const Stance& stance, const Pose& pose) {
    const BodySide side = state.mirrored ? LEFT_SIDE : RIGHT_SIDE;
    const auto on = [&](size_t bone, glm::vec3 offset) { return (pose[bone] * BonePlace{offset}).position; };
    const std::string_view bone = state.Note("bone");
    if (bone == "foot") return on(Sided(FOOT, side), {0, -.03f, .08f}) + glm::vec3(0, 0, .12f);
    if (bone == "knee") return on(Sided(THIGH, side), {0, -.33f, .2f});
    if (bone == "chest") return on(CHEST, {0, .1f, .25f});
    if (bone == "head") return on(HEAD, {0, .25f, .17f});
    return bone == "ball" ? stance.PropPosition(pose) : pose[PELVIS].position;
}

const AnimationsListCreator& FootballerCatalogue() {
    static const AnimationsListCreator catalogue = [] {
        AnimationsListCreator measured;
        for (const FigureState& state : FootballerBody::Get().motions.States()) measured.AddData(Measure(state));
        return measured;
    }();
    return catalogue;
}

}  // namespace client
