/*
 * Implements the target list of the charged attack of "hb" and registers the hero's script
 * functions. XuliStart scans for foes, XuliBullet gives each bullet the next one on the list, and
 * XuliEnd clears it, so the three belong together in one action. The other functions stand alone:
 * a step behind a foe, a ring of knives, buffs that depend on a passive or on another buff, and a
 * choice between a ready passive and a dash.
 */
#include "app/scripts/actors/heroes/hb.h"

#include "app/battle/action/action_mgr.h"
#include "app/battle/actor/actor_attr_mgr.h"
#include "app/battle/actor/actor_position.h"
#include "app/battle/actor/actor_util.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/core/battle_time_control.h"
#include "app/battle/core/battle_utils.h"
#include "app/battle/player/actor_target_mgr.h"
#include "app/scripts/actors/heroes/hero_tools.h"
#include "app/scripts/actors/themes.h"
#include "app/scripts/runtime/buffs.h"
#include "app/scripts/runtime/effects.h"
#include "app/scripts/runtime/kind_steps.h"
#include "app/scripts/runtime/motions.h"
#include "app/scripts/runtime/places.h"
#include "app/scripts/runtime/scans.h"
#include "app/scripts/runtime/timing.h"
#include "app/scripts/runtime/triggers.h"
#include "math/trace/fsp_debuger.h"

namespace zarn {

void ActorJs_hb::XuliScanTargets() {
  FSP_TRACK(4055);
  m_XuliTargets.clear();
  // In the air the search reaches less far. It goes by the name of the current action, so a scan
  // made during another action uses the wider box.
  const Fp reach = Actor->ActionMgr->CurrentActionName() == "xuli_air" ? 7 : 10;
  for (const auto& found : ScanAll(Actor, {.range = Box(reach, reach), .filter = Vulnerable()})) {
    if (const Ptr<PlayerObj> foe = AsPlayer(found)) m_XuliTargets.push_back(foe);
  }
}

Ptr<PlayerObj> ActorJs_hb::XuliGetTargetByIndex(int32_t targIndex) {
  FSP_TRACK(4056, targIndex);
  const auto get = [&]() -> Ptr<PlayerObj> {
    if (m_XuliTargets.empty()) return {};
    return m_XuliTargets[static_cast<size_t>(targIndex % m_XuliTargets.Count())];
  };
  if (m_XuliTargets.empty()) return {};
  // A target that is gone or has no HP left causes a new scan, and the same index is then applied
  // to the new list. If nobody is left the result is null; a list that was empty from the start is
  // not scanned again here.
  if (const Ptr<PlayerObj> foe = get(); !foe || foe->Attr->HP() <= Fp::Zero) XuliScanTargets();
  return get();
}

void ActorJs_hb::XuliClearTargets() {
  FSP_TRACK(4058);
  m_XuliTargets.clear();
}

namespace {

// Each bullet of the action aims at the next one.
void ShootCharged(ActorCall& c) {
  const auto hero = c.As<ActorJs_hb>();
  if (!hero) return;
  const int count = c.p.GetI("dup"), firing = FiringIndex(c);
  const Fp least = c.p.GetFp("anglemin"), most = c.p.GetFp("anglemax");
  const Fp2 from = c.player->TransformPointToGlobal({0, c.p.GetFp("y")});
  for (int i = 0; i < count; ++i) {
    // The direction is random within the limits and has nothing to do with the target: limits of
    // 30 and 60 with a random 0.5 give 45.
    const Fp angle = least + BattleUtils::Random01() * (most - least);
    const Ptr<BulletObj> bullet =
        Shoot(c.actor, {10290101, "xuli", from, ActorUtil::Angle2DeltaPos(angle), 1, LastSkill(c.player)});
    // The index runs on over the firings: with dup 2, firing index 3 asks for entries 6 and 7.
    bullet->TargetMgr->SetTarget(hero->XuliGetTargetByIndex(i + count * firing));
  }
}

void StepBehindFoe(ActorCall& c) {
  Ptr<ActorBase> foe = c.actor->TargetMgr->GetLastHit();
  // Whoever was hit last comes first, however far away; the nearest in a small box is just the
  // substitute.
  if (!foe) {
    Scan scan{.sort = ActorTargetSort::Nearest};
    scan.range.SetMinMax(0, -1.5_fp, 1.5_fp, 1.5_fp);
    foe = ScanOne(c.actor, scan);
  }
  if (!foe) return;
  c.actor->TargetMgr->SetTarget(foe);
  // The point is given in the foe's own frame, so it lies at its back whichever way it faces. A
  // foe 2 units wide gives -1 - 0.5 = -1.5, half a unit behind its edge.
  const Fp2 behind = foe->TransformPointToGlobal({foe->SceneCollideSize.x * -.5_fp - .5_fp, 0});
  c.actor->ActorPosition->AddMove(behind - c.actor->PositionFp());
}

void SendRingOfKnives(ActorCall& c) {
  const int id = c.p.GetI("id");
  const std::string action = c.p.GetS("action");
  const Fp count = c.p.GetFp("n"), turn = 3;
  for (int i = 0; Fp(i) < count; ++i) {
    const Ptr<BulletObj> knife = Shoot(c.player, {id, action, {}, {}, 1, LastSkill(c.player)});
    // Each knife begins at its share of one turn, which spreads them evenly: with n 4 the offsets
    // are 0, 0.75, 1.5 and 2.25 out of 3.
    StartCircle(knife, turn, turn * (Fp(i) / count), {2.5_fp, 2.5_fp}, MotionCurveDirection::Global);
    AddTag(knife, "feibiao");
  }
}

bool IsReadyOrDash(ActorCall& c) {
  if (!c.player || !c.p.Has("triggerid")) return false;
  // The last digit of triggerid is dropped, so 59123 asks for 5912.
  const TriggerRef passive = Trigger(c.player, static_cast<int32_t>(c.p.GetFp("triggerid") / 10));
  if (passive && passive->CDRemain <= Fp::Zero) return true;
  // Without the passive, or while it is still cooling down, the hero dashes instead, and the
  // result is whether that switch worked out according to SwitchSkill.
  return SwitchSkill(c.player, Height(c.player) > .1_fp ? "dashAir" : "dash", PlayerSkillGroup::Dash);
}

}  // namespace

void AddHeroesHb(ScriptKinds& k) {
  k["hb"] = {.trace = {.born = 4075, .gone = 4076}, .born = {HeroBirth}, .gone = {ClearToKept}};
  ActorFuncs& f = k["hb"].functions;
  f["b1_To_b2"] = StepBehindFoe;
  f["CreateFeibiao"] = [](ActorCall& c) {
    SendRingOfKnives(c);
    return false;
  };
  f("SkillStart2", "buff 11781_skill") = [](ActorCall& c) {
    if (Trigger(c.player, 5912)) AddBuff(c.actor, {"11781_skill", 7, 1, c.actor});
    return false;
  };
  f["Dead"] = [](ActorCall& c) {
    PlayEffect(c.actor, "Common/superArmorBreak_602", {Center(c.actor)});
    BattleBase::Cur->BattleTimeControl->SetSlowMotion(2, 0, 1, false);
    return false;
  };
  f["XuliStart"] = [](ActorCall& c) {
    if (const auto hero = c.As<ActorJs_hb>()) hero->XuliScanTargets();
  };
  f("XuliBullet", "bullet 10290101") = ShootCharged;
  f["XuliEnd"] = [](ActorCall& c) {
    if (const auto hero = c.As<ActorJs_hb>()) hero->XuliClearTargets();
  };
  f["AddHPByBuff"] = [](ActorCall& c) {
    if (const Ptr<Buff> buff = FindBuff(c.actor, "13081")) {
      // The delayed buff takes over the strength that 13081 has at this moment.
      AddBuff(c.actor, {"13081_delay", .3_fp, buff->Strength(), c.actor});
    }
  };
  f["CheckTriggerCD_hb"] = IsReadyOrDash;
}

}  // namespace zarn
