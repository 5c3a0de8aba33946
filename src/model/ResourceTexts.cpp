#include "model/ResourceTexts.h"

#include "app/Game.h"
#include "tables/Parameters.h"

namespace client {

std::string ToResourceAlias(vamra::ResourceType type) { return tables::NameOf(type) + "_resource"; }
std::string ToHintAlias(vamra::ResourceType type) { return "hint_" + tables::NameOf(type); }
std::vector<FormatValue> ToHintAliasReplacement(vamra::ResourceType type) {
    if (!IsContract(type)) return {};
    return {Game::Parameters().PacksParameters.GetContractCap(type)};
}
bool IsContract(vamra::ResourceType type) {
    return Game::Parameters().PlayersProgress.GetPlayerRarityByContractType(type);
}

}  // namespace client
