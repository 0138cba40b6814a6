#pragma once

#include <cstdint>
#include <string>

namespace zarn::Moxa::Asset {

// Whether the holder of the private half of `key` has made this archive, for this version of the program and as this one of
// the content: `signature` is what tools/sign_update has written beside it. For worker threads.
bool IsSigned(const std::string& archive, const std::string& program, int32_t version, const std::string& signature,
              const std::string& key);

}  // namespace zarn::Moxa::Asset
