#pragma once

#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/gfx/material.h"
#include "engine/gfx/mesh.h"
#include "engine/gfx/render_target.h"

namespace zarn {

// One call of the graphics card: a submesh with one pass of a shader.
struct DrawCall {
  const Mesh* mesh = nullptr;
  int submesh = 0;
  Matrix4x4 matrix;
  Color tint{1, 1, 1, 1};
  const Shader* shader = nullptr;
  int pass = 0;
  uint64_t keywords = 0;              // bit n: the shader's keyword n
  // The renderer's values, those beside the material, and its own. The first two may be null.
  const PropertySheet* own = nullptr;
  const PropertySheet* beside = nullptr;
  const PropertySheet* material = nullptr;
  std::span<const std::string_view> names;  // of the objects in it
};

// The value that a shader sees; null when nobody gives one.
const PropertyValue* FindValue(const DrawCall& call, PropertyId id);
float StateValue(const DrawCall& call, RenderState::Setting setting);

struct DeviceInfo {
  std::string name;  // of the graphics card
  int maxTargets = 4;
  int maxTextureSize = 4096;
};

struct DeviceTarget {
  Ref<RenderTexture> texture;  // null: no depth
  LoadAction load = LoadAction::Load;
  StoreAction store = StoreAction::Store;
};

// What the drawing code asks of the graphics card. One device writes text, one makes pictures.
class Device {
 public:
  virtual ~Device() = default;

  virtual const DeviceInfo& Info() const = 0;
  virtual bool Supports(TextureFormat format) const = 0;  // as a target

  // These are told for whoever writes down what happens.
  virtual bool WritesDown() const { return false; }
  virtual void OnCull(std::string_view /*camera*/, size_t /*seen*/) {}
  virtual void OnTemporary(PropertyId /*id*/, const RenderTexture& /*target*/) {}
  virtual void OnRelease(PropertyId /*id*/) {}
  virtual void OnGlobal(PropertyId /*id*/, const PropertyValue& /*value*/) {}
  virtual void OnKeyword(std::string_view /*keyword*/, bool /*enabled*/) {}
  virtual void BeginSample(std::string_view /*name*/) {}
  virtual void EndSample(std::string_view /*name*/) {}
  // Around the calls of one RenderContext::Draw, only for who writes it down.
  virtual void BeginObjects(std::string_view /*filter*/) {}
  virtual void EndObjects() {}

  // All colours have one size. The viewport becomes the whole target.
  virtual void SetTargets(std::span<const DeviceTarget> colors, const DeviceTarget& depth) = 0;
  virtual void SetViewport(RectInt pixels) = 0;
  virtual void Clear(bool depth, bool color, Color background) = 0;
  virtual void Draw(const DrawCall& call) = 0;
  virtual void Copy(const Texture& from, const Ref<RenderTexture>& to) = 0;  // stretched
  virtual void Submit() = 0;
  // Row by row, the lowest first. Empty where there are no pictures.
  virtual std::vector<Color32> ReadPixels(const Ref<RenderTexture>& texture) = 0;

  // What was asked of it since somebody has set this back.
  struct Load {
    int drawCalls = 0;
    int shaderChanges = 0;
    int64_t vertices = 0;
  };
  Load load;

 protected:
  void Count(const DrawCall& call);

 private:
  const Shader* lastShader = nullptr;  // for comparing only
};

}  // namespace zarn
