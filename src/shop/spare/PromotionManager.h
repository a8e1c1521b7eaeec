#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/data/Fields.h"
#include "framework/Manager.h"

class Texture;

// Shows the player other games of the makers, each so many times, with a pause in between. Nobody has named
// any yet, so nothing is shown.
class PromotionManager : public Manager<PromotionManager> {
public:
    struct PromotionApp {
        int priority = 0;
        std::string appName, appId;
        std::string iconURL, url;  // Its picture, and its page in the store.
        std::vector<int> platforms;
        int minLevel = 0;
        FIELDS(PromotionApp, priority, appName, appId, iconURL, url, platforms, minLevel)
    };

    // Takes the games from a server's answer, and begins to fetch their pictures.
    void LoadConfig(const std::string& json);

    bool IsHavePromotionCanPop(bool ignoreCD) const { return !Ready(ignoreCD).empty(); }
    // Shows one, if it can be another than the last time; false when there is none. `ignoreCD` shows it
    // whenever it was last seen, and doesn't count.
    bool TryPopPromotion(bool ignoreCD);
    // Opens its page in the store; false when the player has it already.
    static bool TryPlayPormotionApp(const PromotionApp& app);
    std::shared_ptr<Texture> PictureOf(const PromotionApp& app) const;

private:
    void CheckDownloadImage();
    std::vector<const PromotionApp*> Ready(bool ignoreCD) const;
    bool IsPromotionEnabled(const PromotionApp& app, bool ignoreCD) const;
    static void AddPromotionWatchCount(const std::string& appName);

    std::vector<PromotionApp> promotionApps_;  // The most important first.
    std::int64_t CoolDownTime_ = 0;            // Milliseconds.
    int MaxPopTimes_ = 0;
    std::map<std::string, std::shared_ptr<Texture>> promotionTextures_;  // By the game's name,
    std::map<std::string, int> attempts_;                                // like these.
};
