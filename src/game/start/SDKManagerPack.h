#pragma once

#include <string>

#include "framework/SubSystem.h"

class SceneObject;

// Starts what the game gets from others: resources, the makers' services, downloads, the analytics schema.
class SDKManagerPack : public GlobalSystem<SDKManagerPack>, public IInitable, public IStart {
public:
    SDKManagerPack();
    void Init() override;
    void Start() override;
    void Release() override;

    std::string AdvertisingId;

private:
    void GetID(const std::string& advertisingId, bool trackingEnabled, const std::string& error);

    Ref<SceneObject> go_;
};
