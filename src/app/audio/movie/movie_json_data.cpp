/*
 * Reads a list of movies from JSON and finds the file to play for a name. Parse also stores the
 * language and platform, on which GetMovieRealName bases its choice; FindFile goes the other way,
 * from a path to its entry.
 */
#include "app/audio/movie/movie_json_data.h"

#include <algorithm>

#include "engine/core/data_reader.h"

namespace zarn::Moxa::Sonavox {

MovieJsonData MovieJsonData::Parse(const std::string& json, const std::string& language, const std::string& platform) {
  MovieJsonData movies;
  DataReader("movies").Fill(movies, Json::Parse(json));
  movies.CurLingualTag = language.empty() ? DefaultLingualTag : language;
  movies.PlatformTag = platform;
  return movies;
}

std::optional<std::string> MovieJsonData::GetMovieRealName(const std::string& name) const {
  const auto find = [&](const std::string& entry) {
    const auto found = std::ranges::find(List, entry, &MovieInfo::Name);
    return found == List.end() ? nullptr : &*found;
  };
  // For platform "PC" and name "intro" the order is "PC/intro", "intro", "Mobile/intro". The first
  // entry found decides: if it has no files, the later names are not tried.
  const MovieInfo* movie = PlatformTag.empty() ? nullptr : find(PlatformTag + "/" + name);
  if (movie == nullptr) movie = find(name);
  if (movie == nullptr) movie = find("Mobile/" + name);
  if (movie == nullptr || movie->Linguals.empty()) return std::nullopt;
  // The current language comes first, then the default one, and failing both, the first file
  // listed.
  for (const std::string& language : {CurLingualTag, std::string(DefaultLingualTag)}) {
    const auto file = std::ranges::find(movie->Linguals, language, &MovieLingualData::LingualTag);
    if (file != movie->Linguals.end()) return file->Path;
  }
  return movie->Linguals[0].Path;
}

// The pointer leads into List, so it must not be kept beyond a change to the list or the life of
// this object.
const MovieLingualData* MovieJsonData::FindFile(const std::string& realName) const {
  for (const MovieInfo& movie : List) {
    const auto file = std::ranges::find(movie.Linguals, realName, &MovieLingualData::Path);
    if (file != movie.Linguals.end()) return &*file;
  }
  return nullptr;
}

}  // namespace zarn::Moxa::Sonavox
