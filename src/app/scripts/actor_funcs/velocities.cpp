/*
 * Changes the speed of actors, or sets them on the ground or a surface. Parameters give the
 * amounts; for a push they are combined with the direction of a bullet, the side a player faces or
 * the stick of its input. What needs a player, a stick direction, a bullet or a target does
 * nothing when there is none.
 */
#include "app/battle/actor/actor_position.h"
#include "app/battle/actor/bullet_obj.h"
#include "app/battle/core/battle_utils.h"
#include "app/battle/player/i_input.h"
#include "app/scripts/actor_funcs/themes.h"
#include "app/scripts/runtime/motions.h"
#include "app/scripts/runtime/places.h"
#include "math/physics/layer_helper.h"

namespace zarn {
namespace {

// With isBullet set only a bullet is pushed, never the player instead; without it only the player
// is, even when the actor is a bullet.
void Kick(ActorCall& c) {
  Fp x = c.p.GetFp("x"), y = c.p.GetFp("y");
  const Fp spreadX = c.p.GetFp("randX"), spreadY = c.p.GetFp("randY");
  const bool isBullet = c.p.GetB("isBullet");
  // A spread of zero draws no random number, so the parameters decide how many are used up.
  if (spreadX != Fp::Zero) x += BattleUtils::RandomRange(-spreadX, spreadX);
  if (spreadY != Fp::Zero) y += BattleUtils::RandomRange(-spreadY, spreadY);
  if (const Ptr<BulletObj> bullet = isBullet ? c.actor->AsBullet() : nullptr) {
    const Fp2 ahead = bullet->GetDir2();
    // Both parts scale with the way the bullet flies: one that flies straight up, {0, 1}, takes
    // nothing from x. For a player only x follows the facing, and y stays as given.
    bullet->ActorPosition->AddVelocity({x * ahead.x, y * ahead.y});
  } else if (!isBullet && c.player) {
    c.player->ActorPosition->AddVelocity({x * c.player->DirFp(), y});
  }
}

void SteerSideways(ActorCall& c) {
  const Fp x = c.p.GetFp("x"), y = c.p.GetFp("y"), most = c.p.GetFp("max_x", 99), back = c.p.GetFp("x_add", 1);
  Fp2 stick;
  if (!c.player || !c.player->Input || !c.player->Input->GetMoveDir(stick)) return;
  const Fp speed = c.player->ActorPosition->CurPhysicsVelocity().x;
  // Starting and turning round are not capped and use x_add; going on the same way stops adding at
  // max_x. With x = 2, x_add = 3 and max_x = 8, a full stick to the right adds 6 at speed -4, 2 at
  // speed 4 and nothing at speed 8. The cap is checked before the push, so the speed can end above
  // it.
  if (stick.x * speed <= Fp::Zero) c.player->ActorPosition->AddVelocity({x * back * stick.x, y});
  else if (MathFp::abs(speed) < most) c.player->ActorPosition->AddVelocity({x * stick.x, y});
}

}  // namespace

void AddVelocities(ActorFuncs& f) {
  f["AddVelocity"] = Kick;
  f["AddVelocityFromInput_x"] = SteerSideways;
  f["AddVelocityFromInput"] = [](ActorCall& c) {
    const Fp x = c.p.GetFp("x"), y = c.p.GetFp("y");
    Fp2 stick;
    if (c.player && c.player->Input && c.player->Input->GetMoveDir(stick)) {
      c.player->ActorPosition->AddVelocity({x * stick.x, y * stick.y});
    }
  };
  f["ClearSpeed"] = [](ActorCall& c) { c.actor->ActorPosition->ForceSetCurrentPhysicsVelocity({}); };
  f["StopMotionConvertToPhysicalVelocity"] = [](ActorCall& c) {
    const Fp x = c.p.GetFp("x", 1), y = c.p.GetFp("y", 1);
    LetDrift(c.actor, c.p.GetS("tag"), {x, y});
  };
  f["SnapToSurface"] = [](ActorCall& c) {
    const Fp angle = c.p.GetFp("angle"), distance = c.p.GetFp("dist", Fp::Point1);
    const bool down = c.p.GetI("snapDown", 1) != 0, side = c.p.GetI("snapSide", 1) != 0;
    // Airwall wins when platform is set too; with neither, solid ground is sought.
    const int32_t layer = c.p.GetI("airwall") != 0    ? LayerHelper::LayerMaskEx::AirWall
                          : c.p.GetI("platform") != 0 ? LayerHelper::LayerMaskEx::Passable
                                                      : LayerHelper::LayerMaskEx::Solid;
    if (const Ptr<BulletObj> bullet = c.actor->AsBullet()) {
      BattleUtils::BulletSnapToSurface(bullet, distance, angle, layer, down, side);
    }
  };
  f["PutTargetOnGround"] = [](ActorCall& c) {
    if (c.target) c.target->SetPositionFp(OnGround(c.target->PositionFp()));
  };
}

}  // namespace zarn
