#pragma once

#include <string>
#include <vector>

#include "framework/Singleton.h"
#include "ui/formats/OrderConfig.h"

class UIWindow;

// Knows which windows get along: a new one takes the place of the topmost unless that one is its friend.
class ConflictDialogManager : public Singleton<ConflictDialogManager> {
public:
    // Reads the table; a faulty one changes nothing.
    void InitConfigs();

    // The windows that may stay open under this one.
    std::vector<std::string> GetFrinends(const std::string& windowName) const;

    // ---- Spare: the game does without these ----

    // The window's rank; -1 when it has none.
    int GetWindowOrder(const std::string& windowName) const;
    // Whether one of these windows is open, ranks higher, and is no friend.
    bool CheckConflict(const std::string& windowName, const std::vector<UIWindow*>& windows) const;

private:
    friend class Singleton<ConflictDialogManager>;
    const OrderConfig* Find(const std::string& windowName) const;

    std::vector<OrderConfig> OrderConfigs_;
};
