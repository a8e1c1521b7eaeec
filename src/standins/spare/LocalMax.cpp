/*
 * Stores visibility, place or width in the poster of its kind, then passes that poster to Hang;
 * the text parameters are ignored.
 */
#include "standins/LocalMax.h"

void LocalMax::SetShown(AD_Type kind, const std::string&, bool isShown) {
    posters_[kind].isShown = isShown;
    Hang(posters_[kind]);
}

void LocalMax::UpdatePosition(AD_Type kind, const std::string&, Vec2 place) {
    posters_[kind].place = place;
    Hang(posters_[kind]);
}

void LocalMax::SetBannerWidth(const std::string&, float width) {
    posters_[AD_Type::Banner].width = width;
    Hang(posters_[AD_Type::Banner]);
}
