/*
 * Opens the rating window by its name, and keeps no state.
 */
#include "social/RateUsModel.h"

#include "ui/UIManager.h"
#include "ui/UINameConst.h"

void RateUsModel::PopUpRateUs() const { UIManager::Instance().OpenWindow(UINameConst::UIRateUs); }
