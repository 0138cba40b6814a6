#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "engine/gfx/camera.h"
#include "engine/gfx/command_buffer.h"
#include "engine/gfx/device.h"
#include "engine/gfx/drawing_memory.h"

namespace zarn {

struct CullParameters {
  Ptr<Camera> camera;      // none: what is drawn over the screen
  int cullingMask = -1;
};

struct CullResults {
  std::pmr::vector<Ptr<Renderer>> renderers{&DrawingMemory()};
};

// What decides the order of drawing: layer, queue, priority, distance, place in the canvas, state, as far as
// they are on; at last the order of creation.
enum SortFlags : uint32_t {
  SortByLayer = 1,         // and by the order within it
  SortByQueue = 2,
  SortBackToFront = 4,
  SortFrontToBack = 8,     // roughly
  SortByState = 16,        // fewest changes
  SortByPriority = 64,
  SortTransparent = SortByLayer | SortByQueue | SortBackToFront | SortByState,
};

struct DrawSettings {
  std::vector<std::string> tags;  // passes of an object are drawn in this order
  uint32_t sortFlags = SortTransparent;
  Ptr<Camera> camera;             // whose distance counts
};

// Ranges include both ends; masks match on any common bit.
struct FilterSettings {
  int queueMin = 0;
  int queueMax = 5000;
  int objectLayers = -1;
  uint32_t rendererMask = ~0u;
  int layerMin = INT32_MIN;  // values of sorting layers
  int layerMax = INT32_MAX;
};

// What a pipeline draws with. Everything happens at once, in the order of the calls.
class RenderContext {
 public:
  RenderContext(Device& device, Ref<RenderTexture> screen);

  // Nothing for a camera that is gone, or whose part of the target is empty.
  std::optional<CullParameters> GetCullParameters(Ptr<Camera> camera) const;
  // What the camera sees. Their OnWillRender has been called when this returns, and may still have changed
  // masks, queues, keywords and materials: Draw looks at these.
  CullResults Cull(const CullParameters& parameters);
  // Its matrices become the current ones, its target the current target, its part of that the viewport.
  void SetupCamera(Ptr<Camera> camera);
  // The same for what is drawn over the screen, in pixels from the lower left.
  void SetupOverlay();
  void Draw(const CullResults& results, const DrawSettings& settings, const FilterSettings& filter = {});
  void Execute(const CommandBuffer& buffer);  // which stays as it is
  void Submit();
  void EndFrame();

  // The target of the camera that was set up last.
  const Ref<RenderTexture>& CameraTarget() const { return cameraTarget; }
  const Ref<RenderTexture>& GetScreen() const { return screen; }
  void SetScreen(Ref<RenderTexture> texture);
  Device& GetDevice() { return device; }

 private:
  friend class CommandBuffer;

  // Null when there is no such one; the second also when nothing can be drawn into it.
  Ref<Texture> ResolveSource(const RenderTarget& target) const;
  Ref<RenderTexture> Resolve(const RenderTarget& target) const;
  void GetTemporary(PropertyId id, int width, int height, int depthBits, FilterMode filter, TextureFormat format);
  void GetTemporaryDepth(PropertyId id, int width, int height);
  void ReleaseTemporary(PropertyId id);
  template <class Fits, class Make> void TakeTemporary(PropertyId id, FilterMode filter, Fits fits, Make make);
  void SetTargets(const TargetSetup& setup);
  void SetGlobal(PropertyId id, PropertyValue value);
  void SetViewProjection(const Matrix4x4& view, const Matrix4x4& projection);
  void SetCameraTarget(Ref<RenderTexture> target, RectInt viewport);
  void DrawShape(const Renderer::Shape& shape, const Renderer* renderer, const Ref<Material>& material, int submesh,
                 int pass, std::string_view name);

  struct FreeTarget {
    Ref<RenderTexture> texture;
    int unusedFrames = 0;
  };

  Device& device;
  Ref<RenderTexture> screen;
  Ref<RenderTexture> cameraTarget;
  std::pmr::map<PropertyId, Ref<RenderTexture>> temporaries{&DrawingMemory()};
  std::vector<FreeTarget> freeTargets;
  const Ref<Mesh> stream = MakeRef<Mesh>("Merged");
};

}  // namespace zarn
