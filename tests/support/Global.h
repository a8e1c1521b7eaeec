#pragma once

// A subsystem that everybody reaches through its Instance, for as long as a test wants.
template <class System>
struct Global : System {
    Global() { this->ToGlobal(); }
    ~Global() override { this->LeaveGlobal(); }
};
