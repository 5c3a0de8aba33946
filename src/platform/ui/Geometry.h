#pragma once

#include "base/Namespaces.h"

#include <glm/gtc/quaternion.hpp>
#include <glm/mat4x4.hpp>
#include <glm/vec2.hpp>
#include <glm/vec3.hpp>

#include <cstdint>
#include <optional>
#include <string_view>

namespace platform {

using glm::mat4;
using glm::quat;
using glm::vec2;
using glm::vec3;

enum class Axis { HORIZONTAL, VERTICAL };

// An upright rectangle, y up.
struct Rect {
    vec2 min{0}, max{0};
    vec2 Size() const { return max - min; }
    vec2 Center() const { return (min + max) * .5f; }
    bool Contains(vec2 p) const { return p.x >= min.x && p.y >= min.y && p.x < max.x && p.y < max.y; }
    bool IsEmpty() const { return max.x <= min.x || max.y <= min.y; }
    bool operator==(const Rect&) const = default;
};
Rect Intersection(const Rect& a, const Rect& b);
Rect Union(const Rect& a, const Rect& b);

struct Color {
    float r = 1, g = 1, b = 1, a = 1;
    bool operator==(const Color&) const = default;
    Color operator*(const Color& o) const { return {r * o.r, g * o.g, b * o.b, a * o.a}; }
    Color WithAlpha(float alpha) const { return {r, g, b, alpha}; }
};
Color Mix(const Color& from, const Color& to, float amount);
uint32_t Packed(const Color& color);  // Bytes r, g, b, a in memory, as vertices carry them.
Color Unpacked(uint32_t bytes);

// "#RRGGBB", "#RRGGBBAA" or one of the names that rich text knows, such as "grey".
bool FromText(std::string_view text, Color& value);
void SetColorNames(std::optional<Color> (*find)(std::string_view name));  // More names: the program's palette.

// "x y" and "x y z" in templates; one number counts for all.
bool ReadNumbers(std::string_view text, float* to, int count);

}  // namespace platform

// Found through their argument, like every FromText.
namespace glm {
inline bool FromText(std::string_view text, vec2& value) { return platform::ReadNumbers(text, &value.x, 2); }
inline bool FromText(std::string_view text, vec3& value) { return platform::ReadNumbers(text, &value.x, 3); }
}  // namespace glm
