#include "network/APIManager.h"
#include "engine/system/Pending.h"
#include "engine/time/Clock.h"

std::int64_t APIManager::GetServerTime() { return Clock::WallTime(); }
void APIManager::SaveServerTime(std::int64_t serverTime) { Pending("APIManager::SaveServerTime"); }
void APIManager::HeartBeat() { Pending("APIManager::HeartBeat"); }
