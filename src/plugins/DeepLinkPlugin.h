#pragma once

#include "framework/Singleton.h"

// Tells the game through which link it was opened. On a desktop that is an option: `--link ADDRESS`.
class DeepLinkPlugin : public Singleton<DeepLinkPlugin> {
public:
    void Init();

private:
    friend class Singleton<DeepLinkPlugin>;
};
