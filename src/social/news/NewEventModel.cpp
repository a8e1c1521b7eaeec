/*
 * Fetches announcements from the server, keeps those meant for this player in a folder on the
 * device, and answers from that folder what can be shown. An answer runs through Take: filter,
 * write the list, delete pictures that it no longer names, start the missing downloads. Questions
 * from outside go through Ready, which reads the list from its file each time and passes on the
 * news whose picture file exists; Decode then weeds out damaged pictures. What the player has seen
 * is kept apart in Preferences, and his wish for quiet today in StorageMain.
 */
#include "social/news/NewEventModel.h"

#include <algorithm>
#include <optional>
#include <set>

#include "assets/ForeignPicture.h"
#include "assets/NetworkFileIOManager.h"
#include "assets/formats/AssetUtils.h"
#include "config/ConfigurationController.h"
#include "config/tables/MainDataConfigManager.h"
#include "engine/data/FileReader.h"
#include "engine/data/FileWriter.h"
#include "engine/data/Json.h"
#include "engine/data/Preferences.h"
#include "engine/system/Program.h"
#include "network/APIManager.h"
#include "network/DeviceHelper.h"
#include "network/account/AccountManager.h"
#include "plugins/QuorraNativeBridge.h"
#include "protocol/error_code.pb.h"
#include "protocol/others.pb.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageCommon.h"
#include "storage/records/StorageMain.h"
#include "tilegame/progression/InGameLevelSubSystem.h"
#include "ui/Global.h"
#include "util/CommonUtils.h"
#include "util/DebugUtil.h"
#include "util/formats/ColumnText.h"

using namespace QuorraKit::Network::API::Protocol;

namespace {

REGISTER_COMPONENT(NewEventModel);

constexpr const char* seenNews = "SeenAnnouncements";

std::filesystem::path Folder() { return Program::Started().data / "Announcement"; }
std::filesystem::path List() { return Folder() / "announcement.txt"; }
// By its address: news that get another picture get another file.
std::filesystem::path Picture(const AnnouncementData& data) {
    // Two announcements with the same address share one file.
    return Folder() / AssetUtils::CreateMD5(data.img_url);
}

// None when the picture is damaged: then it goes, and is fetched anew.
std::shared_ptr<Texture> Decode(const AnnouncementData& data) {
    std::shared_ptr<Texture> picture = ForeignPicture::Decode(FileReader::Read(Picture(data)).value_or(""));
    std::error_code ignored;
    if (!picture) std::filesystem::remove(Picture(data), ignored);
    return picture;
}

// Who an announcement is for. What isn't named doesn't matter.
struct PlayerCondition {
    // The player came between these milliseconds. A last day that never comes may be larger than any whole
    // number.
    std::optional<std::vector<double>> createdTimeRange;
    std::optional<bool> isFacebook, isPaid;
    std::optional<int> platform;
    std::map<std::string, std::string> maxNativeVersion;  // Programs older than this, by platform.
    FIELDS(PlayerCondition, createdTimeRange, isFacebook, isPaid, platform, maxNativeVersion)

    // The first condition that keeps it from the player; none when it is for him.
    const char* Misfit() const {
        const auto player = StorageManager::Instance().GetStorage<StorageCommon>();
        const auto came = double(player->InstalledAt.Get());
        // Both ends count as inside. A list with fewer than two numbers makes at() throw, which
        // GetOpenState takes as a no.
        if (createdTimeRange && (came < createdTimeRange->at(0) || came > createdTimeRange->at(1)))
            return "createdTimeRange";
        if (isFacebook && *isFacebook != AccountManager::Instance().HasBindFacebook()) return "isFacebook";
        if (isPaid && *isPaid != (player->RevenueUSDCents != 0)) return "isPaid";
        if (platform && *platform != DeviceHelper::GetPlatform()) return "platform";
        const auto version = maxNativeVersion.find(std::to_string(DeviceHelper::GetPlatform()));
        // With 120 named for this platform, version 119 still fits and 120 doesn't. A platform
        // that isn't named has no limit.
        const bool isTooNew = version != maxNativeVersion.end() &&
                              QuorraNativeBridge::AndroidVersionCode() >= ReadNumber(version->second);
        return isTooNew ? "maxNativeVersion" : nullptr;
    }
};

// The last word of an address that begins so: "com.maker.game" in
// "https://store.com.au/app?id=com.maker.game&from=us".
std::string_view LastWord(std::string_view address, std::string_view beginning) {
    constexpr std::string_view letters = "abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ0123456789._-";
    std::string_view last;
    // Each turn cuts a word off the front, together with the sign that ends it. In the example the
    // words are https, store.com.au, app, id, com.maker.game, from and us, with empty ones between
    // signs that touch; just one of them begins with "com.".
    while (!address.empty()) {
        const std::string_view word = address.substr(0, address.find_first_not_of(letters));
        if (word.starts_with(beginning)) last = word;
        // The last word has no sign behind it, so the cut is limited to what is left.
        address.remove_prefix(std::min(word.size() + 1, address.size()));
    }
    return last;
}

// HasNews and HasCurAnnouncements ask this before they touch the files. Fetching doesn't ask, so
// news may already lie on the device when the player reaches the level.
bool MaySeeNews() {
    return ConfigurationController::Instance().HasAPIServer() &&
           InGameLevelSubSystem::Instance().GetPassedLevelCount() >=
               MainDataConfigManager::Instance().GlobalConfig().AnouncementUnlockLevel;
}

}  // namespace

// ---- What the server has ----

void NewEventModel::GetUpdateInfo() {
    if (!APIManager::Instance().CanReachServer()) return;
    // A failure leaves the list on the device as it was, and the player goes on seeing the news of
    // an earlier answer.
    const auto failed = [](ErrorCode code, const std::string& reason, const SListAnnouncements*) {
        DebugUtil::LogWarning("New Event: {0} {1}", ErrorCode_Name(code), reason);
    };
    APIManager::Instance().Send<CListAnnouncements, SListAnnouncements>({}, Bound(this, &NewEventModel::Take),
                                                                        failed);
}

void NewEventModel::Take(const SListAnnouncements& answer) {
    std::vector<AnnouncementData> kept;
    if (answer.announcement().empty()) DebugUtil::Log("New Event: the server has no announcements");
    for (const Announcement& found : answer.announcement()) {
        if (found.img_url().empty() || found.announcement_id().empty()) {
            DebugUtil::LogWarning("announcement {0} has no image url, or no name", found.announcement_id());
            continue;
        }
        if (!GetOpenState(found)) continue;
        AnnouncementData& data = kept.emplace_back();
        data.id = found.announcement_id();
        data.img_url = found.img_url();
        data.jump_url = found.link();
        data.title = {found.locale_msg_titles().begin(), found.locale_msg_titles().end()};
        // An English title in the server's map stays as it is; msg_title fills in where the map
        // has none. The text below goes the same way.
        data.title.emplace("en", found.msg_title());
        data.content = {found.locale_msg_infos().begin(), found.locale_msg_infos().end()};
        data.content.emplace("en", found.msg_text());
    }
    // The order matters: Ready reads back the file that Keep writes. An answer without news passes
    // through here too, and clears away the old list and its pictures.
    Keep(kept);
    DeleteOldPictures(kept);
    Ready();  // Fetches the pictures that are missing.
}

bool NewEventModel::GetOpenState(const Announcement& data) {
    const auto now = std::uint64_t(CommonUtils::GetUTCTime());
    if (now < data.start_time() || now > data.end_time()) {
        DebugUtil::Log("announcement {0} not in open time", data.announcement_id());
        return false;
    }
    if (data.player_condition().empty()) return true;
    // Misfit may throw as well as Read. Conditions that can't be understood keep the announcement
    // from the player.
    try {
        const char* misfit = Json::Read<PlayerCondition>(data.player_condition()).Misfit();
        if (misfit)
            DebugUtil::Log("announcement {0} isn't for this player: {1}", data.announcement_id(), misfit);
        return !misfit;
    } catch (const std::exception& error) {
        DebugUtil::LogWarning("announcement {0}: {1}", data.announcement_id(), error.what());
        return false;
    }
}

// ---- What the device has ----

std::vector<AnnouncementData> NewEventModel::Kept() {
    try {
        // No file means no news. A damaged one is logged and counts as no news, too, until Keep
        // replaces it.
        const auto text = FileReader::Read(List());
        return text ? Json::Read<std::vector<AnnouncementData>>(*text) : std::vector<AnnouncementData>();
    } catch (const JsonError& error) {
        DebugUtil::LogWarning("{0}: {1}", List().string(), error.what());
        return {};
    }
}

void NewEventModel::Keep(const std::vector<AnnouncementData>& kept) {
    try {
        // No file stands for an empty list, as Kept reads it.
        if (kept.empty())
            std::filesystem::remove(List());
        else
            FileWriter::Replace(List(), Json::Write(kept) + "\n");
    } catch (const std::filesystem::filesystem_error& error) {
        DebugUtil::LogError("{0}", error.what());
    }
}

// Deletes the pictures of news that have ended.
void NewEventModel::DeleteOldPictures(const std::vector<AnnouncementData>& kept) {
    // The list lies in the same folder, and would be deleted with the old pictures if it weren't
    // named here.
    std::set<std::filesystem::path> wanted{List()};
    for (const AnnouncementData& data : kept) wanted.insert(Picture(data));
    std::error_code ignored;
    for (const auto& entry : std::filesystem::directory_iterator(Folder(), ignored))
        if (!wanted.contains(entry.path())) std::filesystem::remove(entry.path(), ignored);
}

std::vector<AnnouncementData> NewEventModel::Ready() {
    std::vector<AnnouncementData> ready;
    // A missing picture is asked for at each call, so a download that failed gets another chance.
    // Its announcement is left out of this result, and can appear in a later one once the file is
    // there.
    for (const AnnouncementData& data : Kept()) {
        if (std::filesystem::exists(Picture(data)))
            ready.push_back(data);
        else
            LoadImage(data);
    }
    return ready;
}

void NewEventModel::LoadImage(const AnnouncementData& data) {
    DebugUtil::Log("Try download announcement {0}'s img", data.id);
    // Holds a copy of data, as the list in Ready may be gone when the answer comes.
    const auto arrived = [data](bool isHere, const NetworkFileIOManager::Data& file, int) {
        // Decoded here just as a test: what can't be shown isn't written, and the missing file
        // makes Ready ask again.
        if (!isHere || !ForeignPicture::Decode(*file))
            return DebugUtil::LogWarning("the picture of announcement {0} can't be had", data.id);
        try {
            FileWriter::Replace(Picture(data), *file);
        } catch (const std::filesystem::filesystem_error& error) {
            DebugUtil::LogError("{0}", error.what());
        }
    };
    NetworkFileIOManager::Instance().GetFileBytesWithUrl(data.img_url, arrived);
}

std::vector<AnnouncementData> NewEventModel::GetCurAnnouncements() {
    std::vector<AnnouncementData> current = Ready();
    // Decode deletes a damaged file, so the announcement drops out here, and the next call of
    // Ready asks for its picture again.
    for (AnnouncementData& data : current) data.img_tex = Decode(data);
    std::erase_if(current, [](const AnnouncementData& data) { return !data.img_tex; });
    return current;
}

// Decoding takes time, and one picture that can be shown is enough to know.
bool NewEventModel::HasCurAnnouncements() {
    return MaySeeNews() &&
           std::ranges::any_of(Ready(), [](const AnnouncementData& data) { return bool(Decode(data)); });
}

// ---- What the player has seen ----

bool NewEventModel::HasNews() {
    if (!MaySeeNews() || !IsCanShow()) return false;
    const std::vector<std::string> seen = ReadParts(Preferences::GetText(seenNews), '\n');
    return std::ranges::any_of(Ready(), [&](const AnnouncementData& data) {
        // The id is tested first, so Decode isn't run for what the player has already seen.
        return !std::ranges::count(seen, data.id) && Decode(data);
    });
}

void NewEventModel::NoteSeen(const std::vector<AnnouncementData>& seen) {
    // Replaces the earlier note rather than adding to it: ids that aren't among these drop out. An
    // empty list leaves the note alone.
    std::string ids;
    for (const AnnouncementData& data : seen) ids += (ids.empty() ? "" : "\n") + data.id;
    if (!ids.empty()) Preferences::SetText(seenNews, ids);
}

bool NewEventModel::IsCanShow() {
    return !CommonUtils::IsToday(
        StorageManager::Instance().GetStorage<StorageMain>()->LastRecordAnnouncementPopTime);
}

void NewEventModel::SetNotShowToday(bool notshow) {
    // Turning it off writes 0 over a moment noted earlier, so a choice made the same day can be
    // taken back.
    StorageManager::Instance().GetStorage<StorageMain>()->LastRecordAnnouncementPopTime =
        notshow ? CommonUtils::GetCurTime() : 0;
}

// ---- Links ----

bool NewEventModel::MayOpen(const std::string& link) {
    // A link without the sign passes. One with it has to name the same program as ownPage, by the
    // last word that begins with name: if that is com.maker.game, a link to com.other.game is held
    // back. When ownPage has no such word, each link with the sign is.
    const auto leadsElsewhere = [&](const char* sign, const char* name, const std::string& ownPage) {
        const std::string_view own = LastWord(ownPage, name);
        if (link.find(sign) == link.npos || (!own.empty() && LastWord(link, name) == own)) return false;
        DebugUtil::Log("{0} leads to another program than {1}", link, own);
        return true;
    };
    const std::string& ownInAppStore = MainDataConfigManager::Instance().GlobalConfig().appstore_url;
    return !link.empty() && !leadsElsewhere("com.", "com.", Global::StorePage()) &&
           !leadsElsewhere("apps.apple.com", "id", ownInAppStore);
}
