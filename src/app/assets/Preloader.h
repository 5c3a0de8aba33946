#pragma once

#include "app/connection/ServerCmd.h"
#include "platform/scene/Component.h"

#include <optional>
#include <string>

namespace client {

// A component whose presses do no more than send a command that queues: they need not wait for one another.
struct QueuingButton {
    virtual std::optional<ServerCmd> QueuedCommand() const = 0;
};

// Covers the screen and takes all clicks while the game waits. Every change of scene ends it.
// Waiting for the server is seen only once it lasts. Until then a press waits too, so after a quick answer nothing has
// flickered and no press is lost.
//
//   if (Game::Preloader) Game::Preloader->Show(Preloader::PreloaderType::Blur, "searching_opponent");
//
// It comes by itself while an answer is on its way that changes the club: nobody needs to show it for that.
class Preloader : public Component {
public:
    enum class PreloaderType { Blur, Logo };  // Waiting for the server; changing the scene.

    // While it is shown only the text changes.
    virtual void Show(PreloaderType type = PreloaderType::Blur, const std::string& alias = {}) = 0;
    virtual void Hide() = 0;
    virtual bool IsShowed() const = 0;
    virtual bool IsSeen() const = 0;

    virtual bool HoldsPress(const Object* hit) = 0;  // The input system tries it again in the next frame.
};

}  // namespace client
