/*
 * Sets up a summoned frog, makes it leap and clears it away. GrowFrog takes size and buffs from
 * the owner's last skill and talents, and the end of the same buff destroys the kept bullet and
 * plays the closing action.
 */
#include "app/battle/player/player_skill.h"
#include "app/scripts/buff_funcs/buff_tools.h"
#include "app/scripts/runtime/motions.h"

namespace zarn {
namespace {

void GrowFrog(BuffCall& c) {
  if (!c.player || !c.owner) return;
  // The size is written up to three times and the last one stays: the buff's strength, then the
  // skill's value, then 3 with 6430.
  c.actor->SetScale(c.Str());
  const Ptr<PlayerSkill> skill = c.owner->LastSkill();
  if (skill && c.owner->ActorName() != "rc") {  // a lent skill brings its own values
    c.actor->SetScale(skill->AttrValue(0));
    AddBuff(c.actor, {"frog_hpChange", 999, skill->AttrValue(1), c.owner});
    AddBuff(c.actor, {"1304", 999, skill->AttrValue(2), c.owner});
  }
  if (Trigger(c.owner, 6430)) c.actor->SetScale(3);
  if (Trigger(c.owner, 6431)) AddBuff(c.actor, {"frog_invincible", 999, 1, c.owner});
}

void Leap(BuffCall& c) {
  AddMotionData leap;
  leap.MotionType = AddMotionType::ParabFree;
  leap.DurationEx = c.Dur();
  leap.StartSpeedX = 2;
  // Strength scales the height alone: at 2 the upward speed is 6, while the forward speed stays 2.
  leap.StartSpeedY = 3 * c.Str();
  leap.CanInterrupt = false;
  leap.InheriteRemainingSpeedWhenMotionEnds = true;
  AddBuff(c.actor, {"frog_stopai", .35_fp, 1, c.root});
  c.actor->ActionMgr->ChangeAction("jump");
  StartMotion(c.actor, leap);
}

}  // namespace

void AddHeroesFrogs(BuffFuncs& f) {
  f("Start_frog_initial", "buff 1304, buff frog_hpChange, buff frog_invincible") = GrowFrog;
  f["Start_frogfly"] = Leap;
  f["End_frog_attackdownstore"] = [](BuffCall& c) { c.actor->ActionMgr->ChangeAction("stand_Atk_down"); };
  f["End_frog_initial"] = [](BuffCall& c) {
    const Ptr<ActorBase> bullet = Kept(c.actor, "bullet");
    if (bullet && bullet->AsBullet()) bullet->OnActionChangeToDestroy();
    c.actor->ActionMgr->ChangeAction("dis");
  };
}

}  // namespace zarn
