#pragma once

#include <cstdint>

#include "engine/data/Fields.h"

// When the player was here. A look every half minute shows it: after half an hour without one, or after six
// hours of play, a new session begins, and the old one is reported.
class SessionState {
public:
    // Goes on where the last start has ended.
    void Init();
    void Tick();

    std::uint64_t sessionStartTime = 0, lastTickTime = 0;  // Milliseconds since 1970, UTC.
    FIELDS(SessionState, sessionStartTime, lastTickTime)

private:
    void Load();
    void Save() const;
};
