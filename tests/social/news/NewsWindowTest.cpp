/*
 * Plays the news window with real taps and reads from the log which page was opened. Two
 * announcements must have arrived with their pictures before the window opens, and only the first
 * has a link. The last steps work the tick that keeps the news away for the day, then close the
 * window.
 */
#include <gtest/gtest.h>

#include <fstream>

#include "engine/draw/Texture.h"
#include "engine/ui/Touch.h"
#include "social/news/NewEventModel.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageM3Game.h"
#include "support/OnlineGame.h"
#include "ui/UIManager.h"

namespace {

// The title, where two pieces of news have arrived. One of them leads to a page.
class NewsWindowTest : public OnlineGameTest {
protected:
    // The news file and the picture address have to stand before GetUpdateInfo asks for them, and
    // 100 played levels put the player past the unlocking of the news.
    NewsWindowTest() {
        pictures_.Open();
        server->filesAddress = pictures_.Address("/");
        std::ofstream(server->Folder() / "config/announcements.json")
            << R"({"a": {"title": "A", "picture": "a.png", "link": "https://example.org/news"},
                   "b": {"title": "B", "picture": "b.png"}})";
        StorageManager::Instance().GetStorage<StorageM3Game>()->PlayedLevelCount = 100;
        NewEventModel::Instance().GetUpdateInfo();
        EXPECT_TRUE(Comes([] { return NewEventModel::Instance().GetCurAnnouncements().size() == 2; }));
    }

private:
    LocalServer pictures_{
        0, [](const WebRequest& request) {
            return request.Answer(200, Pixels{4, 2, std::vector<std::uint8_t>(32, 200)}.ToPng());
        }};
};

TEST_F(NewsWindowTest, APictureLeadsToItsPage) {
    // Throws away what was logged so far, so that the lines read at the end come from the taps
    // alone.
    Lines();
    const UIWindow* window = UIManager::Instance().OpenWindow(UINameConst::UIAnnouncement);
    const SceneObject* tabs = window->Owner().Find("Root/ScrollViewToggleGroup/Viewport/Content");
    const SceneObject* picture = window->Owner().Find("Root/MiddleGroup/Mask/Icon");
    // Taps the picture under both tabs. The one of "b" has no link and must do nothing.
    for (const std::size_t tab : {0, 1}) {
        Play(1);
        Tap(*Touch::PlaceOn(tabs->Child(tab)));
        Tap(*Touch::PlaceOn(*picture));
    }
    Tap(*Touch::PlaceOn(*window->Owner().Find("Root/Toggle")));
    EXPECT_TRUE(Press(UINameConst::UIAnnouncement, "Root/ButtonClose"));
    // Joins whatever follows "Jump to" in all lines, so a second jump would make the text longer
    // and fail the comparison.
    std::string opened;
    for (const std::string& line : Lines())
        if (const auto at = line.find("Jump to"); at != line.npos) opened += line.substr(at);
    EXPECT_EQ(opened, "Jump to https://example.org/news");
    Play(1);
    EXPECT_TRUE(NewEventModel::IsCanShow()) << "he has taken the tick away: they may come again today";
}

}  // namespace
