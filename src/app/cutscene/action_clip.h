#pragma once

#include "app/cutscene/directable.h"
#include "engine/gfx/color.h"

namespace zarn::Vantor {

// Base of all clips. The play head goes forwards over them with OnEnter, OnUpdate for each picture and OnExit;
// backwards with OnReverseEnter, OnUpdate and OnReverse, which undoes what OnEnter did.
class ActionClip : public IDirectable {
 public:
  float _startTime = 0;

  PROPERTY virtual float length() const { return 0; }
  virtual void SetLength(float /*length*/) {}
  PROPERTY virtual std::string info() const { return name(); }  // for authors
  PROPERTY virtual bool isValid() const { return static_cast<bool>(actor()); }

  PROPERTY std::string name() const override;  // by default that of its kind
  PROPERTY bool isActive() const override { return _isActive && parent() && parent()->isActive() && isValid(); }
  PROPERTY float startTime() const override { return _startTime; }
  PROPERTY float endTime() const override { return _startTime + length(); }
  float GetClipWeight(float time) const;  // from 0 to 1, as it fades in and out

  bool Initialize() final { return OnInitialize(); }
  void Enter() final { OnEnter(); }
  void Exit() final { OnExit(); }
  void Update(float time, float previousTime) final { OnUpdate(time, previousTime); }
  void ReverseEnter() final { OnReverseEnter(); }
  void Reverse() final { OnReverse(); }
  void RootEnabled() final { OnRootEnabled(); }
  void RootUpdated(float time, float previousTime) final { OnRootUpdated(time, previousTime); }
  void RootDisabled() final { OnRootDisabled(); }
  void RootDestroyed() final { OnRootDestroyed(); }

 protected:
  virtual bool OnInitialize() { return true; }
  virtual void OnEnter() {}
  virtual void OnUpdate(float time, float /*previousTime*/) { OnUpdate(time); }
  virtual void OnUpdate(float /*time*/) {}
  virtual void OnExit() {}
  virtual void OnReverse() {}
  virtual void OnReverseEnter() {}
  virtual void OnRootEnabled() {}
  virtual void OnRootUpdated(float /*time*/, float /*previousTime*/) {}
  virtual void OnRootDisabled() {}
  virtual void OnRootDestroyed() {}
};

// What has a length of its own.
class TimedClip : public ActionClip {
 public:
  float _length = 1;
  PROPERTY float length() const override { return _length; }
  void SetLength(float length) override { _length = length; }
};

// For the tracks of the director group.
class DirectorActionClip : public TimedClip {};

namespace ActionClips {

// For the tracks of actors.
class ActorActionClip : public TimedClip {
 public:
  static inline Color ChildClipColor{0.992f, 0.776f, 0.757f, 1};
};

}  // namespace ActionClips
}  // namespace zarn::Vantor
