#pragma once

#include <initializer_list>
#include <string>
#include <utility>

#include "app/battle/buff/buff.h"
#include "app/scripts/runtime/calls.h"

namespace zarn {

// A buff to give: AddBuff(c.actor, {"1102", 2.5_fp, 1, c.root}).
struct BuffGrant {
  std::string id;
  Fp dur = 1, str = 1;
  Ptr<ActorBase> by = {};
  int stack = 1;
  Ref<ParamSet> params = {};
};

// None when it is refused, or when there is nobody to get it.
Ptr<Buff> AddBuff(const Ptr<ActorBase>& to, const BuffGrant& buff);
inline bool Give(const Ptr<ActorBase>& to, const BuffGrant& buff) {
  AddBuff(to, buff);
  return true;
}
// The status that a passive puts on its victim: it belongs to no skill. A queued one comes with the next update.
Ptr<Buff> AddStatus(const Ptr<ActorBase>& to, const BuffGrant& buff, bool isQueued = false);

Ptr<Buff> FindBuff(const Ptr<ActorBase>& actor, const std::string& id);
int BuffStack(const Ptr<ActorBase>& actor, const std::string& id);       // 0 without it
bool HasBuffTag(const Ptr<ActorBase>& actor, const std::string& tag);    // a buff with this tag
template <class... Id> bool RemoveBuff(const Ptr<ActorBase>& actor, const Id&... ids);  // true

// Lets it run out with the next update.
bool EndSoon(const Ptr<Buff>& buff, Fp margin = Fp::Point01);
// Those who look for the tag no longer find the buff.
bool StripTag(const Ptr<Buff>& buff, const std::string& tag);
BuffGrant Like(const Buff& buff);
constexpr const char* damageInterval = "OverrideBuffLogicDamageInterval";  // a parameter: seconds between its ticks
Ref<ParamSet> MakeParams(std::initializer_list<std::pair<const char*, Any>> params);

bool HasTag(const Ptr<ActorBase>& actor, const std::string& tag);
template <class... Tag>
  requires(sizeof...(Tag) > 0)
bool HasTag(const Ptr<ActorBase>& actor, const std::string& tag, const Tag&... others) {
  return HasTag(actor, tag) || (HasTag(actor, others) || ...);
}
bool AddTag(const Ptr<ActorBase>& actor, const std::string& tag);

bool RemoveOneBuff(const Ptr<ActorBase>& actor, const std::string& id);
template <class... Id> bool RemoveBuff(const Ptr<ActorBase>& actor, const Id&... ids) {
  (RemoveOneBuff(actor, ids), ...);
  return true;
}

}  // namespace zarn
