#pragma once

#include "base/Namespaces.h"

#include <cstdint>
#include <initializer_list>
#include <string_view>

namespace platform {

class Object;

// Objects lie in one of 32 layers, so that cameras, light and hits can pass over some of them.
// The program names them once at its start; the first is "Default" and holds everything else.
void NameLayers(std::initializer_list<std::string_view> names);
bool FindLayer(std::string_view name, int& layer);  // false: no such layer.

constexpr uint32_t ALL_LAYERS = ~0u;
uint32_t LayerMask(std::initializer_list<std::string_view> names);  // Throws for an unknown name.
inline bool IsInLayers(int layer, uint32_t mask) { return mask >> layer & 1; }

void SetLayerWithChildren(Object& object, int layer);

}  // namespace platform
