/*
 * Fills the script table for a group of small monsters whose behaviour is put together almost
 * wholly from shared steps, volleys, arcs and lasers. Two of them are made as twins of another
 * entry with their own trace numbers.
 */
#include "app/scripts/actors/themes.h"
#include "app/scripts/runtime/kind_families.h"
#include "app/scripts/runtime/kind_steps.h"
#include "app/scripts/runtime/places.h"

namespace zarn {

void AddMonstersSmall(ScriptKinds& k) {
  k["flyball_blue"] = {.trace = {.map = 3103, .gone = 3102}, .gone = {ClearToKept}};
  k["flyball_blue"] += Volley(3528, "upraywarning");
  k["flyball_blue"].functions.Spawn("SummonBullets", "bullet 3528");
  k["lotus_green"] = {.trace = {.map = 3183}};
  k["lotus_green"] += Volley(3564, "upraywarning");
  k["lotus_green"].functions.Spawn("SummonBullets", "bullet 3564");
  // Twin works from lotus_green as it is at this moment, so whatever both should have must be
  // added above this line.
  k["lotus_purple"] = Twin(k["lotus_green"], {.map = 3184});

  k["flyinsects_p_big"] = {.trace = {.map = 3105, .gone = 3104}, .gone = {ClearToKept}};
  k["gss"] = {.trace = {.map = 3109, .gone = 3108}, .gone = {ClearToKept}};
  k["mage_rb"] = {.trace = {.map = 3191, .gone = 3190}, .gone = {ClearToKept}};
  k["mage_v3_rb"] = {.trace = {.map = 3195, .gone = 3194}, .gone = {ClearToKept}};
  k["ljs"] = {.trace = {.map = 3182, .gone = 3181}, .gone = {LiftHold(30), ClearToKept}};

  ScriptKind& head = k["head_knife"];
  head = {.trace = {.map = 3123, .born = 3121, .dead = 3122}, .dead = {ClearBullets}};
  head += Lasers({.text = "HitboxWidth=0.2f;RotateUpdateInterval=0.1", .isAimed = true});
  // Swaps the names of two effects and neither starts nor stops a laser. Nothing here sets the
  // earlier names again.
  head.functions["LaserChangeColor"] = [](ActorCall& c) {
    for (const auto& laser : c.As<ActorJs_aiming>()->lasers) {
      laser->EffLineAttack = "Scene/pitfall_605c";
      laser->EffPoint = "Scene/pitfall_605d";
    }
  };
  // Comes after head_knife has its lasers and functions, for the same reason as with the lotus.
  k["head_ray"] = Twin(k["head_knife"], {.map = 3126, .born = 3124, .dead = 3125});

  k["mst"] = {.trace = {.map = 3206, .born = 3205}};
  k["mst"] += Arcs(3513, {{"ParabWarning", {.35_fp, 1}, 15, 2.5_fp, .7_fp}});
  k["mst"].functions.Spawn("ParabBullet", "bullet 3513");
  k["mst"].functions("SummonBullets", "bullet 3513") = [](ActorCall& c) {
    const Spot floor = UnderEnemy(c, 20);
    // No floor found under an enemy means no bullet at all.
    if (!floor) return;
    const Ptr<BulletObj> bullet = Shoot(c.actor, {3513, "bitwarning", floor, {}, 1, LastSkill(c.player)});
    // The size is set after the shot, since only a bullet that was really made can be scaled.
    if (bullet) bullet->SetScale(2);
  };
  k["mhcr1"] = {.trace = {.map = 3199, .born = 3198}};
  k["mhcr1"] += AimLine({1.3_fp, 1.298_fp}, {});
}

}  // namespace zarn
