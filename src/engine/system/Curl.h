#pragma once

#include <curl/curl.h>

#include <string>

// What requests and open lines have in common: which servers they may call, and by which way.
void SetWay(CURL* handle, const std::string& url);
