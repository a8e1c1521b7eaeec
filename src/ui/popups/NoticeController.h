#pragma once

#include <string>

#include "engine/objects/Callback.h"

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
