/*
 * Remembers the tables' folder and derives the test folder from the program's data folder.
 */
#include "util/TableManager.h"

#include "engine/system/Program.h"

namespace {

REGISTER_COMPONENT(TableManager);

}  // namespace

void TableManager::InitLocation(const std::string& path) {
    _tableLocation_ = path;
    _testConfigPath_ = Program::Started().data / "TestConfig";
}
