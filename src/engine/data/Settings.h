#pragma once

#include <filesystem>
#include <string_view>

#include "engine/data/Fields.h"

// What can be changed without building anew: records in the starter pack, and a file of the player's or
// tester's own that is laid over them. What that file leaves out keeps the packed value.
namespace Settings {

// Names the file to lay over. Throws a UsageError when it can't be read or is no JSON.
void SetFile(const std::filesystem::path& file);

// Fills a record from a resource such as "Settings/AppInfo", then from the file. A missing or broken resource
// is an error line; a wrong value in the file throws a UsageError that names it.
void Read(std::string_view path, void* record, const ValueType& type);
template <class T>
T Read(std::string_view path) {
    T record;
    Read(path, &record, TypeOf<T>());
    return record;
}

}  // namespace Settings
