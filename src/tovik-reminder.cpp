// Shows the notifications that the game planned when it was left. It ends when the last of them has gone, or as soon as
// the plan's file is gone or another, as when the game starts: then it takes away what it has shown.
#include "base/Files.h"
#include "base/Json.h"
#include "platform/reminders/NotificationBus.h"

#include <iostream>
#include <thread>

int main(int count, char** arguments) try {
    using namespace platform;
    if (count != 2) throw std::invalid_argument("started by the game, with the file of its plan");
    const std::filesystem::path file = arguments[1];
    std::error_code gone;
    const auto written = last_write_time(file);
    auto plan = FromJson<std::vector<Reminder>>(ReadFile(file), file.string());
    for (NotificationBus bus; bus.IsThere(); std::this_thread::sleep_for(std::chrono::seconds(1))) {
        if (last_write_time(file, gone) != written) return bus.HideAll(), 0;
        const bool stillShows = bus.StillShows();
        if (plan.empty() && !stillShows) return !remove(file, gone);
        bus.ShowDue(plan);
    }
} catch (const std::exception& error) {
    std::cerr << "tovik-reminder: " << error.what() << '\n';
    return 1;
}
