#pragma once

#include "engine/ui/graphics/graphic.h"

namespace zarn::Moxa::UI {

// Moves the letters of the plain text beside it apart.
class TextSpacing : public Component, public IMeshModifier {
 public:
  float Spacing = 1;  // in units, for each character

  HIDDEN void ModifyMesh(MeshBuilder& mesh) override;
};

}  // namespace zarn::Moxa::UI
