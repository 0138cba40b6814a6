/*
 * Adds the attack functions to a hero whose kind is already registered. Most look for the hero's
 * bullets by tag, box or current action, and then steer them, send new ones from their places, or
 * end them. Two functions keep order among the floating bullets: one spreads the pumps in an arc
 * above the hero, the other ends surplus bats and pumps across the whole battle.
 */
#include "app/battle/action/action_mgr.h"
#include "app/battle/actor/bullet_mgr.h"
#include "app/battle/core/battle_base.h"
#include "app/scripts/actors/heroes/hero_tools.h"
#include "app/scripts/actors/heroes/rc.h"
#include "app/scripts/actors/themes.h"
#include "app/scripts/runtime/buffs.h"
#include "app/scripts/runtime/motions.h"
#include "app/scripts/runtime/places.h"
#include "app/scripts/runtime/scans.h"
#include "app/scripts/runtime/triggers.h"

namespace zarn {
namespace {

// Searches allied bullets, which can include those of another hero; a caller that wants only its
// own must compare the root.
List<Ptr<BulletObj>> BulletsInBox(const ActorCall& c) {
  Scan scan{CornerBox(c.p), ActorTargetSort::Default, ActorTargetFactionFilter::ally};
  scan.filter.ReqPlTag = c.p.GetS("scanTag");
  return ScanBullets(c.actor, scan);
}

void SendFrom(const ActorCall& c, int id, const std::string& action, Fp2 at) {
  Shoot(c.actor, {id, action, at, Fp2{c.root->DirFp(), 0}, 1, LastSkill(c.root)});
}

Fp2 NewOffset(const ActorCall& c) { return {c.p.GetFp("new_x"), c.p.GetFp("new_y")}; }

// Ends the hero's bullets whose current action is one of the two names. With both names empty it
// leaves at once.
void EndNamed(const ActorCall& c) {
  const std::string names[] = {c.p.GetS("deleteBulletName1"), c.p.GetS("deleteBulletName2")};
  if (names[0].empty() && names[1].empty()) return;
  for (const auto& bullet : OwnBullets(c.root)) {
    if (std::ranges::count(names, bullet->ActionMgr->CurrentActionName()) > 0) bullet->OnActionChangeToDestroy();
  }
}

// Either steers or sends, not both: if the box holds a fitting bullet, all those found change
// action, and nothing is sent or ended. Only an empty box leads to a new bullet ahead of the hero.
void SteerOrSend(ActorCall& c) {
  const int id = c.p.GetI("bulletId");
  const std::string action = c.p.GetS("changeAct"), first = c.p.GetS("bulletAction");
  const Fp2 offset = NewOffset(c);
  if (!c.p.Has("bulletId")) return;
  const auto found = BulletsInBox(c);
  for (const auto& bullet : found) bullet->ActionMgr->ChangeAction(action);
  if (!found.empty()) return;
  SendFrom(c, id, first, Ahead(c.root, offset));
  EndNamed(c);
}

// Sends exactly one bullet in either case: from the first found bullet that belongs to this hero,
// or else from ahead of the hero with the other action. Only the second way ends the named
// bullets, and it does so before sending.
void SendFromFound(ActorCall& c) {
  const int id = c.p.GetI("bulletId");
  const std::string action = c.p.GetS("bulletAction"), otherwise = c.p.GetS("new_bulletAction");
  const Fp2 offset = NewOffset(c);
  if (!c.p.Has("bulletId")) return;
  const Fp2 own = Ahead(c.root, offset);
  for (const auto& bullet : BulletsInBox(c)) {
    if (RootOf(bullet) == c.root) return SendFrom(c, id, action, bullet->PositionFp());
  }
  EndNamed(c);
  SendFrom(c, id, otherwise, own);
}

void SendFromAll(ActorCall& c) {
  // Here a missing id is an error, unlike in the two functions above, which quietly return.
  if (!c.p.Has("new_bulletId")) throw ArgumentError("new_bulletId");
  const int id = c.p.GetI("new_bulletId");
  const std::string action = c.p.GetS("new_bulletAction");
  const Fp2 offset = NewOffset(c);
  for (const auto& bullet : BulletsInBox(c)) {
    // Only x follows the hero's facing: an offset of {1, .5} becomes {-1, .5} when the hero looks
    // left.
    SendFrom(c, id, action, bullet->PositionFp() + offset * Fp2{c.root->DirFp(), 1});
  }
}

// An arc above the hero
void ArrangePumps(ActorCall& c) {
  const auto pumps = OwnBullets(c.player, "rcbulletF", "6434");
  AddMotionData follow;
  follow.MotionType = AddMotionType::TrackTarget;
  follow.DeltaY = 1.2_fp;
  follow.CanInterrupt = false;
  follow.TrackTargetBindPos = ActorBindPos::BehitBoxCenter;
  follow.DurationEx = follow.TrackDurEx = 999;
  follow.TrackInitSpeedEx = follow.MaxSpeedEx = follow.TrackAccelerateEx = 999;
  follow.NoTargetEndAction = false;
  follow.Tag = "6434";
  // Three pumps get the places -1, 0 and 1: x offsets of -.4, 0 and .4, and heights of 1.1, 1.2
  // and 1.1. An even number leaves the middle empty, as with -.5 and .5 for two.
  Fp place = -(Fp(pumps.Count() - 1) * Fp::Point5);  // from the middle
  for (const auto& pump : pumps) {
    follow.TrackTargetOffsetX = place * .4_fp;
    follow.TrackTargetOffsetY = 1.2_fp - place * place * .1_fp;
    place += 1;
    const auto& motions = pump->MotionMgr->FindByTag(follow.Tag);
    // Changes the tracking motion the pump already has instead of stacking a second one. A pump
    // without such a motion is left alone but still takes up its place in the arc.
    if (!motions.empty()) motions[0]->InitWithParams(motions[0]->Owner, &follow);
  }
}

// Bats and pumps of all heroes: bats go first, and of each kind the newest.
void LimitSwarm(ActorCall&) {
  constexpr int most = 12;
  const auto bullets = BattleBase::Cur->BulletMgr->BulletList;
  // Starts below zero, so it turns positive only beyond the limit: 14 bullets give 2 to end, 12
  // give 0.
  int surplus = -most;
  for (const auto& bullet : bullets) {
    surplus += bullet->ActionGroupID() == "rcbullet" || bullet->ActionGroupID() == "rcbulletF";
  }
  for (const char* kind : {"bats", "pump"}) {
    // Walks from the back of the list, where the newest are. Pumps are touched only if ending bats
    // wasn't enough.
    for (auto bullet = bullets.rbegin(); bullet != bullets.rend() && surplus > 0; ++bullet) {
      if ((*bullet)->ActionMgr->CurrentActionName().find(kind) == std::string::npos) continue;
      (*bullet)->DeactivateOnDeadEnd();
      --surplus;
    }
  }
}

}  // namespace

void AddHeroesRcAttacks(ScriptKinds& k) {
  // AddHeroesRc assigns this whole kind afresh, so it must run before this function, or everything
  // added here is lost.
  ActorFuncs& f = k["rc"].functions;
  f["ScanBulletsNumAndChangeAction"] = [](ActorCall& c) {
    const std::string action = c.p.GetS("Action"), few = c.p.GetS("ChangeAct"), enough = c.p.GetS("ChangeActNew");
    const int wanted = c.p.GetI("Num");  // none: 0
    const auto bullets = OwnBullets(c.root, c.p.GetS("BulletLogic"), c.p.GetS("BulletTag"));
    const auto count =
        std::ranges::count_if(bullets, [&](const auto& one) { return one->ActionMgr->CurrentActionName() == action; });
    return !c.actor->ActionMgr->ChangeAction(count < wanted ? few : enough);
  };
  f("ScanBulletAndChangeActOrCreateNew", "bullet $bullet_id") = SteerOrSend;
  f("ScanBulletAndCreateNew_MustCreate", "bullet $bullet_id") = SendFromFound;
  f("ScanBulletsAndCreateNew", "bullet $bullet_id") = SendFromAll;
  f["DashLoop"] = [](ActorCall& c) { return RunOn(c, c.p.GetS("nextAction")); };
  f["Sort"] = ArrangePumps;
  f("AddBuffIfCasterHaveBuff", "buff 3006, buff rc_64361") = [](ActorCall& c) {
    const Fp str = c.p.GetFp("str", .2_fp);
    const int count = BuffStack(c.root, "skill_times"), most = c.p.GetI("maxstack", 99);
    if (count < 2) return;
    // Counts the whole stack up to the limit: with str .2, a stack of 3 gives .6. A stack below 2
    // gives nothing.
    AddBuff(c.actor, {"rc_64361", 2, str * std::min(count, most), c.root});
    if (Trigger(c.root, 6407)) AddBuff(c.actor, {"3006", 2, 1, c.root});
  };
  f["ExpandWarnStart"] = [](ActorCall& c) { ParamsOf(c.actor).Set(ultraScale, 0); };
  f["ExpandWarn"] = ChargeUltra;
  // The list lives in the hero's script, so the turn is remembered between calls until Renew
  // clears it.
  f["ScanBulletsAndChangeAction_lightrod"] = [](ActorCall& c) { SetOffInTurn(c, c.As<ActorJs_rc>()->m_bulletObjSwitch); };
  f["LimitBatPump"] = LimitSwarm;
}

}  // namespace zarn
