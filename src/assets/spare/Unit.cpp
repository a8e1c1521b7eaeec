/*
 * Loads one object from a template below a holder node and gathers its parts, so that it can be
 * searched, hidden or drawn differently as a whole. Load runs from start to callback in one call:
 * OnLoaded collects the tree, fills Bones, Renderers and ParticleSystems from it and registers the
 * object under the unit's number. Dispose takes the registration back and destroys the holder,
 * after which Load does nothing.
 */
#include "assets/spare/Unit.h"

#include "assets/ResourcesManager.h"
#include "engine/draw/Emitter.h"
#include "engine/draw/Material.h"
#include "util/DebugUtil.h"
#include "util/SceneObjectFactory.h"
#include "util/spare/GameplayInfoManager.h"
#include "util/spare/SceneObjectVisitor.h"

Node::Node() : SceneObjectWrapper(&SceneObjectFactory::Create(true)) {}
Node::~Node() { SceneObjectFactory::Destroy(GetSceneObject()); }

ComponentCollector::ComponentCollector(SceneObject& object)
    : Transforms{&object},
      Renderers(CollectAll<Graphic>(object)),
      ParticleSystems(CollectAll<Emitter>(object)) {
    SceneObjectVisitor::VisitChildren(&object, [this](SceneObject& child) { Transforms.push_back(&child); });
    if (!Renderers.empty()) FirstRenderer = Renderers.front();
}

Skeleton::Skeleton(const std::vector<SceneObject*>& bones) {
    for (SceneObject* bone : bones)
        if (!_bones_.try_emplace(bone->name, bone).second)
            DebugUtil::LogError("Skeleton Add Bone, a bone has already been collected with same name : {0}",
                                bone->name);
}

SceneObject* Skeleton::GetBone(const std::string& name) const {
    const auto bone = _bones_.find(name);
    return bone == _bones_.end() ? nullptr : bone->second.Get();
}

RendererWrapper::RendererWrapper(const std::vector<Graphic*>& renderers) {
    for (Graphic* graphic : renderers) {
        const auto* material = graphic->Owner().Get<Material>();
        // Remembers the look of this moment, and an empty one for a graphic without material;
        // ResetMaterial goes back to that.
        _renderers_.push_back({graphic, material ? material->look : ""});
    }
}

void RendererWrapper::SetVisible(bool visible) {
    for (const auto& [graphic, look] : _renderers_)
        if (graphic) graphic->SetEnabled(visible);
}

void RendererWrapper::SetMaterialProperty(const std::string& name, const Colour& colour) {
    for (const auto& [graphic, look] : _renderers_)
        if (graphic)
            graphic->Owner().GetOrAdd<Material>().Set(name, {colour.r, colour.g, colour.b, colour.a});
}

void RendererWrapper::SetMaterial(const std::string& look) {
    // The remembered look isn't touched: after SetMaterial with "a" and then "b", one
    // ResetMaterial still restores the look from before "a".
    for (const auto& [graphic, originalLook] : _renderers_)
        if (graphic) graphic->Owner().GetOrAdd<Material>().look = look;
}

void RendererWrapper::ResetMaterial() {
    for (const auto& [graphic, originalLook] : _renderers_)
        if (graphic) graphic->Owner().GetOrAdd<Material>().look = originalLook;
}

Unit::Unit() : _node_(std::in_place) {
    static int currentGUID = 1;
    // Numbers count up from 1 over the whole run and aren't given again after Dispose.
    _id_ = currentGUID++;
}

void Unit::Load(const std::string& path, const std::function<void(SceneObject&)>& onLoad) {
    if (!_node_) return;
    _loadStatus_ = LoadStatus::Loading;
    _path_ = path;
    _node_->SetName("unit(" + std::to_string(_id_) + "):" + path);
    object_ = ResourcesManager::Instance().LoadTemplate(path, _node_->GetSceneObject());
    if (!object_) return DebugUtil::LogError("unit({0}) load resource failed,  path = {1}", _id_, path);

    OnLoaded(*object_);
    if (onLoad) onLoad(*object_);
}

void Unit::OnLoaded(SceneObject& object) {
    // Collected from the object and not from the node, so the holder isn't among the bones.
    const ComponentCollector parts(object);
    Bones = Skeleton(parts.Transforms);
    Renderers = RendererWrapper(parts.Renderers);
    ParticleSystems.assign(parts.ParticleSystems.begin(), parts.ParticleSystems.end());
    GameplayInfoManager::Instance().Register(object, {_id_, GameInfoType::Unit});
    _node_->AttachChild(&object);
    DebugUtil::Log("------------unit({0}) loaded, path = {1}", _id_, _path_);
    _loadStatus_ = LoadStatus::Loaded;
}

void Unit::Dispose() {
    // Comes before the node goes, since UnRegister is handed the object itself. HasInstance keeps
    // this from calling on a manager that isn't there.
    if (object_ && GameplayInfoManager::HasInstance()) GameplayInfoManager::Instance().UnRegister(*object_);
    _node_.reset();
    object_ = nullptr;
    _loadStatus_ = LoadStatus::NotLoad;
}
