// What battles tell buffs, and what buffs do to hit points.
#include <cmath>

#include "app/battle/action/game_action_logic.h"
#include "app/battle/actor/actor_attr_mgr.h"
#include "app/battle/actor/actor_define.h"
#include "app/battle/buff/buff_logic.h"
#include "app/battle/buff/buff_mgr_impl.h"
#include "app/battle/core/actor_hit_result.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/core/battle_fx_container.h"
#include "app/battle/core/battle_player_statistics.h"
#include "app/battle/core/battle_statistic.h"
#include "app/battle/core/battle_utils.h"
#include "app/battle/overhead/damage_num_ui.h"
#include "app/battle/player/player_obj.h"
#include "framework/native/criteria.h"
#include "host/settings/settings_manager.h"
#include "math/support/pvp_define.h"
#include "math/trace/fsp_debuger.h"

namespace zarn {
namespace {

// A buff ends when any of its conditions fits the new action. The list works both ways: with
// EndInclude a listed name ends the buff, and in the other mode every name that isn't listed does.
// So an empty list ends nothing under EndInclude, but ends the buff on any action otherwise.
bool EndsWithAction(const BuffStopCond& stop, const GameActionLogic& action) {
  if (stop.EndStatePassive && ActorDefine::IsPassiveState(action.ActionType)) return true;
  if (stop.EndStateAttack && ActorDefine::IsAttackState(action.ActionType)) return true;
  if (stop.EndIdle && ActorDefine::IsIdleState(action.ActionType)) return true;
  const bool isListed = stop.EndOnActionsList.Contains(action.Name);
  return isListed == (stop.EndOnActionInclude == BuffEndOnChangeActionType::EndInclude);
}

// One's own numbers and those of the others' heroes have a setting each.
bool AreNumbersHidden(ActorBase& actor) {
  const auto settings = SettingsManager::Instance();
  // Without settings the numbers are shown.
  if (!settings || !settings->MiscSettings) return false;
  const MiscSettings& misc = *settings->MiscSettings;
  return BattleUtils::IsNotSelfMainPlayer(actor.RootCaster()) ? misc.hideDamageNumTeammate : misc.HideDamageNum();
}

}  // namespace

// Which effects answer: those of the buffs that want this event, while these have time left if that counts.
template <class Act> void BuffMgr::ForEachLogicWith(BuffLogicFlag flag, bool onlyRunning, const Act& act) {
  // Effects may add or end buffs while they answer, so both loops go by index, read the size anew
  // and hold references of their own. With onlyRunning the time is checked before each effect:
  // when the first effect ends its buff, the second no longer answers.
  for (size_t i = 0; i < m_BuffList.size(); ++i) {
    const Ref<Buff> buff = m_BuffList[i];
    if (!buff->HasLogicFlag(flag)) continue;
    for (size_t j = 0; j < buff->LogicList.size() && !(onlyRunning && buff->IsEnded()); ++j) {
      const Ref<BuffLogic> logic = buff->LogicList[j];
      if (logic && (logic->LogicFlag & static_cast<uint32_t>(flag)) != 0) act(*logic);
    }
  }
}

// EndStateChanged ends a buff on every call, even if the action is the same, while
// EndDifferentAction compares the two pointers. actionCur may be null; then only these two count.
// The sums are refreshed once, after all removals.
void BuffMgr::OnActionChanged(Ptr<GameActionLogic> actionOld, Ptr<GameActionLogic> actionCur) {
  RemoveWhere([&](const Buff& buff) {
    const BuffStopCond& stop = buff.Config->StopCond;
    return stop.EndStateChanged || (stop.EndDifferentAction && actionOld != actionCur) ||
           (actionCur && EndsWithAction(stop, *actionCur));
  });
  RefreshAfterRemoval();
}

void BuffMgr::OnHPZero() {
  FSP_TRACK(391);
  // Collected first, because ending one buff can change m_BuffList during the walk. The references
  // keep each buff alive until its own turn, even if an earlier one took it out of the list.
  List<Ref<Buff>> ending;
  for (const Ref<Buff>& buff : m_BuffList) {
    if (buff->Config && buff->Config->StopCond.EndOnDie) ending.push_back(buff);
  }
  if (ending.empty()) return;
  for (const Ref<Buff>& buff : ending) buff->Terminate(true);
  // The sums come before the displays and the actor's own reaction, so that these see the values
  // without the ended buffs. The ended ones leave the list last; until then the sums pass over
  // them by their Destroyed mark.
  refreshAttr();
  refreshUIDisplay();
  if (m_BuffChanged) buffChangedPostRefresh();
  DropDestroyed();
}

void BuffMgr::NotifyBehitCalcStage(Ptr<ActorHitResult> hitRes, PlayerHitResultCalcStage stage) {
  // Buffs whose time is up still answer here, unlike in NotifyHitCalcStage.
  ForEachLogicWith(BuffLogicFlag::BehitProc, false, [&](BuffLogic& logic) { logic.OnBehitStage(stage, hitRes); });
  // This isn't tied to a stage: the first call whose result is a hit ends the EndBeHit buffs,
  // after their effects have answered that stage. At later stages of the same hit they are gone.
  // hitRes must not be null.
  if (hitRes->BeHitType != BattleActorBehitType::NotHit) {
    RemoveWhere([](const Buff& buff) { return buff.Config->StopCond.EndBeHit; });
  }
  RefreshAfterRemoval();
}

void BuffMgr::NotifyHitCalcStage(Ptr<ActorHitResult> hitRes, PlayerHitResultCalcStage stage) {
  ForEachLogicWith(BuffLogicFlag::HitProc, true, [&](BuffLogic& logic) { logic.OnHitStage(stage, hitRes); });
  // EndHit buffs last through the earlier stages of a hit and still answer PostHit itself, since
  // the effects run before the removal.
  if (stage == PlayerHitResultCalcStage::PostHit) {
    RemoveWhere([](const Buff& buff) { return buff.Config->StopCond.EndHit; });
  }
  RefreshAfterRemoval();
}

void BuffMgr::NotifyHpChange(Fp delta) {
  ForEachLogicWith(BuffLogicFlag::HpChangeProc, false, [&](BuffLogic& logic) { logic.OnHpChange(delta); });
}

void BuffMgr::NotifyKill(Ptr<PlayerObj> other) {
  ForEachLogicWith(BuffLogicFlag::KillProc, true, [&](BuffLogic& logic) { logic.OnKill(other); });
}

void BuffMgr::NotifyShieldBreak() {
  RemoveWhere([](const Buff& buff) { return buff.Config->StopCond.EndOnShieldBreak; });
  // The sums are made anew only if a removal has asked for it, but the head text is rebuilt in any
  // case, as a buff can have a text without changing attributes.
  if (m_AttrNeedRefresh) refreshAttr();
  refreshUIDisplay();
}

void BuffMgr::NotifyFinishStage() {
  RemoveWhere([](const Buff& buff) { return buff.Config->StopCond.EndOnStageEnd; });
  if (m_AttrNeedRefresh) refreshAttr();
  refreshUIDisplay();
}

// ---- Hit points

void BuffMgr::BuffChangeHP(Ptr<BuffLogic> logic, Fp delta, EAttrElementType element, Ptr<ActorBase> caster, bool critical) {
  FSP_TRACK(392, delta, static_cast<int32_t>(element));
  // An actor without hit points takes no further change, heals included. This also means that the
  // check after the damage finds only the change that brought them to zero, so OnHPZero isn't
  // called again for later ticks.
  if (Owner->Attr->IsHPZero()) return;
  const Ref<Buff> buff(logic->Owner);  // it may end with its actor
  // Equal levels still pass: with AllowAddToInvincipal at 1, an actor at level 1 is affected and
  // one at level 2 is not. Heals are stopped in the same way.
  if (Owner->GetInvincipalLevel() > buff->Config->AllowAddToInvincipal) return;
  // The factor comes from the buff's own caster, which need not be the caster passed in. It is
  // applied before the loss is built, so DealDamage and the battle's statistics both get the
  // scaled delta.
  if (const Ptr<ActorBase> from = buff->Caster()) delta *= from->Attr->GetDamageToFaction(Owner->Faction);
  LogFormat("BuffChangeHP: {0}, by {1}, from buff:{2}", delta, NameOf{caster}, *buff);

  const ActorHpLoss loss{.Attacker = caster, .Reason = PlayerHPChangeReason::Buff, .HPDelta = delta, .Element = element};
  // What DealDamage returns, not the delta asked for, decides on the number shown, the hurt effect
  // and the player's statistics.
  const Fp change = Owner->DealDamage(loss);
  const bool isShown = buff->Config->DamageNumberMode == BuffDamageNumberShowMode::Show;
  if (isShown && Fp::Abs(change) >= Fp::One) ShowHPChangeOnNumberUI(static_cast<float>(change), element, critical);
  if (const Ptr<BattleBase> battle = BattleBase::Cur) {
    if (battle->Statistics) battle->Statistics->OnActorDamage(Owner->AsPlayer(), loss);
    if (change < Fp::Zero) BattleFxContainer::ShowHurt(*Owner);
  }
  // The defeat is credited to the root caster of the buff, not to the caster passed in.
  if (Owner->Attr->IsHPZero()) Owner->OnHPZero(true, true, buff->RootCaster());
  const Ptr<PlayerObj> player = caster ? caster->AsPlayer() : nullptr;
  // Only losses count as damage done, and they are passed on as positive values: a change of -30
  // is recorded as 30.
  if (player && player->Statistics && change < Fp::Zero) player->Statistics->BuffDamageOther(Owner, -change, element);
}

// No buff is known here, so there is no check of the invincibility level, no faction factor and no
// statistics, and the number is never shown as critical. The caster passed in is also the one
// credited when the hit points reach zero.
void BuffMgr::BuffChangeHPForPvP(Fp delta, EAttrElementType element, Ptr<ActorBase> caster) {
  FSP_TRACK(393, delta, static_cast<int32_t>(element));
  if (Owner->Attr->IsHPZero()) return;
  const Fp change =
      Owner->DealDamage({.Attacker = caster, .Reason = PlayerHPChangeReason::Buff, .HPDelta = delta, .Element = element});
  if (Fp::Abs(change) >= Fp::One) ShowHPChangeOnNumberUI(static_cast<float>(change), element, false);
  if (Owner->Attr->IsHPZero()) Owner->OnHPZero(true, true, caster);
}

void BuffMgr::ShowHPChangeOnNumberUI(float delta, EAttrElementType element, bool critical) {
  const auto numbers = DamageNumUIRoot::Cur();
  // Changes from -1 to 1, both included, show no number.
  if (!numbers || (delta >= -1 && delta <= 1)) return;
  if (Owner->Attr->GetResistance(ActorAttrResistance::NoUIHitNumber) || AreNumbersHidden(*Owner)) return;
  const auto show = [&](const Ptr<DamageNumUICatogory>& kind, ActorBindPos place) {
    if (!kind) return;
    const Vector2 position = PvpDefine::GetVec2Safe(Owner->GetGlobalPosByBindPosType(place));
    // The sign is dropped here; the kind of number tells a heal from a loss.
    kind->ShowNumber(std::abs(delta), 0, position.x, position.y, false, Owner->UniqueId, element);
  };
  if (delta > 0) {
    if (!Moxa::Criteria::MobileOptimize) show(numbers->Heal, ActorBindPos::BehitBoxTop);
    return;
  }
  const Ptr<PlayerObj> player = Owner->AsPlayer();
  const bool isHero = player && player->PlayerObjType == PlayerObjType::MainHero;
  // The main hero comes first: a critical hit on him still uses BeHit, and Critical is left for
  // everyone else.
  show(isHero ? numbers->BeHit : critical ? numbers->Critical : numbers->Normal, ActorBindPos::Center);
}

}  // namespace zarn
