/*
 * Registers the "mi" kind with the calls that swap its bullets, bring it to its target and turn
 * it, and with tests for distance and walls. The target is asked from TargetMgr on each call and
 * may be absent. Distances to targets, walls and the middle are measured along x alone, so height
 * plays no part in these decisions.
 */
#include "app/battle/action/action_mgr.h"
#include "app/battle/actor/actor_position.h"
#include "app/battle/actor/attr_util.h"
#include "app/battle/actor/view/actor_visual_base.h"
#include "app/battle/player/actor_target_mgr.h"
#include "app/scripts/actors/themes.h"
#include "app/scripts/runtime/kind_steps.h"
#include "app/scripts/runtime/places.h"

namespace zarn {
namespace {

void ReplaceBullets(ActorCall& c) {
  const std::string group = c.p.GetS("BulletLogic"), ended = c.p.GetS("BulletAction"), tag = c.p.GetS("BulletTag");
  const int id = c.p.GetI("bullet_id");
  const std::string action = c.p.GetS("bullet_action");
  const Fp2 offset{c.p.GetFp("pos_x"), c.p.GetFp("pos_y")}, way{c.p.GetFp("dir_x", 1), c.p.GetFp("dir_y")};
  const bool fromTop = c.p.GetB("pos_BehitBoxTop");
  for (const auto& bullet : OwnBullets(c.root, group, tag)) {
    // BulletAction narrows down which old bullets end, while bullet_action is what the new one
    // does. When BulletAction is empty, all that match group and tag end.
    if (ended.empty() || bullet->ActionMgr->CurrentActionName() == ended) bullet->OnActionChangeToDestroy();
  }
  // An id of 0 only clears the old bullets.
  if (id == 0) return;
  const Fp2 from = At(c.root, fromTop ? ActorBindPos::BehitBoxTop : ActorBindPos::Origin);
  const Fp face = c.root->DirFp();
  Shoot(c.root, {id, action, from + Fp2(offset.x * face, offset.y), {face * way.x, way.y}, 1, LastSkill(c.root)});
}

// How far it goes to stand beside its target, or ahead without one; none when it stands near enough.
std::optional<Fp> WayToTarget(const ActorCall& c, Fp most, Fp offset, Fp otherwise) {
  const Ptr<ActorBase> target = c.actor->TargetMgr->GetDefaultTarget();
  const Fp face = c.actor->DirFp();
  const Fp way = target ? target->PositionFp().x - c.actor->PositionFp().x : Fp::Zero;
  // A target that is behind, or farther off than most, counts like none: it goes the fixed way
  // ahead.
  if (!target || face * MathFp::sign(way) < 0 || MathFp::abs(way) > most) return face * otherwise;
  if (MathFp::abs(way) < offset) return {};
  // Stops offset short of the target on the near side: with one 6 ahead and offset 2 it goes 4
  // when facing right, and -6 + 2 = -4 when facing left.
  return way - face * offset;
}

// Its jewels keep their places around it.
void StepToTarget(ActorCall& c) {
  const Fp most = c.p.GetFp("threshold", 99), offset = c.p.GetFp("offsetx"), otherwise = c.p.GetFp("defaultx");
  const std::string tag = c.p.GetS("BulletTag", "yasakani");
  const std::optional<Fp> way = c.player ? WayToTarget(c, most, offset, otherwise) : std::nullopt;
  // Tests whether there is a way, not whether it is zero. Without a player there is none, and the
  // jewels stay too.
  if (!way) return;
  c.actor->ActorPosition->AddMove({*way, 0});
  for (const auto& jewel : OwnBullets(c.actor, {}, tag)) jewel->ActorPosition->AddMove({*way, 0});
}

// The target stands near a wall, and the boss between them.
bool IsCornered(const Ptr<ActorBase>& boss, Fp near) {
  const Ptr<ActorBase> target = boss->TargetMgr->GetDefaultTarget();
  if (!target) return false;
  const RectFp bounds = MoveBounds();
  // The target has to be closer to the wall than near, and the boss closer still: with the wall at
  // 0 and near 3, a target at 2 and a boss at 1 fit. Equal distances do not.
  const auto isBetween = [&](Fp wall) {
    const Fp distance = MathFp::abs(target->PositionFp().x - wall);
    return distance < near && MathFp::abs(boss->PositionFp().x - wall) < distance;
  };
  return isBetween(bounds.m_XMin) || isBetween(bounds.m_XMin + bounds.m_Width);
}

}  // namespace

void AddMonstersMi(ScriptKinds& k) {
  ScriptKind& boss = k["mi"];
  // Assigning drops whatever the kind held, so the functions below and those of AddMonstersMiHits
  // have to be added later.
  boss = {.trace = {.map = 3201, .gone = 3200}, .gone = {LiftHold(30), ClearToKept}};
  boss.functions("KillBulletsAndCreateBullets", "bullet $bullet_id") = ReplaceBullets;
  boss.functions["mi_TeleportToTarget"] = StepToTarget;
  boss.functions["AutoChangeAnimationDir"] = [](ActorCall& c) {
    // Both names must be given, whichever way the actor faces, or the animation stays as it is.
    if (!c.p.Has("animation") || !c.p.Has("animation_mirror") || !c.actor->Renderer()) return;
    c.actor->Renderer()->SetCurrentAnimation(c.p.GetS(c.actor->DirFp() < 0 ? "animation_mirror" : "animation"), true);
  };
  boss.functions["mi_AutoChangeTurn"] = [](ActorCall& c) {
    const Fp near = c.p.GetFp("x");
    const Ptr<ActorBase> target = c.actor->TargetMgr->GetDefaultTarget();
    // Being cornered takes precedence over turning to the target. IsCornered is false without a
    // target, so then neither branch runs.
    if (IsCornered(c.actor, near)) ActorUtilJs::BackToPos(c.actor, Middle(MoveBounds()), false);
    else if (target) ActorUtilJs::TurnToTarget(c.actor, target, false);
  };
  boss.functions["IsNearBoundCenter"] = [](ActorCall& c) {
    // A distance of exactly x is not near here, while IsEnemyTargetNear counts its threshold as
    // near.
    return MathFp::abs(c.actor->PositionFp().x - Middle(MoveBounds()).x) < c.p.GetFp("x");
  };
  boss.functions["IsEnemyTargetNear"] = [](ActorCall& c) {
    const Ptr<ActorBase> target = c.actor->TargetMgr->GetDefaultTarget();
    return target && MathFp::abs(target->PositionFp().x - c.actor->PositionFp().x) <= c.p.GetFp("threshold");
  };
  // The same test as in mi_AutoChangeTurn, but the distance comes from threshold here and from x
  // there.
  boss.functions["IsCornered"] = [](ActorCall& c) { return IsCornered(c.actor, c.p.GetFp("threshold")); };
}

}  // namespace zarn
