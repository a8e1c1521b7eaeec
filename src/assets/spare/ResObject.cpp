/*
 * Takes a counted hold on a shared asset when it is loaded and gives it back on disposal, noting
 * the time when nobody holds the asset any more.
 */
#include "assets/spare/ResObject.h"

#include "engine/time/Clock.h"
#include "util/DebugUtil.h"

void ResObject::Load(std::shared_ptr<AssetData> assetData) {
    if (!assetData || disposed_) return;
    if (assetData_) return DebugUtil::LogError("A {0} load asset twice.", "ResObject");
    assetData_ = std::move(assetData);
    ++assetData_->refCount;
    if (const auto* tree = std::get_if<AssetData::Template>(&assetData_->asset); tree && *tree)
        instance_ = &(*tree)->Clone();
    // Moved out before the call, so that a callback that disposes this object doesn't destroy
    // itself while it runs.
    if (const auto onReady = std::exchange(onReady_, {})) onReady(*this);
}

AssetData::Picture ResObject::GetPicture() const {
    const auto* picture = assetData_ ? std::get_if<AssetData::Picture>(&assetData_->asset) : nullptr;
    return picture ? *picture : nullptr;
}

void ResObject::Dispose() {
    if (std::exchange(disposed_, true)) return;
    if (instance_) instance_->Destroy();
    onReady_ = {};
    // The picture itself stays: others may still show it.
    const auto released = std::exchange(assetData_, nullptr);
    if (released && --released->refCount == 0) released->lastUsingTime = Clock::GameTime();
}
