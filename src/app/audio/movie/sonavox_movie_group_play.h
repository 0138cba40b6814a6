/*
 * Plays the movies of one MoviePlayInfo in order and reports how far they are. The owner calls
 * Update each frame and reads Ready, Error and End from it; nothing moves on without that call.
 * Requests made before the first movie is ready are kept, the last one only, and run by Update.
 */
#pragma once

#include <string>

#include "app/audio/movie/sonavox_movie_play.h"
#include "engine/audio/movie_source.h"
#include "engine/core/delegate.h"

namespace zarn::Moxa::Sonavox {

// Plays a list of movies. The next one is opened shortly before the present one ends.
class SonavoxMovieGroupPlay : public Object {
 public:
  using FinishCallback = Delegate<void(int32_t)>;

  Ref<MoviePlayInfo> Info;
  bool IsListLoop = false;
  MovieOperation NextOperation = MovieOperation::None;
  bool Ready = false;
  bool Error = false;
  bool End = false;

  SonavoxMovieGroupPlay(Ref<MoviePlayInfo> info, bool isListLoop, bool cameraVisible);

  void Update(float delta, bool simple);
  void Play();
  void Stop();
  void Pause(bool pause);
  void SetSeekRatio(float ratio, bool pause, bool blank);  // only in a list of one
  void Release();
  // Released groups lose the callback, so it has to be set on each new group.
  void SetFinishCallback(FinishCallback callback) { m_whenPlayFinish = std::move(callback); }
  void CallFinish(int32_t code) { m_whenPlayFinish(code); }
  void SetCameraVisible(bool isVisible);

  // Null until the first movie has been switched in, even if it is ready.
  PROPERTY Ref<zarn::Material> Material() const { return m_playMovie ? m_playMovie->Material() : nullptr; }
  PROPERTY std::string PlayingMovieFile() const;
  PROPERTY int32_t PlayingMovieTotalCount() const;
  PROPERTY int32_t PlayedFrameCount() const;
  PROPERTY float PlayedTime() const;
  PROPERTY bool AudioOn() const { return m_playMovie && m_playMovie->AudioOn(); }

 private:
  bool MustWait(MovieOperation operation);
  bool Check(Ref<SonavoxMoviePlay>& movie);
  void RunOperation();
  void SwitchToPrepared();
  void PrepareNext();
  void PlayNext();
  Ref<SonavoxMoviePlay> MakeMovie(int32_t index) const;
  std::optional<zarn::MovieInfo> PlayerInfo() const;

  Ref<SonavoxMoviePlay> m_playMovie, m_prepareMovie;
  SeekParam m_seekParam;
  // What a pause that had to wait will ask for when it is repeated.
  bool m_pauseParam = false;
  // m_playIndex stays -1 until the first switch, so PlayingMovieFile is empty until then.
  int32_t m_prepareIndex = 0, m_playIndex = -1;
  bool m_cameraVisible = true;
  FinishCallback m_whenPlayFinish;
};

}  // namespace zarn::Moxa::Sonavox
