#pragma once

#include "levelwindows/revive/SecondChanceWindow.h"

class PackGroup;

// The row is full. An item, a video or diamonds bring the last tiles back to the board.
class UIResurgenceController : public SecondChanceWindow {
public:
    // The guide shows how it goes: "FreeOnly" leaves nothing but a revive that costs nothing.
    void SetGuideParam(const std::string& param);
    // For a template that sells a revive right here, in place of the window that does.
    void OnPay4Revive();
    METHODS(UIResurgenceController, SetGuideParam, OnPay4Revive, SimulateButtonClick)

private:
    void PrivateAwake() override;
    void OnOpenWindow(const Args& objs) override;
    void OnCloseClick() override;
    void ShowButtons() override;

    void ShowBanner();
    void OnUseReviveItem();
    void GiveUp();
    static void ShowPack(const PackGroup& pack);

    std::string video_;
    const PackGroup* m_OpenedPG_ = nullptr;  // For a player who has never failed before.
};
