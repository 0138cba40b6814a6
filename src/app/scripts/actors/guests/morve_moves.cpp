/*
 * Moves the hero about: climbing walls and ledges, entering caves, appearing behind an enemy, and
 * the jumps of a skill. The checks of the way ahead cast short probes from his front and, if the
 * place fits, switch his action themselves; they return false when they did so and true when
 * nothing changed. Probes for headroom mostly ask for solid walls alone, those for footing accept
 * platforms too. Jumps share one countdown on the actor, and a buff's stacks count how many were
 * made.
 */
#include "app/battle/action/trace_actor.h"
#include "app/battle/actor/actor_count_down.h"
#include "app/battle/actor/actor_define.h"
#include "app/battle/actor/actor_position.h"
#include "app/battle/actor/actor_util.h"
#include "app/battle/player/player_skill.h"
#include "app/battle/player/player_skill_mgr.h"
#include "app/scripts/actors/guests/morve_tools.h"
#include "app/scripts/runtime/effects.h"
#include "app/scripts/runtime/held.h"
#include "app/scripts/runtime/motions.h"
#include "app/scripts/runtime/scans.h"
#include "math/trace/fsp_debuger.h"

namespace zarn {
namespace {

constexpr CollisionFilter wall = CollisionFilter::Solid, ground = CollisionFilter::Solid | CollisionFilter::Platform;
const Fp nextTo = Fp::Point2;  // how far ahead ledges, caves and holes are looked for

Fp2 Side(const Ptr<ActorBase>& actor) { return {actor->DirFp(), 0}; }
// Returns false for its callers' sake, so that a check can change the action and report it in one
// statement.
bool Change(const ActorCall& c, const std::string& action) {
  c.actor->ActionMgr->ChangeAction(action);
  return false;
}

// ---- Walls and ledges

bool TryClimb(const ActorCall& c) {
  // With the default limits, both 0.5, the light climb is never chosen: a ledge is either above
  // both or above neither.
  return ActorJs_morve::tryClimbMount(c.player, c.p.GetFp("maxheight", 1), c.p.GetFp("midheight", Fp::Point5),
                                      c.p.GetFp("shortheight", Fp::Point5));
}

// What it touches with its front, unless it hovers or dashes.
RaycastHit2DWarp Touched(const ActorCall& c) {
  // An empty result reads as touching nothing, which also keeps a hovering or dashing hero from
  // climbing.
  if (FindBuff(c.actor, "morve_hover_imp") || HasBuffTag(c.actor, "chongdong")) return {};
  return c.actor->ActorPosition->CheckCollideWithNoMove(Side(c.actor), Fp::Point1,
                                                        ActorDefine::CollisionFilterToLayerMask(ground), false);
}

bool ClimbWall(ActorCall& c) {
  const Fp slide = c.p.GetFp("slidespeedy");
  const RaycastHit2DWarp touched = Touched(c);
  if (!touched) return true;
  // A ledge within reach goes before the wall: climbing the wall is tried only when tryClimbMount
  // refuses.
  if (TryClimb(c)) return false;
  // Platforms are touched as well, but only the Solid layer can be climbed as a wall.
  const bool isWall = touched.collider->gameObject().layer == static_cast<int>(LayerHelper::ObjectLayer::Solid);
  if (!isWall || FindBuff(c.actor, "selka_aside_l2")) return true;
  // With the default of 0, a hero still moving upwards climbs, while one at rest or falling
  // slides.
  return Change(c, c.actor->ActorPosition->m_gravitySpeed.y > slide ? "climb" : "climb_slide");
}

// ---- The way ahead of the feet

bool EnterCave(ActorCall& c) {
  const std::string action = c.p.GetS("action");
  const Fp offset = c.p.GetFp("offsety", 1), least = c.p.GetFp("sizey", Fp::Point5);
  const Fp nearest = c.p.GetFp("scanymin"), furthest = c.p.GetFp("scanymax", 1);
  const Fp highest = c.p.GetFp("cavesizemaxy", Fp::One + Fp::Point5 + Fp::Point1);
  const Fp2 from = Front(c.actor, offset), side = Side(c.actor), inside = from + side * Fp2{nextTo, 0};
  // The opening itself must be free at this height before a floor is looked for beyond it.
  if (Probe(from, side, nextTo, ground)) return true;
  const RaycastHit2DWarp floor = Probe(inside, {0, -1}, furthest, ground);
  if (!floor || floor.distance < nearest) return true;
  const Fp floorY = floor.point.y + ActorDefine::ActorCharactorControllerGenericMargin;
  const RaycastHit2DWarp roof = Probe({inside.x, floorY}, {0, 1}, highest, wall);
  // A cave needs a roof, so open sky does not count. By default, the gap above the floor must be
  // at least 0.5, and the probe reaches up to 1.6.
  if (!roof || roof.distance < least) return true;
  Change(c, action);
  // Sets the hero's front edge on the probed spot: facing right, with the floor found at x 5.2 and
  // a width of 0.8, he is put at 4.8. The width is read after the action has changed.
  c.actor->SetPositionFp({floor.point.x - side.x * c.actor->SceneCollideSize.x / 2, floorY});
  return false;
}

bool FreeAtFeet(ActorCall& c) {
  const std::string action = c.p.GetS("action");
  const Fp height = c.p.GetFp("checkheight", 1);
  const Fp2 foot = Front(c.actor, 0), side = Side(c.actor);
  // Both the step ahead and the space above that spot must be free of walls and platforms.
  if (Probe(foot, side, nextTo, ground) || Probe(foot + side * Fp2{nextTo, 0}, {0, 1}, height, ground)) return true;
  return Change(c, action);
}

// ---- Behind an enemy in front

void TeleportBehind(ActorCall& c) {
  const Fp offset = c.p.GetFp("offset_x", Fp::Point5);
  Scan scan{CornerBox(c.p, {Fp::Point5, 1, -1, 1})};
  scan.filter.InvincipalMax = 10;
  scan.filter.CollisionCheck = CollisionFilter::Solid | CollisionFilter::AirWall;
  if (!c.player) return;
  const Fp2 from = c.actor->PositionFp();
  const Ptr<ActorBase> enemy = ScanOne(c.actor, scan);
  if (!enemy) return;
  // Half the enemy's width plus the offset: a width of 1 and an offset of 0.5 put the hero 1
  // beyond its position. The direction is kept here because it is reversed below.
  const Fp dir = c.actor->DirFp(), away = enemy->SceneCollideSize.x * Fp::Point5 + offset;
  AddBuff(c.actor, {"nogravity", Fp::Point1, 1, c.actor});
  AddBuff(c.actor, {"noplatformcollision", Fp::Point1, 1, c.actor});
  // He is set on the enemy first and moved on from there, so the distance does not depend on where
  // he came from. Afterwards he faces back towards the enemy.
  c.actor->SetPositionFp(enemy->PositionFp());
  c.actor->ActorPosition->AddMove({away * dir, 0});
  c.actor->SetDirFp(-dir);
  // Read after the move, so that the line bullet ends where the hero really came to stand.
  const Fp2 to = c.actor->PositionFp();
  c.actor->PlayAudio("sfx_morve_skill_UB_p2");
  if (HasAll(c.player, {6808, 6829}))
    ActorJs_morve::GenerateMorveBulletAcrossTwoPositions(c.player, from, to, "TpLineBullet", "skill_UB");
}

// ---- Jumps of a skill, one after the other, or down through platforms

struct Jump {
  Fp2 speed;
  Fp pause;
  std::string effect;
};

void Leap(const ActorCall& c, const Jump& jump) {
  // The old speed is cleared first, or the leap would be added to it and differ from one jump to
  // the next.
  c.actor->ActorPosition->ForceSetCurrentPhysicsVelocity({});
  c.actor->ActorPosition->AddVelocity({jump.speed.x * c.actor->DirFp(), jump.speed.y});
  c.actor->ActionCountDown->SetCountDown("Skill_B_Jump", jump.pause);
}

void SkillJump(ActorCall& c) {
  const Jump jump{{c.p.GetFp("x"), c.p.GetFp("y")}, c.p.GetFp("cd"), c.p.GetS("eff")};
  const bool isReset = c.p.GetB("reset_times"), isThrough = c.p.GetB("jump_down"), isDrop = c.p.GetB("drop_down");
  if (c.actor->ActionCountDown->GetCountDown("Skill_B_Jump") > Fp::Zero) return;
  const int32_t solid = ActorDefine::CollisionFilterToLayerMask(wall);
  // Looks 0.7 down for solid ground only. If there is none, platforms stop holding him for 0.5 and
  // he falls; if there is, the call goes on as one of the jumps below.
  if (isThrough && !ActorUtil::CheckActorDeltaMoveCollision(c.actor, {0, -(Fp::Point5 + Fp::Point2)}, solid)) {
    AddBuff(c.player, {"noplatformcollision", Fp::Point5});
    c.actor->ActorPosition->ForceSetCurrentPhysicsVelocity({});
    return c.actor->ActionCountDown->SetCountDown("Skill_B_Jump", jump.pause);
  }
  // A drop starts the pause but neither checks nor raises the number of jumps.
  if (isDrop) {
    Leap(c, jump);
    SceneEffect(jump.effect, c.player->PositionFp());
    if (Trigger(c.player, 6815)) AddBuff(c.actor, {"morve_drop_down", 2, 1, c.player});
    return;
  }
  if (const Ptr<Buff> jumps = FindBuff(c.actor, "morve_skillBJump")) {
    if (isReset) RemoveBuff(c.actor, "morve_skillBJump");
    else if (jumps->Stack() >= (Trigger(c.player, 1174) ? 4 : 2)) return;
  }
  Leap(c, jump);
  AddBuff(c.actor, {"morve_skillBJump", 9, 1, c.player});
  SceneEffect(jump.effect, c.player->PositionFp());
}

void TurnBySpeed(ActorCall& c) {
  const int way = c.p.GetI("dir", 1);
  // A dir of -1 turns him against his movement. Other values than 1 and -1 are ignored.
  if (!c.player || !BattleBase::Cur || (way != 1 && way != -1)) return;
  c.actor->SetDirFp(MathFp::sign(c.actor->ActorPosition->m_gravitySpeed.x) * way);
}

auto CallBuffFunction(const char* name) {
  return [name](ActorCall& c) {
    // The name is looked up at each call, not at registration, so the buff function may be
    // registered later. An unknown name does nothing.
    if (const BuffFunc* function = BuffFuncsJs::AllFuncs().Find(name)) (*function)(c.actor, {}, {}, {});
  };
}

}  // namespace

bool ActorJs_morve::tryClimbMount(Ptr<PlayerObj> player, Fp climbMaxHeight, Fp climbMidHeight, Fp climbShortHeight) {
  FSP_TRACK(3049, climbMaxHeight, climbMidHeight, climbShortHeight);
  const Fp2 top = Front(player, climbMaxHeight), side = Side(player);
  // A wall still there at the greatest height means the ledge is out of reach.
  if (Probe(top, side, nextTo, wall)) return false;
  const RaycastHit2DWarp edge = Probe(top + side * Fp2{nextTo, 0}, {0, -1}, climbMaxHeight, ground);
  if (!edge) return false;
  // The probe runs down from the top, so the ledge's height is what remains: a reach of 3 with an
  // edge found after 1 gives 2.
  const Fp height = climbMaxHeight - edge.distance, lift = ParamsOf(player).GetFp("MountLift", 2);
  const char* action = "mountend";
  if (height > climbMidHeight) {
    // Shifts the hero so that the climb ends level with the ledge if it lifts him by MountLift: at
    // height 1.7 and lift 2 he is first moved down by 0.3. The light climb counts on half that
    // lift, and a low ledge is reached by a direct teleport.
    player->ActorPosition->AddMove({0, height - lift});
    action = "mount";
  } else if (height > climbShortHeight) {
    player->ActorPosition->AddMove({0, height - lift / 2});
    action = "mountlite";
  } else player->ActorPosition->TeleportForce(Ahead(player, {nextTo, height}));
  player->ActionMgr->ChangeAction(action);
  return true;
}

void ActorJs_morve::GenerateMorveBulletAcrossTwoPositions(Ptr<PlayerObj> caster, Fp2 posFrom, Fp2 posTo,
                                                          const std::string& action, const std::string& fromAction) {
  FSP_TRACK(3046, Ptr<ActorBase>(caster), posFrom, posTo);
  const Ref<PlayerSkill> skill = caster->SkillMgr->FindSkillByActionName(fromAction);
  const Ptr<BulletObj> line = Shoot(caster, {morveBullet, action, posFrom, MathFp::normalizesafe(posTo - posFrom), 1,
                                             skill ? skill->SkillActivate : nullptr});
  // Carries the bullet over the whole distance in 0.1, however long it is, so a longer way means a
  // faster bullet.
  StartMotion(line, {AddMotionType::Linear, posTo - posFrom, Fp::Point1, true});
}

Fp ActorJs_morve::CheckHoverControlEnable(Ptr<PlayerObj> pl) {
  FSP_TRACK(3047, pl->GroupID, pl->LastBehitTimeStamp, pl->LastHitResultInCurActionTimeStamp, pl->MonsterScore,
            pl->PvpCapacity, Ptr<ActorBase>(pl));
  // The default of -1 stands for no curve, so a curve value of zero or more takes precedence.
  // Without one, the answer is 0 during attacks and 1 otherwise.
  const Fp curve = pl->ActionMgr->GetCurveValue("hover_ry", -1);
  if (curve >= Fp::Zero) return curve;
  return pl->ActionMgr->CurrentActionType() == ActionType::Attack ? 0 : 1;
}

void AddGuestsMorveMoves(ScriptKinds& k) {
  ActorFuncs& f = k["morve"].functions;
  f["CheckClimbWall"] = ClimbWall;
  // True when nothing is touched or no ledge could be climbed. Unlike CheckClimbWall, it never
  // falls back to climbing the wall.
  f["CheckClimbMount"] = [](ActorCall& c) { return !Touched(c) || !TryClimb(c); };
  f["CheckCaveEnterDash"] = EnterCave;
  f["CheckNoWallNearFoot"] = FreeAtFeet;
  f["TestMapBanDash"] = [](ActorCall& c) {
    if (c.player && FindBuff(c.actor, "selka_aside_l1")) Change(c, "stand");
  };
  f["morve_TeleportToTargetBack"] = TeleportBehind;
  f("Skill_B_Jump", "buff morve_drop_down, buff morve_skillBJump") = SkillJump;
  f["ChangeDirBySpeed"] = TurnBySpeed;
  f["ForceStartHover"] = CallBuffFunction("morve_hover_Start");
  f["ForceStopHover"] = CallBuffFunction("morve_hover_End");
}

}  // namespace zarn
