#pragma once

#include <string>

#include "engine/data/Fields.h"
#include "engine/objects/Callback.h"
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

// Applies the player's settings. Only levels take several fingers at once.
class GameSettingSubSystem : public GlobalSystem<GameSettingSubSystem>, public IStart {
public:
    void Start() override;
};

// Starts the windows, and says who hears the back key.
class UISubSystem : public GlobalSystem<UISubSystem>, public IInitable {
public:
    void Init() override;
    void Release() override {}
};

// Starts last: notes when this player's very first run was, and begins the way through Loading to the title.
class GameStartWarmer : public SubSystem, public IStart {
public:
    void Start() override;
};

// Keeps a stored flag for the home.
class PreloadSubSystem : public GlobalSystem<PreloadSubSystem>, public IInitable {
public:
    void Init() override {}
    void Release() override {}

    int ExceptTag() const;
    void SetExceptTag(int tag);
};

// Which build this is, set when the program is made.
struct AppInfo {
    std::string JenkinsBuildNumber = "-1";
    std::string GitBranchName;
    FIELDS(AppInfo, JenkinsBuildNumber, GitBranchName)

    static const AppInfo& Instance();
};
