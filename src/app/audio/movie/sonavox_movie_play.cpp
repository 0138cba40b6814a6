/*
 * Plays one movie on a borrowed player and keeps its sound and subtitles in step. The constructor
 * asks for a player, and Update asks again while there is none, then drives the player, carries
 * out a waiting request, finishes a seek or counts the plays. The player answers through OnStatus,
 * and its Ready status sets the frame counts that the rest relies on. Requests made before that
 * wait in m_operation. A seek takes several steps: SetSeekRatio stops the player, and FinishSeek
 * goes on from the new place once it has stopped. Error ends the work of Update.
 */
#include "app/audio/movie/sonavox_movie_play.h"

#include <algorithm>
#include <cmath>

#include "app/audio/movie/sonavox_movie_manager.h"
#include "app/audio/movie/subtitle_show.h"
#include "app/audio/sonavox_audio_assist.h"
#include "app/audio/sonavox_audio_manager.h"
#include "engine/audio/movie_player.h"
#include "framework/debug/log_tool.h"

namespace zarn::Moxa::Sonavox {

using Debug::LogTool;

SonavoxMoviePlay::SonavoxMoviePlay(Ref<MoviePlayInfo> info) : m_info(std::move(info)) {
  Attempt([&] { ObtainPlayer(); });
}

// ---- The player

template <class F> void SonavoxMoviePlay::Attempt(F&& step) {
  // An Error is logged and kept in the field, which makes Update return at once from then on.
  try {
    step();
  } catch (const zarn::Error&) {
    LogTool::LogException("Sonavox", std::current_exception());
    Error = true;
  }
}

Ptr<MoviePlayer> SonavoxMoviePlay::Player() const { return PlayerEx ? Ptr<MoviePlayer>(PlayerEx->Player) : nullptr; }

void SonavoxMoviePlay::ObtainPlayer() {
  const auto movies = SonavoxMovieManager::Instance();
  PlayerEx = movies ? movies->GetPlayer() : nullptr;
  if (PlayerEx) return InitPlayer();
  // The first try in the constructor counts too: with RetryTimes at 5, the count goes 4, 3, 2, 1,
  // 0, and the fifth failure is an error. At -1, after Release, failures no longer count.
  if (m_retryTimes > 0 && --m_retryTimes == 0) Error = true;
}

void SonavoxMoviePlay::InitPlayer() {
  MovieConfig& movie = *m_info->Movie;
  MoviePlayer& player = *PlayerEx->Player;
  player.maxFrameDrop = m_info->FrameDrop;
  // It has to be there before Prepare, or a Ready told early could be lost, and the waiting
  // requests with it.
  player.onStatus = {this, &SonavoxMoviePlay::OnStatus};
  player.additive = m_info->AdditiveMode;
  // With Times at 3 the player loops and CountPlays finds the end; with 1 it doesn't loop, and the
  // end comes as the status Ended.
  player.loop = movie.Times > 1 || movie.Times == -1;
  if (PlayerEx->Holder) PlayerEx->Holder->SetName(movie.Movie);
  if (PlayerEx->Material) PlayerEx->Material->PropertySheet::SetColor("_TintColor", m_info->TintColor);
  const bool isEncrypted = SonavoxMovieManager::Instance()->EnableEncryption;
  PlayerEx->LastMovieFile = "Movie/" + movie.RealMovie() + (isEncrypted ? ".e.usm" : ".usm");
  player.SetFile(PlayerEx->LastMovieFile);
  player.Prepare();
}

void SonavoxMoviePlay::OnStatus(MovieStatus status) {
  if (status == MovieStatus::Ended) {
    StopEx(true, true);
    m_operation = MovieOperation::None;
    End = true;
  } else if (status == MovieStatus::Ready) {
    Ready = true;
    MovieConfig& movie = *m_info->Movie;
    movie.Frames = PlayerEx->Player->Info()->frames;
    // Three plays of 100 frames make 300; -1 stays -1, for a movie without end.
    m_framesTotal = movie.Times == -1 ? -1 : movie.Times * movie.Frames;
  }
}

void SonavoxMoviePlay::UpdatePlayer(bool simple) {
  constexpr int32_t simplePictures = 10;
  if (simple && m_updateCount >= simplePictures) return;
  const Ref<Sonavox::PlayerEx> player = PlayerEx;  // what it tells may release it
  player->Player->Update();
  // The callback may have released the record, so its player is checked again. Out of sight, no
  // picture is made or counted once the movie is ready.
  if (!player->Player || (!m_cameraVisible && Ready)) return;
  ++m_updateCount;
  // While it seeks it has none, and the last picture stays.
  if (player->Material && player->Player->FrameNumber()) {
    player->MaterialAvailable = player->Player->UpdateMaterial(*player->Material);
  }
}

// ---- Each frame

void SonavoxMoviePlay::Update(float, bool simple) {
  if (Error) return;
  Attempt([&] {
    if (!PlayerEx) ObtainPlayer();
    if (PlayerEx) UpdatePlayer(simple);
  });
  const Ptr<MoviePlayer> player = Player();
  if (player && player->status() == MovieStatus::Error) Error = true;
  if (Error || !Ready || !player) return;
  RunOperation();
  if (m_seekWaitStop) FinishSeek();
  else if (!End) CountPlays();
}

void SonavoxMoviePlay::RunOperation() {
  switch (m_operation) {
    case MovieOperation::Play: return Play();
    case MovieOperation::Stop: return Stop();
    case MovieOperation::Pause: return Pause(m_pauseParam);
    case MovieOperation::Seek: return SetSeekRatio(m_seekParam->Ratio, m_seekParam->Pause, m_seekParam->Blank);
    case MovieOperation::None: break;
  }
}

// The frames of a looping player go on counting, so that each play can be told from the last.
void SonavoxMoviePlay::CountPlays() {
  const MovieConfig& movie = *m_info->Movie;
  if (movie.Times == 1 || movie.Frames <= 0) return;
  // This looks at the frame stored by an earlier Update. With 3 plays of 100 frames, 299 or more
  // ends the movie.
  if (movie.Times > 0 && m_framesCur >= m_framesTotal - 1) {
    StopEx(true, true);
    m_operation = MovieOperation::None;
    End = true;
    return;
  }
  const std::optional<int> frame = PlayerEx->Player->FrameNumber();
  if (!frame) return;
  // With 100 frames, going from 99 to 100 changes the quotient from 0 to 1: a new play, which
  // starts the subtitles again.
  const bool isNewPlay = *frame / movie.Frames != m_framesCur / movie.Frames;
  m_framesCur = *frame;
  const bool isOver = m_framesTotal > 0 && m_framesCur >= m_framesTotal;  // the player loops, and went a little too far
  if (!isNewPlay || isOver) return;
  if (!movie.CueName.empty() && !movie.CueName.ends_with("_loop")) StartAudio();
  StartSubtitle();
}

// ---- Requests

bool SonavoxMoviePlay::OperationWaitReady(MovieOperation operation) {
  // There is one place for a waiting request, so a later one replaces it. RunOperation calls the
  // same method again when the movie is ready, which empties the place.
  m_operation = Ready ? MovieOperation::None : operation;
  return !Ready;
}

void SonavoxMoviePlay::Play() {
  if (OperationWaitReady(MovieOperation::Play) || Error || !Player()) return;
  PlayerEx->Player->Start();
  m_framesCur = 0;
  StartAudio();
  StartSubtitle();
}

void SonavoxMoviePlay::Stop() {
  if (OperationWaitReady(MovieOperation::Stop) || Error || !Player()) return;
  // Otherwise FinishSeek would start the player again once it has stopped.
  m_seekWaitStop = false;
  m_seekParam.reset();
  PlayerEx->Player->Stop();
  StopEx(true, true);
}

void SonavoxMoviePlay::Pause(bool pause) {
  if (OperationWaitReady(MovieOperation::Pause)) {
    m_pauseParam = pause;
    return;
  }
  if (Error || !Player()) return;
  // FinishSeek starts the player and takes the pause from here, so the latest wish must be written
  // into the seek.
  if (m_seekWaitStop) m_seekParam->Pause = pause;
  PlayerEx->Player->Pause(pause);
  if (const auto audio = SonavoxAudioManager::Instance()) audio->PauseSound(m_audioPb, pause);
  if (const Ptr<SubtitleShow> subtitle = Subtitle()) subtitle->Pause(pause);
}

void SonavoxMoviePlay::SetSeekRatio(float ratio, bool pause, bool blank) {
  m_seekParam = SeekParam{std::clamp(ratio, 0.f, 1.f), pause, blank};
  if (OperationWaitReady(MovieOperation::Seek) || Error || !Player()) return;
  PlayerEx->Player->StopForSeek();
  if (const Ptr<SubtitleShow> subtitle = Subtitle()) subtitle->Stop(SubtitleShow::anyRun);
  m_seekWaitStop = true;
}

void SonavoxMoviePlay::FinishSeek() {
  MoviePlayer& player = *PlayerEx->Player;
  if (player.status() != MovieStatus::Stopped) return;
  const MovieConfig& movie = *m_info->Movie;
  const SeekParam seek = *m_seekParam;
  auto frame = static_cast<int32_t>(std::floor(seek.Ratio * static_cast<float>(movie.Frames)));
  // The last frame is avoided: of 300 frames, a ratio of 0.5 gives 150, and 1 gives 300, which
  // becomes 298. A movie of one frame gives 0.
  if (frame >= movie.Frames - 1) frame = std::max(movie.Frames - 2, 0);
  player.Seek(frame);
  player.Start();
  if (seek.Pause) Pause(true);
  if (const Ptr<SubtitleShow> subtitle = Subtitle()) {
    subtitle->Jump(seek.Ratio * movie.Duration);
    subtitle->Pause(seek.Pause);
  }
  if (seek.Blank) PlayerEx->MaterialAvailable = false;  // until there is a picture of the new place
  m_seekWaitStop = false;
  m_framesCur = frame;
  m_seekParam.reset();
}

void SonavoxMoviePlay::Release() {
  m_retryTimes = -1;
  const auto movies = SonavoxMovieManager::Instance();
  if (movies) movies->ReturnPlayer(PlayerEx);
  PlayerEx = nullptr;
  StopEx(true, true);
  m_operation = MovieOperation::None;
}

// ---- What accompanies it

Ptr<SubtitleShow> SonavoxMoviePlay::Subtitle() const { return m_info->Movie->Subtitle ? m_info->SubtitleAssist : nullptr; }

void SonavoxMoviePlay::StartAudio() {
  const Ptr<SonavoxAudioAssist> audio = m_info->AudioAssist;
  if (!audio) return;
  // The sound of the last play ends first, so that two don't overlap; without a cue it just ends.
  StopEx(true, false);
  const MovieConfig& movie = *m_info->Movie;
  if (!movie.CueName.empty()) m_audioPb = audio->PlaySound(movie.CueName, movie.Type);
}

void SonavoxMoviePlay::StartSubtitle() {
  const Ptr<SubtitleShow> subtitle = Subtitle();
  if (!subtitle) return;
  subtitle->Stop(SubtitleShow::anyRun);
  m_subtitleMark = subtitle->Play(m_info->Movie->Movie);
}

void SonavoxMoviePlay::StopEx(bool audio, bool subtitle) {
  const auto manager = SonavoxAudioManager::Instance();
  if (audio && manager) manager->StopSound(m_audioPb);
  const Ptr<SubtitleShow> shown = Subtitle();
  if (subtitle && shown) shown->Stop(m_subtitleMark);
}

// ---- Questions

bool SonavoxMoviePlay::IsWillEnd() const {
  constexpr int32_t nearEnd = 15;  // frames
  if (m_info->Duration < 0 || !Ready) return false;
  if (End) return true;
  const Ptr<MoviePlayer> player = Player();
  const std::optional<int> frame = player ? player->FrameNumber() : std::nullopt;
  // With 300 frames in all, frame 286 leaves 14 and is near the end, while 285 leaves 15 and
  // isn't.
  return frame && m_framesTotal - *frame < nearEnd;
}

Ref<zarn::Material> SonavoxMoviePlay::Material() const {
  const bool isBlank = m_seekParam && m_seekParam->Blank;
  return PlayerEx && PlayerEx->MaterialAvailable && !isBlank ? PlayerEx->Material : nullptr;
}

bool SonavoxMoviePlay::AudioOn() const { return SonavoxAudioManager::IsAudioAlive(m_audioPb); }

}  // namespace zarn::Moxa::Sonavox
