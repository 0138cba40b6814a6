/*
 * Handles hits that belong to particular skills: they put a debuff on the foe, send out a pulse,
 * switch the action or set off another passive. What has to last from one hit to the next, such as
 * the count behind the pulses, is kept in the parameters of the hero and not in the bullet.
 */
#include "app/battle/action/action_mgr.h"
#include "app/battle/actor/actor_attr_mgr.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/player/actor_target_mgr.h"
#include "app/battle/player/player_skill.h"
#include "app/battle/player/trigger/player_trigger_mgr.h"
#include "app/scripts/actor_funcs/hit_tools.h"
#include "app/scripts/actor_funcs/themes.h"
#include "app/scripts/runtime/places.h"

namespace zarn {
namespace {

// With every tenth hit.
void PulseByTens(ActorCall& c) {
  const Fp damage = c.p.GetFp("dam", 1);
  if (!c.root || !c.target || HasTag(c.target, "Stuff") || !Hurts(c.hit)) return;
  ParamSet& params = ParamsOf(c.root);
  // The count is of the hits before this one: the first pulse comes when it reads 10, at the
  // eleventh hit, the next at the twenty-first. Hits on Stuff or without harm returned above and
  // don't count.
  const int count = params.GetI("PB_hittimes");
  if (count > 0 && count % 10 == 0) {
    ActorFuncUtils::CreateMaiChong(c.root, Center(c.target), damage, c.player, false, 0, "morve_maichong");
  }
  params.Set("PB_hittimes", count + 1);
}

}  // namespace

void AddSkillHits(ActorFuncs& f) {
  f("Teacher_es_BulletHit", "buff es_teacher_debuff") = [](ActorCall& c) {
    return !c.foe || (HasTag(c.foe, "Monster") && Give(c.foe, {"es_teacher_debuff", 5, 1, c.root}));
  };
  f("Teacher_jn_ice_sword", "buff 2107_start") = OnHit([](ActorCall& c) {
    const Ptr<PlayerSkill> skill = c.root->LastSkill();
    const Fp dur = skill ? skill->AttrValue(0) : Fp(3);
    return c.foe->Attr->HP() > Fp::One && Give(c.foe, {"2107_start", dur, 1, c.root});
  });
  f("Hit_morve_attack_PB_EX", "bullet 800002") = PulseByTens;
  f["Tr80331_BulletHit"] = [](ActorCall& c) {
    const Ptr<PlayerObj> last = AsPlayer(c.actor->TargetMgr->GetLastHit());
    // True means that the action was left alone; false follows the change of action.
    if (!last || last->PlayerObjType != PlayerObjType::MainHero) return true;
    c.actor->ActionMgr->ChangeAction("m_attack6_bt_1attack_san");
    return false;
  };
  f["Tr80401_End"] = [](ActorCall&) {
    const TriggerRef passive = Trigger(BattleBase::Cur->GetFirstNetMainPlayer(), 8040);
    if (passive) passive->SetCD(0, passive.n(0));
  };
  f("Tr24271_BulletHit", "buff 1116") = OnHit([](ActorCall& c) {
    const TriggerRef next = Trigger(c.root, 2429);
    // 2427 is just a condition; 2429 is the passive that gets triggered, so the hero needs both.
    if (next && Trigger(c.root, 2427)) c.root->TriggerMgr->TriggerTrigger(next, c.obj);
  });
  f("Tr10001_BulletHit", "buff 10001") = [](ActorCall&) {};
}

}  // namespace zarn
