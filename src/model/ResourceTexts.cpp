/*
 * Derives text keys and picture names from a resource's plain name: "x" gives "x_resource",
 * "hint_x" and "x.png".
 */
#include "model/ResourceTexts.h"

#include "app/Game.h"
#include "app/assets/AssetsManager.h"
#include "tables/Parameters.h"

namespace client {

std::string ToResourceAlias(vamra::ResourceType type) { return tables::NameOf(type) + "_resource"; }
std::string ToHintAlias(vamra::ResourceType type) { return "hint_" + tables::NameOf(type); }
std::vector<FormatValue> ToHintAliasReplacement(vamra::ResourceType type) {
    // Only the hints of contracts get a number to fill in.
    if (!IsContract(type)) return {};
    return {Game::Parameters().PacksParameters.GetContractCap(type)};
}
SpriteRef GetResourceIconBig(vamra::ResourceType type) {
    return Game::AssetsManager().GetSprite(ResourceNames::ResourceIconsBig, tables::NameOf(type) + ".png");
}

SpriteRef GetResourceIconNormal(vamra::ResourceType type) {
    return Game::AssetsManager().GetSprite(ResourceNames::ResourceIconsNormal, tables::NameOf(type) + ".png");
}

bool IsContract(vamra::ResourceType type) {
    // A contract is whatever this table call answers with something other than null or zero.
    return Game::Parameters().PlayersProgress.GetPlayerRarityByContractType(type);
}

}  // namespace client
