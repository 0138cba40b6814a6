#pragma once

#include <string>

#include "app/battle/fwd.h"
#include "engine/core/list.h"
#include "engine/core/pointers.h"
#include "fixed/fp.h"

namespace zarn {

// A passive effect that all monsters of a battle get, also those to come.
class MonsterEnvTrigger : public Object {
 public:
  List<std::string> TagWhiteList;  // one of them is needed, unless there are none
  List<std::string> TagBlackList;
  int32_t Id = 0;
  Fp Lv;
  MonsterEnvTriggerSource SourceType = MonsterEnvTriggerSource::None;
  std::string SourceId;

  MonsterEnvTrigger(int32_t id, int32_t lv) : Id(id), Lv(lv) {}
  void SetTagWhiteList(const std::string& tags);  // with commas
  void SetTagBlackList(const std::string& tags);
  std::string ToString() const;
};

class MonsterEnvTriggerMgr : public Object {
 public:
  List<Ref<MonsterEnvTrigger>> Items;  // each id once
  Ptr<BattleBase> m_Owner;

  explicit MonsterEnvTriggerMgr(Ptr<BattleBase> owner) : m_Owner(owner) {}
  void Add(const Ref<MonsterEnvTrigger>& item);
  Ref<MonsterEnvTrigger> Find(int32_t id) const;
  void RemoveById(int32_t id);
  void RemoveAll();
  int32_t AddMonsterTriggersOnSpawn(Ptr<PlayerObj> monster);
  void Release();
  void DebugDump(std::string&) {}

 private:
  void RemoveFromMonsters(const MonsterEnvTrigger& item);
};

}  // namespace zarn
