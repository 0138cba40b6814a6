/*
 * Registers the calls that shoot, move and link the bullets around the "leiji" kind. Each call
 * reads its parameters from c.p, looks up its enemy or its own bullets anew, and acts on them
 * through motions, buffs and effects; no list is kept between calls. Marker bullets serve two of
 * the calls: one moves the root actor to the first marker, the other links the markers in a row. A
 * new "leijibullet" may also take over the strength of a buff from its caster.
 */
#include "app/battle/action/action_mgr.h"
#include "app/battle/player/actor_target_mgr.h"
#include "app/scripts/actors/themes.h"
#include "app/scripts/runtime/actor_func_utils.h"
#include "app/scripts/runtime/buffs.h"
#include "app/scripts/runtime/effects.h"
#include "app/scripts/runtime/kind_steps.h"
#include "app/scripts/runtime/motions.h"
#include "app/scripts/runtime/places.h"
#include "app/scripts/runtime/scans.h"

namespace zarn {
namespace {

constexpr const char* linkEffect = "Monster/Leiji/leiji_attack5_E_02d";

BattleTargetScanRange Area(Fp x1, Fp x2, Fp y1, Fp y2) {
  BattleTargetScanRange range;
  range.SetMinMax(x1, y1, x2, y2);
  return range;
}

// Without an enemy in the box nothing is shot. The direction runs from the shifted starting point
// and not from the actor's own position, so an offset does not spoil the aim.
void ShootAtEnemy(ActorCall& c) {
  const int bullet = c.p.GetI("bullet_id");
  const std::string action = c.p.GetS("bullet_action"), order = c.p.GetS("scan_type", "Nearest");
  const Fp damage = c.p.GetFp("damage", 1);
  const Fp2 offset{c.p.GetFp("off_x"), c.p.GetFp("off_y")};
  // scan_type is matched by the enumerator's name, so an unknown one ends the call without a shot.
  const Enumerator* sort = TypeOf<ActorTargetSort>().FindEnumerator(order);
  if (sort == nullptr) return;
  const Ptr<ActorBase> enemy = ScanOne(c.actor, {CornerBox(c.p, {2, -2, 6, 4}), static_cast<ActorTargetSort>(sort->value)});
  if (!enemy) return;
  const Fp2 from = Ahead(c.actor, offset);
  const Ptr<BulletObj> shot = Shoot(c.actor, {bullet, action, from, enemy->PositionFp() - from, damage, LastSkill(c.root)});
  if (shot) shot->TargetMgr->SetTarget(enemy);
}

// New bullets take the place of the old ones and fly into a zigzag row around the boss.
void LineUpBullets(ActorCall& c) {
  const std::string group = c.p.GetS("BulletLogic"), tag = c.p.GetS("BulletTag"), action = c.p.GetS("bullet_action");
  const int id = c.p.GetI("bullet_id");
  const Fp2 offset{c.p.GetFp("pos_x"), c.p.GetFp("pos_y")}, way{c.p.GetFp("dir_x", 1), c.p.GetFp("dir_y")};
  const Fp face = c.actor->DirFp();
  // Counts the old bullets and so gives each new one its place: 0 to 3 lead to x -6, -2, 2, 6 and
  // y -1, 1, -1, 1 from the root actor. A fifth goes to x 10, so the row is centred for four.
  int index = 0;
  for (const auto& old : OwnBullets(c.root, group, tag)) {
    const Fp2 from = old->PositionFp() + Fp2(face * offset.x, offset.y);
    const Ptr<BulletObj> bullet = Shoot(c.root, {id, action, from, {face * way.x, way.y}, 1, LastSkill(c.root)});
    const Fp2 goal = c.root->PositionFp() + Fp2(4 * index - 6, index % 2 == 0 ? -1 : 1);
    const Fp2 move = goal - bullet->PositionFp();
    // The time is the distance over 5, so near and far bullets have the same mean speed: a way of
    // 10 takes 2.
    StartMotion(bullet, {.way = move, .dur = MathFp::length(move) / 5, .global = true, .interrupt = false});
    AddBuff(bullet, {"leiji_link", 99999, Fp::Point5, c.root});
    // Ended only now, since its position was needed to place the new bullet.
    old->OnActionChangeToDestroy();
    ++index;
  }
}

// Front and back are two mirrored areas: with the defaults they reach from 0.01 to 99 and from -99
// to -0.01, so they do not overlap. A scan_type other than Front, Back or All gives false.
bool IsEnemyThere(ActorCall& c) {
  const Fp x1 = c.p.GetFp("x1", .01_fp), x2 = c.p.GetFp("x2", 99), y1 = c.p.GetFp("y1", -Fp::Point5);
  const Fp y2 = c.p.GetFp("y2", 99);
  const auto faction = c.p.GetEnum("faction", ActorTargetFactionFilter::enemy);
  const std::string side = c.p.GetS("scan_type", "All");
  const auto isIn = [&](const BattleTargetScanRange& range) {
    return static_cast<bool>(ScanOne(c.actor, {range, ActorTargetSort::Default, faction}));
  };
  const bool isInFront = isIn(Area(x1, x2, y1, y2)), isBehind = isIn(Area(-x2, -x1, y1, y2));
  return (isInFront && (side == "Front" || side == "All")) || (isBehind && (side == "Back" || side == "All"));
}

// The caster matters: the flash asks for the markers of the root actor, the links for those of the
// calling actor itself.
List<Ptr<BulletObj>> Markers(const ActorCall& c, const Ptr<ActorBase>& caster) {
  return OwnBullets(caster, c.p.GetS("bullet_logic", "leijibullet"), c.p.GetS("bullet_tag", "kuangbao_shan_point"));
}

void FlashToMarker(ActorCall& c) {
  const Fp time = c.p.GetFp("dur", Fp::Point1);
  const List<Ptr<BulletObj>> markers = Markers(c, c.root);
  // Without a marker the root actor goes over to this action, and neither the motion nor the buff
  // starts.
  if (markers.empty()) {
    c.root->ActionMgr->ChangeAction("kuangbao_atk5");
    return;
  }
  const Fp2 way = At(markers.front(), ActorBindPos::Origin) - At(c.root, ActorBindPos::Origin);
  StartMotion(c.root, {.way = way, .dur = time, .global = true, .interrupt = false});
  // Given the same time as the motion, so the buff on the marker runs out as the root actor
  // arrives.
  AddBuff(markers.front(), {"leiji_shan_point_kill", time, 1, c.root});
}

// From the actor to the first marker, and from each to the next.
void LinkMarkers(ActorCall& c) {
  const std::string effect = c.p.GetS("effect", linkEffect);
  const Fp delay = c.p.GetFp("delay", Fp::Point1);
  const List<Ptr<BulletObj>> markers = Markers(c, c.actor);
  if (markers.empty()) return;
  const auto layer = static_cast<int32_t>(LayerHelper::ESortingLayer::MidEffectBack);
  const auto link = PlayEffect(c.actor, effect, {.layer = layer});
  if (link) {
    ActorFuncUtils::BindVFXLink(link, c.actor, ActorBindPos::Origin, {}, markers.front(), ActorBindPos::Origin, {}, 5);
  }
  // Each marker but the last gets a buff that carries the next marker and lasts one delay longer
  // than the one before: three markers and a delay of 0.1 give 0.1 and 0.2. A single marker has
  // only the link from the actor.
  for (size_t i = 0; i + 1 < markers.size(); ++i) {
    AddBuff(markers[i], {"leiji_shan_point_link", delay * static_cast<int>(i + 1), 1, markers[i + 1]});
  }
}

// The function returned keeps the pointer and not the text, so pass a string that lives as long as
// the program, such as a literal. A call can still name another effect.
auto EndLink(const char* usual) {
  return [usual](ActorCall& c) { StopEffect(c.actor, c.p.GetS("effect", usual)); };
}

// Bullets of shadows, and of what was thrown, are as weak as these.
bool TakeWeakness(ActorJs_base& script) {
  const Ptr<ActorBase> caster = script.Actor->Caster();
  // A caster without the buff leaves the bullet as it is. Shadows hold their weakness in buff
  // 1301; a thrown caster holds it in tk_bullet_dam itself, so the strength passes on unchanged.
  const auto take = [&](const char* id) {
    if (const Ptr<Buff> buff = FindBuff(caster, id)) AddBuff(script.Actor, {"tk_bullet_dam", 9999, buff->Strength()});
  };
  if (HasTag(caster, "leiji_shadow", "leiji_shadow_once")) take("1301");
  if (HasTag(caster, "Throw")) take("tk_bullet_dam");
  return true;
}

}  // namespace

void AddMonstersLeijiBullets(ScriptKinds& k) {
  ScriptKind& boss = k["leiji"];
  boss.functions("ScanTargetAndCreateBullet", "bullet $bullet_id") = ShootAtEnemy;
  boss.functions("ScanBulletsAndCreateBullet", "bullet $bullet_id") = LineUpBullets;
  boss.functions["IsTargetExist"] = IsEnemyThere;
  boss.functions("ScanBulletEarliestAndShan", "buff leiji_shan_point_kill") = FlashToMarker;
  boss.functions("ScanBulletEarliestAndLink", "buff leiji_shan_point_link") = LinkMarkers;
  boss.functions["LinkEnd"] = EndLink("Monster/Leiji/leiji_dianqiu_01");

  // Replaces the whole kind, so LinkEnd has to be added after it.
  k["leijibullet"] = {
      .trace = {.map = 3179, .born = 3177, .gone = 3178}, .born = {TakeWeakness}, .gone = {LiftHold(30), ClearToKept}};
  k["leijibullet"].functions["LinkEnd"] = EndLink(linkEffect);
}

}  // namespace zarn
