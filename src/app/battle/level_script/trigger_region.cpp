/*
 * Watches which actors are inside a region of the level and starts script calls when they enter,
 * leave or use it. Each step picks a way of watching from the target flags and the game mode,
 * compares who is inside now with m_PlList, and reports just the differences through NotifyEnter
 * and NotifyExit. The list that a call starts is remembered, since it can hold back further
 * watching and delays switching the object off. Regions of the arena go through ManualUpdate
 * instead and bypass the counters and the usual calls.
 */
#include "app/battle/level_script/trigger_region.h"

#include "app/battle/actor/actor_attr_mgr.h"
#include "app/battle/actor/actor_behit_box_mgr.h"
#include "app/battle/actor/actor_position.h"
#include "app/battle/actor/actor_tag_mgr.h"
#include "app/battle/actor/hit_box.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/core/player_obj_mgr.h"
#include "app/battle/level_script/bll_instruction_comp.h"
#include "app/battle/player/player_obj.h"
#include "app/battle/world/world_room_model_logic.h"
#include "engine/anim/clip/animator.h"
#include "math/support/pvp_define.h"
#include "math/trace/fsp_debuger.h"

namespace zarn {
namespace {

bool IsTeamGame() {
  return PvpDefine::IsOnlineBreedMode() || PvpDefine::IsOnlineBossMode() ||
         (BattleBase::Cur && BattleBase::Cur->IsLocalCoopMode);
}

// Decides who may enter and also who may stay: ForgetInvalidOnes drops from the list whoever no
// longer passes, for instance at zero health.
bool MayTrigger(const Ptr<PlayerObj>& player) {
  return player && player->LogicActiveState() && player->PVPTreasureBox == 0 && player->Attr && !player->Attr->IsHPZero() &&
         player->gameObject() && player->gameObject()->activeInHierarchy();
}

TriggerRegionActorFactionFlags FlagOf(int32_t faction) {
  switch (static_cast<ActorFaction>(faction)) {
    case ActorFaction::None: return TriggerRegionActorFactionFlags::Neutral;
    case ActorFaction::Player: return TriggerRegionActorFactionFlags::Player;
    case ActorFaction::Monster: return TriggerRegionActorFactionFlags::Monster;
    // Other factions match no flag, so a region that goes by flags ignores them.
    default: return TriggerRegionActorFactionFlags::None;
  }
}

}  // namespace

// ---- Its life

void TriggerRegion::Awake() {
  m_PlList.clear();
  IsTriggering = false;
  TriggerEnterCount = TriggerExitCount = 0;
  LogicActiveState = true;
  // Looked up just here: with CheckWithCollider switched on later, m_ColliderCached stays null and
  // IsInside uses the rectangle.
  if (CheckWithCollider) m_ColliderCached = GetComponent<Collider2D>();
}

void TriggerRegion::OnEnable() {
  m_curRunningChildBll = nullptr;
  m_isLeaving = false;
  m_isNew = true;
  if (InteractCallBack.CallType != TriggerRegionCallBackType::None) SetUpInteraction();
}

// Listeners are lost whenever the region is switched off and have to register again after it comes
// back.
void TriggerRegion::OnDisable() { OnStateChangedCallBack.Clear(); }

// While a stage is made, its lists don't run yet, and it has no heroes: so this waits for the first frame.
void TriggerRegion::TellThatItIsActive() {
  if (ActiveCallBack.CallType == TriggerRegionCallBackType::None || PvpDefine::IsOnlineMode()) return;
  Run(ActiveCallBack, BattleBase::Cur ? BattleBase::Cur->PlayerSelf : nullptr);
  if (DisableOnTrigger) Leave();
}

// In team modes the battle's frame looks who is inside.
void TriggerRegion::Update() {
  // The flag is cleared before the call, so the active call runs once per enabling.
  if (std::exchange(m_isNew, false)) TellThatItIsActive();
  if (!PvpDefine::IsOnlineBreedMode() && !PvpDefine::IsOnlineBossMode()) LogiclUpdate();
}

// Its object stays until the list below it has ended: that one would be switched off with it.
void TriggerRegion::Leave() {
  LogicActiveState = false;
  // While the list runs, LogiclUpdate calls Leave again in each step, until the list has ended and
  // the object can be switched off.
  m_isLeaving = m_curRunningChildBll && m_curRunningChildBll->Executing();
  if (!m_isLeaving) gameObject().SetActive(false);
}

// ---- Who is inside

void TriggerRegion::LogiclUpdate() {
  FSP_TRACK(549);
  if (m_isLeaving && !LogicActiveState) return Leave();
  // Reached while leaving only if something set LogicActiveState again, which calls the departure
  // off.
  m_isLeaving = false;
  if (!LogicActiveState || IsPvpTriggerRegion()) return;
  // Nobody is looked at while the list runs. Who came in and stayed is reported afterwards; who
  // came and went in the meantime is not.
  if (HoldWhenChildBllRunning && m_curRunningChildBll) {
    if (m_curRunningChildBll->Executing()) return;
    m_curRunningChildBll = nullptr;
  }
  if (!BattleBase::Cur) return;
  // Taken once per step, so that all actors are measured against the same place even if the region
  // moves.
  m_watched = GetGlobalRectFp();
  // The flags are compared as a whole: Player with Monster (1 + 4 = 5) is neither case and goes to
  // IsOfFlags for each actor.
  if (DetectTargetFlags == TriggerRegionActorFactionFlags::AnyTeamPlayer) WatchEach(&TriggerRegion::IsOfTeam);
  else if (DetectTargetFlags != TriggerRegionActorFactionFlags::Player) WatchEach(&TriggerRegion::IsOfFlags);
  else if (IsTeamGame()) WatchWholeTeam();
  else WatchLocalPlayer();
  ForgetInvalidOnes();
}

void TriggerRegion::ManualUpdate() {
  FSP_TRACK(550);
  if (!BattleBase::Cur) return;
  if (IsPvpGrass()) WatchEach(&TriggerRegion::IsOfFlags);
  if (IsPvpCs()) WatchLocalPlayer();
  ForgetInvalidOnes();
}

void TriggerRegion::WatchLocalPlayer() {
  const Ptr<PlayerObj> player = BattleBase::Cur->PlayerSelf;
  if (!player) return;
  const bool isInside = IsInside(*player), wasInside = m_PlList.Contains(player);
  if (wasInside && !isInside) {
    // The list changes before the call, so a script that it starts already finds the player
    // outside. A player who died gets no exit call.
    m_PlList.clear();
    if (!player->Attr->IsHPZero()) NotifyExit(player);
  } else if (!wasInside && isInside && MayTrigger(player)) {
    m_PlList.push_back(player);
    NotifyEnter(player);
  }
  IsTriggering = !m_PlList.empty();
}

bool TriggerRegion::IsOfTeam(PlayerObj& player) const {
  return static_cast<ActorFaction>(player.Faction) == ActorFaction::Player;
}

bool TriggerRegion::IsOfFlags(PlayerObj& player) const {
  // With flags 5 (Player and Monster) a monster gives 4 & 5 = 4 and passes, a neutral actor 8 & 5
  // = 0 and doesn't. Grass takes all factions, but the tags below still count.
  if (!IsPvpGrass() && (FlagOf(player.Faction) & DetectTargetFlags) == TriggerRegionActorFactionFlags::None) return false;
  return MonsterTags.empty() ||
         std::ranges::any_of(MonsterTags, [&](const std::string& tag) { return player.TagMgr->HasTag(tag); });
}

// From the last actor to the first: what they start may add and remove some.
void TriggerRegion::WatchEach(bool (TriggerRegion::*isMeant)(PlayerObj& player) const) {
  const List<Ref<ActorBase>>& actors = BattleBase::Cur->PlayerObjMgr->ActorList;
  for (int i = actors.Count() - 1; i >= 0; --i) {
    // A call may have shortened the list: if five actors become two while index 4 is handled, 3
    // and 2 are skipped and it goes on at 1.
    if (i >= actors.Count()) continue;
    const Ptr<PlayerObj> player = actors[i]->AsPlayer();
    if (!MayTrigger(player) || !(this->*isMeant)(*player)) continue;
    const bool isInside = IsInside(*player);
    if (isInside == m_PlList.Contains(player)) continue;
    if (isInside) {
      m_PlList.push_back(player);
      NotifyEnter(player);
    } else {
      m_PlList.Remove(player);
      NotifyExit(player);
    }
  }
  IsTriggering = !m_PlList.empty();
}

void TriggerRegion::WatchWholeTeam() {
  List<Ptr<PlayerObj>> heroes;
  const List<Ref<ActorBase>>& actors = BattleBase::Cur->PlayerObjMgr->ActorList;
  for (int i = actors.Count() - 1; i >= 0; --i) {
    const Ptr<PlayerObj> player = actors[i]->AsPlayer();
    // Actors that another one has cast don't count as heroes, so they can't keep the team from
    // being complete.
    if (MayTrigger(player) && player->PlayerObjType == PlayerObjType::MainHero && player->RootCaster() == player)
      heroes.push_back(player);
  }
  // all_of is true for an empty list, so without this a team with nobody left would count as
  // inside.
  if (heroes.empty()) return;
  // All or nothing: with two heroes, the first to enter changes nothing, the second brings an
  // enter call for both, and the first to step out brings an exit call for both.
  const bool areAllInside = std::ranges::all_of(heroes, [&](const Ptr<PlayerObj>& hero) { return IsInside(*hero); });
  if (areAllInside && m_PlList.empty()) {
    m_PlList = heroes;
    for (const Ptr<PlayerObj>& hero : heroes) NotifyEnter(hero);
  } else if (!areAllInside && !m_PlList.empty()) {
    for (const Ptr<PlayerObj>& hero : heroes) NotifyExit(hero);
    m_PlList.clear();
  }
  IsTriggering = !m_PlList.empty();
}

bool TriggerRegion::IsInside(PlayerObj& player) const {
  if (OnGroundStatusType == ActorOnGroundStatusType::OnGround && player.ActorPosition->IsOffGround) return false;
  // Without a hit box the test falls back to the feet.
  const Ptr<BehitBox> box = IsBehitBoxCheck ? player.BehitBoxMgr->GetFirstBehitBox() : nullptr;
  const Fp2 feet = player.PositionFp();
  if (CheckWithCollider && m_ColliderCached && !IsPvpTriggerRegion()) {
    if (box) return m_ColliderCached->IsTouching(box->boxCollider());
    return m_ColliderCached->OverlapPoint({static_cast<float>(feet.x), static_cast<float>(feet.y)});
  }
  const RectFp& region = IsPvpTriggerRegion() ? m_RectFp : m_watched;
  if (!box) return region.Contains(feet);
  Fp2 center, size;
  box->GetCenterAndSize(center, size);
  // RectFp wants a corner, not the centre: centre (3, 2) and size (2, 4) give the corner (2, 0).
  return region.Overlaps(RectFp(center.x - size.x * Fp::Point5, center.y - size.y * Fp::Point5, size.x, size.y));
}

void TriggerRegion::ForgetInvalidOnes() {
  // Backwards, so that removing one doesn't shift those still to be checked. No exit call follows.
  for (int i = m_PlList.Count() - 1; i >= 0; --i) {
    if (!MayTrigger(m_PlList[i])) m_PlList.RemoveAt(static_cast<size_t>(i));
  }
}

// ---- What it tells

void TriggerRegion::NotifyEnter(Ptr<PlayerObj> player) {
  if (IsPvpGrass()) player->GrassID = pvpID;
  if (IsPvpCs() && EnterCallBack.CallType == TriggerRegionCallBackType::ScriptCall) {
    PvpScriptCall(EnterCallBack.CallFunc, player, nullptr, EnterCallBack.ScriptCallParams);
  }
  if (IsPvpTriggerRegion()) return;
  ++TriggerEnterCount;
  if (DisableOnTrigger) LogicActiveState = false;  // whom it tells may arm it again
  Run(EnterCallBack, player);
  ShowState(true);
  // Checked again after the calls: a region that was armed anew stays.
  if (DisableOnTrigger && !LogicActiveState) Leave();
}

void TriggerRegion::NotifyExit(Ptr<PlayerObj> player) {
  if (IsPvpGrass()) player->GrassID = 0;
  if (IsPvpTriggerRegion()) return;
  ++TriggerExitCount;
  Run(ExitCallBack, player);
  ShowState(false);
}

// Doesn't test the position or add the player to m_PlList, so the next look may report the same
// player again if they really are inside.
void TriggerRegion::ForceTriggerEnterOnce(Ptr<PlayerObj> player) { NotifyEnter(player); }

void TriggerRegion::Run(const BLLEventCall& call, Ptr<PlayerObj> player) {
  // A call that starts no list leaves the earlier one in place, so the region keeps waiting for
  // that.
  if (const Ptr<BLLInstructionComp> running = Call(call, player)) m_curRunningChildBll = running;
}

void TriggerRegion::ShowState(bool isEntered) {
  if (!PushToAnimatorParameter.empty() && TargetAnimator)
    TargetAnimator->SetInteger(PushToAnimatorParameter, isEntered ? 1 : 0);
  OnStateChangedCallBack.Raise(isEntered);
}

// ---- What can be used in it

std::string TriggerRegion::TipOfInteraction() const {
  if (PvpDefine::IsPVPGameMode()) return "PvpFunciton_UseTransmit";
  const std::string usual = "Tip_BattleInteract";
  if (InteractCallBack.ScriptCallParams.empty()) return usual;
  try {
    // The parameters are the inside of an object without its braces: "tip": "Some_Key" becomes
    // {"tip": "Some_Key"}. Broken text or a tip that isn't text gives the usual one.
    const Json parameters = Json::Parse("{" + InteractCallBack.ScriptCallParams + "}", Json::Mode::Lenient);
    return parameters["tip"].IsText() ? parameters["tip"].ToText() : usual;
  } catch (const JsonError&) {
    return usual;
  }
}

void TriggerRegion::SetUpInteraction() {
  // OnEnable comes here each time, so an existing child is used again instead of adding a second.
  Ptr<InteractableObj> used = GetComponentInChildren<InteractableObjInTriggerRegion>();
  if (!used) used = GameObject::Create("_interact", &transform())->AddComponent<InteractableObjInTriggerRegion>();
  used->NameTag = TipOfInteraction();
  used->PickExtendX = Width() / 2;
  used->PickExtendY = Height() / 2;
  used->InteractInterval = InteractInterval;
  used->HoldTime = 0;
  if (!PvpDefine::IsPVPGameMode()) return;
  used->Order = 15;
  used->PickExtendX = 0.6f;
  used->HoldTime = 0.5f;
}

bool TriggerRegion::OnInteractObj(Ptr<InteractableObj>, Ptr<PlayerObj> player) {
  if (!IsPvpTriggerRegion()) {
    Run(InteractCallBack, player);
  } else if (IsPvpCs() && InteractCallBack.CallType == TriggerRegionCallBackType::ScriptCall) {
    PvpScriptCall(InteractCallBack.CallFunc, player, nullptr, InteractCallBack.ScriptCallParams);
  }
  return false;
}

// ---- In the arena

void TriggerRegion::SetPvpData(int32_t id, PVPTRType type) {
  // NotifyEnter writes this id into the player's GrassID, and leaving sets that back to 0. With a
  // type other than NONE, LogiclUpdate stops watching, and IsInside measures by m_RectFp without
  // the collider.
  pvpID = id;
  pvpType = type;
  if (const auto collider = GetComponent<Collider2D>()) collider->SetEnabled(false);
}

// The command moves the player when all clients come to it.
void TriggerRegion::PvpScriptCall(const std::string& func, Ptr<PlayerObj> player, Ptr<Object>, const std::string& params) {
  if (func != "PlayerWrapMoveTransparentVAD" || !player) return;
  const auto room = GetComponentInParent<WorldRoomModelLogic>(true);
  // Here the parameters are just the name of an element in the same room. If there is no such room
  // or element, nothing happens.
  const Ptr<MapElement> target = room && room->Model ? room->Model->FindMapElementByName(params) : nullptr;
  if (target) player->AddWormHoleCommandPVP(MapElementUid, target->MapElementUid, room->RoomIndex());
}

}  // namespace zarn
