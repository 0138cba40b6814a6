#pragma once

#include <string>

#include "app/root/logo_splash.h"
#include "engine/core/routine.h"

namespace zarn {

// Leads the first scene: makes the application's root and goes on to the next scene.
class SceneEntry : public Component {
 public:
  std::string m_nextScene;
  Ptr<GameObject> m_gameGlobalPrefab;
  Ptr<LogoSplash> splash;

  HIDDEN void Awake() override { StartCoroutine(Launch()); }

 private:
  Routine Launch();
};

}  // namespace zarn
