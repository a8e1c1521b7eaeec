#pragma once

#include "engine/draw/SpriteRenderer.h"
#include "engine/objects/SceneObject.h"
#include "engine/time/Tween.h"
#include "tilegame/board/M3ItemMovable.h"
#include "tilegame/board/M3TreasureBox.h"

struct M3BannerBlocker;

// A tile as the player sees it. This component flies straight, and the rules wait for it alone; what can be
// seen hangs in the body below it, which turns the way into a throw: an arc, another size, a landing. How a
// tile lifts under a finger, lights up or settles is played by the states of its template.
class M3ItemView : public M3ItemMovable {
public:
    Ref<SceneObject> m_Body;
    Ref<SpriteRenderer> m_ItemIcon;    // The face on its block.
    Ref<SpriteRenderer> m_MaskImage;   // The shade over a covered one.
    Ref<SpriteRenderer> m_Shadow;      // Out of the same atlas as its face, so that a board is drawn at once.
    Ref<SpriteRenderer> m_Collider2D;  // Where a finger finds it; only while it is open.
    Ref<M3TreasureBox> m_Box;          // What a treasure shows in place of a tile.
    float seatSize = 1;                // In the row, in units of the stage; on the board its layer decides.
    float arc = 0, arcPerUnit = 0;     // How high it is thrown: always, and more the further it goes.
    float nearer = 0;                  // How much larger it looks in the middle of its way.
    Ease pace = Ease::Linear;          // How the way is covered.
    FIELDS(M3ItemView, m_Body, m_ItemIcon, m_MaskImage, m_Shadow, m_Collider2D, m_Box, seatSize, arc,
           arcPerUnit, nearer, pace)

    // Becomes this tile, in its place on the board.
    void Init(M3Item& item);
    // Becomes something else that sits in the row.
    void Init(M3BannerBlocker& blocker, Vec3 seat);
    void Init(M3BannerTreasure& treasure, Vec3 seat);
    // Takes the face that the player's theme gives it.
    void RefreshIcon();
    // Lets what the player has chosen trail behind it from now on, or nothing. Covered tiles need no tail.
    void GenTailEffect();
    void HideTail();
    // Looks like what its tile is doing now.
    void RefreshView();
    // Planks show the hit that they have taken, and fall off with the last one.
    void ShowHit(const M3BannerBlocker& blocker);
    // The shade, whatever the tile is doing: a full row turns grey.
    void ShowMask(bool show);

    // Asks to be seen: a hint, or the farewell of one that goes back to the board.
    void Sway() { Look("Sway"); }

    void DropTo(Vec3 seat, std::function<void()> arrived);
    // Another seat of the row is its own now; it may still be in the air.
    void SlideTo(Vec3 seat);
    // The whole row has moved: it comes along at once.
    void SetSeat(Vec3 seat);
    // Flies back to its place on the board.
    void BackTo(std::function<void()> arrived);
    // Is in its place on the board at once.
    void LieDown();
    // Shrinks away, drawn to the middle one of its three.
    void TweenHide(const M3ItemView& middle);

    void PointerEntered(const PointerEvent&) override;
    void PointerLeft(const PointerEvent&) override;
    void Hidden() override;

private:
    void Become(M3Item& item);
    SceneObject* Tail() const;
    void ShowTail();
    void ShowFace(const M3BannerBlocker& blocker);
    void Stepped() override;
    void Fly(Vec3 target, float size, std::function<void()> arrived);
    void Look(const char* state, bool atOnce = false);
    void GrowTo(float scale);
    Vec3 BirthPosition() const;
    float UnitsPerTile() const;

    // The way that it is on.
    Vec3 from_;
    Vec2 seenTarget_;  // Follows the target softly: seats move while tiles fly.
    float sizeFrom_ = 1, sizeTo_ = 1;
};
