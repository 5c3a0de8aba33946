#include "platform/scene/Layers.h"

#include "platform/scene/Object.h"

#include <algorithm>
#include <array>
#include <stdexcept>

namespace platform {

namespace {
std::array<std::string, 32> layerNames{"Default"};
}

void NameLayers(std::initializer_list<std::string_view> names) {
    if (names.size() >= layerNames.size()) throw std::logic_error("there are only 32 layers");
    std::fill(layerNames.begin() + 1, layerNames.end(), "");
    std::copy(names.begin(), names.end(), layerNames.begin() + 1);
}
bool FindLayer(std::string_view name, int& layer) {
    const auto at = std::find(layerNames.begin(), layerNames.end(), name);
    if (at == layerNames.end()) return false;
    layer = static_cast<int>(at - layerNames.begin());
    return true;
}
uint32_t LayerMask(std::initializer_list<std::string_view> names) {
    uint32_t mask = 0;
    for (const auto name : names) {
        int layer = 0;
        if (!FindLayer(name, layer)) throw std::runtime_error("no layer \"" + std::string(name) + "\"");
        mask |= 1u << layer;
    }
    return mask;
}
void SetLayerWithChildren(Object& object, int layer) {
    object.layer = layer;
    for (const auto& child : object.Children()) SetLayerWithChildren(*child, layer);
}

}  // namespace platform
