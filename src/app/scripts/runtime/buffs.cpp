/*
 * Thin helpers through which scripts give, find and remove buffs and tags. They check for a
 * missing actor or buff first, so calls can be chained without checks in between. Several return
 * true whatever happened, so their result says nothing about success.
 */
#include "app/scripts/runtime/buffs.h"

#include "app/battle/actor/actor_tag_mgr.h"
#include "app/battle/buff/buff_mgr.h"

namespace zarn {

Ptr<Buff> AddBuff(const Ptr<ActorBase>& to, const BuffGrant& buff) {
  if (!to || !to->BuffMgr) return {};
  return to->BuffMgr->AddBuff(buff.id, buff.dur, buff.str, buff.stack, buff.by, {}, 0, buff.params);
}

// A queued status returns null even when it will be given later, so null doesn't mean refused
// there.
Ptr<Buff> AddStatus(const Ptr<ActorBase>& to, const BuffGrant& buff, bool isQueued) {
  if (!to || !to->BuffMgr) return {};
  BuffStartParam start;
  start.Idx = buff.id;
  start.Duration = buff.dur;
  start.StrengthInit = buff.str;
  start.Stack = buff.stack;
  start.Caster = buff.by;
  start.ParamSet = buff.params;
  if (!isQueued) return to->BuffMgr->AddBuff(start);
  to->BuffMgr->AddBuffQueued(start);
  return {};
}

Ptr<Buff> FindBuff(const Ptr<ActorBase>& actor, const std::string& id) {
  return actor && actor->BuffMgr ? actor->BuffMgr->Find(id) : nullptr;
}

int BuffStack(const Ptr<ActorBase>& actor, const std::string& id) {
  const Ptr<Buff> buff = FindBuff(actor, id);
  return buff ? buff->Stack() : 0;
}

bool HasBuffTag(const Ptr<ActorBase>& actor, const std::string& tag) {
  return actor && actor->BuffMgr && actor->BuffMgr->FindByTagMask(Buff::TagMaskByTagName(tag));
}

bool RemoveOneBuff(const Ptr<ActorBase>& actor, const std::string& id) {
  if (actor && actor->BuffMgr && !id.empty()) actor->BuffMgr->Remove(id);
  return true;
}

bool EndSoon(const Ptr<Buff>& buff, Fp margin) {
  // With a duration of 5 and a margin of 0.01 the time becomes 4.99; a buff already at 4.995 keeps
  // its time.
  if (buff) buff->TimeEllapsed = MathFp::max(buff->TimeEllapsed, buff->Duration() - margin);  // never turned back
  return true;
}

bool StripTag(const Ptr<Buff>& buff, const std::string& tag) {
  // Clears the bits of this tag only; the buff's other tags stay.
  if (buff) buff->ForceChangeTagMask(buff->TagMask & ~Buff::TagMaskByTagName(tag));
  return true;
}

// Takes the whole duration, not what is left of it, and leaves out the parameters.
BuffGrant Like(const Buff& buff) { return {buff.Idx(), buff.Duration(), buff.Strength(), buff.Caster(), buff.Stack()}; }

// Makes a new set on each call, so grants don't share one by accident.
Ref<ParamSet> MakeParams(std::initializer_list<std::pair<const char*, Any>> params) {
  const Ref<ParamSet> set = MakeRef<ParamSet>();
  for (const auto& [key, value] : params) set->Set(key, value);
  return set;
}

bool HasTag(const Ptr<ActorBase>& actor, const std::string& tag) {
  return actor && actor->TagMgr && actor->TagMgr->HasTag(tag);
}
bool AddTag(const Ptr<ActorBase>& actor, const std::string& tag) {
  if (actor) actor->TagMgr->AppendTag(tag);
  return true;
}

}  // namespace zarn
