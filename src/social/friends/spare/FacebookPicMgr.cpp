/*
 * Fetches members' pictures by number and keeps the decoded ones in memory for as long as the
 * manager lives. A known picture is answered within the call, a new one after the download, so
 * callers must cope with both.
 */
#include "social/friends/spare/FacebookPicMgr.h"

#include "assets/ForeignPicture.h"
#include "assets/NetworkFileIOManager.h"
#include "config/ConfigurationController.h"
#include "engine/system/Http.h"
#include "util/DebugUtil.h"

REGISTER_COMPONENT(FacebookPicMgr);

static std::string AddressOf(const std::string& id) {
    std::string address = ConfigurationController::Instance().fbAvatarUrl;
    // The configured address must hold the mark {0}, whose three characters give way to the
    // number; without it the address is empty.
    const std::size_t place = address.find("{0}");
    return place == address.npos ? "" : address.replace(place, 3, Http::Escape(id));
}

void FacebookPicMgr::GetFacebookPic(const std::string& id, Answer callback) {
    if (id.empty() || id == "0") return callback(id, nullptr);
    if (const auto known = mFacebookPicCacheDict_.find(id); known != mFacebookPicCacheDict_.end())
        return callback(id, known->second);
    const auto arrived = [=, this](bool isHere, const NetworkFileIOManager::Data& file, int status) {
        // The bytes are touched only when the download has succeeded.
        const auto picture = isHere ? ForeignPicture::Decode(*file) : nullptr;
        // A failure isn't remembered, so the next request for this number tries the network again.
        if (!picture)
            return DebugUtil::LogWarning("GetPicture() Unexpected response from server, status = {0}",
                                         status);
        mFacebookPicCacheDict_[id] = picture;
        callback(id, picture);
    };
    NetworkFileIOManager::Instance().GetFileBytesWithUrl(AddressOf(id), Bound(this, arrived));
}
