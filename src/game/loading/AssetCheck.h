#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "assets/formats/VersionInfo.h"
#include "engine/draw/Label.h"
#include "engine/ui/ScrollView.h"

class Bundle;
struct DownloadInfo;

// Tells those who publish content whether players can use it. On the device itself it installs every bundle
// that comes with the game, fetches every one of the resource server, and looks into all of them. What it
// finds stands in a log on the screen: a red line for each fault, and the verdict at the end.
class AssetCheck : public Component {
public:
    Ref<ScrollView> scrollControl;
    Ref<Label> text;
    FIELDS(AssetCheck, scrollControl, text)

    // Leaves the game for the check. Only a new start of the program leads back.
    static void CheckStart();

    void Started() override { Start(Check()); }

private:
    Routine Check();
    Routine InitVersion();
    Routine CheckInitPackage();
    Routine DownLoadAllAsset();
    Routine CheckAllAsset();
    Routine CheckAsset(std::vector<std::string> bundleKeys);

    // Does something with one bundle after another, one a frame, and shows how far it is.
    using Step = void (AssetCheck::*)(const std::string& bundleKey);
    Routine ForEach(std::vector<std::string> bundleKeys, Step step, std::string caption);
    void Copy(const std::string& bundleKey);
    void Open(const std::string& bundleKey);
    void CheckAssets(const std::string& bundleKey);
    void CheckTemplate(const std::string& bundleKey, const std::string& name);
    void CheckTable(const std::string& bundleKey, const std::string& name, const std::string& text);
    void FailToLoad(const std::string& bundleKey, const std::string& name);
    void Unload(const std::string& bundleKey) { opened_.erase(bundleKey); }
    void OnDownloaded(const DownloadInfo& info);

    // A line that refreshes takes the place of the last one if that did so too.
    void Log(const std::string& value, bool refreshEndLine = false);
    void Fail(const std::string& value);
    void Warning(const std::string& value);  // What players get by with.
    void Result();
    Routine Bottom();

    std::string logValue_;
    std::size_t lastIndex_ = 0;  // Where the last line begins.
    bool lastRefreshEndLine_ = false;
    bool fail_ = false;

    std::optional<VersionInfo> remoteVersion_;  // None when the server didn't give it.
    std::map<std::string, std::shared_ptr<const Bundle>> opened_;
    std::size_t downloaded_ = 0;  // Or given up.
};
