#pragma once

#include "app/hud/status/battle_ui_player_status_v2.h"
#include "engine/core/list.h"

namespace zarn {

class StatusBarMobile;

// For touch screens: also bars of MP and SP, and icons for flasks and revivals.
class BattleUIPlayerStatusTouchV2 : public BattleUIPlayerStatusV2 {
 public:
  Ptr<StatusBarMobile> MpStatusBar, SpStatusBar;
  Ptr<Transform> HealthFlasksRoot;  // its first six children are flasks
  Ptr<GameObject> HealthFlaskBgNoSp, HealthFlaskBgSp;
  List<uint32_t> ShowSpPotentialIds;  // with one of these, a hero has SP
  Ptr<Transform> SpRoot;
  Ptr<MeshText> SpText;
  Ptr<Transform> RebornList;  // its first child is the template of all
  Ptr<Label> RebornText;
  int32_t RebornShowIconListUpperBound = 5;  // of more there is one icon and their number

  void ShowPlayer(Ptr<PlayerObj> player) override;
  void SetTempHpFillRateForShow(float ratio) override;

  HIDDEN void Awake() override;

 protected:
  HpComponents GetHpComponents() const override;
  float WidthBasis(const HpComponents& hp) const override { return hp.real; }
  void refreshHPFill(const HpComponents& hp, float ratio) override;
  void RefreshFrame() override;
  void RefreshMp() override;
  void RefreshReborn() override;
  void RefreshHealthFlask() override;

 private:
  Ref<PlayerSkill> FindSpSkill() const;
  uint32_t FindSpPotential() const;
  void InitSp(const Ref<PlayerSkill>& skill, uint32_t potentialId);
  void RefreshSp();
  bool HasSp() const { return m_spSkill || m_spPotentialId != 0; }

  Ref<PlayerSkill> m_spSkill;
  uint32_t m_spPotentialId = 0;
  Fp prevSp, prevSpMax, prevMp, prevMpMax;
};

}  // namespace zarn
