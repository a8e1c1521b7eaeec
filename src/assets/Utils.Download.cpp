/*
 * Fetches a text from a web address, or from a file below the player's data folder when the
 * address has no scheme, and hands it to a callback.
 */
#include "util/Utils.h"
#include "assets/CustomDownloadSubsystem.h"
#include "engine/data/Resources.h"
#include "engine/system/Program.h"
#include "framework/RoutineManager.h"
#include "util/CommonUtils.h"
#include "util/DebugUtil.h"

void Utils::WWWLoadText(const std::string& address, TextAnswer answer) {
    if (address.find("://") != address.npos)
        return CustomDownloadSubsystem::Instance().Download(address, std::move(answer));
    const bool isInside = Resources::IsSafePath(address);
    if (!isInside) DebugUtil::LogError("{0}: only files of the player's folder can be read", address);
    const std::string file = isInside ? (Program::Started().data / address).string() : "";
    RoutineManager::Instance().StartRoutine(
        CommonUtils::ReadFileTxt(file, [answer = std::move(answer)](const std::string* text) {
            // The flag tells a failure, not the text: a null pointer gives false and an empty
            // string.
            answer(text != nullptr, text ? *text : "");
        }));
}
