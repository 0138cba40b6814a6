/*
 * Registers the functions of a chain bullet that a hero throws, and that then brings hero and
 * hooked target together. The bullet links its effect to the hero, and a motion tagged "drag" is
 * started on one of the two. The closing functions look for that tag to learn whether the pull is
 * over before they destroy the bullet. A target that can't be moved turns the bullet to its
 * explosion instead.
 */
#include "app/battle/action/action_mgr.h"
#include "app/battle/actor/actor_attack_box_manager.h"
#include "app/battle/actor/actor_attr_mgr.h"
#include "app/battle/player/actor_target_mgr.h"
#include "app/battle/player/i_input.h"
#include "app/battle/player/trigger/player_trigger_mgr.h"
#include "app/input/input_cmd_enum_helper.h"
#include "app/scripts/actors/heroes/hero_tools.h"
#include "app/scripts/actors/heroes/hz.h"
#include "app/scripts/actors/themes.h"
#include "app/scripts/runtime/buffs.h"
#include "app/scripts/runtime/effects.h"
#include "app/scripts/runtime/motions.h"
#include "app/scripts/runtime/places.h"
#include "config/xlsx_fixed_point/skill_activate.h"

namespace zarn {
namespace {

void StartDrag(const Ptr<ActorBase>& actor, const Ptr<ActorBase>& to) {
  // The target comes first because the motion tracks it, and the tag is what IsDragged looks for
  // later.
  actor->TargetMgr->SetTarget(to);
  AddMotionData drag = HzChain::Drag(1, 15, 25);
  drag.Tag = "drag";
  StartMotion(actor, drag);
}
bool IsDragged(const Ptr<ActorBase>& actor) { return !actor->MotionMgr->FindByTag("drag").empty(); }

// While the key of the skill is held, the hooked one comes to the hero; otherwise the hero goes there.
void DragHooked(ActorCall& c) {
  if (!c.root) return;
  const Ptr<ActorBase> hooked = c.actor->TargetMgr->GetDefaultTarget();
  const Ref<SkillActivateFixedPointWrap> skill = c.actor->AsBullet()->Ssss.SkillActivate;
  // A skill without an input key leaves this false, so the hero is the one to move.
  bool isHeld = false;
  if (InputCmd key{}; skill && !skill->Input().empty()) {
    InputCmdEnumHelper::TryParse(skill->Input(), key);
    const Ptr<InputCmdState> state = c.root->Input->GetCmdStatus(key);
    // Without a state for the key the call ends here, before the buff is removed or anything
    // moves.
    if (!state) return;
    isHeld = state->Pressing;
  }
  RemoveBuff(c.root, "addlooptime");
  using enum ActorAttrResistance;
  // Either resistance, or an armor type of 8 and up, rules out both ways of dragging, whether the
  // key is held or not.
  if (hooked &&
      (hooked->Attr->GetResistance(FixPosition) || hooked->Attr->GetResistance(NoBeGrab) || hooked->GetArmorType() > 7)) {
    c.actor->ActionMgr->ChangeAction("spchainExplo");
    return;
  }
  // The hero is drawn to the bullet itself, so this works with nothing hooked; the pull below
  // needs a hooked target.
  if (!isHeld) return StartDrag(c.root, c.actor);
  if (!hooked) return;
  StartDrag(hooked, c.root);
  c.root->TriggerMgr->NotifyEvent(PlayerBattleTriggerType::GrabSucc, "", c.obj, c.root);
}

bool ThrowLentChain(ActorCall& c) {
  if (!c.root) return false;
  Fp2 aim = HzChain::Aim(c.root);
  // Aim gives zero when the player doesn't steer, and the chain then flies the way the hero faces.
  if (aim == Fp2{}) aim.x = c.root->DirFp();
  AddTag(Shoot(c.root, {100014, "spchain", HitCenter(c.root), aim, 1, LastSkill(c.root)}), "hz_spchain");
  return true;
}

bool ExplodeLentChain(ActorCall& c) {
  const Ptr<ActorBase> hero = RootOf(c.actor);
  if (!hero) return true;
  const Fp2 from = c.actor->PositionFp(), to = Center(hero);
  // The hit box and the flash cover the same stretch, from the bullet to the center of the hero,
  // and the link started by LinkBulletFX is taken down after them.
  c.actor->AttackBoxMgr->SetCustomHitBoxByStartEndPos(0, "hz_spchainExplo_teacher", from, to, 1, .1_fp, true);
  HzChain::Flash(hero, "Role/Hzm/hz_chain_05", from, to - from, {{"smoke01", 10}, {"lizi01", 5}, {"sharp01", 20}});
  StopEffect(c.actor, "Role/Hzm/hz_chain_01");
  StopEffect(c.actor, "Role/Hzm/hz_chain_02");
  return false;
}

}  // namespace

void AddHeroesHzLent(ScriptKinds& k) {
  k["teacher_hzbullet"] = {.trace = {.map = 3279}};
  ActorFuncs& f = k["teacher_hzbullet"].functions;
  f["LinkBulletFX"] = [](ActorCall& c) {
    if (const Ptr<ActorBase> hero = RootOf(c.actor)) {
      HzChain::Link(c.actor, "Role/Hzm/hz_chain_01", hero, ActorBindPos::BehitBoxCenter);
    }
  };
  f["DragMonsterToCaster"] = DragHooked;
  f["EndMotionAndDestroy"] = [](ActorCall& c) {
    const Ptr<ActorBase> hooked = c.actor->TargetMgr->GetDefaultTarget();
    // Both ends must have stopped, and with nothing hooked this does nothing; the function below
    // looks at the hero alone and so covers that case too.
    if (c.root && hooked && !IsDragged(c.root) && !IsDragged(hooked)) c.actor->OnActionChangeToDestroy();
  };
  f["EndMotionAndDestroyTimeEnd"] = [](ActorCall& c) {
    if (c.root && !IsDragged(c.root)) c.actor->OnActionChangeToDestroy();
  };
  f("Create_spchain_teacher", "bullet 100014") = ThrowLentChain;
  f("spchainExplo", "effect Role/Hzm/hz_chain_05") = ExplodeLentChain;
  f["AddMP_teacher"] = [](ActorCall& c) {
    const int count = BuffStack(c.root, "teacherSkill_hz");
    // Each stack of the buff is worth one point, and without stacks the last skill isn't looked up
    // at all.
    if (count > 0) c.root->Attr->ChangeMPBy(count, LastSkill(c.root)->Group());
  };
  f["StopTeacherCD"] = [](ActorCall& c) { StopLentPause(c, "hz_HP_Aurora"); };
}

}  // namespace zarn
