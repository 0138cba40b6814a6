#pragma once

#include <optional>

#include "app/audio/movie/movie_play_info.h"
#include "engine/audio/audio_engine.h"

namespace zarn {
class Material;
class MoviePlayer;
enum class MovieStatus : int32_t;
}

namespace zarn::Moxa::Sonavox {

class PlayerEx;

// One movie on a player, with its sound and subtitles.
class SonavoxMoviePlay : public Object {
 public:
  static constexpr int32_t RetryTimes = 5;  // to get a player

  Ref<Sonavox::PlayerEx> PlayerEx;
  bool Ready = false;
  bool Error = false;  // it does nothing more
  bool End = false;

  explicit SonavoxMoviePlay(Ref<MoviePlayInfo> info);

  void Update(float delta, bool simple);  // a simple one shows ten pictures, and stays with the last
  void Play();
  void Stop();
  void Pause(bool pause);
  void SetSeekRatio(float ratio, bool pause, bool blank);
  void Release();

  bool IsWillEnd() const;
  PROPERTY Ref<zarn::Material> Material() const;  // null while there is nothing to be seen
  PROPERTY bool AudioOn() const;
  void SetCameraVisible(bool isVisible) { m_cameraVisible = isVisible; }
  bool OperationWaitReady(MovieOperation operation);  // whether it has to wait
  HIDDEN Ptr<MoviePlayer> Player() const;             // null without one

 private:
  template <class F> void Attempt(F&& step);
  void ObtainPlayer();
  void InitPlayer();
  void OnStatus(MovieStatus status);
  void UpdatePlayer(bool simple);
  void RunOperation();
  void FinishSeek();
  void CountPlays();
  void StartAudio();
  void StartSubtitle();
  void StopEx(bool audio, bool subtitle);
  Ptr<SubtitleShow> Subtitle() const;  // null when it shows none

  const Ref<MoviePlayInfo> m_info;
  MovieOperation m_operation = MovieOperation::None;
  bool m_cameraVisible = true;
  std::optional<SeekParam> m_seekParam;
  bool m_seekWaitStop = false;
  bool m_pauseParam = false;
  PlaybackId m_audioPb = invalidPlayback;
  int32_t m_retryTimes = RetryTimes;
  int32_t m_framesCur = 0;
  int32_t m_framesTotal = -1;  // of all plays; -1: without end
  int64_t m_subtitleMark = 0;
  int32_t m_updateCount = 0;
};

}  // namespace zarn::Moxa::Sonavox
