// Measures every state of the footballer on his posed skeleton, for those who fit the clips to a match.
//
//   make-catalogue made-models/footballer-clips.json
#include "base/Json.h"
#include "ui/figures/FootballerBody.h"
#include "viewer/frames/AnimationsListCreator.h"
#include "viewer/stadium/ContactPoint.h"

#include <filesystem>
#include <fstream>
#include <iostream>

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
        AnimatorParametr& parameter = i == 0 ? entry.Parametr1 : entry.Parametr2;
        parameter = {blend.parameter, std::min(blend.atZero, blend.atOne), std::max(blend.atZero, blend.atOne)};
    }
    return entry;
}

void MeasureGridPoint(const FigureState& state, Motion::Dials dials, AnimationListData& entry) {
    const auto placeAt = [&](float normalizedTime, bool ofBall) {
        const Stance stance = state.At(normalizedTime * state.motion->Seconds(), dials);
        const Pose pose = stance.Solve(FootballerBody::Get().skeleton);
        const glm::vec3 place = Turned({0, stance[Stance::TURN].x, 0}) *
                                (ofBall ? stance.PropPosition(pose) : ContactPoint(state, stance, pose));
        return TablePlace{place.z, -place.x, std::max(place.y, LOWEST_BALL_MIDDLE)};
    };
    entry.Duration.push_back(state.motion->Seconds());
    entry.FixAngleTable.push_back(-state.At(0, dials)[Stance::TURN].x);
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

void MakeCatalogue(const std::filesystem::path& file) {
    AnimationsListCreator catalogue;
    for (const FigureState& state : FootballerBody::Get().motions.States()) catalogue.AddData(Measure(state));
    std::filesystem::create_directories(file.parent_path());
    if (!(std::ofstream(file) << ToJson(catalogue) << std::endl))
        throw std::runtime_error("cannot write " + file.string());
}
}  // namespace
}  // namespace client

int main(int count, char** words) try {
    if (count != 2) throw std::runtime_error("make-catalogue FILE");
    client::MakeCatalogue(words[1]);
} catch (const std::exception& error) {
    std::cerr << error.what() << '\n';
    return 1;
}
