#include "app/battle/buff/buff_mgr.h"
#include "app/battle/not_built.h"
#include "app/battle/player/player_combo.h"
#include "app/battle/player/player_grab.h"
#include "app/battle/player/player_instruction_match.h"
#include "app/battle/player/player_mp_revert.h"
#include "app/battle/player/player_obj.h"
#include "app/battle/player/player_replace_mgr.h"
#include "app/battle/player/player_skill_mgr.h"
#include "app/battle/player/trigger/player_trigger_mgr.h"
#include "engine/core/format.h"

namespace zarn {

PlayerObj::PlayerObj() = default;
PlayerObj::~PlayerObj() = default;

Ptr<PlayerSkill> PlayerObj::LastSkill() const { return SkillMgr ? SkillMgr->LastSkill : Ptr<PlayerSkill>(); }

int32_t PlayerObj::BattlePlayerObjTypeForSpecialMode() const {
  return ExtParams ? ExtParams->GetI("TypeForSpecialMode") : 0;
}

void PlayerObj::Init(Ptr<ActionLogicGroup>, Ptr<zarn::ActorSettings>) { ThrowNotBuilt("PlayerObj.Init"); }

void PlayerObj::InitPlayerObjComponents() {
  if (BuffMgr) BuffMgr->RemoveAllQuiet();
  else BuffMgr = MakeOwn<zarn::BuffMgr>(this);
  if (TriggerMgr) TriggerMgr->ClearTriggerList();
  else TriggerMgr = MakeOwn<PlayerTriggerMgr>(this);
  if (SkillMgr) SkillMgr->Clear();
  else SkillMgr = MakeOwn<PlayerSkillMgr>(this);
}

void PlayerObj::InitAsHero() { ThrowNotBuilt("PlayerObj.InitAsHero"); }
void PlayerObj::InitAsSelfPlayer() { ThrowNotBuilt("PlayerObj.InitAsSelfPlayer"); }
void PlayerObj::InitAsReplicaPlayer(bool) { ThrowNotBuilt("PlayerObj.InitAsReplicaPlayer"); }
void PlayerObj::InitAsMonsterPlayer(const Ref<MonsterConfigFixedPointWrap>&) {
  ThrowNotBuilt("PlayerObj.InitAsMonsterPlayer");
}

void PlayerObj::InitMonsterInput() { ThrowNotBuilt("PlayerObj.InitMonsterInput"); }
Ptr<PlayerUIInfoBoard> PlayerObj::InitInfoBoardOnBorn() {
  NOT_BUILT("PlayerObj.InitInfoBoardOnBorn");
  return {};
}
void PlayerObj::FullReset() { ThrowNotBuilt("PlayerObj.FullReset"); }
void PlayerObj::OnEnterStage() { NOT_BUILT("PlayerObj.OnEnterStage"); }

std::string PlayerObj::ToString() const {
  return GroupID == 0 ? ActorName() : ActorName() + Format("    [Group={0}]", GroupID);
}

void PlayerObj::DeactivateOnDeadEnd() { NOT_BUILT("PlayerObj.DeactivateOnDeadEnd"); }
void PlayerObj::ReleaseOnRecycle() { NOT_BUILT("PlayerObj.ReleaseOnRecycle"); }
void PlayerObj::ReleaseFinal() { NOT_BUILT("PlayerObj.ReleaseFinal"); }

PlayerObjForGUI::PlayerObjForGUI() : PlayerObj(MakeOwn<zarn::PlayerObj>()) {}

void PlayerObjForGUI::MinimunInit() {
  PlayerObj->InitPubComponents();
  PlayerObj->ActiveState = ActorActivity::Inactive;
  PlayerObj->SetScale(1);
  PlayerObj->SetCaster({});
  PlayerObj->SetRootCaster({});
  PlayerObj->InitPlayerObjComponents();
  PlayerObj->SkillMgr->InitSkills();
}

}  // namespace zarn
