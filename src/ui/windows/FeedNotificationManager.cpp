#include "ui/windows/FeedNotificationManager.h"

#include "app/Game.h"
#include "app/connection/ServerEventSystem.h"
#include "model/Tutorial.h"
#include "ui/windows/WindowsManager.h"
#include "ui/windows/WindowsQueue.h"

namespace client {

FeedNotificationManager::FeedNotificationManager(std::vector<Notification> feed) : _pending(std::move(feed)) {
    Game::WindowsManager().OnAllWindowClose.Add(this, &FeedNotificationManager::ShowIfNeeds);
    Game::WindowsManager().OnRootTransformSet.Add(this, &FeedNotificationManager::ShowIfNeeds);
    Game::ServerEventSystem().Add(ServerCmd::FeedNotification, this, &FeedNotificationManager::AddFeedNotification);
}

void FeedNotificationManager::AddFeedNotification(const Notification& notification) {
    if (!notification)
        return Log(LogLevel::Error, "[FeedNotificationManager] FeedNotification Data != FeedNotification type");
    if (std::ranges::count(_pending, notification->id(), &vamra::FeedNotification::id))
        return Log(LogLevel::Info, "[FeedNotificationManager] Feed Notification already exist in list!");
    _pending.push_back(notification);
    ShowIfNeeds();
}

void FeedNotificationManager::ShowIfNeeds() {
    const WindowsManager& windows = Game::WindowsManager();
    if (_pending.empty() || !windows.IsMainScene() || windows.HasOpenedWindow(false) || !IsTutorialComplete()) return;
    // Emptied first: a window that closes at once leads here again.
    for (const Notification& notification : std::exchange(_pending, {})) {
        if (notification->type() == vamra::RESOURCE_ACCURAL)
            Game::WindowsQueue().AddWindow(PrefabNames::ResourceAccural, true, notification);
        else
            Log(LogLevel::Warning, "no window shows feed notification " + std::to_string(notification->id()));
    }
}

}  // namespace client
