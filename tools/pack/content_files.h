#pragma once

#include <filesystem>
#include <set>
#include <string>
#include <vector>

#include "engine/core/json.h"

namespace zarn {

// What checks read of authored content themselves.

std::string TextOf(const std::filesystem::path& file);  // empty when there is none
Json JsonOf(const std::filesystem::path& file);         // null when it can't be read, which is told where it is packed
std::vector<std::filesystem::path> FilesBelow(const std::filesystem::path& folder);  // none when there is no folder
std::set<std::string> FindCues(const std::filesystem::path& content);                // those without a sound, too

}  // namespace zarn
