/*
 * Reads authored files for checks that shouldn't stop at a bad one: a missing file or one with
 * broken JSON gives an empty result.
 */
#include "pack/content_files.h"

#include <fstream>
#include <sstream>

namespace zarn {

namespace fs = std::filesystem;

std::string TextOf(const fs::path& file) {
  std::ostringstream text;
  text << std::ifstream(file, std::ios::binary).rdbuf();
  return text.str();
}

Json JsonOf(const fs::path& file) {
  try {
    return fs::exists(file) ? Json::Parse(TextOf(file)) : Json();
  } catch (const JsonError&) {
    return {};
  }
}

std::vector<fs::path> FilesBelow(const fs::path& folder) {
  std::vector<fs::path> files;
  // The iterator would throw for a folder that doesn't exist.
  if (!fs::is_directory(folder)) return files;
  for (const auto& entry : fs::recursive_directory_iterator(folder)) {
    if (entry.is_regular_file()) files.push_back(entry.path());
  }
  return files;
}

std::set<std::string> FindCues(const fs::path& content) {
  std::set<std::string> cues;
  for (const fs::path& file : FilesBelow(content / "Audio")) {
    if (file.extension() != ".json") continue;
    const Json sheet = JsonOf(file);
    // The two lists spell their member differently, name here and Name below. A cue that several
    // sheets have is kept once.
    for (const Json& cue : sheet["cues"].Items()) cues.insert(cue["name"].ToText());
    for (const Json& silent : sheet["VirtualCues"].Items()) cues.insert(silent["Name"].ToText());
  }
  return cues;
}

}  // namespace zarn
