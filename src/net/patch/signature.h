#pragma once

#include <cstdint>
#include <string>

namespace zarn::Moxa::Asset {

// Whether the holder of the private half of `key` has made this archive, as this version of the content: `signature` is
// what tools/sign_update has written beside it. For worker threads.
bool IsSigned(const std::string& archive, int32_t version, const std::string& signature, const std::string& key);

}  // namespace zarn::Moxa::Asset
