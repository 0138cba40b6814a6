/*
 * Sets a colour in the renderer's own properties whenever the component is enabled, and does
 * nothing without a renderer.
 */
#include "framework/scene/material_color_change.h"

#include "engine/core/log.h"
#include "engine/scene/game_object.h"

namespace zarn::Moxa::Scene {

void MaterialColorChange::FindRenderer() {
  // A failed search is repeated at the next enabling.
  if (!m_renderer) m_renderer = GetComponent<Renderer>();
  if (!m_renderer) Log(LogLevel::Error, "Scene", "Renderer not found");
}

void MaterialColorChange::OnEnable() {
  FindRenderer();
  ChangeColor(targetColor);
}

void MaterialColorChange::ChangeColor(Color color) {
  if (m_renderer) m_renderer->Properties().SetColor(colorTintName, color);
}

}  // namespace zarn::Moxa::Scene
