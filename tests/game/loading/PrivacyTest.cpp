/*
 * Checks when a player is asked to agree to the privacy terms. The ConsentTest cases set the
 * device's preferences and the save's flag by hand and compare the answers of PrivacyModel. The
 * FirstStartTest cases start the game anew without the device's consent and watch whether the
 * window or the title comes up.
 */
#include <gmock/gmock.h>

#include "core/events/EventDispatcher.h"
#include "engine/data/Preferences.h"
#include "engine/objects/Template.h"
#include "network/PrivacyModel.h"
#include "scenes/SceneFsm.h"
#include "storage/records/StorageTovel.h"
#include "support/Game.h"
#include "support/Saves.h"
#include "ui/UIManager.h"

namespace {

class ConsentTest : public SaveTest {};

TEST_F(ConsentTest, IsAskedForWhileNeitherDeviceNorSaveKnowsIt) {
    Start();
    const auto saved = Manager().GetStorage<StorageTovel>();
    auto& privacy = PrivacyModel::Instance();
    for (const bool device : {false, true}) {
        for (const bool save : {false, true}) {
            // Not knowing is made by deleting the key, not by writing 0.
            device ? Preferences::SetInt("GDPR", 1) : Preferences::Delete("GDPR");
            saved->Privacy_agreed = save;
            // Of the four combinations, false with false alone expects the question. The two
            // streamed flags name the failing one, so "01" means that just the save knew.
            EXPECT_EQ(privacy.ShouldShowPrivacy(), !device && !save) << device << save;
        }
    }
    // The loop ends with both places agreed. Both are emptied again, so that the two checks below
    // can be met by SetPrivacyAgreed alone.
    Preferences::Delete("GDPR");
    saved->Privacy_agreed = false;
    privacy.SetPrivacyAgreed(true);
    EXPECT_TRUE(Preferences::Has("GDPR"));
    EXPECT_TRUE(saved->Privacy_agreed);
}

// Without a server the question doesn't speak of reports, so the answer is no consent to them. Here is one.
TEST_F(ConsentTest, IsAskedForOnceMoreWhenSomebodyListens) {
    Start();
    auto& privacy = PrivacyModel::Instance();
    privacy.SetPrivacyAgreed(true);
    EXPECT_TRUE(privacy.HasAgreed());
    Preferences::SetInt("GDPRWithoutListeners", 1);
    EXPECT_FALSE(privacy.HasAgreed());
    EXPECT_TRUE(privacy.ShouldShowPrivacy());
    privacy.SetPrivacyAgreed(true);
    EXPECT_TRUE(privacy.HasAgreed());
}

// A new player's first start, with the real window.
class FirstStartTest : public GameTest {
protected:
    static void StartAnew() {
        // The key goes after the old run has ended and before the new one begins, so the start
        // itself finds no consent.
        End();
        Preferences::Delete("GDPR");
        Begin();
    }
    static bool IsAsked() { return UIManager::Instance().GetOpenedWindowByPath("PrivacyPolicy"); }
    static bool IsAtTitle() { return SceneFsm::Instance().GetCurrSceneType() == SceneType::Login; }
};

TEST_F(FirstStartTest, WaitsForTheAnswer) {
    StartAnew();
    Play(3);
    EXPECT_TRUE(IsAsked());
    EXPECT_FALSE(IsAtTitle());
    EventDispatcher::Instance().DispatchEvent("PRIVACY_REFUSED");
    Play(0.5f);
    EXPECT_TRUE(IsAsked());

    UIManager::Instance()
        .GetOpenedWindowByPath("PrivacyPolicy")
        ->SimulateButtonClick("PrivacyPolicy/UI/AgreeButton");
    EXPECT_TRUE(Comes(IsAtTitle));
    EXPECT_FALSE(IsAsked());
    EXPECT_FALSE(PrivacyModel::Instance().ShouldShowPrivacy());
}

TEST_F(FirstStartTest, GoesOnWithoutAWindowAndAsksTheNextTime) {
    // A lone brace is no complete JSON, so the window's template can't be read. The cache is
    // cleared as well, or a template read earlier could still serve.
    files["Loading/PrivacyPolicy"] = "{";
    Templates::ClearCache();
    StartAnew();
    EXPECT_TRUE(Comes(IsAtTitle));
    // Passing without a window is not an agreement, so the question stays due.
    EXPECT_TRUE(PrivacyModel::Instance().ShouldShowPrivacy());
    Forgive(testing::HasSubstr("Loading/PrivacyPolicy"));
}

}  // namespace
