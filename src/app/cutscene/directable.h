#pragma once

#include <string>

#include "engine/core/list.h"
#include "engine/scene/game_object.h"

namespace zarn::Vantor {

class IDirectable;

// What the parts of a cutscene see of it.
class IDirector : public Component {
 public:
  PROPERTY virtual List<Ref<IDirectable>> children() const = 0;
  PROPERTY Ptr<GameObject> context() const { return &gameObject(); }
  PROPERTY virtual float length() const = 0;
  PROPERTY virtual float currentTime() const = 0;
  virtual void SetCurrentTime(float time) = 0;
  PROPERTY virtual float previousTime() const = 0;
  PROPERTY virtual float playbackSpeed() const = 0;
  virtual void SetPlaybackSpeed(float speed) = 0;
  PROPERTY virtual bool isActive() const = 0;
  PROPERTY virtual bool isPaused() const = 0;
  PROPERTY virtual bool isReSampleFrame() const = 0;  // authors see the same moment anew
  virtual List<Ptr<GameObject>> GetAffectedActors() const = 0;
  virtual void Pause() = 0;
  virtual void ReSample() = 0;
  virtual void Validate() = 0;
  virtual void SendGlobalMessage(const std::string& message, const Any& value) = 0;
};

// A part of a cutscene: a group, a track or a clip. The play head tells it when it comes, goes on and leaves; times
// are counted from its start.
class IDirectable : public Object {
 public:
  std::string _name;
  bool _isActive = true;
  UNSAVED bool isCollapsed = false, isLocked = false;  // for authors

  PROPERTY virtual std::string name() const { return _name; }
  PROPERTY Ptr<IDirector> root() const { return ownRoot; }
  PROPERTY Ptr<IDirectable> parent() const { return ownParent; }
  PROPERTY virtual List<Ref<IDirectable>> children() const { return {}; }
  PROPERTY virtual Ptr<GameObject> actor() const { return ownParent ? ownParent->actor() : nullptr; }
  PROPERTY virtual bool isActive() const { return _isActive; }
  PROPERTY virtual float startTime() const { return 0; }
  PROPERTY virtual float endTime() const { return ownRoot ? ownRoot->length() : 0; }
  PROPERTY virtual float blendIn() const { return 0; }
  PROPERTY virtual float blendOut() const { return 0; }
  PROPERTY virtual bool canCrossBlend() const { return false; }

  virtual void Validate(Ptr<IDirector> root, Ptr<IDirectable> parent);
  virtual bool Initialize() { return true; }  // false: it stays out, with everything below it
  virtual void Enter() {}
  virtual void Exit() {}
  virtual void Update(float /*time*/, float /*previousTime*/) {}
  virtual void ReverseEnter() {}  // back over its end
  virtual void Reverse() {}       // back over its start
  // The same for the whole cutscene, whose times these are.
  virtual void RootEnabled() {}
  virtual void RootUpdated(float /*time*/, float /*previousTime*/) {}
  virtual void RootDisabled() {}
  virtual void RootDestroyed() {}

  HIDDEN float ToLocalTime(float time) const;  // from 0 to its length

 private:
  Ptr<IDirector> ownRoot;
  Ptr<IDirectable> ownParent;
};

// A part that calls somebody by name.
struct HIDDEN IEvent {
  virtual ~IEvent() = default;
  virtual std::string EventName() const = 0;
  virtual void Invoke() = 0;
};

}  // namespace zarn::Vantor
