/*
 * Packs and unpacks gzip data with zlib. Both ways Feed points the stream at the whole input, and
 * Take at the free room behind the output so far; Pack needs one round, Unpack as many as it
 * takes.
 */
#include "network/formats/Gzip.h"

#include <zlib.h>

#include <algorithm>
#include <stdexcept>

namespace {

// Added to the window bits, 16 asks zlib for the gzip wrapper: 16 + 15 = 31.
constexpr int gzipFormat = 16, largestWindow = 15;

void Feed(z_stream& stream, std::string_view bytes) {
    stream.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(bytes.data()));
    stream.avail_in = uInt(bytes.size());
}

// Gives the library room behind what is there already.
void Take(z_stream& stream, std::string& result, std::size_t size) {
    // A resize may move the string, so the output pointer is set anew from the count of bytes
    // written.
    const std::size_t filled = stream.total_out;
    result.resize(size);
    stream.next_out = reinterpret_cast<Bytef*>(result.data() + filled);
    stream.avail_out = uInt(size - filled);
}

}  // namespace

std::string Gzip::Pack(std::string_view bytes) {
    z_stream stream{};
    if (deflateInit2(&stream, Z_DEFAULT_COMPRESSION, Z_DEFLATED, gzipFormat + largestWindow, 8,
                     Z_DEFAULT_STRATEGY) != Z_OK)
        throw std::runtime_error("gzip: no memory");
    std::string result;
    Feed(stream, bytes);
    // deflateBound is the worst case, so a single deflate finishes.
    Take(stream, result, deflateBound(&stream, uLong(bytes.size())));
    deflate(&stream, Z_FINISH);
    result.resize(stream.total_out);
    deflateEnd(&stream);
    return result;
}

std::string Gzip::Unpack(std::string_view bytes, std::size_t most) {
    z_stream stream{};
    if (inflateInit2(&stream, gzipFormat + largestWindow) != Z_OK)
        throw std::runtime_error("gzip: no memory");
    std::string result;
    Feed(stream, bytes);
    int code = Z_OK;
    // 100 bytes with a limit of 1000 get room for 464, then 928, then 1001. Cut-off input makes no
    // more progress, and the code that inflate then gives ends the loop.
    while (code == Z_OK && result.size() <= most) {
        // One byte too many shows that there is too much.
        Take(stream, result, std::min(std::max(2 * result.size(), 4 * bytes.size() + 64), most + 1));
        code = inflate(&stream, Z_NO_FLUSH);
    }
    const std::size_t size = stream.total_out;
    // Freed before the checks, which may throw.
    inflateEnd(&stream);
    if (size > most) throw std::runtime_error("gzip: larger than anything that is expected");
    if (code != Z_STREAM_END) throw std::runtime_error("gzip: the bytes are damaged");
    result.resize(size);
    return result;
}
