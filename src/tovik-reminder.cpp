// Shows the notifications that the game planned when it was left. It ends with the plan, or as soon as the plan's file
// is gone or another, as when the game starts.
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
    for (NotificationBus bus; bus.IsThere() && last_write_time(file, gone) == written;) {
        bus.ShowDue(plan);
        if (plan.empty()) return !remove(file, gone);
        std::this_thread::sleep_for(std::chrono::seconds(1));
    }
} catch (const std::exception& error) {
    std::cerr << "tovik-reminder: " << error.what() << '\n';
    return 1;
}
