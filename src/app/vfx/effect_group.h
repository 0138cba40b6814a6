#pragma once

#include <string>

#include "engine/core/list.h"
#include "engine/scene/game_object.h"

namespace zarn::Moxa::VFX {

class VFXEffectHub;

// The pool of one effect: its template and all instances of it. It only hands them out and takes them back; they
// start and stop by themselves.
class EffectGroup : public Object {
 public:
  EffectGroup() = default;
  EffectGroup(const std::string& name, Ptr<GameObject> asset) { Init(name, asset); }
  void Init(const std::string& name, Ptr<GameObject> asset);

  Ptr<VFXEffectHub> Acquire();  // null without a template
  Ptr<VFXEffectHub> Spawn();
  int32_t FindActive(Ptr<VFXEffectHub> hub) const;  // -1: it wasn't handed out
  bool Recycle(Ptr<VFXEffectHub> hub);
  bool Remove(Ptr<VFXEffectHub> hub);
  void AutoRecycleOldest();  // which plays on until it is handed out again
  void CheckInactive();
  bool ReleaseCache();  // true when none is in use
  void ReleaseCacheInactive();
  void EffectGroupNumberWarning() {}

  PROPERTY Ptr<GameObject> Asset() const { return m_assetPrefab; }
  PROPERTY const std::string& Name() const { return m_name; }
  HIDDEN const List<Ptr<VFXEffectHub>>& GetActiveList() const { return m_activeList; }
  HIDDEN const List<Ptr<VFXEffectHub>>& GetInactiveList() const { return m_inactiveList; }

 private:
  void MakeIdle(Ptr<VFXEffectHub> hub);

  List<Ptr<VFXEffectHub>> m_inactiveList;  // the first came back first
  List<Ptr<VFXEffectHub>> m_activeList;    // in the order in which they were handed out
  Ptr<GameObject> m_assetPrefab;
  std::string m_name, m_objectName;
};

}  // namespace zarn::Moxa::VFX
