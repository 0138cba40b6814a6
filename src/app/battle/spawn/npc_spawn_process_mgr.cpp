/*
 * Tells how many NPCs of a group a battle still has to reckon with: those alive among its actors
 * and those that registered spawn processes hold back. Processes count from registration until
 * they are unregistered or the list is cleared. After Release the owner is gone as well, so the
 * actors no longer count.
 */
#include "app/battle/spawn/npc_spawn_process_mgr.h"

#include "app/battle/actor/actor_attr_mgr.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/core/player_obj_mgr.h"
#include "app/battle/player/player_obj.h"
#include "math/trace/fsp_debuger.h"

namespace zarn {
namespace {

bool IsAliveIn(int32_t group, const Ptr<PlayerObj>& player) {
  return player && player->gameObject() && player->GroupID == group && player->ActiveState == ActorActivity::Active &&
         player->Attr->HP() > Fp::Zero;
}

}  // namespace

void BattleNPCSpawnProcessMgr::Release() {
  FSP_TRACK(325);
  m_owner = nullptr;
  m_SpawnProcessRunning.clear();
}

void BattleNPCSpawnProcessMgr::RegNPCSpawnProcess(Ptr<IBattleNPCSpawnProcess> process) {
  FSP_TRACK(326);
  // Registering twice must not add a second entry, or the queue of that process would be counted
  // twice.
  if (!m_SpawnProcessRunning.Contains(process)) m_SpawnProcessRunning.push_back(process);
}

void BattleNPCSpawnProcessMgr::UnregNPCSpawnProcess(Ptr<IBattleNPCSpawnProcess> process) {
  FSP_TRACK(327);
  m_SpawnProcessRunning.Remove(process);
}

void BattleNPCSpawnProcessMgr::Clear() {
  FSP_TRACK(328);
  m_SpawnProcessRunning.clear();
}

int32_t BattleNPCSpawnProcessMgr::GetAliveNPCCountByGroup(int32_t group) const {
  FSP_TRACK(329, group);
  int32_t count = 0;
  if (m_owner && m_owner->PlayerObjMgr) {
    for (const Ref<ActorBase>& actor : m_owner->PlayerObjMgr->ActorList) {
      // Actors that are no players come out as null, which IsAliveIn turns down.
      if (IsAliveIn(group, actor->AsPlayer())) ++count;
    }
  }
  for (const Ptr<IBattleNPCSpawnProcess>& process : m_SpawnProcessRunning) {
    if (process && process->GetGroup() == group) count += process->GetQueueCount();
  }
  return count;
}

}  // namespace zarn
