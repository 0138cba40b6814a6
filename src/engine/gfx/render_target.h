#pragma once

#include <concepts>

#include "engine/core/fixed_list.h"
#include "engine/gfx/property.h"

namespace zarn {

struct RectInt {
  int x = 0, y = 0, width = 0, height = 0;
  bool operator==(const RectInt&) const = default;
};

// A target that holds nothing but depth, and a stencil. Shaders read it as red.
class DepthTexture final : public RenderTexture {
 public:
  DepthTexture(int width, int height) : RenderTexture(width, height, 24) { filterMode = FilterMode::Point; }
};

// A temporary target by its name, a texture, or whatever the current camera draws into. Only render textures can be
// drawn into; all can be read.
class RenderTarget {
 public:
  RenderTarget() = default;  // the camera's
  RenderTarget(PropertyId temporary) : temporary(temporary) {}
  template <std::derived_from<Texture> T> RenderTarget(Ref<T> texture) : texture(std::move(texture)), isTexture(true) {}
  static RenderTarget Camera() { return {}; }
  bool operator==(const RenderTarget&) const = default;

  PropertyId temporary = PropertyId::None;
  Ref<Texture> texture;
  bool isTexture = false;  // tells a texture that has died meanwhile from the camera's target
};

// What a target holds when drawing into it begins, and whether anybody needs it afterwards.
enum class LoadAction : uint8_t { Load, DontCare, Clear };  // to transparent black, and the farthest depth
enum class StoreAction : uint8_t { Store, DontCare };

struct TargetBinding {
  RenderTarget target;
  LoadAction load = LoadAction::Load;
  StoreAction store = StoreAction::Store;
};

// Up to 4 colours and one target whose depth is used.
struct TargetSetup {
  FixedList<TargetBinding, 4> colors;
  TargetBinding depth;
};

}  // namespace zarn
