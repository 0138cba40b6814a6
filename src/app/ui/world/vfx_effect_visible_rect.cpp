/*
 * Tests each frame whether a rectangle around the object overlaps the battle camera's view, and
 * switches its effects when the answer changes.
 */
#include "app/ui/world/vfx_effect_visible_rect.h"

#include <cmath>

#include "app/render/pipeline/render_manager.h"

namespace zarn::Moxa::UI {

// Centred on the object: at (10, 4) with size (6, 2) it covers x from 7 to 13 and y from 3 to 5.
Rect VFXEffectVisibleRect::Area() const { return {transform().position().XY() - m_size / 2, m_size}; }

void VFXEffectVisibleRect::Switch(bool on) const {
  // Walks a copy, so the list may change while effects are being switched.
  for (const auto& player : List<Ptr<VFX::VFXEffectPlayer>>(m_controlPlayers)) {
    if (player) player->SetEffectState(on);
  }
}

void VFXEffectVisibleRect::SetInViewport(bool isSeen) {
  if (isSeen == inViewport) return;
  inViewport = isSeen;
  Switch(isSeen);
}

void VFXEffectVisibleRect::AddToRectIfInRect(Ptr<VFX::VFXEffectPlayer> player) {
  const Vector3 place = player ? player->transform().position() : Vector3();
  if (player && std::abs(place.z) <= 2 && Area().Contains(place.XY())) AddEffectToRect(player);
}

void VFXEffectVisibleRect::OnEnable() {
  // Effects start switched off, and the flag has to match, or SetInViewport() would take the first
  // sight for no change.
  inViewport = false;
  Switch(false);
  LookAround();
}

void VFXEffectVisibleRect::LookAround() {
  const Ptr<Camera> camera = RenderManager::BattleCamera;
  // Without a battle camera the last state stays.
  if (!camera) return;
  const Rect area = Area();
  const float z = transform().position().z;
  const Vector2 low = camera->WorldToViewportPoint({area.min(), z}).XY();
  const Vector2 high = camera->WorldToViewportPoint({area.max(), z}).XY();
  // The view spans 0 to 1 on both axes, and partial overlap is enough: x from -0.2 to 0.1 counts
  // as seen.
  SetInViewport(high.x > 0 && low.x < 1 && high.y > 0 && low.y < 1);
}

}  // namespace zarn::Moxa::UI
