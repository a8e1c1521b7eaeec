#pragma once

#include <functional>
#include <memory>
#include <string>
#include <variant>

#include "engine/draw/Sprite.h"
#include "engine/objects/SceneObject.h"

// One loaded asset that several places show at the same time. Once none of them does, it may be given up; the
// one that was released longest ago goes first.
struct AssetData {
    using Template = std::shared_ptr<const SceneObject>;
    using Picture = std::shared_ptr<const Sprite>;

    std::string resKey;
    std::variant<std::monostate, Template, Picture> asset;
    int refCount = 0;
    double lastUsingTime = 0;  // When the last user released it, in game time.
};

// Released longest ago first.
struct ByLastUsingTime {
    bool operator()(const AssetData& a, const AssetData& b) const {
        return a.lastUsingTime < b.lastUsingTime;
    }
};

// One place's hold on a loaded asset: a copy of its own of a template, or the picture that all share. It may
// be given its asset later, when that has arrived, and ends with Dispose or with itself.
class ResObject {
public:
    explicit ResObject(std::function<void(ResObject&)> onReady = {}) : onReady_(std::move(onReady)) {}
    ~ResObject() { Dispose(); }
    ResObject(const ResObject&) = delete;

    // Takes its asset, once, and tells that it is ready.
    void Load(std::shared_ptr<AssetData> assetData);
    // Its own copy of a template, on stage; none for pictures and before it has one.
    SceneObject* GetInstance() const { return instance_.Get(); }
    AssetData::Picture GetPicture() const;

    void Dispose();
    bool Disposed() const { return disposed_; }

private:
    std::shared_ptr<AssetData> assetData_;
    std::function<void(ResObject&)> onReady_;
    Ref<SceneObject> instance_;
    bool disposed_ = false;
};
