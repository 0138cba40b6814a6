/*
 * Grants and removes buffs as the parameters of another buff tell it to. GrantByParams builds a
 * grant from plain parameters, while GiveByPassive takes duration and strength from a passive and
 * grants nothing if the owner lacks it. The handlers differ in who receives the buff, who counts
 * as its caster, and whether the carrying buff's strength or stack scales the result. SideOf reads
 * c.hit, so the handlers that use it need a call that comes from a hit.
 */
#include "app/scripts/buff_funcs/buff_tools.h"

namespace zarn {
namespace {

BuffGrant GrantByParams(const BuffCall& c, const Ptr<ActorBase>& by) {
  // Without a "duration" the new buff takes over that of the carrying buff; strength and stack
  // fall back to 1.
  return {c.p.GetS("id"), c.p.GetFp("duration", c.Dur()), c.p.GetFp("strength", 1), by, c.p.GetI("stack", 1)};
}

// Duration and strength are values of a passive: "dur" and "str" name them.
bool GiveByPassive(const BuffCall& c, const Ptr<PlayerObj>& owner, const Ptr<ActorBase>& to) {
  const int trigger = c.p.GetI("trigger");
  // The last digit of the trigger number is dropped, so 33601 looks for passive 3360. A number of
  // 0 means no passive, and nothing is granted.
  const TriggerRef passive = trigger != 0 ? Trigger(owner, trigger / 10) : TriggerRef();
  if (!passive) return false;
  const Fp dur = passive->ParamSet->GetFp(c.p.GetS("dur")), str = passive->ParamSet->GetFp(c.p.GetS("str"));
  return Give(to, {c.p.GetS("id"), dur, str, owner, c.p.GetI("stack", 1)});
}

// Who is meant by "pl".
Ptr<ActorBase> SideOf(const BuffCall& c, const Ptr<ActorBase>& attacker) {
  const std::string side = c.p.GetS("pl");
  // A value other than "Self" or "Target" names nobody and gives null.
  return side == "Self" ? attacker : side == "Target" ? c.hit->Target : nullptr;
}

std::string BuffToRemove(const BuffCall& c) {
  const std::string id = c.p.GetS("id");
  // Without an "id" the carrying buff removes itself.
  return id.empty() ? c.buff->Idx() : id;
}

}  // namespace

void AddGenericGrants(BuffFuncs& f) {
  f("AddBuff", "buff $buff, buff $id") = [](BuffCall& c) {
    const Ptr<PlayerObj> by = c.p.GetI("isSelfCaster") == 1 ? c.player : c.root;
    // "isSelfCaster" decides who counts as the caster, "isCasterAddBuff" whether that caster or
    // the carrier receives the buff.
    AddBuff(c.p.GetI("isCasterAddBuff") == 1 ? Ptr<ActorBase>(by) : c.actor, GrantByParams(c, by));
  };
  f["RemoveBuff"] = [](BuffCall& c) { RemoveBuff(c.actor, BuffToRemove(c)); };
  f("AddBuffQueued", "buff $id") = [](BuffCall& c) {
    const BuffGrant buff = GrantByParams(c, nullptr);
    // Starts from a copy of the carrying buff's start parameters; the fields not set below pass on
    // to the queued buff unchanged.
    BuffStartParam start = c.buff->StartParam;
    start.Idx = buff.id;
    start.Duration = buff.dur;
    start.StrengthInit = buff.str;
    start.Stack = buff.stack;
    if (c.actor->BuffMgr) c.actor->BuffMgr->AddBuffQueued(start);
  };
  f["RemoveBuffIfNotAct"] = [](BuffCall& c) {
    // The buff stays while the carrier's action is among those listed in the parameters.
    if (!IsListed(c.p, ActionOf(c.actor))) RemoveBuff(c.actor, BuffToRemove(c));
  };
  f("AddBuffIfTrigger", "buff $id") = [](BuffCall& c) { GiveByPassive(c, c.root, c.actor); };
  f("AddBuffWhenHit", "buff $id") = [](BuffCall& c) {
    const Ptr<ActorBase> attacker = c.hit->Attacker;
    // Strength is scaled by the carrying buff: a parameter of .5 on a buff of strength 2 grants 1.
    AddBuff(SideOf(c, attacker),
            {c.p.GetS("id"), c.p.GetFp("duration"), c.p.GetFp("strength", 1) * c.Str(), attacker, c.p.GetI("stack", 1)});
  };
  f("AddBuffWhenHitIfTrigger", "buff $id") = [](BuffCall& c) {
    const Ptr<PlayerObj> attacker = AsPlayer(c.hit->Attacker);
    GiveByPassive(c, attacker, SideOf(c, attacker));
  };
  f("AddBuffRelationStrength", "buff $buff, buff $id") = [](BuffCall& c) {
    BuffGrant buff = GrantByParams(c, nullptr);
    buff.str *= c.Str();
    AddBuff(c.actor, buff);
  };
  f("AddBuffRelationStack", "buff $buff, buff $id") = [](BuffCall& c) {
    BuffGrant buff = GrantByParams(c, nullptr);
    // Replaces the "stack" parameter: a ratio of 2 on a stack of 3 grants 6, whatever "stack"
    // says.
    buff.stack = static_cast<int32_t>(c.p.GetFp("stack_ratio", 1) * c.Stack());
    AddBuff(c.actor, buff);
  };
  f["AddBuffTime"] = [](BuffCall&) {};
}

}  // namespace zarn
