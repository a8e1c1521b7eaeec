/*
 * Keeps pictures from the network as files in "room_img" and decodes them on request. LoadImage
 * tries the file noted in _onlineImgs_; failing that, DownloadImage writes a file, notes it, and
 * LocalLoad reads it back. The map starts empty in each run, so older files aren't used before
 * they are fetched again. Textures aren't kept: each request decodes anew.
 */
#include "assets/spare/OnlineImgManager.h"

#include <filesystem>
#include <fstream>

#include "assets/ForeignPicture.h"
#include "assets/formats/AssetUtils.h"
#include "assets/spare/CustomDownloadSubsystem.h"
#include "engine/data/FileReader.h"
#include "engine/draw/Sprite.h"
#include "engine/system/Program.h"
#include "util/DebugUtil.h"

namespace {

std::filesystem::path FileOf(const std::string& url) {
    // The name follows from the address alone, so fetching again replaces the same file.
    return Program::Started().data / "room_img" / AssetUtils::CreateMD5(url);
}

}  // namespace

void OnlineImgManager::LoadImage(const std::string& url, Answer callback, bool forceUpdateCache) {
    // A noted file that can't be decoded counts as unknown, and the picture is fetched again.
    if (auto known = forceUpdateCache ? nullptr : LocalLoad(url)) return callback(known);
    DownloadImage(url, [this, url, callback = std::move(callback)](bool ok) {
        callback(ok ? LocalLoad(url) : nullptr);
    });
}

void OnlineImgManager::LoadImage(const std::string& url, SpriteAnswer callback, bool forceUpdateCache) {
    // The type Answer leads the call below to the overload for textures and not back to this one.
    const Answer answered = [callback = std::move(callback)](const std::shared_ptr<Texture>& texture) {
        callback(texture ? std::make_shared<const Sprite>(Sprite::Whole(texture)) : nullptr);
    };
    LoadImage(url, answered, forceUpdateCache);
}

void OnlineImgManager::DownloadImage(const std::string& url, std::function<void(bool)> callback) {
    const auto keep = [this, url](const std::string& body) {
        const auto path = FileOf(url);
        std::error_code error;
        std::filesystem::create_directories(path.parent_path(), error);
        // The flush brings out write errors that buffering would hide, so just files written in
        // full are noted. The stream is closed at the end of this condition, before anybody reads
        // the file.
        if (!(std::ofstream(path, std::ios::binary) << body).flush()) return false;
        _onlineImgs_[url] = path.string();
        DebugUtil::Log("file saved, url = {0}, file = {1}", url, path.string());
        return true;
    };
    CustomDownloadSubsystem::Instance().Download(url, [=](bool ok, const std::string& body) {
        const bool isKept = ok && keep(body);
        if (callback) callback(isKept);
    });
}

std::shared_ptr<Texture> OnlineImgManager::LocalLoad(const std::string& url) const {
    const auto known = _onlineImgs_.find(url);
    if (known == _onlineImgs_.end()) return nullptr;
    return ForeignPicture::Decode(FileReader::Read(known->second).value_or(""));
}
