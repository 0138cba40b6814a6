/*
 * Turns one player's commands into acts of that player's hero. Init has to come first, since it
 * ties the component to the hero and most methods use m_playerObj unchecked. AddCommand hands the
 * ordinary commands to the hero's PlayerInput, as if they came from a stick and keys, while those
 * above CustomPVPCmd::Base act on the hero or on other actors of the battle, found by unique id.
 * All clients run the same commands, and only the list of a box's drops is filled for the local
 * hero alone.
 */
#include "app/lockstep/driver/actor_pvp.h"

#include "app/battle/action/action_mgr.h"
#include "app/battle/actor/actor_attr_mgr.h"
#include "app/battle/actor/actor_tag_mgr.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/core/player_obj_mgr.h"
#include "app/battle/map/stage_map_model.h"
#include "app/battle/player/actor_target_mgr.h"
#include "app/battle/player/drop_box_info.h"
#include "app/battle/player/player_input.h"
#include "app/battle/player/player_obj.h"
#include "app/battle/player/player_ui_info_board.h"
#include "app/battle/world/world_mgr.h"
#include "app/input/input_cmd_enum_helper.h"
#include "engine/core/format.h"
#include "engine/core/log.h"
#include "framework/data/data_binding.h"
#include "math/support/pvp_define.h"

namespace zarn {

namespace {

// Commands carry whole numbers, in thousandths: a dirX of 250 is a direction of 0.25. The custom
// commands use the same scale for ids, so 12000 is id 12.
constexpr int32_t thousand = 1000;

Ptr<ActorBase> FindActor(int32_t uid) {
  return BattleBase::Cur ? BattleBase::Cur->PlayerObjMgr->FindByUniqueId(uid) : nullptr;
}

// No peer moves faster than the stick goes.
Fp2 DirectionOf(const InputCommandData& data) {
  // Limited while still whole numbers: 2500 becomes 1000 and then 1, and -250 becomes -0.25. The
  // division is done in Fp and not in floats, so that all clients get the same result.
  return {Fp(std::clamp(data.dirX, -thousand, thousand)) / Fp(thousand),
          Fp(std::clamp(data.dirY, -thousand, thousand)) / Fp(thousand)};
}

// Looks for the word anywhere in a tag, with a capital B, so a longer tag that contains it makes a
// boss as well.
bool IsBoss(const ActorBase& actor) {
  for (int32_t i = 0; i < actor.TagMgr->Count(); ++i) {
    if ((*actor.TagMgr)[i].find("Boss") != std::string::npos) return true;
  }
  return false;
}

bool IsLocalHero(const PlayerObj& hero) { return BattleBase::Cur && BattleBase::Cur->PlayerSelf == &hero; }

}  // namespace

void ActorPVP::Init(Ptr<PlayerObj> playerObj) {
  playerObj->NetActor = true;
  m_playerObj = playerObj;
  m_uid = playerObj->UniqueId;
  m_input = Cast<PlayerInput>(Ptr<IInput>(playerObj->Input));
  // This component owns the visual object. The hero gets the same one as its SmoothObject, so both
  // work on one picture.
  visual = MakeOwn<zarn::VisualObject>();
  visual->Init(playerObj->ActorModel);
  playerObj->SmoothObject = visual;
}

// What is refused here must be refused by every client alike, so it hangs on nothing but the command and the battle.
void ActorPVP::AddCommand(const InputCommandData& data) {
  if (!m_playerObj) return;
  PlayerObj& hero = *m_playerObj;
  hero.FixPreAnim();
  if (data.command <= static_cast<int32_t>(CustomPVPCmd::Base)) {
    // Numbers that aren't commands are dropped before the cast to InputCmd. A hero whose input
    // isn't a PlayerInput ignores all ordinary commands.
    if (!m_input || !InputCmdEnumHelper::IsCommand(data.command)) return;
    const auto command = static_cast<InputCmd>(data.command);
    // Moving has only a direction; the other commands also say whether the key went down or up.
    if (command == InputCmd::Move) m_input->OnInputDirChange(m_input->PlayerId(), command, DirectionOf(data));
    else m_input->OnInputCmdChange(m_input->PlayerId(), command, data.press != 0, DirectionOf(data));
    return;
  }
  // Undoes the scale: 12000 gives 12. What the two numbers mean depends on the command, for
  // instance a box's id, or the two ends of a wormhole.
  const int32_t first = data.dirX / thousand, second = data.dirY / thousand;
  // Down covers the dead and those who can still be helped up. Most acts need a hero who is
  // neither, but a blessing is refused only to the dead.
  const bool isDead = hero.Attr->IsHPZero(), isDown = isDead || hero.nearDeath;
  switch (static_cast<CustomPVPCmd>(data.command)) {
    case CustomPVPCmd::UseHealthFlask:
      if (!isDown) hero.ChangeAddHpAction(data.press != 0);
      break;
    case CustomPVPCmd::Chat:
      if (hero.UIInfoBoard) hero.UIInfoBoard->NotifyPvpChat("IconRoulette" + std::to_string(first), 50);
      break;
    // Called even for a dead hero, as are the helpers for reviving: each checks for itself who may
    // act, and must reach its end to clear the pick state.
    case CustomPVPCmd::OpenBox: return OpenBox(first);
    case CustomPVPCmd::ReviveActor: return HelpUp(first);
    case CustomPVPCmd::ClearInput:
      if (hero.Input) hero.Input->ClearSafe();
      break;
    case CustomPVPCmd::ChooseBless:
      if (!isDead) hero.AddBlessPVP(first, second);
      break;
    case CustomPVPCmd::RemovePotential:
      if (!isDown) hero.RemovePotentialBoxPVP(first);
      break;
    case CustomPVPCmd::AddPotential:
      if (!isDown) hero.AddPotentialBoxPVP(first);
      break;
    case CustomPVPCmd::DropItem:
      if (!isDown) hero.CreateDropItem(first);
      break;
    case CustomPVPCmd::WormHoleMove:
      if (!isDown) MoveThroughWormHole(first, second, data.press);
      break;
    default: break;  // ExLogicData acts by what it carries
  }
}

// A box without gathered drops is opened by killing it in the hero's name, which every client
// does. One with drops stays as it is, and only the client whose hero opened it lists them, and
// not during a reconnect or a replay.
void ActorPVP::OpenBox(int32_t uid) {
  PlayerObj& hero = *m_playerObj;
  const Ptr<ActorBase> box = FindActor(uid);
  const Ptr<PlayerObj> player = box ? box->AsPlayer() : nullptr;
  // Otherwise this command could kill anybody.
  const bool isHero = player && player->PlayerObjType == PlayerObjType::MainHero;
  const bool isBox = box && !isHero && box->BaseID() != PvpDefine::ExitID && !IsBoss(*box);
  // A box that was opened by being killed has no HP left, so a second command for it, perhaps from
  // another player, changes nothing.
  if (isBox && !hero.Attr->IsHPZero() && !box->Attr->IsHPZero()) {
    if (box->DropAccumulated.empty()) {
      box->Attr->SetHP(0);
      box->OnHPZero(true, true, &hero);
    } else if (IsLocalHero(hero) && !PvpDefine::IsPVPReconnect() && !PvpDefine::IsPVPReplay()) {
      // Emptied first, so that the drops of the box before don't mix with these.
      BattleBase::Cur->DropBoxList.clear();
      for (const Ref<DropBoxInfo>& drop : box->DropAccumulated) {
        // Drops whose actor is no longer in the battle are left out.
        if (FindActor(drop->uid)) BattleBase::Cur->DropBoxList.push_back(drop);
      }
      Moxa::Core::DataBinding::TriggerEvent("RefreshPvpDropList", {2});
    }
  }
  // Also reached if the box was refused or is gone; otherwise the hero would stay in the state of
  // picking up.
  hero.ClearPickState(true);
}

void ActorPVP::HelpUp(int32_t uid) {
  PlayerObj& hero = *m_playerObj;
  const Ptr<ActorBase> fallen = FindActor(uid);
  const bool isSelf = fallen && fallen.Get() == &hero;
  // Helping others up is free, while a hero who gets up alone spends one of its SelfReviveCount.
  const bool isAllowed = !isSelf || hero.SelfReviveCount > 0;
  // The fallen must be near death but still have HP: the dead can't be brought back this way, and
  // those on their feet aren't healed by it.
  if (fallen && fallen->nearDeath && !fallen->Attr->IsHPZero() && isAllowed) {
    // The share is the helper's, not that of the fallen: with a ReviveHpPer of 0.25 and a MaxHp of
    // 2000 the fallen gets up with 500.
    fallen->Attr->SetHP(fallen->Attr->MaxHp() * hero.ReviveHpPer);
    fallen->SetNearDeath(false);
    fallen->TargetMgr->SetPvpDownAttacker(nullptr);
    if (isSelf) --hero.SelfReviveCount;
    Log(LogLevel::Warning, "LockStep", Format("{0} SelfReviveCount = {1}", hero.PlayerID, hero.SelfReviveCount));
  }
  hero.ClearPickState(true);
}

// Both ends are looked up in the same room. If the world, the room or either end isn't found, the
// hero stays where it is.
void ActorPVP::MoveThroughWormHole(int32_t from, int32_t to, int32_t room) {
  const Ptr<WorldMgr> world = BattleBase::Cur ? Ptr<WorldMgr>(BattleBase::Cur->WorldMgr) : nullptr;
  const Ptr<StageMapModel> model = world ? world->RoomModelAt(room) : nullptr;
  const Ptr<MapElement> entry = model ? model->FindMapElementByUniqueId(from) : nullptr;
  const Ptr<MapElement> exit = model ? model->FindMapElementByUniqueId(to) : nullptr;
  if (entry && exit)
    m_playerObj->PlayerWormHoleMove(entry->GetGlobalPosFp(), exit->GetGlobalPosFp(), 20, true, "chongdong_vad");
}

Fp ActorPVP::GetHp() const { return m_playerObj->Attr->HP(); }
void ActorPVP::SetPosition(Fp2 pos) { m_playerObj->SetPositionFp(pos); }
// Only the sign counts, and zero becomes +1.
void ActorPVP::SetDir(Fp dir) { m_playerObj->SetDirFp(dir < Fp::Zero ? -Fp::One : Fp::One); }
Ptr<Transform> ActorPVP::RenderTransform() const { return visual ? visual->m_transform : nullptr; }

// Standing and moving are told by the action's type alone. Jumps are also told by name, and
// whatever is left counts as an attack, even if it isn't one.
CustomActorPVPActionType ActorPVP::GetPVPActionType(Ptr<PlayerObj> plo) {
  const ActionType type = plo->ActionMgr->CurrentActionType();
  const std::string name = plo->ActionMgr->CurrentActionName();
  if (ActorDefine::IsStandState(type)) return CustomActorPVPActionType::Stand;
  if (ActorDefine::IsMoveState(type)) return CustomActorPVPActionType::Move;
  const bool isJump = type == ActionType::Drop || name == "jump" || name == "jump2" || name == "jump3";
  return isJump ? CustomActorPVPActionType::Jump : CustomActorPVPActionType::Attack;
}

// Runs at the end of a step: the position becomes the last one for the next step, and the flash
// and the blink are cleared, so they hold for one step at most.
void ActorPVP::Tick(Fp) {
  m_logicFlash = false;
  m_logicLastPosition = m_logicPosition;
  m_blinkPosition = {};
}

}  // namespace zarn
