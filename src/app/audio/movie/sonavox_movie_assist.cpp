/*
 * Drives what one component shows. Prepare builds a group of movies in m_prepareMovies; the first
 * request that finds it ready moves it to m_playMovies and releases the former group. A request
 * that comes too early is kept in NextOperation, and Update repeats it each frame until it goes
 * through. Update also polls the groups for failure, for a changed material and for the end. While
 * CloseWhenOutCamera is set and the object is out of view, requests to play, stop, pause or seek
 * have no effect on the groups.
 */
#include "app/audio/movie/sonavox_movie_assist.h"

#include "app/audio/movie/sonavox_movie_group_play.h"
#include "app/audio/movie/sonavox_movie_manager.h"
#include "app/audio/movie/subtitle_show.h"
#include "app/audio/sonavox_audio_assist.h"
#include "engine/core/format.h"
#include "engine/core/log.h"
#include "engine/core/random.h"
#include "engine/ui/graphics/ui_mesh.h"
#include "framework/extension/extension.h"
#include "framework/extension/rect_ui_extension.h"
#include "framework/time/clocks.h"

namespace zarn::Moxa::Sonavox {

// ---- Its life

void SonavoxMovieAssist::Awake() { InitTarget(); }

void SonavoxMovieAssist::OnEnable() {
  // An animated one is started by Animate instead, when its index changes.
  if (AutoPlay && !IsAnimation && !IgnoreOperation()) Replay();
}

void SonavoxMovieAssist::OnDestroy() {
  Release();
  m_playMovies = m_prepareMovies = nullptr;
  m_whenPlayStart = nullptr;
  m_whenPlayFinish = nullptr;
}

void SonavoxMovieAssist::Update() {
  if (IsAnimation) Animate();
  const float delta = GameTime::deltaTime();
  // The braces copy both references, so a group that is replaced during its own Update lives until
  // the loop is over.
  for (const Ref<SonavoxMovieGroupPlay>& group : {m_playMovies, m_prepareMovies}) {  // a listener may replace them
    if (group) group->Update(delta, simple);
  }
  // This comes before RunOperation, so that no request reaches a group that has failed.
  if (CheckError()) return;
  if (m_playMovies || m_prepareMovies) RunOperation();
  // The request just run can make the group fail too, as the group checks its movie again before
  // it acts.
  if (m_playMovies && m_playMovies->Error) {
    UpdateMaterial(nullptr);
    std::exchange(m_playMovies, nullptr)->Release();
    return;
  }
  const Ref<Material> wanted = m_playMovies ? m_playMovies->Material() : nullptr;
  // The group's material changes from movie to movie, so it is compared each frame. After a
  // failure both groups are gone, and on the next frame this clears the target.
  if (wanted.Get() != m_curMaterial.Get()) UpdateMaterial(wanted);
  if (m_playMovies && m_playMovies->End && StopWhenEnd && m_curMaterial) Stop();
}

// An animation moves the index.
void SonavoxMovieAssist::Animate() {
  // Only a change of the index starts something. To show the same movie again the index has to
  // leave it first, for example 2, -1, 2.
  if (AnimationIndex == m_preAnimationIndex) return;
  m_preAnimationIndex = AnimationIndex;
  if (AnimationIndex < 0 || AnimationIndex >= AnimMovies.Count()) {
    Release();
    // Release has set this to -2. Without this line an index of -1 would look new in every frame
    // and release again each time.
    m_preAnimationIndex = AnimationIndex;
    return;
  }
  // The list is replaced by the one movie, since SetMovieInfo only appends.
  ResetMovieInfo();
  SetMovieInfo(AnimMovies[static_cast<size_t>(AnimationIndex)], AnimationLoop ? -1 : 1, "", AudioSourceType::ThreeD, false);
  if (!IgnoreOperation()) PrepareAndPlay();
}

// ---- Requests

void SonavoxMovieAssist::Prepare(StartCallback whenPlayStart, EndCallback whenPlayFinish) {
  Error = false;
  // Prepare may be called before Awake; a second call of InitTarget does nothing.
  InitTarget();
  m_whenPlayStart = std::move(whenPlayStart);
  m_whenPlayFinish = std::move(whenPlayFinish);
  // A request that waited for the former group must not act on the new one. The group that is
  // playing isn't touched and stays visible until the switch.
  if (const auto former = std::exchange(m_prepareMovies, nullptr)) {
    former->Release();
    NextOperation = MovieOperation::None;
  }
  // This has to run before the group is built: it fills in the durations that MoviePlayInfo adds
  // up, and it may change IsListLoop.
  Error = !CheckDataValid();
  if (Error) return;
  // A copy, so that shuffling leaves the order of List as it is. The entries themselves are
  // shared.
  zarn::List<Ref<MovieConfig>> movies = List;
  if (IsRandom) RandomMovie(movies);
  const auto info = MakeRef<MoviePlayInfo>(std::move(movies), IsListLoop, AdditiveMode, TintColor, FrameDrop);
  info->AttachComponent(Audio, Subtitle);
  m_prepareMovies = MakeRef<SonavoxMovieGroupPlay>(info, IsListLoop, m_inCameraView);
  m_prepareMovies->SetFinishCallback(m_whenPlayFinish);
}

bool SonavoxMovieAssist::CheckDataValid() {
  const auto movies = SonavoxMovieManager::Instance();
  if (!PlayMovie || List.empty() || !movies) return false;
  for (const Ref<MovieConfig>& movie : List) {
    movie->Duration = movies->GetMovieDuration(movie->RealMovie(), true);
    // The size is 0 for a file that isn't there and -1 for a movie that isn't in the catalogue;
    // neither can be played.
    movie->Size = static_cast<float>(movies->GetMovieSize(movie->RealMovie(), true));
    if (movie->Size > 0) continue;
    Log(LogLevel::Warning, "Movie", Format("{0}: there is no movie {1}", name(), movie->Movie));
    return false;
  }
  // A single looped movie is made to repeat endlessly by itself, instead of being opened anew for
  // each round. Both changes stay on the component and its entry.
  if (List.size() == 1 && IsListLoop) {
    List[0]->Times = -1;
    IsListLoop = false;
  }
  return true;
}

void SonavoxMovieAssist::RandomMovie(zarn::List<Ref<MovieConfig>>& movies) {
  // Goes from the back and swaps the last of the first n entries with one of those n, possibly
  // itself. With three entries it draws from 0 to 2, then from 0 to 1.
  for (size_t n = movies.size(); n >= 2; --n) std::swap(movies[n - 1], movies[engineRandom() % n]);
}

bool SonavoxMovieAssist::CheckError() {
  const bool hasFailed = (m_prepareMovies && m_prepareMovies->Error) || (m_playMovies && m_playMovies->Error);
  if (!hasFailed) return false;
  Error = true;
  NextOperation = MovieOperation::None;
  // When one group fails the other is dropped as well, so afterwards neither plays nor waits.
  for (Ref<SonavoxMovieGroupPlay>* group : {&m_prepareMovies, &m_playMovies}) {
    if (const auto failed = std::exchange(*group, nullptr)) failed->Release();
  }
  return true;
}

// The last request is kept until the movie is ready.
bool SonavoxMovieAssist::MustWait(MovieOperation operation) {
  // Cleared first, so that a newer request takes the place of an older one. False means that the
  // caller may go on: either nothing is prepared and it acts on the playing group, or the prepared
  // one is ready.
  NextOperation = MovieOperation::None;
  if (!m_prepareMovies) return false;
  if (CheckError()) return true;
  if (!m_prepareMovies->Ready) NextOperation = operation;
  return !m_prepareMovies->Ready;
}

void SonavoxMovieAssist::RunOperation() {
  switch (NextOperation) {
    case MovieOperation::Play: return Play();
    case MovieOperation::Stop: return Stop();
    // UpdatePause rather than Pause, because the flags already hold what was asked for.
    case MovieOperation::Pause: return UpdatePause();
    case MovieOperation::Seek: return SetSeekRatio(m_seekParam.Ratio, m_seekParam.Pause, m_seekParam.Blank);
    case MovieOperation::None: break;
  }
}

void SonavoxMovieAssist::SwitchToPrepared() {
  if (!m_prepareMovies) return;
  const auto former = std::exchange(m_playMovies, std::exchange(m_prepareMovies, nullptr));
  // The new group hasn't switched to its own first movie yet, so its material is null here. That
  // takes the former picture off the target before its player is released; Update puts the new one
  // on.
  UpdateMaterial(m_playMovies->Material());
  if (former) former->Release();
}

void SonavoxMovieAssist::Play() {
  // Play only starts what was prepared. With nothing prepared it leaves the present movie alone
  // and doesn't resume a paused one.
  if (IgnoreOperation() || !m_prepareMovies || MustWait(MovieOperation::Play)) return;
  SwitchToPrepared();
  m_playMovies->Play();
  m_whenPlayStart();
}

void SonavoxMovieAssist::PrepareAndPlay(StartCallback whenPlayStart, EndCallback whenPlayFinish) {
  Prepare(std::move(whenPlayStart), std::move(whenPlayFinish));
  Play();
}

// The callbacks are passed as copies, since Prepare overwrites the two members.
void SonavoxMovieAssist::Replay() { PrepareAndPlay(m_whenPlayStart, m_whenPlayFinish); }

void SonavoxMovieAssist::Stop() {
  if (IgnoreOperation() || MustWait(MovieOperation::Stop)) return;
  // Stopping with a ready group in waiting also switches to it, so the one that was playing is
  // released.
  SwitchToPrepared();
  if (m_playMovies) m_playMovies->Stop();
  UpdateMaterial(nullptr);
}

void SonavoxMovieAssist::Pause(bool pause) {
  // Set even when the request is ignored, so the next pause update takes it into account.
  m_pauseByScript = pause;
  UpdatePause();
}

// What is only prepared still waits to be played.
void SonavoxMovieAssist::OnApplicationPause(bool paused) {
  m_pauseByApp = paused;
  // The script's flag is kept apart, so coming back to the application doesn't resume what a
  // script has paused.
  if (m_playMovies && !IgnoreOperation()) m_playMovies->Pause(m_pauseByApp || m_pauseByScript);
}

void SonavoxMovieAssist::UpdatePause() {
  if (IgnoreOperation() || MustWait(MovieOperation::Pause)) return;
  SwitchToPrepared();
  if (m_playMovies) m_playMovies->Pause(m_pauseByApp || m_pauseByScript);
}

void SonavoxMovieAssist::SetSeekRatio(float ratio, bool pause, bool blank) {
  if (IgnoreOperation()) return;
  // Stored before the wait, because RunOperation repeats the request from here.
  m_seekParam = {ratio, pause, blank};
  if (MustWait(MovieOperation::Seek)) return;
  SwitchToPrepared();
  if (m_playMovies) m_playMovies->SetSeekRatio(ratio, pause, blank);
}

// The groups stay, so that others see that they have ended.
void SonavoxMovieAssist::Release() {
  NextOperation = MovieOperation::None;
  // Makes the present animation index count as new, so that after being disabled and enabled again
  // its movie starts once more.
  m_preAnimationIndex = AnimIndexNotStart;
  UpdateMaterial(nullptr);
  if (m_prepareMovies) m_prepareMovies->Release();
  if (m_playMovies) m_playMovies->Release();
}

void SonavoxMovieAssist::SetMovieInfo(const std::string& movie, int32_t times, const std::string& audio,
                                      AudioSourceType type, bool subtitle) {
  const auto config = MakeRef<MovieConfig>();
  config->Movie = movie;
  config->Times = times;
  config->CueName = audio;
  config->Type = type;
  config->Subtitle = subtitle;
  // Appends, so call ResetMovieInfo first to replace the list. A group that is already prepared
  // has its own copy and doesn't see the new entry.
  List.push_back(config);
}

// ---- What is seen

void SonavoxMovieAssist::OnBecameInvisible() {
  if (IsSpecialIgnoreCameraVisible()) return;
  m_inCameraView = false;
  if (CloseWhenOutCamera) Release();
  else TellVisible();
}

void SonavoxMovieAssist::OnBecameVisible() {
  if (IsSpecialIgnoreCameraVisible()) return;
  // Must be set before Replay, or Play would still be ignored as out of view.
  m_inCameraView = true;
  if (RecoverWhenInCamera) Replay();
  else TellVisible();
}

void SonavoxMovieAssist::TellVisible() {
  for (const Ref<SonavoxMovieGroupPlay>& group : {m_prepareMovies, m_playMovies}) {
    if (group) group->SetCameraVisible(m_inCameraView);
  }
}

void SonavoxMovieAssist::UpdateMaterial(Ref<Material> material) { m_curMaterial = std::move(material); }

void SonavoxMovieAssist::ToggleVisible(bool show) {
  m_scriptRequireVisible = show;
  // Hiding only takes the material away; the group plays on and can be shown again where it then
  // is.
  UpdateMaterial(show && m_playMovies ? m_playMovies->Material() : nullptr);
}

Vector2 SonavoxMovieAssist::PictureSize() const {
  const auto movies = SonavoxMovieManager::Instance();
  if (!movies) return {};
  // The first movie stands for the whole list. Its name is already resolved, while one from
  // AnimMovies still has to be looked up, hence the different flags.
  if (!List.empty()) return movies->GetMovieWH(List[0]->RealMovie(), true);
  return movies->GetMovieWH(AnimMovies.empty() ? "" : AnimMovies[0], false);
}

void SonavoxMovieAssist::FixSize() {
  const Vector2 size = PictureSize();
  if (size.x > 0 && size.y > 0) setSize(size.x, size.y, 1);
}

void SonavoxMovieAssist::FixSize(bool baseOnWidth, float value) {
  const Vector2 size = PictureSize();
  // A movie that isn't known has size 0, which would make the division below meaningless.
  if (size.x <= 0 || size.y <= 0) return;
  const float aspect = size.x / size.y;
  // With a picture of 1920 by 1080, a width of 8 gives a height of 4.5.
  if (baseOnWidth) setSize(value, value / aspect, 1);
  else setSize(aspect * value, value, 1);
}

// ---- Questions

void SonavoxMovieAssist::Debug(const std::string& text) const { Log(LogLevel::Warning, "Movie", name() + " " + text); }

std::string SonavoxMovieAssist::PlayingMovieFile() const { return m_playMovies ? m_playMovies->PlayingMovieFile() : ""; }
int32_t SonavoxMovieAssist::PlayingMovieTotalCount() const {
  return m_playMovies ? m_playMovies->PlayingMovieTotalCount() : -1;
}
int32_t SonavoxMovieAssist::PlayedFrameCount() const { return m_playMovies ? m_playMovies->PlayedFrameCount() : -1; }
float SonavoxMovieAssist::PlayedTime() const { return m_playMovies ? m_playMovies->PlayedTime() : 0; }
// False while another group is being prepared, even if the present one is playing.
bool SonavoxMovieAssist::Ready() const { return !m_prepareMovies && m_playMovies && m_playMovies->Ready; }
bool SonavoxMovieAssist::PlayEnd() const { return m_playMovies && m_playMovies->End; }
bool SonavoxMovieAssist::PrepareReady() const { return m_prepareMovies && m_prepareMovies->Ready; }
bool SonavoxMovieAssist::AudioOn() const { return m_playMovies && m_playMovies->AudioOn(); }

// What draws the target on a canvas takes the material over.
void SonavoxMovieAssist::ShowOn(Ptr<Renderer> target, Ref<Material> material) {
  // Named with its class to bypass the override, which would call ShowOn again without end.
  SonavoxMovieAssist::UpdateMaterial(material);
  // The material is remembered even while hidden, so Update sees no difference and doesn't try
  // each frame. A null material always goes through, which is how hiding clears the target.
  if (!target || (material && !m_scriptRequireVisible)) return;
  target->SetSharedMaterial(material);
  if (const auto mesh = target->GetComponent<UIMesh>()) mesh->ResetMaterial();
}

// ---- In the scene

void SonavoxMovieAssistScene::InitTarget() {
  if (std::exchange(m_inited, true)) return;
  // Something in the scene counts as unseen until OnBecameVisible, unless it is part of a canvas.
  m_inCameraView = IsSpecialIgnoreCameraVisible();
}

bool SonavoxMovieAssistScene::IsSpecialIgnoreCameraVisible() {
  const bool isOnCanvas = static_cast<bool>(GetComponent<UIMesh>());
  // Asking also marks it as seen, so on a canvas the camera events change nothing.
  if (isOnCanvas) m_inCameraView = true;
  return isOnCanvas;
}

void SonavoxMovieAssistScene::UpdateMaterial(Ref<Material> material) { ShowOn(Target, std::move(material)); }

void SonavoxMovieAssistScene::setSize(float width, float height, float scale) {
  // The scale says how many units of the size make one unit of local scale: 1920 with a scale of
  // 100 gives 19.2.
  Core::Extension::SetLocalScale(transform(), width / scale, height / scale);
}

// ---- In a window

void SonavoxMovieAssistUI::InitTarget() {
  if (std::exchange(m_inited, true)) return;
  // A window counts as seen from the start, without waiting for a camera event.
  m_inCameraView = true;
}

void SonavoxMovieAssistUI::UpdateMaterial(Ref<Material> material) { ShowOn(Target, std::move(material)); }

void SonavoxMovieAssistUI::setSize(float width, float height, float) {
  RectTransform* rect = dynamic_cast<RectTransform*>(&transform());
  // Without a RectTransform there is no width or height to set, so the size stays as it is.
  if (rect == nullptr) return;
  RectUIExtension::SetWidth(*rect, width);
  RectUIExtension::SetHeight(*rect, height);
}

}  // namespace zarn::Moxa::Sonavox
