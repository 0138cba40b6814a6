#pragma once

#include <string>

#include "app/battle/fwd.h"
#include "engine/core/ordered_map.h"
#include "engine/core/pointers.h"
#include "fixed/fp.h"

namespace zarn {

// Counters that scripts add to a combo or a kill streak, and that count along with it.
class ExtraCounters : public Object {
 public:
  OrderedMap<int32_t, Ref<BattleCounter>> ExtraCounter;

  ExtraCounters();
  ~ExtraCounters() override;
  void AddCounter(int32_t key, int32_t count, int32_t maxcount);
  void RemoveCounter(int32_t key);
  int32_t GetExtraCounterMaxCount(int32_t key) const;  // -1 when there is none
  int32_t GetExtraCounterCurCount(int32_t key) const;
  bool CheckHaveExtraCounter(int32_t key) const { return ExtraCounter.contains(key); }

 protected:
  void UpdateCounters();
  void ResetCounters();
};

// Hits without a pause.
class PlayerCombo : public ExtraCounters {
 public:
  int32_t TotalComboDam = 0, ComboNum = 0;
  int32_t LastComboBeforeReset = -1;  // of one that has ended, until the owner has told
  Ptr<PlayerObj> m_Owner;
  Fp m_EllapseSinceLastCombo;

  explicit PlayerCombo(Ptr<PlayerObj> owner) : m_Owner(owner) {}
  void ResetOnInit();
  void ProcPlayerCombo(Ptr<ActorHitResult> hitResult);
  void Update(Fp dt);
  void Reset(bool modifyResetFlag);
  void SetCombo(int32_t count) { ComboNum = count; }
};

// Kills without being hit.
class PlayerComboKill : public ExtraCounters {
 public:
  int32_t PvpComboKillNum = 0, PvpComboDownNum = 0;
  int32_t ComboKillNum = 0;
  Ptr<PlayerObj> m_Owner;
  float m_EllapseSinceLastCombo = 0;

  explicit PlayerComboKill(Ptr<PlayerObj> owner) : m_Owner(owner) {}
  void ProcPlayerKill(Ptr<PlayerObj> target);
  void ProcPvpPlayerKill(Ptr<PlayerObj> target);
  void ProcPvpPlayerDown(Ptr<PlayerObj> target);
  void Reset();
  void DebugDump(std::string&) {}
};

}  // namespace zarn
