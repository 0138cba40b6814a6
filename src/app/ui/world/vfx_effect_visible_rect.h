#pragma once

#include "app/vfx/vfx_effect_player.h"

namespace zarn::Moxa::UI {

// Plays effects only while the area around its object is in the battle's picture.
class VFXEffectVisibleRect : public Component {
 public:
  Vector2 m_size;
  List<Ptr<VFX::VFXEffectPlayer>> m_controlPlayers;

  PROPERTY bool InViewport() const { return inViewport; }
  void SetInViewport(bool isSeen);

  // For authors.
  void AddToRectIfInRect(Ptr<VFX::VFXEffectPlayer> player);
  void AddEffectToRect(Ptr<VFX::VFXEffectPlayer> player) { m_controlPlayers.push_back(player); }
  void ClearEffects() { m_controlPlayers.clear(); }

  HIDDEN void OnEnable() override;

 private:
  void Update() override { LookAround(); }
  void LookAround();
  void Switch(bool on) const;
  Rect Area() const;

  bool inViewport = false;
};

}  // namespace zarn::Moxa::UI
