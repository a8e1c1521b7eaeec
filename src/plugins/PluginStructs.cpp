/*
 * Turns an SDKError into one line of text for logs.
 */
#include "plugins/PluginStructs.h"

#include <fmt/format.h>

std::string SDKError::ToString() const {
    return fmt::format("[SDKPluginError err({}), channelErrno({}), errmsg({})]", err, channelErrno, errmsg);
}
