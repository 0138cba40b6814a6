#pragma once

#include "engine/gfx/renderer.h"

namespace zarn {

// Lets the renderer beside it see what was drawn before, as "_GrabTexture".
class GrabPass : public Component {
 public:
  int32_t m_downsampleLevel = 0;  // halves the size so many times
  bool m_grabCanvas = false;

  PROPERTY int32_t renderQueue();   // -1 when the renderer doesn't draw
  PROPERTY int32_t sortingLayer();  // of the second canvas above it; -1 without one

  HIDDEN void OnWillRender() override;

 private:
  const Ptr<Renderer>& FindRenderer();

  Ptr<Renderer> m_cachedRenderer;
  int32_t m_cachedSortingLayer = -1;
  bool hasSortingLayer = false;
};

}  // namespace zarn
