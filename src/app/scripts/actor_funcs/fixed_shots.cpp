/*
 * Registers script functions that each launch a set kind of shot or effect, such as a blade storm,
 * a black hole, frog thunder or a summoning burst, with ids and action names fixed in the code.
 * Passives of the hero adjust damage and size in the two larger handlers, SendBladeStorm and
 * OpenBlackHole. SummonBullet spawns nothing itself: it raises a trigger event and changes mp.
 */
#include "app/battle/actor/actor_attr_mgr.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/player/actor_target_mgr.h"
#include "app/battle/player/trigger/player_trigger_mgr.h"
#include "app/scripts/actor_funcs/themes.h"
#include "app/scripts/runtime/actor_func_utils.h"
#include "app/scripts/runtime/buffs.h"
#include "app/scripts/runtime/effects.h"
#include "app/scripts/runtime/places.h"
#include "app/scripts/runtime/scans.h"
#include "app/scripts/runtime/triggers.h"

namespace zarn {
namespace {

// A storm of blades against the one furthest away.
void SendBladeStorm(ActorCall& c) {
  const Fp damage = c.p.GetFp("dam");
  if (!c.player) return;
  const TriggerRef size = Trigger(c.player, 3251), power = Trigger(c.player, 3250);
  const Fp scale = size ? Fp::One + size.v(1) : Fp::One;
  Fp bonus = size ? size.v(0) : Fp::Zero;
  // Checks v(1) first because it is the divisor. A v(0) of 0.5 and a v(1) of 5 add 1.5 / 5 = 0.3
  // to the bonus.
  if (power && power.v(1) != Fp::Zero) bonus += (Fp::One + power.v(0)) / power.v(1);
  bonus += Bonus(c.player, 3252);
  // Keeps its default value when the scan finds no enemy, and the storm is launched all the same.
  Spot way;
  const Scan scan{.range = Ellipse(9, 9), .sort = ActorTargetSort::Farest, .filter = Vulnerable()};
  if (const Ptr<ActorBase> enemy = ScanOne(c.player, scan)) {
    way = enemy->PositionFp() - c.player->PositionFp() - Fp2{0, 1};
  }
  const Ptr<BulletObj> storm = Shoot(c.player, {800009, "daorenfengbao", Center(c.player), way, damage * (Fp::One + bonus)});
  if (storm) storm->SetScale(scale);
}

void OpenBlackHole(ActorCall& c) {
  if (!c.root || !c.actor->BuffMgr) return;
  const Fp2 at = Center(c.actor);
  // Passive 3444 swaps in the big form of the buff; the two forms are never added in the same
  // call.
  AddBuff(c.actor, {Trigger(c.root, 3444) ? "34351_big" : "34351", 999, 1, c.root});
  // Sets the elapsed time to 0.01, whatever had run before.
  if (const Ptr<Buff> end = FindBuff(c.actor, "34351_end")) end->TimeEllapsed = Fp::Point01;
  if (const TriggerRef pulse = Trigger(c.root, 2159)) {
    // The pulse gets 80 percent of the passive's value, so 100 becomes 80.
    ActorFuncUtils::CreateMaiChong(c.root, at, pulse.v(0) * .8_fp, c.player, false, 0);
  }
  if (const TriggerRef storm = Trigger(c.root, 3262)) {
    ActorFuncUtils::CreateFengBao(c.root, at, storm.v(0), storm.v(1) + Bonus(c.root, 3446), 1);
  }
}

void ShootFrogThunder(ActorCall& c) {
  const Fp scale = ParamsOf(c.actor).GetFp("scale", 1);
  const Fp2 from = c.actor->PositionFp();
  for (const int dir : {1, -1}) {
    // One scale serves as both the damage value and the size, so a larger frog also hits harder.
    if (const auto frog = Shoot(c.root, {10040101, "frog_thunder", from, {dir, 0}, scale})) frog->SetScale(scale);
  }
}

}  // namespace

void AddFixedShots(ActorFuncs& f) {
  f("DrillBossMorve1SummonCircle", "bullet 3553") = [](ActorCall& c) {
    if (const auto circle = Shoot(c.actor, {3553, "RedCircle"})) circle->TargetMgr->SetTarget(c.actor);
  };
  f("CreateOverhitBomb", "bullet 800000") = [](ActorCall& c) {
    Shoot(c.actor, {800000, "OverhitBomb", Center(c.actor), {}, 500});
    // The other handlers here return nothing; this one hands false back to its caller.
    return false;
  };
  f("CreateBullet_summon", "bullet 800000") = [](ActorCall& c) {
    // The root is needed because the shot carries its last skill.
    if (c.root) Shoot(c.actor, {800000, "summonburst", Center(c.actor), {}, 10, LastSkill(c.root)});
  };
  f("DropendAndCreateBullet", "bullet 10040101") = ShootFrogThunder;
  f("CreateXuanRen", "bullet 800009") = SendBladeStorm;
  f("Heidong_open", "buff 1204, buff 32441_end, buff 34351, buff 34351_big, bullet 800002, bullet 800009") = OpenBlackHole;
  f["SummonBullet"] = [](ActorCall& c) {
    using enum PlayerBattleTriggerType;
    const auto type = c.p.GetEnum("trigger_type", None);
    const Fp mp = c.p.GetFp("mp");
    const int slot = c.p.GetI("chain");
    if (!c.root) return;
    // The event and the mp change are independent: a type of None skips the first and an mp of
    // zero skips the second.
    if (type != None) c.root->TriggerMgr->NotifyEvent(type, c.p.GetS("event_param"), c.obj, c.root);
    if (mp != Fp::Zero) c.root->Attr->ChangeMPBy(mp, slot);
  };
  f["CreateCustomBall"] = [](ActorCall& c) {
    const std::string effect = c.p.GetS("effName");
    const Fp2 offset{c.p.GetFp("x"), c.p.GetFp("y")};
    const Fp rotation = c.p.GetFp("rotate");
    // The effect is played on PlayerSelf but placed relative to c.player, so both must exist.
    if (!c.player || !BattleBase::Cur || !BattleBase::Cur->PlayerSelf) return;
    const auto layer = static_cast<int32_t>(LayerHelper::ESortingLayer::MidEffectBack);
    PlayEffectTowards(BattleBase::Cur->PlayerSelf, effect,
                      {.at = c.player->PositionFp() + offset, .rotation = rotation, .layer = layer});
  };
}

}  // namespace zarn
