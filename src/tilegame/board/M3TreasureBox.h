#pragma once

#include <deque>

#include "engine/draw/SpriteRenderer.h"
#include "engine/objects/SceneObject.h"

struct M3BannerTreasure;

// The treasure box in its seat, with a tag that shows what it gives next. It opens for one reward after the
// other: each has to reach its counter before the next one comes out, however fast the player is. It only
// shows; what was given is already counted.
class M3TreasureBox : public Component {
public:
    Ref<SpriteRenderer> next, given;  // On the tag, and coming out.
    Ref<SceneObject> cover;           // The shade over it.
    FIELDS(M3TreasureBox, next, given, cover)

    // Shows what this treasure gives next.
    void RefreshView(const M3BannerTreasure& treasure);
    void ShowMask(bool show) { cover->SetActive(show); }
    // Lets so much more of something come out. `total` is what its counter shows then.
    void Give(int resource, float total);

    void Hidden() override;

    void OpenFinish();
    METHODS(M3TreasureBox, OpenFinish)

private:
    struct SavedTreasureGot {
        int rid;
        float after;
    };

    void DoFly();
    void Arrived(int flight);

    std::deque<SavedTreasureGot> m_SendQueue_;
    bool m_IsFlying_ = false;
    int flight_ = 0;  // Differs for each reward, so that each arrives once, and none in another level.
};
