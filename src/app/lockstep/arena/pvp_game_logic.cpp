// The arena's own step, in which everything happens in a fixed order.
#include "app/lockstep/arena/pvp_game_logic.h"

#include "app/battle/actor/actor_attr.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/level_script/trigger_region.h"
#include "app/lockstep/driver/lock_step_manager.h"
#include "framework/locale/localization_manager.h"
#include "math/support/pvp_define.h"
#include "math/trace/fsp_debuger.h"

namespace zarn {

void PvpGameLogic::InitSingleton() {
  FSP_TRACK(553);
  PvpDefine::PvpGameLogic = this;
  OnlineMode::Begin(Ptr<OnlineMode>(this, this));
}
void PvpGameLogic::UninitSingleton() {
  FSP_TRACK(554);
  PvpDefine::PvpGameLogic = nullptr;
}

Ptr<PlayerObj> PvpGameLogic::GetMainPlayer() const {
  // A watched player counts only after the local one is out; until then, or while nobody is
  // watched, the view is the local player's.
  if (selfEnd && curWatchPlayer) return curWatchPlayer;
  return BattleBase::Cur ? BattleBase::Cur->PlayerSelf : nullptr;
}

void PvpGameLogic::ChangeMonsterAttr(int32_t monsterId, ActorAttrBaseSet& attr) {
  // Floored, so that both stay whole numbers: 120.7 becomes 120 with the factor 1 that both
  // functions give.
  attr[EAttrType::MaxHp] = MathFp::floor(attr[EAttrType::MaxHp] * GetFightAttrHp(monsterId));
  attr[EAttrType::AtkBase] = MathFp::floor(attr[EAttrType::AtkBase] * GetFightAttrAttack(monsterId));
}

void PvpGameLogic::UpdatePVPLogic(Fp dt) {
  FSP_TRACK(555, dt);
  if (LockStepManager::Instance()->m_logicFrame == 1) {
    PvpDefine::ShowOneLineTip(Localization::LocalizationManager::Instance()->GetString("PvpFunciton_GameStart"));
  }
  // Every client has to run these in the same order to reach the same state. The special step
  // comes last, so it counts those who fell earlier in this step as out.
  UpdateTriggerLogic(dt);
  UpdateGrassLogic(dt);
  UpdateBossLogic(dt);
  UpdateDropBoxLogic(dt);
  UpdateSpecialLogic(dt);
}

void PvpGameLogic::UpdateTriggerLogic(Fp) {
  const List<Ptr<TriggerRegion>>& regions = triggerMap[PVPTRType::CS];
  // By index, with the size read each time, so a region added during ManualUpdate does not upset
  // the loop.
  for (size_t i = 0; i < regions.size(); ++i) {
    if (regions[i]) regions[i]->ManualUpdate();
  }
}

}  // namespace zarn
