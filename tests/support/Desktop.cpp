/*
 * Plays the notification service of a desktop on a private bus, so that a test can see which
 * notices were sent and answer them when it likes. The constructor starts the bus, connects to it
 * and takes the service's name. Each call then arrives in Hear, which notes it in `heard` and puts
 * its reply into `waiting_`. Answer sends these replies, at once or, while `isSilent` is set, when
 * the test asks for it. A notice's number is its line in `heard` plus one, and Hear and Click both
 * count on that.
 */
#include "support/Desktop.h"

#include <stdexcept>
#include <utility>

namespace {

constexpr const char* service = "org.freedesktop.Notifications";
constexpr const char* operations = R"(<node><interface name="org.freedesktop.Notifications">
    <method name="GetCapabilities"><arg type="as" direction="out"/></method>
    <method name="Notify">
        <arg type="s"/><arg type="u"/><arg type="s"/><arg type="s"/><arg type="s"/><arg type="as"/>
        <arg type="a{sv}"/><arg type="i"/><arg type="u" direction="out"/>
    </method>
    <method name="CloseNotification"><arg type="u"/></method>
</interface></node>)";

}  // namespace

Desktop::Desktop() : bus_(g_test_dbus_new(G_TEST_DBUS_NONE)) {
    g_test_dbus_up(bus_);
    const auto flags = GDBusConnectionFlags(G_DBUS_CONNECTION_FLAGS_AUTHENTICATION_CLIENT |
                                            G_DBUS_CONNECTION_FLAGS_MESSAGE_BUS_CONNECTION);
    connection_ = g_dbus_connection_new_for_address_sync(g_test_dbus_get_bus_address(bus_), flags, nullptr,
                                                         nullptr, nullptr);
    if (!connection_) throw std::runtime_error("the test has no bus");
    static const GDBusInterfaceVTable table = {
        [](GDBusConnection*, const char*, const char*, const char*, const char* what, GVariant* values,
           GDBusMethodInvocation* call,
           void* self) { static_cast<Desktop*>(self)->Hear(what, values, call); },
        nullptr,
        nullptr,
        {}};
    GDBusNodeInfo* known = g_dbus_node_info_new_for_xml(operations, nullptr);
    // GDBus delivers the calls in the main context of the thread that registers, so Hear runs only
    // while that context is being run.
    g_dbus_connection_register_object(connection_, "/org/freedesktop/Notifications", known->interfaces[0],
                                      &table, this, nullptr, nullptr);
    g_dbus_node_info_unref(known);
    // The name is taken after the object is there, so whoever finds the service can call it at
    // once.
    g_variant_unref(g_dbus_connection_call_sync(
        connection_, "org.freedesktop.DBus", "/org/freedesktop/DBus", "org.freedesktop.DBus", "RequestName",
        g_variant_new("(su)", service, 0), nullptr, G_DBUS_CALL_FLAGS_NONE, -1, nullptr, nullptr));
}

Desktop::~Desktop() {
    // An invocation lives until it is answered, so those still waiting get their reply while the
    // connection is open.
    Answer();
    g_dbus_connection_close_sync(connection_, nullptr, nullptr);
    g_object_unref(connection_);
    g_test_dbus_stop(bus_);
    g_object_unref(bus_);
}

void Desktop::Hear(const std::string& what, GVariant* values, GDBusMethodInvocation* call) {
    GVariant* answer = nullptr;
    if (what == "Notify") {
        const char *title = nullptr, *text = nullptr;
        // The & lends the strings out of `values` without a copy; they last no longer than it
        // does.
        g_variant_get(values, "(&su&s&s&s@as@a{sv}i)", nullptr, nullptr, nullptr, &title, &text, nullptr,
                      nullptr, nullptr);
        heard.push_back(std::string(title) + ": " + text);
        // Lines of closed notices count too: after "A: b" and "-A: b" the next notice is number 3.
        answer = g_variant_new("(u)", guint32(heard.size()));
    } else if (what == "CloseNotification") {
        guint32 number = 0;
        g_variant_get(values, "(u)", &number);
        heard.push_back("-" + heard.at(number - 1));
    } else {
        answer = g_variant_new_parsed("(['actions'],)");
    }
    // A close leaves the answer null, which is sent as a reply without values.
    waiting_.emplace_back(call, answer);
    if (!isSilent) Answer();
}

void Desktop::Answer() {
    for (const auto& [call, answer] : std::exchange(waiting_, {}))
        g_dbus_method_invocation_return_value(call, answer);
}

void Desktop::Click(std::size_t line) {
    g_dbus_connection_emit_signal(connection_, nullptr, "/org/freedesktop/Notifications", service,
                                  "ActionInvoked", g_variant_new("(us)", guint32(line + 1), "default"),
                                  nullptr);
}
