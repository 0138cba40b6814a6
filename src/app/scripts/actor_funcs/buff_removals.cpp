/*
 * Ends, copies and converts buffs, and answers questions about them. The handlers find a buff by
 * its id on the actor, the caster or a target, then remove it, shift its elapsed time or grant
 * another one made from its time, strength or layers. The questions return a bool built from a
 * buff's stack, strength or remaining time. AddBuffRemovals registers them all by name.
 */
#include "app/battle/core/battle_base.h"
#include "app/battle/player/actor_target_mgr.h"
#include "app/scripts/actor_funcs/themes.h"
#include "app/scripts/runtime/buffs.h"
#include "app/scripts/runtime/scans.h"

namespace zarn {
namespace {

void EndForFound(ActorCall& c) {
  // ScanOne gives at most one actor, so the buff ends on that one even if several in the box carry
  // it. Without a "faction" parameter any side will do.
  const Scan scan{HalfBox(c.p), ActorTargetSort::Default, c.p.GetEnum("faction", ActorTargetFactionFilter::all), Need(c.p)};
  if (const Ptr<ActorBase> found = ScanOne(c.actor, scan)) EndSoon(FindBuff(found, c.p.GetS("buff")));
}

void CopyFromCaster(ActorCall& c) {
  const Ptr<ActorBase> caster = c.p.GetB("noRootCaster") ? c.actor->m_Caster : RootOf(c.actor);
  const Ptr<Buff> buff = FindBuff(caster, c.p.GetS("id"));
  // The copy is granted with Duration() and not with TimeRemain(), so it doesn't take over how
  // much of the caster's buff has already run.
  if (buff) AddBuff(c.actor, {buff->Idx(), buff->Duration(), buff->Strength(), caster, buff->Stack()});
}

// Layers of one buff become time of another.
void LayersToTime(ActorCall& c) {
  const std::string from = c.p.GetS("buff_A"), to = c.p.GetS("buff_B");
  const Fp each = c.p.GetFp("dur_stack");
  const Ptr<Buff> layers = FindBuff(c.actor, from);
  // There is no fallback for the time of a layer, so the call does nothing unless "dur_stack" is
  // given.
  if (!layers || to.empty() || !c.p.Has("dur_stack")) return;
  const Fp time = each * layers->Stack();
  // Less elapsed time means more time left: 4 layers at 0.5 each take 2 off and so lengthen the
  // buff by 2. If the second buff isn't there yet, it starts with that time. The layers themselves
  // stay.
  if (const Ptr<Buff> lengthened = FindBuff(c.actor, to)) lengthened->TimeEllapsed -= time;
  else AddBuff(c.actor, {to, time, 1, c.actor});
}

// Or layers of another, and the first one ends.
void LayersToLayers(ActorCall& c) {
  const std::string from = c.p.GetS("buff_A"), to = c.p.GetS("buff_B");
  const Fp ratio = c.p.GetFp("stack_ratio", 1), dur = c.p.GetFp("buff_B_dur", 1);
  const Ptr<Buff> layers = FindBuff(c.actor, from);
  if (!layers || to.empty()) return;
  // Part layers are rounded down: 5 layers at a ratio of 0.5 make 2.5 and give 2.
  AddBuff(c.actor, {to, dur, 1, c.actor, static_cast<int32_t>(MathFp::floor(ratio * layers->Stack()))});
  EndSoon(FindBuff(c.actor, from));
}

// The lower bound belongs to the range and the upper one doesn't: a "stack_max" of 5 accepts
// stacks up to 4.
bool IsWithin(Fp value, Fp least, Fp below) { return value >= least && value < below; }

bool HasTargetBuff(ActorCall& c) {
  const std::string id = c.p.GetS("buff");
  const Fp weakest = c.p.GetFp("str_min", 1), strongest = c.p.GetFp("str_max", 9999);
  const int fewest = c.p.GetI("stack_min", 1), most = c.p.GetI("stack_max", 9999);
  // Asks about the actor that was hit last, which need not be the default target.
  const Ptr<Buff> buff = FindBuff(AsPlayer(c.actor->TargetMgr->GetLastHit()), id);
  return buff && IsWithin(buff->Strength(), weakest, strongest) && IsWithin(buff->Stack(), fewest, most);
}

}  // namespace

void AddBuffRemovals(ActorFuncs& f) {
  f["RemoveBuff"] = [](ActorCall& c) {
    const std::string id = c.p.GetS("buff"), from = c.p.GetS("target", "self");
    if (!c.root) return;
    // The words must match exactly, "hit_targ" included. Any other word picks no one.
    RemoveBuff(from == "self" ? c.actor : from == "caster" ? c.root : from == "hit_targ" ? c.target : nullptr, id);
  };
  f["RemoveBuff_es"] = [](ActorCall& c) {
    const std::string id = c.p.GetS("buff"), from = c.p.GetS("target", "self");
    const std::string group = c.p.GetS("bulletlogic", "esbullet"), tag = c.p.GetS("tag");
    if (!c.root || OwnBullets(c.root, group, tag).Count() > 1) return;  // the last one takes it along
    RemoveBuff(from == "self" ? c.actor : from == "caster" ? c.root : nullptr, id);
  };
  f["RemoveCasterBuff"] = [](ActorCall& c) { RemoveBuff(RootOf(c.actor), c.p.GetS("id")); };
  f["RegionRemoveBuff"] = [](ActorCall& c) {
    const std::string id = c.p.GetS("Buff");
    const List<Ptr<ActorBase>> found = ScanAll(c.actor, {CornerBox(c.p)});
    for (const auto& actor : found) RemoveBuff(AsPlayer(actor), id);
  };
  f["ScanTargetAndEndBuff"] = EndForFound;
  f["ChangeBuffTime"] = [](ActorCall& c) {
    const Fp time = c.p.GetFp("changeTime");
    // A positive "changeTime" makes the buff end sooner, a negative one makes it last longer.
    if (const Ptr<Buff> buff = FindBuff(c.actor, c.p.GetS("id"))) buff->TimeEllapsed += time;
  };
  f["CopyCasterBuff"] = CopyFromCaster;
  f["AddMaxHpByCasterDamage"] = [](ActorCall& c) {
    const Ptr<ActorBase> caster = RootOf(c.actor);
    if (const Ptr<Buff> buff = FindBuff(caster, "1311")) {
      // The strength is 0.95 of that of the caster's buff 1311, so 100 becomes 95.
      AddBuff(c.actor, {"80501", 999, buff->Strength() * (Fp::One - Fp::Point05), caster});
    }
  };
  f["BuffStackToBuffDur"] = LayersToTime;
  f["BuffStackToBuffStack"] = LayersToLayers;
  f["CheckBuffStack"] = [](ActorCall& c) {
    const Ptr<Buff> buff = FindBuff(c.player, c.p.GetS("buff"));
    const Fp most = c.p.GetFp("buff_stack", 999);
    // An absent buff counts as below the limit. With a "buff_stack" of 3 the answer is true at 2
    // layers and false at 3.
    return !buff || buff->Stack() < most;
  };
  f["IfTargetHaveBuff"] = HasTargetBuff;
  f["IfBuffTimeRemain"] = [](ActorCall& c) {
    const std::string id = c.p.GetS("buff");
    const Fp least = c.p.GetFp("timeRemain_min", 1), below = c.p.GetFp("timeRemain_max", 9999);
    // An empty id or a caster without a BuffMgr gives no buff, and the answer is then false.
    const Ptr<Buff> buff = id.empty() ? nullptr : c.root->BuffMgr ? FindBuff(c.root, id) : nullptr;
    return buff && IsWithin(buff->TimeRemain(), least, below);
  };
}

}  // namespace zarn
