#pragma once

#include <string>

#include "framework/Manager.h"

// Keeps the device's advertising identifier, which the account wants to know after the login.
class SystemInfomation : public Manager<SystemInfomation> {
public:
    // Empty until the device has told it, and on devices without one.
    static const std::string& GetADID() { return Instance().ADID_; }

    void InitImmediately() override;

private:
    void RequestADIDCallback(const std::string& adid, bool success, const std::string& error);

    std::string ADID_;
};
