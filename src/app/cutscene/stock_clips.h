#pragma once

#include "app/cutscene/action_clip.h"

namespace zarn::Vantor {

// Puts a copy of a template on a part of the actor. Without a length the copy stays until the play head goes back.
class AttachObjectPrefab : public ActionClips::ActorActionClip {
 public:
  Ptr<GameObject> targetPrefab;
  std::string childTransformName;
  Vector3 localPosition, localRotation, localScale{1, 1, 1};  // rotation in degrees
  UNSAVED Ptr<GameObject> instance;

 protected:
  void OnEnter() override;
  void OnExit() override;
  void OnReverseEnter() override;
  void OnReverse() override { Detach(); }

 private:
  void Attach();
  void Detach();

  bool temporary = false;
};

// Changes the fog of the scene.
class AnimateFog : public DirectorActionClip {
 public:
  float _blendIn = 0, _blendOut = 0;
  Color fogColor;
  float fogDensity = 0, linearFogStartDistance = 0, linearFogEndDistance = 0;

  PROPERTY float blendIn() const override { return _blendIn; }
  PROPERTY float blendOut() const override { return _blendOut; }
  void OnCreate();  // for authors: begins with the fog that there is

 protected:
  void OnEnter() override;
  void OnUpdate(float time) override;
  void OnReverse() override;

 private:
  Color wasColor;
  float wasDensity = 0, wasStartDistance = 0, wasEndDistance = 0;
};

// Calls a method by its name on the cutscene's object and on all actors.
class SendGlobalMessage : public DirectorActionClip, public IEvent {
 public:
  std::string message;
  Any value;

  PROPERTY float length() const override { return 0; }
  HIDDEN std::string EventName() const override { return message; }
  void Invoke() override;

 protected:
  void OnEnter() override { Invoke(); }
};

}  // namespace zarn::Vantor
