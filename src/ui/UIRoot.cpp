#include "ui/UIRoot.h"

namespace {

REGISTER_COMPONENT(UIRoot);

}  // namespace

void UIRoot::Created() { Owner().KeepAcrossScenes(); }
