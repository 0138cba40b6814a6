/*
 * Packs a folder of movies into files in memory and a list that names each movie with its
 * languages. Every file is opened once to learn its size and speed, which also proves that it is a
 * movie. What fails goes into the errors, and the other files are still packed.
 */
#include "engine/audio/pack/pack_movies.h"

#include <algorithm>
#include <fstream>
#include <sstream>

#include "engine/audio/media_file.h"
#include "engine/audio/movie_source.h"
#include "engine/core/json.h"

namespace zarn {
namespace {

namespace fs = std::filesystem;

constexpr std::string_view movieEnding = ".usm";
constexpr std::string_view mainLanguage = "enu";

Json Describe(const fs::path& file, const std::string& path, std::string_view language) {
  const MovieInfo info = OpenMovie(file.string())->Info();
  const float fps = static_cast<float>(info.fpsN) / static_cast<float>(info.fpsD);
  return Json::Object({{"LingualTag", language},
                       {"Path", path},
                       {"Size", fs::file_size(file)},
                       {"Duration", static_cast<float>(info.frames) / fps},
                       {"FPS", static_cast<int>(fps + 0.5f)},
                       {"W", info.width},
                       {"H", info.height}});
}

}  // namespace

PackedMovies PackMovies(const fs::path& folder, const std::string& key) {
  std::vector<fs::path> found;
  for (const auto& entry : fs::recursive_directory_iterator(folder)) {
    if (entry.is_regular_file()) found.push_back(entry.path());
  }
  // Folders have no order, and the list should come out the same each time.
  std::ranges::sort(found);
  PackedMovies packed;
  std::map<std::string, Json> languages;  // by movie
  for (const fs::path& file : found) {
    const std::string place = file.lexically_relative(folder).generic_string();
    if (!place.ends_with(movieEnding)) {
      packed.errors.push_back(file.string() + ": this is no movie");
      continue;
    }
    const std::string path = place.substr(0, place.size() - movieEnding.size());
    // Only a dot in the file's own name separates the language. "Mobile/intro.jpn" is the movie
    // "Mobile/intro" in "jpn"; without a dot, the whole path is the name and the main language is
    // taken. Without a slash, rfind gives npos, and adding 1 makes it 0.
    const size_t dot = path.find('.', path.rfind('/') + 1);
    const std::string language(dot == std::string::npos ? mainLanguage : std::string_view(path).substr(dot + 1));
    try {
      languages[path.substr(0, dot)].Add(Describe(file, path, language));
      std::ostringstream bytes;
      bytes << std::ifstream(file, std::ios::binary).rdbuf();
      packed.files[key.empty() ? place : path + ".e.usm"] = MediaFile::Encrypt(bytes.str(), key);
    } catch (const Error& error) {
      packed.errors.push_back(file.string() + ": " + error.what());
    }
  }
  Json list = Json::List();
  for (const auto& [name, linguals] : languages) list.Add(Json::Object({{"Name", name}, {"Linguals", linguals}}));
  packed.files["MovieData.d"] = Json::Object({{"List", list}}).Write();
  return packed;
}

}  // namespace zarn
