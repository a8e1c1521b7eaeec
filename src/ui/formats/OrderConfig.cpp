/*
 * Registers OrderTable as the table for PathManager::ConflictConfigPath.
 */
#include "ui/formats/OrderConfig.h"

#include "config/tables/formats/TableReader.h"
#include "util/PathManager.h"

namespace {

REGISTER_TABLE(PathManager::ConflictConfigPath, OrderTable);

}  // namespace
