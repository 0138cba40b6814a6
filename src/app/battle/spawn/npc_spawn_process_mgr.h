/*
 * Defines what a source of held-back monsters has to tell, and the list in which a battle keeps
 * the sources that are running. Group and queue count of each source go into the number of living
 * NPCs.
 */
#pragma once

#include "app/battle/values.h"
#include "engine/core/list.h"

namespace zarn {

class SpawnRegionMonsterItem;

// Brings monsters into the battle one after another.
class IBattleNPCSpawnProcess {
 public:
  virtual ~IBattleNPCSpawnProcess() = default;
  virtual int32_t GetGroup() const = 0;
  virtual int32_t GetQueueCount() = 0;  // still held back
  virtual Fp2 GetPos() const = 0;
  virtual const List<int32_t>& GetQueuedId() = 0;
  virtual const List<Ref<SpawnRegionMonsterItem>>& GetQueuedDetail() = 0;
};

class BattleNPCSpawnProcessMgr : public Object {
 public:
  // Null after Release; the count then covers queues only.
  Ptr<BattleBase> m_owner;
  List<Ptr<IBattleNPCSpawnProcess>> m_SpawnProcessRunning;

  explicit BattleNPCSpawnProcessMgr(Ptr<BattleBase> owner) : m_owner(owner) {}
  void Release();
  void RegNPCSpawnProcess(Ptr<IBattleNPCSpawnProcess> process);
  void UnregNPCSpawnProcess(Ptr<IBattleNPCSpawnProcess> process);
  void Clear();
  PROPERTY int32_t Count() const { return m_SpawnProcessRunning.Count(); }
  // The index must be from 0 to Count() - 1; a negative one turns into a huge size_t.
  Ptr<IBattleNPCSpawnProcess> operator[](int32_t index) const { return m_SpawnProcessRunning[static_cast<size_t>(index)]; }
  int32_t GetAliveNPCCountByGroup(int32_t group) const;  // with those that are held back
};

}  // namespace zarn
