/*
 * Drives the bullets of a hero: wind that moves fighters, bullets, pumps, frogs and bats, and
 * single bullets that strike or lie in wait. The wind's direction is the direction of the bullet
 * that calls. Bats carry a marked place in their parameters: their start writes it, the wind
 * shifts it, and a repeated check leads them back to it. Pumps and bats are scattered over the
 * view in portions, from one layout of points that the script keeps between calls.
 */
#include "app/battle/action/action_mgr.h"
#include "app/battle/actor/actor_attr_mgr.h"
#include "app/battle/actor/actor_position.h"
#include "app/battle/actor/actor_tag_mgr.h"
#include "app/battle/actor/bullet_mgr.h"
#include "app/battle/buff/buff_mgr.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/hits/battle_damage.h"
#include "app/battle/player/actor_target_mgr.h"
#include "app/scripts/actors/heroes/rc.h"
#include "app/scripts/actors/themes.h"
#include "app/scripts/runtime/buffs.h"
#include "app/scripts/runtime/motions.h"
#include "app/scripts/runtime/places.h"
#include "app/scripts/runtime/scans.h"
#include "app/scripts/runtime/timing.h"
#include "app/scripts/runtime/triggers.h"
#include "config/xlsx_fixed_point/skill_damage.h"

namespace zarn {
namespace {

// ---- Wind

Fp2 WindOf(const ActorCall& c) { return c.actor->AsBullet()->GetDir2(); }

// The way is in world directions and is covered within the given time, so a longer way means a
// faster push, not a longer one.
void BlowAway(const Ptr<ActorBase>& actor, Fp2 way, Fp dur) {
  AddMotionData motion;
  motion.MotionType = AddMotionType::Ease;
  motion.EaseMode = MotionEaseMode::EaseInOut;
  motion.IsGlobalDelta = true;
  motion.CanInterrupt = false;
  motion.DeltaX = way.x;
  motion.DeltaY = way.y;
  motion.DurationEx = dur;
  motion.Tag = "rcwind";
  StartMotion(actor, motion);
}

// Fighters who resist being moved are skipped entirely, without the tag buff. For the rest the
// wind is scaled by their buffs, reduced on the ground, and applied for one second.
void BlowAtFighter(const ActorCall& c, const Ptr<ActorBase>& fighter, Fp2 wind, Fp push) {
  if (fighter->Attr->GetResistance(ActorAttrResistance::FixPosition)) return;
  if (fighter->BuffMgr) {
    const PlayerBuffAttr& attr = fighter->BuffMgr->BuffAttr;
    // With an added ratio of .2 and a WindResistR of .5, the factor is 1.2 * .5 = .6. A
    // WindResistR of 0 stops the push altogether.
    wind = wind * ((Fp2{1, 1} + attr.HitFlySpeedRatioAdd) * attr.WindResistR);
  }
  Fp2 way = wind * Fp2(push);
  const bool lies = fighter->ActionMgr->CurrentActionType() == ActionType::PassiveLie;
  // Whoever stands or lies is only pushed along the ground, at half strength, unless rc_wind_fly
  // lets the wind lift them: {4, 6} becomes {2, 0}.
  if ((!fighter->ActorPosition->IsOffGround || lies) && !FindBuff(fighter, "rc_wind_fly")) {
    way = {way.x * Fp::Point5, 0};
  }
  BlowAway(fighter, way, 1);
  AddBuff(fighter, {"wind_hit_tag", 9, .5_fp, RootOf(c.actor)});
  const std::string action = fighter->ActionMgr->CurrentActionName();
  const bool dives = action == "jump_drop_loop" || action == "jump_drop_drop";
  // Actor 100401 with passive 6416 gets a short dodge when the wind catches it in a dive.
  if (fighter->BaseID() == 100401 && dives && Trigger(AsPlayer(fighter), 6416)) {
    AddBuff(fighter, {"dodge(no_eff)", 1, 1, fighter});
  }
}

// Bullets of the player faction are moved freely, others only if their owner is tagged "Throw".
void BlowAtBullet(const Ptr<BulletObj>& bullet, Fp2 wind, Fp push) {
  const Ptr<ActorBase> owner = RootOf(bullet);
  const bool isFriendly = owner && owner->Faction == static_cast<int32_t>(ActorFaction::Player);
  // Bats are left out because FlyBats moves them and shifts their marked place too; a push from
  // here would move them without their mark.
  if (bullet->Attr->GetResistance(ActorAttrResistance::FixPosition) || HasTag(bullet, "rc_bats")) return;
  if (!isFriendly && !HasTag(owner, "Throw")) return;
  if (bullet->BuffMgr) {
    // Unlike for fighters, the two values are added here: 1 and .2 make 1.2.
    wind = wind * (bullet->BuffMgr->BuffAttr.WindResistR + bullet->BuffMgr->BuffAttr.HitFlySpeedRatioAdd);
  }
  BlowAway(bullet, wind * Fp2(push), .5_fp);
}

// Fighters and bullets need separate scans, but both use the same box and the same unscaled wind;
// each target's own buffs are applied later.
void BlowAtAll(ActorCall& c) {
  const Fp2 wind = WindOf(c);
  const Fp push = c.p.GetFp("push");
  const Scan all{CornerBox(c.p), ActorTargetSort::Default, ActorTargetFactionFilter::all};
  for (const auto& fighter : ScanAll(c.actor, all)) BlowAtFighter(c, fighter, wind, push);
  for (const auto& bullet : ScanBullets(c.actor, all)) BlowAtBullet(bullet, wind, push);
}

// ---- What flies in the wind: pumps, frogs, bats

void SendPumps(ActorCall& c) {
  const Fp2 way = WindOf(c);
  const bool isAside = MathFp::abs(way.x) > .5_fp, isUpright = MathFp::abs(way.x) < .5_fp;
  const char* action = "pump_6";
  if (way.y > .5_fp && (isAside || isUpright)) action = isAside ? "pump_9" : "pump_8";
  if (way.y < -.5_fp && (isAside || isUpright)) action = isAside ? "pump_3" : "pump_2";
  for (const auto& pump : OwnBullets(c.root, "rcbulletF", "rc_pump")) {
    // Both steps release the pump from the arc above the hero: the motion that tracks the hero
    // goes, and without tag 6434 ArrangePumps no longer counts it.
    pump->MotionMgr->Clear();
    pump->TagMgr->RemoveTag("6434");
    pump->ActionMgr->ChangeAction(action);
    pump->ChangeDir2(way);
  }
}

void TurnFrogsAway(ActorCall& c) {
  // The parameter is expected to be strongly negative: -24 gives 12 - 9 = 3, which also makes the
  // search box 4 wide.
  const Fp speed = -ParamsOf(c.actor).GetFp("speed") / 2 - 9;
  Scan scan{Box(Fp::One + speed, 1), ActorTargetSort::Default, ActorTargetFactionFilter::ally};
  scan.filter.ReqPlTag = "rc_frog";
  for (const auto& frog : ScanAll(c.root, scan)) {
    const std::string action = frog->ActionMgr->CurrentActionName();
    if (action == "jump" || action == "jum_drop") continue;
    // Frogs to the left of the hero look left, the others right, so each faces away.
    frog->SetDirFp(c.root->PositionFp().x > frog->PositionFp().x ? -1 : 1);
    AddBuff(frog, {"frogfly", .5_fp, speed, c.root});
  }
}

// Level wind drives a frog back to whom it has left behind.
void BlowBackToTarget(const ActorCall& c, const Ptr<ActorBase>& frog, Fp wind) {
  const Ptr<PlayerObj> target = AsPlayer(frog->TargetMgr->GetDefaultTarget());
  // The product is negative only if the wind carries the frog away from its target: target at 2,
  // frog at 5 and wind 1 give -3, so it acts. With the target downwind or exactly level, nothing
  // happens.
  if (!target || (target->PositionFp().x - frog->PositionFp().x) * wind >= Fp::Zero) return;
  AddBuff(frog, {"wind_resist_X", .5_fp, 0, c.root});
  // Drops a push that the wind has already started; the buff above doesn't end a running motion.
  frog->MotionMgr->Clear();
  AddBuff(frog, {"frog_speedup", 1, 2, c.root});
}

void FlyFrogs(ActorCall& c) {
  const Fp2 way = WindOf(c);
  // Slanted means exactly as much sideways as up or down.
  const bool canGlide = HasAll(c.root, {6438, 6433}), isSlanted = MathFp::abs(way.x) == MathFp::abs(way.y);
  const std::string side = isSlanted ? way.x > Fp::Zero ? "right" : "left" : "";
  // Slanted wind adds a side to the name: {.7, -.7} gives fly_rightdownwind, while {0, 1} gives
  // fly_upwind.
  const std::string action = "fly_" + side + (way.y > Fp::Zero ? "upwind" : "downwind");
  for (const auto& frog : ScanAll(c.root, {Box(99, 99), ActorTargetSort::Default, ActorTargetFactionFilter::ally})) {
    if (!HasTag(frog, "rc_frog")) continue;
    if (way.y == Fp::Zero) BlowBackToTarget(c, frog, way.x);
    if (!canGlide || way.y == Fp::Zero) continue;
    if (isSlanted) frog->SetDirFp(way.x > Fp::Zero ? 1 : -1);
    if (way.y < Fp::Zero && Height(frog) < .1_fp) return;
    frog->ActionMgr->ChangeAction(action);
  }
}

// KeepBat reads these two parameters as the bat's home, so whoever moves a bat on purpose must
// write them.
void MarkPlace(const Ptr<ActorBase>& bat, Fp2 place) {
  ParamsOf(bat).Set("MarkPos_x", place.x);
  ParamsOf(bat).Set("MarkPos_y", place.y);
}

// Each bat goes 5 times the wind's direction plus an offset of its own, which keeps a swarm from
// moving as one block.
void FlyBats(ActorCall& c) {
  const Fp2 way = WindOf(c) * Fp2(5);
  const auto bullets = BattleBase::Cur->BulletMgr->BulletList;
  for (const auto& bat : bullets) {
    if (!HasTag(bat, "rc_bats")) continue;
    const Fp2 from = bat->PositionFp();
    const Fp2 own = way + Fp2{ParamsOf(bat).GetFp("Offset_x"), ParamsOf(bat).GetFp("Offset_y")};
    BlowAway(bat, own, .5_fp);
    // The mark is where the push will end, not where the bat is now; otherwise KeepBat would pull
    // it back against the wind.
    MarkPlace(bat, from + own);
  }
}

// Marks the starting place, so KeepBat has a home to measure from before any wind has blown.
void StartBat(ActorCall& c) {
  for (const char* buff : {"3003", "3006", "rc_bat_repeathit"}) AddBuff(c.actor, {buff, 999, 1, c.actor});
  MarkPlace(c.actor, c.actor->PositionFp());
}

// It dissolves in time, waits at its place, and comes back there when a target has led it too far.
bool KeepBat(ActorCall& c) {
  // A bat lives 5, or 15 with passive 6425. This goes before all else, so a bat on a chase
  // dissolves too.
  if (c.root && c.actor->Time >= (Trigger(c.root, 6425) ? 15 : 5)) {
    c.actor->ActionMgr->ChangeAction("bats_dis");
    return false;
  }
  const Fp2 mark{ParamsOf(c.actor).GetFp("MarkPos_x"), ParamsOf(c.actor).GetFp("MarkPos_y")};
  const Fp2 way = mark - c.actor->PositionFp();
  // The larger of the two axes, not the straight line: {3, 1} counts as 3.
  const Fp distance = MathFp::maxabscomponent(way);
  const bool hasTarget = static_cast<bool>(c.actor->TargetMgr->GetDefaultTarget());
  if (!hasTarget && distance < .2_fp) {
    // At home without a target, the same action is started over, and so the bat waits.
    c.actor->ActionMgr->ChangeAction(c.actor->ActionMgr->CurrentActionName());
    return false;
  }
  // A chase may go on up to 4.5 from the mark. Beyond that the target is forgotten, since the bat
  // would otherwise go on following it.
  if (hasTarget && distance <= 4.5_fp) return true;
  c.actor->TargetMgr->ClearAll();
  c.actor->MotionMgr->Clear();
  // Time grows with the distance, so the way back has an even pace: 5 away takes 1, and 2.5 takes
  // .5.
  StartMotion(c.actor, {AddMotionType::Ease, way, distance / 5, true});
  return true;
}

// ---- Single bullets

Fp RatioOf(SkillDamageFixedPointWrap& row) { return row.DamageRatio().at(0) / BattleDamage::HitTimesOf(row); }

// One hit of the wind is worth as much as one of the storm.
void TakeOverStorm(ActorCall& c) {
  const auto storms = OwnBullets(c.root, "", "Tempest");
  if (storms.empty()) return;
  const Ptr<BulletObj> self = c.actor->AsBullet(), storm = storms.front();
  // Taken over even if the table lacks one of the rows; in that case only DamageScale keeps its
  // old value.
  self->Ssss = storm->Ssss;
  Ref<SkillDamageFixedPointWrap> ofStorm, ofWind;
  const auto& table = XlsxFixedPoint::Xlsx::SkillDamageFixedPoint();
  if (!table.TryGet(10040101, "Tempest", ofStorm) || !table.TryGet(10040101, "wind_Atk", ofWind)) return;
  // If the storm deals 300 in 3 hits and the wind 50 in one, the wind's scale is the storm's times
  // 100 / 50 = 2.
  self->DamageScale = storm->DamageScale * RatioOf(*ofStorm) / RatioOf(*ofWind);
}

// Returns true while nobody is within the small box. The target is set before the action changes,
// so the opened tomb already has it when that action begins.
bool OpenTomb(ActorCall& c) {
  Scan scan{Box(.4_fp, .5_fp)};
  scan.filter.TargetAreaCheck = ActorTargetAreaCheck::HitboxFull;
  const Ptr<ActorBase> foe = ScanOne(c.actor, scan);
  if (!foe) return true;
  c.actor->TargetMgr->SetTarget(foe);
  c.actor->ActionMgr->ChangeAction("tomb_stay_open");
  return false;
}

void StrikeNearest(ActorCall& c) {
  const Ptr<ActorBase> foe =
      ScanOne(c.actor, {.range = Box(10, 6), .sort = ActorTargetSort::Nearest, .filter = Vulnerable()});
  if (!foe) return;
  // The strike lands on the ground below the foe, even if the foe is in the air.
  const Fp2 under = foe->PositionFp() - Fp2{0, Height(foe)};
  Shoot(c.actor, {10040101, "lightning_rodAhit", under, Fp2{1, 0}, 1, LastSkill(c.root)});
}

// ---- Five with each repetition, all over the view

struct Swarm {
  int rows;
  Fp bottom, top, space;  // free margins; between two
  int id;
  const char *action, *tag;
};

// The first firing lays out a grid of 6 columns and shuffles it; each firing then uses the next 5
// points. Four rows give 24 points, so the fifth firing gets only the last 4 and later ones none.
// Five rows give 30, enough for six full firings.
void Scatter(ActorCall& c, const Swarm& swarm) {
  constexpr int columns = 6, perCall = 5;
  const Ptr<BulletObj> self = c.actor->AsBullet();
  if (!self) return;
  const int firing = FiringIndex(c);
  const RectFp view = View(self);
  // Kept in the script and not in this call, because later firings must continue with the same
  // shuffled points.
  Ref<ActionVirtualPointList>& laidOut = c.As<ActorJs_rcbullet>()->RandPoints;
  if (!laidOut) laidOut = MakeRef<ActionVirtualPointList>();
  const Ref<ActionVirtualPointList> points = laidOut;
  if (firing == 0) {
    points->Allocate(columns * swarm.rows);
    points->PosGrid(view.xMin() + 1, view.xMax() - 1, view.yMin() + swarm.bottom, view.yMax() - swarm.top, columns,
                    swarm.rows);
    // The order matters: noise breaks up the grid, relaxing then restores some distance between
    // points that came too close, and shuffling spreads each portion over the whole view.
    points->PosNoiseAdd(swarm.space * Fp::Point5, swarm.space * Fp::Point5);
    points->PosRelax(swarm.space, Fp::Point5, 2);
    points->Shuffle();
  }
  const BulletSpawn one{swarm.id, swarm.action, {}, self->GetDir2(), 1, SkillOf(c.root, "attack1")};
  for (int i = perCall * firing; i < std::min(points->Count(), perCall * (firing + 1)); ++i) {
    BulletSpawn bullet = one;
    bullet.pos = points->GetPos(i);
    // The tags are how the wind finds them later: SendPumps looks for rc_pump, FlyBats for
    // rc_bats.
    AddTag(Shoot(c.root, bullet), swarm.tag);
  }
}

}  // namespace

void AddHeroesRcBullets(ScriptKinds& k) {
  k["rcbulletF"] = {.trace = {.map = 3239}, .next = "rc", .unknown = true};
  k["rcbullet"] = {.trace = {.map = 3237}, .next = "rc", .unknown = true};
  ActorFuncs& f = k["rcbullet"].functions;
  f("PushMonsterAndBullet", "buff dodge(no_eff)") = BlowAtAll;
  f["ScanPumpsAndChangeAction"] = SendPumps;
  f["frog_attackCheck"] = [](ActorCall&) {};
  f["BulletMakeFrogFly"] = TurnFrogsAway;
  f["MakeFrogFly"] = FlyFrogs;
  f["MakeBatsFly"] = FlyBats;
  f["CopyTempestDamage"] = TakeOverStorm;
  f("Hit_UltraThunderHit_rc", "buff rc_64131_repeathit") = [](ActorCall& c) {
    // The buff that marks the target is given only while the hero has rc_64131_behit.
    if (FindBuff(c.root, "rc_64131_behit")) AddBuff(c.hit->Target, {"rc_64131_repeathit", 3, 1, c.root});
  };
  f["BatStartCommon"] = StartBat;
  f["BackToMarkPos"] = KeepBat;
  f["RcScanTargetAction"] = OpenTomb;
  f("rodScanCreateBullet", "bullet 10040101") = StrikeNearest;
  f("randomBulletInCameraBounds_Pump", "bullet $bullet_id") = [](ActorCall& c) {
    Scatter(c, {4, 3.5_fp, 1, 2, 10040102, "pump", "rc_pump"});
  };
  f("randomBulletInCameraBounds_Bat", "bullet $bullet_id") = [](ActorCall& c) {
    Scatter(c, {5, 2.5_fp, 2, 1.5_fp, 10040101, "bats", "rc_bats"});
  };
  f["AddBuffIfTeacherSkill"] = [](ActorCall& c) {
    const Ptr<PlayerObj> caster = AsPlayer(c.actor->Caster());
    // For borrowed skills only: the bullet gets buff 1304 with the caster's own duration and
    // strength. Bullets that go back to the hero "rc" are left out.
    if (!caster || RootOf(caster)->ActorName() == "rc") return;
    if (const Ptr<Buff> buff = FindBuff(caster, "1304")) AddBuff(c.actor, {"1304", buff->Duration(), buff->Strength()});
  };
}

}  // namespace zarn
