/*
 * Puts the kinds of a boss together from shared parts: FourLasers adds beams, Cross adds bullets
 * at the same steps of 90 degrees, and Twin makes a further kind with a trace of its own. SplitOff
 * and SummonAbove both go through SummonFighter, stop if it yields nothing, and otherwise add
 * buffs and tags and end with SetFree.
 */
#include "app/battle/action/action_mgr.h"
#include "app/battle/actor/actor_util.h"
#include "app/battle/core/battle_utils.h"
#include "app/battle/player/actor_target_mgr.h"
#include "app/battle/player/player_ai.h"
#include "app/scripts/actors/themes.h"
#include "app/scripts/runtime/battle_utils_js.h"
#include "app/scripts/runtime/buffs.h"
#include "app/scripts/runtime/held.h"
#include "app/scripts/runtime/kind_families.h"
#include "app/scripts/runtime/kind_steps.h"
#include "host/utility/extension.h"

namespace zarn {
namespace {

// Runs at birth, so that FireBullets finds the starting point already parsed. The script has to be
// an ActorJs_aiming, which holds it.
bool ReadFireStart(ActorJs_base& script) {
  Cast<ActorJs_aiming>(&script)->fireStart = Extension::String2Fp2(ParamsOf(script.Actor).GetS("FireStart"));
  return true;
}

// Bullets in four directions, like the beams.
ScriptKind Cross(Fp further = {}) {
  ScriptKind part;
  part.born = {ReadFireStart};
  part.dead = {ClearBullets};
  part.functions["FireBullets"] = [further](ActorCall& c) {
    const Fp turn = c.actor->ActionMgr->GetCurveValue("Rotate", 0);
    // The further offset is added after the transformation, so it runs along world x and takes its
    // sign from the facing.
    const Fp2 from = c.actor->TransformPointToGlobal(c.As<ActorJs_aiming>()->fireStart) + Fp2(further * c.actor->DirFp(), 0);
    for (int angle = 0; angle < 360; angle += 90) {
      // A turn of 30 gives 30, 120, 210 and 300 degrees. Each bullet starts ahead by half of its
      // direction vector.
      const Fp2 way = ActorUtil::Angle2DeltaPos(turn + angle);
      Shoot(c.actor, {3526, "flyback", from + way * Fp2(Fp::Point5), way});
    }
  };
  return part;
}

ScriptKind FourLasers(bool isGlobal) {
  return Lasers({.text = "HitboxWidth=0.2;RotateUpdateInterval=0.05", .count = 4, .step = 90, .isGlobal = isGlobal});
}

// The same as its death does, with the same trace.
void CallOnHPZero(ActorCall& c) { c.script.OnHPZero(); }

// It fights on its own, but begins without an AI.
Ptr<PlayerObj> SummonFighter(ActorCall& c, int id, Fp2 place, bool takesAttributes) {
  BattleUtilsJs::SummonMonsterParams params;
  params.id = id;
  params.x = place.x;
  params.y = place.y;
  params.isLocal = true;
  params.dir = static_cast<int32_t>(c.actor->DirFp());
  params.group = 99;
  params.bornAct = "born";
  params.useSummonerAttr = takesAttributes;
  const Ptr<PlayerObj> fighter = BattleUtilsJs::SummonMonster(c.actor, params);
  // The first target is chosen here at once, within a range of 999.
  if (fighter) fighter->TargetMgr->ScanTarget(0, 0, 999, 999, true, ActorTargetSort::Default);
  return fighter;
}

// Cuts the tie to the summoner: the fighter has no caster and is its own root caster. It must not
// be null, so both callers check first.
void SetFree(const Ptr<PlayerObj>& fighter) {
  fighter->SetCaster({});
  fighter->SetRootCaster(fighter);
  if (fighter->AI) fighter->AI->StopAI();
}

void SplitOff(ActorCall& c) {
  // The place is relative to the summoner, as isLocal is set. The clone takes the summoner's
  // attributes, unlike the monster of SummonAbove.
  const Ptr<PlayerObj> clone = SummonFighter(c, c.p.GetI("summon_id", 352601), {-4.16_fp, 0}, true);
  if (!clone) return;
  AddBuff(clone, {"3004", 999});
  AddBuff(clone, {"3005", 999});
  AddBuff(clone, {"weak_boss_guide", 9999, Fp::Point2});
  AddTag(clone, "ukboss");
  AddTag(clone, "ukboss2");
  SetFree(clone);
}

void SummonAbove(ActorCall& c) {
  const Ptr<PlayerObj> monster = SummonFighter(c, c.p.GetI("summon_id"), {0, 4.7_fp}, false);
  if (!monster) return;
  AddBuff(monster, {"2206", 999});
  AddTag(monster, "summon" + std::to_string(c.player->GroupID));
  SetFree(monster);
}

}  // namespace

void AddMonstersUkboss(ScriptKinds& k) {
  k["ukbossmain"] = {.trace = {.map = 3331, .born = 3329, .dead = 3330}, .dead = {ClearBullets}};
  k["ukbossmain"] += FourLasers(false);

  k["ukboss2"] = {.trace = {.map = 3308, .born = 3306, .dead = 3307}};
  k["ukboss2"] += Cross(Fp::Point2);
  // Taken after the parts are added, so that the twin has them too.
  k["ukboss2main"] = Twin(k["ukboss2"], {.map = 3311, .born = 3309, .dead = 3310});

  k["ukbossg1"] = {.trace = {.map = 3323, .born = 3321, .dead = 3322}};
  (k["ukbossg1"] += FourLasers(true)) += Cross();
  k["ukbossg2"] = Twin(k["ukbossg1"], {.map = 3326, .born = 3324, .dead = 3325});
  k["ukboss3g"] = Twin(k["ukbossg1"], {.map = 3317, .born = 3315, .dead = 3316});
  // Added only after ukbossg1 was twinned, so that kind stays without it, while ukboss3main below
  // takes it over.
  k["ukboss3g"].functions["ClearBullets"] = CallOnHPZero;
  k["ukboss3main"] = Twin(k["ukboss3g"], {.map = 3320, .born = 3318, .dead = 3319});

  k["ukboss3"] = {.trace = {.map = 3314, .born = 3312, .dead = 3313}};
  (k["ukboss3"] += FourLasers(false)) += Cross();
  k["ukboss3"].functions["ClearBullets"] = CallOnHPZero;
  k["ukboss"] = Twin(k["ukboss3"], {.map = 3305, .born = 3303, .dead = 3304});
  k["ukboss"].functions("Fenshen", "buff 3004, buff 3005") = SplitOff;

  k["ukbossm"] = {.trace = {.map = 3328, .dead = 3327}};
  k["ukbossm"].functions("RandomAddBuff", "buff 3011_red, buff 3011_yellow") = [](ActorCall& c) {
    // Even odds; exactly 0.5 gives yellow.
    const bool isRed = BattleUtils::Random01() < Fp::Point5;
    AddBuff(c.actor, {isRed ? "3011_red" : "3011_yellow", 999});
  };
  k["ukbossm"].functions("SummonNpc", "buff 2206") = SummonAbove;
}

}  // namespace zarn
