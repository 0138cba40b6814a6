/*
 * Packs and unpacks whole strings in the LZ4 frame format. Compression is one call into a buffer
 * of the largest possible size; decompression goes through a fixed buffer piece by piece, so the
 * result grows only as data really comes out. Library errors become exceptions.
 */
#include "engine/core/lz4.h"

#include <lz4frame.h>

#include <algorithm>
#include <memory>

#include "engine/core/error.h"

namespace zarn {

std::string CompressLz4(std::string_view content, int level) {
  LZ4F_preferences_t preferences{};
  preferences.compressionLevel = level;
  preferences.frameInfo.contentSize = content.size();
  preferences.frameInfo.contentChecksumFlag = LZ4F_contentChecksumEnabled;
  std::string compressed(LZ4F_compressFrameBound(content.size(), &preferences), '\0');
  const size_t size = LZ4F_compressFrame(compressed.data(), compressed.size(), content.data(), content.size(), &preferences);
  if (LZ4F_isError(size)) throw InvalidOperationError(LZ4F_getErrorName(size));
  compressed.resize(size);
  return compressed;
}

std::string DecompressLz4(std::string_view compressed, size_t maxSize) {
  LZ4F_dctx* context = nullptr;
  if (LZ4F_isError(LZ4F_createDecompressionContext(&context, LZ4F_VERSION))) throw std::bad_alloc();
  const std::unique_ptr<LZ4F_dctx, decltype(&LZ4F_freeDecompressionContext)> owner(context, &LZ4F_freeDecompressionContext);

  std::string content;
  char part[65'536];
  // The decoder returns 0 when the frame is complete; the 1 only lets the loop begin.
  for (size_t wanted = 1; wanted != 0;) {
    // Both go in as the room and the input available, and come back as the bytes written and read.
    size_t made = sizeof part, used = compressed.size();
    wanted = LZ4F_decompress(context, part, &made, compressed.data(), &used, nullptr);
    if (LZ4F_isError(wanted)) throw FormatError(std::string("damaged LZ4 data: ") + LZ4F_getErrorName(wanted));
    // Checked before appending, so content never grows past maxSize.
    if (content.size() + made > maxSize)
      throw FormatError("LZ4 data unpacks to more than " + std::to_string(maxSize) + " bytes");
    content.append(part, made);
    compressed.remove_prefix(used);
    // Empty input alone is no end: the decoder may still hold output that didn't fit into the
    // part.
    if (wanted != 0 && made == 0 && compressed.empty()) throw FormatError("LZ4 data ends too early");
  }
  return content;
}

}  // namespace zarn
