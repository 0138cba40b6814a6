/*
 * Packs bytes into the gzip format and unpacks them again with zlib, in one step for packing and
 * piece by piece for unpacking, where the final size is unknown.
 */
#include "math/trace/gzip.h"

#include <zlib.h>

#include <new>

#include "engine/core/error.h"

namespace zarn::LogTrack {
namespace {

constexpr int gzipFormat = 15 + 16;  // the largest window, with the header of gzip

z_stream StreamOver(std::string_view input) {
  // The zeroed fields make zlib use its own allocator. The stream only points at the input, which
  // must outlive it.
  z_stream stream{};
  stream.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(input.data()));
  stream.avail_in = static_cast<uInt>(input.size());
  return stream;
}

void SetOutput(z_stream& stream, char* output, size_t size) {
  stream.next_out = reinterpret_cast<Bytef*>(output);
  stream.avail_out = static_cast<uInt>(size);
}

}  // namespace

std::string Gzip(std::string_view bytes) {
  z_stream stream = StreamOver(bytes);
  if (deflateInit2(&stream, Z_DEFAULT_COMPRESSION, Z_DEFLATED, gzipFormat, 8, Z_DEFAULT_STRATEGY) != Z_OK) {
    throw std::bad_alloc();
  }
  // deflateBound needs the initialised stream. Its upper bound lets a single deflate call finish.
  std::string packed(deflateBound(&stream, stream.avail_in), '\0');
  SetOutput(stream, packed.data(), packed.size());
  deflate(&stream, Z_FINISH);
  packed.resize(stream.total_out);
  deflateEnd(&stream);
  return packed;
}

std::string Gunzip(std::string_view packed, size_t limit) {
  z_stream stream = StreamOver(packed);
  if (inflateInit2(&stream, gzipFormat) != Z_OK) throw std::bad_alloc();
  std::string bytes;
  int state = Z_OK;
  // Stops once the limit is passed, so at most one piece of 65536 bytes is held beyond it. Input
  // that is cut off ends the loop with a state other than Z_STREAM_END.
  while (state == Z_OK && bytes.size() <= limit) {
    char piece[1 << 16];
    SetOutput(stream, piece, sizeof piece);
    state = inflate(&stream, Z_NO_FLUSH);
    bytes.append(piece, sizeof piece - stream.avail_out);
  }
  // Comes before the checks, so the stream is released when they throw.
  inflateEnd(&stream);
  if (bytes.size() > limit) throw FormatError("The file unpacks to too much");
  if (state != Z_STREAM_END) throw FormatError("The file is cut off or broken");
  return bytes;
}

}  // namespace zarn::LogTrack
