#pragma once

#include "platform/reminders/NotificationBus.h"

#include <filesystem>
#include <optional>

namespace platform {

class World;

// Notifications for later: `world.Shared<Reminders>()`. The program shows them itself while it runs, and leaves the
// rest to "tovik-reminder", which waits for as long as the plan's file stays as it is. Until Open they are only
// planned.
class Reminders {
public:
    explicit Reminders(World& world);

    void Open(const std::filesystem::path& folder);  // Whoever waits with an earlier plan of this folder ends.
    void HandOver();                                 // At the program's end.

    void Schedule(Reminder reminder) { _plan.push_back(std::move(reminder)); }
    void CancelAll();  // Also takes away those that are shown.
    const std::vector<Reminder>& Plan() const { return _plan; }

private:
    std::vector<Reminder> _plan;
    std::filesystem::path _file;
    std::optional<NotificationBus> _bus;
};

}  // namespace platform
