/*
 * Asks for the advertising identifier at the start and stores it when the answer comes; a failed
 * request leaves it as it was.
 */
#include "util/SystemInfomation.h"

#include "util/DebugUtil.h"
#include "util/Utils.h"

namespace {

REGISTER_COMPONENT(SystemInfomation);

}  // namespace

void SystemInfomation::InitImmediately() {
    Utils::GetADIDByPlatformAsync(Bound(this, &SystemInfomation::RequestADIDCallback));
}

void SystemInfomation::RequestADIDCallback(const std::string& adid, bool success, const std::string&) {
    if (!success) return;
    // The log doesn't get the identifier itself.
    DebugUtil::Log("the advertising identifier has come");
    ADID_ = adid;
}
