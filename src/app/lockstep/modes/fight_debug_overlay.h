#pragma once

#include <string>

#include "engine/scene/game_object.h"

namespace zarn {

class MeshText;

// Over the picture of an online fight: how far this client is behind the relay, and what it has to reckon with.
class FightDebugOverlay {
 public:
  void Show(GameObject& scene, bool isWanted);  // for each picture

 private:
  void Create(GameObject& scene);
  void Write();

  Ptr<GameObject> screen;
  Ptr<MeshText> receiving, state, comparison, counts;
};

}  // namespace zarn
