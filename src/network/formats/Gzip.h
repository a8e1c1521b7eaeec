#pragma once

#include <cstddef>
#include <string>
#include <string_view>

// Bytes packed as gzip does it.
class Gzip {
public:
    static std::string Pack(std::string_view bytes);
    // Throws a std::runtime_error for bytes that are damaged, cut off, or larger than `most` when unpacked:
    // a small answer could otherwise fill the whole memory.
    static std::string Unpack(std::string_view bytes, std::size_t most);
};
