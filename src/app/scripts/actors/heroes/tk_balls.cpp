/*
 * Registers the functions that actions call for a hero, its copies and its bullets. Balls tagged
 * "ball" inside a box set by the call are kicked away by KickBalls or drawn in by DrawBallsIn, and
 * both skip a ball whose action isn't "atkup". Apart from those, one bullet tagged "rolla" gathers
 * stacks of "1204tkbullet": RollBall creates it or adds to it, and PushHero reads its stacks to
 * strengthen the hero's push. The limit for drawing is shared state, set by the first call of an
 * action and read by the later ones.
 */
#include "app/battle/action/action_mgr.h"
#include "app/battle/actor/actor_attr_mgr.h"
#include "app/battle/actor/actor_position.h"
#include "app/battle/actor/actor_tag_mgr.h"
#include "app/battle/actor/actor_util.h"
#include "app/battle/core/battle_utils.h"
#include "app/battle/player/actor_target_mgr.h"
#include "app/battle/player/i_input.h"
#include "app/scripts/actors/heroes/hero_tools.h"
#include "app/scripts/actors/themes.h"
#include "app/scripts/runtime/actor_func_utils.h"
#include "app/scripts/runtime/buffs.h"
#include "app/scripts/runtime/effects.h"
#include "app/scripts/runtime/motions.h"
#include "app/scripts/runtime/places.h"
#include "app/scripts/runtime/scans.h"
#include "app/scripts/runtime/timing.h"
#include "app/scripts/runtime/triggers.h"

namespace zarn {
namespace {

constexpr int tkBullet = 10050101;

// ---- Balls that wait to be kicked

List<Ptr<BulletObj>> BallsInBox(const ActorCall& c, int most) {
  Scan scan{CornerBox(c.p), ActorTargetSort::Default, ActorTargetFactionFilter::ally};
  scan.filter.ReqPlTag = "ball";
  auto balls = ScanBullets(c.actor, scan);
  // A negative limit becomes 0 here, since the cast to size_t would turn it into a huge number.
  if (balls.Count() > most) balls.resize(static_cast<size_t>(std::max(most, 0)));
  return balls;  // those that don't wait count as well
}

bool Waits(const Ptr<BulletObj>& ball) { return ball->ActionMgr->CurrentActionName() == "atkup"; }

void KickBalls(ActorCall& c) {
  const Fp speed = c.p.GetFp("speed"), least = c.p.GetFp("angle1"), most = c.p.GetFp("angle2");
  Fp height = c.actor->PositionFp().y;
  for (const auto& ball : BallsInBox(c, c.p.GetI("maxNum", 999))) {
    if (!Waits(ball)) continue;
    // By default the ball flies straight away from the hero's centre.
    Fp2 way = Unit(ball->PositionFp() - Center(c.actor));
    // Setting either angle replaces that direction with a random one, so a range from 0 to 0 can't
    // be asked for: it means no angle at all.
    if (least != Fp::Zero || most != Fp::Zero) {
      // Multiplying x by the facing mirrors the angle when the hero turns, while y stays as it is.
      way = ActorUtil::Angle2DeltaPos(BattleUtils::RandomRange(least, most)) * Fp2{c.actor->DirFp(), 1};
    }
    if (Trigger(c.player, 6347)) ball->ActionMgr->ChangeAction("atkup2");
    ball->ActorPosition->ForceSetCurrentPhysicsVelocity(way * Fp2(speed));
    SceneEffect(Skinned(c.actor, "Role/Tk/tk_bullet_06"), ball->PositionFp() + Fp2{0, .1_fp}, {1, 1},
                ActorUtil::DeltaPos2Angle(way.x, way.y));
    if (c.actor->ActionMgr->CurrentActionName() != "attackAirhold") continue;
    // Raised before the shot and only for kicked balls, so the extra bullets stack up from the
    // hero's height: the first is 0.9 above it, the second 1.8.
    height += Fp::Point5 + Fp::Point4;
    Shoot(c.actor, {tkBullet, "aaa", Fp2{c.actor->PositionFp().x, height}, {}, 1, LastSkill(c.player)});
  }
}

struct BallLimit {
  int count = 1;  // that the first call of an action allows to all of them
};
PerBattle<BallLimit> ballLimit;

void DrawBallsIn(ActorCall& c) {
  // With "maxNum" 3 and two stacks of the buff the limit is 5. It holds until the next call whose
  // firing index is 0.
  if (FiringIndex(c) == 0) ballLimit->count = c.p.GetI("maxNum", 999) + BuffStack(c.actor, "tk_fenshenshuliang");
  AddMotionData flight;
  flight.MotionType = AddMotionType::TrackTarget;
  flight.TrackTargetBindPos = ActorBindPos::BehitBoxCenter;
  flight.CanInterrupt = false;
  flight.DurationEx = flight.TrackDurEx = .2_fp;
  flight.TrackInitSpeedEx = 10;
  flight.TrackAccelerateEx = 20;
  flight.MaxSpeedEx = 100;
  for (const auto& ball : BallsInBox(c, ballLimit->count)) {
    if (ball->ActionGroupID() != "tkbullet" || !Waits(ball)) continue;
    AddBuff(ball, {"nogravity", 999, 1, c.actor});
    // The motion tracks the ball's target, so the hero has to be the target before it starts.
    ball->TargetMgr->SetTarget(c.actor);
    // Without the tag BallsInBox no longer finds this ball, so it can't be drawn in twice or
    // kicked on its way.
    ball->TagMgr->RemoveTag("ball");
    StartMotion(ball, flight);
    AddBuff(c.actor, {"tk_absorbBallNum", 2, 1, c.actor});
  }
}

// ---- One that rolls before the hero, and speeds it up

Ptr<BulletObj> RollingBall(const ActorCall& c) {
  const auto balls = OwnBullets(c.actor, "tkbullet", "rolla");
  // Null when no such bullet is there, which callers use to tell a first roll from a later one.
  return balls.empty() ? nullptr : balls.front();
}

void RollBall(ActorCall& c) {
  const BuffGrant stacks{"1204tkbullet", 99, 1, c.actor, c.p.GetI("buffstack", 5)};
  const Fp scale = c.p.GetFp("scale", 1);
  if (const Ptr<BulletObj> ball = RollingBall(c)) {
    AddBuff(ball, stacks);
    ball->SetDirFp(c.actor->DirFp());
    StartMotion(ball, {AddMotionType::Linear, {-.1_fp, 0}, Fp::Point02});
    // An existing ball gains stacks, turns with the hero and is moved on; its scale stays what it
    // was at its creation.
    return;
  }
  const Fp2 from = Center(c.actor) - Fp2{c.actor->DirFp() * .1_fp, 0};
  const Ptr<BulletObj> ball = Shoot(c.actor, {tkBullet, "rolla", from, {}, 1, LastSkill(c.player)});
  if (!ball) return;
  // RollingBall searches by this tag. Without it the next call would shoot another ball instead of
  // adding stacks to this one.
  AddTag(ball, "rolla");
  ball->TargetMgr->SetTarget(c.actor);
  AddBuff(ball, stacks);
  ball->SetScale(scale);
}

// More of it for each stack of the ball
void PushHero(ActorCall& c, Fp2 way, Fp2 perStack) {
  Fp2 push{c.p.GetFp("x"), c.p.GetFp("y")};
  if (!c.player) return;
  const Ptr<BulletObj> ball = RollingBall(c);
  // Stacks count only if the player has both 6314 and 6300; otherwise, or without a ball, the
  // count is 0 and the plain push remains.
  const int count = ball && HasAll(c.player, {6314, 6300}) ? BuffStack(ball, "1204tkbullet") : 0;
  // With x 10, five stacks and 0.03 per stack the push is 10 + 10 * 5 * 0.03 = 11.5.
  push = push + push * Fp2(count) * perStack;
  const Fp2 velocity = push * way;
  // From 18 stacks on an effect is shown, turned along the push; the push itself has no step here.
  if (count >= 18) {
    SceneEffect(Skinned(c.actor, "Role/Tk/tk_roll_07"), HitCenter(c.actor), {1, 1},
                ActorUtil::DeltaPos2Angle(velocity.x, velocity.y));
  }
  c.actor->ActorPosition->AddVelocity(velocity);
}

// From copies they have half of the copy's bonus.
bool InheritBonus(ActorJs_base& script) {
  const Ptr<ActorBase> caster = script.Actor->Caster();
  if (const Ptr<Buff> buff = FindBuff(caster, "tk_fenshendam")) {
    // The strength is worked out once, at the ball's birth: 0.4 on the caster gives 0.2 here, and
    // a later change of the caster's buff doesn't reach this value.
    AddBuff(script.Actor, {"tk_bullet_dam", 9999, buff->Strength() * Fp::Point5, caster});
  }
  return true;
}

}  // namespace

void AddHeroesTkBalls(ScriptKinds& k) {
  ActorFuncs& f = k["tk"].functions;
  f("KickBall", "buff tkball, bullet 10050101") = KickBalls;
  f("AbsorbBall", "buff nogravity, buff tk_absorbBallNum") = DrawBallsIn;
  f("ScanRollaAndAddBuff", "buff 1204tkbullet, bullet 10050101") = RollBall;
  f["AddVelocity_tk"] = [](ActorCall& c) { PushHero(c, {c.actor->DirFp(), 1}, {Fp::Point03, Fp::Point02}); };
  f["AddVelocityFromInput_tk"] = [](ActorCall& c) {
    Fp2 way;
    // Without a move direction there is no push at all, not even the part that doesn't depend on
    // stacks.
    if (c.actor->Input->GetMoveDir(way)) PushHero(c, way, {Fp::Point02, Fp::Point02});
  };
  // Has to follow the lines that add the functions, because the copy takes the row as it is at
  // this point.
  k["tk_baby"] = k["tk"];  // copies are heroes, too

  k["tkbullet"] = {.trace = {.map = 3296, .born = 3295}, .born = {InheritBonus}};
  k["tkbullet"].functions["IfCasterMPLowChangeAct"] = [](ActorCall& c) {
    if (c.root->Attr->GetMP(static_cast<int32_t>(PlayerSkillGroup::Skill1)) < Fp::Point02) {
      // It is the root that changes its skill here, not the bullet that runs the function.
      ActorFuncUtils::ChangeSkill(c.root, "skillend");
    }
  };
}

}  // namespace zarn
