/*
 * Widens a camera's field of view on screens narrower than the design, moves anchored objects by
 * the extra room, and publishes the actor light to shaders. The fitter computes in Awake() and
 * applies in Start(); anchors read its deltas in their own Start().
 */
#include "app/ui/world/camera_fit.h"

#include <cmath>
#include <numbers>

#include "app/render/pipeline/render_manager.h"
#include "engine/gfx/screen.h"
#include "engine/gfx/shader.h"

namespace zarn::Moxa::UI {

void CameraFitter::Awake() {
  if (!m_mainCamera || !m_cameraPosition) return;
  // Kept from before the first Apply(), so that repeated Execute() calls start from the same angle
  // instead of widening it further.
  m_originalFov = m_mainCamera->fieldOfView;
  m_cameraDistance = std::abs(m_cameraPosition->position().z);
  Compute();
}

void CameraFitter::Execute() {
  Compute();
  Apply();
}

void CameraFitter::Apply() {
  if (m_mainCamera && m_fitFov > 0) m_mainCamera->fieldOfView = m_fitFov;
}

void CameraFitter::Compute() {
  const bool isFlat =
      m_designResolution.x <= 0 || m_designResolution.y <= 0 || Screen::height() <= 0 || Screen::width() <= 0;
  if (!m_mainCamera || !m_cameraPosition || m_cameraDistance <= 0 || isFlat) return;
  constexpr float degree = std::numbers::pi_v<float> / 180;
  const float screen = static_cast<float>(Screen::width()) / static_cast<float>(Screen::height());
  const float design = static_cast<float>(m_designResolution.x) / static_cast<float>(m_designResolution.y);
  const float halfHeight = m_cameraDistance * std::tan(m_originalFov * 0.5f * degree);
  if (screen < design) {
    // The height grows until the design's width fits. At distance 10 and 60 degrees, half the
    // height is 5.77; a 16:9 design on a 4:3 screen needs 7.70, which makes about 75.2 degrees.
    const float fitting = halfHeight * design / screen;
    m_fitFov = 2 * std::atan(fitting / m_cameraDistance) / degree;
    m_deltaHeight = fitting - halfHeight;
  } else {
    m_fitFov = m_originalFov;
    // A wider screen keeps the angle and shows more at the sides: for the same camera at 2:1, 5.77
    // * (2 - 1.78) = 1.28 on each.
    m_deltaWidth = halfHeight * (screen - design);
  }
}

void CameraSpaceAnchor::Start() {
  const Ptr<Camera> camera = RenderManager::BattleCamera;
  const auto fitter = camera ? camera->GetComponent<CameraFitter>() : nullptr;
  if (!fitter) return;
  // The anchor's number is the index, so both lists need three entries.
  const float right = m_horizontalFactor[static_cast<size_t>(m_horizontalAnchor)];
  const float up = m_vertialFactor[static_cast<size_t>(m_verticalAnchor)];
  // The move is relative, so running this again would shift the object once more.
  transform().Translate({fitter->DeltaWidth() * 0.5f * right, fitter->DeltaHeight() * 0.5f * up});
}

void ActorLight::Update() {
  // Sent every frame, so that a light that moves or changes colour is followed.
  const Vector3 place = transform().position();
  Shader::SetGlobalVector("_ActorLightPos", {place.x, place.y, place.z, 0});
  Shader::SetGlobalVector("_IsoLightColor", lightColor.ToVector());
  Shader::Globals().SetFloat("_ActorLightAttenuation", _Attenuation);
}

}  // namespace zarn::Moxa::UI
