#pragma once

#include <vector>

#include "engine/gfx/property.h"

namespace zarn {

struct RectInt {
  int x = 0, y = 0, width = 0, height = 0;
  bool operator==(const RectInt&) const = default;
};

// A temporary target by its name, a render texture, or whatever the current camera draws into.
class RenderTarget {
 public:
  RenderTarget() = default;  // the camera's
  RenderTarget(PropertyId temporary) : temporary(temporary) {}
  RenderTarget(Ref<RenderTexture> texture) : texture(std::move(texture)), isTexture(true) {}
  static RenderTarget Camera() { return {}; }

  PropertyId temporary = PropertyId::None;
  Ref<RenderTexture> texture;
  bool isTexture = false;  // tells a texture that has died meanwhile from the camera's target
};

// What a target holds when drawing into it begins, and whether anybody needs it afterwards.
enum class LoadAction : uint8_t { Load, DontCare };
enum class StoreAction : uint8_t { Store, DontCare };

struct TargetBinding {
  RenderTarget target;
  LoadAction load = LoadAction::Load;
  StoreAction store = StoreAction::Store;
};

// Up to 4 colours and one target whose depth is used.
struct TargetSetup {
  std::vector<TargetBinding> colors;
  TargetBinding depth;
};

}  // namespace zarn
