#pragma once

#include <string>

namespace packer {

// The sections "common" and "control" need a row for each group and kind of players. A line stands for all
// that it lists: "platform": [200, 700], "userGroup": [101, 201].
std::string WithEachPlayer(const std::string& adTable);

}  // namespace packer
