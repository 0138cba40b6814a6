/*
 * Plays effects over all windows and marks the places where the screen is pressed.
 * MakeTouchEffects fills a list of players and subscribes ShowTouch to the Pressed event;
 * ShowTouch then uses the players in turn. Without a touch effect or its canvas the list stays
 * empty and nothing is subscribed.
 */
#include "app/ui/window/ui_manager.h"
#include "app/vfx/vfx_effect_hub.h"
#include "app/vfx/vfx_effect_player.h"
#include "app/vfx/vfx_manager.h"
#include "engine/ui/events/event_system.h"

// Effects over all windows, and where the screen is touched.
namespace zarn::Moxa::UI {

Ptr<VFX::VFXEffectHub> UIManager::PlayFullScreenEffect(const std::string& effectName) {
  const auto effects = VFX::VFXManager::Instance();
  if (!effects) return nullptr;
  VFX::EffectPlayParam param;
  param.name = effectName;
  param.target = m_overlayEffectRoot;
  param.localRotation = {1, 1, 1};
  return effects->PlayEffect(param);
}

void UIManager::ToggleTouchEffect(bool show) {
  if (m_touchEffect && m_touchCanvas) m_showTouchEffect = show;
}

void UIManager::MakeTouchEffects() {
  if (!m_touchEffect || !m_touchCanvas) return;
  // The template itself is the first player, so a count of 5 makes four copies.
  m_touchEffectList = {m_touchEffect};
  while (m_touchEffectList.Count() < m_touchEffectCount) {
    const Ptr<GameObject> copy = Instantiate(&m_touchEffect->gameObject(), m_touchCanvas);
    m_touchEffectList.push_back(copy->GetComponent<VFX::VFXEffectPlayer>());
  }
  if (const auto events = EventSystem::Current()) events->Pressed.Add({this, &UIManager::ShowTouch});
}

void UIManager::ShowTouch(Vector2 screenPoint) {
  const auto place = m_showTouchEffect && m_touchCanvas ? m_touchCanvas->ScreenToLocal(screenPoint, m_camera) : std::nullopt;
  if (!place || m_touchEffectList.empty()) return;
  const Ptr<VFX::VFXEffectPlayer> player = m_touchEffectList[m_touchEffectIndex];
  // The index runs round the list, 0, 1, 2, 0 with three players, so quick presses don't cut each
  // other short until all have had a turn. A missing player uses up its turn.
  m_touchEffectIndex = (m_touchEffectIndex + 1) % m_touchEffectList.Count();
  if (!player) return;
  if (const Ptr<RectTransform> rect = RectOf(*player)) rect->SetAnchoredPosition(*place);
  // An effect that has ended waits in its pool, and may play for somebody else by now.
  const Ptr<VFX::VFXEffectHub> effect = player->Effect();
  // Only an effect that is active and still has this player as its target is started again in
  // place; otherwise the player restarts its effect.
  const bool isItsOwn =
      effect && effect->gameObject().activeInHierarchy() && effect->Param()->target == &player->transform();
  if (isItsOwn) effect->Reactivate();
  else player->RestartEffect(1, false);
}

}  // namespace zarn::Moxa::UI
