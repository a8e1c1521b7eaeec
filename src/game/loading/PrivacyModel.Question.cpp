#include "network/PrivacyModel.h"
#include "tilegame/progression/LevelOption.h"
#include "ui/UIManager.h"

// Whoever starts a level by its number works on it, and is nobody's player.
bool PrivacyModel::ShouldShowPrivacy() const { return !LevelOption::Level() && !HasAgreed(); }

bool PrivacyModel::TryToShowPrivacy() { return UIManager::Instance().OpenTovelingWindow("PrivacyPolicy"); }
