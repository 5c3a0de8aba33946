#pragma once

#include "base/Date.h"

#include <string>
#include <vector>

struct DBusConnection;

namespace base {
class Description;
}

namespace platform {

struct Reminder {
    Moment time = 0;
    std::string title, text;

    void Describe(Description& d);
};

// The desktop's notification service, over the session bus. Without either, nothing is shown and nothing fails.
class NotificationBus {
public:
    NotificationBus();
    NotificationBus(const NotificationBus&) = delete;
    ~NotificationBus();

    bool IsThere() const { return _connection; }

    // Shows those whose time has come, and takes them out of the plan. What a sleeping machine has missed is dropped.
    void ShowDue(std::vector<Reminder>& plan);
    void HideAll();     // That this one has shown.
    bool StillShows();  // Any of them. To be asked before the first.

private:
    void Show(const Reminder& reminder);

    DBusConnection* _connection = nullptr;
    std::vector<uint32_t> _shown;
    bool _hearsOfClosing = false;
};

}  // namespace platform
