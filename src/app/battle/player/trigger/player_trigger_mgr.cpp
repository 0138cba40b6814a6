/*
 * Owns the trigger nodes of one player, files them by event type and runs them. NewTriggerNode
 * takes a node from the pool and fills it from the table, AddTriggerNode puts it into the list
 * ListFor names, and removal gives it back to the pool. Events and DoUpdate end in procTrigger,
 * which gives buffs and calls the script function. As scripts and buffs can change the lists or
 * recycle a node in the middle of a call, loops go by index and Generation tells whether a node is
 * still the same.
 */
#include "app/battle/player/trigger/player_trigger_mgr.h"

#include <algorithm>

#include "app/battle/buff/buff.h"
#include "app/battle/buff/buff_mgr.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/core/battle_utils.h"
#include "app/battle/player/player_obj.h"
#include "app/battle/player/trigger/player_trigger_script_mgr.h"
#include "framework/time/clocks.h"
#include "math/trace/fsp_debuger.h"

namespace zarn {
namespace {

// Ids that differ in the last digit form one family: 12341 and 12345 both give 1234.
int32_t FamilyOf(int32_t idx) { return idx / 10; }

bool IsWaitingForFight(const PlayerTriggerNode& node) {
  // Such a node neither fires nor cools down outside the Run state. With no current battle nothing
  // waits.
  return node.Conf->TimeEnableLimit == PlayerTriggerEnableLimit::OnlyBattleRun && BattleBase::Cur &&
         BattleBase::Cur->BattleState != BattleState::Run;
}

}  // namespace

std::array<PlayerTriggerMgr::TriggerList*, PlayerTriggerMgr::listCount> PlayerTriggerMgr::Lists() {
  // The order counts: FindTrigger returns the first match along it. A new list has to be entered
  // here and in DoUpdate, or its nodes are neither found, removed nor updated.
  return {&CommonTriggers, &AlwaysTriggers, &HitTriggers1,   &HitTriggers2,    &HitTriggers3,
          &BehitTriggers1, &BehitTriggers2, &BehitTriggers3, &HpChangeTriggers};
}

PlayerTriggerMgr::TriggerList& PlayerTriggerMgr::ListFor(PlayerBattleTriggerType type) {
  using enum PlayerBattleTriggerType;
  // Adding and firing must agree on this choice, since an event looks through a single list. Types
  // not named here share CommonTriggers.
  switch (type) {
    case Always: return AlwaysTriggers;
    case BoxHit_1:
    case SkHit_1: return HitTriggers1;
    case BoxHit_2:
    case SkHit_2: return HitTriggers2;
    case BoxHit_3:
    case SkHit_3:
    case MultiHit_3: return HitTriggers3;
    case Behit_1: return BehitTriggers1;
    case Behit_2: return BehitTriggers2;
    case Behit_3: return BehitTriggers3;
    case HpChange:
    case HpChangeUp:
    case HpChangeDown: return HpChangeTriggers;
    default: return CommonTriggers;
  }
}

// ---- Adding and removing

Ref<PlayerTriggerNode> PlayerTriggerMgr::NewTriggerNode(int32_t idx, int32_t lvl) {
  const auto conf = PlayerTriggerConf::Instance()->GetConfByItemAndLevel_Lerp(idx, Fp(lvl));
  // Null when the id is unknown or the level lies below its first row, so callers must check. The
  // node is in no list yet.
  if (!conf) return {};
  Ref<PlayerTriggerNode> node = PlayerTriggerPool::Take();
  node->Init(conf);
  return node;
}

// Takes the place of those with the same id, unless one of them is the very same.
bool PlayerTriggerMgr::AddTriggerNode(const Ref<PlayerTriggerNode>& node) {
  FSP_TRACK(423, node->Id(), node->Lvl());
  LastTriggerModifyTime = Moxa::GameTime::realtimeSinceStartup();
  TriggerList& list = ListFor(node->TrigType);
  const int32_t family = FamilyOf(node->Id());
  bool isThere = false;
  // Backwards, so that RemoveAt does not shift nodes still to be visited.
  for (size_t i = list.size(); i-- > 0;) {
    const Ref<PlayerTriggerNode> other = list[i];
    if (other->Id() != node->Id()) continue;
    // Same id, level and Inactive state: the old node stays with its cooldown, and the new one is
    // not added.
    if (other->isSameTrigger(node->Id(), node->Lvl(), node->Inactive)) {
      isThere = true;
      continue;
    }
    list.RemoveAt(i);
    m_MapTriggerBy4DigitId.erase(family);
  }
  if (isThere) return false;
  list.push_back(node);
  // Does not replace an entry: if 12341 stands for family 1234, adding 12345 leaves it there.
  m_MapTriggerBy4DigitId.try_emplace(family, node);
  return true;
}

void PlayerTriggerMgr::TriggerNodeStartOnInstantAdded(const Ref<PlayerTriggerNode>& node) {
  using enum PlayerBattleTriggerType;
  const PlayerBattleTriggerType type = node->TrigType;
  // Adding alone fires nothing. These three types get their one call here, and procTrigger's usual
  // checks still apply.
  if (type == Start || type == StartStage || type == EnterStageOK) procTrigger(node, {}, {});
}

void PlayerTriggerMgr::ClearTriggerList() {
  FSP_TRACK(424);
  for (TriggerList* list : Lists()) {
    // The list is emptied before its nodes go to the pool, so it never holds a node that may be
    // handed out again. Unlike RemoveWhere this takes no buffs away.
    for (const Ref<PlayerTriggerNode>& node : std::exchange(*list, {})) PlayerTriggerPool::Give(node);
  }
  m_MapTriggerBy4DigitId.clear();
  LastTriggerModifyTime = Moxa::GameTime::realtimeSinceStartup();
}

template <class Test> void PlayerTriggerMgr::RemoveWhere(const Test& test) {
  for (TriggerList* list : Lists()) {
    for (size_t i = list->size(); i-- > 0;) {
      // Removing buffs below may shorten this very list, so i can lie past its end by now.
      if (i >= list->size() || !test(*(*list)[i])) continue;
      const Ref<PlayerTriggerNode> node = (*list)[i];
      list->RemoveAt(i);
      m_MapTriggerBy4DigitId.erase(FamilyOf(node->Id()));
      const std::string source = node->IdStringCached;
      // Takes back the buffs AddBuffs marked with this source. It has to happen before the node
      // goes to the pool, and the copied text stays valid whatever the buffs' end sets off.
      if (Owner && Owner->BuffMgr) Owner->BuffMgr->RemoveBySource(source);
      PlayerTriggerPool::Give(node);
      LastTriggerModifyTime = Moxa::GameTime::realtimeSinceStartup();
    }
  }
}

void PlayerTriggerMgr::RemoveTriggerNodeByTag(const std::string& tag) {
  // An empty tag would match the nodes that have none, so it removes nothing.
  if (!tag.empty()) RemoveWhere([&](const PlayerTriggerNode& node) { return node.Tag == tag; });
}

void PlayerTriggerMgr::RemoveTriggerNodeByIdx(int32_t idx) {
  RemoveWhere([&](const PlayerTriggerNode& node) { return node.Id() == idx; });
}

// ---- Looking

template <class Test> PlayerTriggerMgr::TriggerList PlayerTriggerMgr::FindAll(bool includeInactive, const Test& test) const {
  TriggerList found;
  // The cast is needed because Lists gives out changeable pointers; nothing is changed here. The
  // result holds its own Refs, so callers may add or remove nodes while they walk it.
  for (const TriggerList* list : const_cast<PlayerTriggerMgr*>(this)->Lists()) {
    for (const Ref<PlayerTriggerNode>& node : *list) {
      if ((includeInactive || !node->Inactive) && test(*node)) found.push_back(node);
    }
  }
  return found;
}

Ref<PlayerTriggerNode> PlayerTriggerMgr::FindTrigger(int32_t idx, bool includeInactive) const {
  const TriggerList found = FindAll(includeInactive, [&](const PlayerTriggerNode& node) { return node.Id() == idx; });
  return found.empty() ? Ref<PlayerTriggerNode>() : found[0];
}

Ref<PlayerTriggerNode> PlayerTriggerMgr::FindTriggerByIdxRange(int32_t from, int32_t to, bool largest,
                                                               bool includeInactive) const {
  // A range such as 12340 to 12349 lies in one family and is answered from the map without a
  // search.
  if (FamilyOf(from) == FamilyOf(to)) {
    const auto found = m_MapTriggerBy4DigitId.find(FamilyOf(from));
    return found == m_MapTriggerBy4DigitId.end() ? Ref<PlayerTriggerNode>() : found->second;
  }
  const TriggerList found =
      FindAll(includeInactive, [&](const PlayerTriggerNode& node) { return node.Id() >= from && node.Id() <= to; });
  if (found.empty()) return {};
  const auto id = [](const Ref<PlayerTriggerNode>& node) { return node->Id(); };
  return largest ? *std::ranges::max_element(found, {}, id) : *std::ranges::min_element(found, {}, id);
}

PlayerTriggerMgr::TriggerList PlayerTriggerMgr::FindTriggersBySource(PlayerTriggerNodeSource source,
                                                                     bool includeInactive) const {
  return FindAll(includeInactive, [&](const PlayerTriggerNode& node) { return node.Source == source; });
}

PlayerTriggerMgr::TriggerList PlayerTriggerMgr::FindTriggersBySerie(int32_t serie, bool includeInactive) const {
  return FindAll(includeInactive, [&](const PlayerTriggerNode& node) { return node.Serie == serie; });
}

PlayerTriggerMgr::TriggerList PlayerTriggerMgr::FindTriggersByTriggerGroup(EPlayerTriggerGroup group,
                                                                           bool includeInactive) const {
  return FindAll(includeInactive, [&](const PlayerTriggerNode& node) { return node.TriggerGroup == group; });
}

int32_t PlayerTriggerMgr::GetTriggerCountBySerie(int32_t serie, bool includeInactive) const {
  return FindTriggersBySerie(serie, includeInactive).Count();
}

Fp PlayerTriggerMgr::GetTriggerLevel(int32_t idx, bool includeInactive) const {
  const Ref<PlayerTriggerNode> node = FindTrigger(idx, includeInactive);
  // Zero stands for a trigger that is not there.
  return node ? node->Lvl() : Fp();
}

PlayerTriggerMgr::TriggerList PlayerTriggerMgr::GetAllTriggers(bool includeInactive) const {
  TriggerList all;
  for (const TriggerList* list : const_cast<PlayerTriggerMgr*>(this)->Lists()) {
    // Within a list the newest comes first, the reverse of FindAll.
    for (size_t i = list->size(); i-- > 0;) {
      if (includeInactive || !(*list)[i]->Inactive) all.push_back((*list)[i]);
    }
  }
  return all;
}

// ---- The frame

void PlayerTriggerMgr::DoUpdate(Fp dt) {
  TriggerList* const lists[] = {&CommonTriggers, &HitTriggers1,   &HitTriggers2,   &HitTriggers3,    &BehitTriggers1,
                                &BehitTriggers2, &BehitTriggers3, &AlwaysTriggers, &HpChangeTriggers};
  for (TriggerList* list : lists) {
    for (size_t i = 0; i < list->size(); ++i) {
      const Ref<PlayerTriggerNode> node = (*list)[i];
      Tick(*node, dt);
      // Comes after the tick, so an Always node whose cooldown ends in this frame fires in it.
      if (list == &AlwaysTriggers) procTrigger(node, {}, {});
    }
  }
}

// The highlight's time comes first.
void PlayerTriggerMgr::Tick(PlayerTriggerNode& node, Fp dt) {
  if (node.Inactive || !node.Conf || IsWaitingForFight(node)) return;
  if (node.HilightCDRemain > dt) {
    node.HilightCDRemain -= dt;
    return;
  }
  if (node.HilightCDRemain > Fp::Zero) {
    // What is left of the frame goes to the cooldown: with 0.3 of highlight and a dt of 0.5,
    // CDRemain loses 0.2.
    dt -= node.HilightCDRemain;
    node.HilightCDRemain = {};
  }
  // May end a little below zero, which counts as ready because procTrigger asks for more than
  // zero.
  if (node.CDRemain > Fp::Zero && dt > Fp::Zero) node.CDRemain -= dt;
}

// ---- Firing

// A function may take its own node away, and the node may have become another one by then.
void PlayerTriggerMgr::procTrigger(const Ref<PlayerTriggerNode>& fired, const Any& obj, Ptr<PlayerObj> other) {
  FSP_TRACK(425, fired->Conf ? fired->Id() : 0, fired->CDRemain);
  // Keeps the node alive to the end, even if its own function removes it from the list that fired
  // refers to.
  const Ref<PlayerTriggerNode> node = fired;
  if (node->Inactive || !node->Conf || node->CDRemain > Fp::Zero || IsWaitingForFight(*node)) return;
  const int32_t generation = node->Generation;
  // A node with neither buffs nor function still counts its firings, so TriggerSuccTimes can serve
  // as a plain counter. It is read now because the calls below may change the node.
  const bool isEmpty = node->AddBuffArray.empty() && node->Conf->OPFunc.empty();
  bool hasActed = AddBuffs(*node, other);
  // A cooldown started by the buffs does not stop the function in the same firing. A new
  // generation does, since the node then belongs to another trigger.
  if (node->Generation == generation) hasActed |= CallFunction(*node, obj);
  if ((hasActed || isEmpty) && node->Generation == generation) ++node->TriggerSuccTimes;
}

bool PlayerTriggerMgr::AddBuffs(PlayerTriggerNode& node, Ptr<PlayerObj> other) {
  // Copies, because adding a buff may lead to the node's removal and reuse while this loop still
  // needs its data.
  const List<Ref<PlayerTriggerBuff>> buffs = node.AddBuffArray;
  const Ref<PlayerBattleTriggerDetailCacheItem> conf = node.Conf;
  const std::string source = node.IdStringCached;
  const int32_t generation = node.Generation;
  bool hasActed = false;
  for (const Ref<PlayerTriggerBuff>& buff : buffs) {
    if (!buff || !(BattleUtils::Random01() < buff->Prob)) continue;
    // The roll decides, not the outcome: a missing receiver still starts the cooldown and counts
    // as acted.
    hasActed = true;
    // Set before AddBuff, so an event that the buff sets off finds the node cooling down, given a
    // cooldown above zero. The loop itself does not look at it, so further buffs of this firing
    // still get their roll.
    if (node.Generation == generation) node.SetCD(conf->HilightCD, conf->CD);
    const Ptr<PlayerObj> receiver = buff->TargetType == PlayerBattleTriggerBuffAddTarget::Self ? Owner : other;
    if (!receiver || !receiver->BuffMgr) continue;
    BuffStartParam param(buff->BufAdd);
    param.Stack = 1;
    param.Caster = Owner;
    param.Ssss.Caster = Owner;
    // This source is what RemoveWhere later looks for to take the buff away with its trigger.
    if (const Ptr<Buff> added = receiver->BuffMgr->AddBuff(param)) added->Source = source;
  }
  return hasActed;
}

bool PlayerTriggerMgr::CallFunction(PlayerTriggerNode& node, const Any& obj) {
  const Ref<PlayerBattleTriggerDetailCacheItem> conf = node.Conf;
  if (conf->OPFunc.empty()) return false;
  const Fp prob = node.ParamSet->GetFp("prob", 1);
  // No random number is drawn when "prob" is missing or at least 1. A failed roll leaves the
  // cooldown as it is, so the next event may try again.
  if (prob < Fp::One && BattleUtils::Random01() >= prob) return false;
  // Starts before the call for the same reason as with buffs, and so the script can still change
  // it. The highlight time is not touched here.
  node.CDRemain = node.LastCDMax = conf->CD;
  return PlayerTriggerScriptMgr::CallWithParams(Owner, &node, conf->OPFunc, obj);
}

}  // namespace zarn
