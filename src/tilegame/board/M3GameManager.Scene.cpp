// The scene around the board: camera, seats, the free area that the board fills, and what lies behind it all.

#include <algorithm>
#include <cmath>

#include "engine/draw/Texture.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/UIRect.h"
#include "tilegame/board/M3Const.h"
#include "tilegame/board/M3GameManager.h"
#include "tilegame/board/M3ItemView.h"
#include "util/CameraManager.h"
#include "util/CommonUtils.h"

// How much the camera sees, as half its height; squarer windows get another place.
static constexpr float CameraSize = 4.33f, SquarishSize = 5.26f;
static constexpr Vec3 CameraPlace{0, 0, -60}, SquarishPlace{-1.57f, 1.48f, -60};

// Seats, board and buttons need this width, in units. A window that is too narrow for it shows more height.
static constexpr float NeededWidth = 14;

// What the board keeps free, in canvas units: beside the seats, above and below; and for the buttons at the
// right edge.
static constexpr float Margin = 30, ButtonsMargin = 145;

// A tile on the board is at most this much larger than one in the row.
static constexpr float LargestTile = 1.2f;

static constexpr float SeatsDepth = 10;

void M3GameManager::FitScene() {
    m_LastScreen_ = Screen::Size();
    FitCamera();
    CalSeats();
    FitBoard();
    const auto& row = board_.Banner().Items();
    for (std::size_t i = 0; i < row.size(); ++i) ViewOf(*row[i]).SetSeat(seats_[i]);
}

// A window can change its shape in the middle of a level.
void M3GameManager::CheckResChanged() {
    if (!seats_.empty() && Screen::Size() != m_LastScreen_) FitScene();
}

void M3GameManager::FitCamera() {
    const bool isSquarish = CommonUtils::IsLE_16_10();
    const Vec2 screen = Screen::Size();
    m_GameCamera->size = std::max(isSquarish ? SquarishSize : CameraSize, NeededWidth / 2 * screen.y / screen.x);
    m_GameCamera->Owner().SetPosition(isSquarish ? SquarishPlace : CameraPlace);
}

// The row stands where the interface has marked its place.
void M3GameManager::CalSeats() {
    Canvas::TopOf(*m_CollectBannerMarker)->Fit();
    const Vec2 marked = LocalToScreen(*m_CollectBannerMarker, {});
    m_CollectionBannerTr->SetPosition(m_GameCamera->ToWorld(marked, SeatsDepth));

    const Vec3 center = m_CollectionCenterTr->Position();
    seats_.clear();
    for (const float y : M3Const::M3_COLLECTION_BANNER_SEAT_Y)
        seats_.emplace_back(center.x, center.y + y,
                            M3Const::M3_COLLECTION_BANNER_Z_OFFSET - 0.01f * float(seats_.size()));
}

// Moves and scales the layers until the board fills its free area. Their depth stays: it decides how long the
// tiles fly.
void M3GameManager::FitBoard() {
    const Rect view = m_GameCamera->View();
    const float unit = view.height / Canvas::TopOf(*m_CollectBannerMarker)->Owner().Rectangle()->Size().y;
    const float left = m_CollectionBannerTr->Rectangle()->WorldArea().Right() + Margin * unit;
    const Vec2 room{view.Right() - ButtonsMargin * unit - left, view.height - 2 * Margin * unit};

    Vec2 half;
    for (const M3Layer& layer : board_.Layers())
        for (const M3Item& item : layer.items)
            half = {std::max(half.x, std::abs(item.x) + 0.5f), std::max(half.y, std::abs(item.y) + 0.5f)};
    const float scale = std::min({room.x / half.x / 2, room.y / half.y / 2, LargestTile});
    m_LayerRootTr->SetPosition({left + room.x / 2, view.Center().y});
    m_LayerRootTr->SetScale({scale, scale, 1});
}

// ---- The background ----

// A picture as one sees it from far away: so small that stretching it blurs it, and pale.
static Pixels FarAway(const Pixels& near) {
    constexpr int blockSize = 16;
    constexpr float paleness = 0.6f, pale[] = {255, 249, 234};
    Pixels far{std::max(near.width / blockSize, 1), std::max(near.height / blockSize, 1), {}};
    // Neighbouring blocks overlap by half, so that no edge is left between them.
    for (int y = 0; y < far.height; ++y)
        for (int x = 0; x < far.width; ++x) {
            float sum[3] = {}, count = 0;
            for (int row = std::max(y * blockSize - blockSize / 2, 0); row < std::min((y + 1) * blockSize + blockSize / 2, near.height); ++row)
                for (int column = std::max(x * blockSize - blockSize / 2, 0); column < std::min((x + 1) * blockSize + blockSize / 2, near.width); ++column, ++count)
                    for (int c = 0; c < 3; ++c) sum[c] += near.rgba[std::size_t(row * near.width + column) * 4 + c];
            for (int c = 0; c < 3; ++c)
                far.rgba.push_back(std::uint8_t(Mix(sum[c] / count, pale[c], paleness)));
            far.rgba.push_back(255);
        }
    return far;
}

// The home that the player comes from; without one the sky stays.
void M3GameManager::InitLevelBG() {
    if (!CameraManager::BGTexture) return;
    m_BGTexture->SetTexture(Texture::Make(FarAway(CameraManager::BGTexture->Read())));
    m_BGTexture->Owner().SetActive(true);
}
