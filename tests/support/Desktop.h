#pragma once

#include <gio/gio.h>

#include <cstddef>
#include <string>
#include <vector>

// A desktop of the test's own, with a bus that nobody else is on. It shows notices as the test wants it to.
class Desktop {
public:
    Desktop();
    Desktop(const Desktop&) = delete;
    ~Desktop();

    // What it was told to show: "title: text", and with a minus what it was told to take away.
    std::vector<std::string> heard;
    bool isSilent = false;  // The desktop hears, and doesn't answer yet.
    // Answers whatever has waited for that.
    void Answer();
    // The player clicks on the notice that came as this line of `heard`.
    void Click(std::size_t line);

private:
    void Hear(const std::string& what, GVariant* values, GDBusMethodInvocation* call);

    GTestDBus* const bus_;
    GDBusConnection* connection_ = nullptr;
    std::vector<std::pair<GDBusMethodInvocation*, GVariant*>> waiting_;
};
