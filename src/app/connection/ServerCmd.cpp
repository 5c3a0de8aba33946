#include "app/connection/ServerCmd.h"

#include "base/EnumNames.h"

namespace client {

std::span<const std::pair<std::string_view, ServerCmd>> Names(ServerCmd) {
    return EnumNames<ServerCmd, static_cast<int>(ServerCmd::ChampionsLeagueUpdatedEvent)>();
}

}  // namespace client
