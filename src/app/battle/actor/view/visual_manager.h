#pragma once

#include <string>

#include "app/battle/fwd.h"
#include "engine/core/list.h"
#include "engine/scene/transform.h"
#include "fixed/fp_vector.h"
#include "framework/core/singleton_behaviour.h"

namespace zarn {

// A step of the logic, as the picture will follow it.
struct VisualInfo {
  uint32_t m_frame = 0;
  Fp3 m_pos;
  QuaternionFp m_dir;
  bool m_flash = false;  // it jumps there
  Fp3 m_last;            // where it came from
  Fp3 m_blink;           // added at once
  std::string m_action;
};

// What is seen of an actor in online battles: it glides after the steps of the logic.
class VisualObject : public Object {
 public:
  Ptr<Transform> m_transform;
  bool m_init = false;  // it has a place to come from
  bool m_bullet = false;
  Vector3 m_velocity;
  Fp3 m_targetPos, m_lastPos, m_blinkPos;
  QuaternionFp m_targetDir;
  bool m_targetFlash = false;
  std::string m_targetAction;
  float m_preMoveTime = 0, m_preRateTime = 0, m_preTimeEx = 0;  // while the mode moves it ahead of the logic
  List<VisualInfo> m_visualInfo;  // the oldest first
  HIDDEN Ptr<ActorModel> m_model;

  ~VisualObject() override;  // the model gets its picture back

  void Init(Ptr<ActorModel> model);
  HIDDEN void TakeStates();
  HIDDEN void Forget() { m_visualInfo.clear(), m_init = false; }  // the next step is a jump
  void StopPreMove(float catchUpTime) { m_preMoveTime = m_preTimeEx = 0, m_preRateTime = catchUpTime; }
  bool IsPreMove() const { return m_preMoveTime > 0 || m_preTimeEx > 0; }
};

// Holds all of them, below an object of their own.
class VisualManager : public Moxa::Core::SingletonBehaviour<VisualManager> {
 public:
  UNSAVED Ptr<GameObject> m_mainObj;
  float m_smoothRate = 0.04f;  // seconds

  void SetVisualState(bool isShown);
  Ptr<Transform> CreateVisualObject(Ptr<Transform> logic, Ptr<Transform> visual);
  void AddVisualInfo(Ptr<VisualObject> object, Fp3 last, Fp3 blink, Fp3 pos, QuaternionFp dir, bool flash,
                     const std::string& action);
  void UpdateVisualObject(Ptr<VisualObject> object, float deltaTime);  // once a frame; with 0 it is there at once
  void SetVisualObjectActive(Ptr<VisualObject> object, bool active);

 protected:
  void InitSingleton() override;
};

}  // namespace zarn
