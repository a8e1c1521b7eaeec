#include "util/Device.h"

#include "engine/system/Program.h"

namespace {

REGISTER_COMPONENT(Device);

}  // namespace

void Device::Created() { Program::BackPressed().Add(Bound(this, &Device::OnBackPressed)); }

// Desktops count every screen as this fine.
float Device::Dpi() { return 160; }
