#pragma once

#include <memory>
#include <optional>

#include "engine/gfx/device.h"
#include "engine/gfx/gl_context.h"

namespace zarn {

struct GlLife;

// Draws with OpenGL ES 3.
class GlesDevice final : public Device {
 public:
  enum class Context { Own, Present };  // without a window, or the one that is current
  explicit GlesDevice(Context context = Context::Own);
  ~GlesDevice() override;

  // Fills targets with magenta whose old content doesn't matter, so that a test sees who relies on it.
  bool poisonsTargets = false;
  int drawCalls = 0;

  const DeviceInfo& Info() const override { return info; }
  bool Supports(TextureFormat format) const override;

  void SetTargets(std::span<const DeviceTarget> colors, const DeviceTarget& depth) override;
  void SetViewport(RectInt pixels) override;
  void Clear(bool depth, bool color, Color background) override;
  void Draw(const DrawCall& call) override;
  void Copy(const Texture& from, const Ref<RenderTexture>& to) override;
  void Submit() override;
  std::vector<Color32> ReadPixels(const Ref<RenderTexture>& texture) override;
  // Shows a picture in the window that the context belongs to, stretched.
  void Present(const RenderTexture& picture, int width, int height);

 private:
  template <class Copy, class T, class... A> Copy& CopyOf(const T& original, A&&... arguments);
  unsigned Framebuffer(std::span<const Texture* const> colors, const Texture* depth);
  void Blit(const Texture& from, unsigned target, int width, int height);
  void ApplyState(const DrawCall& call);
  void ApplyUniforms(const DrawCall& call, const class GlProgram& program);

  std::optional<SurfacelessContext> ownContext;
  std::shared_ptr<GlLife> life;
  DeviceInfo info;
  unsigned framebuffer = 0;
  int targetWidth = 0, targetHeight = 0;
  RectInt viewport;
};

}  // namespace zarn
