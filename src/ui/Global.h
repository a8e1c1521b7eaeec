#pragma once

#include <string>

#include "engine/objects/Callback.h"

class SceneObject;

// What features want of the interface without knowing its windows.
class Global {
public:
    // Keeps the player from acting until HideUIWaiting, or for so many seconds at most; then it calls back.
    static void ShowUIWaiting(float timeout, Callback<> onTimeout);
    static void HideUIWaiting();
    static bool IsUIWaiting();

    // Where the game can be rated, and where its makers tell of it; empty where there is no such page.
    static const std::string& StorePage();
    static const std::string& OwnPage();
    // Opens the game's page in the store, as it is for everybody, and for those who must update.
    static void OpenAppStore();
    static void OpenAppStoreFromUpdate();

    // Puts the player's language into every plain label at and below an object whose text is a key.
    static void SetLocal(const SceneObject& obj);

    // ---- Spare: the game does without these ----

    static void ShowHint(const std::string& text);
    // Shows the one of two children that was made for the shape of this screen, and hides the other.
    static SceneObject* GetParObjByPlatform(const SceneObject& uiObj, const std::string& objNamePad,
                                            const std::string& objName);
    // The picture of the sign that says "prize" or "new"; empty for any other.
    static std::string GetSignResName(const std::string& typeStr);
};
