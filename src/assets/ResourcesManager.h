#pragma once

#include <map>
#include <memory>
#include <set>
#include <string>
#include <variant>
#include <vector>

#include "assets/OnMemoryAssetBundleManager.h"
#include "engine/data/Resources.h"
#include "engine/draw/Sprite.h"
#include "framework/Manager.h"

class DownloadFileEvent;

// The one place where the game turns a path into something loaded: a template, a text, an atlas. The assets
// of a folder lie together in a bundle. It is opened, with those that it needs, when the first of them is
// wanted, and let go of some time later; what was loaded stays with whoever uses it. What the engine looks
// for by itself, such as scenes and sounds, is found here too.
class ResourcesManager : public Manager<ResourcesManager> {
public:
    // ---- By path (ResourcesManager.cpp) ----

    // Puts a template on stage below the parent; none, with an error line, when there is no such template.
    SceneObject* LoadTemplate(const std::string& path, SceneObject* parent = nullptr);

    // The asset of this path: a SceneObject is a template, to be cloned, and a std::string the text of a
    // table. None, with an error line, when it is missing. For one that lies deeper in its bundle, the deep
    // path is what follows the bundle's folder.
    template <class T>
    std::shared_ptr<const T> LoadResource(const std::string& path, bool addToCache = true,
                                          const std::string& assetDeepPath = {});

    // Gives up the manager's hold on an asset.
    void RemoveCacheByPath(const std::string& path);
    // Gives up the asset and closes its bundle, so that the next load reads what lies on the disk by then.
    void ForgetRes(const std::string& path);
    // Gives up everything that was loaded, and closes all bundles.
    void Clear();
    // Gives back what nobody uses any more; what was loaded lately stays in the cache.
    void UnLoadAllCache();

    // ---- Atlases, each in two forms (ResourcesManager.Atlases.cpp) ----

    // Loads an atlas and remembers it; false when it can't be read. Weak devices get the small form, and
    // others too while the full one isn't here.
    bool LoadSpriteAtlasVariant(const std::string& atlasName);
    void UnloadSpriteAtlasImmediateVariant(const std::string& atlasName);
    std::vector<std::string> GetAllCachedAtlasName() const;
    const Sprite* GetSpriteVariant(const std::string& atlasName, const std::string& spriteName,
                                   bool ignoreErrorLog = false);
    // Whether it is on this device, in one of its forms.
    bool IsAtlasHere(const std::string& atlasName);

    void UseSDAtlas(bool isSmall) { useSdAtlas_ = isSmall; }
    bool IsSdVariant() const { return useSdAtlas_; }
    // Each atlas comes in two forms, and this device shows one of them: whether it lies in this bundle.
    bool IsForThisDevice(const std::string& bundleKey) const {
        return !bundleKey.ends_with(useSdAtlas_ ? "/hd.ab" : "/sd.ab");
    }
    // The bundle that the form for this device comes in.
    std::string GetNormalSpriteAtlasPath(const std::string& atlasName) const;

    OnMemoryAssetBundleManager AssetBundleCache;

    void Created() override;
    void Destroyed() override;

    // ---- Spare: the game does without these ----

    // Loads an asset without holding up the picture. The answer comes once: at once when the asset is in the
    // cache, else in a later frame.
    template <class T>
    void LoadResourceAsync(const std::string& path, Callback<std::shared_ptr<const T>> OnFinished = {},
                           bool isAddCache = true);
    // Opens a bundle, and those that it needs before it, without holding up the picture. The handler gets it
    // in a later frame, or none when it can't be opened; a bundle that nobody knows is answered at once.
    void LoadAssetBundleAsync(const std::string& bundleKey,
                              Callback<std::shared_ptr<const Bundle>> handler = {});
    // One asset of a bundle that the caller has opened himself. The answer comes once, in a later frame.
    template <class T>
    void LoadFromAssetBundle(std::shared_ptr<const Bundle> bundle, const std::string& assetName,
                             Callback<std::shared_ptr<const T>> callback);

    // Those who make assets can do without bundles: then all comes from the plain files that the packer has
    // left beside the pack, as they are at that moment.
    void SetUseAssetBundle(bool isUsed);
    bool UseAssetBundle() const { return useAssetBundle_; }
    // Further endings that the plain files of a kind may have; the first ones that it gets count.
    static void RegisterTypeSuffix(ResourceKind kind, std::vector<std::string> suffixes);

    // Gives up the manager's hold on an asset, and on its bundle.
    void ReleaseRes(const std::string& path);
    void SetBundleCacheDuration(int seconds) { bundleCacheDuration_ = seconds; }
    void SetObjectCacheDuration(int seconds) { objectCacheDuration_ = seconds; }
    void SetAlwaysCache(bool isAlways) { alwaysCache_ = isAlways; }

    // Atlases that no settings know, by their path below one of these folders.
    void AddAtlasPrefix(const std::string& prefix) { atlasPrefixList_.push_back(prefix); }
    bool LoadSpriteAtlas(const std::string& atlasPath);
    void LoadSpriteAtlasAsync(const std::string& atlasPath, Callback<bool> callback = {});
    const Sprite* GetSprite(const std::string& atlasPath, const std::string& spriteName);
    void UnloadSpriteAtlas(const std::string& atlasPath) { UnloadSpriteAtlasByName(atlasPath); }
    void UnloadSpriteAtlasImmediate(const std::string& atlasPath) {
        UnloadSpriteAtlasImmediateVariant(atlasPath);
    }
    void UnloadSpriteAtlasImmediateExist(const std::string& atlasName);
    // Forgets it only, so that the next load reads it anew; its bundle stays open.
    void UnloadSpriteAtlasByName(const std::string& atlasName);

private:
    struct CacheObject {
        std::variant<std::shared_ptr<const SceneObject>, std::shared_ptr<const std::string>> obj;
        double time = 0;  // When it was loaded.
    };
    // A bundle on its way into memory.
    struct Opening {
        RoutineHandle routine;
        bool isReplaced = false;  // There is a newer file now.
    };
    // One load, and whatever it loads in turn. A bundle counts once for all of it, and those that it has
    // opened are let go of together.
    class Load {
    public:
        explicit Load(ResourcesManager& manager);
        ~Load();
        Load(const Load&) = delete;

        std::map<std::string, std::shared_ptr<const Bundle>> found;
        std::vector<std::string> opened;

    private:
        ResourcesManager& manager_;
        const bool isPart_;  // Of another one.
    };

    template <class T>
    std::shared_ptr<const T> FindInCache(const std::string& path) const;
    template <class T>
    std::shared_ptr<const T> LoadFrom(std::shared_ptr<const Bundle> bundle, const std::string& path,
                                      bool addToCache, const std::string& assetDeepPath = {});
    void ReadBundles();
    void ForgetAssets();
    void TryClearCache();

    std::string GetExistingSpriteAtlasPath(const std::string& atlasName);
    bool LoadAtlasForm(const std::string& atlasName, const std::string& path);

    bool AreBundlesReady();
    static std::shared_ptr<const Bundle> OrRestored(std::shared_ptr<const Bundle> bundle,
                                                    const std::string& key);
    std::shared_ptr<const Bundle> FindBundle(const std::string& bundleKey);
    std::shared_ptr<const Bundle> LoadBundle(const std::string& bundleKey, int stackSizeForCheck);
    Routine UnloadAssetbundle(std::vector<std::string> bundleKeys);
    void OnNotify(const DownloadFileEvent& event);

    std::map<std::string, CacheObject> dicCacheObject_;  // By path, in small letters.
    int bundleCacheDuration_ = 20, objectCacheDuration_ = 120;
    bool alwaysCache_ = false;

    bool useSdAtlas_ = false;
    std::map<std::string, std::set<std::string>> loadedAtlasDict_;  // The paths of the loaded forms, by name.
    std::set<std::string> outdatedAtlases_;  // There is a newer file, which the next load reads.

    bool hasSecret_ = false;
    Load* load_ = nullptr;  // The one under way.
    std::map<std::string, Opening> opening_;

    // ---- Spare: the game does without these ----

    template <class T>
    Routine LoadSoon(std::string path, Callback<std::shared_ptr<const T>> OnFinished, bool isAddCache);
    template <class T>
    Routine LoadHeld(std::shared_ptr<const Bundle> bundle, std::string assetName,
                     Callback<std::shared_ptr<const T>> callback);
    Routine LoadAtlasSoon(std::string atlasPath, Callback<bool> callback);
    std::string WithForm(const std::string& atlasPath) const {
        return atlasPath + (useSdAtlas_ ? ".SD" : "");
    }
    bool IsRecorded(const std::string& bundleKey);
    Routine BringIn(std::string bundleKey);
    RoutineHandle OpenSoon(const std::string& bundleKey);
    Routine OpenWithNeeds(std::string bundleKey);
    Routine HandOver(std::string bundleKey, Callback<std::shared_ptr<const Bundle>> handler);
    bool useAssetBundle_ = true;
    int heldBundles_ = 0;
    std::vector<std::string> atlasPrefixList_ = {"SpriteAtlas/"};
    int requestRemain_ = 50;  // How many more bundles may be read at the same time.
};
