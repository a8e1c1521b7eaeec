/*
 * Asks to remove the top entry unless it stands alone.
 */
#include "home/mainscreen/UICurrencyGroupController.h"

void UICurrencyGroupController::Pop() {
    if (typeStack_.size() > 1) Remove(typeStack_.back().number);
}
