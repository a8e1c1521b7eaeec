#include "engine/draw/VideoPlayer.h"

#include <algorithm>
#include <utility>

#include "engine/draw/Sprite.h"
#include "engine/draw/Texture.h"
#include "engine/objects/SceneObject.h"
#include "engine/objects/Template.h"
#include "engine/system/Program.h"
#include "engine/time/Animator.h"
#include "engine/ui/Image.h"

namespace {

REGISTER_COMPONENT(VideoPlayer);

// Asks for all pictures below an object, so that other threads begin to decode them. A run without a window
// waits for each when it draws it, or it would begin with another frame each time.
bool AreDrawable(const SceneObject& film) {
    return std::ranges::all_of(film.GetAll<Image>(), [](const Image* image) {
        const Sprite* sprite = image->sprite.IsEmpty() ? nullptr : Atlases::Find(image->sprite);
        return !sprite || !Program::IsLive() || sprite->texture->IsReady();
    });
}

}  // namespace

void VideoPlayer::Prepare() {
    Stop();
    LoadSoon();
}

// A routine would wait in vain while the player is hidden.
void VideoPlayer::LoadSoon() {
    loading_ = Tween::DelayedCall(
                   0, [this] { Load(); }, this)
                   .SetRealTime();
}

void VideoPlayer::Load() {
    if (!film_) {
        film_ = screen && Templates::Exists(video) ? Templates::Create(video, screen.Get()) : nullptr;
        if (!film_) return failed("there is no film \"" + video + "\"");
        film_->SetActive(false);
    }
    if (AreDrawable(*film_))
        prepared();
    else
        LoadSoon();
}

void VideoPlayer::Play() {
    if (!film_) return;
    film_->SetActive(false);
    film_->SetActive(true);
    isPlaying_ = isNew_ = true;
}

void VideoPlayer::Stop() {
    isPlaying_ = false;
    loading_.Kill();
    if (film_) film_->Destroy();
}

const Animator* VideoPlayer::Projector() const { return film_ ? film_->Get<Animator>() : nullptr; }

float VideoPlayer::Time() const {
    const Animator* projector = isPlaying_ ? Projector() : nullptr;
    return projector ? projector->Done() * projector->Length() : 0;
}

void VideoPlayer::LateFrame() {
    if (!isPlaying_) return;
    if (std::exchange(isNew_, false)) started();
    const Animator* projector = Projector();
    if (!isPlaying_ || (projector && projector->Done() < 1)) return;
    isPlaying_ = false;  // The film's last picture stays until somebody stops it.
    ended();
}
