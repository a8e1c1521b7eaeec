#pragma once

#include "engine/data/Fields.h"

class SceneObject;

// What moves and states can change of an object, by the names that templates use. x and y are the anchored
// place of a rectangle, else the local place; width and height belong to rectangles. alpha is that of the
// object with everything below it. active is 0 or 1.
enum class Property { x, y, z, scale, scaleX, scaleY, turn, alpha, active, width, height };
NAMES(Property, x, y, z, scale, scaleX, scaleY, turn, alpha, active, width, height)

float Read(const SceneObject& object, Property property);
void Write(SceneObject& object, Property property, float value);
