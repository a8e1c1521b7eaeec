#include "engine/draw/Figure.h"

#include "engine/system/Pending.h"

namespace {

REGISTER_COMPONENT(Figure);

}  // namespace

Figure::Track& Figure::Play(int track, const std::string& animation, bool loops) {
    Pending("Figure::Play");
    return tracks_[track] = {animation, loops};
}

const Figure::Track* Figure::On(int track) const {
    const auto found = tracks_.find(track);
    return found == tracks_.end() ? nullptr : &found->second;
}

void Figure::Shown() {
    if (!startAnimation.empty()) Play(0, startAnimation, true);
}
