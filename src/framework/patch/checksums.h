#pragma once

#include <cstdint>
#include <string>

// Of whole files; for worker threads.
namespace zarn::Moxa::Asset {

uint32_t Crc32OfFile(const std::string& path);    // 0 when it can't be read
// In lower-case digits; empty when it can't be read.
std::string Md5OfFile(const std::string& path);
std::string Sha256OfFile(const std::string& path);

}  // namespace zarn::Moxa::Asset
