#include "platform/reminders/NotificationBus.h"

#include "base/Content.h"
#include "base/Describe.h"
#include "base/Text.h"

#include <dbus/dbus.h>
#include <cstdlib>
#include <memory>

namespace platform {

namespace {
constexpr auto SERVICE = "org.freedesktop.Notifications";
constexpr int ANSWER_MILLISECONDS = 2000;
constexpr Moment LATEST_MS = 30 * 60 * 1000;

using BusMessage = std::unique_ptr<DBusMessage, decltype(&dbus_message_unref)>;

BusMessage CallOfService(const char* method) {
    return {dbus_message_new_method_call(SERVICE, "/org/freedesktop/Notifications", SERVICE, method),
            dbus_message_unref};
}

// Left to itself the library would start a bus of its own.
bool HasSessionBus() {
    const char* runtime = std::getenv("XDG_RUNTIME_DIR");
    std::error_code ignored;
    return std::getenv("DBUS_SESSION_BUS_ADDRESS") ||
           (runtime && exists(std::filesystem::path(runtime) / "bus", ignored));
}
}  // namespace

void Reminder::Describe(Description& d) { d.FIELDS(time, title, text); }

NotificationBus::NotificationBus() {
    if (HasSessionBus()) _connection = dbus_bus_get_private(DBUS_BUS_SESSION, nullptr);
    if (_connection) dbus_connection_set_exit_on_disconnect(_connection, false);
}

NotificationBus::~NotificationBus() {
    if (!_connection) return;
    dbus_connection_close(_connection);
    dbus_connection_unref(_connection);
}

void NotificationBus::ShowDue(std::vector<Reminder>& plan) {
    std::erase_if(plan, [this, now = Now()](const Reminder& reminder) {
        if (reminder.time <= now && now - reminder.time < LATEST_MS) Show(reminder);
        return reminder.time <= now;
    });
}

void NotificationBus::Show(const Reminder& reminder) {
    const std::string iconFile = ContentPath("drawn/app/crest.png").string();
    const char *program = "Tovik", *icon = iconFile.c_str(), *title = reminder.title.c_str(),
               *text = reminder.text.c_str();
    for (const char* part : {icon, title, text})
        if (!_connection || !dbus_validate_utf8(part, nullptr)) return;  // The library would end the program.
    const uint32_t replaced = 0;
    const int32_t usualTimeout = -1;
    const BusMessage call = CallOfService("Notify");
    dbus_message_append_args(call.get(), DBUS_TYPE_STRING, &program, DBUS_TYPE_UINT32, &replaced, DBUS_TYPE_STRING,
                             &icon, DBUS_TYPE_STRING, &title, DBUS_TYPE_STRING, &text, DBUS_TYPE_INVALID);
    DBusMessageIter arguments, list;
    dbus_message_iter_init_append(call.get(), &arguments);
    for (const char* actionsThenHints : {"s", "{sv}"}) {
        dbus_message_iter_open_container(&arguments, DBUS_TYPE_ARRAY, actionsThenHints, &list);
        dbus_message_iter_close_container(&arguments, &list);
    }
    dbus_message_iter_append_basic(&arguments, DBUS_TYPE_INT32, &usualTimeout);

    const BusMessage answer(
        dbus_connection_send_with_reply_and_block(_connection, call.get(), ANSWER_MILLISECONDS, nullptr),
        dbus_message_unref);
    if (uint32_t id = 0;
        answer && dbus_message_get_args(answer.get(), nullptr, DBUS_TYPE_UINT32, &id, DBUS_TYPE_INVALID))
        _shown.push_back(id);
}

void NotificationBus::HideAll() {
    for (const uint32_t id : std::exchange(_shown, {})) {
        const BusMessage call = CallOfService("CloseNotification");
        dbus_message_append_args(call.get(), DBUS_TYPE_UINT32, &id, DBUS_TYPE_INVALID);
        dbus_message_set_no_reply(call.get(), true);
        dbus_connection_send(_connection, call.get(), nullptr);
        dbus_connection_flush(_connection);
    }
}

bool NotificationBus::StillShows() {
    constexpr auto CLOSED = "NotificationClosed";
    if (!_connection) return false;
    if (!std::exchange(_hearsOfClosing, true))
        dbus_bus_add_match(_connection, Format("type='signal',interface='{0}',member='{1}'", SERVICE, CLOSED).c_str(),
                           nullptr);
    if (!dbus_connection_read_write(_connection, 0)) _shown.clear();  // The session has ended.
    while (const BusMessage news{dbus_connection_pop_message(_connection), dbus_message_unref})
        if (uint32_t id = 0; dbus_message_is_signal(news.get(), SERVICE, CLOSED) &&
                             dbus_message_get_args(news.get(), nullptr, DBUS_TYPE_UINT32, &id, DBUS_TYPE_INVALID))
            std::erase(_shown, id);
    return !_shown.empty();
}

}  // namespace platform
