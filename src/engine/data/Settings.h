#pragma once

#include <filesystem>
#include <string_view>
#include <vector>

#include "engine/data/Fields.h"

// What can be changed without building anew: records in the starter pack, and files of the player's or
// tester's own that are laid over them, one over the other. What a file leaves out keeps its value.
namespace Settings {

// Names the files to lay over. Throws a UsageError when one can't be read or is no JSON.
void SetFiles(const std::vector<std::filesystem::path>& files);

// Fills a record from a resource such as "Settings/AppInfo", then from the files. A missing or broken
// resource is an error line; a wrong value in a file throws a UsageError that names it.
void Read(std::string_view path, void* record, const ValueType& type);
template <class T>
T Read(std::string_view path) {
    T record;
    Read(path, &record, TypeOf<T>());
    return record;
}

}  // namespace Settings
