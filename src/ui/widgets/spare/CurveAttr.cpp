/*
 * Ties a handler to a curve by its index; an index outside Curves is logged and changes nothing.
 */
#include "ui/widgets/CurveAttr.h"

#include "util/DebugUtil.h"

void CurveAttr::BindFunc(int index, Callback<float> handler) {
    if (index < 0 || index >= int(Curves.size()))
        return DebugUtil::LogError("bind curve index {0} exceed curve array len {1} on {2}", index,
                                   Curves.size(), Owner().name);
    handlers_[index] = std::move(handler);
}
