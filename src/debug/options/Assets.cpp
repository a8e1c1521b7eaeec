// Where the game's files come from.

#include "assets/DownloadManager.h"
#include "assets/ResourcesManager.h"
#include "debug/options/DebugOptions.h"

namespace {

// The toggle asks the manager each time and keeps no state of its own, so it stays right when
// other code switches the bundles.
const DebugOption options[] = {
    {"UseAssetBundle", "使用资源包",
     DebugOption::Toggle{[] { return ResourcesManager::Instance().UseAssetBundle(); },
                         [](bool isUsed) { ResourcesManager::Instance().SetUseAssetBundle(isUsed); }}},
    {"StopAllDownloadTask", "停止所有下载", [] { DownloadManager::Instance().StopAllDownloadTask(); }},
};
const DebugOptions assets("资源 Assets", options);

}  // namespace
