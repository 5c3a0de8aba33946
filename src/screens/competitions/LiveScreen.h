#pragma once

#include "app/connection/ServerCmd.h"
#include "ui/windows/Window.h"

namespace client {

// A competition's screen. It keeps no state of its own: it shows the managers' anew every second and at their news.
class LiveScreen : public Window {
public:
    void Open() override;
    void Open(const WindowArgs&) override { Open(); }
    void ReOpen(const WindowArgs&) override { Open(); }
    void Close(bool removeFromStack) override;

protected:
    virtual void OnOpen() = 0;       // Listens; may close it.
    virtual void OnNews() = 0;       // What only the server changes.
    virtual void OnTimerTick() = 0;  // What time changes too; also after the news.

    void Follow(std::initializer_list<ServerCmd> news);
    void Refresh();

private:
    void Tick() { OnTimerTick(); }
    void StopListening();
};

}  // namespace client
