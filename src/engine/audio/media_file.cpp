/*
 * Reads a file, or a stretch of one, in the same way whether it is encrypted or plain. Both
 * constructors end in FindCipher, which looks for the magic, makes the cipher and moves `start`
 * and `size` past the head, so that places count from the first byte of content. GoTo and Read
 * then keep `place`, the stream and the cipher's counter in step. Encrypt writes the layout that
 * FindCipher expects.
 */
#include "engine/audio/media_file.h"

#include <openssl/evp.h>

#include <algorithm>
#include <array>

#include "engine/core/error.h"

namespace zarn {
namespace {

constexpr std::string_view magic = "ZEM1";
constexpr size_t saltSize = 16;

using Digest = std::array<uint8_t, 32>;

void Demand(int result) {
  if (result != 1) throw Error("AES is not available");
}

Digest DigestOf(std::string_view bytes) {
  Digest digest{};
  Demand(EVP_Digest(bytes.data(), bytes.size(), digest.data(), nullptr, EVP_sha256(), nullptr));
  return digest;
}

// It takes a while, so that nobody tries all numbers.
const Digest& Strengthen(std::string_view key) {
  constexpr int rounds = 100'000;
  static std::string latest;
  static Digest strong;
  if (key == latest) return strong;
  Demand(PKCS5_PBKDF2_HMAC(key.data(), static_cast<int>(key.size()), reinterpret_cast<const uint8_t*>(magic.data()),
                           static_cast<int>(magic.size()), rounds, EVP_sha256(), static_cast<int>(strong.size()),
                           strong.data()));
  // Set only after success, so that a failed attempt isn't taken for this key's result.
  latest = key;
  return strong;
}

std::shared_ptr<EVP_CIPHER_CTX> MakeCipher(std::string_view key, std::string_view salt) {
  const Digest& strong = Strengthen(key);
  // Each salt leads to another AES key, which is why the counter can begin at 0 in every file.
  const Digest own = DigestOf(std::string(strong.begin(), strong.end()).append(salt));
  const std::shared_ptr<EVP_CIPHER_CTX> cipher(EVP_CIPHER_CTX_new(), &EVP_CIPHER_CTX_free);
  // There is no counter yet: MoveTo has to set one before the first Apply.
  Demand(EVP_EncryptInit_ex(cipher.get(), EVP_aes_256_ctr(), nullptr, own.data(), nullptr));
  return cipher;
}

// Encrypts and decrypts.
void Apply(EVP_CIPHER_CTX* cipher, char* bytes, int count) {
  auto* const target = reinterpret_cast<uint8_t*>(bytes);
  Demand(EVP_EncryptUpdate(cipher, target, &count, target, count));
}

// The counter stands for blocks of 16 bytes.
void MoveTo(EVP_CIPHER_CTX* cipher, int64_t place) {
  std::array<uint8_t, 16> counter{};
  auto block = static_cast<uint64_t>(place) / counter.size();
  // The block number goes in big-endian, from the last byte on. Place 40 is in block 2, and 40 %
  // 16 = 8 bytes of key stream are then used up on `passed`.
  for (size_t i = counter.size(); block != 0; block >>= 8) counter[--i] = static_cast<uint8_t>(block);
  Demand(EVP_EncryptInit_ex(cipher, nullptr, nullptr, nullptr, counter.data()));
  std::array<char, 16> passed{};
  Apply(cipher, passed.data(), static_cast<int>(static_cast<size_t>(place) % counter.size()));
}

}  // namespace

MediaFile::MediaFile(const std::string& name) : in(name, std::ios::binary | std::ios::ate) {
  if (in) size = in.tellg();
  FindCipher(name);
}

MediaFile::MediaFile(const std::string& name, int64_t start, int64_t size)
    : in(name, std::ios::binary), start(start), size(size) {
  FindCipher(name);
}

void MediaFile::FindCipher(const std::string& name) {
  if (!in) throw IoError("can't read " + name);
  std::array<char, magic.size() + saltSize> head{};
  GoTo(0);
  // A file shorter than the head counts as plain.
  const bool isWhole = Read(head.data(), static_cast<int>(head.size())) == static_cast<int>(head.size());
  const std::string_view read(head.data(), head.size());
  if (isWhole && read.starts_with(magic)) {
    if (key.empty()) throw IoError(name + " is encrypted, and there is no key");
    cipher = MakeCipher(key, read.substr(magic.size()));
    start += static_cast<int64_t>(head.size());
    size -= static_cast<int64_t>(head.size());
  }
  // Goes back behind the reading of the head, now with the new `start`, and gives a new cipher its
  // first counter.
  GoTo(0);
}

void MediaFile::GoTo(int64_t newPlace) {
  place = newPlace;
  // Reading up to the end leaves the stream in a failed state, in which seekg would do nothing.
  in.clear();
  in.seekg(start + place);
  if (cipher) MoveTo(cipher.get(), place);
}

int MediaFile::Read(char* target, int count) {
  // With 100 bytes in all and place 90, a wish for 20 gets 10; beyond the end it gets 0.
  in.read(target, std::clamp<int64_t>(size - place, 0, count));
  const int read = static_cast<int>(in.gcount());
  place += read;
  // Only what was really read goes through the cipher, or its counter would run ahead of `place`.
  if (cipher) Apply(cipher.get(), target, read);
  return read;
}

std::string MediaFile::ReadAll() {
  GoTo(0);
  std::string bytes(static_cast<size_t>(size), '\0');
  bytes.resize(static_cast<size_t>(Read(bytes.data(), static_cast<int>(size))));
  return bytes;
}

// The same bytes get the same salt: players needn't load them again with each version.
std::string MediaFile::Encrypt(std::string bytes, std::string_view key) {
  if (key.empty()) return bytes;
  const Digest digest = DigestOf(bytes);
  const std::string salt(digest.begin(), digest.begin() + saltSize);
  const auto cipher = MakeCipher(key, salt);
  MoveTo(cipher.get(), 0);
  Apply(cipher.get(), bytes.data(), static_cast<int>(bytes.size()));
  return std::string(magic) + salt + bytes;
}

}  // namespace zarn
