/*
 * Puts movies on a renderer in the scene or on a graphic in a window. The base class holds the
 * list, the requests and two groups, so the next movies can load while the present ones are still
 * seen. The derived classes add how their target gets a material and a size and when it counts as
 * seen. The usual order is to fill List, call Prepare and then Play, which may follow at once
 * because it waits for the group to be ready.
 */
#pragma once

#include <string>

#include "app/audio/movie/movie_play_info.h"
#include "engine/core/delegate.h"
#include "engine/gfx/color.h"

namespace zarn {
class Graphic;
class Material;
class MeshRenderer;
class Renderer;
}

namespace zarn::Moxa::Sonavox {

class SonavoxMovieGroupPlay;

// Shows a list of movies on something that is drawn. See the two kinds below.
class SonavoxMovieAssist : public Component {
 public:
  using StartCallback = Delegate<void()>;
  using EndCallback = Delegate<void(int32_t)>;

  // Neither chooses a movie. AnimationIndex and the index last seen both begin at -2, so nothing
  // happens until the animation moves.
  static constexpr int32_t AnimIndexReset = -1, AnimIndexNotStart = -2;
  // Read when movies are prepared, so turning it off doesn't stop one that is already playing.
  static inline bool PlayMovie = true;  // off, no movie of the game plays

  // With this set, AutoPlay has no effect.
  bool IsAnimation = false;            // an animation chooses among `AnimMovies`
  bool IsListLoop = false;
  bool AutoPlay = false;               // when it is enabled
  bool CloseWhenOutCamera = false;     // unseen, it has no player and does nothing
  // Replay then begins with the first movie of the list and not where it left off.
  bool RecoverWhenInCamera = false;    // seen again, it starts anew
  bool StopWhenEnd = false;
  // The member hides the type of the same name, so inside this class the type is written
  // zarn::List. Duration and Size of the entries are filled in by CheckDataValid.
  zarn::List<Ref<MovieConfig>> List;
  // Shuffled anew by each Prepare.
  bool IsRandom = false;
  zarn::List<std::string> AnimMovies;
  bool AdditiveMode = false;
  Color TintColor{1, 1, 1, 1};
  Ptr<SubtitleShow> Subtitle;
  Ptr<SonavoxAudioAssist> Audio;
  int32_t AnimationIndex = AnimIndexNotStart;
  bool AnimationLoop = false;
  int32_t FrameDrop = 5;
  bool simple = false;
  bool AutoPlayWhenInCameraRange = false;  // for scripts
  // Cleared at the start of Prepare and set again if the list can't be used or a group fails
  // later.
  UNSAVED bool Error = false;              // the last movie could not be played

  // whenPlayFinish gets 1 when the last movie has ended. Releasing the group drops it without a
  // call.
  void Prepare(StartCallback whenPlayStart = nullptr, EndCallback whenPlayFinish = nullptr);
  void Play();                             // what was prepared, as soon as it is ready
  void PrepareAndPlay(StartCallback whenPlayStart = nullptr, EndCallback whenPlayFinish = nullptr);
  void Replay();
  void Stop();
  void Pause(bool pause);
  void SetSeekRatio(float ratio, bool pause, bool blank);
  // Ends both groups for good; showing something again takes a new Prepare.
  void Release();

  void ResetMovieInfo() { List.clear(); }
  void SetMovieInfo(const std::string& movie, int32_t times, const std::string& audio, AudioSourceType type, bool subtitle);
  void SetMovieInfoWithSubtitle(const std::string& movie, int32_t times) {
    SetMovieInfo(movie, times, "", AudioSourceType::None, true);
  }
  // Changes the entries and may turn IsListLoop off, so it is more than a question.
  bool CheckDataValid();
  static void RandomMovie(zarn::List<Ref<MovieConfig>>& movies);

  virtual void InitTarget() {}
  virtual void UpdateMaterial(Ref<Material> material);
  Ref<Material> GetMaterial() const { return m_curMaterial; }
  void ToggleVisible(bool show);
  void FixSize();                          // as large as the picture
  void FixSize(bool baseOnWidth, float value);
  virtual void setSize(float, float, float) {}
  virtual bool IsSpecialIgnoreCameraVisible() { return false; }
  void Debug(const std::string& text) const;
  // True while unseen with CloseWhenOutCamera set. Prepare doesn't ask this, but Play does.
  bool IgnoreOperation() const { return CloseWhenOutCamera && !m_inCameraView; }

  PROPERTY std::string PlayingMovieFile() const;
  PROPERTY int32_t PlayingMovieTotalCount() const;
  PROPERTY int32_t PlayedFrameCount() const;
  PROPERTY float PlayedTime() const;
  PROPERTY bool Ready() const;
  PROPERTY bool PlayEnd() const;
  PROPERTY bool PrepareReady() const;
  PROPERTY bool AudioOn() const;

  HIDDEN void Awake() override;
  HIDDEN void OnEnable() override;
  HIDDEN void OnDisable() override { Release(); }
  HIDDEN void OnDestroy() override;
  HIDDEN void OnBecameVisible() override;
  HIDDEN void OnBecameInvisible() override;
  HIDDEN void OnApplicationPause(bool paused) override;

 protected:
  void ShowOn(Ptr<Renderer> target, Ref<Material> material);

  bool m_inCameraView = false;
  bool m_inited = false;

 private:
  void Update() override;
  void Animate();
  void UpdatePause();
  void TellVisible();
  bool MustWait(MovieOperation operation);
  bool CheckError();
  void RunOperation();
  void SwitchToPrepared();
  Vector2 PictureSize() const;

  int32_t m_preAnimationIndex = AnimIndexNotStart;
  // The first is what is seen, the second waits for its turn. Both can exist at once, and
  // SwitchToPrepared moves the second into the first.
  Ref<SonavoxMovieGroupPlay> m_playMovies, m_prepareMovies;
  MovieOperation NextOperation = MovieOperation::None;
  bool m_scriptRequireVisible = true;
  SeekParam m_seekParam;
  // What Update compares with the group's material, to touch the target only on a change.
  Ref<Material> m_curMaterial;
  EndCallback m_whenPlayFinish;
  StartCallback m_whenPlayStart;
  // The movie pauses while either of them is set.
  bool m_pauseByScript = false, m_pauseByApp = false;
};

// On something in the scene.
class SonavoxMovieAssistScene : public SonavoxMovieAssist {
 public:
  Ptr<MeshRenderer> Target;

  void InitTarget() override;
  void UpdateMaterial(Ref<Material> material) override;
  void setSize(float width, float height, float scale) override;
  bool IsSpecialIgnoreCameraVisible() override;  // as part of a canvas
};

// In a window.
class SonavoxMovieAssistUI : public SonavoxMovieAssist {
 public:
  Ptr<Graphic> Target;

  void InitTarget() override;
  void UpdateMaterial(Ref<Material> material) override;
  void setSize(float width, float height, float scale) override;
};

}  // namespace zarn::Moxa::Sonavox
