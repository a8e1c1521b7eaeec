/*
 * Saves downloaded pictures as files and remembers in _onlineImgs_ which address has which file.
 * LoadImage tries that record first, and otherwise downloads, saves and then decodes from the
 * file, so both ways end in LocalLoad.
 */
#include "assets/OnlineImgManager.h"

#include <filesystem>
#include <fstream>

#include "assets/CustomDownloadSubsystem.h"
#include "engine/data/Resources.h"
#include "engine/system/Program.h"
#include "util/DebugUtil.h"
#include "util/Texture2DManager.h"

namespace {

// Where the picture of an address is kept; empty when its name would lead elsewhere.
std::filesystem::path FileOf(const std::string& url) {
    const std::string name = url.substr(url.rfind('/') + 1);
    if (!Resources::IsSafePath(name)) return {};
    return Program::Started().data / "room_img" / name;
}

}  // namespace

void OnlineImgManager::LoadImage(const std::string& url, Answer callback, bool forceUpdateCache) {
    // A forced update skips the kept picture; a null result of LocalLoad leads to a download as
    // well.
    if (auto known = forceUpdateCache ? nullptr : LocalLoad(url)) return callback(known);
    DownloadImage(url, [this, url, callback = std::move(callback)](bool ok) {
        callback(ok ? LocalLoad(url) : nullptr);
    });
}

void OnlineImgManager::DownloadImage(const std::string& url, std::function<void(bool)> callback) {
    const auto keep = [this, url](const std::string& body) {
        const auto path = FileOf(url);
        if (path.empty()) return false;
        std::error_code error;
        std::filesystem::create_directories(path.parent_path(), error);
        // Flushing before the test brings write errors to light, so a file that couldn't be
        // written isn't recorded.
        if (!(std::ofstream(path, std::ios::binary) << body).flush()) return false;
        // LocalLoad goes by this record, not by what lies in the folder.
        _onlineImgs_[url] = path.string();
        DebugUtil::Log("file saved, url = {0}, file = {1}", url, path.string());
        return true;
    };
    CustomDownloadSubsystem::Instance().Download(url, [=](bool ok, const std::string& body) {
        // The body is written only after a good download, and the caller hears true only if saving
        // worked too.
        const bool isKept = ok && keep(body);
        if (callback) callback(isKept);
    });
}

std::shared_ptr<Texture> OnlineImgManager::LocalLoad(const std::string& url) const {
    const auto known = _onlineImgs_.find(url);
    return known == _onlineImgs_.end() ? nullptr : Texture2DManager::Decode(known->second);
}
