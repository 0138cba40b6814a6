/*
 * Brings monsters, heads, eggs and other objects into the battle on behalf of an actor.
 * SummonByParams does the general case and finishes the newcomer with faction, target and scale;
 * its two callers differ in how they keep to a limit. The special cases build their parameters in
 * code and call BattleUtilsJs::SummonMonster themselves. A summon can come back empty, so the
 * result is checked wherever something more is done with it.
 */
#include <algorithm>

#include "app/battle/action/action_mgr.h"
#include "app/battle/actor/actor_attr_mgr.h"
#include "app/battle/actor/actor_position.h"
#include "app/battle/actor/actor_util.h"
#include "app/battle/buff/buff_mgr.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/core/battle_utils.h"
#include "app/battle/core/player_obj_mgr.h"
#include "app/battle/player/actor_target_mgr.h"
#include "app/scripts/actor_funcs/themes.h"
#include "app/scripts/runtime/battle_utils_js.h"
#include "app/scripts/runtime/buffs.h"
#include "app/scripts/runtime/copies.h"
#include "app/scripts/runtime/effects.h"
#include "app/scripts/runtime/places.h"
#include "app/scripts/runtime/scans.h"

namespace zarn {
namespace {

using Monster = BattleUtilsJs::SummonMonsterParams;

// Returns null if nobody came, which SummonAndLimit relies on. The faction is changed after
// start.Give, so a faction in the parameters has the last word over it; -1 keeps the one the npc
// has.
Ptr<PlayerObj> SummonByParams(const ActorCall& c, const Monster& monster) {
  const SummonedStart start(c);
  const bool aimsBack = c.p.GetB("setTarget");
  const Fp least = c.p.GetFp("scale_min", 1), most = c.p.GetFp("scale_max", 1);
  const int faction = c.p.GetI("faction", -1);
  // With rootCasterSpawn the root alone can be the summoner: if it is missing, nothing is
  // summoned, and the actor doesn't step in.
  const Ptr<ActorBase> summoner = c.p.GetB("rootCasterSpawn", true) ? Ptr<ActorBase>(c.root) : c.actor;
  const Ptr<PlayerObj> npc = summoner ? BattleUtilsJs::SummonMonster(summoner, monster) : nullptr;
  if (!npc) return {};
  start.Give(c, npc);
  if (faction != -1) npc->ChangeFaction(faction);
  if (aimsBack) npc->TargetMgr->SetTarget(c.actor);
  // The random factor multiplies the npc's own scale: a scale of 2 with a range from 0.5 to 1
  // gives 1 to 2.
  npc->SetScale(npc->Scale() * BattleUtils::RandomRange(least, most));
  return npc;
}

void SummonAndLimit(ActorCall& c) {
  const int limit = c.p.GetI("limit_num", -1);
  const std::string tag = c.p.GetS("tag1");
  Monster monster;
  monster.ParseJsonObj(c.p.json);
  // Summons first and trims afterwards, so the newcomer is there when the surplus is ended. A
  // limit of -1 means no trimming, and a failed summon trims nothing either.
  if (SummonByParams(c, monster) && limit != -1) EndSurplus(c.actor, tag, limit);
}

void SummonUpToLimit(ActorCall& c) {
  const int limit = c.p.GetI("limit_num", -1);
  Monster monster;
  monster.ParseJsonObj(c.p.json);
  // Counts before summoning, unlike SummonAndLimit: those with the same id on the actor's side.
  // With a limit of 3 and three of them present, nothing happens.
  const auto count = std::ranges::count_if(BattleBase::Cur->PlayerObjMgr->ActorList, [&](const Ref<ActorBase>& actor) {
    return actor && actor->BaseID() == monster.id && actor->Faction == c.actor->Faction;
  });
  if (count < limit) SummonByParams(c, monster);
}

void SummonHead(const ActorCall& c, Fp2 at, int dir) {
  const Ptr<PlayerObj> head = BattleUtilsJs::SummonMonster(
      c.actor, {.id = 358001, .x = at.x, .y = at.y, .dir = dir, .bornAct = "born", .useSummonerAttr = true});
  // Sets the scale to 0.75 outright, whatever it was before.
  if (head) head->SetScale(Fp::Point5 + Fp::OneOver4);
}

// They fly apart over a half circle.
void ThrowEggs(ActorCall& c) {
  const int count = c.p.GetI("num", 3);
  const Fp radius = c.p.GetFp("radius", 1), speed = c.p.GetFp("speed", 2), size = c.actor->Scale();
  // With 3 eggs the step is 180 / 2 = 90, so they leave at about 0, 90 and 180 degrees, each off
  // by up to 15. The max keeps a single egg from dividing by 0; it goes at about 0 degrees.
  const Fp step = Fp(180) / std::max(count - 1, 1);
  const Fp2 from = c.actor->PositionFp() + Fp2{0, Fp::OneOver4};
  for (int i = 0; i < count; ++i) {
    const Fp2 way = ActorUtil::Angle2DeltaPos(step * i + BattleUtils::RandomRange(-15, 15));
    const int kinds[] = {398116, 398119, 398121}, kind = kinds[BattleUtils::RandomRangeInt(0, 3)];
    // Distance and speed both grow with the size of the actor, so a bigger one throws its eggs
    // wider and faster.
    const Fp2 at = from + way * radius * size;
    const Ptr<PlayerObj> egg = BattleUtilsJs::SummonMonster(c.actor, {.id = kind,
                                                                      .x = at.x,
                                                                      .y = at.y,
                                                                      .dir = static_cast<int32_t>(MathFp::sign(way.x)),
                                                                      .bornAct = "drop",
                                                                      .useSummonerAttr = true});
    // One failed egg doesn't stop the others; it just gets no speed and no effect.
    if (!egg) continue;
    egg->ActorPosition->ForceSetCurrentPhysicsVelocity(way * speed * size);
    SceneEffect("Monster/Grimhold/morve_egg1_boom_01", Center(egg));
  }
  c.actor->PlayAudio("sfx_morve_egg_boom");
}

void SpringZone(ActorCall& c) {
  // The faction changes first, so that the bullet or the head is sent by an actor that is already
  // in faction 0. This happens for any action, even when neither of the two below matches.
  c.actor->ChangeFaction(0);
  const std::string action = c.actor->ActionMgr ? c.actor->ActionMgr->CurrentActionName() : "";
  if (action == "TrapZone") Shoot(c.actor, {35701001, "dodge_fly", {}, {1, 0}});
  if (action == "MonsterZone") SummonHead(c, c.actor->PositionFp(), 1);
}

}  // namespace

void AddSummons(ActorFuncs& f) {
  f("SummonNpc", "buff 2209, monster $id") = SummonAndLimit;
  f("SummonNpc_ZzElite", "buff 2209, monster $id") = SummonUpToLimit;
  f["SummonRespawnHead"] = [](ActorCall& c) {
    const Fp2 offset{c.p.GetFp("x"), c.p.GetFp("y", 1)};
    // The offset isn't mirrored by the way the actor faces; the direction is just passed on to the
    // head.
    SummonHead(c, c.actor->PositionFp() + offset, static_cast<int32_t>(c.actor->DirFp()));
  };
  f("EggsSummonZz", "effect Monster/Grimhold/morve_egg1_boom_01") = ThrowEggs;
  f("ZZZoneEffect", "bullet 35701001") = SpringZone;
  f["CreateStuff"] = [](ActorCall& c) {
    const Monster stuff{.id = c.p.GetI("id"),
                        .x = c.p.GetFp("x"),
                        .y = c.p.GetFp("y"),
                        .isLocal = c.p.GetB("isLocal", true),
                        .dir = c.p.GetI("dir", 1),
                        .bornAct = c.p.GetS("bornAct"),
                        .ai = "0"};
    // An id of 0 means that there is nothing to create.
    if (stuff.id != 0) BattleUtilsJs::SummonMonster(c.actor, stuff);
  };
  f["EliteGenMonsterAttackSign"] = [](ActorCall& c) {
    const BuffGrant sign{"BossGenAttackSign", c.p.GetFp("dur", 3)};
    // The actor gets the sign itself, even if no monster tagged EliteGen is around. All share one
    // duration, 3 unless the script gives another.
    AddBuff(c.actor, sign);
    for (const auto& monster : BattleBase::Cur->PlayerObjMgr->FindPlayersByTag("EliteGen")) AddBuff(monster, sign);
  };
}

}  // namespace zarn
