#pragma once

#include <string>

#include "app/cutscene/cutscene.h"
#include "engine/ui/graphics/mesh_text.h"

namespace zarn {

class Camera;

// Presents the player by name, with a small film around it.
class PlayerNameShow : public Component {
 public:
  bool AutoPlay = false;  // whenever it is enabled
  Ptr<Vantor::Cutscene> Show;
  Ptr<MeshText> TextSelfName;
  float SpaceR = 0;  // how far the interface's camera sees meanwhile
  UNSAVED std::string PlayerName;

  void PrepareAndPlay();

  HIDDEN void Awake() override;
  HIDDEN void OnEnable() override;
  HIDDEN void OnDisable() override { GiveBackCamera(); }
  HIDDEN void OnDestroy() override { GiveBackCamera(); }

 private:
  void FindFont() const;
  void GiveBackCamera() const;

  Ptr<Camera> m_uiCamera;
  float m_cameraFarPanel = -1;  // as it was; below 0 before the first show
};

}  // namespace zarn
