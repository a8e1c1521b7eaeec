/*
 * Pictures are taken of seven windows through which a player reaches the makers or hears from
 * them. The test starts a server in a temporary folder, writes its mails and the game's settings
 * there, and lets the gallery run the game with LookAround as its script. LookAround waits for the
 * login, puts a talk into the server's memory and news into the game's data folder, and then
 * opens, photographs and closes one window after the other.
 */
#include <gtest/gtest.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>

#include "assets/formats/AssetUtils.h"
#include "engine/data/FileWriter.h"
#include "engine/data/Json.h"
#include "engine/draw/Texture.h"
#include "engine/objects/SceneObject.h"
#include "engine/system/Program.h"
#include "gameserver/GameServer.h"
#include "network/account/AccountManager.h"
#include "social/DeepLinkModel.h"
#include "social/news/AnnouncementData.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageCommon.h"
#include "support/Gallery.h"
#include "ui/Global.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"

namespace {

// What he has written to the support, and an answer to all but the last.
void Talk(GameServer& server) {
    // The messages are stored under the id in the player's own storage, which is why LookAround
    // waits for the login before it calls this.
    const auto player = std::int64_t(StorageManager::Instance().GetStorage<StorageCommon>()->PlayerId.Get());
    static const auto now = std::int64_t(GameServer::Now());  // The same talk in each language.
    const std::pair<std::int64_t, const char*> messages[] = {
        {now - 90'000, "Hi!"},
        {now - 60'000,
         "Мой пёс спит на новом диване. Wann darf er aufs Bett? もう少し大きいベッドがほしいです。"},
        {now, "Thanks! I'll have a look at https://example.org."}};
    // The time of a message fills two columns, the second and the last.
    for (const auto& [time, text] : messages)
        server.Memory().Run("INSERT OR IGNORE INTO complaints VALUES (?, ?, ?, ?)",
                            {player, time, text, time});
}

void Announce() {
    // Four bytes for each pixel make 624 * 300 * 4 = 748800 bytes, all with the same value.
    const Pixels picture{624, 300, std::vector<std::uint8_t>(624 * 300 * 4, 180)};
    std::vector<AnnouncementData> news(3);
    news[0] = {.id = "rooms",
               .img_url = "https://example.org/rooms.png",
               .title = {{"en", "New rooms!"},
                         {"de", "Neue Räume!"},
                         {"ru", "Новые комнаты!"},
                         {"jp", "新しい部屋！"}},
               .content = {{"en", "Have you seen the studio? It's full of colours."}}};
    news[1] = {
        .id = "summer",
        .img_url = "https://example.org/summer.png",
        .title = {{"en", "Summer at the beach begins on Sunday"}},
        .content = {{"en",
                     "Three wins in a row bring a tile with shells, palms or ice cream on it. And now a "
                     "long text follows that nobody could read in such a small place if it didn't "
                     "scroll, which it does, as far as one can see, and as long as one likes."}}};
    news[2] = {.id = "thanks",
               .img_url = "https://example.org/thanks.png",
               .title = {{"en", "Thank you!"}},
               .content = {{"en", "A million rooms."}}};
    const auto folder = Program::Started().data / "Announcement";
    // The file name is the MD5 of the address, so three addresses give three files, although the
    // picture in them is the same.
    for (const AnnouncementData& data : news)
        FileWriter::Replace(folder / AssetUtils::CreateMD5(data.img_url), picture.ToPng());
    // The list comes last, when the pictures that it names are in their places.
    FileWriter::Replace(folder / "announcement.txt", Json::Write(news));
}

// The ways to the makers, which the default game doesn't show, and one of their letters.
Routine LookAround(GameServer& server) {
    // The routine keeps a reference to the server across its waits, so the server has to live
    // until the routine has ended.
    co_await Until([] { return AccountManager::Instance().HasLogin(); });
    Talk(server);
    Announce();
    for (const char* path :
         {UINameConst::UIRateUs, UINameConst::UILikeUs, UINameConst::UIContactUs, UINameConst::UIAnnouncement,
          UINameConst::UICoupon, UINameConst::Settings, UINameConst::Mail}) {
        // The paths are plain character pointers. Without the std::string the comparison would be
        // one of addresses and not of text.
        if (path == std::string(UINameConst::UICoupon))
            DeepLinkModel::Instance().CouponList = {{{{101, 30}, {201, 500}, {302, 900}}, "", ""}};
        UIWindow* window = UIManager::Instance().OpenWindow(path);
        // The window gets a second of real time, then as long as the UI still waits for something,
        // and a moment more to settle before the picture.
        co_await RealSeconds(1);
        co_await While(Global::IsUIWaiting);
        co_await RealSeconds(0.2f);
        if (path == std::string(UINameConst::UIAnnouncement))
            EXPECT_TRUE(SceneObject::FindActive("MiddleGroup/Mask/Icon")) << "there is no news";
        // The picture is named after the last part of the path, so two windows whose paths end
        // alike would get the same name.
        Gallery::Take("makers " + std::filesystem::path(path).filename().string());
        window->CloseWindowWithinUIMgr(true);
        co_await RealSeconds(0.5f);
    }
}

TEST(MakersPictures, AreTaken) {
    // The process id keeps runs at the same time out of each other's folders.
    const auto folder = std::filesystem::path(testing::TempDir()) / ("makers" + std::to_string(getpid()));
    GameServer server(folder, "a secret");
    // An ofstream makes no folders, so the config folder has to be there by now. That is why the
    // server is constructed first.
    std::ofstream(folder / "config/mails.json") << R"({"corner": {"title": "A free corner",
        "message": "Something could stand there, couldn't it?", "places": {"400103": 1}, "rewards": {"201": 100}}})";
    // The address is known once the server exists, and the secret has to be the one that the
    // server was given above.
    std::ofstream(folder / "settings") << R"({"version": "RELEASE", "API_Server_Secret_Release": "a secret",
        "gpstore_url": "https://example.org", "facebook_url": "https://example.org", "API_Server_URL_Release": ")"
                                       << server.Address() << "\"}";
    Gallery::Visit(Gallery::WayHome, [&] { return LookAround(server); }, {"--settings", folder / "settings"});
    std::filesystem::remove_all(folder);
}

}  // namespace
