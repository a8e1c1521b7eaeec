/*
 * Publishes a folder over HTTP and checks who gets an answer: Host, and Origin where one is given,
 * must name this machine, and the path must stay inside the folder. The lambda ask sets both
 * headers freely and returns nothing but the status.
 */
#include "gameserver/ResourceServer.h"

#include <gtest/gtest.h>
#include <unistd.h>

#include <optional>

#include "engine/system/Http.h"
#include "support/PackedWorld.h"

namespace {

using ResourceServerTest = WorldTest;

TEST_F(ResourceServerTest, HandsOutItsFolderToThisMachineOnly) {
    const std::filesystem::path folder = testing::TempDir() + "published" + std::to_string(getpid());
    WriteWhole(folder / "files/a/file", "public");
    // Lies beside the published folder, so a path that climbs out would find a real file, and a
    // 404 means more than a missing one.
    WriteWhole(folder / "secret", "secret");
    const ResourceServer server(folder / "files");
    const auto ask = [&](const std::string& path, const std::string& host, const std::string& page = "",
                         std::optional<std::string> post = {}) {
        std::optional<Http::Answer> answer;
        Http::Send({.url = server.Address(path),
                    .headers = {"Host: " + host, "Origin: " + page},
                    .post = std::move(post)},
                   [&](const Http::Answer& web) { answer = web; });
        EXPECT_TRUE(Comes([&] { return answer.has_value(); }));
        return answer->status;
    };
    EXPECT_EQ(ask("/a/file", "127.0.0.1:80"), 200);
    EXPECT_EQ(ask("/a/file", "localhost"), 200);
    EXPECT_EQ(ask("/a/file", "example.org"), 403) << "a page on the web asks through the player's browser";
    EXPECT_EQ(ask("/a/file", "localhost", "https://example.org", "news"), 403) << "or sends something";
    EXPECT_EQ(ask("/a/file", "localhost", "http://localhost", "news"), 200) << "its own page";
    // One byte more than 16 << 20 = 16777216.
    EXPECT_EQ(ask("/a/file", "localhost", "", std::string((16 << 20) + 1, '+')), 413);
    // Tries an absolute path, encoded dots, encoded slashes, a backslash and an encoded slash in
    // front of an absolute path. Each of them would end at the file beside the folder.
    for (const std::string& path : {"/" + (folder / "secret").string(), std::string("/%2e%2e/secret"),
                                    std::string("/a/..%2f..%2fsecret"), std::string("/..%5csecret"),
                                    std::string("/%2f") + (folder / "secret").string().substr(1)})
        EXPECT_EQ(ask(path, "localhost"), 404) << path;
    std::filesystem::remove_all(folder);
}

}  // namespace
