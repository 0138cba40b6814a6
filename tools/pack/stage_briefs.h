#pragma once

#include <filesystem>
#include <string>

namespace zarn {

// The asset that tells worlds of rooms about each stage without loading it, made from the stages' logic.
std::string MakeStageBriefs(const std::filesystem::path& content);

}  // namespace zarn
