#pragma once

#include <string>

#include "app/battle/values.h"
#include "app/vfx/playing_effect.h"
#include "engine/core/list.h"

namespace zarn {

struct MpRevertRec {
  int32_t MpSlot = 0;
  Fp DeltaMp;  // as it was applied; a cost is negative
  Fp Time;     // left
  SkillStartSrcState Ssss;
};

// Remembers for a frame what a skill did to MP, so that it can be undone.
class PlayerMpRevert : public Object {
 public:
  List<MpRevertRec> m_list;
  Ptr<PlayerObj> m_owner;

  explicit PlayerMpRevert(Ptr<PlayerObj> owner) : m_owner(owner) {}
  PROPERTY int32_t Count() const { return m_list.Count(); }
  MpRevertRec operator[](int32_t index) const { return m_list[static_cast<size_t>(index)]; }
  void Clear() { m_list.clear(); }
  void RecordMpDec(Fp change, int32_t slot);
  void DoUpdate(Fp dt);
  void Revert(Ptr<PlayerSkill> skill);
};

// Shows that hits don't stop the actor.
class PlayerArmorFX : public Object {
 public:
  Ptr<PlayerObj> Owner;
  std::string FXPath;          // not read
  int32_t ShowArmorLevel = 0;  // not read
  bool EnableUpdate = true;

  explicit PlayerArmorFX(Ptr<PlayerObj> owner) : Owner(owner) {}
  PROPERTY Ptr<VFXEffectHub> Eff() const { return effect; }
  void DoUpdate();

 private:
  PlayingEffect effect;
};

// Shows that there is enough MP for the first skill again.
class PlayerMpFX : public Object {
 public:
  Ptr<PlayerObj> Owner;
  std::string FXPath;  // not read
  bool EnableUpdate = false;
  Fp m_lastMp2 = 99999;

  explicit PlayerMpFX(Ptr<PlayerObj> owner) : Owner(owner) {}
  void DoUpdate();
  void playEffect(const Ref<SkillActivateFixedPointWrap>& conf);
};

}  // namespace zarn
