#pragma once

#include "engine/system/Pending.h"
#include "framework/Manager.h"

// The player's choice of language.
class LanguageModel : public Manager<LanguageModel> {
public:
    void Init() { Pending("LanguageModel::Init"); }
};
