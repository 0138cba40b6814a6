/*
 * Declares single pushes, the scene component that asks for them and the manager that runs them.
 * Pushes wait in FFList and rest in m_FFRecycle, moving between the two as they are queued and
 * done. OnFrameBegin has to run between updates, or done pushes pile up in FFList.
 */
#pragma once

#include <string>

#include "app/battle/values.h"
#include "engine/core/list.h"
#include "engine/scene/component.h"
#include "engine/scene/transform.h"

namespace zarn {

// One push by one field. A field that lasts makes a new one each frame.
class ForceFieldFrame : public Object {
 public:
  // Supplies the place, facing and faction of the field; GetGlobalBox uses it without a check.
  Ptr<ActorBase> Caster;
  Ptr<zarn::Transform> Transform;
  Ref<ActionForceField> Conf;
  bool ProcSucc = false;  // done

  void GetGlobalBox(Fp2& min, Fp2& max) const;
  std::string ToString() const;
};

// A field that stands in a scene.
class ForceField : public Component {
 public:
  enum class TriggerTime : int32_t { update = 0, enable = 1 };

  Ref<ActionForceField> Conf;
  TriggerTime TriggerTimeType = TriggerTime::update;

  HIDDEN void OnEnable() override;
  HIDDEN void OnDisable() override;
  void DoUpdate(Fp deltaTime, Ptr<ForceFieldMgr> mgr);
};

class ForceFieldMgr : public Object {
 public:
  List<Ref<ForceFieldFrame>> FFList;
  List<Ptr<ForceField>> FFCompList;
  // Null after Release, which stops OnUpdate.
  Ptr<BattleBase> m_owner;
  List<Ref<ForceFieldFrame>> m_FFRecycle;

  explicit ForceFieldMgr(Ptr<BattleBase> owner) : m_owner(owner) {}
  Ptr<ForceFieldFrame> CreateForceField(const Ref<ActionForceField>& conf, Ptr<ActorBase> caster, Ptr<Transform> transform);
  void RegFFComp(Ptr<ForceField> comp);
  void UnregFFComp(Ptr<ForceField> comp) { FFCompList.Remove(comp); }
  void OnFrameBegin();
  void OnUpdate(Fp deltaTime);
  void Release();
};

}  // namespace zarn
