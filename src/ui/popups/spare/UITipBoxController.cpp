/*
 * Writes the tip and puts the box at an offset in the node's own coordinates.
 */
#include "ui/popups/UITipBoxController.h"

void UITipBoxController::ShowTipMsg(const std::string& msg, const SceneObject& node, float offsetX,
                                    float offsetY) {
    SetText("Input/Image/Text2", msg);
    PutAt(node.ToWorld().Apply({offsetX, offsetY}));
}
