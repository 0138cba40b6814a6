/*
 * Runs a list of movies one after another with at most two open: the one that plays and the one
 * that comes next. The first is opened by the constructor and becomes the playing one with the
 * first request that finds it ready. From then on Update opens the next when the present one is
 * about to end and switches when it has ended. Error and End are final: after either of them
 * Update does nothing more.
 */
#include "app/audio/movie/sonavox_movie_group_play.h"

#include "app/audio/movie/sonavox_movie_manager.h"
#include "engine/audio/movie_player.h"

namespace zarn::Moxa::Sonavox {

SonavoxMovieGroupPlay::SonavoxMovieGroupPlay(Ref<MoviePlayInfo> info, bool isListLoop, bool cameraVisible)
    : Info(std::move(info)), IsListLoop(isListLoop), m_cameraVisible(cameraVisible) {
  // With an empty list this is null, and the group never becomes ready.
  m_prepareMovie = MakeMovie(0);
}

Ref<SonavoxMoviePlay> SonavoxMovieGroupPlay::MakeMovie(int32_t index) const {
  const Ref<MoviePlayInfo> info = Info->GetOne(index);
  if (!info) return nullptr;
  const auto movie = MakeRef<SonavoxMoviePlay>(info);
  movie->SetCameraVisible(m_cameraVisible);
  return movie;
}

// ---- Each frame

void SonavoxMovieGroupPlay::Update(float delta, bool simple) {
  if (Error || End || (!m_playMovie && !m_prepareMovie)) return;
  if (m_prepareMovie) m_prepareMovie->Update(delta, simple);
  if (m_playMovie) m_playMovie->Update(delta, simple);
  // Both are checked after both have been updated, since either can fail in this frame.
  Check(m_prepareMovie);
  Check(m_playMovie);
  if (Error) return;
  // Set once by the first movie and kept, so loading a later one doesn't make the group unready.
  if (!Ready) Ready = m_prepareMovie && m_prepareMovie->Ready;
  if (!Ready) return;
  RunOperation();
  // This has to come before PlayNext, which takes an empty m_prepareMovie to mean that the list is
  // over.
  if (m_playMovie && m_playMovie->IsWillEnd()) PrepareNext();
  if (m_playMovie && m_playMovie->End) PlayNext();
}

void SonavoxMovieGroupPlay::RunOperation() {
  switch (NextOperation) {
    case MovieOperation::Play: return Play();
    case MovieOperation::Stop: return Stop();
    case MovieOperation::Pause: return Pause(m_pauseParam);
    case MovieOperation::Seek: return SetSeekRatio(m_seekParam.Ratio, m_seekParam.Pause, m_seekParam.Blank);
    case MovieOperation::None: break;
  }
}

// One that has failed ends the whole group.
bool SonavoxMovieGroupPlay::Check(Ref<SonavoxMoviePlay>& movie) {
  if (!movie || !movie->Error) return true;
  movie->Release();
  movie = nullptr;
  Error = true;
  return false;
}

// ---- Requests

bool SonavoxMovieGroupPlay::MustWait(MovieOperation operation) {
  NextOperation = MovieOperation::None;
  if (!m_prepareMovie) return false;
  if (!Check(m_prepareMovie)) {
    // If the next movie has failed, the playing one is given up as well, as the group has ended in
    // error.
    if (m_playMovie) m_playMovie->Release();
    m_playMovie = nullptr;
    return true;
  }
  if (!m_prepareMovie->Ready) NextOperation = operation;
  return !m_prepareMovie->Ready;
}

void SonavoxMovieGroupPlay::Play() {
  // Without a prepared movie there is nothing to start, and the one that plays goes on.
  if (!m_prepareMovie || MustWait(MovieOperation::Play)) return;
  SwitchToPrepared();
  m_playMovie->Play();
}

void SonavoxMovieGroupPlay::Stop() {
  if (MustWait(MovieOperation::Stop)) return;
  SwitchToPrepared();
  if (m_playMovie) m_playMovie->Stop();
}

void SonavoxMovieGroupPlay::Pause(bool pause) {
  m_pauseParam = pause;
  if (!m_playMovie) {  // else what is prepared is only the next one
    if (MustWait(MovieOperation::Pause)) return;
    SwitchToPrepared();
  }
  if (m_playMovie) m_playMovie->Pause(pause);
}

void SonavoxMovieGroupPlay::SetSeekRatio(float ratio, bool pause, bool blank) {
  // The ratio refers to one movie, so in a longer list it wouldn't say which, and the request is
  // dropped.
  if (Info->Movies.size() != 1) return;
  m_seekParam = {ratio, pause, blank};
  if (MustWait(MovieOperation::Seek)) return;
  SwitchToPrepared();
  if (m_playMovie) m_playMovie->SetSeekRatio(ratio, pause, blank);
}

void SonavoxMovieGroupPlay::Release() {
  // Dropped first, so that nobody is told of a finish when the group is merely released.
  m_whenPlayFinish = nullptr;
  End = true;
  NextOperation = MovieOperation::None;
  // Pointers to the members, so that the members themselves become null and not copies of them.
  for (Ref<SonavoxMoviePlay>* movie : {&m_prepareMovie, &m_playMovie}) {
    if (*movie) (*movie)->Release();
    *movie = nullptr;
  }
}

// ---- From one to the next

void SonavoxMovieGroupPlay::SwitchToPrepared() {
  if (!m_prepareMovie) return;
  const Ref<SonavoxMoviePlay> former = std::exchange(m_playMovie, std::exchange(m_prepareMovie, nullptr));
  // The index moves only with the switch, so while the next movie loads, PlayingMovieFile still
  // names the present one.
  m_playIndex = m_prepareIndex;
  if (former) former->Release();
}

void SonavoxMovieGroupPlay::PrepareNext() {
  // Update comes here in each frame near the end; this keeps it from opening the next movie twice.
  if (m_prepareMovie) return;
  m_prepareIndex = m_playIndex + 1;
  // After the last of three movies the index would be 3. A looped list goes back to 0; otherwise
  // MakeMovie returns null and PlayNext ends the group.
  if (IsListLoop && m_prepareIndex == Info->Movies.Count()) m_prepareIndex = 0;
  m_prepareMovie = MakeMovie(m_prepareIndex);
}

void SonavoxMovieGroupPlay::PlayNext() {
  if (m_prepareMovie) {
    if (!Check(m_prepareMovie)) return;
    SwitchToPrepared();
    m_playMovie->Play();
  } else if (!End) {
    // Set before the callback, so that a listener already sees the group as ended.
    End = true;
    CallFinish(1);
    NextOperation = MovieOperation::None;
  }
}

// ---- Questions

void SonavoxMovieGroupPlay::SetCameraVisible(bool isVisible) {
  // Kept for the movies that are opened later, which get it in MakeMovie.
  m_cameraVisible = isVisible;
  if (m_prepareMovie) m_prepareMovie->SetCameraVisible(isVisible);
  if (m_playMovie) m_playMovie->SetCameraVisible(isVisible);
}

std::string SonavoxMovieGroupPlay::PlayingMovieFile() const { return Info->GetMovieFile(m_playIndex).value_or(""); }

std::optional<zarn::MovieInfo> SonavoxMovieGroupPlay::PlayerInfo() const {
  const Ptr<MoviePlayer> player = m_playMovie ? m_playMovie->Player() : nullptr;
  return player ? player->Info() : std::nullopt;
}

int32_t SonavoxMovieGroupPlay::PlayingMovieTotalCount() const {
  const auto info = PlayerInfo();
  return info ? info->frames : 0;
}

int32_t SonavoxMovieGroupPlay::PlayedFrameCount() const {
  const Ptr<MoviePlayer> player = m_playMovie ? m_playMovie->Player() : nullptr;
  // -1 means that no frame is known, which PlayedTime turns into 0.
  return player ? player->FrameNumber().value_or(-1) : -1;
}

float SonavoxMovieGroupPlay::PlayedTime() const {
  const auto info = PlayerInfo();
  const int32_t frame = PlayedFrameCount();
  if (!info || frame < 0) return 0;
  // The rate is a fraction, and the casts keep its decimals: at 30000/1001 frame 90 is at about
  // 3.003 s.
  return static_cast<float>(frame) / (static_cast<float>(info->fpsN) / static_cast<float>(info->fpsD));
}

}  // namespace zarn::Moxa::Sonavox
