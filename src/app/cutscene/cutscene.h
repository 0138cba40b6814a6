#pragma once

#include <memory>
#include <string>
#include <vector>

#include "app/cutscene/directable.h"
#include "engine/core/delegate.h"
#include "engine/core/event.h"
#include "engine/core/ordered_map.h"
#include "engine/gfx/texture.h"

namespace zarn::Vantor {

class CameraTrack;
class CutsceneGroup;
class DirectorGroup;
class Section;
struct TimePointers;

// Plays a small timeline of groups, tracks and clips: animations of windows, buttons, bubbles and name plates.
//
//   {"$type": "Cutscene", "_length": 0.3, "groups": [{"$type": "ActorGroup", "_actor": "@Panel", "tracks": [
//     {"clips": [{"$type": "AlphaCanvasGroup", "_length": 0.3, "Alpha": {"Control": true, "From": 0, "To": 1}}]}]}]}
class Cutscene : public IDirector {
 public:
  enum class UpdateMode : int32_t { Normal = 0, AnimatePhysics = 1, UnscaledTime = 2, Manual = 3 };
  enum class WrapMode : int32_t { Once = 0, Loop = 1, PingPong = 2 };
  enum class StopMode : int32_t { Skip = 0, Rewind = 1, Hold = 2, SkipRewindNoUndo = 3 };
  enum class PlayingDirection : int32_t { Forwards = 0, Backwards = 1 };
  using Callback = Delegate<void()>;

  static constexpr float VERSION_NUMBER = 2.15f;
  static inline Event<Ptr<Cutscene>> OnCutsceneStarted, OnCutsceneStopped;

  bool GroupControl = false;  // a play group may take it
  Event<Ref<Section>> OnSectionReached;
  Event<std::string, Any> OnGlobalMessageSend;
  UNSAVED Callback OnStop;  // once
  UpdateMode _updateMode = UpdateMode::Normal;
  WrapMode _defaultWrapMode = WrapMode::Once;
  StopMode _defaultStopMode = StopMode::Skip;
  float _playbackSpeed = 1;
  bool _playOnStart = false;
  bool _explicitActiveLayers = false;  // while it plays, only the scene's roots on these layers are active
  int32_t _activeLayers = -1;
  List<Ref<CutsceneGroup>> groups;
  float _length = 20;
  float _viewTimeMin = 0, _viewTimeMax = 21;  // what authors see of it
  Ptr<GameObject> _groupsRoot;
  UNSAVED bool scrubControling = false;
  UNSAVED PlayingDirection playingDirection = PlayingDirection::Forwards;
  UNSAVED WrapMode playingWrapMode = WrapMode::Once;

  // Playing. While it is paused, Play only lets it go on.
  void Play(Callback callback = nullptr) { Play(0, std::move(callback)); }
  void Play(float startTime, Callback callback = nullptr);
  void Play(float startTime, float endTime, WrapMode wrapMode, Callback callback, PlayingDirection direction);
  void ForcePlay();  // from its start, also while it plays
  void PlayReverse() { PlayReverse(0, length()); }
  void PlayReverse(float startTime, float endTime) {
    Play(startTime, endTime, WrapMode::Once, nullptr, PlayingDirection::Backwards);
  }
  void Pause() override { _isPaused = true; }
  void Resume() { _isPaused = false; }
  void Stop() { Stop(_defaultStopMode); }
  void Stop(StopMode mode);
  void SkipAll();
  void Rewind();
  void RewindNoUndo();  // the clips stay as they are
  void BreakCutsceneLoop() { playingWrapMode = WrapMode::Once; }
  void Sample() { Sample(_currentTime); }
  void Sample(float time);  // moves the play head
  void ResetToBegin(const std::string& section = "");  // shows how a section begins, without playing it
  void ReSample() override {}  // authors only
  void PreInitialize();
  void Validate() override;
  void SendGlobalMessage(const std::string& message, const Any& value) override;
  using FramesCallback = Delegate<void(List<Ref<Texture2D>>)>;
  void RenderCutscene(int32_t width, int32_t height, int32_t frameRate, FramesCallback callback);

  // Sections. False when there is no such one.
  Ref<Section> GetSectionByName(const std::string& name) const;
  Ref<Section> GetSectionByUID(const std::string& UID) const;
  List<Ref<Section>> GetSections() const;
  List<std::string> GetSectionNames() const;
  float GetSectionLength(const std::string& name) const;       // -1 without it
  Vector2 GetSectionStartEnd(const std::string& name) const;   // zero without it
  bool PlaySection(const std::string& name) { return PlaySection(GetSectionByName(name)); }
  bool PlaySection(Ref<Section> section) { return PlaySection(section, _defaultWrapMode, nullptr); }
  bool PlaySection(const std::string& name, WrapMode wrap, Callback callback) {
    return PlaySection(GetSectionByName(name), wrap, std::move(callback));
  }
  bool PlaySection(Ref<Section> section, WrapMode wrap, Callback callback);
  bool ForcePlaySection(const std::string& name);
  bool PlayFromSection(const std::string& name) { return PlayFromSection(GetSectionByName(name)); }
  bool PlayFromSection(Ref<Section> section) { return PlayFromSection(section, _defaultWrapMode, nullptr); }
  bool PlayFromSection(const std::string& name, WrapMode wrap, Callback callback) {
    return PlayFromSection(GetSectionByName(name), wrap, std::move(callback));
  }
  bool PlayFromSection(Ref<Section> section, WrapMode wrap, Callback callback);
  bool JumpToSection(const std::string& name) { return JumpToSection(GetSectionByName(name)); }
  bool JumpToSection(Ref<Section> section);
  void SkipCurrentSection();
  void Skip() { SkipCurrentSection(); }
  void BreakSectionLoop(bool alsoSkip);

  // Its parts
  List<Ptr<GameObject>> GetAffectedActors() const override;
  List<float> GetPointerTimes();
  List<std::string> GetDefinedEventNames() const;
  void SetGroupActorOfName(const std::string& groupName, Ptr<GameObject> newActor);  // only at the very beginning
  Ref<IDirectable> FindElement(const std::string& path) const;  // "Group/Track/Clip"
  std::string ToString() const;

  // Those that have woken, by the names of their objects. Templates are played as copies.
  static Ptr<Cutscene> Find(const std::string& name);
  static Ptr<Cutscene> FindFromResources(const std::string& name);
  static Ptr<Cutscene> Play(const std::string& name, Callback callback = nullptr);
  static void StopAllCutscenes();

  PROPERTY List<Ref<IDirectable>> children() const override;
  PROPERTY float length() const override { return _length; }
  void SetLength(float length) { _length = std::max(length, 0.1f); }
  PROPERTY float currentTime() const override { return _currentTime; }
  void SetCurrentTime(float time) override;
  PROPERTY float previousTime() const override { return _previousTime; }
  void SetPreviousTime(float time) { _previousTime = time; }
  PROPERTY float playTimeMin() const { return _playTimeMin; }
  void SetPlayTimeMin(float time);
  PROPERTY float playTimeMax() const { return _playTimeMax; }
  void SetPlayTimeMax(float time);
  PROPERTY float viewTimeMin() const { return _viewTimeMin; }
  void SetViewTimeMin(float time);
  PROPERTY float viewTimeMax() const { return _viewTimeMax; }
  void SetViewTimeMax(float time) { _viewTimeMax = std::max(time, _viewTimeMin + 0.25f); }
  PROPERTY float playbackSpeed() const override { return _playbackSpeed; }
  void SetPlaybackSpeed(float speed) override { _playbackSpeed = speed; }
  PROPERTY UpdateMode updateMode() const { return _updateMode; }
  void SetUpdateMode(UpdateMode mode) { _updateMode = mode; }
  PROPERTY WrapMode defaultWrapMode() const { return _defaultWrapMode; }
  void SetDefaultWrapMode(WrapMode mode) { _defaultWrapMode = mode; }
  PROPERTY StopMode defaultStopMode() const { return _defaultStopMode; }
  void SetDefaultStopMode(StopMode mode) { _defaultStopMode = mode; }
  PROPERTY bool playOnStart() const { return _playOnStart; }
  void SetPlayOnStart(bool play) { _playOnStart = play; }
  PROPERTY bool explicitActiveLayers() const { return _explicitActiveLayers; }
  void SetExplicitActiveLayers(bool on) { _explicitActiveLayers = on; }
  PROPERTY int32_t activeLayers() const { return _activeLayers; }
  void SetActiveLayers(int32_t layers) { _activeLayers = layers; }
  PROPERTY float remainingTime() const;
  PROPERTY bool isActive() const override { return _isActive; }
  PROPERTY bool isPaused() const override { return _isPaused; }
  PROPERTY bool isReSampleFrame() const override { return false; }
  PROPERTY const List<Ref<IDirectable>>& directables() const { return _directables; }
  PROPERTY Ptr<GameObject> groupsRoot();  // a child that holds objects of the groups; made when there is none
  PROPERTY Ref<DirectorGroup> directorGroup() const;
  PROPERTY Ref<CameraTrack> cameraTrack() const;

  HIDDEN void Awake() override { TryAwake(); }
  HIDDEN void Start() override;
  HIDDEN void OnDestroy() override;

 private:
  void LateUpdate() override;
  void FixedUpdate() override;
  void TryAwake();
  void Advance(float seconds);
  void UpdateCutscene(float seconds);
  void Wrap(float step);
  void EnterTimeline();
  void LeaveTimeline();
  void SwitchLayers();
  void RestoreLayers();
  void BuildPointers();
  void HandleSection(Ref<Section> section);
  void Add(const Ref<IDirectable>& directable, Ptr<IDirectable> parent);
  template <class F> void ForDirectables(F&& call);
  Routine RenderFrames(int32_t width, int32_t height, float step, FramesCallback callback);

  static OrderedMap<std::string, Ptr<Cutscene>> allSceneCutscenes;  // of those with the same name the last one
  static std::vector<Ptr<Cutscene>> running;

  bool m_awaked = false;
  bool _isActive = false, _isPaused = false;
  float _currentTime = 0, _previousTime = 0;
  float _playTimeMin = 0, _playTimeMax = 0;
  List<Ref<IDirectable>> _directables;          // all parts, the last first
  std::shared_ptr<const TimePointers> pointers;  // null until the play head first moves
  std::vector<std::pair<Ptr<GameObject>, bool>> affectedLayerGOStates;  // whether each root was active
};

}  // namespace zarn::Vantor
