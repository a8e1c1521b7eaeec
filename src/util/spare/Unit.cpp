/*
 * Loads a template's object below a holder and keeps its visible parts and emitters at hand. A
 * Unit has its Node from the start, Load hangs the object below it and fills the lists, and
 * Dispose gives up the Node, after which Load does nothing. RendererWrapper remembers how each
 * part was drawn, so that a special look can be taken back.
 */
#include "util/spare/Unit.h"

#include "assets/ResourcesManager.h"
#include "engine/draw/Emitter.h"
#include "engine/draw/Material.h"
#include "util/DebugUtil.h"
#include "util/SceneObjectFactory.h"
#include "util/spare/SceneObjectVisitor.h"

Node::Node() : SceneObjectWrapper(&SceneObjectFactory::Create(true)) {}
Node::~Node() { SceneObjectFactory::Destroy(GetSceneObject()); }

RendererWrapper::RendererWrapper(const std::vector<Graphic*>& renderers) {
    for (Graphic* graphic : renderers) {
        const auto* material = graphic->Owner().Get<Material>();
        // The look is noted now, because SetMaterial overwrites it later and ResetMaterial needs
        // it.
        _renderers_.push_back({graphic, material ? material->look : ""});
    }
}

void RendererWrapper::SetVisible(bool visible) {
    for (const auto& [graphic, look] : _renderers_)
        if (graphic) graphic->SetEnabled(visible);
}

void RendererWrapper::SetMaterialProperty(const std::string& name, const Colour& colour) {
    // A part without a material gets one here, which then stays on its object.
    for (const auto& [graphic, look] : _renderers_)
        if (graphic)
            graphic->Owner().GetOrAdd<Material>().Set(name, {colour.r, colour.g, colour.b, colour.a});
}

void RendererWrapper::SetMaterial(const std::string& look) {
    for (const auto& [graphic, originalLook] : _renderers_)
        if (graphic) graphic->Owner().GetOrAdd<Material>().look = look;
}

void RendererWrapper::ResetMaterial() {
    for (const auto& [graphic, originalLook] : _renderers_)
        if (graphic) graphic->Owner().GetOrAdd<Material>().look = originalLook;
}

Unit::Unit() : _node_(std::in_place) {
    // Shared by all units, so numbers count up from 1 and are not used again after a unit is
    // disposed.
    static int currentGUID = 1;
    _id_ = currentGUID++;
}

void Unit::Load(const std::string& path, const std::function<void(SceneObject&)>& onLoad) {
    if (!_node_) return;
    // Path and name are set before loading, so they tell of the attempt even when it fails.
    _path_ = path;
    _node_->SetName("unit(" + std::to_string(_id_) + "):" + path);
    object_ = ResourcesManager::Instance().LoadTemplate(path, _node_->GetSceneObject());
    if (!object_) return DebugUtil::LogError("unit({0}) load resource failed,  path = {1}", _id_, path);

    // Taken before the callback runs, so the looks kept for ResetMaterial are the template's own.
    Renderers = RendererWrapper(object_->GetAll<Graphic>());
    const auto emitters = object_->GetAll<Emitter>();
    ParticleSystems.assign(emitters.begin(), emitters.end());
    _node_->AttachChild(object_.Get());
    DebugUtil::Log("------------unit({0}) loaded, path = {1}", _id_, path);
    // Comes last, so the callback finds the object attached and both lists filled.
    if (onLoad) onLoad(*object_);
}

void Unit::Dispose() {
    // Destroying the Node destroys its scene object as well. An empty holder is also what marks
    // the unit as disposed.
    _node_.reset();
    object_ = nullptr;
}

SceneObject* Unit::GetBone(const std::string& name) const {
    // Before loading there is no object to search, and the result is none.
    return SceneObjectVisitor::FindChild(object_.Get(), name);
}
