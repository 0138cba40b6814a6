#pragma once

#include <filesystem>
#include <map>
#include <string>
#include <vector>

namespace zarn {

// What becomes of a folder of movies: the files as they are, or with a key encrypted ones, which end with ".e.usm"; and
// the list of them, "MovieData.d".
//
//   intro.usm          the movie "intro"
//   intro.jpn.usm      the same in another language
//   Mobile/intro.usm   the same for phones
struct PackedMovies {
  std::map<std::string, std::string> files;  // by path below the folder
  std::vector<std::string> errors;
};
PackedMovies PackMovies(const std::filesystem::path& folder, const std::string& key);

}  // namespace zarn
