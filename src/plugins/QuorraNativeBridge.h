#pragma once

#include <string>

// The few things that the game asks of the device's own system.
class QuorraNativeBridge {
public:
    static std::string AndroidDeviceType() { return "Desktop"; }
    // The number and the name of this version of the program.
    static int AndroidVersionCode();
    static std::string AndroidVersionName();

    // The device's name. Nothing reads a number of the hardware: this one was made by chance.
    static std::string getDeivceId();

    // Puts a text on the clipboard.
    static void Copy(const std::string& text);

    // ---- Spare: the game does without these ----

    static std::string getAndroidID() { return getDeivceId(); }

    // Other programs, which a desktop doesn't name. Their pages open in the browser.
    static bool IsAppInstalled(const std::string&) { return false; }
    static bool IsFacebookInstalled() { return false; }
    static void OpenFacebookAndroid(const std::string& facebookUrl, const std::string& pageId);
    static void OpenTwitterAndroid(const std::string& name, const std::string& pageId);
    static void OpenInstagramAndroid(const std::string& name, const std::string& pageId);

    enum class ScreenOrientation { Portrait, Landscape };
    static ScreenOrientation GetScreenOrientation() { return ScreenOrientation::Landscape; }

    static std::string Paste();
};
