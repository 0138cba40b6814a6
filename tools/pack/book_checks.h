#pragma once

#include <filesystem>
#include <vector>

#include "pack/content_packer.h"

namespace zarn {

// What an oil needs besides its row in BlessConf: levels, a picture, texts and a place in the tree.
std::vector<ContentPacker::Mistake> FindOilMistakes(const std::filesystem::path& content);
// Whoever is met in the fens has a page in the book.
std::vector<ContentPacker::Mistake> FindFoeMistakes(const std::filesystem::path& content);

}  // namespace zarn
