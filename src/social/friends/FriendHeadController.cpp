/*
 * Fetches a friend's picture by its address, cuts it to a circle and puts it into the "Image"
 * child. The address last asked for stays in shown_, and a picture that arrives is used only if it
 * still matches, so a frame that meanwhile shows another friend doesn't get the wrong face.
 */
#include "social/friends/FriendHeadController.h"

#include <algorithm>
#include <cstdint>
#include <memory>

#include "assets/ForeignPicture.h"
#include "assets/NetworkFileIOManager.h"
#include "engine/draw/Texture.h"
#include "engine/ui/Image.h"

namespace {

REGISTER_COMPONENT(FriendHeadController);

// Cuts off everything outside of the circle that fits into it, with a soft edge.
std::shared_ptr<Texture> Rounded(const std::shared_ptr<Texture>& picture) {
    Pixels pixels = picture ? picture->Read() : Pixels();
    if (pixels.IsEmpty()) return picture;
    const float radius = float(std::min(pixels.width, pixels.height)) / 2;
    for (int y = 0; y < pixels.height; ++y)
        for (int x = 0; x < pixels.width; ++x) {
            const Vec2 fromMiddle{float(x) + 0.5f - float(pixels.width) / 2,
                                  float(y) + 0.5f - float(pixels.height) / 2};
            std::uint8_t& alpha = pixels.rgba[(std::size_t(y) * pixels.width + x) * 4 + 3];
            // The edge fades over one pixel: with a radius of 50, a pixel 49.5 from the middle
            // keeps half of its alpha, and one at 50 or beyond keeps none.
            alpha = std::uint8_t(float(alpha) * std::clamp(radius - fromMiddle.Length(), 0.f, 1.f));
        }
    return Texture::Make(std::move(pixels));
}

}  // namespace

void FriendHeadController::Show(const std::string& avatarUrl) {
    if (avatarUrl == shown_) return;
    shown_ = avatarUrl;
    auto* image = Owner().GetAt<Image>("Image");
    if (!image) return;
    image->SetTexture(nullptr);
    const auto arrived = [this, avatarUrl, image = Ref(image)](bool isHere,
                                                               const NetworkFileIOManager::Data& file, int) {
        if (isHere && avatarUrl == shown_) image->SetTexture(Rounded(ForeignPicture::Decode(*file)));
    };
    if (!avatarUrl.empty())
        NetworkFileIOManager::Instance().GetFileBytesWithUrl(avatarUrl, Bound(this, arrived));
}
