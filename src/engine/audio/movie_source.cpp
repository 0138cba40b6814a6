#include "engine/audio/movie_source.h"

#include <fstream>
#include <sstream>

#include "engine/audio/described_movie.h"
#include "engine/audio/theora_movie.h"

namespace zarn {

std::unique_ptr<MovieSource> OpenMovie(const std::string& file) {
  std::ifstream in(file, std::ios::binary);
  if (!in) throw IoError("can't read " + file);
  if (in.peek() != '{') return std::make_unique<TheoraMovie>(file);
  std::ostringstream text;
  text << in.rdbuf();
  return std::make_unique<DescribedMovie>(Json::Parse(text.view()));
}

}  // namespace zarn
