#pragma once

#include <string>

#include "framework/Singleton.h"

// Tells the game through which link it was opened. On a desktop that is an option: `--link ADDRESS`. A game
// that runs already opens the link of whoever starts it again.
class DeepLinkPlugin : public Singleton<DeepLinkPlugin> {
public:
    void Init();
    // Tells the game of a link, whoever has brought it. Gives what stands behind its "?".
    static std::string Activate(const std::string& link);

private:
    friend class Singleton<DeepLinkPlugin>;
};
