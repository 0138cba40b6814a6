#pragma once

#include <optional>
#include <string>

#include "app/audio/sonatom_source_ex.h"
#include "engine/core/list.h"
#include "engine/gfx/color.h"

namespace zarn::Moxa::Sonavox {

class SonavoxAudioAssist;
class SubtitleShow;

// What a movie waits to do until its player is ready. The last request counts.
enum class MovieOperation : int32_t { None = 0, Play = 1, Stop = 2, Pause = 3, Seek = 4 };

// An entry of a list of movies.
class MovieConfig : public Object {
 public:
  std::string Movie;
  int32_t Times = 1;  // how often it plays; -1: without end
  bool Subtitle = false;
  std::string CueName;
  AudioSourceType Type = AudioSourceType::UI;
  UNSAVED float Duration = 0, Size = 0;
  UNSAVED int32_t Frames = 0;

  PROPERTY std::string RealMovie();
  Ref<MovieConfig> Clone() const;

 private:
  std::string m_realMovie;
};

// What a group plays, or one movie of it, and how.
class MoviePlayInfo : public Object {
 public:
  Ref<MovieConfig> Movie;        // of a single one
  List<Ref<MovieConfig>> Movies;  // of a group
  bool IsListLoop = false;
  bool AdditiveMode = false;
  Color TintColor{1, 1, 1, 1};
  Ptr<SonavoxAudioAssist> AudioAssist;
  Ptr<SubtitleShow> SubtitleAssist;
  int32_t FrameDrop = 5;
  float Duration = -1;           // in seconds; -1: without end

  MoviePlayInfo() = default;
  MoviePlayInfo(List<Ref<MovieConfig>> movies, bool isListLoop, bool additiveMode, Color tintColor, int32_t frameDrop);
  MoviePlayInfo(Ref<MovieConfig> movie, bool additiveMode, Color tintColor, int32_t frameDrop);

  void AttachComponent(Ptr<SonavoxAudioAssist> audio, Ptr<SubtitleShow> subtitle);
  std::optional<std::string> GetMovieFile(int32_t index) const;
  Ref<MoviePlayInfo> GetOne(int32_t index) const;
};

struct SeekParam {
  float Ratio = 0;     // of one play
  bool Pause = false;  // afterwards
  bool Blank = false;  // nothing is seen until then
};

}  // namespace zarn::Moxa::Sonavox
