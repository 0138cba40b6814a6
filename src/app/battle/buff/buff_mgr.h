#pragma once

#include <string>

#include "app/battle/buff/player_buff_attr.h"
#include "fixed/delta_time_and_scale.h"

namespace zarn {

// The buffs of one actor.
class BuffMgr : public Object {
 public:
  Ptr<ActorBase> Owner;
  PlayerBuffAttr BuffAttr;
  PlayerBuffBarStatus BarStatus;
  // Those that ban or weaken others stand in front. Ended ones stay until the end of the update.
  List<Ref<Buff>> m_BuffList;
  bool m_IsCallingRemoveAll = false, m_BuffChanged = false, m_AttrNeedRefresh = false;
  List<BuffStartParam> m_BuffAddQueue;

  explicit BuffMgr(Ptr<ActorBase> owner);
  ~BuffMgr() override;
  static void CreateBuffPool();  // for a new battle; ids begin again
  void ReleaseFinal();

  // The buff that was added, or the one that was there and took it up; none when it is refused.
  Ptr<Buff> AddBuff(const BuffStartParam& param);
  Ptr<Buff> AddBuff(const std::string& idx, Fp duration, Fp strength, int32_t stack, Ptr<ActorBase> caster,
                    const Ref<SkillActivateFixedPointWrap>& skillActivate = {}, int32_t damageId = 0,
                    const Any& paramSet = {});
  void AddBuffQueued(const BuffStartParam& param) { m_BuffAddQueue.push_back(param); }  // for the next update
  void ChangeBuffStack(const std::string& idx, int32_t stack);
  void FastForwardAndTerminate(Ptr<Buff> buff, Fp valueMul = 1);

  void Update(DeltaTimeAndScale dt);

  void Remove(const std::string& idx);
  void RemoveByTagMask(uint64_t mask);
  void RemoveBySource(const std::string& source);
  void RemoveAll();
  void RemoveAllQuiet();  // without any consequence but the attributes

  PROPERTY int32_t Count() const { return m_BuffList.Count(); }
  Ptr<Buff> At(int32_t index) const;
  Ptr<Buff> Find(const std::string& idx) const;
  bool BuffExist(const std::string& idx) const { return static_cast<bool>(Find(idx)); }
  Ptr<Buff> FindByTagMask(uint64_t mask) const;
  List<Ptr<Buff>> FindAllByTagMask(uint64_t mask) const;
  ActorDieEffectAndPrior GetDieEffect() const;
  bool CheckBuffTagMaskBannedByResistance(uint64_t mask) const;
  void GetBuffResistValues(uint64_t mask, Fp& strengthR, Fp& timeR, Fp& passR) const;
  void GetBuffResistValuesForAttacker(uint64_t mask, Fp& passR) const;
  void RefreshBuffAttrForce() { refreshAttr(); }
  void DebugDump(std::string&) {}

  // What happens to the actor
  void OnActionChanged(Ptr<GameActionLogic> actionOld, Ptr<GameActionLogic> actionCur);
  void OnHPZero();
  void NotifyBehitCalcStage(Ptr<ActorHitResult> hitRes, PlayerHitResultCalcStage stage);
  void NotifyHitCalcStage(Ptr<ActorHitResult> hitRes, PlayerHitResultCalcStage stage);
  void NotifyHpChange(Fp delta);
  void NotifyKill(Ptr<PlayerObj> other);
  void NotifyShieldBreak();
  void NotifyFinishStage();

  // What effects do to the actor's hit points
  void BuffChangeHP(Ptr<BuffLogic> logic, Fp delta, EAttrElementType element, Ptr<ActorBase> caster, bool critical);
  void BuffChangeHPForPvP(Fp delta, EAttrElementType element, Ptr<ActorBase> caster);
  void ShowHPChangeOnNumberUI(float delta, EAttrElementType element, bool critical);

 private:
  static inline int32_t s_BuffUniqueIdGen = 0;  // the next one's

  template <class Act> void ForEachLogicWith(BuffLogicFlag flag, bool onlyRunning, const Act& act);
  template <class Ends> void RemoveWhere(const Ends& ends);

  bool IsRefused(const BuffConfig& config) const;
  bool ResistsByChance(const BuffConfig& config, BuffStartParam& param) const;
  void TakeUp(Buff& buff, BuffStartParam& param);
  Ref<Buff> StartNew(const Ref<BuffConfig>& config, const BuffStartParam& param);
  void RemoveBanned();

  // Steps of a frame; they tell whether the sums have to be made anew, or whether buffs have ended.
  bool RunQueue();
  bool AdvanceBuffs(Fp dt);
  bool EndBuffs();
  void DropDestroyed();

  void removeBuffImpl(const Ref<Buff>& buff);
  void refreshAttr();
  void buffChangedPostRefresh();
  void refreshUIDisplay();
  void refreshOutputStatusPerFrame();
  void RefreshAfterRemoval();
  template <class... A> void LogFormat(std::string_view pattern, const A&... values) const;
};

}  // namespace zarn
