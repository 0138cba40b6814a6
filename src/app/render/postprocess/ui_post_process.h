#pragma once

#include "app/render/pipeline/custom_render_parameter.h"

namespace zarn {

class CommandBuffer;
class PostProcessStack;
class RawImage;

// Marks a canvas inside a window that draws on a sorting layer of its own.
class UICanvasLayerSplitter : public Component {};

// Shows what has been drawn so far in the raw image beside it, with effects: a blurred backdrop behind a window.
class UIPostProcess : public Component {
 public:
  bool m_onlyOnce = false;
  CameraEventType m_hookEvent = CameraEventType::BeforeTransparent;
  Ref<Texture> m_sourceTexture;  // none: the picture
  int32_t m_downsampleLevel = 0;
  Ptr<PostProcessStack> m_stack;
  UNSAVED Ptr<Canvas> m_canvas;

  HIDDEN void Render(CommandBuffer& buffer);
  void PrepareRT();

  HIDDEN void Awake() override;
  HIDDEN void OnEnable() override;
  HIDDEN void OnDisable() override;

 private:
  void Unregister();

  Ptr<RawImage> m_dstImage;
  Ref<RenderTexture> m_rt;
  int32_t _rtWidth = 0, _rtHeight = 0;
};

}  // namespace zarn
