#pragma once

#include <memory>
#include <optional>
#include <string>

#include "engine/audio/movie_source.h"
#include "engine/core/delegate.h"
#include "engine/gfx/material.h"

namespace zarn {

enum class MovieStatus : int32_t {
  Stopped,
  Preparing,
  Ready,     // the first picture can be shown
  Playing,   // also while it is paused
  Ended,     // only when it doesn't loop
  Stopping,  // it needs another update
  Error,
};

// Plays a movie, without sound, in real time. It does its work in Update, and tells there what has changed.
class MoviePlayer : public Object {
 public:
  bool loop = false;
  bool additive = false;
  int maxFrameDrop = 5;  // so many frames may be left out at once to keep up; beyond that the movie slows down
  Delegate<void(MovieStatus)> onStatus;

  void SetFile(const std::string& path) { file = path; }
  void Prepare();
  void Start();          // as soon as it is ready
  void Stop();
  void StopForSeek() { Stop(); }
  void Seek(int frame) { startFrame = frame; }  // where the next start begins
  void Pause(bool pause) { paused = pause; }
  PROPERTY bool isPaused() const { return paused; }
  void Update();         // once a frame
  void Dispose();

  PROPERTY MovieStatus status() const { return present; }
  // The number of the shown frame. In a loop it goes on counting.
  std::optional<int> FrameNumber() const;
  HIDDEN std::optional<MovieInfo> Info() const;  // from the first time that it was ready

  // Puts the picture into the material: _MainTex and _TextureA. False when there is none yet.
  bool UpdateMaterial(Material& material);

 private:
  void SetStatus(MovieStatus status);
  void Open();
  void Advance();

  std::string file, openedFile;
  std::unique_ptr<MovieSource> source;
  MovieStatus present = MovieStatus::Stopped;
  bool wantsStart = false;
  bool paused = false;
  int startFrame = 0;
  int frame = 0;      // counted through all rounds
  double time = 0;    // since the frame was due, in seconds
  bool hasPicture = false;
  bool isPainted = false;
  Ref<Texture2D> texture;
};

}  // namespace zarn
