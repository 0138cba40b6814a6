/*
 * Keeps an actor's named times and lets them run down. Setting a name that is already there
 * overwrites its time, which keeps names unique, and DoUpdate removes an entry once it reaches 0.
 * That is why a missing name reads as 0, the same as one that has run out.
 */
#include "app/battle/actor/actor_count_down.h"

#include "app/battle/action/trace_actor.h"
#include "app/battle/actor/actor_log.h"
#include "app/battle/player/player_skill.h"
#include "config/xlsx_fixed_point/skill_activate.h"
#include "engine/core/format.h"
#include "math/support/pvp_define.h"

namespace zarn {
namespace {

CountDownItem* Find(List<CountDownItem>& items, const std::string& id) {
  for (CountDownItem& item : items) {
    if (item.ID == id) return &item;
  }
  return nullptr;
}

}  // namespace

std::string CountDownItem::ToString() const {
  FSP_TRACK(213);
  return Format("cd [{0}]={1:F3}", ID, PvpDefine::GetFloatSafe(Time));
}

ActorCountDown::ActorCountDown(Ptr<ActorBase> owner) : Owner(owner) { FSP_TRACK(214, owner); }

void ActorCountDown::SetCountDown(const std::string& id, Fp time) {
  FSP_TRACK(217, time);
  if (Owner && Owner->Logger) Owner->Logger->Log("CD", Format("{0}={1}", id, time));
  // A time of 0 ends a countdown: it reads as 0 from now on, and the next DoUpdate removes it.
  if (CountDownItem* item = Find(m_list, id)) item->Time = time;
  else m_list.push_back({.ID = id, .Time = time});
}

void ActorCountDown::SetCountDownWithLastSkill(const std::string& id, Fp time, Ptr<PlayerObj> player,
                                               Ptr<PlayerSkill> skill) {
  FSP_TRACK(218, time);
  // An entry that is still there only gets a new time. The start state is taken when the entry is
  // made, and only if both player and skill are given.
  if (CountDownItem* item = Find(m_list, id)) {
    item->Time = time;
    return;
  }
  CountDownItem item{.ID = id, .Time = time};
  if (player && skill) item.Ssss = SkillStartSrcState::CreateFromPlayer(player, skill->SkillActivate);
  m_list.push_back(item);
}

Fp ActorCountDown::GetCountDown(const std::string& id) const {
  FSP_TRACK(219);
  for (const CountDownItem& item : m_list) {
    if (item.ID == id) return item.Time;
  }
  return {};
}

void ActorCountDown::DoUpdate(Fp dt) {
  FSP_TRACK(216, dt);
  for (CountDownItem& item : m_list) {
    if (item.Time >= Fp::Zero) item.Time -= dt;
  }
  std::erase_if(m_list, [](const CountDownItem& item) { return item.Time <= Fp::Zero; });
}

void ActorCountDown::Clear() {
  FSP_TRACK(215);
  m_list.clear();
}

void ActorCountDown::DebugDump(std::string&) { FSP_TRACK(221); }

}  // namespace zarn
