/*
 * Registers the moves of "leiji" and the making and removal of its shadows, which are monsters
 * summoned as copies of it. ShadowOf reads the summon settings from the call, and MakeShadow
 * creates the copy with its buffs and effects; the callers decide where it stands. Delayed steps
 * are scheduled by function name, so the names given to Later must match the registered ones. The
 * dash, the turn and the jump look for an enemy in a very wide box, and each has its own answer
 * when none is found.
 */
#include "app/battle/actor/actor_define.h"
#include "app/battle/actor/actor_position.h"
#include "app/battle/actor/actor_util.h"
#include "app/battle/actor/attr_util.h"
#include "app/battle/actor/view/actor_visual_base.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/core/player_obj_mgr.h"
#include "app/battle/player/actor_target_mgr.h"
#include "app/scripts/actors/themes.h"
#include "app/scripts/runtime/copies.h"
#include "app/scripts/runtime/effects.h"
#include "app/scripts/runtime/kind_steps.h"
#include "app/scripts/runtime/motions.h"
#include "app/scripts/runtime/places.h"
#include "app/scripts/runtime/scans.h"
#include "app/scripts/runtime/timing.h"

namespace zarn {
namespace {

constexpr const char* shadowEffect = "Monster/Leiji/leiji_fenshen_01a";

Ptr<ActorBase> FindEnemyAnywhere(const ActorCall& c) {
  Scan scan{Box(99, 99)};
  scan.filter.InvincipalMax = 10;
  return ScanOne(c.actor, scan);
}

// Ahead and down to the ground, as far as the target when that is further.
void DashDown(ActorCall& c) {
  // Half a unit is added to the minimum, so the default of 3 means at least 3.5.
  const Fp least = c.p.GetFp("x_min", 3) + Fp::Point5, speed = c.p.GetFp("speed", 40);
  const Fp2 offset1{c.p.GetFp("x1"), c.p.GetFp("y1")}, offset2{c.p.GetFp("x2"), c.p.GetFp("y2")};
  const std::string effect1 = c.p.GetS("effect1"), effect2 = c.p.GetS("effect2");
  // A speed of 0 would also divide by zero in the duration below.
  if (speed <= 0) return;  // it would never arrive
  const Fp face = c.actor->DirFp(), height = Height(c.actor);
  const Ptr<ActorBase> target = FindEnemyAnywhere(c);
  // Measured along the facing, so a target behind gives a negative distance and the minimum wins.
  // Facing right from x 2, a target at 8 gives 6, one at 0 gives 3.5.
  const Fp ahead = target ? MathFp::max(least, (target->PositionFp().x - c.actor->PositionFp().x) * face) : least;
  const Fp2 way{ahead * face, -height};
  // The duration follows from the length of the path: 6 ahead and 8 down make 10, which takes 0.25
  // at speed 40.
  StartMotion(c.actor, {.way = way, .dur = MathFp::length(way) / speed, .global = true, .interrupt = false});
  // Uses the distance ahead without the facing, so the angle is the same for both sides.
  const Fp angle = ActorUtil::DeltaPos2Angle(ahead, -height);
  const auto layer = static_cast<int32_t>(LayerHelper::ESortingLayer::MidActor);
  PlayEffect(c.actor, effect1, {.at = Center(c.actor) + offset1, .rotation = angle, .layer = layer});
  // The second effect is turned a quarter turn against the first.
  PlayEffect(c.actor, effect2, {.at = Center(c.actor) + offset2, .rotation = angle - 90, .layer = layer});
}

// To the target; near a wall, away from the middle.
void TurnAround(ActorCall& c) {
  const Fp near = c.p.GetFp("x");
  const Ptr<ActorBase> target = FindEnemyAnywhere(c);
  if (!target) return;
  const RectFp bounds = MoveBounds();
  const Fp fromLeft = c.actor->PositionFp().x - bounds.m_XMin;
  // The second term is the distance to the right wall: with bounds from 0 to 20, x 18 is 2 away
  // from it.
  if (MathFp::abs(fromLeft) < near || MathFp::abs(fromLeft - bounds.m_Width) < near) {
    ActorUtilJs::BackToPos(c.actor, Middle(bounds), false);
  } else {
    ActorUtilJs::TurnToTarget(c.actor, target, false);
  }
}

// Short of a target that is far away, and past one that is near.
void JumpToTarget(ActorCall& c) {
  const Fp far = c.p.GetFp("x"), offset = c.p.GetFp("offsetx", 2), ahead = c.p.GetFp("defaultx", 6);
  if (!c.player) return;
  const Ptr<ActorBase> target = FindEnemyAnywhere(c);
  const Fp face = c.actor->DirFp();
  const Fp way = target ? target->PositionFp().x - c.actor->PositionFp().x : Fp::Zero;
  // A target at exactly the same x has sign 0 and counts as ahead.
  const bool isAhead = target && face * MathFp::sign(way) >= 0;
  // With "x" 5 and "offsetx" 2, facing right, a target 8 away gives a move of 6, and one 4 away
  // gives 6 as well. A distance of exactly "x" counts as near. With no target, or one behind, the
  // move is "defaultx" along the facing.
  const Fp move = !isAhead ? face * ahead : MathFp::abs(way) > far ? way - face * offset : way + face * offset;
  c.actor->ActorPosition->AddMove({move, 0});
}

BattleUtilsJs::SummonMonsterParams ShadowOf(const ActorCall& c, bool isLocal) {
  BattleUtilsJs::SummonMonsterParams monster;
  monster.id = c.p.GetI("id", 353201);
  // The argument is merely the default; a value in the call wins.
  monster.isLocal = c.p.GetB("isLocal", isLocal);
  // Relative to the actor's facing: -1 in the call makes the shadow look the other way.
  monster.dir = static_cast<int32_t>(c.actor->DirFp()) * c.p.GetI("dir", 1);
  monster.group = c.p.GetI("group", 9);
  monster.bornAct = c.p.GetS("bornAct");
  monster.ai = c.p.GetS("ai", "0");
  return monster;
}

Ptr<PlayerObj> MakeShadow(ActorCall& c, const BattleUtilsJs::SummonMonsterParams& monster, bool isMirrored) {
  const std::string last = c.p.GetS("buff_finalchapter"), born = c.p.GetS("bornEffect", shadowEffect);
  const Fp attack = c.p.GetFp("atkaddr", -Fp::Point5);
  CopyLook look{.tags = {"leiji_shadow_once"}, .buffs = {{"2206", 9999, 9}}};
  // An attack change of 0 adds no buff at all; the default is -0.5.
  if (attack != 0) look.buffs.push_back({"1301", 9999, attack});
  // A mirrored shadow gets this buff second, right after "2206", another one after those listed so
  // far. The position begin() + 1 relies on "2206" being in the list from the start.
  if (!last.empty()) look.buffs.insert(isMirrored ? look.buffs.begin() + 1 : look.buffs.end(), {last, 9999});
  for (const char* id : {"leiji_lb", "leiji_stage_m"}) {
    const Ptr<Buff> buff = FindBuff(c.actor, id);
    // Strength and stacks are taken from the actor's buff at this moment.
    if (buff) look.buffs.push_back({id, 9999, buff->Strength(), {}, buff->Stack()});
  }
  const Ptr<PlayerObj> shadow = CopyMonster(c.actor, monster, look);
  if (!shadow) return {};
  const bool isLast = !last.empty() && !isMirrored;
  // A copy without a renderer skips the dressing but still gets its birth effect.
  if (shadow->Renderer())
    DressShadow(c.actor, shadow, isLast ? "Monster/Leiji/leiji_fenshen_04" : "Monster/Leiji/leiji_fenshen_01");
  PlayEffect(shadow, born);
  return shadow;
}

void MakeShadowBeside(ActorCall& c) {
  BattleUtilsJs::SummonMonsterParams monster = ShadowOf(c, true);
  monster.x = c.p.GetFp("x");
  monster.y = c.p.GetFp("y");
  const Ptr<ActorBase> target = c.actor->TargetMgr->GetDefaultTarget();
  // The shadow takes over the actor's current target.
  if (const auto shadow = MakeShadow(c, monster, false)) shadow->TargetMgr->SetTarget(target);
}

void MakeShadowOpposite(ActorCall& c) {
  BattleUtilsJs::SummonMonsterParams monster = ShadowOf(c, false);
  // Mirrors the actor across the middle of the bounds: middle 10 and actor at 4 give 16. This is a
  // world position, which is why isLocal is false by default here.
  monster.x = Middle(MoveBounds()).x * 2 - c.actor->PositionFp().x;
  monster.y = c.actor->PositionFp().y;
  MakeShadow(c, monster, true);
}

void MakeShadowLater(ActorCall& c) {
  const Fp delay = c.p.GetFp("delay", Fp::Point4), more = c.p.GetFp("delay_lb_add", .35_fp);
  const bool isLocal = c.p.GetB("isLocal");
  const Fp2 offset{c.p.GetFp("offsetx"), c.p.GetFp("offsety")};
  const int id = c.p.GetI("id", 353201), dir = c.p.GetI("dir", 1), group = c.p.GetI("group", 9);
  const std::string action = c.p.GetS("bornAct"), ai = c.p.GetS("ai", "0"), last = c.p.GetS("buff_finalchapter");
  const std::string effect = c.p.GetS("bornEffect", shadowEffect);
  if (action.empty()) return;
  // A place that isn't local is fixed now, so the actor can move during the delay without shifting
  // it. A local offset is passed on unresolved.
  const Fp2 place = isLocal ? offset : Ahead(c.actor, offset);
  // With "leiji_lb" the default delay is 0.4 + 0.35 = 0.75. The scheduled call sees just the
  // parameters listed here; "atkaddr" isn't one of them, so MakeShadow uses its default.
  Later(c.actor, FindBuff(c.actor, "leiji_lb") ? delay + more : delay, "CreateShadowPlayer_leiji",
        {{"id", id},
         {"x", place.x},
         {"y", place.y},
         {"isLocal", isLocal},
         {"dir", dir},
         {"group", group},
         {"bornAct", action},
         {"ai", ai},
         {"buff_finalchapter", last},
         {"bornEffect", effect}});
}

void LeaveAtOnce(ActorCall& c) {
  if (!c.player) return;
  c.player->OnHPZero(false, true, {});
  c.player->DeactivateOnDeadEnd();
}

}  // namespace

void AddMonstersLeiji(ScriptKinds& k) {
  ScriptKind& boss = k["leiji"];
  boss = {.trace = {.map = 3176, .gone = 3175}, .gone = {LiftHold(30), ClearToKept}};
  boss.functions("CreateShadowPlayer_leiji", "buff 1301, buff 2206") = MakeShadowBeside;
  boss.functions("CreateShadowPlayer_leiji_symmetry", "buff 1301, buff 2206") = MakeShadowOpposite;
  boss.functions["DelayCreateShadowPlayer_leiji"] = MakeShadowLater;
  boss.functions["DeleteShadow"] = [](ActorCall& c) {
    for (const auto& shadow : BattleBase::Cur->PlayerObjMgr->FindPlayersByCaster(c.actor)) {
      // Removes the shadows directly, without the OnHPZero call that LeaveAtOnce makes first.
      shadow->DeactivateOnDeadEnd();
    }
  };
  boss.functions("KillSelf_Effect", "effect Monster/Leiji/leiji_fenshen_01b") = [](ActorCall& c) {
    if (!c.player) return;
    PlayEffect(c.actor, "Monster/Leiji/leiji_fenshen_01b");
    // The short delay lets the effect start while the actor is still there.
    Later(c.actor, Fp::Point1, "KillSelf_Kill");
  };
  boss.functions["KillSelf_Kill"] = LeaveAtOnce;
  boss.functions["leiji_Shadow_SetTarget"] = [](ActorCall& c) {
    // Without a root the current target stays.
    if (c.root) c.actor->TargetMgr->SetTarget(c.root);
  };
  boss.functions["FlyThunderGod"] = DashDown;
  boss.functions["AutoChangeTurn"] = TurnAround;
  boss.functions["leiji_TeleportToTarget"] = JumpToTarget;
  boss.functions["IsNearBoundCenter"] = [](ActorCall& c) {
    // True only strictly inside the given distance, so with "x" 0 it never holds.
    return MathFp::abs(c.actor->PositionFp().x - Middle(MoveBounds()).x) < c.p.GetFp("x");
  };
}

}  // namespace zarn
