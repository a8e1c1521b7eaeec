/*
 * Checks three ways of getting files from a server: bytes by their address, a queue of downloads
 * with a limit, and pictures that become sprites. A local server hands out what lies in a content
 * folder, fails for a path when it is told to, and lists its requests; reading that list empties
 * it. Callbacks leave what they hear in one string, for which the tests play frames before they
 * compare it.
 */
#include <fmt/format.h>
#include <gmock/gmock.h>

#include <algorithm>

#include "assets/NetworkFileIOManager.h"
#include "assets/spare/CustomDownloadSubsystem.h"
#include "assets/spare/OnlineImgManager.h"
#include "engine/draw/Sprite.h"
#include "engine/draw/Texture.h"
#include "gameserver/ResourceServer.h"
#include "support/PackedWorld.h"

namespace {

class NetworkFileTest : public PackedWorldTest {
protected:
    NetworkFileTest() { WriteWhole(content / "server/a.png", "a picture"); }

    // An answer without data leaves two spaces in a row: a failure with status 500 reads "false
    // 500; ".
    NetworkFileIOManager::Response Note() {
        return [this](bool isHere, const NetworkFileIOManager::Data& data, int status) {
            said += fmt::format("{} {} {}; ", isHere, data ? *data : "", status);
        };
    }
    // Until somebody has said something, and a little longer.
    std::string Said() {
        Comes([this] { return !said.empty(); });
        // A second answer that nobody expects would turn up in this time and spoil the comparison.
        Play(0.1);
        // The string must be emptied, or the next wait would end at once with the old text.
        return std::exchange(said, {});
    }
    static NetworkFileIOManager& Files() { return NetworkFileIOManager::Instance(); }

    ResourceServer server{content / "server"};
    std::string said;
};

TEST_F(NetworkFileTest, AFileIsFetchedOnceForAllWhoAsk) {
    const std::string url = server.Address("/a.png");
    // One of them fails, and one asks again when it hears of it, as windows do that open then.
    Files().GetFileBytesWithUrl(url, [](bool, const auto&, int) { throw std::runtime_error("no frame"); });
    // False means that the answer is still to come, true that the callback has already run inside
    // the call.
    EXPECT_FALSE(Files().GetFileBytesWithUrl(
        url, [&](bool, const auto&, int) { EXPECT_TRUE(Files().GetFileBytesWithUrl(url, Note())); }));
    Files().GetFileBytesWithUrl(url, Note());
    // The inner request is answered while the second callback still runs, so it stands before the
    // third asker. Its status is 0 because it comes from memory and not from the server.
    EXPECT_EQ(Said(), "true a picture 0; true a picture 200; ");
    EXPECT_TRUE(Files().IsImageDownloaded(url));
    EXPECT_EQ(server.Requests().size(), 1u);
    // The exception of the first callback ends among the errors and doesn't keep the others from
    // their answers.
    Forgive(testing::HasSubstr("no frame"));
}

TEST_F(NetworkFileTest, AnErrorPageIsNoPicture) {
    const std::string url = server.Address("/a.png");
    server.SetFault("/a.png", {.status = 500});
    Files().GetFileBytesWithUrl(url, Note());
    EXPECT_EQ(Said(), "false  500; ");
    server.SetFault("/a.png", {.drops = true});
    Files().GetFileBytesWithUrl(url, Note());
    EXPECT_EQ(Said(), "false  0; ");
    // A broken connection has no status, hence the 0 above. It is reported as an error, while the
    // 500 before it was told to the asker alone.
    EXPECT_EQ(Errors(), "download unfinished : " + url);
    server.SetFault("/a.png", {});
    Files().GetFileBytesWithUrl(url, Note());
    EXPECT_EQ(Said(), "true a picture 200; ") << "the next one asks anew";
}

TEST_F(NetworkFileTest, WhoHasLeftHearsNothingAndTheFileComesAllTheSame) {
    const std::string url = server.Address("/a.png");
    Files().GetFileBytesWithUrl(url, Note());
    Files().RemoveGetFileBytesResponse(url);
    EXPECT_TRUE(Comes([&] { return Files().IsImageDownloaded(url); }));
    EXPECT_EQ(said, "");
    // The answer of IsImageDownloaded rests on the memory cache, so clearing that is enough to
    // make the file unknown again.
    FileMemoryCacheManager::Instance().ClearMemoryCache();
    EXPECT_FALSE(Files().IsImageDownloaded(url));

    auto& downloads = CustomDownloadSubsystem::Instance();
    for (const char* name : {"first", "second", "third"})
        downloads.Download(url, [this, name](bool, const std::string&) { said += name; });
    // After one frame the first of the three has begun. The cancel drops the two that still wait.
    Frame();
    downloads.CancelAllDownloading();
    EXPECT_EQ(Said(), "first") << "it had begun";
}

TEST_F(NetworkFileTest, AnOnlinePictureIsFetchedOnceInARun) {
    // Three by two pixels of four bytes each make 24 bytes.
    const Pixels picture{3, 2, std::vector<std::uint8_t>(24, 255)};
    WriteWhole(content / "server/a.png", picture.ToPng());
    WriteWhole(content / "server/page.png", "<html>");
    // The order matters: the second case finds what the first has loaded, and the third must ask
    // the server again because it is forced. The page arrives whole but can't be read as a
    // picture, so it counts as none, like the file that is missing.
    const struct {
        const char *name, *shown;
        bool isForced;
        std::size_t requests;
    } cases[] = {{"/a.png", "3 x 2", false, 1},
                 {"/a.png", "3 x 2", false, 0},
                 {"/a.png", "3 x 2", true, 1},
                 {"/page.png", "none", false, 1},
                 {"/lost.png", "none", false, 1}};
    const auto show = [this](const std::shared_ptr<const Sprite>& sprite) {
        said = sprite ? fmt::format("{} x {}", sprite->size.x, sprite->size.y) : "none";
    };
    for (const auto& [name, shown, isForced, requests] : cases) {
        OnlineImgManager::Instance().LoadImage(server.Address(name), show, isForced);
        EXPECT_EQ(Said(), shown) << name;
        EXPECT_EQ(server.Requests().size(), requests) << name;
    }
    Forgive(testing::HasSubstr("StatusCode = 404"));
}

// A list of pictures must not take the whole line.
TEST_F(NetworkFileTest, OnlyAFewPlainAddressesAreFetchedAtATime) {
    auto& downloads = CustomDownloadSubsystem::Instance();
    server.SetFault("/missing.png", {.status = 404});
    int good = 0, bad = 0, most = 0;
    const auto count = [&](bool ok, const std::string& body) {
        // The condition picks the counter that is raised. A good answer needs the right body as
        // well.
        ++(ok && body == "a picture" ? good : bad);
        // The text is a mere signal that ends the wait in Said.
        said = "somebody";
    };
    for (int i = 0; i < 9; ++i) downloads.Download(server.Address("/a.png"), count);
    downloads.Download(server.Address("/missing.png"), count);
    // An empty address is answered too, as a failure. Nine good ones, the missing one and this one
    // make the 11 that the loop waits for.
    downloads.Download("", count);
    while (good + bad < 11) {
        Said();
        most = std::max(most, downloads.CurrentDownloadCount());
    }
    EXPECT_EQ(good, 9);
    EXPECT_LE(most, CustomDownloadSubsystem::MaxDownloadCount);
    EXPECT_EQ(Errors(),
              "Unexpected response from server: " + server.Address("/missing.png") + ", StatusCode = 404");
}

}  // namespace
