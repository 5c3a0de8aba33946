/*
 * Runs Reminders against a fake notification service on the session bus. Desktop answers on its
 * own thread and notes what is shown or closed; Heard ends it and gives the notes, so it comes
 * last and only once. After HandOver a child process may wait for the planned reminders; wait
 * returns its process id once it has ended, or -1 if there is no child. The bus name must be free,
 * so the tests need a session without another notification service.
 */
#include "platform/reminders/Reminders.h"
#include "platform/scene/World.h"
#include "tools/rig/TemporaryFolder.h"

#include <dbus/dbus.h>
#include <gmock/gmock.h>
#include <sys/wait.h>
#include <thread>

using testing::ElementsAre;
using testing::IsEmpty;

namespace platform {
namespace {

// Takes the place of the desktop's service.
class Desktop {
public:
    Desktop() {
        dbus_bus_request_name(_bus, "org.freedesktop.Notifications", 0, nullptr);
        // The connection belongs to this thread until Heard joins it. Reading waits at most 10 ms,
        // so that a stop is soon noticed.
        _thread = std::jthread([this](const std::stop_token& stop) {
            while (!stop.stop_requested() && dbus_connection_read_write(_bus, 10))
                while (DBusMessage* call = dbus_connection_pop_message(_bus)) Answer(call), dbus_message_unref(call);
        });
    }

    std::vector<std::string> Heard() {
        std::this_thread::sleep_for(std::chrono::milliseconds(200));
        // Putting an empty jthread in its place stops and joins the old one; only then may _heard
        // and the connection be touched from here.
        _thread = {};
        // libdbus wants a private connection closed before its last reference goes.
        dbus_connection_close(_bus);
        dbus_connection_unref(_bus);
        return _heard;
    }

private:
    void Answer(DBusMessage* call) {
        if (dbus_message_has_member(call, "CloseNotification")) _heard.push_back("closed");
        // The signature is checked first, as the pointers below would stay unset if the types
        // didn't match.
        if (!dbus_message_has_member(call, "Notify") || !dbus_message_has_signature(call, "susssasa{sv}i")) return;
        const char *program, *icon, *title, *text;
        uint32_t id = 0;
        dbus_message_get_args(call, nullptr, DBUS_TYPE_STRING, &program, DBUS_TYPE_UINT32, &id, DBUS_TYPE_STRING, &icon,
                              DBUS_TYPE_STRING, &title, DBUS_TYPE_STRING, &text, DBUS_TYPE_INVALID);
        _heard.push_back(std::string(title) + ": " + text);
        DBusMessage* answer = dbus_message_new_method_return(call);
        dbus_message_append_args(answer, DBUS_TYPE_UINT32, &++id, DBUS_TYPE_INVALID);
        dbus_connection_send(_bus, answer, nullptr);
        dbus_message_unref(answer);
        // Comes after the answer, since that is where the caller learns the id.
        if (std::string_view(text) == "brief") Close(id);
    }
    void Close(uint32_t id) {
        DBusMessage* news = dbus_message_new_signal("/org/freedesktop/Notifications", "org.freedesktop.Notifications",
                                                    "NotificationClosed");
        const uint32_t expired = 1;
        dbus_message_append_args(news, DBUS_TYPE_UINT32, &id, DBUS_TYPE_UINT32, &expired, DBUS_TYPE_INVALID);
        dbus_connection_send(_bus, news, nullptr);
        dbus_message_unref(news);
    }

    DBusConnection* _bus = dbus_bus_get_private(DBUS_BUS_SESSION, nullptr);
    std::vector<std::string> _heard;
    // The last member is destroyed first, so without a call of Heard the thread is still joined
    // before _heard goes.
    std::jthread _thread;
};

struct Delivery : testing::Test {
    Delivery() { reminders.Open(folder.Path()); }

    client::TemporaryFolder folder;
    // Stands before world, so that the service has its name before reminders are opened.
    Desktop desktop;
    World world;
    Reminders& reminders = world.Shared<Reminders>();
};

TEST_F(Delivery, TheRunningGameShowsWhatIsDueAndTakesItAway) {
    reminders.Schedule({Now() - 3'600'000, "Missed", "while asleep"});
    reminders.Schedule({Now(), "Due", "Grüße"});
    reminders.Schedule({Now() + 60'000, "Later", ""});
    world.Frame(0);
    world.Frame(0);
    // Takes away the one on show, which gives "closed", and drops the planned one, so HandOver
    // leaves no child behind.
    reminders.CancelAll();
    reminders.HandOver();
    EXPECT_EQ(wait(nullptr), -1) << "nothing is planned, so nobody waits";
    EXPECT_THAT(desktop.Heard(), ElementsAre("Due: Grüße", "closed"));
}

TEST_F(Delivery, TheWaitingProgramEndsWithItsLastNotification) {
    reminders.Schedule({Now() + 500, "Soon", "brief"});
    reminders.HandOver();
    // Blocks until the child ends, which it does after "brief" has made Desktop report the
    // notification as closed.
    EXPECT_GT(wait(nullptr), 0);
    EXPECT_THAT(desktop.Heard(), ElementsAre("Soon: brief"));
}

TEST_F(Delivery, TheWaitingProgramTakesAwayWhatItHasShownWhenTheGameStarts) {
    reminders.Schedule({Now(), "Shown", "until he comes"});
    reminders.HandOver();
    // Leaves the waiting program time to show the reminder.
    std::this_thread::sleep_for(std::chrono::milliseconds(1500));
    // Opening the same folder again, as a starting game does, ends the waiting program.
    reminders.Open(folder.Path());
    EXPECT_GT(wait(nullptr), 0);
    EXPECT_THAT(desktop.Heard(), ElementsAre("Shown: until he comes", "closed"));
}

TEST_F(Delivery, TheWaitingProgramEndsWhenTheGameStarts) {
    // Far enough off that nothing may be shown before Open ends the wait.
    reminders.Schedule({Now() + 20'000, "Never", ""});
    reminders.HandOver();
    std::this_thread::sleep_for(std::chrono::milliseconds(300));
    reminders.Open(folder.Path());
    EXPECT_GT(wait(nullptr), 0);
    EXPECT_THAT(desktop.Heard(), IsEmpty());
}

}  // namespace
}  // namespace platform
