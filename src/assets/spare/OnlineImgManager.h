#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>

#include "framework/Singleton.h"

class Texture;
struct Sprite;

// Pictures from the network, by their address. Each is kept as a file, and fetched anew once in every run.
class OnlineImgManager : public Singleton<OnlineImgManager> {
public:
    using Answer = std::function<void(const std::shared_ptr<Texture>& texture)>;

    // Answers once, with none when the picture can't be had. It comes from the device if it was fetched in
    // this run, unless a fresh one is asked for.
    void LoadImage(const std::string& url, Answer callback, bool forceUpdateCache = false);
    using SpriteAnswer = std::function<void(const std::shared_ptr<const Sprite>& sprite)>;
    void LoadImage(const std::string& url, SpriteAnswer callback, bool forceUpdateCache = false);
    // Fetches the file only.
    void DownloadImage(const std::string& url, std::function<void(bool ok)> callback);

private:
    friend class Singleton<OnlineImgManager>;
    std::shared_ptr<Texture> LocalLoad(const std::string& url) const;

    std::map<std::string, std::string> _onlineImgs_;  // The files, by address.
};
