#include "app/battle/player/trigger/monster_env_trigger.h"

#include "app/battle/not_built.h"

namespace zarn {

void MonsterEnvTrigger::SetTagWhiteList(const std::string&) { NOT_BUILT("MonsterEnvTrigger.SetTagWhiteList"); }
void MonsterEnvTrigger::SetTagBlackList(const std::string&) { NOT_BUILT("MonsterEnvTrigger.SetTagBlackList"); }
std::string MonsterEnvTrigger::ToString() const {
  NOT_BUILT("MonsterEnvTrigger.ToString");
  return {};
}
void MonsterEnvTriggerMgr::Add(const Ref<MonsterEnvTrigger>&) { NOT_BUILT("MonsterEnvTriggerMgr.Add"); }
Ref<MonsterEnvTrigger> MonsterEnvTriggerMgr::Find(int32_t) const {
  NOT_BUILT("MonsterEnvTriggerMgr.Find");
  return {};
}
void MonsterEnvTriggerMgr::RemoveById(int32_t) { NOT_BUILT("MonsterEnvTriggerMgr.RemoveById"); }
void MonsterEnvTriggerMgr::RemoveAll() { NOT_BUILT("MonsterEnvTriggerMgr.RemoveAll"); }
int32_t MonsterEnvTriggerMgr::AddMonsterTriggersOnSpawn(Ptr<PlayerObj>) {
  NOT_BUILT("MonsterEnvTriggerMgr.AddMonsterTriggersOnSpawn");
  return {};
}
void MonsterEnvTriggerMgr::Release() { NOT_BUILT("MonsterEnvTriggerMgr.Release"); }
void MonsterEnvTriggerMgr::RemoveFromMonsters(const MonsterEnvTrigger&) {
  NOT_BUILT("MonsterEnvTriggerMgr.RemoveFromMonsters");
}

}  // namespace zarn
