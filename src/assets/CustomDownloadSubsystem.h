#pragma once

#include <functional>
#include <string>

#include "engine/system/Pending.h"
#include "engine/time/Tween.h"
#include "framework/Singleton.h"

// Fetches plain addresses into memory, a few at a time.
class CustomDownloadSubsystem : public Singleton<CustomDownloadSubsystem> {
public:
    // Answers once, with whether it succeeded and what came.
    void Download(const std::string& fileUrl,
                  std::function<void(bool ok, const std::string& body)> callback) {
        Pending("CustomDownloadSubsystem::Download");
        Tween::DelayedCall(0, [callback = std::move(callback)] { callback(false, {}); });
    }

private:
    friend class Singleton<CustomDownloadSubsystem>;
};
