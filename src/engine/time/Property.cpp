/*
 * Reads and writes one property of a scene object as a plain number, so that callers such as the
 * animator can treat place, size, fading and visibility alike. Two switches choose the property,
 * and the helpers above them settle what it means for this object: with a rectangle or without,
 * fading by its own colour or through a CanvasGroup. What Read gives can be handed to Write later
 * to restore it.
 */
#include "engine/time/Property.h"

#include "engine/draw/Graphic.h"
#include "engine/objects/SceneObject.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/UIRect.h"

namespace {

Vec2 PlaceOf(const SceneObject& object) {
    const UIRect* rectangle = object.Rectangle();
    return rectangle ? rectangle->Anchored() : object.LocalPosition().XY();
}

void SetPlace(SceneObject& object, Vec2 place) {
    if (UIRect* rectangle = object.Rectangle())
        rectangle->SetAnchored(place);
    else
        object.SetLocalPosition({place, object.LocalPosition().z});
}

Vec2 SizeOf(const SceneObject& object) {
    const UIRect* rectangle = object.Rectangle();
    return rectangle ? rectangle->Size() : Vec2();
}

void SetSize(SceneObject& object, Vec2 size) {
    // Without a rectangle there is no size to set, and the call does nothing.
    if (UIRect* rectangle = object.Rectangle()) rectangle->SetSize(size);
}

// A picture or text that fades by its own colour. With something below it, it fades as a whole.
Graphic* FadesAlone(const SceneObject& object) {
    // Once an object has a group, it goes on fading through it, even when its children have gone.
    return object.ChildCount() > 0 || object.Get<CanvasGroup>() ? nullptr : object.Get<Graphic>();
}

float AlphaOf(const SceneObject& object) {
    if (const Graphic* graphic = FadesAlone(object)) return graphic->colour.a;
    const auto* group = object.Get<CanvasGroup>();
    // No group yet means fully visible. Reading doesn't add one.
    return group ? group->alpha : 1;
}

void SetAlpha(SceneObject& object, float alpha) {
    if (Graphic* graphic = FadesAlone(object))
        graphic->colour.a = alpha;
    else
        object.GetOrAdd<CanvasGroup>().alpha = alpha;
}

}  // namespace

float Read(const SceneObject& object, Property property) {
    switch (property) {
        case Property::x:
            return PlaceOf(object).x;
        case Property::y:
            return PlaceOf(object).y;
        case Property::z:
            return object.LocalPosition().z;
        case Property::scale:
        case Property::scaleX:
            // One number has to stand for the whole scale here, and x does.
            return object.Scale().x;
        case Property::scaleY:
            return object.Scale().y;
        case Property::turn:
            return object.Turn();
        case Property::alpha:
            return AlphaOf(object);
        case Property::active:
            return object.IsActiveSelf();
        case Property::width:
            return SizeOf(object).x;
        case Property::height:
            return SizeOf(object).y;
    }
    // Reached only by a value that is none of the names above.
    return 0;
}

void Write(SceneObject& object, Property property, float value) {
    // Taken first, so that a change of one axis can hand back the other two.
    const Vec3 scale = object.Scale();
    switch (property) {
        case Property::x:
            // Places and sizes are set in pairs, so the other half is read and written back
            // unchanged.
            return SetPlace(object, {value, PlaceOf(object).y});
        case Property::y:
            return SetPlace(object, {PlaceOf(object).x, value});
        case Property::z:
            return object.SetLocalPosition({object.LocalPosition().XY(), value});
        case Property::scale:
            return object.SetScale(value);
        case Property::scaleX:
            return object.SetScale({value, scale.y, scale.z});
        case Property::scaleY:
            return object.SetScale({scale.x, value, scale.z});
        case Property::turn:
            return object.SetTurn(value);
        case Property::alpha:
            return SetAlpha(object, value);
        case Property::active:
            // Keys can pass through values between 0 and 1. Above a half counts as active, exactly
            // a half doesn't.
            return object.SetActive(value > 0.5f);
        case Property::width:
            return SetSize(object, {value, SizeOf(object).y});
        case Property::height:
            return SetSize(object, {SizeOf(object).x, value});
    }
}
