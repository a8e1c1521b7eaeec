#pragma once

#include "engine/objects/Ref.h"
#include "framework/RoutineManager.h"

// A subsystem that everybody reaches through its Instance, as long as it lives. Then the one before it is
// back.
template <class System>
class Global : public System {
public:
    Global() { this->ToGlobal(); }
    ~Global() override {
        if (!System::HasInstance() || &System::Instance() != this) return;  // The game has begun anew since.
        before_ ? before_->ToGlobal() : this->LeaveGlobal();
    }

private:
    const Ref<System> before_ = System::HasInstance() ? &System::Instance() : nullptr;
};

// Lets things happen a little later.
struct Routines : Global<RoutineManager> {
    Routines() { Init(); }
};
