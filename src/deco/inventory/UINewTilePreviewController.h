#pragma once

#include "ui/HomeWindow.h"

// Shows all faces of a set of tiles, also before the player has it. A tap anywhere leads back to where it can
// be won: from here to the wheel.
class UINewTilePreviewController : public HomeWindow {
public:
    // Puts the twenty faces of a set side by side, each on a copy of this object.
    static void ShowFaces(SceneObject* pattern, int tiles);

protected:
    void PrivateAwake() override;
    // Opened with the set's number, or for the set in use.
    void OnOpenWindow(const Args& objs) override;

    // None where it lies over the window that has opened it.
    virtual const char* WhereToWin() const;
};
