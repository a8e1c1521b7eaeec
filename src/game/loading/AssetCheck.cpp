/*
 * Checks the game's asset bundles in one long run and writes its course into a text on screen.
 * Check fetches the server's version file, copies and examines the bundles that come with the
 * game, downloads and examines those of the server, and prints the verdict. The stages are
 * routines awaited in turn, and they share remoteVersion_, opened_, downloaded_ and fail_. A fault
 * is logged and remembered by Fail without stopping the run, so one pass can list many.
 */
#include "game/loading/AssetCheck.h"

#include <fmt/format.h>

#include <filesystem>

#include "assets/DownloadInfo.h"
#include "assets/DownloadManager.h"
#include "assets/FilePathTools.h"
#include "assets/ResourcesManager.h"
#include "assets/VersionManager.h"
#include "assets/formats/AssetUtils.h"
#include "config/tables/formats/TableReader.h"
#include "core/events/EventManager.h"
#include "core/events/SDKEvents.h"
#include "engine/data/Bundle.h"
#include "engine/draw/PictureFile.h"
#include "engine/objects/Scenes.h"
#include "engine/objects/TemplateReader.h"
#include "engine/system/Sound.h"
#include "ui/UIManager.h"

namespace {

REGISTER_COMPONENT(AssetCheck);

// The part runs from 0 to 1: 3 of 8 is 0.375 and reads as 37.5%.
std::string Progress(const std::string& caption, double part) {
    return fmt::format("{} progress：{:.1f}%", caption, part * 100);
}

// "configs/home.ab" holds what lies in "configs/home/".
std::string FolderOf(const std::string& bundleKey) {
    // A key without ".ab" is kept whole, since substr then takes everything.
    return bundleKey.substr(0, bundleKey.rfind(".ab")) + "/";
}

bool IsBrokenPicture(const std::string& ending, const std::string& file) {
    // A width of 0 is the sign that decoding failed. Files with other endings aren't decoded.
    const bool isPicture = ending == ".webp" || ending == ".png" || ending == ".jpg";
    return isPicture && PictureFile::Decode(file).width == 0;
}

// For a table that nobody reads as a whole: it has to be a table all the same.
struct AnyRecord {
    int none = 0;
    FIELDS(AnyRecord, none)
};

}  // namespace

void AssetCheck::CheckStart() {
    EventManager::Instance().Trigger<AssetCheckClearEvent>().Trigger();
    UIManager::Instance().CloseAllWindows();
    ResourcesManager::Instance().Clear();
    Scenes::Load("AssetCheck");
}

// Without the server's version file nothing is touched: the player's bundles would be gone for no result.
Routine AssetCheck::Check() {
    co_await InitVersion();
    if (remoteVersion_) {
        co_await CheckInitPackage();
        co_await DownLoadAllAsset();
        co_await CheckAllAsset();
    }
    // Reached without a version file too, so the log ends with a verdict either way.
    Result();
}

Routine AssetCheck::InitVersion() {
    auto& manager = VersionManager::Instance();
    const std::string address = VersionManager::RemoteVersionFileAddress();
    // Shared with the callback, which can therefore still write its answer if this routine is gone
    // by then.
    const auto answer = std::make_shared<std::optional<VersionManager::Response>>();
    manager.RequestVersionFile(address, [answer](const auto& response) { *answer = response; });
    co_await Until([answer] { return answer->has_value(); });

    const VersionManager::Response& response = **answer;
    // Status 0 counts as no answer at all, and is told apart from an answer with a bad status.
    if (response.status == 0) {
        Fail("Response null. Server unreachable? Try again later. " + address);
    } else if (!response.IsGood()) {
        Fail(fmt::format("Unexpected response from server: {}, StatusCode = {}", address, response.status));
    } else if (!manager.TakeRemoteVersionFile(address, response)) {
        Fail("not a version file : " + address);
    } else {
        // This is what lets Check go on; the failures above leave it empty.
        remoteVersion_ = *manager.GetRemoteVersion();
        Log("init version done");
    }
}

// ---- The bundles that come with the game ----

Routine AssetCheck::CheckInitPackage() {
    // Downloads are stopped first, since one that finished after Uninstall could put a bundle
    // back.
    DownloadManager::Instance().AbortAllDownloadTask();
    VersionManager::Instance().Uninstall();
    Log("clean initpackage done");
    const std::vector<std::string> bundleKeys = VersionManager::InitialPacket();
    co_await ForEach(bundleKeys, &AssetCheck::Copy, "copy");
    Log("copy initpackage done");
    co_await CheckAsset(bundleKeys);
    Log("check initpackage done");
}

void AssetCheck::Copy(const std::string& bundleKey) {
    const std::string source = FilePathTools::streamingAssetsPath_Platform() + "/" + bundleKey;
    const std::string copy = FilePathTools::GetBundleLoadPath(bundleKey);
    try {
        FilePathTools::CopyFile(source, copy);
    } catch (const std::filesystem::filesystem_error&) {
        return Fail("can not copy file : " + source);
    }
    // The copy is hashed, so a wrong source and a damaged copy both show here.
    if (!AssetUtils::HasMd5(copy, VersionManager::Instance().GetAssetBundleInfo(bundleKey).Md5))
        Fail(source + " md5 not equal version record");
}

// ---- Those of the resource server ----

Routine AssetCheck::DownLoadAllAsset() {
    // Keyed by bundle, so one that is listed in two groups is downloaded once, with the Md5 of the
    // later group. The wait below counts against this map.
    OrderedMap<std::string> files;
    for (const auto& [name, group] : remoteVersion_->ResGroups)
        for (const auto& [key, info] : group.AssetBundles) files[key] = info.Md5;
    for (const auto& [key, md5] : files)
        DownloadManager::Instance().DownloadInSeconds(key, md5, Bound(this, &AssetCheck::OnDownloaded));

    Log(Progress("download", 0));
    // Failed downloads count as well, so the wait ends once each has reported. With no files the
    // loop is skipped, and nothing is divided by zero.
    while (downloaded_ < files.size()) {
        Log(Progress("download", double(downloaded_) / double(files.size())), true);
        co_await NextFrame();
    }
    Log(Progress("download", 1), true);
    Log("download all asset done");
}

void AssetCheck::OnDownloaded(const DownloadInfo& info) {
    ++downloaded_;
    if (info.result != DownloadResult::Success) Fail("can not download : " + info.url);
}

Routine AssetCheck::CheckAllAsset() {
    co_await CheckAsset(remoteVersion_->GetAllBundles());
    Log("check all asset done");
}

// ---- What is in them ----

Routine AssetCheck::CheckAsset(std::vector<std::string> bundleKeys) {
    // Each pass goes through all the keys before the next begins, so the bundles that could be
    // opened are open together while their contents are examined.
    co_await ForEach(bundleKeys, &AssetCheck::Open, "load bundle");
    co_await ForEach(bundleKeys, &AssetCheck::CheckAssets, "Object");
    co_await ForEach(bundleKeys, &AssetCheck::Unload, "unload bundle");
}

void AssetCheck::Open(const std::string& bundleKey) {
    if (auto bundle = Bundle::Open(FilePathTools::GetBundleLoadPath(bundleKey)))
        opened_[bundleKey] = std::move(bundle);
    else
        Fail("can not load bundle file : " + bundleKey);
}

void AssetCheck::CheckAssets(const std::string& bundleKey) {
    const auto bundle = opened_.find(bundleKey);
    // Open has already reported a bundle that is absent here.
    if (bundle == opened_.end()) return;
    constexpr std::string_view templateEnding = ".template.json";
    // Templates, tables, sounds and pictures are examined; files with other endings pass without a
    // look.
    for (const auto& [name, bytes] : bundle->second->Files()) {
        const std::string ending = FilePathTools::GetFileExtension(name);
        // Has to be asked before ".json", as a template's name ends in that too and would be read
        // as a table.
        if (name.ends_with(templateEnding))
            CheckTemplate(bundleKey, name.substr(0, name.size() - templateEnding.size()));
        else if (ending == ".json")
            CheckTable(bundleKey, name, bytes);
        else if (ending == ".ogg" ? !Sounds::IsClip(bytes) : IsBrokenPicture(ending, bytes))
            FailToLoad(bundleKey, name);
    }
}

// It may come from a newer game, with components that this one doesn't have.
void AssetCheck::CheckTemplate(const std::string& bundleKey, const std::string& name) {
    const auto read = [](const std::string& path) { return Resources::Read(path, ResourceKind::Template); };
    // An unknown component is a fault, but the reading goes on, so several can be reported for one
    // template.
    const auto take = [&](const ComponentText& component, std::vector<JsonFault>&) {
        if (!ComponentType::Find(component.className))
            Fail(fmt::format("{} prefab exist null component in bundle ：{}", name, bundleKey));
    };
    const auto report = [&](const std::string& path, const JsonFault& fault) {
        Fail(path + ": " + fault.Text());
    };
    // "Main.template.json" in "configs/home.ab" is read as "configs/home/Main".
    if (!TemplateReader(read, take, report).Read(FolderOf(bundleKey) + name)) FailToLoad(bundleKey, name);
}

// Of a table with faulty rows players get the others.
void AssetCheck::CheckTable(const std::string& bundleKey, const std::string& name, const std::string& text) {
    const std::string path = FolderOf(bundleKey) + name.substr(0, name.rfind('.'));
    try {
        std::vector<JsonFault> ignored;
        // This read just proves that the text is a table, and the row faults it gathers are
        // dropped. Those shown come from FaultsAt, as warnings, which leave fail_ as it is.
        Json::Read<AnyRecord>(text, {.faults = &ignored});
        for (const std::string& fault : Tables::FaultsAt(path, text, {})) Warning(path + ": " + fault);
    } catch (const JsonError&) {
        FailToLoad(bundleKey, name);
    }
}

void AssetCheck::FailToLoad(const std::string& bundleKey, const std::string& name) {
    Fail(fmt::format("null in bundle load : {}, {}", bundleKey, name));
}

// The keys are taken by value, because the routine outlives the call that starts it and needs them
// after each wait.
Routine AssetCheck::ForEach(std::vector<std::string> bundleKeys, Step step, std::string caption) {
    Log(Progress(caption, 0));
    for (std::size_t i = 0; i < bundleKeys.size(); ++i) {
        (this->*step)(bundleKeys[i]);
        Log(Progress(caption, double(i + 1) / double(bundleKeys.size())), true);
        // One bundle a frame, so that the progress can be seen between the steps.
        co_await NextFrame();
    }
    // For an empty list this is what brings the progress to 100%.
    Log(Progress(caption, 1), true);
}

// ---- The log ----

void AssetCheck::Log(const std::string& value, bool refreshEndLine) {
    // A refreshed line replaces the last one if that was refreshed too. After a plain "0.0%", a
    // refreshed "50.0%" is added below it, and "100.0%" then cuts the text back to lastIndex_ and
    // takes its place. A fault logged in between is plain, so it stays, and the progress goes on
    // in a new line.
    if (refreshEndLine && lastRefreshEndLine_) logValue_.resize(lastIndex_);
    lastRefreshEndLine_ = refreshEndLine;
    lastIndex_ = logValue_.size();
    logValue_ += value + "\n";
    text->text = logValue_;
    Start(Bottom());
}

void AssetCheck::Fail(const std::string& value) {
    // Nothing here sets it back, so one fault decides the verdict.
    fail_ = true;
    Log("<color=#880000FF>" + value + "</color>");
}

void AssetCheck::Warning(const std::string& value) { Log("<color=#CCCC00FF>" + value + "</color>"); }

void AssetCheck::Result() {
    Log(fail_ ? "<color=#880000FF>fail!!!</color>" : "<color=#00FF00FF>success!!!</color>");
}

Routine AssetCheck::Bottom() {
    // The text was changed during this frame; the wait lets it be laid out before the view moves
    // to its lower end.
    co_await EndOfFrame();
    scrollControl->SetNormalized({0, 0});
}
