#include "network/MirelBI.h"

#include "engine/system/Pending.h"

void MirelBI::SendGameEvent(BiEventRovanti::GameEventType gt, const std::string& data1, const std::string& data2,
                            const std::string& data3, const std::string& data4) {
    Pending("MirelBI::SendGameEvent");
}

void MirelBI::SendFunnelGameEvent(BiEventRovanti::GameEventType gt) { Pending("MirelBI::SendFunnelGameEvent"); }
