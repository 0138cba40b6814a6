#pragma once

#include "engine/core/list.h"
#include "engine/gfx/camera.h"

// What fits scenes to the shape of the screen.
namespace zarn::Moxa::UI {

// Lets a camera see at least the width that its scene was made for.
class CameraFitter : public Component {
 public:
  struct Size {
    int32_t x = 1920, y = 1080;
  };
  Size m_designResolution;
  Ptr<Camera> m_mainCamera;
  Ptr<Transform> m_cameraPosition;  // how far it stands from z = 0

  // How much more is seen than the design shows, from the middle to an edge, in units.
  PROPERTY float DeltaWidth() const { return m_deltaWidth; }
  PROPERTY float DeltaHeight() const { return m_deltaHeight; }
  void Execute();

  HIDDEN void Awake() override;
  HIDDEN void Start() override { Apply(); }

 private:
  void Compute();
  void Apply();

  float m_originalFov = 0, m_cameraDistance = 0, m_fitFov = 0;
  float m_deltaWidth = 0, m_deltaHeight = 0;
};

// Moves its object once, with the edge of the battle's picture that it belongs to.
class CameraSpaceAnchor : public Component {
 public:
  enum class Horizontal : int32_t { Left = 0, Center = 1, Right = 2 };
  enum class Vertical : int32_t { Top = 0, Center = 1, Bottom = 2 };
  Horizontal m_horizontalAnchor = Horizontal::Center;
  Vertical m_verticalAnchor = Vertical::Center;
  List<float> m_horizontalFactor{-1, 0, 1}, m_vertialFactor{1, 0, -1};  // by anchor

  HIDDEN void Start() override;
};

// Tells all shaders about a light that shines on actors.
class ActorLight : public Component {
 public:
  Color lightColor{1, 1, 1, 1};
  float _Attenuation = 1;

 private:
  void Update() override;
};

}  // namespace zarn::Moxa::UI
