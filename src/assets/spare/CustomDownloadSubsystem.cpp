/*
 * Queues requests and sends at most one of them per frame, as long as fewer than MaxDownloadCount
 * are under way. Download just queues, Frame takes the oldest and Start sends it. The count goes
 * up when a request is sent and down when its answer comes.
 */
#include "assets/spare/CustomDownloadSubsystem.h"

#include <utility>

#include "engine/system/Http.h"
#include "util/DebugUtil.h"

namespace {

REGISTER_COMPONENT(CustomDownloadSubsystem);

}  // namespace

void CustomDownloadSubsystem::Download(const std::string& fileUrl, Answer callback) {
    pendingDownloads_.push({fileUrl, std::move(callback)});
}

void CustomDownloadSubsystem::Frame() {
    if (pendingDownloads_.empty() || currentDownloadCount_ >= MaxDownloadCount) return;
    // Taken out of the queue before Start, which may run the callback at once; that callback is
    // free to queue more or to cancel the rest.
    const DownloadInfo next = std::move(pendingDownloads_.front());
    pendingDownloads_.pop();
    Start(next);
}

void CustomDownloadSubsystem::Start(const DownloadInfo& download) {
    const auto& [url, callback] = download;
    if (url.empty()) {
        DebugUtil::Log("url为空：{0}, there is no address", url);
        // Leaves before the count goes up, so an empty address takes up no place among the running
        // ones.
        return callback(false, {});
    }
    ++currentDownloadCount_;
    const auto answered = [=, this](const Http::Answer& answer) {
        --currentDownloadCount_;
        const bool isGood = answer.IsGood();
        if (answer.state != Http::State::Finished)
            DebugUtil::LogError("Response null. Server unreachable? Try again later. {0}", url);
        else if (!isGood)
            DebugUtil::LogError("Unexpected response from server: {0}, StatusCode = {1}", url, answer.status);
        // The body of a bad answer is held back: the callback gets false and an empty text.
        callback(isGood, isGood ? answer.body : std::string());
    };
    Http::Send({.url = url, .connectTimeout = 5, .timeout = 10}, Bound(this, answered));
}
