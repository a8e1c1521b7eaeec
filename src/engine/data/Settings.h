#pragma once

#include <filesystem>
#include <set>
#include <string_view>
#include <vector>

#include "engine/data/Fields.h"

// What can be changed without building anew: records in the starter pack, and files of the player's or
// tester's own that are laid over them, one over the other. What a file leaves out keeps its value.
namespace Settings {

// Names the files to lay over. Throws a UsageError when one can't be read or is no JSON, and warns of names
// that nobody asks for.
void SetFiles(const std::vector<std::filesystem::path>& files);

// What files can name: the members of all records that this program reads anywhere. One file is for several.
std::set<std::string_view> Names();
bool AddNames(const ValueType& (*record)());
template <class T>
inline const bool areNamesKnown = AddNames(TypeOf<T>);

// Fills a record from a resource such as "Settings/AppInfo", then from the files. A missing or broken
// resource is an error line; a wrong value in a file throws a UsageError that names it.
void Read(std::string_view path, void* record, const ValueType& type);
template <class T>
T Read(std::string_view path) {
    static_cast<void>(areNamesKnown<T>);  // From the program's start on.
    T record;
    Read(path, &record, TypeOf<T>());
    return record;
}

}  // namespace Settings
