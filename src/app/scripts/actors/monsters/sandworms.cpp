/*
 * Sets up a sandworm that stands in the background, one that fires arcs, and a slime that feeds on
 * what it hits. The slime's hit functions turn hits into short buffs on itself and its target.
 * DrainAndGrow also enlarges it call by call, and at full size it swaps its tags, faction and AI.
 */
#include "app/battle/action/action_mgr.h"
#include "app/battle/actor/actor_attr_mgr.h"
#include "app/battle/actor/actor_tag_mgr.h"
#include "app/battle/actor/view/actor_model.h"
#include "app/battle/actor/view/actor_visual_base.h"
#include "app/battle/core/battle_utils.h"
#include "app/scripts/actors/themes.h"
#include "app/scripts/runtime/buffs.h"
#include "app/scripts/runtime/kind_families.h"
#include "app/scripts/runtime/kind_steps.h"
#include "app/scripts/runtime/motions.h"
#include "app/scripts/runtime/scans.h"

namespace zarn {
namespace {

// Moves only the depth, to 5, and keeps x and y. A missing model or renderer is skipped, and the
// result is true in either case.
bool StandFarBehind(ActorJs_base& script) {
  if (!script.Actor->ActorModel) return true;
  Transform& view = script.Actor->ActorModel->transform();
  const Vector3 place = view.position();
  view.SetPosition({place.x, place.y, 5});
  if (const auto renderer = script.Actor->Renderer()) {
    renderer->SetSortingOrder(static_cast<int32_t>(LayerHelper::ESortingLayer::FarScene), 0);
  }
  return true;
}

void DrainAndGrow(ActorCall& c) {
  // Without this buff on the target there is neither draining nor growth.
  if (!FindBuff(c.target, "slm_draw_blood")) return;
  if (HasTag(c.target, "Monster")) AddBuff(c.target, {"1103", Fp::Point5, Fp::Point05, c.actor});
  else AddBuff(c.target, {"1101", Fp::Point5, c.actor->Attr->AttackBase() * Fp::Point05, c.actor});
  AddBuff(c.actor, {"1102", Fp::Point5, Fp::Point05, c.actor});
  // Below full size a call ends here. From 0.9 it takes about five calls of 0.02 to reach 1, and a
  // further one makes the change below.
  if (c.actor->Scale() < 1) return c.actor->SetScale(c.actor->Scale() + Fp::Point02);
  c.actor->ActionMgr->ChangeAction("attack2_end");
  AddTag(c.actor, "BigSlm");
  c.actor->TagMgr->RemoveTag("SmallSlm");
  c.actor->ChangeFaction(static_cast<int32_t>(ActorFaction::Monster));
  c.player->StartAI("AI351101", true, false);
}

void PullNextToIt(ActorCall& c) {
  const Fp2 way = c.target->PositionFp() - c.actor->PositionFp();
  const Fp scale = c.actor->Scale();
  // The goal lies 4 times the scale beside the slime, on the side where the target already is. At
  // scale 0.5 a target 5 to the right is moved by 2 - 5 = -3. A target straight above or below
  // counts as right.
  StartMotion(c.target, {.way = {(way.x >= 0 ? 4 : -4) * scale - way.x, Fp::Point5 * scale - way.y},
                         .dur = Fp::Point1,
                         .global = true,
                         .interrupt = false});
  // Lasts 0.3, longer than the motion of 0.1, so gravity doesn't return in the middle of the pull.
  AddBuff(c.target, {"nogravity", Fp::Point3, 1, c.actor});
}

void DropSlimes(ActorCall& c) {
  Scan scan{Box(20, 10), ActorTargetSort::Random, ActorTargetFactionFilter::enemy, Vulnerable()};
  scan.filter.NoPlTag = "CantScan";
  scan.filter.TargetAreaCheck = ActorTargetAreaCheck::HitboxFull;
  const Ptr<ActorBase> enemy = ScanOne(c.actor, scan);
  // With no enemy in the box the three bullets come down around the slime itself.
  const Fp2 base = (enemy ? enemy : c.actor)->PositionFp();
  const Fp y = base.y - BattleUtils::GroundHeight(base) + 20;
  for (int x = -1; x <= 1; ++x) Shoot(c.actor, {3512, "flydown", {base.x + x, y}});
}

}  // namespace

void AddMonstersSandworms(ScriptKinds& k) {
  k["sandworm_boss_back"] = {.trace = {.map = 3263, .born = 3262}, .born = {StandFarBehind}};
  k["sandworm_green"] = {.trace = {.map = 3265, .born = 3264}};
  k["sandworm_green"] +=
      Arcs(3550, {{"ParabWarning", {0, 3}, 15, 4.5_fp, 1}, {"ParabWarningNear", {0, 3}, 6, 1.5_fp, .6_fp}});
  k["sandworm_green"].functions.Spawn("ParabBullet", "bullet 3550");

  ScriptKind& slime = k["slm"];
  slime = {.trace = {.map = 3273, .gone = 3272}, .gone = {ClearToKept}};
  slime.functions["Hit_slm_attack2_get_loop"] = [](ActorCall& c) {
    const Fp damage = c.hit->DamageTotal();
    if (damage > 0) AddBuff(c.actor, {"1100", Fp::Point5, damage, c.actor});
  };
  slime.functions["Hit_slm_attack2_get_loop_s"] = DrainAndGrow;
  slime.functions["Hit_add_motion"] = PullNextToIt;
  slime.functions["SummonSlm"] = DropSlimes;
}

}  // namespace zarn
