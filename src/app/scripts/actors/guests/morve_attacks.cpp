/*
 * Provides the hero's attacks: shots along a ray, bullets placed on a victim or the ground,
 * strikes at the nearest, growing rows, burning roads and a circle of bullets. A handler reads its
 * parameters from the call, looks for a target or a place, and then shoots or strikes. Circling
 * bullets carry the tag "CircleFollow": generating counts them by it and sending removes it. Some
 * state outlasts a call: StrikeNearest keeps the place it struck in the actor's parameters, and
 * the circle keeps its count on the caster and a mark on the bullets.
 */
#include <algorithm>

#include "app/battle/action/trace_actor.h"
#include "app/battle/actor/actor_attack_box_manager.h"
#include "app/battle/actor/actor_position.h"
#include "app/battle/actor/actor_tag_mgr.h"
#include "app/battle/actor/actor_util.h"
#include "app/battle/actor/hit_box.h"
#include "app/battle/actor/modules/follow_modules.h"
#include "app/battle/actor/motion/target_motions.h"
#include "app/battle/core/battle_utils.h"
#include "app/battle/player/actor_target_mgr.h"
#include "app/scripts/actors/guests/morve_tools.h"
#include "app/scripts/runtime/effects.h"
#include "app/scripts/runtime/held.h"
#include "app/scripts/runtime/keyed_shots.h"
#include "app/scripts/runtime/modules.h"
#include "app/scripts/runtime/timing.h"
#include "app/vfx/vfx_effect_hub.h"
#include "engine/core/format.h"
#include "engine/scene/transform.h"
#include "math/trace/fsp_debuger.h"

namespace zarn {
namespace {

constexpr CollisionFilter hard = CollisionFilter::Solid | CollisionFilter::Platform;

// Turns the direction by a random angle of at most this much to either side.
Fp2 Turned(Fp2 way, Fp most) {
  return ActorUtil::Angle2DeltaPos(ActorUtil::DeltaPos2Angle(way.x, way.y) + BattleUtils::RandomRange(-most, most));
}

// ---- A shot that sticks where a ray ends: in the first enemy, or in the wall

struct Ray {
  Fp2 from, way;
  Fp reach;
};

// Looks around for somebody when nobody stands in its way.
RaycastHit2DWarp FindOnRay(const ActorCall& c, Ray& ray, Fp most) {
  const auto look = [&](Fp2 way) { return BattleUtils::RaycastBehitBox(ray.from, way, ray.reach, c.actor, 0); };
  RaycastHit2DWarp found = look(ray.way);
  // Makes up to 99 tries, all spread around the first direction, since ray.way changes only once
  // something is found. The caller then shoots along the way that hit.
  for (int tries = 0; !found && most > Fp::Zero && tries < 99; ++tries) {
    const Fp2 other = Turned(ray.way, most);
    if ((found = look(other))) ray.way = other;
  }
  return found;
}

void ShootRay(ActorCall& c) {
  Ray ray{c.actor->TransformPointToGlobal({c.p.GetFp("x"), c.p.GetFp("y")}),
          c.actor->TransformDirToGlobal({c.p.GetFp("dirx"), c.p.GetFp("diry")}), c.p.GetFp("dist")};
  const Fp stray = c.p.GetFp("randomAngle"), search = c.p.GetFp("randomAngleMax");
  const std::string wallAction = c.p.GetS("hitwallAction"), effect = c.p.GetS("shooteffect");
  BulletSpawn bullet{c.p.GetI("bulletId"), c.p.GetS("bulletAction")};
  if (stray > Fp::Zero) ray.way = Turned(ray.way, stray);
  const RaycastHit2DWarp wall = Probe(ray.from, ray.way, ray.reach, hard);
  // Cut short at the wall, so that an enemy behind it is not found on this line.
  if (wall) ray.reach = wall.distance;
  const RaycastHit2DWarp struck = FindOnRay(c, ray, search);
  const Ptr<BehitBox> box = struck ? struck.collider->GetComponent<BehitBox>() : nullptr;
  const Ptr<ActorBase> target = box ? box->Owner : nullptr;
  if (!target && !wall) return;
  // An enemy wins over a wall. The bullet then sits 0.3 past the struck point, in the direction
  // the actor faces.
  bullet.pos = target ? struck.point + Fp2{Fp::Point3 * c.actor->DirFp(), 0} : wall.point;
  // It is enough that the key is there; its value is not read.
  bullet.dir = !target && c.p.Has("hitwallTurnToNormal") ? wall.normal : ray.way;
  if (!target && !wallAction.empty()) bullet.action = wallAction;
  bullet.skill = LastSkill(c.player);
  const Ptr<BulletObj> sent = Shoot(c.actor, bullet);
  if (sent && target) sent->TargetMgr->SetTarget(target);
  // The x part is multiplied by the actor's facing, so a shot straight ahead has the angle 0
  // whether the actor faces left or right.
  PlayEffect(c.actor, effect,
             {.at = ray.from,
              .rotation = ActorUtil::DeltaPos2Angle(ray.way.x * c.actor->DirFp(), ray.way.y),
              .layer = static_cast<int32_t>(LayerHelper::ESortingLayer::MidActor),
              .autoOrder = false});
}

// ---- A bullet placed on a victim, or on the ground

void PlaceBullet(ActorCall& c) {
  const int trigger = c.p.GetI("trigger");
  const Fp cd = c.p.GetFp("triggercd"), deltaH = c.p.GetFp("deltaH"), radius = c.p.GetFp("radius");
  const std::string buff = c.p.GetS("change_buff"), tag = c.p.GetS("tag2");
  const Fp growth = c.p.GetFp("buff_scale_str"), strength = c.p.GetFp("buff_damage_str");
  const bool isOnVictim = c.p.GetI("targpos") == 1;
  Fp scale = c.p.GetFp("scale", 1);
  BulletSpawn bullet = SpawnOf(c);
  const Dressing dressing(c);
  ShotLimit limit(c);
  if (limit.IsReached()) return;
  // Counted before the checks below, so a call that ends without a bullet also uses up some of the
  // limit.
  if (limit.IsSet()) limit.CountOne();
  if (isOnVictim) {
    if (!c.target || c.target->Attr->HP() <= Fp::Zero || HasTag(c.target, "Stuff")) return;
    if (HasTag(c.target, "Monster", "Boss")) bullet.pos = HitCenter(c.target);
  }
  if (trigger != 0) {
    // The passive is looked up by a tenth of the parameter, rounded down: 31 and 35 both lead to
    // 3.
    const TriggerRef passive = Trigger(c.root, trigger / 10);
    if (!passive || passive->CDRemain > Fp::Zero) return;
    Strengthen(passive, bullet, scale);
    // Comes before the test for ground, so the cooldown also starts when the bullet then finds no
    // place.
    if (cd > Fp::Zero) passive->SetCD(0, cd);
  }
  if (deltaH > Fp::Zero && !PutOnGround(c, *bullet.pos, radius, deltaH)) return;
  if (const Ptr<Buff> grown = buff.empty() ? nullptr : FindBuff(c.actor, buff)) {
    // Three stacks with a growth of 0.1 raise a scale of 1 to 1.3. Damage grows by the stacks in
    // the same way, with its own factor.
    scale += grown->Stack() * growth;
    bullet.damage += grown->Stack() * strength;
  }
  const Ptr<BulletObj> sent = Shoot(c.actor, bullet);
  if (!sent) return;
  dressing.Give(sent, scale);
  if (!tag.empty()) AddTag(sent, tag);
}

// ---- Attacks on the nearest, which also come when there is nobody

Scan Nearby(const ActorCall& c, Fp further = {}) {
  BattleTargetScanRange range;
  const bool isAnyHeight = c.p.GetB("y_ignore");
  range.SetMinMax(c.p.GetFp("x1", emptyBox.x1), isAnyHeight ? -99 : c.p.GetFp("y1", emptyBox.y1),
                  c.p.GetFp("x2", emptyBox.x2) + further, isAnyHeight ? 99 : c.p.GetFp("y2", emptyBox.y2));
  Scan scan = VisibleFrom(c, range);
  scan.filter.InvincipalMax = c.p.GetI("invincipallevel");
  return scan;
}

void ShootNearest(ActorCall& c) {
  const Fp2 from = MuzzleOf(c);
  const std::string removed = c.p.GetS("removebuff");
  // With "add_x2" at 2 and three stacks, the range reaches 6 further at its x2 end.
  const Fp wider = c.p.GetFp("add_x2") * BuffStack(c.root, "skill_times3");
  const Ptr<ActorBase> enemy = ScanOne(c.actor, Nearby(c, wider));
  if (!enemy) {
    Fire(c, from, FixedWay(c));
    return;
  }
  // A bullet that keeps the fixed direction still gets the enemy as its target below.
  const bool isFixed = c.p.GetFp("keep_dir") != Fp::Zero;
  const Ptr<BulletObj> sent = FireAt(c, from, isFixed ? FixedWay(c) : AimAt(c, enemy) - from, enemy);
  if (sent) sent->TargetMgr->SetTarget(enemy);
  RemoveBuff(enemy, removed);
}

void ShowBeam(const std::string& name, Fp2 from, Fp2 to) {
  const std::string effect =
      name == "random" ? Format("Role/Grimhold/morve_Atk_PurpleB_{0}_01a", BattleUtils::RandomRangeInt(1, 5)) : name;
  const Ptr<VFXEffectHub> beam = SceneEffect(effect, from);
  if (!beam) return;
  const Fp2 way = to - from;
  beam->transform().SetLocalEulerAngles(
      {0, 0, ActorUtil::DeltaPos2Angle(static_cast<float>(way.x), static_cast<float>(way.y))});
  // The effect counts as 4.5 long at scale 1, so a distance of 9 gives a scale of 2.
  beam->transform().SetLocalScale({static_cast<float>(MathFp::length(way)) / 4.5f, 1, 1});
}

// Those that scan only once strike at the same place for the rest of their action, unless the target is still there.
void StrikeNearest(ActorCall& c) {
  const bool isOnce = c.p.GetB("only_scan_first"), isFirst = FiringIndex(c) == 0;
  const std::string hit = c.p.GetS("hitboxid"), effect = c.p.GetS("eff"), missEffect = c.p.GetS("notarget_eff");
  const std::string removed = c.p.GetS("removebuff");
  const Fp dur = c.p.GetFp("hitboxdur", Fp::Point1), width = c.p.GetFp("damage", 1);
  const Fp2 from = MuzzleOf(c);
  Fp2 to = from + Fp2{c.actor->DirFp() * c.p.GetFp("notarg_x"), 0};
  Ptr<ActorBase> target = c.actor->TargetMgr->GetDefaultTarget();
  ParamSet& params = ParamsOf(c.actor);
  // Later firings start from the stored place and do not scan. The actor's default target, which
  // the first strike sets when it finds somebody, still replaces that place below if it is there.
  if (isOnce && !isFirst) {
    to = {params.GetFp("PB_5_tpos_x"), params.GetFp("PB_5_tpos_y")};
  } else {
    target = ScanOne(c.actor, Nearby(c));
  }
  if (target) to = AimAt(c, target);
  // Stored after aiming, so it is the place really struck, and the empty spot ahead if nobody was
  // found.
  if (isOnce && isFirst) {
    params.Set("PB_5_tpos_x", to.x);
    params.Set("PB_5_tpos_y", to.y);
  }
  c.actor->AttackBoxMgr->SetCustomHitBoxByStartEndPos(0, hit, from, to, width, dur, true);
  if (target) {
    c.actor->TargetMgr->SetTarget(target);
    RemoveBuff(target, removed);
  } else {
    SceneEffect(missEffect, to);
  }
  if (!effect.empty()) ShowBeam(effect, from, to);
}

// ---- Along the ground

// Each of the row is larger than the one before, and stands further ahead; a step in the ground stops it.
void GrowAlongGround(ActorCall& c) {
  const Fp up = Fp::Point3, tooHigh = up * 3, stride = Fp::Point1;
  const Fp first = c.p.GetFp("pos_x"), test = c.p.GetFp("testpos_x"), size = c.p.GetFp("size", 1),
           growth = c.p.GetFp("size_add");
  const BulletSpawn kind{c.p.GetI("bullet_id"), c.p.GetS("bullet_action")};
  // Measured from 0.3 above the actor's position, so level ground gives 0.3, and more than 0.9
  // means that the ground lies over 0.6 lower.
  const auto heightAt = [&](Fp ahead) { return BattleUtils::GroundHeight(Ahead(c.actor, {ahead, up})); };
  if (heightAt(test) > tooHigh) return;
  const int i = FiringIndex(c);
  // Sets the bullets edge to edge. With size 1 and growth 0.2 the widths are 1, 1.2 and 1.4, and
  // the distances are first, first + 1.1 and first + 2.4.
  const Fp distance =
      first - size / 2 + size * i + (size * growth) * (i * (i - 1)) / 2 + size * (Fp::One + (size * growth) * i) / 2;
  const int steps = static_cast<int>(MathFp::floor(distance / stride)) + 1;
  // Stays the place if the walk below ends at its first step or has no steps, so a bullet is shot
  // in that case too.
  Fp2 place = c.actor->PositionFp();
  Fp before = heightAt(-stride);
  for (int step = 0; step < steps; ++step) {
    const Fp height = heightAt(stride * step);
    // Compares points 0.1 apart, so a gentle slope passes, while a change of 0.3 up or down ends
    // the walk at the last good place.
    if (MathFp::abs(height - before) >= up) break;
    place = Ahead(c.actor, {stride * step, up - height});
    before = height;
  }
  const Ptr<BulletObj> sent = Shoot(c.root, {kind.id, kind.action, place, {c.actor->DirFp(), 0}, 1, LastSkill(c.root)});
  if (sent) sent->SetScale(Fp::One + growth * i);
}

void BurnRoad(ActorCall& c) {
  // The 2.5 in tooFar serves three times: as the greatest height above the ground, as the age from
  // which a fire no longer counts, and as a size of the searched box.
  const Fp lifetime = c.p.GetFp("lifetime", 1), height = Height(c.actor), tooFar = 2 + Fp::Point5;
  if (height > tooFar) return;
  const auto burns = [&](const Ptr<BulletObj>& bullet) {
    const std::string& action = bullet->ActionMgr->CurrentActionName();
    return (action == "fire_road" || action == "fire_road_s") && bullet->Time < tooFar;
  };
  const Scan near{Box(Fp::Point5 + Fp::Point2, tooFar), ActorTargetSort::Default, ActorTargetFactionFilter::ally};
  if (std::ranges::any_of(ScanBullets(c.actor, near), burns)) return;
  const Ptr<BulletObj> road = Shoot(c.root, {morveBullet, "FireRoad", Ahead(c.actor, {0, -height}), {c.actor->DirFp(), 0}});
  AddTag(road, "fireroad");
  AddBuff(road, {"3003_zudang", lifetime + 1, 1, c.root});
}

// ---- Bullets that are on their way

void OffsetTracking(ActorCall& c) {
  const std::string group = c.p.GetS("BulletLogic"), tag = c.p.GetS("ScanTag"), action = c.p.GetS("BulletAction");
  const Fp2 offset{c.p.GetFp("x"), c.p.GetFp("y")};
  for (const auto& bullet : OwnBullets(c.root, group, tag)) {
    if (!action.empty() && bullet->ActionMgr->CurrentActionName() != action) continue;
    // Changes the tracking motions a bullet has now; one that is added later does not get the
    // offset.
    for (const auto& motion : bullet->MotionMgr->FindByTag("track")) {
      if (const auto track = Cast<ActorMotion_TrackTarget>(motion)) track->m_TargetOffset = offset;
    }
  }
}

}  // namespace

void ActorJs_morve::GenerateCircleFollowBullet(Ptr<ActorBase> caster, Fp2 pos, Fp2 dir, const std::string& action,
                                               int32_t maxCount) {
  FSP_TRACK(3044, caster, pos, dir, maxCount);
  const List<Ptr<BulletObj>> circling = OwnBullets(caster, {}, "CircleFollow");
  const int count = circling.Count() + 1;
  // With a maxCount of 5, a sixth bullet is still shot and a seventh is not.
  if (count > maxCount + 1) return;
  ParamsOf(caster).Set("circleFollowCount", count);
  // Starts at 0, and SendCircleFollowBulletToTarget passes over the bullet until this is 1.
  if (const Ptr<BulletObj> bullet = Shoot(caster, {10380101, action, pos, dir})) ParamsOf(bullet).Set("morve_arrived", 0);
  for (int i = 0; i < circling.Count(); ++i) {
    if (const auto circle = FindModule<ActorBattleModule_SineWaveCircleFollow>(circling[i]))
      circle->ChangeSettings(i, count);
  }
}

void ActorJs_morve::SendCircleFollowBulletToTarget(Ptr<ActorBase> caster, Ptr<ActorBase> target, const std::string& action,
                                                   Fp timeOffset) {
  FSP_TRACK(3045, caster, target, timeOffset);
  int sent = 0;
  for (const Ptr<BulletObj>& bullet : OwnBullets(caster, {}, "CircleFollow")) {
    if (!bullet || ParamsOf(bullet).GetI("morve_arrived") != 1) continue;
    const Fp2 aim = Center(target);
    const Ref<ParamSet> aimed = MakeParams({{"targetPos", aim},
                                            {"target", Ptr<Object>(target)},
                                            {"dir", MathFp::normalizesafe(aim - Center(bullet))},
                                            {"action", action}});
    // The delay counts the bullets sent, not those looked at. With an offset of 0.2 they leave
    // after 0, 0.2 and 0.4, without gaps for those passed over.
    if (!AddBuff(bullet, {"morve_delay_activate_follow", timeOffset * sent, 1, caster, 1, aimed})) continue;
    // Without the tag the bullet no longer counts as circling, and a later call cannot send it
    // again.
    bullet->TagMgr->RemoveTag("CircleFollow");
    ++sent;
  }
}

void AddGuestsMorveAttacks(ScriptKinds& k) {
  ActorFuncs& f = k["morve"].functions;
  f["RaycastCreateBullet"] = ShootRay;
  f("CreateBullet_morve", "bullet $bullet_id") = PlaceBullet;
  f("ScanTargetAndCreateBulletShoot_MustCreate", "bullet $bullet_id") = ShootNearest;
  f["ScanTargetAndCreateHitBox_MustCreate"] = StrikeNearest;
  f("CreateBulletsAddingSize", "bullet $bullet_id") = GrowAlongGround;
  f("CreateFireRoad", "buff 3003_zudang, bullet 10380101") = BurnRoad;
  f("dropEndAndCreateBullet", "bullet 10380101") = [](ActorCall& c) {
    const Fp slowest = c.p.GetFp("speedy", -1);
    const std::string action = c.p.GetS("act");
    // Falling speeds are negative: with the default of -1, a fall at -3 shoots and one at -0.5
    // does not.
    if (!c.root || c.root->ActorPosition->m_LastFlyingVelocity.y >= slowest) return;
    Shoot(c.root, {morveBullet, action, c.root->PositionFp(), {c.actor->DirFp(), 0}, 1, LastSkill(c.root)});
  };
  f["ScanBulletAndSetTrackOffset"] = OffsetTracking;
}

}  // namespace zarn
