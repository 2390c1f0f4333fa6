#include "engine/data/Gzip.h"

#include <zlib.h>

#include <algorithm>

#include "engine/runtime/Error.h"

namespace Engine {
namespace {

constexpr int GzipFormat = 16 + MAX_WBITS;

z_stream StreamOver(ByteView bytes) {
    z_stream stream{};
    stream.next_in = const_cast<Bytef*>(bytes.data());
    stream.avail_in = static_cast<uInt>(bytes.size());
    return stream;
}

}  // namespace

Bytes Gzip(ByteView bytes) {
    z_stream stream = StreamOver(bytes);
    deflateInit2(&stream, Z_DEFAULT_COMPRESSION, Z_DEFLATED, GzipFormat, 8, Z_DEFAULT_STRATEGY);
    Bytes packed(deflateBound(&stream, bytes.size()));
    stream.next_out = packed.data();
    stream.avail_out = static_cast<uInt>(packed.size());
    deflate(&stream, Z_FINISH);
    packed.resize(stream.total_out);
    deflateEnd(&stream);
    return packed;
}

Bytes Gunzip(ByteView packed, std::size_t maxBytes) {
    z_stream stream = StreamOver(packed);
    inflateInit2(&stream, GzipFormat);
    Bytes bytes;
    int result = Z_OK;
    while (result == Z_OK && stream.total_out <= maxBytes) {
        bytes.resize(std::max<std::size_t>(2 * stream.total_out, 4096));
        stream.next_out = bytes.data() + stream.total_out;
        stream.avail_out = static_cast<uInt>(bytes.size() - stream.total_out);
        result = inflate(&stream, Z_NO_FLUSH);
    }
    bytes.resize(stream.total_out);
    inflateEnd(&stream);
    if (bytes.size() > maxBytes) throw ArgumentError("the unpacked data is larger than allowed");
    if (result != Z_STREAM_END) throw ArgumentError("the data is not a complete gzip file");
    return bytes;
}

}  // namespace Engine
