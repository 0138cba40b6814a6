#pragma once

#include "app/render/postprocess/blur.h"

namespace zarn {

class RenderContext;

// While it is enabled, everything up to a sorting layer is blurred.
class SceneBlur : public Component {
 public:
  int16_t GrabAfterSortingLayer = 0;  // its value
  Ref<QuickBlur> BlurStack;

  HIDDEN void Render(CommandBuffer& buffer, RenderContext& context);

  HIDDEN void OnEnable() override;
  HIDDEN void OnDisable() override;
};

}  // namespace zarn
