/*
 * Moves a cutscene's play head through time and tells its parts. TryAwake validates and registers
 * the cutscene, Play sets the window between _playTimeMin and _playTimeMax, and the update methods
 * then call Advance, which steps _currentTime. Sample hands _currentTime and _previousTime to the
 * time pointers, so a time that is merely set shows nothing until the next Sample. Stop ends the
 * run with a last Sample and then tells the listeners.
 */
#include "app/cutscene/cutscene.h"

#include <algorithm>

#include "app/cutscene/groups.h"
#include "app/cutscene/time_pointers.h"
#include "engine/core/error.h"
#include "engine/core/format.h"
#include "engine/core/frame_time.h"
#include "engine/core/log.h"
#include "engine/scene/scene.h"

// How a cutscene plays. Its sections, parts and copies stand in cutscene_parts.cpp.
namespace zarn::Vantor {
namespace {

void LogCutscene(LogLevel level, const std::string& text) { Log(level, "Cutscene", text); }

}  // namespace

OrderedMap<std::string, Ptr<Cutscene>> Cutscene::allSceneCutscenes;
std::vector<Ptr<Cutscene>> Cutscene::running;

// ---- Times

void Cutscene::SetCurrentTime(float time) { _currentTime = std::clamp(time, 0.0f, _length); }
// Each bound is clamped against the other, so the order of the two calls matters: with a window of
// 5 to 8 still set, SetPlayTimeMax(3) gives 5, not 3.
void Cutscene::SetPlayTimeMin(float time) { _playTimeMin = std::max(0.0f, std::min(time, _playTimeMax)); }
void Cutscene::SetPlayTimeMax(float time) { _playTimeMax = std::max(_playTimeMin, std::min(time, _length)); }

void Cutscene::SetViewTimeMin(float time) {
  if (_viewTimeMax > 0) _viewTimeMin = std::min(time, _viewTimeMax - 0.25f);
}

float Cutscene::remainingTime() const {
  return playingDirection == PlayingDirection::Forwards ? _playTimeMax - _currentTime : _currentTime - _playTimeMin;
}

// ---- Life

void Cutscene::TryAwake() {
  // The flag is set first because SetActive below can run Awake, which comes back here. Play and
  // ResetToBegin call this too, so a cutscene on an inactive object is woken before it is used.
  if (std::exchange(m_awaked, true)) return;
  if (!gameObject().activeSelf()) gameObject().SetActive(true);
  Validate();
  allSceneCutscenes[name()] = this;
  if (const Ref<DirectorGroup> director = directorGroup()) director->OnSectionReached.Add({this, &Cutscene::HandleSection});
}

void Cutscene::Start() {
  if (_playOnStart) Play();
}

void Cutscene::OnDestroy() {
  if (_isActive) Stop(StopMode::Rewind);
  StopAllCoroutines();
  _isActive = false;
  // A later cutscene of the same name may have taken over the entry, which then has to stay.
  if (const Ptr<Cutscene>* known = allSceneCutscenes.Find(name()); known != nullptr && *known == this)
    allSceneCutscenes.erase(name());
  ForDirectables([](IDirectable& part) { part.RootDestroyed(); });
}

// UpdateMode::Manual is matched neither here nor in FixedUpdate, so such a cutscene moves only
// when a caller samples it.
void Cutscene::LateUpdate() {
  if (_updateMode == UpdateMode::Normal) Advance(FrameTime::deltaTime);
  else if (_updateMode == UpdateMode::UnscaledTime) Advance(FrameTime::unscaledDeltaTime);
}

void Cutscene::FixedUpdate() {
  if (_updateMode == UpdateMode::AnimatePhysics) Advance(FrameTime::deltaTime);
}

void Cutscene::Advance(float seconds) {
  if (!_isActive) return;
  if (_isPaused) Sample();
  else UpdateCutscene(seconds);
}

// ---- Playing

void Cutscene::Play(float startTime, Callback callback) {
  Play(startTime, _length, _defaultWrapMode, std::move(callback), PlayingDirection::Forwards);
}

void Cutscene::Play(float startTime, float endTime, WrapMode wrapMode, Callback callback, PlayingDirection direction) {
  TryAwake();
  if (startTime > endTime && direction != PlayingDirection::Backwards) {
    return LogCutscene(LogLevel::Error, "End Time must be greater than Start Time.");
  }
  if (_isPaused) {
    LogCutscene(LogLevel::Warning, "Play called on a Paused cutscene. Cutscene will now resume instead.");
    // Of the arguments only the direction counts here; window, wrap mode and callback stay those
    // of the paused run.
    playingDirection = direction;
    _isPaused = false;
    return;
  }
  if (_isActive) return LogCutscene(LogLevel::Warning, "Cutscene is already Running.");
  constexpr float gapBeforeNextSection = 0.01f;
  // Opening the lower bound to 0 first lets the new end lie below the old start. An end other than
  // _length is drawn back by 0.01: playing 2 to 5 stops at 4.99, short of a section that begins at
  // 5.
  SetPlayTimeMin(0);
  SetPlayTimeMax(endTime == _length ? endTime : endTime - gapBeforeNextSection);
  SetPlayTimeMin(startTime);
  SetCurrentTime(startTime);
  playingDirection = direction;
  playingWrapMode = wrapMode;
  if (direction == PlayingDirection::Forwards && _currentTime >= _playTimeMax) SetCurrentTime(_playTimeMin);
  if (direction == PlayingDirection::Backwards && _currentTime <= _playTimeMin) SetCurrentTime(_playTimeMax);
  // Has to be set before Sample, since HandleSection ignores sections while the cutscene isn't
  // active.
  _isActive = true;
  running.emplace_back(this);
  if (callback) OnStop = std::move(callback);
  Sample();
  SendGlobalMessage("OnCutsceneStarted", Any(this));
  OnCutsceneStarted.Raise(this);
}

void Cutscene::ForcePlay() {
  if (_isActive) Stop(StopMode::Rewind);
  Play();
}

void Cutscene::Stop(StopMode mode) {
  if (!_isActive) return;
  // Cleared before the last Sample, so sections passed on the way aren't announced and a nested
  // Stop returns at once.
  _isActive = _isPaused = false;
  std::erase(running, Ptr<Cutscene>(this));
  switch (mode) {
    case StopMode::Skip: Sample(_playTimeMax); break;
    case StopMode::Rewind: Sample(_playTimeMin); break;
    case StopMode::Hold: Sample(std::min(_playTimeMax, _currentTime)); break;
    case StopMode::SkipRewindNoUndo:
      Sample(_playTimeMax);
      RewindNoUndo();
      break;
  }
  SendGlobalMessage("OnCutsceneStopped", Any(this));
  OnCutsceneStopped.Raise(this);
  std::exchange(OnStop, nullptr)();  // it may play the cutscene again, with a callback of its own
}

void Cutscene::SkipAll() {
  if (_isActive) Stop(StopMode::Skip);
  else Sample(_length);
}

void Cutscene::Rewind() {
  if (_isActive) Stop(StopMode::Rewind);
  else Sample(0);
}

void Cutscene::RewindNoUndo() {
  if (_isActive) Stop(StopMode::Hold);
  _currentTime = _previousTime = 0;
}

void Cutscene::UpdateCutscene(float seconds) {
  const float step = _playbackSpeed * seconds;
  const bool isForwards = playingDirection == PlayingDirection::Forwards;
  SetCurrentTime(_currentTime + (isForwards ? step : -step));
  if (playingWrapMode == WrapMode::Once) {
    if (isForwards ? _currentTime >= _playTimeMax : _currentTime <= _playTimeMin) return Stop();
  } else if (step != 0) {  // while time stands still, it would go from end to end
    Wrap(step);
  }
  Sample();
}

// Time beyond an end is dropped, not carried over. In a window of 0 to 3 with a step of 0.1, Loop
// on reaching 3 samples 0 and goes on at 0.1, while PingPong samples 3, goes on at 2.9 and turns
// back.
void Cutscene::Wrap(float step) {
  const bool isLoop = playingWrapMode == WrapMode::Loop;
  const auto turn = [&](bool isForwardSpeed) {
    if (!isLoop) playingDirection = isForwardSpeed ? PlayingDirection::Backwards : PlayingDirection::Forwards;
  };
  if (_currentTime >= _playTimeMax) {
    Sample(isLoop ? _playTimeMin : _playTimeMax);
    SetCurrentTime(isLoop ? _playTimeMin + step : _playTimeMax - step);
    turn(_playbackSpeed >= 0);
  }
  if (_currentTime <= _playTimeMin) {
    Sample(isLoop ? _playTimeMax : _playTimeMin);
    SetCurrentTime(isLoop ? _playTimeMax - step : _playTimeMin + step);
    turn(_playbackSpeed < 0);
  }
}

// ---- The play head

void Cutscene::Sample(float time) {
  SetCurrentTime(time);
  const auto isOutside = [&](float place) { return place <= 0 || place >= _length; };
  if (isOutside(_currentTime) && _currentTime == _previousTime) return;
  if (_currentTime > 0 && !pointers) BuildPointers();
  // Entering comes before the pointers and leaving after them, so that clips work with the parts
  // enabled and the layers switched.
  if (!isOutside(_currentTime) && isOutside(_previousTime)) EnterTimeline();
  // The copy keeps the pointers alive if something called on the way replaces them, as
  // BuildPointers does.
  if (const auto passed = pointers) passed->Pass(_currentTime, _previousTime);
  if (isOutside(_currentTime) && !isOutside(_previousTime)) LeaveTimeline();
  _previousTime = _currentTime;
}

void Cutscene::ResetToBegin(const std::string& section) {
  TryAwake();
  if (_isActive) Stop(StopMode::Skip);
  if (!pointers) BuildPointers();
  const Ref<Section> from = section.empty() ? nullptr : GetSectionByName(section);
  // The pointers are passed back over the start and then forwards again: for a section at 5, from
  // 5 to 4.9 and back to 5. Without a section, -1 rather than 0 keeps a following Sample(0) from
  // returning early.
  const float start = from ? from->_time : 0, before = from ? start - 0.1f : -1;
  _previousTime = before;
  SetCurrentTime(start);
  _isPaused = false;
  const auto passed = pointers;
  passed->Pass(before, start);
  passed->Pass(start, before);
}

void Cutscene::PreInitialize() { BuildPointers(); }
void Cutscene::BuildPointers() { pointers = std::make_shared<const TimePointers>(children()); }

template <class F> void Cutscene::ForDirectables(F&& call) {
  // Walks a copy, since a part may cause Validate to rebuild the list. An error in one part
  // doesn't keep the others from their call.
  for (const Ref<IDirectable>& part : List<Ref<IDirectable>>(_directables)) {
    try {
      call(*part);
    } catch (...) {
      LogCutscene(LogLevel::Error, DescribeCurrentError());
    }
  }
}

void Cutscene::EnterTimeline() {
  if (_explicitActiveLayers) SwitchLayers();
  ForDirectables([](IDirectable& part) { part.RootEnabled(); });
}

void Cutscene::LeaveTimeline() {
  RestoreLayers();
  ForDirectables([](IDirectable& part) { part.RootDisabled(); });
}

void Cutscene::SwitchLayers() {
  affectedLayerGOStates.clear();
  const Ptr<Scene> scene = gameObject().scene();
  if (!scene) return;
  for (const Ptr<GameObject>& root : scene->GetRootGameObjects())
    affectedLayerGOStates.emplace_back(root, root->activeInHierarchy());
  for (const auto& [root, wasActive] : std::vector(affectedLayerGOStates)) {
    // One bit for each layer: with _activeLayers at 5, roots on layers 0 and 2 are made active and
    // the others inactive.
    if (root) root->SetActive((_activeLayers >> root->layer & 1) != 0);
  }
}

void Cutscene::RestoreLayers() {
  for (const auto& [root, wasActive] : std::exchange(affectedLayerGOStates, {})) {
    if (root) root->SetActive(wasActive);
  }
}

}  // namespace zarn::Vantor
