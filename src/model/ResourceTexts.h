#pragma once

#include "base/Text.h"
#include "platform/render/Sprite.h"
#include "protocol/Fwd.h"

#include <string>
#include <vector>

// Keys of the texts about a resource; tables::NameOf gives its plain name, by which its pictures are called.
namespace client {

std::string ToResourceAlias(vamra::ResourceType type);
std::string ToHintAlias(vamra::ResourceType type);
std::vector<FormatValue> ToHintAliasReplacement(vamra::ResourceType type);  // How many contracts there can be.

SpriteRef GetResourceIconBig(vamra::ResourceType type);
SpriteRef GetResourceIconNormal(vamra::ResourceType type);

bool IsContract(vamra::ResourceType type);

}  // namespace client
