#pragma once

#include "engine/gfx/camera.h"
#include "engine/gfx/render_context.h"

namespace zarn {

class Canvas;

enum class CameraMode : int32_t { Normal = 0, Canvas = 1, Procedural = 2 };  // scene, interface, post-processing only

// Where an effect on a canvas is drawn.
enum class CameraEventType : int32_t {
  BeforeOpaque = 0,
  AfterOpaque = 1,
  BeforeTransparent = 2,
  AfterTransparent = 3,
  BeforeCanvas = 4,
  AfterCanvas = 5,
};

// What of the target is cleared: bits for colour, depth and stencil.
enum class RTClearFlags : int32_t { None = 0, Color = 1, Depth = 2, Stencil = 4, All = 7 };

// How one camera draws. Bounds of sorting layers are values, that is places in the list.
class CustomRenderParameter : public Object {
 public:
  float BottomMarginStartRatio = 16.0f / 9;  // narrower screens keep a margin below the picture
  float TopMarginStartRatio = 1.2f;          // and still narrower ones above it
  TransparencySortMode transparencySortMode = TransparencySortMode::Orthographic;
  OpaqueSortMode opaqueSortMode = OpaqueSortMode::Default;
  CameraMode mode = CameraMode::Normal;
  bool RenderLight = false;
  RTClearFlags FirstClearFlag = RTClearFlags::All;   // for the first camera of a frame
  RTClearFlags MinorClearFlag = RTClearFlags::None;  // for those after it
  Color ClearColor{0, 0, 0, 1};
  int32_t sortingLayerMin = 0;
  int32_t sortingLayerMax = 0;

  void SetSortingLayerRange(int32_t min, int32_t max) {
    sortingLayerMin = min;
    sortingLayerMax = max;
  }
  PROPERTY bool infinityRange() const { return sortingLayerMin < 1 && sortingLayerMax < 1; }
  PROPERTY int32_t sortingLayerRange() const { return sortingLayerMax - sortingLayerMin + 1; }
  bool Involves(int32_t layer) const { return infinityRange() || (sortingLayerMin <= layer && layer <= sortingLayerMax); }
  HIDDEN void ApplySortingLayerRange(FilterSettings& filter) const;
};

// Stands on a camera's object.
class CustomCamera : public Component {
 public:
  Ref<CustomRenderParameter> Parameter = MakeRef<CustomRenderParameter>();
  UNSAVED Ptr<zarn::Camera> Camera;
  std::string DebugTag;

 protected:
  void Awake() override;
};

// Where a renderer or a canvas stands: the layer of its object, and the value of its sorting layer.
struct LayerProvider {
  int32_t layer = 0;
  int32_t sortingLayer = 0;

  HIDDEN static LayerProvider Of(const Renderer& renderer);
  HIDDEN static LayerProvider Of(const Canvas& canvas);
};

struct CameraExtensions {
  // Whether the camera shows something there. False for what is missing.
  static bool Culls(Ptr<Camera> camera, LayerProvider provider);
  HIDDEN static bool Culls(Ptr<Camera> camera, Ptr<Renderer> renderer);
  HIDDEN static bool Culls(Ptr<Camera> camera, Ptr<Canvas> canvas);
  static bool IsTrivial(Ptr<Camera>) { return true; }
  static bool IsEditorCamera(Ptr<Camera>) { return false; }
};

}  // namespace zarn
