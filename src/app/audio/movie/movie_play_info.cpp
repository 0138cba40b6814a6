/*
 * Turns entries of a list into what a player needs to know. One MoviePlayInfo describes the whole
 * group, and GetOne cuts a single movie out of it with the same look, frame drop and attached
 * components. Both constructors work out the length at once, so each entry must have its Duration
 * before it gets here.
 */
#include "app/audio/movie/movie_play_info.h"

#include "app/audio/movie/sonavox_movie_manager.h"
#include "app/audio/movie/subtitle_show.h"
#include "app/audio/sonavox_audio_assist.h"

namespace zarn::Moxa::Sonavox {

std::string MovieConfig::RealMovie() {
  const auto movies = SonavoxMovieManager::Instance();
  // An empty answer isn't kept for good: as long as the name is unknown, each call asks the
  // manager again.
  if (m_realMovie.empty() && movies) m_realMovie = movies->GetMovieRealName(Movie).value_or("");
  return m_realMovie;
}

Ref<MovieConfig> MovieConfig::Clone() const {
  const auto copy = MakeRef<MovieConfig>();
  copy->Movie = Movie;
  copy->CueName = CueName;
  copy->Type = Type;
  copy->Subtitle = Subtitle;
  copy->Duration = Duration;
  copy->Size = Size;
  return copy;
}

MoviePlayInfo::MoviePlayInfo(List<Ref<MovieConfig>> movies, bool isListLoop, bool additiveMode, Color tintColor,
                             int32_t frameDrop)
    : Movies(std::move(movies)),
      IsListLoop(isListLoop),
      AdditiveMode(additiveMode),
      TintColor(tintColor),
      FrameDrop(frameDrop) {
  if (isListLoop) return;
  // Two plays of 10 s and one of 5 s give 25. One endless entry leaves Duration at -1.
  float sum = 0;
  for (const Ref<MovieConfig>& movie : Movies) {
    if (movie->Times == -1) return;
    sum += movie->Duration * static_cast<float>(movie->Times);
  }
  Duration = sum;
}

MoviePlayInfo::MoviePlayInfo(Ref<MovieConfig> movie, bool additiveMode, Color tintColor, int32_t frameDrop)
    : Movie(movie),
      AdditiveMode(additiveMode),
      TintColor(tintColor),
      FrameDrop(frameDrop),
      Duration(movie->Times < 0 ? -1 : movie->Duration * static_cast<float>(movie->Times)) {}

void MoviePlayInfo::AttachComponent(Ptr<SonavoxAudioAssist> audio, Ptr<SubtitleShow> subtitle) {
  AudioAssist = audio;
  SubtitleAssist = subtitle;
}

std::optional<std::string> MoviePlayInfo::GetMovieFile(int32_t index) const {
  if (index < 0 || index >= Movies.Count()) return std::nullopt;
  return Movies[static_cast<size_t>(index)]->Movie;
}

Ref<MoviePlayInfo> MoviePlayInfo::GetOne(int32_t index) const {
  // Null tells the group that there is no further movie.
  if (index < 0 || index >= Movies.Count()) return nullptr;
  const auto one = MakeRef<MoviePlayInfo>(Movies[static_cast<size_t>(index)], AdditiveMode, TintColor, FrameDrop);
  one->AttachComponent(AudioAssist, SubtitleAssist);
  return one;
}

}  // namespace zarn::Moxa::Sonavox
