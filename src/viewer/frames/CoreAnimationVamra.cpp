#include "viewer/frames/CoreAnimationVamra.h"

#include "platform/animation/figure/MotionSet.h"
#include "viewer/frames/PostProcessorUtils.h"

#include <algorithm>
#include <functional>

namespace client {

namespace {
struct GridPlace {
    size_t lower = 0, upper = 0;
    float fraction = 0;
};

GridPlace PlaceOnGrid(const AnimatorParametr& parameter, const BlendParams& values, int points) {
    if (parameter.max <= parameter.min || points < 2) return {};
    const auto given = std::ranges::find(values, parameter.Name, &BlendParam::Name);
    const float value = std::clamp(given == values.end() ? 0 : given->Value, parameter.min, parameter.max);
    const float place = (value - parameter.min) * static_cast<float>(points - 1) / (parameter.max - parameter.min);
    const auto lower = static_cast<size_t>(place);
    const float fraction = place - static_cast<float>(lower);
    return {lower, fraction < .001f ? lower : lower + 1, fraction};
}

// Where a placement's values lie on an entry's grid.
struct GridCell {
    GridPlace i, j;
    size_t rowLength;

    float GetFloatFromTable(const std::vector<float>& table) const { return Read(table, std::identity(), Straight); }
    float GetAngleFromTable(const std::vector<float>& table) const { return Read(table, std::identity(), LerpAngle); }
    glm::vec3 GetVector3FromTable(const std::vector<TablePlace>& table) const {
        return {Read(table, &TablePlace::x, Straight), Read(table, &TablePlace::y, Straight),
                Read(table, &TablePlace::z, Straight)};
    }

private:
    static float Straight(float from, float to, float share) { return std::lerp(from, to, share); }

    float Read(const auto& table, auto number, float (*between)(float, float, float)) const {
        if (table.empty()) return 0;
        const auto row = [&](size_t first) {
            return between(std::invoke(number, table.at(first + i.lower)),
                           std::invoke(number, table.at(first + i.upper)), i.fraction);
        };
        return between(row(j.lower * rowLength), row(j.upper * rowLength), j.fraction);
    }
};

int32_t GetEndAnimHash(LoopAnimation loop) {
    constexpr std::array LOOPS{FigureHash("Stand Idle"), FigureHash("Run"), FigureHash("Walk"),
                               FigureHash("With Ball Idle"), FigureHash("Gk Idle")};
    return LOOPS.at(static_cast<size_t>(loop));
}
}  // namespace

CoreAnimationVamra::CoreAnimationVamra(AnimationListData entry)
    : _data(std::move(entry)), _hashName(FigureHash(_data.AnimationName)) {}

CoreAnimationVamra::Measures CoreAnimationVamra::At(const BlendParams& values) const {
    const int points = _data.TableSize;
    const BlendTreeType type = _data.BlendTreeType;
    const GridPlace i = type == BlendTreeType::_0D ? GridPlace{} : PlaceOnGrid(_data.Parametr1, values, points);
    const GridPlace j = type == BlendTreeType::_2D ? PlaceOnGrid(_data.Parametr2, values, points) : GridPlace{};
    const GridCell cell{i, j, static_cast<size_t>(points)};
    const float duration = cell.GetFloatFromTable(_data.Duration);
    return {duration,
            duration * _data.TimeToEventNormalized,
            cell.GetAngleFromTable(_data.FixAngleTable),
            cell.GetAngleFromTable(_data.EndAngleTable),
            cell.GetVector3FromTable(_data.EventCoordsTable),
            cell.GetVector3FromTable(_data.StartBallCoordsTable),
            cell.GetVector3FromTable(_data.EndBallCoordsTable)};
}

int32_t CoreAnimationVamra::EndAnimationHash() const {
    return EndAnimation() == LoopAnimation::Self ? _hashName : GetEndAnimHash(EndAnimation());
}

}  // namespace client
