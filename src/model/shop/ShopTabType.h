#pragma once

namespace client {

// What the shop window is opened with; a vamra::ResourceType instead leads to that resource on the Resources tab.
enum class ShopTabType { Offers, Packs, Resources, Boosters };

}  // namespace client
