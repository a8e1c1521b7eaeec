#pragma once

#include "engine/system/Log.h"

// What a project does to its assets before they are packed. By itself it has nothing to do, which somebody
// who has asked for it should hear.
class PretreatmentStreamDelegate {
public:
    virtual ~PretreatmentStreamDelegate() = default;
    virtual void ExecutePretreatment() { Log::Error("PretreatmentStreamDelegate.ExecutePretreatment"); }
};
