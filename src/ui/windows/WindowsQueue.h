#pragma once

#include "ui/windows/Window.h"

#include <deque>
#include <functional>

namespace client {

// Shows windows one after the other, each when the one before has closed: rewards, a new level and the like.
// One that cannot be opened is passed over.
class WindowsQueue : public Target {
public:
    using Factory = std::function<Weak<Window>()>;  // Opens the window itself.

    template <class... Args>
    void AddWindow(PrefabNames windowName, bool showIfEmptyQueue, Args&&... args) {
        AddShowWindowFunc(Opening(windowName, WindowArgs::Of(std::forward<Args>(args)...)), showIfEmptyQueue);
    }
    void AddShowWindowFunc(Factory factory, bool showIfEmptyQueue);
    void ShowWindows();
    void StopShowingWindows();  // The window that is shown stays open, but its close leads to no other.
    void Clear();

    // For the window manager.
    void GoOnAfter(const Window& closed);  // Before the stack unwinds, so that nothing shows between two of a series.

    Weak<Window> CurrentWindow;
    Event<> OnQueueCompleted;  // Once: listen again for the next time.

private:
    static Factory Opening(PrefabNames name, WindowArgs args);
    void ShowNextWindow();
    void Complete();

    std::deque<Factory> _windowsQueue;
    int _turn = 0;  // The same instance may be shown twice in a row.
    bool _opening = false, _showing = false;
};

}  // namespace client
