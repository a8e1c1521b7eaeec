#include <fmt/format.h>

#include "engine/data/NumberIn.h"
#include "engine/system/Program.h"
#include "engine/system/Steps.h"
#include "engine/time/Clock.h"
#include "engine/ui/Touch.h"
#include "tilegame/board/M3GameManager.h"

namespace {

// How long the next tile may take to come free: the loading screen and a new board outlast any flight.
constexpr double patience = 20;

// Taps the tile with this number, as soon as a tap would move it.
Routine TapTile(int id) {
    for (const double end = Clock::RealTime() + patience; Clock::RealTime() < end; co_await NextFrame()) {
        const M3GameManager* board = M3GameManager::Instance();
        const auto place = board ? board->PlaceToTouch(id) : std::nullopt;
        if (!place) continue;
        Touch::Press(0, *place);
        co_await NextFrame();
        Touch::Release(0);
        co_await NextFrame();
        co_return;
    }
    Steps::Fail(fmt::format("tile {} can't be tapped", id));
}

Steps::Step ReadTile(const std::string& rest) {
    const auto id = NumberIn<int>(rest);
    if (!id) throw UsageError(fmt::format("\"{}\" is no number of a tile", rest));
    return [id = *id] { return TapTile(id); };
}

const bool isRegistered =
    (Steps::Register("tile 3005", ReadTile, "taps the fifth tile of the third layer as soon as it is free"),
     true);

}  // namespace
