#pragma once

#include "platform/scene/Template.h"

#include <optional>
#include <string>

// Data files by their path below content/, such as "tables/packs.json". A bundle's file goes before the one that the
// program was delivered with; of several bundles the one that was read first.
namespace platform {

std::optional<std::string> ReadAsset(const std::string& path);  // nullopt: there is no such file.
bool HasAsset(const std::string& path);

// Whether a name such as "ui/panel", which may come from the server, stays within the folder that it is looked for in.
bool IsPlainAssetName(std::string_view name);

// Changes when a bundle comes or goes: what was made from files may be out of date then.
unsigned AssetsVersion();

// The files of content/templates, found by their name in whatever folder: "Shop" is templates/shop/Shop.xml.
Templates& ContentTemplates();

}  // namespace platform
