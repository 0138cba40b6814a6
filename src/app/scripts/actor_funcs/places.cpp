/*
 * Registers the script functions that move or turn an actor. Those that need a reference point,
 * such as an enemy, the attacker of the last hit, a target or a map element, look it up first and
 * leave the actor where it is when there is none. Position changes take two routes: SetPositionFp
 * takes absolute coordinates, while AddMove on ActorPosition takes the difference from the present
 * position. The teleport to an ally also adds buffs, starts an action and, for the local player,
 * refreshes what the screen shows.
 */
#include "app/scripts/runtime/places.h"
#include "app/battle/action/action_mgr.h"
#include "app/battle/actor/actor_attr_mgr.h"
#include "app/battle/actor/actor_position.h"
#include "app/battle/actor/actor_util.h"
#include "app/battle/camera/camera_director.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/core/battle_utils.h"
#include "app/battle/core/online_mode.h"
#include "app/battle/map/map_element.h"
#include "app/battle/map/stage_map_model.h"
#include "app/battle/player/actor_target_mgr.h"
#include "app/battle/world/world_mgr.h"
#include "app/scripts/actor_funcs/themes.h"
#include "app/scripts/runtime/battle_utils_js.h"
#include "app/scripts/runtime/buffs.h"
#include "app/scripts/runtime/effects.h"
#include "app/scripts/runtime/rooms.h"
#include "app/scripts/runtime/scans.h"
#include "framework/debug/log_tool.h"
#include "math/physics/layer_helper.h"
#include "math/support/pvp_define.h"

namespace zarn {
namespace {

// Half a unit behind somebody's back.
Fp2 BehindBackOf(const Ptr<ActorBase>& actor) {
  // The local x is negative, hence the back: a collision width of 2 gives -1 - 0.5 = -1.5.
  return actor->TransformPointToGlobal({-(actor->SceneCollideSize.x * Fp::Point5) - Fp::Point5, 0});
}

// Picks a random point within "maxdis_x" of the actor's own x, but at a height measured from the
// ground under the nearest enemy. Without an enemy, or without ground under it, the actor stays
// put.
void BlinkAround(ActorCall& c) {
  const Fp reach = c.p.GetFp("maxdis_x"), lowest = c.p.GetFp("min_y"), highest = c.p.GetFp("max_y");
  const bool staysClose = c.p.GetS("type") == "camera";
  const Ptr<ActorBase> enemy = ScanOne(c.actor, {Box(30, 30), ActorTargetSort::Nearest});
  if (!enemy) return;
  const Fp2 target = enemy->PositionFp();
  const Fp own = c.actor->PositionFp().x;
  const RectFp bounds = MoveBounds();
  // Two units are kept free at both ends of the bounds. With own x 10, reach 5 and bounds from 0
  // to 12, the range is 5 to 10; the "camera" type with a target at x 0 then cuts it to 5 to 8.
  Fp left = MathFp::max(own - reach, bounds.xMin() + 2),
     right = MathFp::min(own + reach, bounds.xMin() + bounds.width() - 2);
  if (staysClose) {
    left = MathFp::max(left, target.x - 8);
    right = MathFp::min(right, target.x + 8);
  }
  // The ray goes down from the enemy for at most 9 units. An enemy at y 3 with a hit at distance 2
  // puts the ground at 1, and "min_y" and "max_y" count from there.
  const RaycastHit2DWarp ground = BattleUtils::RayCastGround(target, {0, -1}, 9, LayerHelper::LayerMaskEx::Solid, false);
  if (!ground) return;
  // Both draws come after the early returns, so a blink that fails uses up no random numbers.
  const Fp x = BattleUtils::Random01();
  const Fp y = BattleUtils::Random01();
  c.actor->SetPositionFp({left + x * (right - left), target.y - ground.distance + lowest + y * (highest - lowest)});
}

void AppearBehindAttacker(ActorCall& c) {
  const Ptr<ActorHitResult> blow = c.player ? c.player->LastBehitResult : nullptr;
  // A missing player or hit ends up as a null attacker, so the one test below also covers the uses
  // of c.player that follow.
  const Ptr<ActorBase> attacker = blow ? RootOf(blow->Attacker) : nullptr;
  if (!attacker) return;
  c.player->TargetMgr->SetTarget(attacker);
  const Fp2 place = BehindBackOf(attacker);
  c.player->ActorPosition->AddMove(place - c.player->PositionFp());
  // The sign tells on which side of the attacker the player lands, and its negation makes the
  // player face the attacker: attacker at 5, place at 6.5, direction -1.
  c.player->SetDirFp(-MathFp::sign(place.x - attacker->PositionFp().x));
}

void AppearBehindTarget(ActorCall& c) {
  const Ptr<ActorBase> target = c.actor->TargetMgr->GetDefaultTarget();
  if (!target) return;
  const Fp x = BehindBackOf(target).x;
  // Only x changes here, so the actor keeps its height, unlike in AppearBehindAttacker.
  c.actor->ActorPosition->AddMove({x - c.actor->PositionFp().x, 0});
  c.actor->SetDirFp(-MathFp::sign(x - target->PositionFp().x));
}

void JumpToElement(ActorCall& c) {
  const std::string name = c.p.GetS("name");
  const bool toGround = c.p.GetFp("ground") > Fp::Zero;
  const Ptr<StageMapModel> stage = StageOf(c.actor);
  const Ptr<MapElement> element = stage ? stage->FindMapElementByName(name) : nullptr;
  // A missing stage and an unknown name both end here: the error is logged and the actor isn't
  // moved.
  if (!element) return Moxa::Debug::LogTool::LogError("GamePlay", "TeleportToMapElement no element found: " + name);
  const Fp2 place = element->GetGlobalPosFp();
  c.actor->SetPositionFp(toGround ? OnGround(place) : place);
}

// Only what the local player sees
void ShowArrival(Fp2 place) {
  // Needs a running battle. The online mode, world manager and camera director may each be absent
  // and are tested one by one.
  BattleBase& battle = *BattleBase::Cur;
  SceneEffect("Common/blank_602", place, {10, 10});
  if (OnlineMode::Current) OnlineMode::Current->UpdateActorVisibility();
  if (battle.WorldMgr) battle.WorldMgr->ForceRefreshRoomStatus();
  if (battle.CameraDirector()) battle.CameraDirector()->TeleportToTarget();
}

void ArriveAtAlly(ActorCall& c) {
  const Fp2 own = c.player->PositionFp();
  // Each coordinate falls back to the player's own: with only "pos_x" 4 and the player at (1, 2),
  // the place is (4, 2). A living ally that has not left the match overrides both.
  Fp2 place{c.p.GetFp("pos_x", own.x), c.p.GetFp("pos_y", own.y)};
  const Ptr<ActorBase> ally = c.player->TargetMgr->GetDefaultTarget();
  if (ally && !ally->Attr->IsHPZero() && !ally->PVPExit) place = ally->PositionFp();
  AddBuff(c.player, {"2200_1", Fp::Point5, 1, c.player});
  // The other steps run for whichever player teleports; this one is limited to the local player.
  if (c.player == BattleBase::Cur->PlayerSelf) ShowArrival(place);
  c.player->SetPositionFp(place);
  c.player->ActionMgr->ChangeAction("reborn");
  AddBuff(c.player, {"2103", Fp::Point2, 1, c.player});
  AddBuff(c.player, {"1205", Fp::Point5, -2});
  // Has to follow SetPositionFp, since it deals with bullets once the player has arrived.
  BattleUtilsJs::TeleportBulletsAfterPlayerSelfTeleport(c.player, BattleBase::Cur);
  RemoveBuff(c.player, "2709_pvp");
}

}  // namespace

void AddPlaces(ActorFuncs& f) {
  f["SetPos"] = [](ActorCall& c) { c.actor->SetPositionFp({c.p.GetFp("X"), c.p.GetFp("Y")}); };
  f["SetDir"] = [](ActorCall& c) {
    const Fp dir = c.p.GetFp("dir");
    // The value 2 asks for a turn to the other side; other values are passed on as the direction
    // itself.
    c.actor->SetDirFp(dir == 2 ? -c.actor->DirFp() : dir);
  };
  f["SetDirByBounds"] = [](ActorCall& c) {
    // The sign points from the middle to the nearer edge. At x 8 in bounds from 0 to 10 it is 1,
    // so the default type turns the actor to -1, towards the middle, and type 2 towards the edge.
    const Fp away = MathFp::sign(c.actor->PositionFp().x - Middle(MoveBounds()).x);
    c.actor->SetDirFp(c.p.GetFp("type", 1) == 2 ? away : -away);
  };
  f["SetDirToTarget"] = [](ActorCall& c) {
    const Ptr<ActorBase> target = c.actor->TargetMgr->GetDefaultTarget();
    // No target counts as no distance. Up to 0.1 the facing is kept, so that an actor standing
    // almost on its target doesn't flip to and fro.
    const Fp away = target ? target->PositionFp().x - c.actor->PositionFp().x : Fp::Zero;
    if (MathFp::abs(away) > Fp::Point1) c.actor->SetDirFp(MathFp::sign(away));
  };
  f["MoveBoneToTarget"] = [](ActorCall& c) {
    const std::string bone = c.p.GetS("bone");
    const Fp lift = c.p.GetFp("offsetY");
    const Ptr<ActorBase> target = c.actor->TargetMgr->GetDefaultTarget();
    if (!target) return;
    const Vector2 place = PvpDefine::GetVec2Unknown(target->PositionFp() + Fp2{0, lift});
    ActorUtil::SetBonePos(c.actor, bone, place.x, place.y);
  };
  f["RandomFlashMove"] = BlinkAround;
  f["TeleportToMapElement"] = JumpToElement;
  f["TeleportAttackerBack"] = AppearBehindAttacker;
  f["TeleportTargetBack"] = AppearBehindTarget;
  // The second string repeats the effect name that ShowArrival plays, so the two have to change
  // together.
  f("TeleportToAlly_Finish", "effect Common/blank_602") = ArriveAtAlly;
}

}  // namespace zarn
