/*
 * Finds bullets by owner, logic and tag, and changes their action, target or parameters, gives
 * them buffs, shoots from them or ends them. AddOwnBullets registers everything, with the help of
 * one group that works on lists of the root's bullets and one that works on the calling bullet.
 * Whose bullets are meant differs: some functions ask for those of c.actor, others for those of
 * c.root.
 */
#include "app/battle/action/action_mgr.h"
#include "app/battle/actor/attr_util.h"
#include "app/battle/actor/bullet_obj.h"
#include "app/battle/buff/buff.h"
#include "app/battle/player/actor_target_mgr.h"
#include "app/scripts/actor_funcs/themes.h"
#include "app/scripts/runtime/buffs.h"
#include "app/scripts/runtime/bullets.h"
#include "app/scripts/runtime/held.h"

namespace zarn {
namespace {

// The root player's, by "BulletLogic" and "BulletTag".
List<Ptr<BulletObj>> ListedBullets(const ActorCall& c) {
  return OwnBullets(c.root, c.p.GetS("BulletLogic"), c.p.GetS("BulletTag"));
}

bool IsIn(const Ptr<BulletObj>& bullet, const std::string& action) {
  return bullet->ActionMgr->CurrentActionName() == action;
}
// An empty name matches any bullet here. Functions where a missing name must match none test for
// that themselves and use IsIn.
bool IsInOrAny(const Ptr<BulletObj>& bullet, const std::string& action) { return action.empty() || IsIn(bullet, action); }

void EndBullets(const List<Ptr<BulletObj>>& bullets) {
  for (const auto& bullet : bullets) bullet->OnActionChangeToDestroy();
}

// The last "MaxNum" are left alone.
void ChangeActions(ActorCall& c) {
  const std::string wanted = c.p.GetS("BulletAction"), action = c.p.GetS("Action"), buff = c.p.GetS("Buff");
  const Fp dur = c.p.GetFp("Dur", 999), strength = c.p.GetFp("Str", 1);
  const int kept = c.p.GetI("MaxNum");
  const List<Ptr<BulletObj>> bullets = ListedBullets(c);
  // With 5 bullets and a MaxNum of 2, indexes 0 to 2 are handled. With fewer bullets than MaxNum
  // the limit is negative and the loop doesn't run.
  for (int i = 0; i < bullets.Count() - kept; ++i) {
    const Ptr<BulletObj> bullet = bullets[static_cast<size_t>(i)];
    if (IsInOrAny(bullet, wanted)) bullet->ActionMgr->ChangeAction(action);
    // The buff doesn't depend on "BulletAction": a bullet in another action keeps that action but
    // still gets the buff.
    if (!buff.empty()) AddBuff(bullet, {buff, dur, strength});
  }
}

void ShootFromEach(ActorCall& c) {
  const int id = c.p.GetI("bullet_id");
  const std::string action = c.p.GetS("bullet_action");
  const Fp side = c.actor->DirFp();
  // Offset and direction are mirrored by the actor's facing, not by that of each bullet. A pos_x
  // of 2 becomes -2 when the actor faces left.
  const Fp2 offset{c.p.GetFp("pos_x") * side, c.p.GetFp("pos_y")}, dir{c.p.GetFp("dir_x", 1) * side, c.p.GetFp("dir_y")};
  if (!c.root) return;
  for (const auto& bullet : ListedBullets(c))
    Shoot(c.root, {id, action, bullet->PositionFp() + offset, dir, 1, LastSkill(c.root)});
}

// Whom the bomb hits has it from now on.
bool HandBombOver(ActorCall& c) {
  const Ptr<BulletObj> bomb = c.actor->AsBullet();
  // True also stands for a call that isn't from a bullet or has no hit. False means there was a
  // hit, but the bomb stays with whom it had.
  if (!bomb || !c.hit) return true;
  if (!c.foe || c.foe == bomb->TargetMgr->GetDefaultTarget()) return false;
  // The bomb carries 80671_cd for 1 after each change, which keeps it from jumping straight back
  // between two foes that stand close together.
  if (FindBuff(bomb, "80671_cd") || HasTag(c.foe, "fenshen")) return false;
  bomb->TargetMgr->ClearAll();
  // The new target is set before the action changes, so "countdownBomb" begins with the right one.
  bomb->TargetMgr->SetTarget(c.foe);
  bomb->ActionMgr->ChangeAction("countdownBomb");
  const Fp time = ParamsOf(bomb).GetFp("dur");
  // The effect that belongs to the previous holder is ended before the new foe gets the countdown.
  EndSoon(FindBuff(bomb, "80671_effect"));
  AddBuff(bomb, {"80671", time, 1, c.foe});
  AddBuff(bomb, {"80671_cd", 1, 1, c.foe});
  return true;
}

void AddListedBullets(ActorFuncs& f) {
  f["ScanBulletAndSetExtParams"] = [](ActorCall& c) {
    const std::string action = c.p.GetS("BulletAction"), key = c.p.GetS("key");
    if (!c.p.Has("value")) return;
    // The tag is read from "ScanTag" here, not from "BulletTag", so ListedBullets can't be used.
    for (const auto& bullet : OwnBullets(c.root, c.p.GetS("BulletLogic"), c.p.GetS("ScanTag"))) {
      // The value is passed on as raw JSON, so it isn't forced into a number or a string on the
      // way.
      if (IsInOrAny(bullet, action)) ParamsOf(bullet).Set(key, c.p.json["value"]);
    }
  };
  f("ScanBulletAndAddBuff", "buff $Buff") = [](ActorCall& c) {
    const std::string action = c.p.GetS("Action");
    const BuffGrant buff{c.p.GetS("Buff"), c.p.GetFp("Dur"), c.p.GetFp("Str"), c.root};
    for (const auto& bullet : ListedBullets(c)) {
      // Without an "Action" no bullet gets the buff, unlike the neighbouring functions, where an
      // empty name means all.
      if (!action.empty() && IsIn(bullet, action)) AddBuff(bullet, buff);
    }
  };
  f["ScanBulletAndChangeDir"] = [](ActorCall& c) {
    const std::string action = c.p.GetS("BulletAction");
    for (const auto& bullet : ListedBullets(c)) {
      if (IsInOrAny(bullet, action)) ActorUtilJs::TurnToTarget(c.root, bullet, false);
    }
  };
  f["ScanBulletsAndChangeAction"] = ChangeActions;
  f("ScanBulletsAndCreateBullet", "bullet $bullet_id") = ShootFromEach;
}

void AddCallingBullet(ActorFuncs& f) {
  f["BulletActionChange"] = [](ActorCall& c) {
    const std::string action = c.p.GetS("bulletaction"), own = RootOf(c.actor)->ActionMgr->CurrentActionName();
    // playeraction1 to playeraction7 name the hero's actions during which the bullet stays as it
    // is. Numbers may be left out, since each key is tested for itself.
    for (int i = 1; i <= 7; ++i) {
      const std::string key = "playeraction" + std::to_string(i);
      if (c.p.Has(key) && c.p.GetS(key) == own) return;
    }
    c.actor->ActionMgr->ChangeAction(action);
  };
  f["BulletDamageScaleMul"] = [](ActorCall& c) {
    const Fp factor = c.p.GetFp("mul", 1);
    // The factor is multiplied in, so calls add up: two calls with 1.5 turn a scale of 1 into
    // 2.25.
    if (const Ptr<BulletObj> bullet = c.actor->AsBullet()) bullet->DamageScale *= factor;
  };
  f["BulletScale"] = [](ActorCall& c) {
    const Fp scale = c.p.GetFp("scale", 1);
    if (c.actor->AsBullet()) c.actor->SetScale(scale);
  };
  f["SyncBulletDirWithCaster"] = [](ActorCall& c) {
    if (c.actor->AsBullet() && c.root) c.actor->SetDirFp(c.root->DirFp());
  };
  f("countdownBombChangeTarget", "buff 80671, buff 80671_cd") = HandBombOver;
}

}  // namespace

void AddOwnBullets(ActorFuncs& f) {
  f["BulletAction"] = [](ActorCall& c) {
    const std::string action = c.p.GetS("Action");
    for (const auto& bullet : OwnBullets(c.actor, c.p.GetS("Bullet"), c.p.GetS("Tag")))
      bullet->ActionMgr->ChangeAction(action);
  };
  f["BulletClearTarget"] = [](ActorCall& c) {
    for (const auto& bullet : OwnBullets(c.actor, c.p.GetS("Bullet"), c.p.GetS("Tag")))
      bullet->TargetMgr->SetTarget(nullptr);
  };
  f["ClearSelfBullets"] = [](ActorCall& c) {
    for (const auto& bullet : OwnBullets(c.actor)) {
      // Only here does the "noDestroy" tag protect a bullet. The Delete functions below end tagged
      // ones too.
      if (!HasTag(bullet, "noDestroy")) bullet->OnActionChangeToDestroy();
    }
  };
  f["DeleteBullet"] = [](ActorCall& c) { EndBullets(OwnBullets(c.root)); };
  f["DeleteBulletByTag"] = [](ActorCall& c) { EndBullets(OwnBullets(c.root, "", c.p.GetS("tag"))); };
  f["DeleteBulletByActionName"] = [](ActorCall& c) {
    const std::string action = c.p.GetS("bullet_action");
    for (const auto& bullet : OwnBullets(c.root)) {
      // A missing "bullet_action" ends nothing; without this test, bullets that have no action
      // name could match the empty string.
      if (!action.empty() && IsIn(bullet, action)) bullet->OnActionChangeToDestroy();
    }
  };
  AddListedBullets(f);
  AddCallingBullet(f);
}

}  // namespace zarn
