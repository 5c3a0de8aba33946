#pragma once

#include "base/Event.h"
#include "platform/scene/Task.h"

#include <string>

namespace client {

// The one way to change scenes: Game::SceneLoader().LoadScene("Main", true). It covers the change with the logo and
// lets the windows be put away first. A scene that cannot be read leads to a re-initialisation, by way of a popup.
class SceneLoader : public Target {
public:
    // With `withUnloadResources` the way leads through an empty scene, in which memory is given back.
    void LoadScene(const std::string& sceneName, bool withUnloadResources);

    Event<> OnClose;                   // Before a scene is left.
    Event<const std::string&> OnLoad;  // Before the next one, whose name it tells, takes its place.

private:
    Task Load(std::string sceneName, bool withUnloadResources);
};

// What a scene or a half of a match has needed to get ready, once it has settled.
Task GiveMemoryBack();

}  // namespace client
