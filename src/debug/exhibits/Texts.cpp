// Texts that do more than stand there.

#include "debug/exhibits/Exhibit.h"
#include "engine/draw/Label.h"
#include "engine/objects/Template.h"

namespace {

const Exhibit bent{"Bent text", [](SceneObject& place) -> Exhibit::Tapped {
                       const Ref<SceneObject> text = Templates::Create("Debug/BentText", &place);
                       return [text] {
                           Label& label = *text->Get<Label>();
                           label.text = label.text == "Once more?" ? "A text around a circle" : "Once more?";
                       };
                   }};

}  // namespace
