/*
 * Runs an electric trap made of two posts, and a gate whose death wins the battle. At birth the
 * trap sets its scan range; GenerateRightTrap creates the second post and holds it, so that
 * CopyActionToOtherTrap can pass actions on to it. IntervalChargeCheck counts the checks that find
 * a player and starts "charge" once there are enough. The counters live in ActorJs_trap_electric,
 * where ClearHitTimes can set them back.
 */
#include "app/scripts/actors/monsters/traps.h"

#include "app/battle/action/action_mgr.h"
#include "app/battle/actor/view/actor_effect_mgr.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/core/player_obj_mgr.h"

#include "app/scripts/actors/themes.h"
#include "app/scripts/runtime/scans.h"
#include "app/vfx/vfx_effect_hub.h"
#include "config/xlsx_fixed_point/monster_config.h"
#include "math/support/pvp_define.h"
#include "math/trace/fsp_debuger.h"

namespace zarn {
namespace {

// Serves both as the width of the scanned zone and as the offset of the second post, so that the
// two change together.
constexpr Fp postDistance = 7.2_fp;
const Fp chargeSpeed = Fp::One - Fp::Point3 - Fp::Point05;  // of the effect

bool WatchGap(ActorJs_base& script) {
  Cast<ActorJs_trap_electric>(&script)->m_scanRange.SetMinMax(-postDistance, -.125_fp, 0, .125_fp);
  return true;
}

void MakeOtherPost(ActorCall& c) {
  MonsterStartParams start;
  start.MonsterConfig = XlsxFixedPoint::Xlsx::MonsterConfigFixedPoint().Get(901220);
  start.Pos = c.actor->PositionFp() + Fp2(postDistance, 0);
  start.Dir = 1;
  start.BornActionOverride = "copyCloseLoop";
  start.Caster = c.actor->RootCaster();
  const Ptr<ActorJs_trap_electric> self = c.As<ActorJs_trap_electric>();
  self->m_otherTrap = BattleBase::Cur->PlayerObjMgr->CreateMonsterActor(&start);
}

}  // namespace

void ActorJs_trap_electric::Renew() {
  m_otherTrap = {};
  m_chargeHitTimes = m_audioPlayedTime = 0;
  // Stands for a hit long ago, so the first check without a player counts as away.
  m_lastHitElapsedTime = 999;
}

void ActorJs_trap_electric::ChangeChargeTimeScale(Fp timeScale) {
  FSP_TRACK(3301, timeScale);
  const Ptr<ActorEffectMgr> effects = Actor->EffectMgr();
  const Ptr<VFXEffectHub> charge = effects ? effects->FindEffectByName("Scene/S05_p_02_01") : nullptr;
  if (charge) charge->SetTimeScale(PvpDefine::GetFloatSafe(timeScale), true);
}

// Comes every tenth of a second.
void ActorJs_trap_electric::IntervalChargeCheck() {
  if (ScanOne(Actor, {m_scanRange, ActorTargetSort::Default, ActorTargetFactionFilter::mainPlayer})) {
    m_lastHitElapsedTime = 0;
    ++m_chargeHitTimes;
    // Sounds at count 0 and then at each seventh check with a player, about every 0.7 seconds
    // while the player stays.
    if (m_audioPlayedTime % 7 == 0) {
      m_audioPlayedTime = 0;
      Actor->PlayAudio("sfx_trap_electric_charge_lp");
    }
    ++m_audioPlayedTime;
    // Fires at the sixteenth hit, as 15 is not yet more than 15. Leaving the gap does not clear
    // this count, so the hits need not follow one another.
    if (m_chargeHitTimes > ChargeHitTargetTimes) {
      m_chargeHitTimes = 0;
      m_lastHitElapsedTime = 999;
      Actor->ActionMgr->ChangeAction("charge");
      return;
    }
  }
  // A hit sets the time to 0 and the end of this method makes it 0.1, so the first miss already
  // stops the effect. It also clears the audio count, and the next hit sounds at once.
  const bool isAway = m_lastHitElapsedTime >= Fp::Point1;
  if (isAway) m_audioPlayedTime = 0;
  ChangeChargeTimeScale(isAway ? Fp::Zero : chargeSpeed);
  m_lastHitElapsedTime += Fp::Point1;
}

void AddMonstersTraps(ScriptKinds& k) {
  ScriptKind& post = k["trap_electric"];
  post = {.trace = {.map = 3302, .born = 3300}, .born = {WatchGap}};
  post.functions["GenerateRightTrap"] = MakeOtherPost;
  post.functions["CopyActionToOtherTrap"] = [](ActorCall& c) {
    const std::string action = c.p.GetS("action");
    const Ptr<PlayerObj> other = c.As<ActorJs_trap_electric>()->m_otherTrap;
    if (other && !action.empty()) other->ActionMgr->ChangeAction(action);
  };
  post.functions["UnpauseChargeEffect"] = [](ActorCall& c) {
    c.As<ActorJs_trap_electric>()->ChangeChargeTimeScale(chargeSpeed);
  };
  post.functions["PauseChargeEffect"] = [](ActorCall& c) { c.As<ActorJs_trap_electric>()->ChangeChargeTimeScale(0); };
  post.functions["ClearHitTimes"] = [](ActorCall& c) {
    const auto self = c.As<ActorJs_trap_electric>();
    self->m_chargeHitTimes = self->m_audioPlayedTime = 0;
  };
  post.functions["IntervalChargeCheck"] = [](ActorCall& c) { c.As<ActorJs_trap_electric>()->IntervalChargeCheck(); };

  k["transfer_gate01"] = {.trace = {.map = 3299, .dead = 3298}};
  k["transfer_gate01"].dead = {[](ActorJs_base&) {
    BattleBase::Cur->TriggerBattleWin();
    return true;
  }};
}

}  // namespace zarn
