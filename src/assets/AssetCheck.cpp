/*
 * Tests the game's bundles from end to end, as a chain of coroutines that each wait for the one
 * before. Check fetches the server's version file, then lets the initial bundles be copied and
 * opened, and after them those which that file lists be downloaded and opened. Work over a list
 * goes through ForEach, which takes one bundle per frame and keeps the log moving. A failing
 * bundle doesn't end the run: Fail writes a line and sets fail_, and Result reads that at the end.
 * The map opened_ carries bundles from the opening pass to the template pass.
 */
#include "assets/AssetCheck.h"

#include <fmt/format.h>

#include <filesystem>

#include "assets/DownloadInfo.h"
#include "assets/DownloadManager.h"
#include "assets/FilePathTools.h"
#include "assets/ResourcesManager.h"
#include "assets/VersionManager.h"
#include "assets/formats/AssetUtils.h"
#include "core/events/EventManager.h"
#include "core/events/SDKEvents.h"
#include "engine/data/Bundle.h"
#include "engine/objects/Scenes.h"
#include "engine/objects/TemplateReader.h"
#include "ui/UIManager.h"

namespace {

REGISTER_COMPONENT(AssetCheck);

// The part is a fraction and not a percentage: "copy" with 0.256 ends in 25.6%.
std::string Progress(const std::string& caption, double part) {
    return fmt::format("{} progress：{:.1f}%", caption, part * 100);
}

}  // namespace

// This is just the way into the scene; none of the checks is started from here.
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
    // Runs without a version file too: each branch of InitVersion that takes no version has called
    // Fail, so the verdict is then a failure.
    Result();
}

Routine AssetCheck::InitVersion() {
    auto& manager = VersionManager::Instance();
    const std::string address = VersionManager::RemoteVersionFileAddress();
    // The callback shares ownership of the answer, so it has somewhere to write even if this
    // routine is gone by then. The optional tells "not answered yet" from an answer with status 0.
    const auto answer = std::make_shared<std::optional<VersionManager::Response>>();
    manager.RequestVersionFile(address, [answer](const auto& response) { *answer = response; });
    co_await Until([answer] { return answer->has_value(); });

    const VersionManager::Response& response = **answer;
    if (response.status == 0) {
        Fail("Response null. Server unreachable? Try again later. " + address);
    } else if (!response.IsGood()) {
        Fail(fmt::format("Unexpected response from server: {}, StatusCode = {}", address, response.status));
    } else if (!manager.TakeRemoteVersionFile(address, response)) {
        Fail("not a version file : " + address);
    } else {
        // There is a version to take here because TakeRemoteVersionFile, called in the condition
        // above, has accepted the answer.
        remoteVersion_ = *manager.GetRemoteVersion();
        Log("init version done");
    }
}

// ---- The bundles that come with the game ----

Routine AssetCheck::CheckInitPackage() {
    // Downloads end first: one that finished later would move its file into the bundle folder in
    // the middle of the copying.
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
    // The copy is hashed and not the source, so a fault in writing shows as well as a wrong
    // source. A copy that failed outright has returned above and gets one line, not two.
    if (AssetUtils::BuildFileMd5(copy) != VersionManager::Instance().GetAssetBundleInfo(bundleKey).Md5)
        Fail(source + " md5 not equal version record");
}

// ---- Those of the resource server ----

Routine AssetCheck::DownLoadAllAsset() {
    // A key that stands in several groups becomes one entry, with the MD5 of the last. The size of
    // this map is also the number of answers to wait for.
    OrderedMap<std::string> files;
    for (const auto& [name, group] : remoteVersion_->ResGroups)
        for (const auto& [key, info] : group.AssetBundles) files[key] = info.Md5;
    for (const auto& [key, md5] : files)
        DownloadManager::Instance().DownloadInSeconds(key, md5, Bound(this, &AssetCheck::OnDownloaded));

    Log(Progress("download", 0));
    // Ends when each request has been answered, whether well or not. With no files the loop is
    // skipped, so the division never sees a zero; with 3 of 12 answered the line says 25.0%.
    while (downloaded_ < files.size()) {
        Log(Progress("download", double(downloaded_) / double(files.size())), true);
        co_await NextFrame();
    }
    Log(Progress("download", 1), true);
    Log("download all asset done");
}

void AssetCheck::OnDownloaded(const DownloadInfo& info) {
    // Failures count too, or the loop in DownLoadAllAsset would wait forever.
    ++downloaded_;
    if (info.result != DownloadResult::Success) Fail("can not download : " + info.url);
}

Routine AssetCheck::CheckAllAsset() {
    co_await CheckAsset(remoteVersion_->GetAllBundles());
    Log("check all asset done");
}

// ---- What is in them ----

Routine AssetCheck::CheckAsset(std::vector<std::string> bundleKeys) {
    // Three passes over the whole list instead of three steps for each bundle: all that can be
    // opened are open before the first template is read, and unloading begins after the last.
    co_await ForEach(bundleKeys, &AssetCheck::Open, "load bundle");
    co_await ForEach(bundleKeys, &AssetCheck::CheckTemplates, "Object");
    co_await ForEach(bundleKeys, &AssetCheck::Unload, "unload bundle");
}

void AssetCheck::Open(const std::string& bundleKey) {
    if (auto bundle = Bundle::Open(FilePathTools::GetBundleLoadPath(bundleKey)))
        opened_[bundleKey] = std::move(bundle);
    else
        Fail("can not load bundle file : " + bundleKey);
}

// A template may come from a newer game, with components that this one doesn't have.
void AssetCheck::CheckTemplates(const std::string& bundleKey) {
    const auto bundle = opened_.find(bundleKey);
    // It couldn't be opened, and Open has reported that already.
    if (bundle == opened_.end()) return;
    std::string name;
    const auto read = [](const std::string& path) { return Resources::Read(path, ResourceKind::Template); };
    // Asks whether the component's class is known, and nothing more. It sees the variable name by
    // reference, so the message names the template that the loop below has reached.
    const auto take = [&](const ComponentText& component, std::vector<JsonFault>&) {
        if (!ComponentType::Find(component.className))
            Fail(fmt::format("{} prefab exist null component in bundle ：{}", name, bundleKey));
    };
    const auto report = [&](const std::string& path, const JsonFault& fault) {
        Fail(path + ": " + fault.Text());
    };
    TemplateReader reader(read, take, report);
    for (const std::string& found : bundle->second->TemplateNames()) {
        name = found;
        // The path is the key without its ending, then the template: "home/room1.ab" and "Bed"
        // give "home/room1/Bed". A key without ".ab" stays whole, since substr then gets npos.
        if (!reader.Read(bundleKey.substr(0, bundleKey.rfind(".ab")) + "/" + name))
            Fail("null in bundle load : " + bundleKey);
    }
}

// List and caption are taken by value, because the coroutine outlives many frames and must not
// depend on what its caller keeps. An empty list runs no step and logs just the first and last
// lines.
Routine AssetCheck::ForEach(std::vector<std::string> bundleKeys, Step step, std::string caption) {
    Log(Progress(caption, 0));
    for (std::size_t i = 0; i < bundleKeys.size(); ++i) {
        (this->*step)(bundleKeys[i]);
        Log(Progress(caption, double(i + 1) / double(bundleKeys.size())), true);
        co_await NextFrame();
    }
    Log(Progress(caption, 1), true);
}

// ---- The log ----

void AssetCheck::Log(const std::string& value, bool refreshEndLine) {
    // A line is replaced only if both it and the new one are refreshing. So the first 0.0% line
    // stays, the next is added below it and then overwritten, and an error logged in between is
    // kept because it clears the flag.
    if (refreshEndLine && lastRefreshEndLine_) logValue_.resize(lastIndex_);
    lastRefreshEndLine_ = refreshEndLine;
    // Taken after the cut, so that it marks where the new line begins.
    lastIndex_ = logValue_.size();
    logValue_ += value + "\n";
    text->text = logValue_;
    Start(Bottom());
}

void AssetCheck::Fail(const std::string& value) {
    fail_ = true;
    Log("<color=#880000FF>" + value + "</color>");
}

void AssetCheck::Result() {
    Log(fail_ ? "<color=#880000FF>fail!!!</color>" : "<color=#00FF00FF>success!!!</color>");
}

Routine AssetCheck::Bottom() {
    // The text has just been set in Log; scrolling waits for the frame's end so that it comes
    // after that change.
    co_await EndOfFrame();
    scrollControl->SetNormalized({0, 0});
}
