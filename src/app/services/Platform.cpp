/*
 * Hands out the ThisPlatform shared through the world, starts it with the IsNetworkThere check,
 * and calls Desktop and WebPlayer alike "VK".
 */
#include "app/services/Platform.h"

#include "app/Game.h"
#include "platform/net/Web.h"
#include "platform/scene/World.h"

namespace client {

ThisPlatform::ThisPlatform(platform::World&) : isNetworkThere(IsNetworkThere) {}

ThisPlatform& ThisPlatform::Get() { return Game::World().Shared<ThisPlatform>(); }

const char* ThisPlatform::Name() const {
    return kind == PlatformKind::IPhone ? "iOS" : kind == PlatformKind::Android ? "Android" : "VK";
}

}  // namespace client
