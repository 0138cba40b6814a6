#pragma once

#include <optional>

#include "app/cutscene/action_clip.h"
#include "app/cutscene/object_snapshot.h"
#include "engine/core/event.h"

namespace zarn::Vantor {

// Clips in a row. They may overlap.
class CutsceneTrack : public IDirectable {
 public:
  List<Ref<ActionClip>> clips;
  PROPERTY List<Ref<IDirectable>> children() const override { return {clips.begin(), clips.end()}; }
};
class CameraTrack : public CutsceneTrack {};  // that of what the cutscene does with cameras

class CutsceneGroup : public IDirectable {
 public:
  List<Ref<CutsceneTrack>> tracks;
  PROPERTY List<Ref<IDirectable>> children() const override { return {tracks.begin(), tracks.end()}; }
};

// Its clips act on one object.
class ActorGroup : public CutsceneGroup {
 public:
  Ptr<GameObject> _actor;
  // Back over the beginning, all components of the actor become as they were, not only what clips have changed.
  bool restoresActor = false;

  PROPERTY std::string name() const override;  // by default the actor's
  PROPERTY Ptr<GameObject> actor() const override { return _actor; }
  void SetActor(Ptr<GameObject> actor) { _actor = actor; }
  void Enter() override;
  void Reverse() override;

 private:
  std::optional<ObjectSnapshot> snapshot;
};

// A named part of a cutscene, up to the next one.
class Section : public Object {
 public:
  enum class ExitMode : int32_t { Continue = 0, Loop = 1 };

  std::string _UID, _name;
  float _time = 0;
  ExitMode _exitMode = ExitMode::Continue;
  int32_t _loopCount = 0;  // how often it is repeated; without a limit unless positive
  Color _color{1, 1, 1, 1};
  bool _colorizeBackground = false;
  UNSAVED int32_t currentLoopIteration = 0;

  bool TryUpdateLoop();  // whether it begins again
  void BreakLoop() { currentLoopIteration = INT32_MAX; }
  void ResetLoops() { currentLoopIteration = 0; }
};

// Its clips act on the whole scene. It keeps the sections.
class DirectorGroup : public CutsceneGroup {
 public:
  List<Ref<Section>> sections;
  Event<Ref<Section>> OnSectionReached;

  PROPERTY Ptr<GameObject> actor() const override { return root() ? root()->context() : nullptr; }
  Ref<Section> GetSectionByName(const std::string& name) const;
  Ref<Section> GetSectionByUID(const std::string& UID) const;
  Ref<Section> GetSectionBefore(float time) const;  // the last one
  Ref<Section> GetSectionAfter(float time) const;   // the first one
  void RootUpdated(float time, float previousTime) override;
};

}  // namespace zarn::Vantor
