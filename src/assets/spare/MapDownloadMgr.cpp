/*
 * Follows groups of downloads and reports how far each group is. AddTask makes an object below
 * "Tasks" with a MapDownloadItem on it, whose Frame polls the downloads. When all have finished,
 * the item has the manager remove it and destroy its object.
 */
#include "assets/spare/MapDownloadMgr.h"

#include <algorithm>

#include "assets/DownloadInfo.h"

namespace {

REGISTER_COMPONENT(MapDownloadItem);
REGISTER_COMPONENT(MapDownloadMgr);

}  // namespace

void MapDownloadItem::AttachTask(std::string tag, std::vector<std::shared_ptr<const DownloadInfo>> tasks,
                                 Callback<float> progressed) {
    taskTag_ = std::move(tag);
    tasks_ = std::move(tasks);
    progressed_ = std::move(progressed);
}

void MapDownloadItem::Frame() {
    float sum = 0;
    for (const auto& task : tasks_) sum += task->Progress();
    const bool hasEnded = std::ranges::all_of(tasks_, [](const auto& task) { return task->isFinished; });
    // The plain mean, whatever the sizes of the files: 1 and 0.5 give 0.75. AddTask turns empty
    // lists away, which keeps the divisor above zero.
    progressed_(sum / float(tasks_.size()));
    if (hasEnded) MapDownloadMgr::Instance().RemoveTask(taskTag_);
}

void MapDownloadMgr::Created() {
    contentTr_ = Owner().Find("Tasks");
    if (!contentTr_) contentTr_ = &SceneObject::Make("Tasks", &Owner());
}

void MapDownloadMgr::AddTask(const std::string& tag, std::vector<std::shared_ptr<const DownloadInfo>> tasks,
                             Callback<float> onprogress) {
    if (tasks.empty() || tasks_.contains(tag)) return;
    auto& item = SceneObject::Make(tag, &*contentTr_).Add<MapDownloadItem>();
    item.AttachTask(tag, std::move(tasks), std::move(onprogress));
    tasks_[tag] = &item;
}

void MapDownloadMgr::RemoveTask(const std::string& tag) {
    const auto found = tasks_.find(tag);
    if (found == tasks_.end()) return;
    if (found->second) found->second->Owner().Destroy();
    // Erased by iterator and not by `tag`, which may be the text inside the item whose object was
    // just destroyed.
    tasks_.erase(found);
}
