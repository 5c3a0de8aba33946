#pragma once

#include "platform/scene/Object.h"
#include "tables/Packs.h"

namespace client {

// Fills a column with what the pack holds, in place of what was there: footballers, a kit, resources for sure and by
// chance.
void ShowPackContents(const tables::ShopPack& pack, Object& column);

}  // namespace client
