#pragma once

#include <optional>
#include <string>

#include "engine/core/list.h"
#include "engine/core/marks.h"

namespace zarn::Moxa::Sonavox {

// A file with a movie: Movie/PATH.usm.
struct MovieLingualData {
  std::string LingualTag;  // its language
  std::string Path;
  int32_t Size = 0;        // of a file that isn't there it is 0
  float Duration = 0;      // in seconds
  int32_t FPS = 0;
  int32_t W = 0, H = 0;
};

struct MovieInfo {
  std::string Name;        // one for phones begins with "Mobile/"
  List<MovieLingualData> Linguals;
};

// Every movie of the game by name, and the files that show it in each language.
class MovieJsonData {
 public:
  static constexpr const char* DefaultLingualTag = "enu";

  zarn::List<MovieInfo> List;
  UNSAVED std::string PlatformTag;    // "Mobile" or nothing
  UNSAVED std::string CurLingualTag;

  // From the text of the file. JsonError when it is none.
  HIDDEN static MovieJsonData Parse(const std::string& json, const std::string& language, const std::string& platform);

  std::optional<std::string> GetMovieRealName(const std::string& name) const;
  HIDDEN const MovieLingualData* FindFile(const std::string& realName) const;
};

}  // namespace zarn::Moxa::Sonavox
