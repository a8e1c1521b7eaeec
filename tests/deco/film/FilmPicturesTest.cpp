#include <gtest/gtest.h>

#include "deco/film/CGVideoManager.h"
#include "support/Gallery.h"

namespace {

// The film of moving day, second by second.
Routine Watch() {
    const auto isPlaying = [] { return CGVideoManager::Instance().IsVideoPlaying(); };
    co_await Until(isPlaying);
    co_await Seconds(0.5f);
    for (int second = 0; isPlaying(); ++second) {
        Gallery::Take("film " + std::to_string(100 + second).substr(1));
        co_await Seconds(1);
    }
}

TEST(FilmPictures, AreTaken) { Gallery::Visit("tap AgreeButton\ntap ButtonGroup/PlayButton\n", Watch); }

}  // namespace
