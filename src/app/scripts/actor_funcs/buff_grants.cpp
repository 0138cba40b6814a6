/*
 * Gives buffs to the actor, its caster, its target or whoever a scan finds, as the parameters of
 * the call ask. GrantOf and NearbyOf turn parameters into a grant and a scan, which the handlers
 * then adjust before AddBuff. Time and strength come from plain parameters, from a trigger's
 * values or from the attributes of a skill. AddBuffGrants registers the handlers under the names
 * by which scripts call them.
 */
#include "app/battle/actor/actor_position.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/player/actor_target_mgr.h"
#include "app/battle/player/player_skill.h"
#include "app/scripts/actor_funcs/themes.h"
#include "app/scripts/runtime/actor_func_utils.h"
#include "app/scripts/runtime/battle_utils_js.h"
#include "app/scripts/runtime/buffs.h"
#include "app/scripts/runtime/effects.h"
#include "app/scripts/runtime/places.h"
#include "app/scripts/runtime/scans.h"
#include "app/scripts/runtime/triggers.h"

namespace zarn {
namespace {

// The parameters win over the defaults: without them time, strength and stack are 1. The root
// counts as the giver unless a handler changes that.
BuffGrant GrantOf(const ActorCall& c, Fp dur = 1) {
  return {c.p.GetS("buff"), c.p.GetFp("dur", dur), c.p.GetFp("str", 1), c.root, c.p.GetI("stack", 1)};
}

Scan NearbyOf(const ActorCall& c) {
  return {CentredBox(c.p), c.p.GetEnum("Mode", ActorTargetSort::Nearest),
          c.p.GetEnum("TargetFilter", ActorTargetFactionFilter::enemy)};
}

void AddBuffByParams(ActorCall& c) {
  BuffGrant buff = GrantOf(c);
  const int trigger = c.p.GetI("trigger");
  const Fp cd = c.p.GetFp("cd"), dur = c.p.GetFp("durOverride"), str = c.p.GetFp("strOverride");
  const Ptr<ActorBase> to = c.p.GetB("hit_target") ? c.target : c.actor;
  if (trigger != 0) {
    // The last digit of the parameter is dropped to get the trigger's number: 32551 / 10 finds
    // trigger 3255. Its first two values replace the time and strength read before.
    const TriggerRef passive = Trigger(c.root, trigger / 10);
    // A trigger that is asked for but not found cancels the grant, even if overrides are given.
    if (!passive) return;
    buff.dur = passive.v(0);
    buff.str = passive.v(1);
    if (cd > Fp::Zero) passive->SetCD(0, cd);
  }
  // Overrides come last so that they also beat the trigger's values. Zero means "not given", so an
  // override can't set a time or strength of zero.
  if (dur != Fp::Zero) buff.dur = dur;
  if (str != Fp::Zero) buff.str = str;
  AddBuff(to, buff);
}

void AddBuffToFound(ActorCall& c) {
  BuffGrant buff = GrantOf(c);
  // The grant names no giver unless a trigger supplies the values, in which case the root is put
  // back below.
  buff.by = nullptr;
  const int trigger = c.p.GetI("trigger");
  const auto& found = ScanAll(c.actor, NearbyOf(c));
  if (found.empty()) return;
  if (trigger != 0) {
    const TriggerRef passive = Trigger(c.root, trigger / 10);
    if (!passive) return;
    buff.dur = passive.v(0);
    buff.str = passive.v(1);
    buff.by = c.root;
  }
  for (const auto& actor : found) AddBuff(AsPlayer(actor), buff);
}

void AddDelayPoisonToFound(ActorCall& c) {
  const int trigger = c.p.GetI("trigger");
  const auto& found = ScanAll(c.actor, NearbyOf(c));
  const TriggerRef ice = Trigger(c.root, 2250), passive = Trigger(c.root, trigger / 10);
  // Unlike AddBuffToFound this can't work without a trigger, since time and strength of the poison
  // have no other source.
  if (trigger == 0 || !passive) return;
  const Fp dur = passive.v(0), str = passive.v(1);
  for (const auto& actor : found) {
    const Ptr<PlayerObj> player = AsPlayer(actor);
    if (!player || !player->BuffMgr) continue;
    ActorFuncUtils::AddBuffDelayPoison(c.root, player, dur, str);
    // Trigger 2250 adds a second buff to each victim that was poisoned, with its own time.
    if (ice) AddBuff(player, {"2101", ice.v(0), 1, c.root});
  }
}

void SlowAfterFall(ActorCall& c) {
  const Fp least = c.p.GetFp("minspeed"), limit = c.p.GetFp("speedlimit"), scale = c.p.GetFp("time_scale", 1);
  const Fp str = c.p.GetFp("buffstr", -(Fp::One - Fp::Point05));
  const std::string effect = c.p.GetS("effect");
  const Fp speed = c.actor->ActorPosition->m_LastFlyingVelocity.y;
  // Downward speed is negative, so a rising actor is left alone.
  if (speed > Fp::Zero) return;
  // Measures how far the fall went past "minspeed", with "speedlimit" as the cap. For -10 and -20,
  // a fall at -25 counts as -20 and gives an excess of 10, while one at -8 gives -2 and does
  // nothing.
  const Fp excess = least - MathFp::max(speed, limit);
  if (excess <= Fp::Zero) return;
  // Both buffs get the same time, so they run side by side: an excess of 10 with a "time_scale" of
  // 0.1 makes 1. The strength is -0.95 unless "buffstr" is given.
  AddBuff(c.actor, {"1204", excess * scale, str, c.actor});
  AddBuff(c.actor, {"2103", excess * scale, 1, c.actor});
  PlayEffect(c.actor, effect, {At(c.actor, ActorBindPos::BehitBoxTop)});
}

}  // namespace

void AddBuffGrants(ActorFuncs& f) {
  f("AddBuff", "buff $buff") = AddBuffByParams;
  f("AddBuff_teacher", "buff $buff") = [](ActorCall& c) {
    // The skill that came with the call goes first, and the caster's last skill fills in when
    // there is none. The parameters hold keys for SkillValue, not the numbers themselves.
    Ptr<PlayerSkill> skill = ObjectIn<PlayerSkill>(c.obj);
    if (!skill && c.root) skill = c.root->LastSkill();
    const Fp dur = SkillValue(skill, c.p.GetS("durV")), str = SkillValue(skill, c.p.GetS("strV"));
    const int stack = static_cast<int32_t>(SkillValue(skill, c.p.GetS("stackV")));
    AddBuff(c.actor, {c.p.GetS("buff"), dur, str, RootOf(c.actor), stack});
  };
  f("AddBuff_rg", "buff 1103_ot_teacher, buff rg_SkillHitAddHPR, buff rg_teacher_dam") = [](ActorCall& c) {
    const Ptr<PlayerSkill> skill = c.player->LastSkill();
    // Attribute 0 is the time shared by all three buffs, and attributes 1 to 3 are their strengths
    // in the order below.
    const Fp dur = skill->AttrValue(0);
    AddBuff(c.actor, {"1103_ot_teacher", dur, skill->AttrValue(1), c.actor});
    AddBuff(c.actor, {"rg_SkillHitAddHPR", dur, skill->AttrValue(2), c.actor});
    AddBuff(c.actor, {"rg_teacher_dam", dur, skill->AttrValue(3), c.actor});
  };
  f("TargetAddBuff", "buff $Buff") = [](ActorCall& c) {
    // Here the acting actor is the giver and not its root, which is why GrantOf isn't used.
    const BuffGrant buff{c.p.GetS("Buff"), c.p.GetFp("dur"), c.p.GetFp("str"), c.actor, c.p.GetI("stack", 1)};
    AddBuff(AsPlayer(c.actor->TargetMgr->GetDefaultTarget()), buff);
  };
  f("CasterAddBuff", "buff $buff") = [](ActorCall& c) {
    AddBuff(c.root, {c.p.GetS("buff"), c.p.GetFp("dur"), c.p.GetFp("str", 1)});
  };
  f("BulletHitAddCasterBuffForChangeAction", "buff $buff") = [](ActorCall& c) {
    AddBuff(c.root, {c.p.GetS("buff"), c.p.GetFp("dur")});
  };
  f["AddHPBuffDelay"] = [](ActorCall& c) { AddBuff(c.actor, {"1102", 1, c.p.GetFp("num")}); };
  f("ScanOtherPlayerAndAddBuff", "buff $buff") = [](ActorCall& c) {
    AddBuff(BattleUtilsJs::GetOtherPlayerObj(c.root), GrantOf(c));
  };
  f("ScanTargetAndAddBuff", "buff $buff") = AddBuffToFound;
  f("ScanTargetNumAndCasterAddBuff", "buff $buff") = [](ActorCall& c) {
    BuffGrant buff = GrantOf(c);
    Scan scan{CornerBox(c.p, {0, 3, 0, 2}), c.p.GetEnum("Mode", ActorTargetSort::Nearest),
              c.p.GetEnum("TargetFilter", ActorTargetFactionFilter::enemy), Vulnerable()};
    // Walls are part of the scan's collision check. The full hitbox is asked for when "scantype"
    // is "behitbox", which is also the default.
    scan.filter.CollisionCheck = CollisionFilter::Solid | CollisionFilter::AirWall;
    if (c.p.GetS("scantype", "behitbox") == "behitbox") scan.filter.TargetAreaCheck = ActorTargetAreaCheck::HitboxFull;
    const int count = ScanAll(c.actor, scan).Count();
    // The caster gets one share for each target found: a "stack" of 2 with 3 targets makes 6. With
    // no targets the product is 0, and the test below then skips the grant.
    buff.stack *= count;
    if (count > 0 && c.root) AddBuff(c.root, buff);
  };
  f("ScanTargetAndAddBuffDelayPoison", "buff 1126, buff 33401") = AddDelayPoisonToFound;
  f("AddBuffWhenHighSpeedDrop", "buff 1204, buff 2103") = SlowAfterFall;
  f("BeUltraKill", "buff player_ultra_kill_success") = [](ActorCall& c) {
    // Works for an actor tagged "FinalBoss" while a battle runs. The reward goes to those main
    // players who carry "player_ultra_kill" at that moment.
    if (!HasTag(c.actor, "FinalBoss") || !BattleBase::Cur) return;
    const List<Ptr<PlayerObj>> players = BattleBase::Cur->GetAllMainPlayers();
    for (const auto& player : players) {
      if (FindBuff(player, "player_ultra_kill")) AddBuff(player, {"player_ultra_kill_success", 999, 1, c.actor});
    }
  };
}

}  // namespace zarn
