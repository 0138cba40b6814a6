#pragma once

#include <set>

#include "app/battle/fwd.h"
#include "app/level/dynamic_map/dm_indexers.h"

namespace zarn {

class DynamicMapMgr;

// Tells the map which monsters stand where the player can see them soon.
class DMMonsterDataMgr : public Object {
 public:
  static constexpr int32_t SUB_BLOCK_SIZE = 10;

  void Init(Ptr<DynamicMapMgr> owner, const List<Ref<DMMonsterData>>& monsters);
  void UpdateViewPort(Rect view);
  void Release() { m_owner = nullptr; }

 private:
  Ptr<DynamicMapMgr> m_owner;
  DMBlockedIndexer m_blockedIndexer;
};

// Brings the monsters of a dynamic map, and takes those away that nobody sees any more. Who was killed stays away.
class DMMonsterController : public Object {
 public:
  std::set<int32_t> KilledMonsterIds;
  int32_t SkeldaMonsterMaxCount = -1;  // of those with a skeleton, but for traps; below 0: any number

  void Init(Ptr<DynamicMapMgr> owner);
  void Release();
  void UpdateViewPort(Rect view);
  void UpdateSecond();  // brings those that had to wait
  void OnPlayerDie(Ptr<PlayerObj> dead, Ptr<PlayerObj> killer);
  void ResetAndClearQueue();
  void DynamicMapSpawnMonster(Ptr<DMMonsterData> monster);

 private:
  void spawnOneMonster(const DMMonsterData& monster);

  Ptr<DynamicMapMgr> m_owner;
  List<Ref<DMMonsterData>> m_queuedDMSkeldaMonsterData;
};

}  // namespace zarn
