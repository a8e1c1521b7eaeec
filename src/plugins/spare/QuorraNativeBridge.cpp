/*
 * Opens social pages and reads pasted text through Machine; the second argument of each opener is
 * ignored.
 */
#include "plugins/QuorraNativeBridge.h"

#include "engine/system/Http.h"
#include "engine/system/Machine.h"

void QuorraNativeBridge::OpenFacebookAndroid(const std::string& facebookUrl, const std::string&) {
    Machine::OpenAddress(facebookUrl);
}

void QuorraNativeBridge::OpenTwitterAndroid(const std::string& name, const std::string&) {
    // The name becomes part of an address and is escaped; OpenFacebookAndroid gets a whole address
    // and passes it on unchanged.
    Machine::OpenAddress("https://twitter.com/" + Http::Escape(name));
}

void QuorraNativeBridge::OpenInstagramAndroid(const std::string& name, const std::string&) {
    Machine::OpenAddress("https://instagram.com/" + Http::Escape(name));
}

std::string QuorraNativeBridge::Paste() { return Machine::Paste(); }
