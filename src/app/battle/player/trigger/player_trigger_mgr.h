/*
 * Declares the holder of one player's passive trigger nodes: lists grouped by event, searches over
 * them, and the entry points through which battle events are reported. NewTriggerNode is static,
 * so a fresh node belongs to no manager, and its source, tag or activity can be filled in before
 * AddTriggerNode receives it. The private part names the shared steps, from choosing a list for an
 * event type to firing its nodes.
 */
#pragma once

#include <array>
#include <string>
#include <unordered_map>

#include "app/battle/player/trigger/player_trigger_node.h"

namespace zarn {

// The passive effects of a player, in lists by the events that fire them.
class PlayerTriggerMgr : public Object {
 public:
  using TriggerList = List<Ref<PlayerTriggerNode>>;

  Ptr<PlayerObj> Owner;
  TriggerList CommonTriggers, AlwaysTriggers;
  TriggerList HitTriggers1, HitTriggers2, HitTriggers3;
  TriggerList BehitTriggers1, BehitTriggers2, BehitTriggers3;
  TriggerList HpChangeTriggers;
  // The map holds references of its own beside those in the lists, so a node that is removed has
  // to leave both, or it could still be found here.
  HIDDEN std::unordered_map<int32_t, Ref<PlayerTriggerNode>> m_MapTriggerBy4DigitId;  // the first of each family
  float LastTriggerModifyTime = 0;  // for displays only

  explicit PlayerTriggerMgr(Ptr<PlayerObj> owner) : Owner(owner) {}
  // The result can be null, so callers check it before they set any fields.
  static Ref<PlayerTriggerNode> NewTriggerNode(int32_t idx, int32_t lvl);  // none without a row
  bool AddTriggerNode(const Ref<PlayerTriggerNode>& node);                 // false when there is the same one
  void TriggerNodeStartOnInstantAdded(const Ref<PlayerTriggerNode>& node);
  void ClearTriggerList();
  void RemoveTriggerNodeByTag(const std::string& tag);
  void RemoveTriggerNodeByIdx(int32_t idx);

  // Nodes with Inactive set can be held like the others, so a search has to say whether it wants
  // them.
  Ref<PlayerTriggerNode> FindTrigger(int32_t idx, bool includeInactive) const;
  // Within one family: its node, whatever its exact id and activity.
  Ref<PlayerTriggerNode> FindTriggerByIdxRange(int32_t from, int32_t to, bool largest, bool includeInactive) const;
  TriggerList FindTriggersBySource(PlayerTriggerNodeSource source, bool includeInactive) const;
  TriggerList FindTriggersBySerie(int32_t serie, bool includeInactive) const;
  TriggerList FindTriggersByTriggerGroup(EPlayerTriggerGroup group, bool includeInactive) const;
  int32_t GetTriggerCountBySerie(int32_t serie, bool includeInactive) const;
  Fp GetTriggerLevel(int32_t idx, bool includeInactive) const;
  TriggerList GetAllTriggers(bool includeInactive) const;

  void DoUpdate(Fp dt);

  void NotifyHitCalcStage(Ptr<ActorHitResult> hitRes, PlayerHitResultCalcStage stage);
  void NotifyBeHitCalcStage(Ptr<ActorHitResult> hitRes, PlayerHitResultCalcStage stage);
  void ForceTriggerSkillHit(Ptr<ActorHitResult> hitRes, PlayerBattleTriggerType type, const std::string& skillGroup);
  void NotifyKill(Ptr<PlayerObj> other);
  void NotifySelfDie();
  void NotifyOtherDie(Ptr<PlayerObj> other);
  void NotifyHpChange(Fp delta);
  bool NotifyEvent(PlayerBattleTriggerType type, const std::string& param, const Any& obj, Ptr<PlayerObj> other);
  bool TriggerAct(const std::string& actionName);
  bool TriggerSkillStart(const std::string& param);
  bool TriggerSkillExit(const std::string& param);
  bool TriggerTargetPassiveHitWall(Ptr<PlayerObj> other);
  bool TriggerTargetPassiveHitGround(Ptr<PlayerObj> other);
  void TriggerTrigger(const Ref<PlayerTriggerNode>& node, const Any& obj);
  void DebugDump(std::string&) {}

 private:
  // Two general lists, three for hits, three for being hit and one for hp changes: 2 + 3 + 3 + 1 =
  // 9. A new list has to be counted here and added to Lists() as well.
  static constexpr int listCount = 9;
  // Hands out pointers to the member lists, not copies, so changes made through the array reach
  // the manager, and the array must not outlive it.
  std::array<TriggerList*, listCount> Lists();  // in the order of searches
  TriggerList& ListFor(PlayerBattleTriggerType type);
  // The templates have no bodies here, so they can be used only where their definitions are
  // visible.
  template <class Test> TriggerList FindAll(bool includeInactive, const Test& test) const;
  template <class Test> void RemoveWhere(const Test& test);

  void Tick(PlayerTriggerNode& node, Fp dt);
  template <class Test> bool Fire(TriggerList& list, const Any& obj, Ptr<PlayerObj> other, const Test& test);
  bool FireCommon(PlayerBattleTriggerType type, const Any& obj, Ptr<PlayerObj> other);
  void FireHit(TriggerList& list, Ptr<ActorHitResult> hitRes, PlayerBattleTriggerType boxHit,
               PlayerBattleTriggerType skillHit);
  void FireMultiHit(Ptr<ActorHitResult> hitRes);
  void procTrigger(const Ref<PlayerTriggerNode>& fired, const Any& obj, Ptr<PlayerObj> other);
  bool AddBuffs(PlayerTriggerNode& node, Ptr<PlayerObj> other);
  bool CallFunction(PlayerTriggerNode& node, const Any& obj);
};

}  // namespace zarn
