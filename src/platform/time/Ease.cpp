#include "platform/time/Ease.h"

#include "base/Text.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>

namespace platform {

namespace {
constexpr float PI = std::numbers::pi_v<float>;

enum Shape { QUAD, CUBIC, QUART, SINE, BACK, ELASTIC, BOUNCE };
constexpr std::array<std::string_view, 7> SHAPES = {"Quad", "Cubic", "Quart", "Sine", "Back", "Elastic", "Bounce"};

float Bounce(float rest) {  // From the end: a ball that comes to lie.
    constexpr float strength = 7.5625f, span = 2.75f;
    const float t = 1 - rest;
    for (const auto& [until, centre, base] : {std::array{1.f, 0.f, 0.f}, {2.f, 1.5f, .75f}, {2.5f, 2.25f, .9375f}})
        if (t < until / span) return 1 - (strength * (t - centre / span) * (t - centre / span) + base);
    return 1 - (strength * (t - 2.625f / span) * (t - 2.625f / span) + .984375f);
}

// Each shape as it begins slowly; the others are turned and joined from it.
float In(Shape shape, float t) {
    switch (shape) {
        case QUAD:
            return t * t;
        case CUBIC:
            return t * t * t;
        case QUART:
            return t * t * t * t;
        case SINE:
            return 1 - std::cos(t * PI / 2);
        case BACK:
            return t * t * (2.70158f * t - 1.70158f);  // Ten percent back.
        case ELASTIC:
            return t <= 0 || t >= 1 ? t : -std::exp2(10 * (t - 1)) * std::sin((t - 1.075f) * 2 * PI / .3f);
        case BOUNCE:
            return Bounce(t);
    }
    return t;
}

float OnCurve(const std::vector<Ease::Point>& curve, float t) {
    const auto next = std::find_if(curve.begin(), curve.end(), [t](const auto& p) { return p.time > t; });
    if (next == curve.begin()) return curve.front().value;
    if (next == curve.end()) return curve.back().value;
    const auto last = next - 1;
    // Each point is passed in the direction from its neighbour to its neighbour; the ends start and stop gently.
    const auto slope = [&](auto point) {
        if (point == curve.begin() || point + 1 == curve.end()) return 0.f;
        return ((point + 1)->value - (point - 1)->value) / ((point + 1)->time - (point - 1)->time);
    };
    const float span = next->time - last->time, s = (t - last->time) / span, s2 = s * s, s3 = s2 * s;
    return (2 * s3 - 3 * s2 + 1) * last->value + (s3 - 2 * s2 + s) * span * slope(last) +
           (3 * s2 - 2 * s3) * next->value + (s3 - s2) * span * slope(next);
}
}  // namespace

float Ease::At(float t) const {
    t = std::clamp(t, 0.f, 1.f);
    if (!_curve.empty()) return OnCurve(_curve, t);
    if (_kind == LINEAR) return t;
    const auto shape = static_cast<Shape>((_kind - 1) / 3);
    switch ((_kind - 1) % 3) {
        case 0:
            return In(shape, t);
        case 1:
            return 1 - In(shape, 1 - t);
        default:
            return t < .5f ? In(shape, 2 * t) / 2 : 1 - In(shape, 2 - 2 * t) / 2;
    }
}

bool FromText(std::string_view text, Ease& ease) {
    if (text == "Linear") {
        ease = Ease::LINEAR;
        return true;
    }
    for (size_t shape = 0; shape < SHAPES.size(); ++shape)
        for (int turn = 0; turn < 3; ++turn)
            if (constexpr std::string_view turns[] = {"In", "Out", "InOut"};
                text == std::string(turns[turn]) + std::string(SHAPES[shape])) {
                ease = static_cast<Ease::Kind>(1 + 3 * shape + turn);
                return true;
            }

    std::vector<Ease::Point> curve;
    for (const auto part : Split(text, ';')) {
        const auto point = Trim(part);
        const auto blank = point.find(' ');
        const auto time = ReadNumber(point.substr(0, blank));
        const auto value = blank == point.npos ? std::nullopt : ReadNumber(point.substr(blank));
        if (!time || !value || (!curve.empty() && *time <= curve.back().time)) return false;
        curve.push_back({static_cast<float>(*time), static_cast<float>(*value)});
    }
    ease = Ease(std::move(curve));
    return true;
}

}  // namespace platform
