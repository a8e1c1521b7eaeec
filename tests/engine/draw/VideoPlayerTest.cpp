/*
 * Follows a video player through the events it tells of. The listeners append a word each to told,
 * and Told runs frames of 0.1 seconds, then returns the words and empties them. An event is thus
 * expected in the frames after a call, not in the call itself.
 */
#include "engine/draw/VideoPlayer.h"

#include "support/World.h"

namespace {

class VideoPlayerTest : public WorldTest {
protected:
    VideoPlayerTest() {
        // The film ends within 31 frames, 3.1 seconds, so its length comes from "Film" and not
        // from "Other".
        files["Rain"] = R"({"states": {"Film": {"length": 2}, "Other": {"length": 9}}})";
        player.screen = &player.Owner();
        player.video = "Rain";
        player.prepared.Add([this] { told += "prepared "; });
        player.started.Add([this] { told += "started "; });
        player.ended.Add([this] { told += "ended "; });
        player.failed.Add([this](const std::string&) { told += "failed "; });
    }
    std::string Told(int frames = 3) {
        for (int frame = 0; frame < frames; ++frame) Frame(0.1);
        return std::exchange(told, {});
    }

    VideoPlayer& player = SceneObject::Make("Player").Add<VideoPlayer>();
    std::string told;
};

TEST_F(VideoPlayerTest, PlaysItsFilmToTheEnd) {
    player.Prepare();
    EXPECT_EQ(told, "");
    EXPECT_EQ(Told(), "prepared ");
    // The prepared picture exists but stays hidden until the film plays.
    EXPECT_FALSE(player.Owner().Child(0).IsActive());

    player.Play();
    EXPECT_EQ(Told(11), "started ");
    EXPECT_NEAR(player.Time(), 1, 0.11f);
    EXPECT_EQ(Told(20), "ended ");
    EXPECT_FALSE(player.IsPlaying());
    EXPECT_TRUE(player.Owner().Child(0).IsActive());  // Its last picture.
    player.Stop();
    Frame();
    EXPECT_EQ(player.Owner().ChildCount(), 0u);
}

TEST_F(VideoPlayerTest, StoppedInTimeItSaysNothingMore) {
    player.Prepare();
    // Stopped before the next frame, the preparation is never reported.
    player.Stop();
    EXPECT_EQ(Told(), "");
    player.Prepare();
    Told();
    player.Play();
    player.Stop();
    EXPECT_EQ(Told(30), "");
}

TEST_F(VideoPlayerTest, WhatIsMissingFailsOnceEvenWhenHidden) {
    player.video = "Snow";
    player.Owner().SetActive(false);
    player.Prepare();
    EXPECT_EQ(told, "");
    EXPECT_EQ(Told(), "failed ");
    // A failed video doesn't fail again when played.
    player.Play();
    EXPECT_EQ(Told(), "");
}

}  // namespace
