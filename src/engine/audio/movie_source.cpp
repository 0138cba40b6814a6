/*
 * A first byte '{' means a described movie, parsed whole as JSON; anything else goes to Theora,
 * read again from the start.
 */
#include "engine/audio/movie_source.h"

#include "engine/audio/described_movie.h"
#include "engine/audio/theora_movie.h"

namespace zarn {

std::unique_ptr<MovieSource> OpenMovie(const std::string& name) {
  MediaFile file(name);
  char first = '\0';
  file.Read(&first, 1);
  if (first == '{') return std::make_unique<DescribedMovie>(Json::Parse(file.ReadAll()));
  file.GoTo(0);
  return std::make_unique<TheoraMovie>(std::move(file));
}

}  // namespace zarn
