/*
 * Passes changes of banner and rectangle on to the service. The check for a unit comes first, as
 * standing_[type] would otherwise add an empty one.
 */
#include "plugins/ads/MaxPlugin.h"

void MaxPlugin::SetShown(AD_Type type, bool isShown) {
    if (standing_.contains(type)) sdk_.SetShown(type, standing_[type], isShown);
}

void MaxPlugin::UpdatePosition(AD_Type type, Vec2 place) {
    if (standing_.contains(type)) sdk_.UpdatePosition(type, standing_[type], place);
}

void MaxPlugin::SetBannerWidth(float width) {
    if (standing_.contains(AD_Type::Banner)) sdk_.SetBannerWidth(standing_[AD_Type::Banner], width);
}
