#pragma once

#include <string>

#include "engine/gfx/device.h"

namespace zarn {

// Writes one line for each command instead of drawing:
//
//   target Screen 480x270
//   clear color depth
//   draw q2501-3000 layers 1-4 [OutLine,SRPUnlit]: Sky Tree+Tree Hero Hero#1
//
// Objects with a + between them are drawn by one call; #1 is another pass than the first.
class TraceDevice final : public Device {
 public:
  std::string TakeLines() { return std::exchange(lines, {}); }
  int drawCalls = 0;

  const DeviceInfo& Info() const override { return info; }
  bool Supports(TextureFormat) const override { return true; }

  bool WritesDown() const override { return true; }
  void OnCull(std::string_view camera, size_t seen) override;
  void OnTemporary(PropertyId id, const RenderTexture& target) override;
  void OnRelease(PropertyId id) override;
  void OnGlobal(PropertyId id, const PropertyValue& value) override;
  void OnKeyword(std::string_view keyword, bool enabled) override;
  void BeginSample(std::string_view name) override;
  void EndSample(std::string_view name) override;
  void BeginObjects(std::string_view filter) override;
  void EndObjects() override;

  void SetTargets(std::span<const DeviceTarget> colors, const DeviceTarget& depth) override;
  void SetViewport(RectInt pixels) override;
  void Clear(bool depth, bool color, Color background) override;
  void Draw(const DrawCall& call) override;
  void Copy(const Texture& from, const Ref<RenderTexture>& to) override;
  void Submit() override;
  std::vector<Color32> ReadPixels(const Ref<RenderTexture>&) override { return {}; }

 private:
  void Line(std::string_view text);

  const DeviceInfo info{.name = "Trace"};
  std::string lines;
  size_t indent = 0;          // within samples
  bool isDrawingObjects = false;
  std::string objects;
};

}  // namespace zarn
