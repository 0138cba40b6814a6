/*
 * Carries out what dialogue trees ask of the running battle. Nodes that concern the player go
 * through MapAction::OnExecute or PlayerCondition::OnCheck, which look the player up anew each
 * time and hand it to Do or Check. The other actions reach a manager through its singleton and
 * quietly do nothing when there is none, while GameAction still reports success. Parameters are
 * read with Get() when the node runs, not before.
 */
#include "app/cinema/aside/map_nodes.h"

#include "app/audio/sonavox_audio_manager.h"
#include "app/battle/actor/actor_attr_mgr.h"
#include "app/battle/actor/actor_script_mgr.h"
#include "app/battle/buff/buff.h"
#include "app/battle/buff/buff_mgr.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/core/battle_player_statistics.h"
#include "app/battle/level_script/bll_container.h"
#include "app/battle/level_script/bll_instruction_comp.h"
#include "app/battle/level_script/get_var_util.h"
#include "app/battle/map/map_element.h"
#include "app/battle/player/player_obj.h"
#include "app/battle/player/player_skill_mgr.h"
#include "app/battle/player/trigger/player_trigger_mgr.h"
#include "app/battle/player/trigger/player_trigger_node.h"
#include "app/cinema/aside/aside_manager.h"
#include "app/input/game_input_manager.h"
#include "app/ui/window/ui_manager.h"
#include "config/xlsx/base_actor_potential_conf.h"
#include "config/xlsx/st_trigger.h"
#include "engine/core/format.h"
#include "host/script/js_manager.h"

namespace zarn::GamePlay::Aside::MapNode {

using Moxa::Input::LockFlag;
using Moxa::Sonavox::SonavoxAudioManager;
using Moxa::UI::UIManager;

namespace {

// Null without a battle as well as for a battle without its player, so callers have one pointer to
// test.
Ptr<PlayerObj> OwnPlayer() { return BattleBase::Cur ? BattleBase::Cur->PlayerSelf : nullptr; }

// Both input nodes use the same flag, so what Map_CloseUIAction locks Map_OpenUIAction can unlock.
void LockInput(bool on) {
  if (const auto input = GameInputManager::Instance()) input->SetUIActionLock(LockFlag::Treelet, on);
}

// Both ends belong to the range: 1 to 3 takes 1 and 3. With min above max nothing passes.
template <class T> bool IsBetween(T value, int32_t min, int32_t max) { return min <= value && value <= max; }

}  // namespace

void MapAction::OnExecute() {
  const Ptr<PlayerObj> player = OwnPlayer();
  // Do runs only when there is a player, and its result becomes that of the action.
  EndAction(player && Do(*player));
}

bool PlayerCondition::OnCheck() {
  const Ptr<PlayerObj> player = OwnPlayer();
  return player && Check(*player);
}

// ---- What players get

bool Map_AddBuff::Do(PlayerObj& player) {
  player.BuffMgr->AddBuff(Idx.Get(), Duration.Get(), Str.Get(), Stack.Get(), &player);
  return true;
}

// A buff that is not there counts as removed, so the action succeeds.
bool Map_RemoveBuff::Do(PlayerObj& player) {
  const Ptr<Buff> buff = player.BuffMgr->Find(Idx.Get());
  if (!buff) return true;
  // ChangeBuffStack gets what is left, not what is taken: of 5 stacks with Stack 2 it is given 3.
  // From Stack 5 on, the whole buff goes.
  if (Stack.Get() < buff->Stack()) player.BuffMgr->ChangeBuffStack(Idx.Get(), buff->Stack() - Stack.Get());
  else player.BuffMgr->Remove(Idx.Get());
  return true;
}

bool Map_AddPotential::Do(PlayerObj& player) {
  const BaseActorPotentialConfRow row = Xlsx::BaseActorPotentialConf().Get(static_cast<uint32_t>(Id.Get()));
  // An unknown Id, or a row that names no trigger, makes the action fail. A node that cannot be
  // made, further down, does not.
  if (!row || !row.HasTriggerInfo()) return false;
  const auto node = PlayerTriggerMgr::NewTriggerNode(static_cast<int32_t>(row.TriggerInfo().Id()),
                                                     static_cast<int32_t>(row.TriggerInfo().Level()));
  if (!node) return true;
  node->Source = PlayerTriggerNodeSource::Potential;
  // The icon follows from the row: IconId 12 gives "Potential_12".
  node->Icon = Format("Potential_{0}", row.IconId());
  node->BlessID = Id.Get();
  // Skills are set up again only if the manager took the node; otherwise nothing has changed for
  // them.
  if (player.TriggerMgr->AddTriggerNode(node)) player.SkillMgr->InitSkills();
  return true;
}

bool Map_DoActorScript::Do(PlayerObj& player) {
  // The script answers with a number, and any but 0 is success.
  return player.ScriptMgr->CallWithParams(Function.Get(), FuncParams.Get()) != 0;
}

// ---- What the game does

void Map_PlayBll::OnExecute() {
  const Ptr<BattleBase> battle = BattleBase::Cur;
  const Ptr<BLLContainer> container = battle ? battle->BllContainer : nullptr;
  // Each step passes null on, so a lacking battle, container or name ends in the same failure
  // below.
  const Ptr<BLLInstructionComp> list = container ? container->FindInstructionCompByName(BllName.Get()) : nullptr;
  if (list) list->ForceExecuteImmediately(container);
  EndAction(static_cast<bool>(list));
}

void Map_OpenWindow::Do() {
  const auto windows = UIManager::Instance();
  // A window that is already found is not acquired a second time when the node runs again.
  if (windows && !windows->FindWindow(windowName.Get())) windows->AcquireWindow(windowName.Get());
}

void Map_CloseWindow::Do() {
  const auto windows = UIManager::Instance();
  if (windows && windows->FindWindow(windowName.Get())) windows->RecycleWindow(windowName.Get());
}

// The argument is the lock, not the input: opening passes false, closing true.
void Map_OpenUIAction::Do() { LockInput(false); }
void Map_CloseUIAction::Do() { LockInput(true); }

void Map_TriggerAside::Do() {
  if (const auto narration = AsideManager::Instance()) narration->StartAside(AsideAssetName.Get());
}

void Map_TriggerEvent::Do() {
  if (const auto scripts = JsManager::Instance()) scripts->BroadCSEvent(Event.Get(), Value.Get());
}

void Map_PlayBgm::Do() {
  if (const auto audio = SonavoxAudioManager::Instance()) audio->PlaySoundBgm(CueName.Get(), Block.Get());
}

void Map_StopBgm::Do() {
  if (const auto audio = SonavoxAudioManager::Instance()) audio->StopSoundBgm();
}

// ---- Questions

bool Map_CheckMapElement::OnCheck() {
  return static_cast<bool>(BLLInstruction_GetVarUtil::GetMapElementByNameParam(Name.Get(), nullptr));
}

bool Map_CheckPotential::Check(PlayerObj& player) {
  const BaseActorPotentialConfRow row = Xlsx::BaseActorPotentialConf().Get(static_cast<uint32_t>(Id.Get()));
  // Without a row or its trigger info the answer is no, and the player's triggers are not
  // searched.
  return row && row.HasTriggerInfo() && player.TriggerMgr->FindTrigger(static_cast<int32_t>(row.TriggerInfo().Id()), false);
}

bool Map_CheckBuff::Check(PlayerObj& player) { return player.BuffMgr->BuffExist(BuffIdx.Get()); }

bool Map_CheckBuffStack::Check(PlayerObj& player) {
  const Ptr<Buff> buff = player.BuffMgr->Find(BuffIdx.Get());
  // No buff counts as 0 stacks, so a range that contains 0 also passes for a player who never had
  // it.
  m_curValue = buff ? buff->StackOrCoexistLayerCount() : 0;
  return Range2.Get().Contains(m_curValue);
}

bool Map_CheckPlayerBeHit::Check(PlayerObj& player) {
  return IsBetween(player.Statistics->BehitTimes, Min.Get(), Max.Get());
}

bool Map_CheckPlayerHpRange::Check(PlayerObj& player) {
  // Rounded down: 299 of 300 is 99, and 1 of 300 is 0 although the player still lives. HP above
  // MaxHpBaseOri gives more than 100.
  return IsBetween(Fp::Floor(player.Attr->HP() / player.Attr->MaxHpBaseOri() * 100), Min.Get(), Max.Get());
}

}  // namespace zarn::GamePlay::Aside::MapNode
