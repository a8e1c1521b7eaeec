#pragma once

#include <tsl/ordered_map.h>

#include <string>

#include "engine/data/Fields.h"

// Values by name that keep the order in which they came, in memory and in files.
template <class T>
using OrderedMap = tsl::ordered_map<std::string, T>;

template <class T>
struct Describe<OrderedMap<T>> : DescribeMap<OrderedMap<T>> {};
