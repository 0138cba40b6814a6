#pragma once

#include "app/hud/status/battle_ui_player_status_v2.h"

namespace zarn {

// For heroes whose first skill needs a certain amount of SP, which may be overdrawn. Effects show how it changes.
class BattleUIPlayerStatusV2Touch : public BattleUIPlayerStatusV2 {
 public:
  Ptr<Transform> SpRoot;
  Ptr<Image> SpBar, SpBarFilling, SpBarOverdraft;  // enough for the skill, not enough, below 0
  Ptr<Moxa::VFX::VFXEffectPlayer> spEffectGet;     // the hero gains such a skill
  Ptr<RectTransform> SpEffectRoot;                 // as wide as what is filled
  float SpEffectDelay = 0;                         // seconds that effects stay after the last change
  Ptr<Moxa::VFX::VFXEffectPlayer> spEffectAdd, spEffectAddFilling, spEffectDecline, spEffectDeclineFilling;
  Ptr<Moxa::VFX::VFXEffectPlayer> spEffectAddRed, spEffectDeclineRed;

  void ShowPlayer(Ptr<PlayerObj> player) override;

  HIDDEN void Awake() override;
  HIDDEN void OnEnable() override;
  HIDDEN void OnDisable() override;

 protected:
  void RefreshFrame() override;

 private:
  Ref<PlayerSkill> FindSpSkill() const;
  void InitSp(const Ref<PlayerSkill>& skill);
  void RefreshSp();
  void CrossLimit(float before, float now);
  void ShowChange(float before, float now);
  void HideEffects();
  void FillBars(float sp, float maximum);
  float FillOf(float portion) const;

  Ref<PlayerSkill> m_spSkill;
  float m_maxSpCached = 0, m_spCached = 0;
  float m_spEffectWidthCached = 0;
  float m_prevSpChangeTime = 0;
  bool m_spEffectPlaying = false, m_spInited = false;
  float m_spLimit = 0;  // that the skill needs
  float m_spBarLeftOffset = -8, m_spBarRightOffset = -2;
};

}  // namespace zarn
