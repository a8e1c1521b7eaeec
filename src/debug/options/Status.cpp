// Who plays where, and what he can be told.

#include <fmt/chrono.h>
#include <fmt/format.h>

#include <chrono>
#include <filesystem>

#include "assets/FilePathTools.h"
#include "config/localization/LocalizationManager.h"
#include "core/timers/TimeScheduler.h"
#include "debug/options/DebugOptions.h"
#include "engine/system/Machine.h"
#include "plugins/QuorraNativeBridge.h"
#include "scenes/TovelingDataUtils.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageCommon.h"
#include "ui/UIInterface.h"
#include "ui/UITouchMaskController.h"
#include "util/DebugUtil.h"
#include "util/Utils.h"

namespace {

// Shows who the player and the device are, and holds a few actions that list files, show messages
// or go back to the login. The player's id feeds two sections, as text in one and as a number in
// the other. Without a saved record it is the largest 64-bit value, 18446744073709551615, which
// the number shows as -1 after the cast to int.
std::uint64_t PlayerId() {
    const auto saved = StorageManager::Instance().GetStorage<StorageCommon>();
    return saved ? saved->PlayerId.Get() : std::uint64_t(-1);
}

std::string Device() {
    return fmt::format("ANDROID_ID:{},DEVICEID:{}", QuorraNativeBridge::getAndroidID(),
                       QuorraNativeBridge::getDeivceId());
}

// A text without a translation is shown as it is.
void Tell(const std::string& key) {
    const auto& texts = LocalizationManager::Instance();
    std::string text;
    texts.TryGetLocalizedString(key, text);
    UIInterface::Instance().ShowMsgBox(
        {.content = text, .txtOk = texts.GetLocalizedString("&key.UI_button_ok")});
}

// The folder must come without a slash at its end, because one more character is skipped for the
// separator. With "/data/files", 11 characters long, "/data/files/save/a.json" is cut at 12 and
// listed as "save/a.json".
std::string Describe(const std::string& file, std::size_t folderLength) {
    // File times have a clock of their own, so they are converted to system time first. The cast
    // further down gives them the duration that to_time_t accepts, and localtime shows them in the
    // machine's time zone.
    const auto changed = std::chrono::file_clock::to_sys(std::filesystem::last_write_time(file));
    return fmt::format("file {}: last modifytime:{:%Y-%m-%d %H:%M:%S}: size:{}\n",
                       file.substr(folderLength + 1),
                       fmt::localtime(std::chrono::system_clock::to_time_t(
                           std::chrono::time_point_cast<std::chrono::system_clock::duration>(changed))),
                       std::filesystem::file_size(file));
}

void ListFiles() {
    // Slashes at the end are taken off, as Describe counts on exactly one between the folder and
    // the file.
    std::string folder = FilePathTools::persistentDataPath_Platform();
    while (folder.ends_with('/')) folder.pop_back();
    std::string list;
    for (const std::string& file : FilePathTools::GetFiles(folder))
        if (!file.ends_with(".meta")) list += Describe(file, folder.size());
    // The copy is made before the message below, which tells the player that the list is already
    // on the clipboard.
    Machine::Copy(list);
    DebugUtil::Log(list);
    // This is a finished sentence and not a key, so it relies on untranslated text being shown
    // unchanged.
    Tell("输出完成，并且已复制到剪切版");
}

// Ten taps take it away as well.
void ShowTouchMask() {
    // The timer is not cancelled when taps remove the mask early, so HideMask and the log line
    // still follow.
    UITouchMaskController::ShowMask(10);
    TimeScheduler::Schedule(3, [] {
        UITouchMaskController::HideMask();
        DebugUtil::Log("Hide UITouchMask By Nature");
    });
}

// Both texts have a getter and no setter, so they can be read but not changed.
const DebugOption options[] = {
    {"playerid", "playerid", DebugOption::Text([] { return Utils::PlayerIdToString(PlayerId()); })},
    {"ANDROID_DEVICEINFO", "DeviceInfo", DebugOption::Text(Device)},
    {"DownloadFileInfo", "download下文件信息", ListFiles, DebugOption::Hides},
    {"ShowStorageFullPanel", "磁盘空间满的弹窗", [] { Tell("UI_storage_full_notice_text"); },
     DebugOption::Hides},
    {"PopupUITouchMask", "弹出uimask", ShowTouchMask, DebugOption::Hides},
    {"BackLoginTest", "返回login", [] { TovelingDataUtils::Instance().BackToLogin(); }, DebugOption::Hides},
};
const DebugOptions status("状态或其他 Other", options);

// A table of its own, because each DebugOptions object makes one section from one table.
const DebugOption account[] = {
    {"PlayerId", "PlayerID", DebugOption::Number([] { return int(PlayerId()); })},
};
const DebugOptions accounts("账号信息 Account", account);

}  // namespace
