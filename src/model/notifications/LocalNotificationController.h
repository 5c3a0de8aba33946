#pragma once

#include "model/notifications/LocalNotification.h"
#include "platform/scene/Object.h"

namespace client {

// Plans what the desktop reminds the player of when he minimises or leaves the game, and takes it back on his return.
class LocalNotificationController : public Component {
public:
    void Awake() override;

    void RegisterLocalNotification();  // Nothing is planned before: a player in his first lessons is left alone.
    void ClearAll();                   // At a re-initialisation.

private:
    void OnBackground(bool isInBackground);
    void ClearAllNotifications();
    void ScheduleLocalNotifications();
    void ScheduleLocalNotification(const LocalNotification& notification);

    bool _registered = false, _scheduled = false;
};

}  // namespace client
