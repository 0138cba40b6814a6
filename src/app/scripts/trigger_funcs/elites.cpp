/*
 * Registers callbacks that make fights harder: they send bullets at heroes, let monsters share
 * counters towards a buff or an elite, and punish two heroes for a wrong distance. A bullet
 * callback picks an enemy, rests briefly if none fits, and otherwise shoots and sets the target.
 * The shared counters are parameters on the first main hero, found through CounterHolder, so they
 * add up over many monsters. GatherElites turns its counter into spawned monsters by way of the
 * stage table.
 */
#include "app/battle/action/action_mgr.h"
#include "app/battle/actor/actor_tag_mgr.h"
#include "app/battle/actor/view/actor_effect_mgr.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/core/battle_utils.h"
#include "app/battle/core/player_obj_mgr.h"
#include "app/battle/map/stage_map_model.h"
#include "app/battle/player/actor_target_mgr.h"
#include "app/battle/world/world_mgr.h"
#include "app/scripts/runtime/battle_utils_js.h"
#include "app/scripts/runtime/rooms.h"
#include "app/scripts/runtime/scans.h"
#include "app/scripts/runtime/timing.h"
#include "app/scripts/trigger_funcs/themes.h"
#include "app/scripts/trigger_funcs/trigger_tools.h"
#include "config/xlsx/elite_monster_stage_belong_conf.h"
#include "engine/core/type.h"
#include "framework/debug/log_tool.h"

namespace zarn {
namespace {

// ---- Bullets of nobody in particular

Ptr<ActorBase> AnyEnemy(const TriggerCall& c) { return ScanOne(c.player, {Box(10, 8), ActorTargetSort::Random}); }

// A short rest for callbacks that found no fitting enemy or place, so that they do not scan again
// at once.
bool TryAgainSoon(const TriggerCall& c) { return c.Rest(1); }

// One of three, by one draw.
int OneOfThree() { return static_cast<int32_t>(BattleUtils::Random01() * 3); }

// Used for bullets that should count as the monsters' own, whoever fired them.
void FightForMonsters(const Ptr<BulletObj>& bullet) { bullet->ChangeFaction(static_cast<int32_t>(ActorFaction::Monster)); }

bool SendButterfly(TriggerCall& c) {
  // Searched without an owner, because each butterfly is fired by a freshly spawned caster. Old
  // ones are destroyed before the new one exists, which leaves one at a time.
  const List<Ptr<BulletObj>> old = OwnBullets(nullptr, "commonbullet", "butterfly_chasing");
  for (const auto& bullet : old) bullet->OnActionChangeToDestroy();
  const Fp2 place = c.player->PositionFp();
  const Fp dir = c.player->DirFp();
  const Ptr<PlayerObj> caster = BattleUtils::SpawnMonster(900904, place, dir, 0, nullptr, nullptr, nullptr, "", "", true);
  // The start is five to the left and six above the player, whichever way the player faces.
  const Ptr<BulletObj> butterfly = Shoot(caster, {800000, "butterfly_chasing", place + Fp2{-5, 6}, {dir, 0}, c.v(0)});
  FightForMonsters(butterfly);
  AddTag(butterfly, "butterfly_chasing");
  butterfly->TargetMgr->SetTarget(c.player);
  return false;
}

bool ShootFromAside(TriggerCall& c) {
  const Ptr<ActorBase> enemy = AnyEnemy(c);
  if (!HasTag(enemy, "Monster")) return TryAgainSoon(c);
  const Fp heights[] = {2.5_fp, Fp::Point5, 1.3_fp};
  // Starts 15 to the right and flies left. A draw of 0, 1 or 2 picks a height of 2.5, 0.5 or 1.3.
  const Fp2 place = c.player->PositionFp() + Fp2{15, heights[OneOfThree()]};
  const Ptr<BulletObj> shot = Shoot(enemy, {3553, "m_attack6_bt_san", place, {-1, 0}, c.v(0)});
  shot->TagMgr->SetTag("noDestroy");
  return false;
}

bool ChargeMonster(TriggerCall& c) {
  const Ptr<ActorBase> enemy = AnyEnemy(c);
  // Bosses are turned away even if they also carry the Monster tag.
  if (HasTag(enemy, "Boss") || !HasTag(enemy, "Monster")) {
    TryAgainSoon(c);
    return false;
  }
  const Ptr<BulletObj> charge = Shoot(enemy, {800000, "leibao", Center(enemy), {-1, 0}, c.v(1)});
  // The enemy is both the shooter and the target of its own charge.
  charge->TargetMgr->SetTarget(enemy);
  AddBuff(enemy, {"80391_delete", 999, 1, enemy});
  AddBuff(enemy, {"80391_effect", 1.5_fp, 1, enemy});
  AddTag(charge, "Destroy");
  return false;
}

bool DropButterfly(TriggerCall& c) {
  const Ptr<ActorBase> enemy = AnyEnemy(c);
  const Ptr<PlayerObj> hero = BattleBase::Cur->GetFirstNetMainPlayer();
  if (!enemy || !hero || !HasTag(enemy, "Monster", "Boss")) {
    TryAgainSoon(c);
    return false;
  }
  const auto flies = [](const auto& bullet) { return bullet->ActionMgr->CurrentActionName() == "butterfly"; };
  // One butterfly at a time near the player, recognised by its running action and not by a tag.
  if (std::ranges::any_of(ScanBullets(c.player, {Box(10, 10)}), flies)) {
    TryAgainSoon(c);
    return false;
  }
  // The draw of 0, 1 or 2 becomes -5, 0 or 5, so it starts to the left of the hero, straight above
  // or to the right.
  const Fp2 place = hero->PositionFp() + Fp2{(OneOfThree() - 1) * 5, 8};
  const Ptr<BulletObj> butterfly = Shoot(enemy, {800008, "butterfly", place, {-1, 0}, c.v(1)});
  butterfly->TargetMgr->SetTarget(hero);
  butterfly->TagMgr->SetTag("noDestroy");
  return false;
}

bool HangBomb(TriggerCall& c) {
  const Fp time = c.v(1);
  const Fp2 place = At(c.player, ActorBindPos::Top) + Fp2{0, Fp::Point5};
  const Ptr<BulletObj> bomb = Shoot(c.player, {800000, "countdownBomb", place, {}, c.v(0)});
  AddBuff(bomb, {"80671", time, 1, c.player});
  AddBuff(bomb, {"80671_changeStage", 999, 1, c.player});
  // The bullet gets the same time as the 80671 buff; the two have to agree.
  ParamsOf(bomb).Set("dur", time);
  bomb->TargetMgr->SetTarget(c.player);
  if (bomb->EffectMgr()) bomb->EffectMgr()->UseTeamMateFxLod = false;
  // The player is the shooter, but the bomb must fight on the side of the monsters.
  FightForMonsters(bomb);
  return true;
}

// ---- All monsters share a counter, which stays with the first hero.

Ptr<PlayerObj> CounterHolder(const TriggerCall& c) {
  BattleBase& battle = *BattleBase::Cur;
  // Summoned actors, the listed special kinds and, in a world, actors of group 0 do not take part.
  // For them the result is null, and the callers leave without counting.
  const bool isPlain = !HasTag(c.player, "Stuff", "Trap", "Boss", "FinalBoss") && !c.player->Caster() &&
                       !(battle.WorldMgr && c.player->GroupID == 0);
  const auto& heroes = battle.GetAllMainPlayers();
  return isPlain && !heroes.empty() ? heroes[0] : nullptr;
}

bool ShareBuff(TriggerCall& c) {
  const Ptr<PlayerObj> holder = CounterHolder(c);
  if (!holder) return true;
  const int monsters = static_cast<int>(BattleBase::Cur->PlayerObjMgr->FindPlayersByTag("Monster").size());
  Fp count = ParamsOf(holder).GetFp("tr8313Add") + c.v(0);
  // With c.v(0) = 0.4 the count runs 0.4, 0.8, 1.2; the third monster gets the buff and 0.2 is
  // carried over. While more than four monsters are present the count keeps growing and the buff
  // waits.
  if (count >= Fp::One && monsters <= 4) {
    AddBuff(c.player, {"80601", Fp::Point2 + Fp::Point05, 1, c.player});
    count -= 1;
  }
  ParamsOf(holder).Set("tr8313Add", count);
  return true;
}

// "Stage03/…" is number 3; others count as the first.
int StageNumber(const Ptr<PlayerObj>& monster) {
  const BattleBase& battle = *BattleBase::Cur;
  const Ptr<StageMapModel> room = battle.WorldMgr ? StageOf(monster) : nullptr;
  // The configured stage goes first; the name of the room is asked only without one, and only in a
  // world.
  const std::string name = !battle.StageCfg.IsNone() ? GetMember(battle.StageCfg, "Idx").ToText() : room ? room->Name : "";
  if (name.find("Stage0") == name.npos) return 1;
  // Stage0 takes up the places 0 to 5, so the digit is at 6: Stage03 gives 3. Anything but a digit
  // there throws.
  const char digit = name.size() > 6 ? name[6] : '?';
  if (digit < '0' || digit > '9') throw FormatError("no stage number in " + name);
  return digit - '0';
}

Fp2 PlaceForElite(const Ptr<PlayerObj>& monster) {
  const Fp2 from = monster->PositionFp();
  const Fp side = BattleUtils::Random01() > Fp::Point5 ? 1 : -1;
  const RaycastHit2DWarp wall = BattleUtils::RayCastGround(from, {side, 0}, 2, 0, false);
  // Goes two units to a random side, or as far as the wall if one is nearer, so that the elite
  // does not end up behind it.
  const Fp2 above{wall ? wall.point.x : from.x + side * 2, from.y};
  const RaycastHit2DWarp floor = BattleUtils::RayCastGround(above, {0, -1}, 24, 0, false);
  // Without ground within 24 units below, the place stays at the monster's own height.
  return floor ? floor.point : above;
}

void SpawnElite(const Ptr<PlayerObj>& monster, int32_t id, Fp2 place) {
  const int group = BattleBase::Cur->WorldMgr ? monster->GroupID : 0;
  const Ptr<PlayerObj> elite =
      BattleUtils::SpawnMonster(id, place, monster->DirFp(), 0, monster, nullptr,
                                MakeParams({{"group", group}, {"Tag", "EliteGen,NoCopy"}}), "", "", true);
  if (!elite) return;
  // The monster was passed in for the spawning; afterwards the elite stands on its own.
  // CounterHolder passes over actors with a caster.
  elite->SetCaster(nullptr);
  elite->SetRootCaster(elite);
  if (BattleBase::Cur->WorldMgr) elite->GroupID = group;
}

bool GatherElites(TriggerCall& c) {
  const Ptr<PlayerObj> holder = CounterHolder(c);
  if (!holder) return true;
  // The stored value is a debt at or below zero, starting at -1. With c.v(0) = 0.25 it goes -0.75,
  // -0.5, -0.25, 0, and the fourth monster starts a wave.
  Fp count = ParamsOf(holder).GetFp("tr8068Add", -1) + c.v(0);
  if (count >= Fp::Zero) {
    const int stage = StageNumber(c.player);
    // Leaves before the counter is stored, so this stage neither spawns elites nor changes the
    // debt.
    if (stage == 5) return true;
    const auto row = Xlsx::EliteMonsterStageBelongConf().Get(stage);
    // Spawns until the scores make up at least 1: with scores of 0.4 that takes three elites and
    // ends at 1.2.
    while (count < Fp::One) {
      const Fp2 place = PlaceForElite(c.player);
      // One index serves both lists, so MonsterId and Score must run in parallel.
      const int32_t i = BattleUtils::RandomRangeInt(0, row.MonsterId().Count());
      const Fp score = Fp::Convert(row.Score()[i]);
      SpawnElite(c.player, row.MonsterId()[i], place);
      // Such a score would never bring the count to 1, and the loop would not end.
      if (score <= Fp::Zero) {
        Moxa::Debug::LogTool::LogError("Battle", "an elite monster without a score ends its wave");
        break;
      }
      count += score;
    }
  }
  // What was spent becomes the new debt: a wave of 1.2 is stored as -1.2, so a costly wave delays
  // the next one.
  ParamsOf(holder).Set("tr8068Add", count > Fp::Zero ? -count : count);
  return true;
}

// ---- Two heroes keep their distance

template <class... Id> void EndFor(std::initializer_list<Ptr<PlayerObj>> heroes, const Id&... ids) {
  // Runs through all given buff names for each hero.
  for (const auto& hero : heroes) (EndSoon(FindBuff(hero, ids)), ...);
}

bool KeepDistance(TriggerCall& c) {
  const Ptr<PlayerObj> partner = BattleUtilsJs::GetOtherPlayerObj(c.player);
  const auto endDanger = [&] { EndFor({c.player, partner}, "80641", "80641_dam"); };
  const auto endSafety = [&] { EndFor({c.player, partner}, "80641_safe"); };
  // With a hero missing or dead the rule is suspended, and the buffs of both states are ended.
  if (!partner || partner->Attr->IsHPZero() || c.player->Attr->IsHPZero()) {
    endDanger(), endSafety();
    return false;
  }
  const Fp strength = c.v(0), nearest = c.v(1), farthest = c.v(2);
  const Fp distance = MathFp::length(c.player->PositionFp() - partner->PositionFp());
  // Both ends belong to the range: with 2 and 6, a distance of 4 is fine, while 1 and 7 are
  // dangerous.
  const bool isSafe = distance >= nearest && distance <= farthest;
  if (isSafe) endDanger();
  else endSafety();
  // A running danger buff is left to finish instead of being given anew with every call.
  if (!isSafe && (FindBuff(c.player, "80641") || FindBuff(c.player, "80641_dam"))) return false;
  for (const auto& hero : {c.player, partner}) {
    // Safety lasts until it is ended above, in effect; danger is given for 2 and has to be
    // renewed.
    c.GiveOwn(hero, {isSafe ? "80641_safe" : "80641", isSafe ? 999 : 2, strength, c.player});
  }
  return !isSafe;
}

}  // namespace

void AddElites(TriggerFuncs& f) {
  f("tr8009", "bullet 800000") = [](TriggerCall& c) {
    if (!c.dead) return false;
    if (!HasTag(c.dead, "Monster")) return true;
    // A failed draw gives false, while the death of something other than a monster gives true.
    if (!ChanceOrEqual(c.v(1))) return false;
    const Ptr<BulletObj> ball = Shoot(c.dead, {800000, "deadball", Center(c.dead), {}, c.v(0)});
    return AddTag(ball, "Throw") && AddTag(ball, "noDestroy");
  };
  f("tr8010", "bullet 800002") = [](TriggerCall& c) {
    // The warning is placed on the ground beneath the player's centre, not at the centre itself.
    const Fp2 place = OnGround(Center(c.player));
    if (ChanceOrEqual(c.v(1))) Shoot(c.player, {800002, "lei6warning", place, {}, c.v(0)});
    return false;
  };
  f("tr8014", "bullet 800000") = SendButterfly;
  f("tr8033", "bullet 3553") = ShootFromAside;
  f("tr8039", "buff 80391_delete, bullet 800000") = ChargeMonster;
  f("tr8040", "bullet 800008") = DropButterfly;
  f("tr8067", "buff 80671, buff 80671_changeStage, bullet 800000") = HangBomb;
  f["tr8060"] = ShareBuff;
  f["tr8068"] = GatherElites;
  f("tr8064", "buff 80641, buff 80641_safe") = KeepDistance;
}

}  // namespace zarn
