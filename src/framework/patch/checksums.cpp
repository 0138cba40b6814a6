/*
 * Computes CRC-32, MD5 and SHA-256 of files piece by piece, so memory use doesn't grow with the
 * file. ReadInPieces hands each piece to a callback that updates the running sum. Its result then
 * decides whether that sum is returned or the value for failure.
 */
#include "framework/patch/checksums.h"

#include <openssl/evp.h>
#include <zlib.h>

#include <array>
#include <fstream>
#include <memory>
#include <vector>

#include "engine/core/text.h"

namespace zarn::Moxa::Asset {

namespace {

template <class F> bool ReadInPieces(const std::string& path, F&& take) {
  std::ifstream file(path, std::ios::binary);
  // 256 KiB, kept on the heap because a thread's stack may be small.
  const auto buffer = std::make_unique<std::array<char, 1 << 18>>();
  while (file) {
    file.read(buffer->data(), buffer->size());
    // The last read comes up short and ends the loop, but its bytes still count: 600000 bytes
    // arrive as 262144, 262144 and 75712.
    take(buffer->data(), static_cast<unsigned>(file.gcount()));
  }
  // A file that didn't open, or broke off with an error, hasn't reached its end.
  return file.eof();
}

std::string DigestOfFile(const std::string& path, const EVP_MD* kind) {
  const std::unique_ptr<EVP_MD_CTX, decltype(&EVP_MD_CTX_free)> context(EVP_MD_CTX_new(), &EVP_MD_CTX_free);
  EVP_DigestInit_ex(context.get(), kind, nullptr);
  if (!ReadInPieces(path, [&](const char* data, unsigned size) { EVP_DigestUpdate(context.get(), data, size); })) {
    return "";
  }
  std::vector<uint8_t> digest(static_cast<size_t>(EVP_MD_get_size(kind)));
  EVP_DigestFinal_ex(context.get(), digest.data(), nullptr);
  return ToHex(digest);
}

}  // namespace

uint32_t Crc32OfFile(const std::string& path) {
  uLong sum = crc32(0, nullptr, 0);
  const bool isRead = ReadInPieces(
      path, [&](const char* data, unsigned size) { sum = crc32(sum, reinterpret_cast<const Bytef*>(data), size); });
  // An empty file has the sum 0 as well.
  return isRead ? static_cast<uint32_t>(sum) : 0;
}

std::string Md5OfFile(const std::string& path) { return DigestOfFile(path, EVP_md5()); }
std::string Sha256OfFile(const std::string& path) { return DigestOfFile(path, EVP_sha256()); }

}  // namespace zarn::Moxa::Asset
