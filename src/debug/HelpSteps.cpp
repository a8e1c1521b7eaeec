/*
 * Registers a step that uses one of three props. Its number is checked when the step is read; the
 * routine then tries once a frame until the prop reports its use or the time runs out, which fails
 * the step.
 */
#include <fmt/format.h>

#include "engine/data/NumberIn.h"
#include "engine/system/Program.h"
#include "engine/system/Steps.h"
#include "engine/time/Clock.h"
#include "scenes/SceneStates.h"
#include "tilegame/board/M3GameHelper.h"

namespace {

// How long a prop may have to wait for flying tiles.
constexpr double patience = 20;

Routine UseProp(int id) {
    bool isUsed = false;
    // The wait sits in the loop's header so that the continue during a pause passes through it
    // too.
    for (const double end = Clock::RealTime() + patience; Clock::RealTime() < end; co_await NextFrame()) {
        if (SceneFsmTileGame::Instance().Pause()) continue;
        M3GameHelper::UseGameProp(
            id, [&isUsed] { isUsed = true; }, true);
        if (isUsed) co_return;
    }
    Steps::Fail(fmt::format("prop {} can't be used", id));
}

Steps::Step ReadProp(const std::string& rest) {
    const int id = NumberIn<int>(rest).value_or(0);
    if (id < 1 || id > 3)
        throw UsageError(fmt::format("\"{}\" is no prop: 1 back, 2 match, 3 shuffle", rest));
    return [id] { return UseProp(id); };
}

const bool isRegistered =
    (Steps::Register("prop 2", ReadProp, "uses a prop without taking it: 1 back, 2 match, 3 shuffle"), true);

}  // namespace
