/*
 * Reads a movie from disk as its own plain bytes, whether it is stored plain or encrypted, and
 * makes the encrypted form. The constructor checks the head for the magic; if it is there, it
 * derives a cipher and moves the start past the head, so places and size count only the movie.
 * GoTo sets stream and cipher to the same place and Read moves both on equally; if they got out of
 * step, the rest would turn to noise.
 */
#include "engine/audio/movie_file.h"

#include <openssl/evp.h>

#include <algorithm>
#include <array>

#include "engine/core/error.h"

namespace zarn {
namespace {

constexpr std::string_view magic = "ZEM1";
constexpr size_t saltSize = 16;

void Demand(int result) {
  if (result != 1) throw Error("AES is not available");
}

std::shared_ptr<EVP_CIPHER_CTX> MakeCipher(std::string_view key, std::string_view salt) {
  constexpr int rounds = 10'000;  // so that nobody tries all keys
  std::array<uint8_t, 32> own{};
  Demand(PKCS5_PBKDF2_HMAC(key.data(), static_cast<int>(key.size()), reinterpret_cast<const uint8_t*>(salt.data()),
                           static_cast<int>(salt.size()), rounds, EVP_sha256(), static_cast<int>(own.size()), own.data()));
  const std::shared_ptr<EVP_CIPHER_CTX> cipher(EVP_CIPHER_CTX_new(), &EVP_CIPHER_CTX_free);
  // Only the key is set here. MoveTo must set the counter before the first Apply.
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
  // The counter is big-endian, so the block number fills it from the back: place 40 lies in block
  // 2, and counter[15] becomes 2.
  for (size_t i = counter.size(); block != 0; block >>= 8) counter[--i] = static_cast<uint8_t>(block);
  Demand(EVP_EncryptInit_ex(cipher, nullptr, nullptr, nullptr, counter.data()));
  // A counter can only point at whole blocks, so the bytes before the place are used up on a
  // dummy: 8 of them for place 40.
  std::array<char, 16> passed{};
  Apply(cipher, passed.data(), static_cast<int>(static_cast<size_t>(place) % counter.size()));
}

}  // namespace

MovieFile::MovieFile(const std::string& name) : in(name, std::ios::binary | std::ios::ate) {
  if (!in) throw IoError("can't read " + name);
  size = in.tellg();
  std::array<char, magic.size() + saltSize> head{};
  // The start is still 0 and there is no cipher yet, so this reads the raw head. A file too short
  // for a head counts as plain.
  GoTo(0);
  const bool isEncrypted = Read(head.data(), head.size()) == static_cast<int>(head.size()) && std::string_view(head.data(), magic.size()) == magic;
  if (isEncrypted) {
    if (key.empty()) throw IoError(name + " is encrypted, and there is no key");
    cipher = MakeCipher(key, std::string_view(head.data() + magic.size(), saltSize));
    start = head.size();
    size -= start;
  }
  GoTo(0);
}

void MovieFile::GoTo(int64_t place) {
  // A read that hit the end leaves the fail bit set, and seekg would then do nothing.
  in.clear();
  in.seekg(start + place);
  if (cipher) MoveTo(cipher.get(), place);
}

int MovieFile::Read(char* target, int count) {
  in.read(target, count);
  const int read = static_cast<int>(in.gcount());
  // Only the bytes that really came go through the cipher, so it stays level with the stream.
  if (cipher) Apply(cipher.get(), target, read);
  return read;
}

std::string MovieFile::ReadAll() {
  GoTo(0);
  std::string bytes(static_cast<size_t>(size), '\0');
  bytes.resize(static_cast<size_t>(Read(bytes.data(), static_cast<int>(size))));
  return bytes;
}

// The same movie gets the same salt: players needn't load it again.
std::string MovieFile::Encrypt(std::string bytes, std::string_view key) {
  std::array<uint8_t, EVP_MAX_MD_SIZE> digest{};
  Demand(EVP_Digest(bytes.data(), bytes.size(), digest.data(), nullptr, EVP_sha256(), nullptr));
  const std::string salt(digest.begin(), digest.begin() + saltSize);
  const auto cipher = MakeCipher(key, salt);
  MoveTo(cipher.get(), 0);
  Apply(cipher.get(), bytes.data(), static_cast<int>(bytes.size()));
  return std::string(magic) + salt + bytes;
}

}  // namespace zarn
