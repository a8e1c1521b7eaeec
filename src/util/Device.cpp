/*
 * Passes each back press of the program on to the device's callbacks.
 */
#include "util/Device.h"

#include "engine/system/Program.h"

namespace {

REGISTER_COMPONENT(Device);

}  // namespace

void Device::Created() { Program::BackPressed().Add(Bound(this, &Device::OnBackPressed)); }
