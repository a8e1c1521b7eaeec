#pragma once

#include <functional>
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
    Unit();

    int GetID() const { return _id_; }
    const std::string& Path() const { return _path_; }
    Node* GetNode() { return _node_ ? &*_node_ : nullptr; }

    // Calls back when the object is there; a template that is missing is only logged.
    void Load(const std::string& path, const std::function<void(SceneObject&)>& onLoad);
    bool IsLoaded() const { return bool(object_); }
    // Destroys the object and its holder, for good.
    void Dispose();
    bool IsDispose() const { return !_node_; }

    SceneObject* GetBone(const std::string& name) const;
    RendererWrapper Renderers;
    std::vector<Ref<Emitter>> ParticleSystems;

private:
    int _id_;
    std::optional<Node> _node_;
    std::string _path_;
    Ref<SceneObject> object_;
};
