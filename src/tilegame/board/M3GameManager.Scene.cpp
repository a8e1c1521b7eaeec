// The scene around the board: camera, seats, the free area that the board fills, and what lies behind it all.

#include <algorithm>
#include <cmath>
#include <string>

#include "activity/ActivitySubSystem.h"
#include "assets/ResourcesManager.h"
#include "deco/inventory/InventorySubSystem.h"
#include "engine/draw/Texture.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/UIRect.h"
#include "home/formats/HomeTable.h"
#include "levelwindows/hud/UIGameMainController.h"
#include "tilegame/board/M3Const.h"
#include "tilegame/board/M3GameManager.h"
#include "tilegame/board/M3ItemView.h"
#include "tilegame/progression/LevelDataModel.h"
#include "ui/popups/UIUtils.h"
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

// A tile on the board is hardly larger than one in the row.
static constexpr float LargestTile = 1.15f;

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
    if (seats_.empty() || Screen::Size() == m_LastScreen_) return;
    if (UIGameMainController::Instance()) FitScene();
}

void M3GameManager::FitCamera() {
    const bool isSquarish = CommonUtils::IsLE_16_10();
    const Vec2 screen = Screen::Size();
    m_GameCamera->size =
        std::max(isSquarish ? SquarishSize : CameraSize, NeededWidth / 2 * screen.y / screen.x);
    m_GameCamera->Owner().SetPosition(isSquarish ? SquarishPlace : CameraPlace);
}

SceneObject& M3GameManager::SeatsMarker() { return *UIGameMainController::Instance()->SeatsMarker(); }

// While three vanish, as many more tiles may have come.
static_assert(std::size(M3Const::M3_COLLECTION_BANNER_SEAT_Y) >= M3GameCollectionBanner::Seats + 3);

// The row stands where the display has marked its place.
void M3GameManager::CalSeats() {
    Canvas::TopOf(SeatsMarker())->Fit();
    const Vec2 marked = LocalToScreen(SeatsMarker(), {});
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
    const float unit = view.height / Canvas::TopOf(SeatsMarker())->Owner().Rectangle()->Size().y;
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

// Every `step`th pixel of a picture, each as the average of those around it.
static Pixels Averaged(const Pixels& from, int step, int reach) {
    Pixels to{std::max(from.width / step, 1), std::max(from.height / step, 1), {}};
    for (int i = 0; i < to.width * to.height; ++i) {
        const int x = i % to.width * step, y = i / to.width * step;
        int sum[4] = {}, count = 0;
        for (int row = std::max(y - reach, 0); row <= std::min(y + reach, from.height - 1); ++row)
            for (int column = std::max(x - reach, 0); column <= std::min(x + reach, from.width - 1);
                 ++column) {
                const auto* pixel = &from.rgba[std::size_t(row * from.width + column) * 4];
                for (int part = 0; part < 4; ++part) sum[part] += pixel[part];
                ++count;
            }
        for (const int part : sum) to.rgba.push_back(std::uint8_t(part / count));
    }
    return to;
}

// The home that the player comes from, as if it lay far behind the board; without one the sky stays.
void M3GameManager::InitLevelBG() {
    if (!CameraManager::BGTexture) return;
    Pixels home = Averaged(CameraManager::BGTexture->Read(), 8, 8);
    for (int i = 0; i < 3; ++i) home = Averaged(home, 1, 2);
    m_BGTexture->SetTexture(Texture::Make(std::move(home)));
    m_BGTexture->Owner().Parent()->SetActive(true);
}

// The seats of an event's levels.
static void DressForEvent(const SceneObject& row) {
    if (!LevelDataModel::Instance().IsEvent()) return;
    const std::string picture = ActivitySubSystem::Instance().ChangeInGameBoardAppearence();
    if (picture.empty()) return;
    for (Image* image : row.GetAll<Image>())
        if (image->Owner().name == "Back") UIUtils::SetImage(image, picture);
}

// Seats and background that come with the player's tiles. What their skin leaves empty stays as it is.
void M3GameManager::InitSkin() {
    const SkinDataJson* skin = InventorySubSystem::Instance().CurSkin();
    if (!skin) return DressForEvent(*m_CollectionBannerTr);
    const auto dress = [](Image& image, const std::string& picture) {
        if (!picture.empty()) UIUtils::SetAtlasImage(&image, "Match3", picture);
    };
    for (Image* image : m_CollectionBannerTr->GetAll<Image>()) {
        if (image->Owner().name == "Back") dress(*image, skin->back_img);
        if (image->Owner().name == "Seat") dress(*image, skin->bar_img);
    }
    dress(*m_SkinBG, skin->bg_img);
    m_SkinBG->Owner().SetActive(!m_SkinBG->sprite.IsEmpty());
    if (!skin->spineBG.empty())
        ResourcesManager::Instance().LoadTemplate("GamePrefabs/MatchBg/" + skin->spineBG,
                                                  m_SkinBG->Owner().Parent());
    DressForEvent(*m_CollectionBannerTr);
}
