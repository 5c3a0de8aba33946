#pragma once

#include "app/Game.h"
#include "platform/scene/World.h"
#include "platform/storage/Preferences.h"

#include <filesystem>

namespace client {

// The whole client without its display: a world, the game, and the objects that outlive all scenes. Whoever has it
// gives its world frames.
class Program {
public:
    explicit Program(const std::filesystem::path& folder);  // For all that it stores.
    ~Program();

    void AcceptTermsWhenAsked();  // For a player who has said so beforehand.
    void Start();                 // The start-up: from the scene "Login" to the main scene.

    World world;

private:
    Preferences _preferences;
    Game _game{world, _preferences};
    Weak<Object> _root;
};

}  // namespace client
