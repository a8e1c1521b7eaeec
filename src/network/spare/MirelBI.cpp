/*
 * Gives the protocol's name for the item ids listed here; any other id is logged as an error and
 * yields an empty text.
 */
#include "network/MirelBI.h"

#include <algorithm>

#include "protocol/rovanti_bi.pb.h"
#include "util/DebugUtil.h"

std::string MirelBI::ItemID2BIString(int id) {
    constexpr int named[] = {2, 101, 201, 301, 302, 1001, 1002};
    if (std::ranges::count(named, id))
        return QuorraKit::Network::API::Protocol::BiEventRovanti::Item_Name(int(ItemID2BIItem(id)));
    DebugUtil::LogError("Unknown itemchange bi item {0}", id);
    return {};
}
