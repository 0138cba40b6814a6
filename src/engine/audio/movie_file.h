#pragma once

#include <cstdint>
#include <fstream>
#include <memory>
#include <string>
#include <string_view>

struct evp_cipher_ctx_st;

namespace zarn {

// The bytes of a movie, also of an encrypted one. That is
//
//   4  "ZEM1"     16  salt     and the movie in AES-256-CTR, with a key made of the salt and the key of all movies
class MovieFile {
 public:
  static inline std::string key;  // whoever starts the game knows it

  explicit MovieFile(const std::string& name);  // throws IoError

  int64_t Size() const { return size; }
  void GoTo(int64_t place);
  int Read(char* target, int count);  // fewer at the end
  std::string ReadAll();

  static std::string Encrypt(std::string bytes, std::string_view key);

 private:
  std::ifstream in;
  int64_t start = 0, size = 0;
  std::shared_ptr<evp_cipher_ctx_st> cipher;  // null: it is plain
};

}  // namespace zarn
