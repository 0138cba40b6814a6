/*
 * Gathers steps that the scripts of several heroes share: choosing an actor along a steered way,
 * entering an action partway through, setting off bullets in pairs, summoning, and reading lent
 * skills. The functions keep no state of their own. What has to last from one call to the next
 * lies in the actor's countdowns and parameters, or in a list that the caller keeps.
 */
#include "app/scripts/actors/heroes/hero_tools.h"

#include "app/battle/action/action_mgr.h"
#include "app/battle/actor/actor_attr_mgr.h"
#include "app/battle/actor/actor_count_down.h"
#include "app/battle/actor/view/actor_effect_mgr.h"
#include "app/battle/buff/buff_mgr.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/player/i_input.h"
#include "app/battle/player/player_skill.h"
#include "app/battle/player/player_skill_chain.h"
#include "app/battle/player/player_skill_mgr.h"
#include "app/scripts/runtime/buffs.h"
#include "app/scripts/runtime/bullets.h"
#include "app/scripts/runtime/copies.h"
#include "app/scripts/runtime/motions.h"
#include "app/scripts/runtime/places.h"
#include "app/scripts/runtime/scans.h"
#include "app/scripts/runtime/timing.h"
#include "app/vfx/vfx_effect_hub.h"
#include "config/xlsx_fixed_point/skill_activate.h"
#include "math/support/pvp_define.h"

namespace zarn {

Fp2 Unit(Fp2 way) {
  // A length below Epsilon is not divided by, so a zero way comes back as it is. (3, 4) has length
  // 5 and becomes (.6, .8).
  const Fp length = MathFp::length(way);
  return length < Fp::Epsilon ? way : way * Fp2(Fp::One / length);
}

Fp2 Steering(const Ptr<ActorBase>& actor) { return Unit(actor->Input->GetMoveDirSimple()); }

Ptr<ActorBase> PickAlong(const Ptr<ActorBase>& from, const List<Ptr<ActorBase>>& found, Fp2 way, ActorBindPos point) {
  // The first round takes only actors within about 26 degrees of the way, the second those within
  // 60. With the way (1, 0), one at (5, 0) is picked over a nearer one at (1, 1), whose cosine is
  // about .71. The way must have length 1, or the dot product is no cosine; a zero way finds
  // nobody.
  for (const Fp leastCosine : {.9_fp, .5_fp}) {
    Ptr<ActorBase> best;
    Fp nearest = 9999;
    for (const auto& actor : found) {
      if (!actor) continue;
      const Fp2 away = At(actor, point) - At(from, point);
      const Fp distance = MathFp::length(away);
      // The added .001 keeps the division valid for an actor at the very same point; its cosine is
      // 0, so it is not picked.
      const Fp cosine = MathFp::dot(away / Fp2(distance + Fp::Point001), way);
      if (cosine >= leastCosine && distance < nearest) {
        best = actor;
        nearest = distance;
      }
    }
    if (best) return best;
  }
  return {};
}

bool EnterAt(const Ptr<ActorBase>& actor, const std::string& action, Fp time) {
  // The plain change decides whether the action is allowed. Only then is it entered again at the
  // given time, and the result of that second change is ignored.
  return actor->ActionMgr->ChangeAction(action) && (actor->ActionMgr->ChangeActionByParams({action, {}, time}), true);
}

void ActWhenAlone(ActorCall& c) {
  const std::string action = c.p.GetS("action");
  if (!ScanOne(c.actor, {CornerBox(c.p)})) c.actor->ActionMgr->ChangeAction(action);
}

void SlideToHeight(ActorCall& c) {
  const std::string action = c.p.GetS("action");
  const Fp offset = c.p.GetFp("offsetY");
  // The countdown of .1 lets only the first of several quick hits start the motion.
  if (!c.hit->Target || c.actor->ActionCountDown->GetCountDown("MatchYOnHit") > Fp::Zero) return;
  c.actor->ActionCountDown->SetCountDown("MatchYOnHit", Fp::Point1);
  c.actor->ActionMgr->ChangeAction(action);
  // With the target at height 3, the actor at 1 and an offset of .5, the way to go is 1.5 upwards.
  const Fp height = c.target->PositionFp().y - c.actor->PositionFp().y - offset;
  StartMotion(c.actor, {AddMotionType::Linear, {0, height}, Fp::Point2, false, false});
}

bool SwitchSkill(const Ptr<PlayerObj>& player, const std::string& action, PlayerSkillGroup group) {
  using enum ActionSwitchSkillCheck;
  player->ActionMgr->ChangeToSkillByActionName(action, static_cast<int32_t>(group),
                                               static_cast<int32_t>(GroundState | MP | ActiveState));
  // False comes back whether or not the switch worked, so a caller can't learn the outcome from
  // it.
  return false;
}

bool RunOn(ActorCall& c, const std::string& action) {
  const Fp speed = c.p.GetFp("runspeed");
  c.player->ActionMgr->ChangeAction(action);
  c.player->ActionMgr->DeltaMoveByInput({c.actor->DirFp(), 0}, {speed, 0}, BattleBase::Cur->BattleTimeDeltaInFrame);
  return false;
}

void SetOffInTurn(ActorCall& c, List<Held<BulletObj>>& bullets) {
  const std::string group = c.p.GetS("BulletLogic"), tag = c.p.GetS("BulletTag"), action = c.p.GetS("Action");
  const int firing = FiringIndex(c);
  // The bullets are gathered at the first firing only; later firings rely on the caller handing in
  // the same list.
  if (firing == 0) {
    const auto found = OwnBullets(c.root, group, tag);
    bullets.assign(found.begin(), found.end());
  }
  const List<Held<BulletObj>> all = bullets;
  // Firing 0 takes the bullets 0 and 1, firing 1 takes 2 and 3. Of five bullets, firing 2 sets off
  // just the last. The loop runs over a copy, so it isn't disturbed if an action changes the
  // caller's list.
  for (int i = 2 * firing; i < std::min(all.Count(), 2 * firing + 2); ++i) {
    const Ptr<BulletObj> bullet = all[static_cast<size_t>(i)];
    // Time has passed since the list was made, so each bullet has to prove again that it exists,
    // is active and still has the group and tag.
    const bool isSame = bullet && bullet->ActiveState == ActorActivity::Active && bullet->ActionGroupID() == group;
    if (isSame && HasTag(bullet, tag)) bullet->ActionMgr->ChangeAction(action);
  }
}

std::string Skinned(const Ptr<ActorBase>& actor, std::string effect) {
  // The replacement is written into the local copy of the name. Without an actor or an effect
  // manager the name comes back unchanged.
  if (const Ptr<ActorEffectMgr> effects = actor ? actor->EffectMgr() : nullptr) effects->TryEffectReplace(effect);
  return effect;
}

// ---- Summoning

Ptr<PlayerObj> SummonAsTold(const ActorCall& c, const BattleUtilsJs::SummonMonsterParams& monster) {
  // The start is taken from the call before the monster exists and is handed on only if the summon
  // worked.
  const SummonedStart start(c);
  const Ptr<PlayerObj> npc = BattleUtilsJs::SummonMonster(c.root, monster);
  if (npc) start.Give(c, npc);
  return npc;
}

void SummonWithLimit(ActorCall& c) {
  // For both parameters -1 means not given: the faction is then left alone, and no surplus is
  // ended.
  const int faction = c.p.GetI("faction", -1), limit = c.p.GetI("limit_num", -1);
  const std::string tag = c.p.GetS("tag1");
  BattleUtilsJs::SummonMonsterParams monster;
  monster.ParseJsonObj(c.p.json);
  const Ptr<PlayerObj> npc = SummonAsTold(c, monster);
  if (!npc) return;
  if (faction != -1) npc->ChangeFaction(faction);
  if (limit != -1) EndSurplus(c.actor, tag, limit);
}

// ---- Lent skills

Ptr<PlayerSkill> LentSkill(const Ptr<PlayerObj>& player, int32_t skillId) {
  // CustomUse2 is searched first and wins if both groups hold the skill. Only the first skill of a
  // chain counts.
  for (const auto group : {PlayerSkillGroup::CustomUse2, PlayerSkillGroup::CustomUse1}) {
    const Ptr<PlayerSkillChain> chain = (*player->SkillMgr)[static_cast<int32_t>(group)];
    const Ref<PlayerSkill> skill = chain ? chain->FirstSkill() : nullptr;
    if (skill && skill->SkillId == skillId) return skill;
  }
  return {};
}

Fp LentValue(const ActorCall& c, int32_t index, Fp otherwise) {
  const Ptr<PlayerSkill> skill = c.root->LastSkill();
  return skill ? skill->AttrValue(index) : otherwise;
}

void StopLentPause(ActorCall& c, const std::string& buff) {
  const Ptr<Buff> reason = FindBuff(c.root, buff);
  const Ref<SkillActivateFixedPointWrap> skill = reason ? LastSkill(c.root) : nullptr;
  // A missing buff or skill gives group 0. That must stay different from both CustomUse groups,
  // because reason is read without a check further down.
  const auto group = static_cast<PlayerSkillGroup>(skill ? skill->Group() : 0);
  if (group != PlayerSkillGroup::CustomUse1 && group != PlayerSkillGroup::CustomUse2) return;
  AddBuff(c.root,
          {group == PlayerSkillGroup::CustomUse1 ? "1112_mpSpeed_g9" : "1112_mpSpeed_g10", reason->Duration(), 0, c.root});
}

void ChargeUltra(ActorCall& c) {
  const Ptr<Buff> buff = FindBuff(c.actor, "skill_times2");
  // Each stack counts .5 and the running time is added, then the sum is halved: 2 stacks and .4
  // give .7. The stored value has no upper limit, so whoever reads it has to clamp it. Without the
  // buff 0 is stored.
  const Fp scale = buff ? (Fp(buff->Stack()) * Fp::Point5 + buff->TimeEllapsed) / 2 : Fp::Zero;
  ParamsOf(c.actor).Set(ultraScale, scale);
  if (!buff || !c.actor->EffectMgr()) return;
  // Only the visible width is clamped, to between 1 and 1.5; a scale of .7 gives 1.35.
  const float wide = 1 + 0.5f * std::clamp(PvpDefine::GetFloatSafe(scale), 0.f, 1.f);
  if (const auto effect = c.actor->EffectMgr()->FindEffectByName("Role/Rc/rc_xuli_02")) {
    effect->transform().SetLocalScale({wide, 1, wide});
  }
}

}  // namespace zarn
