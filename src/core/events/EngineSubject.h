#pragma once

#include "engine/objects/Component.h"

// Lets a scene object carry notices of its own.
class EngineSubject : public Component {};
