// What phones can do.

#include "debug/exhibits/Exhibit.h"
#include "engine/objects/Template.h"

namespace {

// The piece answers touches itself, so the place gets an empty tap and leaves them alone.
const Exhibit haptics{"Haptics", [](SceneObject& place) -> Exhibit::Tapped {
                          Templates::Create("Debug/HapticsDemo", &place);
                          return {};
                      }};

}  // namespace
