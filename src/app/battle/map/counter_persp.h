#pragma once

#include "engine/scene/game_object.h"

namespace zarn {

class Camera;

// From where a decoration was looked at when it was placed.
class MapElementCounterPerspAnchorRef : public Component {
 public:
  UNSAVED Ptr<Camera> m_camCached;

  PROPERTY Vector3 VirtualCamPos();  // zero without a camera
};

// Moves something behind or in front of the fight as if it stood in it.
class MapElementCounterPerspAdapt : public Component {
 public:
  Vector3 RelativeOffset;  // to the anchor
  float LerpX = 0, LerpY = 0;
  Ptr<MapElementCounterPerspAnchorRef> m_Anchor;
  UNSAVED Ptr<Camera> m_CamCached;
  UNSAVED Vector3 m_HitZ0Point, m_FullAdaptedPosition;

  PROPERTY Vector3 ZeroAdaptedPosition() const;
  Vector3 getCameraPos() const;
  void updatePos();

  HIDDEN void Awake() override;

 protected:
  void LateUpdate() override { updatePos(); }

 private:
  void FindAnchor();

  float ownDepth = 0;  // at first
};

}  // namespace zarn
