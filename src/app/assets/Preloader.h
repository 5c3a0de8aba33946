#pragma once

#include "platform/scene/Component.h"

#include <string>

namespace client {

// Covers the screen and takes all clicks while the game waits. Every change of scene ends it.
// A wait without a text is seen only once it lasts, so a quick answer makes no flicker.
//
//   if (Game::Preloader) Game::Preloader->Show(Preloader::PreloaderType::Blur, "searching_opponent");
class Preloader : public Component {
public:
    enum class PreloaderType { Blur, Logo };  // Waiting for the server; changing the scene.

    // While it is shown only the text changes.
    virtual void Show(PreloaderType type = PreloaderType::Blur, const std::string& alias = {}) = 0;
    virtual void Hide() = 0;
    virtual bool IsShowed() const = 0;
};

}  // namespace client
