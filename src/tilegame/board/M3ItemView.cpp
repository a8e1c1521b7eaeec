/*
 * Draws a tile, planks or a treasure box on two levels: the object itself moves straight toward
 * its target, and Stepped shifts and scales m_Body against it to make the visible arc. Init goes
 * through Become, which wipes what an earlier use left behind. Fly notes the start, the sizes and
 * the look before it hands over to MoveTo, so the state of the item has to be changed before a
 * flight is asked for.
 */
#include "tilegame/board/M3ItemView.h"

#include <fmt/format.h>

#include <algorithm>

#include "assets/ResourcesManager.h"
#include "config/tables/MainDataConfigManager.h"
#include "deco/inventory/InventorySubSystem.h"
#include "engine/time/Animator.h"
#include "engine/time/Clock.h"
#include "home/tables/HomeDataConfigManager.h"
#include "tilegame/board/M3Const.h"
#include "tilegame/board/rules/M3SeatObjects.h"
#include "tilegame/progression/LevelDataModel.h"
#include "tilegame/progression/formats/LevelTable.h"

REGISTER_COMPONENT(M3ItemView);

// A thrown tile passes in front of everything, also of those that fly beside it.
static constexpr float FlightDepth = -12;

static constexpr const char* TailEffectName = "TailEffect";

static const GlobalDataJson& Config() { return MainDataConfigManager::Instance().GlobalConfig(); }

// ---- How it looks ----

// Whatever showed something else before begins anew.
void M3ItemView::Become(M3Item& item) {
    m_Owner = &item;
    SetSpeed(Config().MoveSpeed, Config().AlignSpeed);
    Owner().SetScale(1);
    m_Body->SetLocalPosition({});
    m_Body->SetScale(1);
    if (SceneObject* tail = Tail()) tail->Destroy();
    const bool isTreasure = item.type == TileItemType::BannerTreasure;
    m_Body->SetActive(!isTreasure);
    m_Box->Owner().SetActive(isTreasure);
    m_Collider2D->SetEnabled(item.CanSelect());
    Look(item.state == M3ItemState::Overlap ? "Cover" : "Free", true);
}

void M3ItemView::Init(M3Item& item) {
    Become(item);
    Owner().name = std::to_string(item.id);
    LieDown();
    RefreshIcon();
}

// Become has to come first, because SetSeat reads the state of m_Owner: only with InBanner does it
// jump to the seat, otherwise it sets out for it from wherever it is.
void M3ItemView::Init(M3BannerBlocker& blocker, Vec3 seat) {
    Become(blocker);
    Owner().name = "Planks";
    SetSeat(seat);
    ShowFace(blocker);
}

void M3ItemView::Init(M3BannerTreasure& treasure, Vec3 seat) {
    Become(treasure);
    Owner().name = "TreasureBox";
    SetSeat(seat);
    m_Box->RefreshView(treasure);
    m_Box->ShowMask(false);
}

void M3ItemView::RefreshIcon() {
    const HomeTileLevelConfig* level = LevelDataModel::Instance().CurrLevel();
    const bool isCard = level && level->Is2DCard();
    const std::string atlas = InventorySubSystem::Instance().CurTileAtlasName();
    // Without a current level the tile counts as an ordinary one, so neither the card offset nor
    // the card mask applies.
    const int face = m_Owner->kind + M3Const::M3_ITEM_TYPE_OFFSET + (isCard ? M3Const::CARD_OFFSET : 0);
    m_ItemIcon->sprite = fmt::format("{}/{}", atlas, face);
    m_MaskImage->sprite = atlas + (isCard ? "/mask2" : "/mask");
    m_Shadow->sprite = atlas + "/shadow";
}

void M3ItemView::ShowFace(const M3BannerBlocker& blocker) {
    // The hits taken so far pick the picture: 0 shows the first entry, 2 the third. The count has
    // to stay below the length of the list, and ShowHit asks for no new face once the planks are
    // gone.
    m_ItemIcon->sprite = "UITileAtlas/" + blocker.m_Data.m_ResList[blocker.m_CurCrashCount];
    m_MaskImage->sprite = "UITileAtlas/planks_mask";
    m_Shadow->sprite = "UITileAtlas/shadow";
}

void M3ItemView::ShowHit(const M3BannerBlocker& blocker) {
    if (!blocker.IsGone()) ShowFace(blocker);
    Look(blocker.IsGone() ? "Break" : "Hit");
}

void M3ItemView::RefreshView() {
    // Set for every state, also for those that fall to the default below and keep their present
    // look and tail.
    m_Collider2D->SetEnabled(m_Owner->CanSelect());
    switch (m_Owner->state) {
        case M3ItemState::Overlap:
            HideTail();
            return Look("Cover");
        case M3ItemState::Normal:
            ShowTail();
            return Look("Free");
        case M3ItemState::Dropping:
            ShowTail();
            return Look("Fly");
        default:
            return;
    }
}

void M3ItemView::ShowMask(bool show) {
    // The box is active only for a treasure, whose body is switched off, so the shade has to go to
    // the box there.
    if (m_Box->Owner().IsActive()) return m_Box->ShowMask(show);
    Look(show ? "Cover" : "Free");
}

void M3ItemView::Look(const char* state, bool atOnce) {
    Owner().Get<Animator>()->Play(state, atOnce ? 1 : 0);
}

// ---- What trails behind it ----

SceneObject* M3ItemView::Tail() const { return m_Body->Find(TailEffectName); }

void M3ItemView::GenTailEffect() {
    // The old tail goes before anything is decided, so choosing none, or a tile that is covered,
    // leaves nothing of the former choice. A covered tile gets its new one from ShowTail once it
    // is open.
    if (SceneObject* old = Tail()) old->Destroy();
    const bool isOpen = m_Owner->state != M3ItemState::Overlap && m_Owner->state != M3ItemState::TweeningHide;
    const int chosen = InventorySubSystem::Instance().CurTileTailEffectID();
    if (chosen < 1 || !isOpen) return;
    const auto* effect = HomeDataConfigManager::Instance().GetTileEffectData(chosen);
    SceneObject* tail = effect ? ResourcesManager::Instance().LoadTemplate(
                                     TileEffectDataJson::FullEffectPath(effect->res), m_Body.Get())
                               : nullptr;
    // Tail() finds it by this name; without it, ShowTail would load one more each time.
    if (tail) tail->name = TailEffectName;
}

// The tail is made when the tile needs it for the first time.
void M3ItemView::ShowTail() {
    if (SceneObject* tail = Tail())
        tail->SetActive(true);
    else
        GenTailEffect();
}

void M3ItemView::HideTail() {
    if (SceneObject* tail = Tail()) tail->SetActive(false);
}

// ---- Under a finger ----

void M3ItemView::PointerEntered(const PointerEvent&) {
    if (!m_Owner->CanSelect()) return;
    GrowTo(Config().ItemScaleTo);
    Look("Press");
}

void M3ItemView::PointerLeft(const PointerEvent&) {
    // A scale of exactly 1 means that nothing was lifted. Otherwise it shrinks even if the tile
    // can't be selected any more, and just the settling is left out.
    if (Owner().Scale() == Vec3(1, 1, 1)) return;
    GrowTo(1);
    if (m_Owner->CanSelect()) Look("Settle");
}

// The finger has to feel it in this very frame, so the first step is made at once.
void M3ItemView::GrowTo(float scale) {
    Tween::KillTarget(Owner());
    const float seconds = Config().ItemScaleDuration;
    // The share of the growth that belongs to this frame. With 0.1 seconds and a frame of 0.02 it
    // is 0.2, which OutQuad turns into 0.36: from 1 toward 1.2 the scale is 1.072 at once, and the
    // tween has 0.08 seconds left. A duration of 0 gives 1, a jump without division by zero.
    const float first = seconds > 0 ? std::min(Clock::FrameTime() / seconds, 1.0f) : 1;
    const Vec3 to{scale, scale, 1};
    Owner().SetScale(Mix(Owner().Scale(), to, Eased(Ease::OutQuad, first)));
    Tween::Scale(Owner(), to, seconds * (1 - first));
}

// ---- On its way ----

void M3ItemView::DropTo(Vec3 seat, std::function<void()> arrived) {
    SetSpeed(Config().MoveSpeed, Config().AlignSpeed);
    // The seat size is in units of the stage, the body's scale in those of its layer: 0.8 under a
    // layer scaled to 0.5 becomes 1.6. `arrived` is called without a check, so it must not be
    // empty.
    Fly(seat, seatSize / UnitsPerTile(), [this, arrived = std::move(arrived)] {
        Look("Land");
        arrived();
    });
}

void M3ItemView::SlideTo(Vec3 seat) {
    // A tile under way keeps its start and its softly followed target, so that its arc goes on
    // without a jump; MoveTo then changes just the goal.
    if (!IsMoving()) {
        from_ = Owner().Position();
        seenTarget_ = seat.XY();
    }
    MoveTo(seat);
}

void M3ItemView::SetSeat(Vec3 seat) {
    sizeTo_ = seatSize / UnitsPerTile();
    // A tile at rest jumps, so that MoveTo finds it already there. One still in the air only gets
    // the new goal and the new final size.
    if (m_Owner->state == M3ItemState::InBanner) {
        SetPos(seat);
        m_Body->SetScale(sizeTo_);
    }
    MoveTo(seat);
}

void M3ItemView::BackTo(std::function<void()> arrived) {
    Vec3 target = BirthPosition();
    target.z = M3Const::M3_COLLECTION_BANNER_Z_OFFSET;  // The tile comes down in front of every layer.
    // Size 1 leaves the scale to the layer. LieDown restores the depth that was replaced for the
    // flight, and does so before the caller hears of the arrival.
    Fly(target, 1, [this, arrived = std::move(arrived)] {
        LieDown();
        arrived();
    });
}

void M3ItemView::Fly(Vec3 target, float size, std::function<void()> arrived) {
    // All of this has to stand before MoveTo, which may take the first step within the call, and
    // Stepped reads it.
    from_ = Owner().Position();
    seenTarget_ = target.XY();
    sizeFrom_ = m_Body->Scale().x;
    sizeTo_ = size;
    RefreshView();
    MoveTo(target, std::move(arrived));
}

void M3ItemView::LieDown() { Owner().SetLocalPosition({m_Owner->x, m_Owner->y, m_Owner->z}); }

Vec3 M3ItemView::BirthPosition() const {
    return Owner().Parent()->ToWorld().Apply({m_Owner->x, m_Owner->y, m_Owner->z});
}

// The horizontal scale serves for both directions, so the parent has to be scaled evenly and not
// turned. It is a divisor and must not be 0.
float M3ItemView::UnitsPerTile() const { return Owner().Parent()->ToWorld().xx; }

void M3ItemView::Stepped() {
    const bool isFlying = m_Owner->state == M3ItemState::Dropping;
    if (!isFlying && m_Owner->state != M3ItemState::InBanner) return;
    const Vec3 here = Owner().Position();
    const float done = (here - from_).Length(), left = (Target() - here).Length();
    // Measured by distance, not time, because the target may move: 3 units done and 1 left give
    // 0.75. IsThere sets it to 1 for the last hair, which also keeps 0 / 0 out when start and goal
    // are the same.
    const float share = IsThere() ? 1 : done / (done + left);

    // Closes part of the gap in each step: 0.4 of it in a frame of 0.02 seconds. The cap keeps a
    // frame longer than 0.05 from overshooting.
    seenTarget_ = Mix(seenTarget_, Target().XY(), std::min(Clock::FrameTime() * 20, 1.0f));
    const Vec2 way = seenTarget_ - from_.XY();
    // Only the lead over the straight flight: if the pace turns 0.5 into 0.75 on a way of 4, the
    // body is 1 ahead. With a pace that runs from 0 to 1 it vanishes at both ends.
    Vec2 offset = way * (Eased(pace, share) - share);
    if (isFlying) {
        const float height = 4 * share * (1 - share);  // 0 at both ends, 1 in the middle.
        // At a share of 0.25 the height is 0.75; with arc 2, arcPerUnit 0.1 and a way of 10 that
        // lifts the body by 2.25.
        offset.y += height * (arc + arcPerUnit * way.Length());
        m_Body->SetScale(Mix(sizeFrom_, sizeTo_, share) * (1 + nearer * height));
    }
    m_Body->SetLocalPosition({offset / UnitsPerTile(), isFlying && share < 1 ? FlightDepth : 0});
}

void M3ItemView::TweenHide(const M3ItemView& middle) {
    m_Collider2D->SetEnabled(false);
    // A player who has chosen an effect of his own sees that in place of the sparks.
    const bool hasSparks = InventorySubSystem::Instance().CurTileCrashEffectID() < 1;
    Look(hasSparks && this == &middle ? "Burst" : "Vanish");
    const float size = m_Body->Scale().x;
    // The way to the middle tile in the body's own units, without depth; for the middle tile
    // itself it is zero.
    const Vec3 together{(middle.Owner().Position() - Owner().Position()).XY() / UnitsPerTile()};
    TweenSequence hide;
    // Three scales in a row, each starting from the size it has in the row: with 0.8 and a factor
    // of 1.2 it goes to 0.96, back to 0.8, then to 0. The move is inserted at 0 and so runs beside
    // them.
    hide.Append(Tween::Scale(*m_Body, {size * Config().HideScaleTo, size * Config().HideScaleTo, 1},
                             Config().HideScaleDuration));
    hide.Append(Tween::Scale(*m_Body, {size, size, 1}, Config().HideScaleToOneTime));
    hide.Append(Tween::Scale(*m_Body, {0, 0, 1}, Config().HideScaleToZeroTime).SetEase(Ease::InQuad));
    hide.Insert(0, Tween::MoveLocal(*m_Body, together, Config().HideTime()).SetEase(Ease::InQuad));
    hide.SetRealTime();
}

void M3ItemView::Hidden() {
    M3ItemMovable::Hidden();
    // GrowTo works on the object and TweenHide on the body, so both are stopped; a leftover tween
    // would go on changing the view after its next Become.
    Tween::KillTarget(Owner());
    Tween::KillTarget(*m_Body);
}
