#include "platform/space/LightMap.h"

#include <algorithm>
#include <array>
#include <cstring>
#include <stdexcept>

namespace platform {

void LightMap::Darken(const LightMap& patch) {
    const glm::ivec2 from = patch.corner - corner, to = from + patch.size;
    if (from.x < 0 || from.y < 0 || to.x > size.x || to.y > size.y)
        throw std::runtime_error("a patch lies outside its light map");
    for (int y = 0; y < patch.size.y; ++y) {
        auto* own = reinterpret_cast<uint8_t*>(pixels.data() + (from.y + y) * size.x + from.x);
        const auto* other = reinterpret_cast<const uint8_t*>(patch.pixels.data() + y * patch.size.x);
        for (int i = 0; i < patch.size.x * 4; ++i) own[i] = std::min(own[i], other[i]);
    }
}

std::string LightMap::Encode() const {
    const std::array head{corner, size};
    std::string file(reinterpret_cast<const char*>(head.data()), sizeof head);
    return file.append(reinterpret_cast<const char*>(pixels.data()), pixels.size() * 4);
}

LightMap LightMap::Decode(std::string_view file) {
    std::array<glm::ivec2, 2> head{};
    if (file.size() >= sizeof head) std::memcpy(static_cast<void*>(head.data()), file.data(), sizeof head);
    LightMap map{head[0], head[1], {}};
    const size_t count = static_cast<size_t>(map.size.x) * static_cast<size_t>(map.size.y);
    if (map.size.x <= 0 || map.size.y <= 0 || file.size() != sizeof head + count * 4)
        throw std::runtime_error("not a light map");
    map.pixels.resize(count);
    std::memcpy(map.pixels.data(), file.data() + sizeof head, count * 4);
    return map;
}

}  // namespace platform
