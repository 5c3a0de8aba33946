#include "screens/competitions/LiveScreen.h"

#include "app/EventManager.h"
#include "app/Game.h"
#include "app/Routiner.h"
#include "app/connection/ServerEventSystem.h"

namespace client {

void LiveScreen::Open() {
    Window::Open();
    StopListening();
    Game::Routiner().AddOnTimerTick(this, &LiveScreen::Tick);
    OnOpen();
    Refresh();
}

void LiveScreen::Close(bool removeFromStack) {
    StopListening();
    Window::Close(removeFromStack);
}

void LiveScreen::StopListening() {
    Game::Routiner().RemoveOnTimerTick(this);
    Game::ServerEventSystem().Remove(this);
    EventManager::RemoveEventListeners(this);
}

void LiveScreen::Follow(std::initializer_list<ServerCmd> news) {
    Game::ServerEventSystem().Add(news, this, &LiveScreen::Refresh);
}

void LiveScreen::Refresh() {
    if (IsActive()) OnNews();
    if (IsActive()) OnTimerTick();
}

}  // namespace client
