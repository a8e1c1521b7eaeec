/*
 * Keeps planned and single notices in one waiting list and hands each to the desktop's
 * notification service over D-Bus when its time has come. Connecting, answers and clicks arrive
 * through GLib's default context, which Update turns without blocking, in the thread that calls
 * it. Plan, Add and FindDesktop start the connection, but only after Open has given a name; until
 * it stands, due notices stay in the list. What was handed over is kept in a second list, which
 * links the desktop's number to the notice, for clicks and for taking it back.
 */
#include "engine/system/Notices.h"

#include <gio/gio.h>

#include <algorithm>
#include <chrono>
#include <functional>
#include <memory>
#include <thread>
#include <utility>

#include "engine/draw/Renderer.h"
#include "engine/system/Log.h"
#include "engine/time/Clock.h"

namespace Notices {

namespace {

constexpr const char* service = "org.freedesktop.Notifications";
constexpr const char* place = "/org/freedesktop/Notifications";
// What a sleeping computer has missed by more than this isn't news any more.
constexpr std::int64_t longestDelay = 10 * 60 * 1000;
constexpr int longestFlush = 100;  // Milliseconds.

std::string program;  // Empty while there is no desktop.
bool isConnecting = false;
GDBusConnection* bus = nullptr;
Signal<> whenFound;
Signal<const Notice&> whenShown, whenClicked;

struct Entry : Notice {
    bool isPlanned = false;  // The next plan replaces it.
};
std::vector<Entry> waiting;

// One that the desktop has been given. It gets a number there once that has answered.
struct Seen {
    Entry notice;
    guint32 number = 0;
    // Set when the notice is taken back. If the number wasn't known by then, the answer that
    // brings it closes the notice.
    bool isOver = false;
};
// Shared, because an answer still on its way needs its entry even after that has left this list.
std::vector<std::shared_ptr<Seen>> shown;

using Answered = std::function<void(GVariant* answer)>;

// Asks the desktop for something. It may take its time with the answer; a refusal is none.
void Ask(const char* what, GVariant* values, const char* answerType, Answered answered) {
    // Captures nothing, or it wouldn't convert to the C callback that GLib takes; the function
    // travels as the data pointer instead.
    const auto hear = [](GObject* connection, GAsyncResult* result, void* data) {
        // Takes the function back from the data pointer, so that it is freed after a refusal, too.
        const std::unique_ptr<Answered> answered(static_cast<Answered*>(data));
        GVariant* answer = g_dbus_connection_call_finish(G_DBUS_CONNECTION(connection), result, nullptr);
        if (!answer) return;
        (*answered)(answer);
        g_variant_unref(answer);
    };
    g_dbus_connection_call(bus, service, place, service, what, values, G_VARIANT_TYPE(answerType),
                           G_DBUS_CALL_FLAGS_NONE, G_MAXINT, nullptr, hear,
                           new Answered(std::move(answered)));
}

void TakeAway(guint32 notice) {
    g_dbus_connection_call(bus, service, place, service, "CloseNotification", g_variant_new("(u)", notice),
                           nullptr, G_DBUS_CALL_FLAGS_NONE, G_MAXINT, nullptr, nullptr, nullptr);
}

// The player may be back before the desktop has answered.
void End(Seen& seen) {
    seen.isOver = true;
    if (seen.number != 0) TakeAway(seen.number);
}

// Those that wait for their moment, and those that can be seen.
void TakeBackIf(const std::function<bool(const Entry&)>& isMeant) {
    std::erase_if(waiting, isMeant);
    std::erase_if(shown, [&isMeant](const auto& seen) {
        if (!isMeant(seen->notice)) return false;
        End(*seen);
        return true;
    });
}

// Desktops read the text, not the title, as markup.
std::string WithoutMarkup(const std::string& text) {
    // Built in one pass over the original, so the ampersands that are written here aren't replaced
    // again.
    std::string plain;
    for (const char letter : text) {
        if (letter == '&')
            plain += "&amp;";
        else if (letter == '<')
            plain += "&lt;";
        else if (letter == '>')
            plain += "&gt;";
        else
            plain += letter;
    }
    return plain;
}

void Show(const Entry& notice) {
    GVariantBuilder actions, hints;
    g_variant_builder_init(&actions, G_VARIANT_TYPE("as"));
    g_variant_builder_add(&actions, "s", "default");  // A click on the notice itself.
    g_variant_builder_add(&actions, "s", program.c_str());
    g_variant_builder_init(&hints, G_VARIANT_TYPE("a{sv}"));
    // The 0 asks for a new notice instead of replacing one, and -1 leaves to the desktop how long
    // it stays. This call uses up both builders, so they need no clearing.
    GVariant* values = g_variant_new("(susssasa{sv}i)", program.c_str(), 0, "", notice.title.c_str(),
                                     WithoutMarkup(notice.text).c_str(), &actions, &hints, -1);
    const auto seen = std::make_shared<Seen>(Seen{notice});
    shown.push_back(seen);
    Ask("Notify", values, "(u)", [seen](GVariant* answer) {
        g_variant_get(answer, "(u)", &seen->number);
        if (seen->isOver) TakeAway(seen->number);
    });
    whenShown(notice);
}

void OnClick(GDBusConnection*, const char*, const char*, const char*, const char*, GVariant* values, void*) {
    guint32 number = 0;
    // g_variant_get needs exactly this type, so a signal of another shape is dropped first.
    if (!g_variant_is_of_type(values, G_VARIANT_TYPE("(us)"))) return;
    g_variant_get(values, "(us)", &number, nullptr);
    const auto clicked = std::ranges::find(shown, number, [](const auto& seen) { return seen->number; });
    if (clicked == shown.end()) return;
    // A copy, since a listener may take notices back and so remove the entry.
    const Notice notice = (*clicked)->notice;
    Renderer::RaiseWindow();
    whenClicked(notice);
}

void LookForService() {
    // An answer of the right type proves that somebody serves this name; what it lists doesn't
    // matter. The signal is emptied before it is called, so each callback runs once, and one that
    // calls FindDesktop again waits for a new answer.
    Ask("GetCapabilities", nullptr, "(as)", [](GVariant*) { std::exchange(whenFound, {})(); });
}

void OnConnected(GObject*, GAsyncResult* result, void*) {
    isConnecting = false;
    GDBusConnection* connection = g_bus_get_finish(result, nullptr);
    if (!connection) return Log::Info("there is no desktop to show notices");
    // Close came while the connection was being made, so nobody needs it now.
    if (program.empty()) return g_object_unref(connection);
    bus = connection;
    // A desktop may end before the game does, which then plays on.
    g_dbus_connection_set_exit_on_close(bus, false);
    g_dbus_connection_signal_subscribe(bus, service, service, "ActionInvoked", place, nullptr,
                                       G_DBUS_SIGNAL_FLAGS_NONE, OnClick, nullptr, nullptr);
    if (!whenFound.Empty()) LookForService();
}

void Disconnect() {
    if (bus) g_object_unref(std::exchange(bus, nullptr));
    shown.clear();
}

// What was said last has to leave the program before that is gone.
void Flush() {
    // Static, because the flush may end after this function has given up waiting, and would then
    // write to a local that is gone.
    static bool isDone;
    isDone = false;
    const auto end = [](GObject* connection, GAsyncResult* result, void*) {
        isDone = true;
        g_dbus_connection_flush_finish(G_DBUS_CONNECTION(connection), result, nullptr);
    };
    g_dbus_connection_flush(bus, nullptr, end, nullptr);
    for (int wait = 0; wait < longestFlush && !isDone; ++wait) {
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
        g_main_context_iteration(nullptr, false);
    }
}

void Connect() {
    // A closed connection is noticed here, so the next Plan, Add or FindDesktop makes a new one.
    if (bus && g_dbus_connection_is_closed(bus)) Disconnect();
    // The exchange comes last: the flag is set only when a connection really begins, and
    // OnConnected clears it.
    if (program.empty() || bus || std::exchange(isConnecting, true)) return;
    g_bus_get(G_BUS_TYPE_SESSION, nullptr, OnConnected, nullptr);
}

}  // namespace

void Open(const std::string& game) { program = game; }

void Close() {
    // Asked first, because TakeAllBack empties the list.
    const bool wasSeen = std::ranges::any_of(shown, [](const auto& seen) { return seen->number != 0; });
    TakeAllBack();
    if (wasSeen) Flush();
    Disconnect();
    program.clear();
}

void Plan(std::vector<Notice> notices) {
    TakeBackIf([](const Entry& notice) { return notice.isPlanned; });
    for (Notice& notice : notices) waiting.push_back({std::move(notice), true});
    // The loop has moved the notices out, but the vector keeps its length.
    if (!notices.empty()) Connect();
}

void Add(Notice notice) {
    TakeBack(notice.id);
    waiting.push_back({std::move(notice)});
    Connect();
}

void TakeBack(int id) {
    // Notices without a number share this one, so adding one of them must not take the others
    // away.
    if (id != nobody) TakeBackIf([id](const Entry& notice) { return notice.id == id; });
}

void TakeAllBack() {
    TakeBackIf([](const Entry&) { return true; });
}

void Listen(Callback<const Notice&> shown, Callback<const Notice&> clicked) {
    whenShown.Add(std::move(shown));
    whenClicked.Add(std::move(clicked));
}

void FindDesktop(Callback<> found) {
    whenFound.Add(std::move(found));
    Connect();
    // With a connection there already, OnConnected won't come to ask.
    if (bus) LookForService();
}

void Update() {
    if (!bus && !isConnecting) return;
    while (g_main_context_iteration(nullptr, false)) {
    }
    if (!bus) return;
    const std::int64_t now = Clock::WallTime();
    std::vector<Entry> due;
    for (Entry& notice : waiting) {
        if (notice.when > now) continue;
        // A copy with the old time, by which the last loop judges the delay.
        due.push_back(notice);
        // Counted from now, not from the missed moment: due at 1000 and seen at 1300, with a
        // repeat of 5000, it comes next at 6300. The new time also saves it from being erased
        // below.
        if (notice.repeat > 0) notice.when = now + notice.repeat;
    }
    std::erase_if(waiting, [now](const Entry& notice) { return notice.when <= now; });
    // Comes after the waiting list is settled, since Show calls listeners, and those may change
    // that list with Plan or Add.
    for (const Entry& notice : due)
        if (notice.when + longestDelay >= now) Show(notice);
}

}  // namespace Notices
