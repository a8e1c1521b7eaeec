#pragma once

#include "engine/time/Routine.h"
#include "ui/HomeWindow.h"

class Room;
struct Sprite;

// The room on blue paper, as it is going to be. Once it lies there, a tap anywhere puts it away.
class UIBlueprintController : public HomeWindow {
public:
    int NextStoryID = 0;  // The scene that follows; set by whoever opens it.

    // ---- Spare: the game does without these ----

    // The next time it shows this room, whichever one the player is in.
    static void SetBlueprintRoom(int room) { sRoomID_ = room; }

private:
    void PrivateAwake() override;
    void OnOpenWindow(const Args& objs) override;
    void LateFrame() override { CoverRoom(); }
    bool OnBack() override;

    static const Sprite* GetBlueprint();
    void CoverRoom();
    Routine Appear();
    void OnClose();
    Routine Disappear();

    inline static int sRoomID_ = 0;
    Ref<Room> room_;
    Ref<Animator> m_Ani_;
    Ref<SceneObject> m_SkipBtn_;  // Shown while the player may leave.
};
