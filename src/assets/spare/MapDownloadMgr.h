#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "framework/Manager.h"

struct DownloadInfo;

// Downloads that belong together, as one line of a list: tells how far they are, every frame until all have
// ended.
class MapDownloadItem : public Component {
public:
    void AttachTask(std::string tag, std::vector<std::shared_ptr<const DownloadInfo>> tasks,
                    Callback<float> progressed);
    void Frame() override;

private:
    std::string taskTag_;
    std::vector<std::shared_ptr<const DownloadInfo>> tasks_;
    Callback<float> progressed_;
};

// The list of such groups. Each has its own object on stage, which goes when its downloads have ended.
class MapDownloadMgr : public Manager<MapDownloadMgr> {
public:
    bool HaveTask() const { return !tasks_.empty(); }
    // Follows these downloads, unless there is a group of this name already.
    void AddTask(const std::string& tag, std::vector<std::shared_ptr<const DownloadInfo>> tasks,
                 Callback<float> onprogress);
    void RemoveTask(const std::string& tag);

    void Created() override;

private:
    Ref<SceneObject> contentTr_;
    std::map<std::string, Ref<MapDownloadItem>> tasks_;  // By tag.
};
