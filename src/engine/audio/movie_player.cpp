/*
 * Plays a movie as a state machine that Update drives once a frame. Prepare, Start and Stop only
 * set flags and the present status; the next Update acts on them, and listeners are called from
 * there. Open loads the source and shows the start frame, Advance turns passed time into frames,
 * and UpdateMaterial paints the present frame when somebody wants to see it.
 */
#include "engine/audio/movie_player.h"

#include <algorithm>

#include "engine/audio/audio_engine.h"
#include "engine/core/damaged_files.h"
#include "engine/core/frame_time.h"
#include "engine/core/log.h"

namespace zarn {

void MoviePlayer::Prepare() {
  // In any other status this does nothing, so after an error only Dispose makes a new attempt
  // possible.
  if (present == MovieStatus::Stopped || present == MovieStatus::Ended) present = MovieStatus::Preparing;
}

void MoviePlayer::Start() {
  wantsStart = true;
  paused = false;
  Prepare();
}

void MoviePlayer::Stop() {
  wantsStart = false;
  if (present != MovieStatus::Stopped && present != MovieStatus::Error) present = MovieStatus::Stopping;
}

void MoviePlayer::Dispose() {
  onStatus = {};
  source = nullptr;
  texture = nullptr;
  hasPicture = false;
  present = MovieStatus::Stopped;
}

void MoviePlayer::SetStatus(MovieStatus status) {
  present = status;
  onStatus(status);
}

void MoviePlayer::Update() {
  const Ref<MoviePlayer> self = IsHeld() ? Ref<MoviePlayer>(this) : nullptr;  // a listener may drop it
  switch (present) {
    case MovieStatus::Stopping:
      hasPicture = false;
      SetStatus(MovieStatus::Stopped);
      break;
    case MovieStatus::Preparing: Open(); break;
    case MovieStatus::Playing: Advance(); break;
    default: break;
  }
  // One Update can open the movie and start it, and listeners then hear both Ready and Playing.
  // After Prepare alone it waits here for Start.
  if (present == MovieStatus::Ready && std::exchange(wantsStart, false)) SetStatus(MovieStatus::Playing);
}

void MoviePlayer::Open() {
  try {
    // The same file keeps its open source. Another one may differ in size, so the texture goes,
    // too.
    if (source == nullptr || openedFile != file) {
      source = OpenMovie(AudioEngine::findFile(file));
      openedFile = file;
      texture = nullptr;
    }
    // A seek counts for one opening only; the next begins at 0 again.
    frame = std::exchange(startFrame, 0);
    frame = std::clamp(frame, 0, std::max(source->Info().frames - 1, 0));
    source->GoTo(frame);
  } catch (const Error& error) {
    Log(LogLevel::Error, "Movie", file + ": " + error.what());
    // A file that can't be read isn't damaged, so only other errors are raised as damage.
    if (dynamic_cast<const IoError*>(&error) == nullptr) DamagedFiles::Found.Raise(AudioEngine::findFile(file));
    return SetStatus(MovieStatus::Error);
  }
  time = 0;
  hasPicture = true;
  isPainted = false;
  SetStatus(MovieStatus::Ready);
}

void MoviePlayer::Advance() {
  if (paused) return;
  const MovieInfo& info = source->Info();
  const double length = static_cast<double>(info.fpsD) / info.fpsN;
  time += static_cast<double>(FrameTime::unscaledDeltaTime);
  // The small addition keeps rounding from delaying a frame that is due, and the upper bound keeps
  // the cast in range. At 25 fps, 0.5 seconds make 12 steps and leave 0.02.
  int steps = static_cast<int>(std::min(time / length + 1e-6, 1e6));
  time = std::max(time - steps * length, 0.0);
  // With maxFrameDrop 5, those 12 steps become 6. The time of the others is already taken off, so
  // they aren't made up later.
  steps = std::min(steps, std::max(maxFrameDrop, 0) + 1);
  if (steps == 0) return;
  const int frames = std::max(info.frames, 1);
  // With 100 frames, 3 steps from frame 98 end on 99. In a loop the count goes on to 101, and the
  // source shows 1.
  const bool isOver = !loop && frame + steps >= frames;
  frame = isOver ? frames - 1 : frame + steps;
  source->GoTo(frame % frames);
  isPainted = false;
  if (isOver) SetStatus(MovieStatus::Ended);
}

std::optional<int> MoviePlayer::FrameNumber() const { return hasPicture ? std::optional(frame) : std::nullopt; }

std::optional<MovieInfo> MoviePlayer::Info() const { return source ? std::optional(source->Info()) : std::nullopt; }

bool MoviePlayer::UpdateMaterial(Material& material) {
  if (!hasPicture) return false;
  const MovieInfo& info = source->Info();
  if (!texture) texture = MakeRef<Texture2D>(info.width, info.height);
  // Several materials may ask for the same frame, but it is painted once.
  if (!std::exchange(isPainted, true)) {
    source->Paint(texture->Data());
    texture->MarkChanged();
  }
  const Vector4 whole{1, 1, 0, 0};
  material.SetTexture("_MainTex", texture);
  material.SetTexture("_TextureA", texture);
  material.SetVector("_MainTex_ST", whole);
  if (info.hasAlpha) material.SetVector("_MovieAlphaTexture_ST", whole);
  material.SetInt("_BlendTarget", static_cast<int>(additive ? BlendMode::One : BlendMode::OneMinusSrcAlpha));
  return true;
}

}  // namespace zarn
