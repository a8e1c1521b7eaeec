#include <benchmark/benchmark.h>

#include "engine/data/Resources.h"
#include "engine/objects/ObjectWorld.h"
#include "engine/objects/SceneObject.h"
#include "engine/objects/Template.h"
#include "engine/ui/Image.h"

namespace {

// A cell of a list, as windows make them by the dozen while the player scrolls: ten nodes with pictures,
// texts and two buttons that move.
const char* const cell = R"({"size": [300, 120], "children": [
    {"name": "Back", "margin": 0, "Image": {"sprite": "UICommonAtlas/ui_panel", "kind": "Sliced"}},
    {"name": "Icon", "size": [80, 80], "Image": "UICommonAtlas/icon"},
    {"name": "Title", "size": [200, 40], "Label": {"text": "UI_title", "style": "Brown"}},
    {"name": "Count", "size": [100, 40], "Label": "12"},
    {"name": "Star", "size": [40, 40], "Image": "UICommonAtlas/star"},
    {"name": "Buy", "size": [120, 60], "Image": "UICommonAtlas/ui_button_green", "Button": {"sinks": ["Buy/Text"]},
     "states": {"Idle": {"length": 2, "loop": true, "moves": [{"what": "scale", "keys": [[0, 1], [1, 1.1], [2, 1]]}]}},
     "children": [{"name": "Text", "margin": 10, "Label": "UI_buy"}]},
    {"name": "Info", "size": [60, 60], "Image": "UICommonAtlas/ui_button_teal", "Button": {},
     "children": [{"name": "Text", "margin": 10, "Label": "?"}]}
]})";

void MakeAndDestroyCell(benchmark::State& state) {
    Resources::SetSource([](const std::string&, ResourceKind) { return std::optional<std::string>(cell); });
    SceneObject& list = SceneObject::Make("List");
    for (auto _ : state) {
        Templates::Create("Cell", &list)->Destroy();
        ObjectWorld::Instance().FreeDestroyed();
    }
    Resources::SetSource({});
    ObjectWorld::Instance().Clear();
}
BENCHMARK(MakeAndDestroyCell);

class Ticking : public Component {
    void Frame() override { benchmark::ClobberMemory(); }
};

// The hooks of a full stage: five thousand components, of which each tenth has a frame hook.
void PassOverFrameHooks(benchmark::State& state) {
    for (int i = 0; i < 5000; ++i) {
        SceneObject& object = SceneObject::Make("Object");
        if (i % 10)
            object.Add<Image>();
        else
            object.Add<Ticking>();
    }
    ObjectWorld::Instance().StartNew();
    for (auto _ : state) ObjectWorld::Instance().Frames();
    ObjectWorld::Instance().Clear();
}
BENCHMARK(PassOverFrameHooks);

}  // namespace
