/*
 * Fires the bullets of the "rm" kind and of its teacher kind, and handles a dive out of a dash and
 * a timed buff for a lent bullet. Scripts call these functions by the names AddHeroesRm registers,
 * passing ids, offsets and trigger keys as parameters. Shots from beside the actor go through
 * RmShot: it is built from the parameters, adjusted by triggers, then sent. The other shots scan
 * for a foe or draw a random spot first, and the marked shots depend on a buff that foes must
 * already carry.
 */
#include "app/battle/action/action_mgr.h"
#include "app/battle/actor/actor_attr_mgr.h"
#include "app/battle/actor/actor_define.h"
#include "app/battle/actor/actor_util.h"
#include "app/battle/core/battle_utils.h"
#include "app/battle/player/actor_target_mgr.h"
#include "app/battle/player/i_input.h"
#include "app/battle/player/player_skill.h"
#include "app/battle/player/player_skill_mgr.h"
#include "app/scripts/actors/heroes/hero_tools.h"
#include "app/scripts/actors/themes.h"
#include "app/scripts/runtime/buffs.h"
#include "app/scripts/runtime/effects.h"
#include "app/scripts/runtime/kind_steps.h"
#include "app/scripts/runtime/places.h"
#include "app/scripts/runtime/scans.h"
#include "app/scripts/runtime/triggers.h"

namespace zarn {
namespace {

constexpr int skillMp = static_cast<int>(PlayerSkillGroup::Skill1);
constexpr Corners nobodysBox{2, -2, 6, 4};  // so nobody is found unless the parameters say where

// The parameter is divided by ten and cut to a whole number before the lookup, so 57263 asks for
// trigger 5726.
TriggerRef TriggerIn(const ActorCall& c, const char* key) {
  return Trigger(c.root, static_cast<int32_t>(c.p.GetFp(key) / 10));
}

// A need of zero or less is no need at all. Nothing is spent here: the change comes from mpchange
// in Send, so a shot may require more MP than it takes.
bool LacksMp(const ActorCall& c) {
  const Fp needed = c.p.GetFp("mpcheck");
  return needed > Fp::Zero && c.root->Attr->GetMP(skillMp) < needed;
}

// ---- From a point beside the actor

struct RmShot {
  BulletSpawn bullet;
  Fp scale, mp;
  std::string tag;
  bool isSafe;

  // Reads all parameters at once, so that callers only adjust the fields before Send. The position
  // is already global and the direction's x already turned by the actor's facing; neither may be
  // mirrored again.
  explicit RmShot(const ActorCall& c)
      : bullet{c.p.GetI("bullet_id"),
               c.p.GetS("bullet_action"),
               c.actor->TransformPointToGlobal({c.p.GetFp("pos_x"), c.p.GetFp("pos_y")}),
               {c.p.GetFp("dir_x") * c.actor->DirFp(), c.p.GetFp("dir_y")},
               c.p.GetFp("damage", 1),
               LastSkill(c.root)},
        scale(c.p.GetFp("scale", 1)),
        mp(c.p.GetFp("mpchange")),
        tag(c.p.GetS("tag")),
        isSafe(c.p.GetB("safe_pos", true)) {}

  // Damage is replaced, not multiplied, while the size builds up. When two passives are applied in
  // turn, the later one therefore decides the damage and both count for the size.
  void Strengthen(const TriggerRef& passive) {
    if (!passive) return;
    bullet.damage = passive.v(0);
    Enlarge(passive);
  }
  void Enlarge(const TriggerRef& passive) {
    // A second value of zero means the trigger has no say in the size; multiplying by it would
    // shrink the bullet to nothing.
    if (passive.v(1) > Fp::Zero) scale *= passive.v(1);
  }
  void Send(const ActorCall& c) {
    if (isSafe) {  // not inside a wall
      bullet.pos =
          ActorUtil::CalculateSafeChangePos(c.actor->PositionFp(), *bullet.pos, ChangePosScanMode::RayCast, Fp::Point2, 0,
                                            ActorDefine::CollisionFilterToLayerMask(CollisionFilter::Solid));
    }
    // Scale and tag belong to the spawned bullet, so they can be set only after Shoot has returned
    // one.
    if (const Ptr<BulletObj> sent = Shoot(c.actor, bullet)) {
      sent->SetScale(scale);
      if (!tag.empty()) AddTag(sent, tag);
    }
    // Applies whether or not a bullet came back. A negative mpchange is a cost, a positive one a
    // gain.
    if (mp != Fp::Zero) c.root->Attr->ChangeMPBy(mp, skillMp);
  }
};

// Fires a limited number of times per actor. The count lives in the actor's own parameters under
// limitKey, so calls that use the same key on the same actor share one count.
void ShootWithLimit(ActorCall& c) {
  RmShot shot(c);
  const Fp limit = c.p.GetFp("limit", 999);
  const std::string key = c.p.GetS("limitKey", "Limit_Times");
  const TriggerRef doubled = TriggerIn(c, "trigger_double"), scaled = TriggerIn(c, "trigger_scale");
  if (LacksMp(c)) return;
  // A limit of 999 or more means no limit, and then no count is kept. With a limit of 3, the
  // counts 0, 1 and 2 pass and the fourth call returns. The MP check comes earlier so that a call
  // refused for lack of MP uses up no turn.
  if (limit < 999) {
    const int count = ParamsOf(c.actor).GetI(key);
    if (count >= limit) return;
    ParamsOf(c.actor).Set(key, count + 1);
  }
  // Naming trigger_double makes it a condition here: without that trigger there is no shot.
  // trigger_scale matters only inside this branch, where it multiplies what trigger_double has
  // set.
  if (c.p.Has("trigger_double")) {
    if (!doubled) return;
    shot.bullet.damage = doubled.v(0);
    if (scaled) {
      shot.scale *= scaled.v(1);
      shot.bullet.damage *= scaled.v(0);
    }
  }
  shot.Send(c);
}

// Unlike in ShootWithLimit, the triggers are optional extras here: the shot goes out without them,
// in its plain form.
void ShootByTriggers(ActorCall& c) {
  RmShot shot(c);
  const std::string better = c.p.GetS("bullet_action_new", shot.bullet.action);
  // A key that was not passed gives an empty reference, which the steps below take as "not held",
  // instead of a lookup with a default number.
  const auto given = [&](const char* key) { return c.p.Has(key) ? TriggerIn(c, key) : TriggerRef(); };
  const TriggerRef changed = given("trigger"), doubled = given("trigger_double"), scaled = given("trigger_scale");
  if (LacksMp(c)) return;
  if (changed) shot.bullet.action = better;
  shot.Strengthen(changed);
  // Follows the first passive on purpose of order: with values (1.5, 1.2) there and (2, 1.5) here,
  // damage ends at 2 and the scale at 1.8 times the parameter's.
  shot.Strengthen(doubled);
  if (scaled) {
    shot.bullet.damage *= scaled.v(0);
    shot.Enlarge(scaled);
  }
  shot.Send(c);
}

// ---- At somebody

void ShootNearest(ActorCall& c) {
  // With a foe in the box, the bullet starts at the foe, not at the actor. With none, the same
  // bullet id is fired from ahead of the root with the notarget action and offsets.
  const int id = c.p.GetI("bullet_id");
  const Fp damage = c.p.GetFp("damage", 1);
  const std::string action = c.p.GetS("bullet_action"), alone = c.p.GetS("notarget_action");
  const std::string other = c.p.GetS("notarget_bullet_action");
  // Mirrors x with the root's facing and leaves y alone: facing -1 turns an offset of (2, 1) into
  // (-2, 1).
  const Fp2 side{c.root->DirFp(), 1};
  const Fp2 offset{c.p.GetFp("off_x"), c.p.GetFp("off_y")}, way{c.p.GetFp("dir_x", 1), c.p.GetFp("dir_y")};
  const Fp2 otherOffset{c.p.GetFp("notarget_off_x"), c.p.GetFp("notarget_off_y")};
  const Fp2 otherWay{c.p.GetFp("notarget_dir_x", 1), c.p.GetFp("notarget_dir_y")};
  const bool aims = c.p.GetB("set_target");
  if (const Ptr<ActorBase> foe = ScanOne(c.actor, {CornerBox(c.p, nobodysBox), ActorTargetSort::Nearest})) {
    if (aims) c.root->TargetMgr->SetTarget(foe);
    // The start point is the foe's position rather than its hit center, so these three ids get an
    // extra 1.5 of height.
    const bool isHigh = foe->BaseID() >= 352601 && foe->BaseID() <= 352603;
    const Fp2 at = foe->PositionFp() + Fp2{0, isHigh ? 1.5_fp : Fp::Zero};
    Shoot(c.actor, {id, action, at + side * offset, side * way, damage, LastSkill(c.root)});
    return;
  }
  // The change of action and the spare shot are independent; parameters may ask for either, both
  // or neither.
  if (!alone.empty()) c.root->ActionMgr->ChangeAction(alone);
  if (other.empty()) return;
  Shoot(c.actor, {id, other, Ahead(c.root, otherOffset), Fp2{c.root->DirFp(), 1} * otherWay, damage, LastSkill(c.root)});
}

PerBattle<bool> aimsAtBodies;  // from the first call on that wants it

void ShootHoming(ActorCall& c) {
  // A scan_type that has no match becomes -1, which further down means no scan and no bullet. A
  // missing one counts as Nearest.
  const auto unknown = static_cast<ActorTargetSort>(-1);
  Scan scan{CornerBox(c.p, nobodysBox), Named(c.p.GetS("scan_type", "Nearest"), unknown), ActorTargetFactionFilter::enemy,
            Vulnerable()};
  const Fp2 from = Ahead(c.actor, {c.p.GetFp("off_x"), c.p.GetFp("off_y")});
  const Fp damage = c.p.GetFp("damage", 1);
  const BulletSpawn bullet{c.p.GetI("bullet_id"), c.p.GetS("bullet_action"), from, {}, damage, LastSkill(c.root)};
  if (c.p.GetS("scan_part_type") == "behitbox") *aimsAtBodies = true;
  // The flag is shared by all callers, so a call without "behitbox" also takes this path once
  // another has set it. Solid then drops out of the collision check and the full hitbox is the
  // area looked at.
  scan.filter.CollisionCheck = *aimsAtBodies ? CollisionFilter::AirWall : CollisionFilter::Solid | CollisionFilter::AirWall;
  if (*aimsAtBodies) scan.filter.TargetAreaCheck = ActorTargetAreaCheck::HitboxFull;
  const Ptr<ActorBase> foe = scan.sort != unknown ? ScanOne(c.actor, scan) : nullptr;
  if (!foe) return;
  BulletSpawn aimed = bullet;
  // Measured from the bullet's own start rather than from the actor, so that the offset does not
  // turn the aim aside.
  aimed.dir = HitCenter(foe) - from;
  if (const Ptr<BulletObj> sent = Shoot(c.actor, aimed)) sent->TargetMgr->SetTarget(foe);
}

void ShootAnywhere(ActorCall& c) {
  const Fp dir = c.actor->DirFp(), scale = c.p.GetFp("scale", 1);
  const Fp wide = dir * c.p.GetFp("off_rx"), high = c.p.GetFp("off_ry");
  const Fp2 way{dir * c.p.GetFp("dir_x", 1), c.p.GetFp("dir_y")};
  const Fp damage = c.p.GetFp("damage", 1);
  BulletSpawn bullet{c.p.GetI("bullet_id"), c.p.GetS("bullet_action"), {}, way, damage, LastSkill(c.root)};
  // Moves a draw between 0 and 1 to between -1 and 1, so off_rx and off_ry are half widths: off_rx
  // 3 spreads x from -3 to 3 around the actor.
  const Fp x = wide * (BattleUtils::Random01() - Fp::Point5) * 2;
  const Fp y = high * (BattleUtils::Random01() - Fp::Point5) * 2;
  bullet.pos = c.actor->PositionFp() + Fp2{x, y};
  const Ptr<BulletObj> sent = Shoot(c.actor, bullet);
  if (!sent) return;
  const char* effects[] = {"Role/Rm/rm_skillZ_03", "Role/Rm/rm_skillZ_03a", "Role/Rm/rm_skillZ_03b"};
  // A draw of 0.5 gives 1.5 and so the second effect. A draw of exactly 1 would give 3, past the
  // end of the array, hence the cap at 2.
  const int drawn = static_cast<int32_t>(BattleUtils::Random01() * 3);
  PlayEffect(sent, effects[std::min(drawn, 2)]);
  sent->SetScale(scale);
}

// ---- At those whom its dash has marked

constexpr const char* dashMark = "rm_skill_DashHit";

// The edges are passed as parameter names so that one call can mix the sides of two boxes. Only
// actors carrying the dash mark are found.
Scan Marked(const ActorCall& c, const char* x1, const char* x2, const char* y1, const char* y2, Corners missing) {
  Scan scan;
  const Fp left = c.p.GetFp(x1, missing.x1), right = c.p.GetFp(x2, missing.x2);
  scan.range.SetMinMax(left, c.p.GetFp(y1, missing.y1), right, c.p.GetFp(y2, missing.y2));
  scan.filter.ReqBuff = dashMark;
  return scan;
}

void ShootMarked(ActorCall& c) {
  const Scan behind = Marked(c, "x1", "x2", "y1", "y2", {-7, 0, -2, 2});
  const Scan ahead = Marked(c, "x3", "x4", "y3", "y4", {0, 3, -2, 2});
  // Reaches from the outer edge of the box behind to the outer edge of the one ahead, by default
  // from -7 to 3.
  Scan around = Marked(c, "x1", "x4", "y1", "y4", {-7, 3, -2, 2});
  around.sort = ActorTargetSort::Farest;
  // This scan is run from the first target, not from the hero, so "ally" means that target's own
  // side.
  around.faction = ActorTargetFactionFilter::ally;
  const Fp damage = c.p.GetFp("damage", 1);
  const BulletSpawn bullet{c.p.GetI("bullet_id"), c.p.GetS("bullet_action"), {}, {}, damage, LastSkill(c.root)};
  // Hands the bullet its mark count and its target after the spawn, and reports whether there was
  // a bullet at all.
  const auto shoot = [&](const Ptr<ActorBase>& foe, const Any& count) {
    BulletSpawn one = bullet;
    one.pos = Center(foe);
    const Ptr<BulletObj> sent = Shoot(c.actor, one);
    if (!sent) return false;
    ParamsOf(sent).Set("count", count);
    sent->TargetMgr->SetTarget(foe);
    return true;
  };
  // Both the bar to beat and the least count the first bullet carries. Foes with 2 and 4 marks
  // leave the first one found as target and a count of 5; foes with 6 and 8 give the second one
  // and 8.
  Fp most = c.p.GetFp("min_stack", 5);
  Ptr<PlayerObj> best;
  const auto& found = ScanAll(c.actor, behind);
  // The box ahead is scanned only when nobody marked is behind.
  for (const auto& actor : found.empty() ? ScanAll(c.actor, ahead) : found) {
    const Ptr<PlayerObj> foe = AsPlayer(actor);
    const int count = BuffStack(foe, dashMark);
    if (count > most) {
      most = count;
      best = foe;
    } else if (!best) best = foe;
  }
  if (!best || !shoot(best, most) || !Trigger(c.root, 5726)) return;
  // The second bullet carries its target's real mark count, without the minimum used for the
  // first.
  if (const Ptr<ActorBase> other = ScanOne(best, around)) shoot(other, BuffStack(other, dashMark));
}

// ---- Others

bool DiveFromDash(ActorCall& c) {
  // Each refusal returns true; only a dive that is tried returns what SwitchSkill reports.
  if (FindBuff(c.actor, "rm_skill_times") || !Trigger(c.player, 1247)) return true;
  // The stick must point clearly down, below -0.7. A unit diagonal, with y near -0.707, just
  // passes.
  if (c.actor->Input->GetMoveDirSimple().y >= -(Fp::Point2 + Fp::Point5)) return true;
  const Ref<PlayerSkill> skill = c.player->SkillMgr->FindSkillByActionName(c.actor->ActionMgr->CurrentActionName());
  if (!skill || skill->SkillType() != static_cast<int32_t>(PlayerSkillGroup::Dash)) return true;
  // The dive replaces a dash but is started in the Skill1 group; a height above 0.3 picks the air
  // form.
  return SwitchSkill(c.player, Height(c.actor) > Fp::Point3 ? "skillDashAir" : "skillDash", PlayerSkillGroup::Skill1);
}

void TimeLentBullet(ActorCall& c) {
  const Ptr<PlayerSkill> skill = c.root->LastSkill();
  if (!skill) return;
  const Fp dur = skill->AttrValue(0), speed = skill->AttrValue(1);
  AddBuff(c.actor, {"teacherSkill_time", dur, 1, c.root});
  // Turns a speed factor into a strength relative to 1: 0.5 gives 1, and 2 gives -0.5. Zero is
  // skipped because it cannot be divided by.
  if (speed != Fp::Zero) AddBuff(c.actor, {"1204", dur, Fp::One / speed - Fp::One, c.root});
}

}  // namespace

void AddHeroesRm(ScriptKinds& k) {
  k["rm"] = {.trace = {.map = 3254, .born = 3252, .gone = 3253}, .born = {HeroBirth}, .gone = {ClearToKept}};
  ActorFuncs& f = k["rm"].functions;
  f["NoTargetAction"] = ActWhenAlone;
  f["CreateBullet_rm"] = ShootWithLimit;
  f("CreateBulletIfTriggerChange", "bullet $bullet_id") = ShootByTriggers;
  f("attackD1Bullet", "bullet $bullet_id") = ShootNearest;
  f("ScanTargetAndCreateBullet", "bullet $bullet_id") = ShootHoming;
  f("RandomPosCreateBullet", "bullet $bullet_id") = ShootAnywhere;
  f["CheckDashAndDown"] = DiveFromDash;
  f("ScanTargetWithBuffAndCreateBullets", "bullet $bullet_id") = ShootMarked;

  k["rmbullet1"] = {.trace = {.map = 3256}, .next = "rm", .unknown = true};

  k["teacher_rmbullet"] = {.trace = {.map = 3287}};
  // The same function serves "rm" above, so a change to ShootAnywhere reaches both kinds.
  k["teacher_rmbullet"].functions("RandomPosCreateBullet", "bullet $bullet_id") = ShootAnywhere;
  k["teacher_rmbullet"].functions("AddBuff_teacher_rm", "buff 1204, buff teacherSkill_time") = TimeLentBullet;
}

}  // namespace zarn
