#pragma once

#include <string>

#include "app/battle/camera/camera_effects.h"

namespace zarn::ZarnDialogue {

// The camera comes nearer while people of the battle talk, and goes back afterwards. What is asked of it while it
// moves, or prepares to, is dropped.
class DialogCameraControl : public Component {
 public:
  Ptr<CameraManualControl> CameraIn;              // all the way
  Ptr<CameraManualControl> CameraIn1, CameraIn2;  // in two steps
  Ptr<CameraManualControl> CameraOut;
  UNSAVED Ref<CameraDialogParam> Param;
  UNSAVED Ref<CameraDialogConf> m_camDialogConf;
  UNSAVED bool m_restored = false;  // the next way out is left out
  UNSAVED Vector3 m_cachePos;       // where the camera was
  UNSAVED uint32_t m_counterpartId = 0;
  UNSAVED bool Waiting = false;

  // Works the ways out, once the camera has come to rest. The settings are those of the tag, or of the one whom the
  // player talks to, unless they stay.
  void Prepare(const std::string& tag, bool initFromConfig);
  void Prepare(uint32_t counterpartId, bool initFromConfig);
  void In(bool twoSteps, int32_t step);
  void Out();
  void SkipOut() { m_restored = true; }
  void release();

  HIDDEN void Awake() override;
  HIDDEN void OnEnable() override { Waiting = false; }
  HIDDEN void OnDisable() override { release(); }
  HIDDEN void OnDestroy() override { release(); }

 private:
  struct Busy;

  Routine Preparing(std::string tag, uint32_t counterpartId, bool initFromConfig);
  Routine Moving(Ptr<CameraManualControl> control, std::string sound, bool isLast);
  void SetWays(Vector3 player);
  float EndX(float playerX) const;
};

}  // namespace zarn::ZarnDialogue
