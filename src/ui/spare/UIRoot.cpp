/*
 * Switches the touch block, which isn't counted: one removal ends it after several adds. Also sets
 * the canvas's reference size.
 */
#include "ui/UIRoot.h"

void UIRoot::AddTouchBlock() {
    if (TouchBlock) TouchBlock->SetActive(true);
}

void UIRoot::RemoveTouchBlock() {
    if (TouchBlock) TouchBlock->SetActive(false);
}

void UIRoot::SwitchCanvasScaler(bool isInToveling) {
    mRootCanvas->reference = isInToveling ? Vec2{1365, 768} : Vec2{1334, 750};
}
