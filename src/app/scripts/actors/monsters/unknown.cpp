/*
 * Adds the kinds of the unknown ones, a chest and the zz monsters. RandomDeadEffect goes through
 * LeaveZone, which shoots a random zone; zz_blue stops there, while zz_rainbow plays the matching
 * effect as well. SpinThread ties zz_rainbow to a bullet overhead and adds the aiming buff, which
 * the kind takes off again when it is gone.
 */
#include "app/battle/actor/actor_attr_mgr.h"
#include "app/battle/actor/view/actor_visual_skelda.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/core/battle_utils.h"
#include "app/battle/player/actor_target_mgr.h"
#include "app/scripts/actors/themes.h"
#include "app/scripts/runtime/buffs.h"
#include "app/scripts/runtime/effects.h"
#include "app/scripts/runtime/held.h"
#include "app/scripts/runtime/kind_families.h"
#include "app/scripts/runtime/kind_steps.h"
#include "app/scripts/runtime/places.h"

namespace zarn {
namespace {

// One row ties a zone to its effect, so a single draw picks both.
struct DeathZone {
  const char *action, *effect;
};
constexpr DeathZone deathZones[] = {{"HpZone", "Monster/Grimhold/zz_elite_dead_01"},
                                    {"SlowZone", "Hit/dead_602"},
                                    {"TrapZone", "Monster/Grimhold/combat_dog_dead_01"},
                                    {"MonsterZone", "Monster/Grimhold/searchlight_ray_dead_01"},
                                    {"PoisonZone", "Monster/Grimhold/searchlight_D_poison_dead_01"},
                                    {"ReverseZone", "Monster/Grimhold/combat_dog_dead_01"}};

const DeathZone* LeaveZone(ActorCall& c) {
  if (!c.player) return nullptr;
  // Draws of 1 to 6 become rows 0 to 5; the bound of 7 has to grow with the table.
  const DeathZone& zone = deathZones[BattleUtils::RandomRangeInt(1, 7) - 1];
  AddTag(Shoot(c.actor, {3551, zone.action, Center(c.actor)}), "noDestroy");
  // The row lies in a constant table, so the pointer stays valid after the call.
  return &zone;
}

// A thread to the ceiling, from which it hangs.
void SpinThread(ActorCall& c) {
  if (!c.player) return;
  const Fp2 from = Center(c.actor);
  const RaycastHit2DWarp ceiling =
      Probe(from, {0, 1}, 32, CollisionFilter::Solid | CollisionFilter::Platform | CollisionFilter::AirWall);
  // A ceiling nearer than 4 moves the actor to 4 below it: one 3 above the centre does so, one 6
  // above leaves it in place.
  if (ceiling && ceiling.distance < 4) c.actor->SetPositionFp(ceiling.point - Fp2(0, 4));
  // Without a ceiling the thread ends where the probe did, 32 up.
  const Fp2 tip = ceiling ? ceiling.point : from + Fp2(0, 32);
  // The tip becomes the target before the aiming buff is added.
  c.actor->TargetMgr->SetTarget(Shoot(c.actor, {3551, "zz_rainbow_tip", tip}));
  AddBuff(c.actor, {"zz_rainbow_aim", 999});
}

bool LooseThread(ActorJs_base& script) {
  // With another kind of renderer nothing is unbound, and the step still returns true.
  if (const auto view = Cast<ActorVisualSkelda>(script.Actor->Renderer())) view->UnBindFollowData("end");
  return true;
}

// Each player sees it by the own sanity.
void ShowChest(ActorCall& c) {
  const Fp threshold = ParamsOf(c.actor).GetFp("unlockParams");
  const Ptr<PlayerObj> self = BattleBase::Cur->PlayerSelf;
  if (!self) return;
  // With a threshold of 50, a sanity of 49 shows 006 and one of 50 shows 002.
  PlayEffect(c.actor, Fp(self->Attr->San()) < threshold ? "Scene/VAD_treasure_box_006" : "Scene/VAD_treasure_box_002");
}

}  // namespace

void AddMonstersUnknown(ScriptKinds& k) {
  k["unknown"] = {.trace = {.map = 3334, .born = 3332, .gone = 3333}, .gone = {ClearToKept}};
  k["unknown"] += Lasers({.text = "HitboxWidth=0.2f;RotateUpdateInterval=0.1", .isAimed = true});
  k["unknown_fly"] = Twin(k["unknown"], {.map = 3342, .born = 3340, .gone = 3341});
  k["unknownbullet"] = {.trace = {.map = 3336, .gone = 3335}, .gone = {ClearToKept}};

  k["vad_treasure_box_2"] = {.trace = {.map = 3343}};
  k["vad_treasure_box_2"].functions("ConditionFX", "effect Scene/VAD_treasure_box_002, effect Scene/VAD_treasure_box_006") =
      ShowChest;

  k["zz"] = {.trace = {.map = 3345, .gone = 3344}, .gone = {ClearToKept}};
  k["zz_purple"] = {.trace = {.map = 3359, .gone = 3358}, .gone = {ClearToKept}};
  k["zz_blue"] = {.trace = {.map = 3347, .gone = 3346}, .gone = {ClearToKept}};
  k["zz_blue"].functions["RandomDeadEffect"] = [](ActorCall& c) { LeaveZone(c); };

  ScriptKind& rainbow = k["zz_rainbow"];
  rainbow = {.trace = {.map = 3364, .born = 3362, .gone = 3363}, .born = {LooseThread}};
  // Undoes the buff of SpinThread, which is added for 999.
  rainbow.gone = {[](ActorJs_base& script) { return RemoveBuff(script.Actor, "zz_rainbow_aim"); }, ClearToKept};
  rainbow.functions["RandomDeadEffect"] = [](ActorCall& c) {
    if (const DeathZone* zone = LeaveZone(c)) SceneEffect(zone->effect, Center(c.actor));
  };
  rainbow.functions("GenerateTipEnd", "buff zz_rainbow_aim, bullet 3551") = SpinThread;
}

}  // namespace zarn
