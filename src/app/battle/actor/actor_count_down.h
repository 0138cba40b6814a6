#pragma once

#include <string>

#include "app/battle/values.h"
#include "engine/core/list.h"

namespace zarn {

// Named times that run out: cooldowns of actions and whatever scripts set.
class ActorCountDown : public Object {
 public:
  Ptr<ActorBase> Owner;
  List<CountDownItem> m_list;  // each name once

  explicit ActorCountDown(Ptr<ActorBase> owner);
  PROPERTY int32_t Count() const { return m_list.Count(); }
  CountDownItem operator[](int32_t index) const { return m_list[static_cast<size_t>(index)]; }
  void SetCountDown(const std::string& id, Fp time);
  void SetCountDownWithLastSkill(const std::string& id, Fp time, Ptr<PlayerObj> player, Ptr<PlayerSkill> skill);
  Fp GetCountDown(const std::string& id) const;  // 0 when there is none
  void DoUpdate(Fp dt);
  void Clear();
  void DebugDump(std::string& sb);
};

}  // namespace zarn
