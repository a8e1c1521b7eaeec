#include <fmt/format.h>

#include <charconv>

#include "core/SceneStates.h"
#include "engine/objects/SceneObject.h"
#include "engine/system/Program.h"
#include "engine/system/Steps.h"
#include "engine/time/Clock.h"
#include "tilegame/board/M3GameHelper.h"

namespace {

// So long a prop may have to wait for flying tiles, and a revive for the end of a level.
constexpr double patience = 20;

Routine UseProp(int id) {
    bool isUsed = false;
    for (const double end = Clock::RealTime() + patience; Clock::RealTime() < end; co_await NextFrame()) {
        if (SceneFsmTileGame::Instance().Pause()) continue;
        M3GameHelper::UseGameProp(
            id, [&isUsed] { isUsed = true; }, true);
        if (isUsed) co_return;
    }
    Steps::Fail(fmt::format("prop {} can't be used", id));
}

Steps::Step ReadProp(const std::string& rest) {
    int id = 0;
    const auto [end, error] = std::from_chars(rest.data(), rest.data() + rest.size(), id);
    if (error != std::errc() || end != rest.data() + rest.size() || id < 1 || id > 3)
        throw UsageError(fmt::format("\"{}\" is no prop: 1 back, 2 match, 3 shuffle", rest));
    return [id] { return UseProp(id); };
}

Routine Revive() {
    for (const double end = Clock::RealTime() + patience; Clock::RealTime() < end; co_await NextFrame()) {
        SceneObject* lost = SceneObject::FindActive("Ending/Lost");
        if (!lost) continue;
        lost->SetActive(false);
        M3GameHelper::Resurrect();
        co_return;
    }
    Steps::Fail("the level isn't lost, so it can't be revived");
}

Steps::Step ReadRevive(const std::string&) { return Revive; }

// For files of steps, as long as no window does it: "prop 2" uses a prop without taking it, and "revive" goes
// on with a lost level.
const bool isRegistered = (Steps::Register("prop", ReadProp), Steps::Register("revive", ReadRevive), true);

}  // namespace
