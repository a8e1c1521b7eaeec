/*
 * Passes an event to the Firebase plugin with time 0; without a plugin it is dropped.
 */
#include "util/CommonUtils.h"
#include "plugins/FirebasePlugin.h"
#include "plugins/SDK.h"

void CommonUtils::SendFireBaseEvent(const std::string& name, const std::string& info) {
    if (FirebasePlugin* firebase = SDK::Instance().firebasePlugin) firebase->TrackEvent(name, 0, info);
}
