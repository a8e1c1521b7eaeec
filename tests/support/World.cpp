#include "support/World.h"

#include <utility>

#include "engine/data/Resources.h"
#include "engine/objects/ObjectWorld.h"
#include "engine/objects/Template.h"
#include "engine/system/Log.h"
#include "engine/system/Program.h"
#include "framework/Manager.h"

namespace {

REGISTER_COMPONENT(Recorder);

std::string said;

}  // namespace

std::map<std::string, std::function<void()>> Recorder::inside;

std::string Recorder::Said() { return std::exchange(said, {}); }

void Recorder::Say(const std::string& word) { said += (said.empty() ? "" : " ") + word; }

void Recorder::Note(const std::string& hook) { Tell(Owner().name + "." + hook); }

void Recorder::Tell(const std::string& words) {
    Say(words);
    if (const auto found = inside.find(words); found != inside.end()) {
        const auto action = found->second;  // The action may change what happens the next time.
        action();
    }
}

WorldTest::WorldTest() {
    ManagerGate::Open();  // An earlier test may have played the game to its end.
    Log::SetHandler([this](LogLevel level, const std::string& line) {
        if (level == LogLevel::Error) errors_ += (errors_.empty() ? "" : "\n") + line;
    });
    Resources::SetSource([this](const std::string& path, ResourceKind kind) -> std::optional<std::string> {
        const auto file = templates.find(path);
        const bool isKnown = kind == ResourceKind::Template || kind == ResourceKind::Settings;
        if (!isKnown || file == templates.end()) return {};
        return file->second;
    });
    Templates::ClearCache();
}

WorldTest::~WorldTest() {
    Recorder::inside.clear();
    ObjectWorld::Instance().Clear();
    Recorder::Said();
    Resources::SetSource({});
    Log::SetHandler({});
    EXPECT_EQ(errors_, "");
}

SceneObject& WorldTest::Record(std::string name, SceneObject* parent) {
    SceneObject& object = SceneObject::Make(std::move(name), parent);
    object.Add<Recorder>();
    return object;
}

void WorldTest::Frame(double seconds) { Program::Frame(seconds); }

std::string WorldTest::Errors() { return std::exchange(errors_, {}); }
