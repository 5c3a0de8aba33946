#include "viewer/frames/CoreAnimationVamra.h"

#include "viewer/frames/PostProcessorUtils.h"

#include <glm/common.hpp>

#include <algorithm>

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
}  // namespace

const AnimationListData* AnimationsListCreator::GetData(std::string_view name) const {
    const auto found = std::ranges::find(_animationsList, name, &AnimationListData::AnimationName);
    return found == _animationsList.end() ? nullptr : &*found;
}

CoreAnimationVamra::CoreAnimationVamra(AnimationListData entry)
    : _data(std::move(entry)), _hashName(AnimatorHash(_data.AnimationName)) {}

CoreAnimationVamra::Measures CoreAnimationVamra::At(const BlendParams& values) const {
    const int points = _data.TableSize;
    const BlendTreeType type = _data.BlendTreeType;
    const GridPlace i = type == BlendTreeType::_0D ? GridPlace{} : PlaceOnGrid(_data.Parametr1, values, points);
    const GridPlace j = type == BlendTreeType::_2D ? PlaceOnGrid(_data.Parametr2, values, points) : GridPlace{};
    const auto read = [&]<class T>(const std::vector<T>& table, const auto& between) {
        if (table.empty()) return T(0);
        const auto row = [&](size_t number) {
            const size_t first = number * static_cast<size_t>(points);
            return between(table.at(first + i.lower), table.at(first + i.upper), i.fraction);
        };
        return T(between(row(j.lower), row(j.upper), j.fraction));
    };
    const auto straight = [](const auto& from, const auto& to, float share) { return glm::mix(from, to, share); };
    const float duration = read(_data.Duration, straight);
    return {duration,
            duration * _data.TimeToEventNormalized,
            read(_data.FixAngleTable, LerpAngle),
            read(_data.EndAngleTable, LerpAngle),
            read(_data.EventCoordsTable, straight),
            read(_data.StartBallCoordsTable, straight),
            read(_data.EndBallCoordsTable, straight)};
}

int32_t CoreAnimationVamra::EndAnimationHash() const {
    constexpr std::array LOOPS{AnimatorHash("Stand Idle"), AnimatorHash("Run"), AnimatorHash("Walk"),
                               AnimatorHash("With Ball Idle"), AnimatorHash("Gk Idle")};
    return EndAnimation() == LoopAnimation::Self ? _hashName : LOOPS.at(static_cast<size_t>(EndAnimation()));
}

}  // namespace client
