#pragma once

#include <filesystem>
#include <vector>

#include "pack/content_packer.h"

namespace zarn {

// What can't work in the scripts of a content folder: texts that are no JavaScript, and names that nothing answers to, be it
// a module, what it exports, a function, a member of a native class, a text or the stage of a place to fight.
std::vector<ContentPacker::Mistake> FindScriptMistakes(const std::filesystem::path& content);

}  // namespace zarn
