#include "ui/windows/WindowsQueue.h"

#include "app/Game.h"
#include "ui/windows/WindowsManager.h"

namespace client {

WindowsQueue::Factory WindowsQueue::Opening(PrefabNames name, WindowArgs args) {
    return [name, args = std::move(args)] { return Game::WindowsManager().OpenWindow(name, args); };
}

void WindowsQueue::AddShowWindowFunc(Factory factory, bool showIfEmptyQueue) {
    if (!factory) throw std::invalid_argument("Window queue object is null");
    _windowsQueue.push_back(std::move(factory));
    // Showing without a window: that one went with its scene, and never closed.
    if (showIfEmptyQueue && (_windowsQueue.size() == 1 || _showing)) ShowWindows();
}

void WindowsQueue::ShowWindows() {
    if (!CurrentWindow && !_opening) ShowNextWindow();
}

void WindowsQueue::ShowNextWindow() {
    while (!_windowsQueue.empty()) {
        const Factory open = std::move(_windowsQueue.front());
        _windowsQueue.pop_front();
        Weak<Window> window;
        _opening = true;
        try {
            window = open();
        } catch (...) { LogException("WindowsQueue"); }
        _opening = false;
        if (!window || !window->GetObject().IsActive()) continue;

        CurrentWindow = window;
        _showing = true;
        window->OnClose.Do(this, [this, turn = ++_turn](Window&, bool) {
            if (turn == _turn) ShowNextWindow();
        });
        window->ResetAnimator();
        return;
    }
    Complete();
}

void WindowsQueue::GoOnAfter(const Window& closed) {
    if (CurrentWindow.Get() == &closed && !_windowsQueue.empty()) ShowNextWindow();
}

void WindowsQueue::Complete() {
    ++_turn;
    CurrentWindow = nullptr;
    _showing = false;
    std::exchange(OnQueueCompleted, {}).Raise();
}

void WindowsQueue::StopShowingWindows() { Complete(); }

void WindowsQueue::Clear() {
    StopShowingWindows();
    _windowsQueue.clear();
}

}  // namespace client
