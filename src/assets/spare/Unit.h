#pragma once

#include <functional>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "util/SceneObjectWrapper.h"

class Emitter;
class Graphic;

// An empty object that outlives scene changes, for others to hang below it. It goes with this one.
class Node : public SceneObjectWrapper {
public:
    Node();
    ~Node() override;
};

// All that lies in an object's tree, itself included: parents before their children.
struct ComponentCollector {
    explicit ComponentCollector(SceneObject& object);
    template <class T>
    static std::vector<T*> CollectAll(const SceneObject& object) {
        return object.GetAll<T>();
    }

    std::vector<SceneObject*> Transforms;
    std::vector<Graphic*> Renderers;
    std::vector<Emitter*> ParticleSystems;
    Graphic* FirstRenderer = nullptr;
};

// Objects by their names. Of two with one name the first stays, with an error line.
class Skeleton {
public:
    Skeleton() = default;
    explicit Skeleton(const std::vector<SceneObject*>& bones);
    SceneObject* GetBone(const std::string& name) const;

private:
    std::map<std::string, Ref<SceneObject>> _bones_;
};

// Everything of an object that can be seen, to hide or colour it as a whole.
class RendererWrapper {
public:
    RendererWrapper() = default;
    explicit RendererWrapper(const std::vector<Graphic*>& renderers);

    void SetVisible(bool visible);
    // Steers the special way in which its pictures are drawn, by one of that way's own names.
    void SetMaterialProperty(const std::string& name, const Colour& colour);
    // Draws all of it in one special way, and again as it was.
    void SetMaterial(const std::string& look);
    void ResetMaterial();

private:
    struct Renderer {
        Ref<Graphic> graphic;
        std::string originalLook;
    };
    std::vector<Renderer> _renderers_;
};

// One object of a template below a holder of its own, with its parts at hand.
class Unit : public Object {
public:
    enum class LoadStatus { NotLoad = 0, Loading = 1, Loaded = 2 };

    Unit();

    int GetID() const { return _id_; }
    const std::string& Path() const { return _path_; }
    Node* GetNode() { return _node_ ? &*_node_ : nullptr; }

    // Calls back when the object is there. A template that is missing is logged, and the unit stays Loading.
    void Load(const std::string& path, const std::function<void(SceneObject&)>& onLoad);
    LoadStatus Status() const { return _loadStatus_; }
    bool IsLoaded() const { return _loadStatus_ == LoadStatus::Loaded; }
    // Destroys the object and its holder, for good.
    void Dispose();
    bool IsDispose() const { return !_node_; }

    SceneObject* GetBone(const std::string& name) const { return Bones.GetBone(name); }
    Skeleton Bones;
    RendererWrapper Renderers;
    std::vector<Ref<Emitter>> ParticleSystems;

private:
    void OnLoaded(SceneObject& object);

    int _id_;
    LoadStatus _loadStatus_ = LoadStatus::NotLoad;
    std::optional<Node> _node_;
    std::string _path_;
    Ref<SceneObject> object_;
};
