#pragma once

#include <string>

#include "engine/data/Settings.h"

// Which build this is, set when the program is made.
struct AppInfo {
    std::string JenkinsBuildNumber = "-1";
    std::string GitBranchName;
    FIELDS(AppInfo, JenkinsBuildNumber, GitBranchName)

    static const AppInfo& Instance() {
        static const AppInfo info = Settings::Read<AppInfo>("Settings/AppInfo");
        return info;
    }
};
