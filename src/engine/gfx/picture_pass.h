#pragma once

#include "engine/gfx/render_target.h"
#include "engine/scene/component.h"

namespace zarn {

class CommandBuffer;

// Draws a picture into another, changed on the way.
class PicturePass : public Component {
 public:
  HIDDEN virtual void Render(CommandBuffer& buffer, RenderTarget source, RenderTarget destination, int width,
                             int height) = 0;
};

}  // namespace zarn
