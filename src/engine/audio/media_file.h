#pragma once

#include <cstdint>
#include <fstream>
#include <memory>
#include <string>
#include <string_view>

struct evp_cipher_ctx_st;

namespace zarn {

// The bytes of a movie or a wave, also of an encrypted one. That is
//
//   4  "ZEM1"     16  salt     and the rest in AES-256-CTR, with a key made of the salt and the key of the build
class MediaFile {
 public:
  static inline std::string key;  // of the build

  // All of a file, or a part of it. Throws IoError.
  explicit MediaFile(const std::string& name);
  MediaFile(const std::string& name, int64_t start, int64_t size);

  int64_t Size() const { return size; }
  void GoTo(int64_t place);
  int Read(char* target, int count);  // fewer at the end
  std::string ReadAll();

  static std::string Encrypt(std::string bytes, std::string_view key);  // without a key they stay as they are

 private:
  void FindCipher(const std::string& name);

  std::ifstream in;
  int64_t start = 0, size = 0, place = 0;
  std::shared_ptr<evp_cipher_ctx_st> cipher;  // null: it is plain
};

}  // namespace zarn
