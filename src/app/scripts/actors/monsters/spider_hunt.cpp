/*
 * Gives the elite spider its moves outside the web: climbing, dropping on a target, lunging and
 * releasing young. The calls are linked by two positions in the shared script object.
 * DetermineLiftUpPos stores the place to climb to, which GenAirWebFx and LiftUp read;
 * FallDownAttackWarn stores the place to land, which FallDownAttack and MakeSureFallEndPos read.
 * The choosing call therefore has to come before the moving one.
 */
#include "app/battle/actor/actor_dir.h"
#include "app/battle/actor/actor_position.h"
#include "app/battle/actor/actor_util.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/core/battle_scene.h"
#include "app/battle/core/battle_utils.h"
#include "app/battle/player/actor_target_mgr.h"
#include "app/scripts/actors/monsters/spider.h"
#include "app/scripts/actors/themes.h"
#include "app/scripts/runtime/buffs.h"
#include "app/scripts/runtime/effects.h"
#include "app/scripts/runtime/motions.h"
#include "app/scripts/runtime/places.h"
#include "app/scripts/runtime/scans.h"
#include "app/vfx/vfx_effect_hub.h"

namespace zarn {
namespace {

// The way is given in world axes, so callers pass a plain difference of positions and needn't
// mirror it by facing. With canEnd false the motion can't be interrupted, as the climb asks for.
void MoveSpider(const Ptr<ActorBase>& spider, Fp2 way, Fp time, AddMotionType type, MotionEaseMode ease,
                bool canEnd = true) {
  AddMotionData motion;
  motion.MotionType = type;
  motion.EaseMode = ease;
  motion.DeltaX = way.x;
  motion.DeltaY = way.y;
  motion.DurationEx = time;
  motion.IsGlobalDelta = true;
  motion.CanInterrupt = canEnd;
  StartMotion(spider, motion);
}

// A bullet that is only heard.
void MakeSound(const Ptr<ActorBase>& spider, const std::string& action, Fp2 at) {
  Shoot(spider, {3551, action, at, {1, 0}, 0});
}

void ChooseClimb(ActorCall& c) {
  const Fp aside = c.p.GetFp("randX", 1), more = c.p.GetFp("randY", Fp::Point2);
  const Fp height = c.p.GetFp("liftHeight", Fp::Point2);
  const Fp2 from = Center(c.actor);
  const Fp x = from.x + BattleUtils::RandomRange(-aside, aside);
  Fp y = from.y + height + BattleUtils::RandomRange(-more, more);
  const Ptr<ActorBase> target = c.actor->TargetMgr->GetDefaultTarget();
  // Caps the height by the target, so the spider doesn't climb out of reach. From y 2 with height
  // 3 and a spread of 0.2 it would reach 4.8 to 5.2, but a target whose origin is at y 1 limits it
  // to 4.
  if (target) y = MathFp::min(y, At(target, ActorBindPos::Origin).y + height);
  c.As<ActorJs_zz_elite>()->m_liftUpTargetPos = {x, y};
}

void ShowClimb(ActorCall& c) {
  const bool isUp = c.p.GetI("liftUp") > 0, isHeard = c.p.GetB("genSfx");
  const auto self = c.As<ActorJs_zz_elite>();
  // The flag picks which stored position the line runs to, so the matching one must have been set
  // before. Only the climb gets a web end.
  const Fp2 from = Center(c.actor), to = isUp ? self->m_liftUpTargetPos : self->m_fallTargetPos;
  self->GenerateWebLineFx(self->m_liftLinkVfx, from, to, 1, isUp);
  if (isHeard) MakeSound(c.actor, "zz_elite_sound_webline", (from + to) * Fp2(Fp::Point5));
}

// Marks the ground under the target, and backs off a little.
void WarnOfDrop(ActorCall& c) {
  const Fp time = c.p.GetFp("duration", 1), size = c.p.GetFp("sizeX", 1);
  const Fp backTime = c.p.GetFp("preMoveDuration", Fp::Point2), back = c.p.GetFp("preMoveDistance", 1);
  const auto self = c.As<ActorJs_zz_elite>();
  const Ptr<ActorBase> target = c.actor->TargetMgr->GetDefaultTarget();
  // A zero position counts as not set, as after Renew, and then the spider's own centre is used.
  const Fp2 base = self->m_fallTargetPos == Fp2() ? Center(c.actor) : self->m_fallTargetPos;
  const Fp2 above = base + Fp2(0, 1);
  const RaycastHit2DWarp ground =
      Probe(target ? Center(target) : above, {0, -1}, 99, CollisionFilter::Solid | CollisionFilter::Platform);
  // Leaves m_fallTargetPos as it was, and shows no warning.
  if (!ground) return;
  self->m_fallTargetPos = ground.point;
  // Asks for twice the time because the effect is then played at double speed: for a duration of
  // 1.5 it gets 3, which at speed 2 is played through in 1.5.
  const auto warning = SceneEffect("Common/area_warning_603", ground.point, {size, 1}, 0, time * 2);
  if (warning) warning->SetTimeScale(2);
  const Fp2 way = MathFp::normalizesafe(ground.point - above);
  // Moves against the line that leads to the mark. From (0, 10) to ground at (6, 2) the way is
  // (0.6, -0.8), so a distance of 1 moves the spider by (-0.6, 0.8).
  MoveSpider(c.actor, way * Fp2(-back), backTime, AddMotionType::Linear, MotionEaseMode::EaseInOut);
}

// Head first.
void Drop(ActorCall& c) {
  const Fp tilt = c.p.GetFp("degree"), time = c.p.GetFp("duration", 1);
  const Fp2 goal = c.As<ActorJs_zz_elite>()->m_fallTargetPos, way = goal - At(c.actor, ActorBindPos::Origin);
  MoveSpider(c.actor, way, time, AddMotionType::Linear, MotionEaseMode::EaseOut);
  const Fp2 dive = MathFp::normalizesafe(way);
  // Only the tilt is multiplied by the facing, since the angle of the dive already comes from a
  // world direction. A degree of 10 becomes -10 when facing left.
  const Fp angle = tilt * c.actor->DirFp() + ActorUtil::DeltaPos2Angle(dive.x, dive.y);
  c.actor->ActorDir->ChangeDir2(ActorUtil::Angle2DeltaPos(angle));
  // Made at the goal as the drop begins, not on arrival.
  MakeSound(c.actor, "zz_elite_sound_fallend", goal);
}

// True while it is high enough above its target.
bool StayUp(ActorCall& c) {
  const Fp height = c.p.GetFp("yOver", 4);
  const std::string action = c.p.GetS("actionName", "stand");
  const Ptr<ActorBase> target = c.actor->TargetMgr->GetDefaultTarget();
  // No target counts as high enough. With yOver 4 a difference of exactly 4 is too low already,
  // and the action starts.
  if (!target || At(c.actor, ActorBindPos::Origin).y - At(target, ActorBindPos::Origin).y > height) return true;
  c.As<ActorJs_zz_elite>()->ActAndRest(action);
  return false;
}

// To the nearest one ahead, as far as its weapon needs.
void Lunge(ActorCall& c) {
  const Fp width = c.p.GetFp("ScanX"), height = c.p.GetFp("ScanY", 1);
  // Half the width puts the rear edge of the box at the spider: a ScanX of 6 gives a middle of 3
  // and covers 0 to 6, before the offset.
  const Fp2 middle{width * Fp::Point5 + c.p.GetFp("ScanCenterOffsetX"), c.p.GetFp("ScanCenterOffsetY")};
  const Fp weapon = c.p.GetFp("WeaponDis"), most = c.p.GetFp("MaxDistance", 2), speed = c.p.GetFp("Speed");
  Fp time = c.p.GetFp("Duration"), rise = c.p.GetFp("DisY"), move = c.p.GetFp("NoTargetDist");
  const bool canEnd = c.p.GetFp("NotInterrupt") != 1;
  BattleTargetScanRange range;
  range.SetCenterSize2(middle.x, middle.y, width, height);
  const Ptr<ActorBase> target = ScanOne(c.actor, {range, ActorTargetSort::Nearest, ActorTargetFactionFilter::allExceptSelf});
  if (target) {
    const Fp2 way = target->PositionFp() - c.actor->PositionFp();
    // Only a positive DisY follows the target's height; zero or a negative value is used as given.
    if (rise > 0) rise += way.y;
    c.actor->SetDirFp(way.x > 0 ? 1 : -1);
    const Fp bodies = (c.actor->SceneCollideSize.x + target->SceneCollideSize.x) * Fp::Point5;
    // The free space between the bodies, less the weapon's reach. At a distance of 5, with widths
    // 1 and 2 and a weapon of 1, it is 2.5. A MaxDistance of 2 cuts that to 2, which at speed 4
    // takes 0.5.
    const Fp gap = MathFp::abs(way.x) - bodies - weapon;
    // Already within reach: the spider has turned to the target but doesn't move.
    if (gap <= 0) return;
    move = MathFp::min(gap, most);
    // A given Duration wins over Speed. With neither there is no lunge.
    if (time <= 0) {
      if (speed <= 0) return;
      time = move / speed;
    }
  } else {
    rise = 0;
  }
  StartMotion(c.actor, {AddMotionType::Ease, {move, rise}, time, false, canEnd});
}

void Breed(ActorCall& c) {
  const Fp count = c.p.GetFp("count", 1), radius = c.p.GetFp("radius", 1), scale = c.p.GetFp("scale", 1);
  const Fp speedX = c.p.GetFp("xSpeed", 1), speedY = c.p.GetFp("ySpeed", 1);
  const Fp2 from = Center(c.actor);
  // Compares in Fp, so a fraction rounds up: a count of 2.5 makes three young, and 0 makes none.
  for (int i = 0; Fp(i) < count; ++i) {
    const Fp x = BattleUtils::RandomRange(-radius, radius);
    const Fp y = BattleUtils::RandomRange(-radius, radius);
    const Fp side = BattleUtils::Random01() > Fp::Point5 ? 1 : -1;
    const Ptr<PlayerObj> young =
        BattleUtils::SpawnMonster(355102, from + Fp2(x, y), side, 1, c.player, {}, {}, "drop", {}, true);
    const Fp away = BattleUtils::RandomRange(-speedX, speedX) * side;
    const Fp up = BattleUtils::RandomRange(speedY * Fp::Point5, speedY);
    young->ActorPosition->ForceSetCurrentPhysicsVelocity({away, up});
    // Each one gets its own size, between scale and twice the scale.
    young->SetScale(BattleUtils::RandomRange(scale, scale * 2));
  }
}

}  // namespace

// Only adds functions to the entry. It has to run after AddMonstersSpiderWeb, which assigns the
// whole entry and would wipe out what was added here.
void AddMonstersSpiderHunt(ScriptKinds& k) {
  ScriptKind& spider = k["zz_elite"];
  spider.functions["RegisterFallingTargetPosToSelfPos"] = [](ActorCall& c) {
    // Without a target FallDownAttackWarn then looks for ground from this place.
    c.As<ActorJs_zz_elite>()->m_fallTargetPos = At(c.actor, ActorBindPos::Origin);
  };
  spider.functions["DetermineLiftUpPos"] = ChooseClimb;
  spider.functions["GenAirWebFx"] = ShowClimb;
  spider.functions["LiftUp"] = [](ActorCall& c) {
    const Fp time = c.p.GetFp("duration", 1);
    const Fp2 way = c.As<ActorJs_zz_elite>()->m_liftUpTargetPos - Center(c.actor);
    MoveSpider(c.actor, way, time, AddMotionType::Ease, MotionEaseMode::EaseInOut, false);
  };
  spider.functions("FallDownAttackWarn", "effect Common/area_warning_603") = WarnOfDrop;
  spider.functions("FallDownAttack", "bullet 3551") = Drop;
  spider.functions["MakeSureFallEndPos"] = [](ActorCall& c) {
    // Puts the spider exactly on the landing point, wherever the motion left it, so the landing
    // point must have been set by then.
    c.actor->SetPositionFp(c.As<ActorJs_zz_elite>()->m_fallTargetPos);
    RemoveBuff(c.actor, "3003");
  };
  spider.functions["ResetDir2"] = [](ActorCall& c) { c.actor->ActorDir->ChangeDir2({c.actor->DirFp(), 0}); };
  spider.functions["ClearLinkEndFx"] = [](ActorCall& c) {
    PlayingEffect& end = c.As<ActorJs_zz_elite>()->m_linkEndVfx;
    if (end) BattleBase::Cur->BattleScene->StopSceneEffect(end, true);
    // Emptied so that a second call doesn't stop the same effect again.
    end = {};
  };
  spider.functions["DetermineIfNeedToReLift"] = StayUp;
  spider.functions["ScanAnyTargetAndPush"] = Lunge;
  spider.functions("BoomGenZz", "monster 355102") = Breed;
}

}  // namespace zarn
