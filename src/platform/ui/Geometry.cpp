#include "platform/ui/Geometry.h"

#include <algorithm>
#include <charconv>
#include <cmath>

namespace platform {

Rect Intersection(const Rect& a, const Rect& b) { return {glm::max(a.min, b.min), glm::min(a.max, b.max)}; }
Rect Union(const Rect& a, const Rect& b) { return {glm::min(a.min, b.min), glm::max(a.max, b.max)}; }

Color Mix(const Color& from, const Color& to, float amount) {
    const auto mix = [amount](float a, float b) { return a + (b - a) * amount; };
    return {mix(from.r, to.r), mix(from.g, to.g), mix(from.b, to.b), mix(from.a, to.a)};
}
uint32_t Packed(const Color& color) {
    const auto byte = [](float v) { return static_cast<uint32_t>(std::lround(std::clamp(v, 0.f, 1.f) * 255)); };
    return byte(color.r) | byte(color.g) << 8 | byte(color.b) << 16 | byte(color.a) << 24;
}
Color Unpacked(uint32_t bytes) {
    return {(bytes & 255) / 255.f, (bytes >> 8 & 255) / 255.f, (bytes >> 16 & 255) / 255.f, (bytes >> 24) / 255.f};
}

namespace {
constexpr std::pair<std::string_view, uint32_t> COLOR_NAMES[] = {
    {"aqua", 0x00ffffff},   {"black", 0x000000ff},     {"blue", 0x0000ffff},    {"brown", 0xa52a2aff},
    {"cyan", 0x00ffffff},   {"darkblue", 0x0000a0ff},  {"fuchsia", 0xff00ffff}, {"green", 0x008000ff},
    {"grey", 0x808080ff},   {"lightblue", 0xadd8e6ff}, {"lime", 0x00ff00ff},    {"magenta", 0xff00ffff},
    {"maroon", 0x800000ff}, {"navy", 0x000080ff},      {"olive", 0x808000ff},   {"orange", 0xffa500ff},
    {"purple", 0x800080ff}, {"red", 0xff0000ff},       {"silver", 0xc0c0c0ff},  {"teal", 0x008080ff},
    {"white", 0xffffffff},  {"yellow", 0xffff00ff},
};
Color FromBytes(uint32_t rgba) {
    return {(rgba >> 24) / 255.f, (rgba >> 16 & 255) / 255.f, (rgba >> 8 & 255) / 255.f, (rgba & 255) / 255.f};
}

std::optional<Color> (*findNamedColor)(std::string_view) = nullptr;
}  // namespace

void SetColorNames(std::optional<Color> (*find)(std::string_view name)) { findNamedColor = find; }

bool FromText(std::string_view text, Color& value) {
    if (!text.starts_with('#')) {
        for (const auto& [name, rgba] : COLOR_NAMES)
            if (name == text) {
                value = FromBytes(rgba);
                return true;
            }
        const auto named = findNamedColor ? findNamedColor(text) : std::nullopt;
        if (named) value = *named;
        return named.has_value();
    }
    uint32_t number = 0;
    const char* end = text.data() + text.size();
    if (text.size() != 7 && text.size() != 9) return false;
    if (std::from_chars(text.data() + 1, end, number, 16).ptr != end) return false;
    value = FromBytes(text.size() == 7 ? number << 8 | 0xff : number);
    return true;
}

bool ReadNumbers(std::string_view text, float* to, int count) {
    const char *at = text.data(), *const end = at + text.size();
    int read = 0;
    while (true) {
        while (at != end && *at == ' ') ++at;
        if (at == end) break;
        if (read == count) return false;
        const auto [next, error] = std::from_chars(at, end, to[read]);
        if (error != std::errc{} || (next != end && *next != ' ')) return false;
        at = next;
        ++read;
    }
    if (read == 1) std::fill(to + 1, to + count, to[0]);
    return read == 1 || read == count;
}

}  // namespace platform
