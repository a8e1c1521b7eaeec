#include <gtest/gtest.h>

#include "deco/film/CGVideoManager.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageMain.h"
#include "support/Gallery.h"
#include "ui/UIManager.h"

namespace {

// The film of moving day, second by second. It comes by itself once; in the next language it is shown again.
Routine Watch() {
    const auto isPlaying = [] { return CGVideoManager::Instance().IsVideoPlaying(); };
    auto& hasSeen = StorageManager::Instance().GetStorage<StorageMain>()->CommonData.PlayCG;
    if (hasSeen) {
        // Windows would lie over it, and the last one that closes brings the home's own back.
        for (int time = 0; time < 2; ++time) {
            co_await Seconds(1);
            UIManager::Instance().CloseAllWindows();
        }
        hasSeen = false;
        CGVideoManager::Instance().TryStartCG([] {}, [] {});
    }
    co_await Until(isPlaying);
    co_await Seconds(0.5f);
    for (int second = 0; isPlaying(); ++second) {
        Gallery::Take("film " + std::to_string(100 + second).substr(1));
        co_await Seconds(1);
    }
}

TEST(FilmPictures, AreTaken) { Gallery::Visit("tap AgreeButton\ntap ButtonGroup/PlayButton\n", Watch); }

}  // namespace
