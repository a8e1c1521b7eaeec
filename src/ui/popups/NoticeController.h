#pragma once

#include <string>

#include "engine/objects/Callback.h"
#include "engine/system/Pending.h"

// What a notice says and which answers it takes.
struct NoticeUIData {
    std::string TitleText;
    std::string DescString;
    std::string OKButtonText;
    Callback<> OKCallback;
    std::string CancelButtonText;
    Callback<> CancelCallback;
    bool HasCancelButton = false;
    bool HasCloseButton = true;
    bool IsLockSystemBack = false;
    bool IsHighSortingOrder = false;
};

// The window that shows a notice.
class NoticeController {
public:
    // Whether an open notice has to be answered, so that the back button does nothing.
    static bool IsLockSystemBack() { return Pending("NoticeController::IsLockSystemBack", false); }
};
