/*
 * Moves the mask to a target: a given point with its radius and gradient, or the centre of an
 * image, brought from world into the owner's space first.
 */
#include "deco/guide/GuideMask.h"

#include "engine/objects/SceneObject.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/UIRect.h"

void GuideMask::ChangeTarget(Vec2 canvas, float radius, float gradient, bool isTransparent) {
    ChangeTarget(radius, gradient);
    SetTransparent(isTransparent);
    MoveTo(LocalToScreen(Owner(), canvas));
}

void GuideMask::ChangeTarget(const Image& image) {
    const Vec2 middle = image.Owner().Rectangle()->WorldArea().Center();
    SetTransparent(false);
    MoveTo(LocalToScreen(Owner(), Owner().ToWorld().ApplyInverse(middle).XY()));
    Owner().SetActive(true);
}
