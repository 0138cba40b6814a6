// What players and scripts ask a player to do. Online a command goes round through the relay first.
#include <algorithm>

#include "app/battle/action/action_mgr.h"
#include "app/battle/action/items/motion_items.h"
#include "app/battle/actor/actor_attr_mgr.h"
#include "app/battle/actor/actor_position.h"
#include "app/battle/actor/actor_script_mgr.h"
#include "app/battle/actor/motion/actor_motion.h"
#include "app/battle/actor/view/actor_effect_mgr.h"
#include "app/battle/actor/view/actor_model.h"
#include "app/battle/buff/buff_mgr.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/core/online_mode.h"
#include "app/battle/map/interactable_obj.h"
#include "app/battle/player/drop_box_info.h"
#include "app/battle/player/player_obj.h"
#include "app/battle/player/player_skill_mgr.h"
#include "app/battle/player/player_ui_info_board.h"
#include "app/battle/player/trigger/player_trigger_mgr.h"
#include "app/battle/scripts/actor_js_base.h"
#include "app/input/online_commands.h"
#include "app/ui/world/ui_bridge.h"
#include "config/xlsx_fixed_point/hero_config.h"
#include "engine/ui/graphics/label.h"
#include "framework/data/data_binding.h"
#include "framework/debug/log_tool.h"
#include "host/script/js_manager.h"
#include "math/support/pvp_define.h"

namespace zarn {
namespace {

using Moxa::Debug::LogTool;

// PlayerArmorFX starts the same effect for armor.
constexpr const char* forceEffect = "Common/superArmor_03";
constexpr int32_t reviveTeammate = 3;  // a PickType

// Only puts the command in the queue; its effect comes when it is carried out later. Without an
// input manager the command is dropped silently. The last number goes in the field for press,
// whatever it means to the command.
void Send(CustomPVPCmd command, int32_t x = 0, int32_t y = 0, int32_t press = 0) {
  if (const auto queue = PVP::InputManager::Instance()) queue->AddCacheCmd(static_cast<int32_t>(command), x, y, press);
}

// False for null, for an actor that isn't active and for one without HP, so a caller may use the
// pointer after a true.
bool IsThere(Ptr<ActorBase> actor) {
  return actor && actor->ActiveState == ActorActivity::Active && !actor->Attr->IsHPZero();
}

}  // namespace

void PlayerObj::AddChatCommandPVP(int32_t x) { Send(CustomPVPCmd::Chat, x); }
void PlayerObj::AddExitCommandPVP(int32_t x) { Send(CustomPVPCmd::ExitFromDoor, x); }
void PlayerObj::AddOpenBoxCommandPVP(int32_t x) { Send(CustomPVPCmd::OpenBox, x); }
void PlayerObj::AddPotentialCommandPVP(int32_t x, int32_t y) { Send(CustomPVPCmd::ChoosePotential, x, y); }
void PlayerObj::AddBlessCommandPVP(int32_t x, int32_t y) { Send(CustomPVPCmd::ChooseBless, x, y); }
void PlayerObj::AddPotentialRemoveCommandPVP(int32_t x) { Send(CustomPVPCmd::RemovePotential, x); }
void PlayerObj::AddDropItemCommandPVP(int32_t x) { Send(CustomPVPCmd::DropItem, x); }
// z travels in the field for press, as there is no third coordinate in a command.
void PlayerObj::AddWormHoleCommandPVP(int32_t x, int32_t y, int32_t z) { Send(CustomPVPCmd::WormHoleMove, x, y, z); }

int32_t PlayerObj::AddPotentialAddCommandPVP(int32_t) {
  LogTool::LogWarning("GamePlay", "run here?");
  return 9;
}
void PlayerObj::AddPotentialPVP(int32_t) { LogTool::LogWarning("GamePlay", "应该运行不到这个函数"); }
int32_t PlayerObj::AddPotentialBoxPVP(int32_t) {
  LogTool::LogWarning("GamePlay", "找不到招式");
  return 0;
}

// ---- Flasks, blessings, drops

void PlayerObj::UseHealthFlask(bool air) {
  if (Attr->IsHPZero()) return;
  // Online, air goes along as a press of 1 or 0, and the action doesn't change yet. Offline there
  // is nobody to wait for.
  if (PvpDefine::IsOnlineMode()) Send(CustomPVPCmd::UseHealthFlask, 0, 0, air);
  else ChangeAddHpAction(air);
}

// Some have a trigger in its place.
void PlayerObj::ChangeAddHpAction(bool air) {
  constexpr int32_t firstFlaskTrigger = 91061, lastFlaskTrigger = 91065;
  if (TriggerMgr->FindTriggerByIdxRange(firstFlaskTrigger, lastFlaskTrigger, true, false)) return;
  ActionMgr->ChangeAction(air ? "addHPAir" : "addHP");
}

void PlayerObj::AddBlessPVP(int32_t blessId, int32_t quality) {
  const Ptr<OnlineMode> mode = OnlineMode::Current;
  // Without an online mode there is nothing to add the bless to, and a null node ends the method
  // before skills are touched.
  const Ref<PlayerTriggerNode> node = mode ? mode->AddBless(*this, blessId, quality) : nullptr;
  if (!node) return;
  // The skills are set up again before the node starts, so its start already meets them as they
  // are with the bless.
  SkillMgr->InitSkills();
  TriggerMgr->TriggerNodeStartOnInstantAdded(node);
  // The bless counts for any player, but only the one who plays here has a window to refresh.
  if (!BattleBase::Cur || BattleBase::Cur->PlayerSelf != this) return;
  const Json bless = Json::Object({{"id", blessId}, {"quality", quality}, {"active", true}});
  JsManager::Broadcast("FesActorBlessChanged", bless.Write());
}

void PlayerObj::CreateDropItem(int32_t uid) {
  // Equipped boxes are passed over, so a uid that belongs to one drops nothing.
  const auto dropped =
      std::ranges::find_if(DropAccumulated, [&](const auto& box) { return box->uid == uid && !box->equip; });
  if (dropped == DropAccumulated.end()) return;
  // The values are copied into a new box before the erase, because the iterator can't be used
  // after it.
  const auto box = MakeRef<DropBoxInfo>();
  box->id = (*dropped)->id;
  box->count = (*dropped)->count;
  box->contentId = (*dropped)->contentId;
  DropAccumulated.erase(dropped);
  if (OnlineMode::Current) OnlineMode::Current->DropBoxes(*this, {box});
  if (BattleBase::Cur && BattleBase::Cur->PlayerSelf == this)
    Moxa::Core::DataBinding::TriggerEvent("RefreshPvpBackpack", {});
}

// ---- Ways

void PlayerObj::PlayerWormHoleMove(Fp2 from, Fp2 to, Fp speed, bool startFromCenter, const std::string& buffId) {
  if (startFromCenter) SetPositionFp(from);
  // The way is measured from the argument, not from where the actor stands. Without
  // startFromCenter the actor covers the same way from its own position and ends beside the target
  // by the same offset.
  const Fp2 way = to - from;
  // Buff and motion share this time: from (0, 0) to (3, 4) at speed 10 the way is 5 long and takes
  // 0.5. The speed must not be zero.
  const Fp duration = MathFp::length(way) / speed;
  BuffMgr->AddBuff(buffId, duration, 1, 1, {});
  ActionMgr->ChangeAction("drop");
  // Cleared after the change of action, so that motions left by the old action or begun by the new
  // one don't add to the way. The wormhole's own motion comes after this.
  MotionMgr->Clear();
  const auto motion = MakeRef<AddMotionData>();
  motion->MotionType = AddMotionType::Linear;
  motion->DeltaX.Set(way.x);
  motion->DeltaY.Set(way.y);
  // The way is a difference of two world positions, so it has to be applied as a global delta.
  motion->IsGlobalDelta = true;
  motion->CanInterrupt = false;
  motion->DurationEx.Set(duration);
  motion->Tag = "Wormhole";
  MotionMgr->CreateMotion(motion);
  // Takes away the speed that is left from before, which would carry the actor off the line.
  ActorPosition->ForceSetCurrentPhysicsVelocity({});
}

void PlayerObj::PlayBornAction(Fp2 position) {
  // The position comes first, so that the action begins at the place of birth.
  SetPositionFp(position);
  ActionMgr->ChangeAction(ActorSettings->BornAction);
}

// ---- Picking: opening a box, or helping somebody up

void PlayerObj::EnterPickState(Ptr<ActorBase> actor, int32_t pickType) {
  // A pick that is under way isn't replaced: a second call does nothing until the state has been
  // cleared.
  if (!IsThere(actor) || IsPickState || Attr->IsHPZero()) return;
  PickType = pickType;
  IsPickState = true;
  IsPickSend = showPickProgress = false;
  pickCurTime = {};
  // So short that a single update of 0.01 or more completes it.
  pickTotalTime = Fp::Point01;
  // Null when the actor isn't a player; the next update then finds nobody there and clears the
  // state.
  pickObj = actor->AsPlayer();
  // 0 means that an actor is picked. With any other value an item is being used, and pickObj isn't
  // looked at.
  UseItemID = 0;
}

void PlayerObj::UpdatePickState(Fp deltaTime) {
  if (!IsPickState) return;
  // This has to stand before the sending below: it makes sure that pickObj can be used whenever
  // UseItemID is 0.
  if ((UseItemID == 0 && !IsThere(pickObj)) || Attr->IsHPZero()) return ClearPickState(false);
  pickCurTime += deltaTime;
  // IsPickSend lets the command go out once, though the state lasts and updates continue until
  // ClearPickState.
  if (pickCurTime < pickTotalTime || IsPickSend) return;
  IsPickSend = true;
  pickCurTime = pickTotalTime;
  if (UseItemID != 0) return;
  // Any type but 3 is taken as opening a box. Both commands name the target by its UniqueId.
  if (PickType == reviveTeammate) Send(CustomPVPCmd::ReviveActor, pickObj->UniqueId);
  else AddOpenBoxCommandPVP(pickObj->UniqueId);
}

void PlayerObj::ClearPickState(bool success) {
  IsPickState = false;
  showPickProgress = true;
  pickObj = nullptr;
  PickType = 0;
  if (success) BuffMgr->Remove("2203_pvp");
}

// ---- For scripts and online modes

void PlayerObj::WaitRoomForceState(bool state) {
  if (UIInfoBoard) {
    if (ActorModel && ActorModel->UIBridge) ActorModel->UIBridge->ChangePriority(state ? "1" : "");
    UIInfoBoard->SetTeamInfoState(state);
    if (state) JsManager::Broadcast("OnShowTeamInfo", PlayerID);
  }
  const Ptr<ActorEffectMgr> effects = EffectMgr();
  // The effect doesn't depend on the info board, so an actor without a board still gets it.
  if (!effects) return;
  if (state) effects->StartEffectSimple(forceEffect, PositionFp(), ActorHitEffectCheck::All);
  else effects->StopEffect(forceEffect, true);
}

void PlayerObj::CalcPotentialTotalAttr() {
  // Takes these buffs off; no attribute is summed here.
  for (const char* buff : {"1311", "1314", "1311pvp"}) BuffMgr->Remove(buff);
}

void PlayerObj::DestroyInteractableObj() {
  // Acts on treasure boxes alone. The actor itself stays; it loses its name on the board and the
  // components that make it usable.
  if (PVPTreasureBox == 0) return;
  if (UIInfoBoard && UIInfoBoard->TextName) UIInfoBoard->TextName->SetText("");
  const Ptr<GameObject> body = gameObject();
  if (!body) return;
  for (const Ptr<InteractableObj>& usable : body->GetComponentsInChildren<InteractableObj>(true))
    NamedObject::Destroy(usable);
}

void PlayerObj::UpdatgeVisualScale(float scale) {
  Ref<HeroConfigFixedPointWrap> hero;
  if (XlsxFixedPoint::Xlsx::HeroConfigFixedPoint().TryGet(BaseID(), hero)) {
    // Computed from the configured size, not the current one, so repeated calls don't pile up: a
    // width of 2 becomes 3 at scale 1.5 and 2 again at scale 1. Without a config row the box keeps
    // its size while the model is still scaled.
    DefaultBehitBoxSize = Fp2{hero->Boxwidth(), hero->Boxheight()} * PvpDefine::GetFpSafe(scale);
  }
  if (ActorModel) ActorModel->transform().SetLocalScale({scale, scale, scale});
}

int32_t PlayerObj::GetMainHeroIndexInBattle() const {
  const Ptr<BattleBase> battle = BattleBase::Cur;
  // The type is compared as a whole, so a main hero has to have exactly this value.
  if (PlayerObjType != zarn::PlayerObjType::MainHero || !battle) return -1;
  if (!battle->IsLocalCoopMode) return 0;
  const auto& heroes = battle->GetAllMainPlayersForDualMode(true);
  // The second hero is 1; whoever else gets this far is 0.
  return heroes.Count() > 1 && heroes[1] == this ? 1 : 0;
}

int32_t PlayerObj::GetStageClearDelayTimeMs() const {
  // Both the manager and its bound object may be missing, and then there is no delay.
  const bool hasScript = ScriptMgr && ScriptMgr->m_bindingObjectCs;
  return hasScript ? ScriptMgr->m_bindingObjectCs->GetStageClearDelayTimeMs() : 0;
}

}  // namespace zarn
