/*
 * Answers small questions about the hits, actors and parameters that arrive with a BuffCall, so
 * that the buff functions can stay short. The effect helpers turn parameters into a place and a
 * scale, and ShowShieldHit fits its effect to the carrier's body before it tells the caster's
 * triggers. IsStruggling relies on the shared lastTurn, which has to be written while the buff
 * still runs.
 */
#include "app/scripts/buff_funcs/buff_tools.h"

#include "app/battle/actor/actor_script_mgr.h"
#include "app/battle/actor/actor_util.h"
#include "app/battle/player/i_input.h"
#include "app/scripts/actors/guests.h"

namespace zarn {

std::string HitId(const Ptr<ActorHitResult>& hit) { return hit && hit->HitData ? hit->HitData->Id : std::string(); }

bool CountsForCombo(const Ptr<ActorHitResult>& hit) {
  // The hit itself must exist, as only its data and the victim part are checked. A hit without
  // either counts.
  return !hit->HitData || !hit->HitData->Victim || !hit->HitData->Victim->NoCombo;
}

bool ByAttack(const Ptr<ActorHitResult>& hit) {
  const int group = hit ? hit->SkillGroup() : 0;
  // The second test is a range over the enum's numbers, so a group placed between AttackAir and
  // LongAttack counts as an attack too.
  return group == static_cast<int>(PlayerSkillGroup::Attack) ||
         (group >= static_cast<int>(PlayerSkillGroup::AttackAir) && group <= static_cast<int>(PlayerSkillGroup::LongAttack));
}

std::string ActionOf(const Ptr<ActorBase>& actor) {
  return actor && actor->ActionMgr ? actor->ActionMgr->CurrentActionName() : std::string();
}

void SetStack(const Ptr<Buff>& buff, int stack) {
  if (buff && buff->Owner) buff->Owner->ChangeBuffStack(buff->Idx(), stack);
}

bool IsListed(ParamSet& p, const std::string& name) {
  for (int i = 1; i < 99; ++i) {
    const std::string listed = p.GetS("act" + std::to_string(i));
    // Compared before the test for empty, so an empty name matches the first gap. With act1 and
    // act2 filled, a name that is neither stops at act3; act98 is the last one read.
    if (listed == name) return true;
    if (listed.empty()) return false;
  }
  return false;
}

TargetScanParamRarelyUsed FilterOf(const BuffCall& c) {
  TargetScanParamRarelyUsed filter;
  filter.MergeFromParamSet(&c.p);
  return filter;
}

ActorTargetFactionFilter FactionOf(const BuffCall& c) {
  const std::string name = c.p.GetS("TargetFilter");
  return name.empty() ? ActorTargetFactionFilter::enemy : Named(name, ActorTargetFactionFilter::all);
}

List<Ptr<BulletObj>> ThrownNear(const BuffCall& c) {
  const Fp2 center = Center(c.actor);
  // The centre is already a place in the world, so the scan must not take it relative to the
  // actor.
  Scan scan{.local = false};
  scan.range.SetCenterRadius(center.x, center.y, c.Str(), c.Str());
  scan.filter.ReqPlTag = "Throw";
  return ScanBullets(c.actor, scan);
}

Fp2 EffectPlace(const BuffCall& c) {
  const Fp x = c.p.GetFp("offsetx"), y = c.p.GetFp("offsety");
  constexpr auto none = static_cast<ActorBindPos>(-1);
  const ActorBindPos point = Named(c.p.GetS("bindPos"), none);
  if (point != none) return At(c.actor, point);
  return x == Fp::Zero ? c.actor->PositionFp() : c.actor->TransformPointToGlobal({x, y});
}

Fp2 EffectScale(const BuffCall& c) {
  const Fp given = c.p.GetFp("scale"), scale = given == Fp::Zero ? Fp::One : given;
  return {c.p.GetI("front") == 1 ? scale * c.actor->DirFp() : scale, scale};
}

Fp BodyScale(const Ptr<ActorBase>& actor, Fp usualHeight) {
  // A body 3.2 high at scale 2 gives 3.2 / 1.6 / 2 = 1, because the actor's scale enlarges the
  // effect once more.
  return ActorUtil::BodyHeight(*actor) / usualHeight / actor->Scale();
}

void ShowShieldHit(const BuffCall& c, Fp2 at) {
  const Fp given = c.p.GetFp("scale"), scale = (given == Fp::Zero ? Fp::One : given) * BodyScale(c.actor);
  const Fp side = c.p.GetI("front") == 1 && c.attacker ? -c.attacker->DirFp() : Fp::One;
  SceneEffect(c.p.GetS("effect"), at, {scale * side, scale}, 0, c.p.GetFp("lifeOverride"));
  c.actor->PlayAudio(c.p.GetS("audio"));
  c.root->TriggerMgr->NotifyEvent(PlayerBattleTriggerType::ShieldBehit, "", c.obj, c.foe);
}

void Vanish(const Ptr<PlayerObj>& player, const std::string& action) {
  player->OnHPZero(false, true, nullptr);
  player->DeactivateOnDeadEnd();
  if (!action.empty()) player->ActionMgr->ChangeAction(action);
}

bool SparesIce(const Ptr<ActorHitResult>& hit) {
  const Ptr<ActorBase> attacker = hit ? hit->Attacker : nullptr;
  const Ptr<ActorJs_base> script = attacker && attacker->ScriptMgr ? attacker->ScriptMgr->BindingObjectCs() : nullptr;
  return (Cast<ActorJs_morve>(script) || Cast<ActorJs_morvebullet>(script)) &&
         HitId(hit) == ActorJs_morve::WontBreakIceHitIDs;
}

bool IsStruggling(const Ptr<ActorBase>& actor) {
  if (!actor->Input) return false;
  // The time in lastTurn starts at 9999, so without a turn only a recent command counts.
  return actor->Input->GetLastestCmdHistory(true, .5_fp).Cmd != InputCmd::None || lastTurn->time < .5_fp;
}

}  // namespace zarn
