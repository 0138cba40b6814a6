#pragma once

#include <string>

#include "engine/scene/component.h"

namespace zarn {

struct StageGenPlatformSettings {
  std::string SideRes = "GamePlay/Map/Element/Prefab/StageGenBoundary/SC01_PlatLG";
  float SideSize = 0.5f;
  std::string MidRes = "GamePlay/Map/Element/Prefab/StageGenBoundary/SC01_PlatMG";
  float MidSize = 0.78f;
};

// A platform of any width, put together from pieces when it awakes, with one collider for all of them.
class StageGenPlatformComp : public Component {
 public:
  int32_t MiddleCount = 2;
  bool EndLeft = true, EndRight = true;
  StageGenPlatformSettings Settings;
  Ptr<Transform> m_modelParent;

  void generateModel();
  HIDDEN void Awake() override { generateModel(); }

 private:
  float Half() const { return Settings.MidSize * static_cast<float>(MiddleCount) / 2; }
  void FindModelParent();
  void FitCollider();
  void Place(GameObject& piece, float x, float scaleX);
};

}  // namespace zarn
