/*
 * Keeps the GL side of a texture: storage of a fixed size made once, a depth buffer for render
 * textures that want one, and the settings last applied. Bind is the way in for each use: it binds
 * the name to the active unit, sends changed pixels and sets only what differs. Destruction also
 * removes the framebuffers that contain the texture.
 */
#include "engine/gfx/gl_objects.h"

namespace zarn {

// GL may give a deleted name out again. An entry left behind would then be found for a new
// texture, though its framebuffer belongs to the old one.
void GlLife::Forget(GLuint attachment) {
  std::erase_if(framebuffers, [&](const auto& entry) {
    if (std::find(entry.first.begin(), entry.first.end(), attachment) == entry.first.end()) return false;
    glDeleteFramebuffers(1, &entry.second);
    return true;
  });
}

GlFormat FormatOf(TextureFormat format) {
  switch (format) {
    case TextureFormat::R8: return {GL_R8, GL_RED, GL_UNSIGNED_BYTE};
    case TextureFormat::RG16: return {GL_RG8, GL_RG, GL_UNSIGNED_BYTE};
    case TextureFormat::RGB565: return {GL_RGB565, GL_RGB, GL_UNSIGNED_SHORT_5_6_5};
    case TextureFormat::RGB10A2: return {GL_RGB10_A2, GL_RGBA, GL_UNSIGNED_INT_2_10_10_10_REV};
    case TextureFormat::RG11B10Float: return {GL_R11F_G11F_B10F, GL_RGB, GL_UNSIGNED_INT_10F_11F_11F_REV};
    case TextureFormat::RHalf: return {GL_R16F, GL_RED, GL_HALF_FLOAT};
    case TextureFormat::RGBAHalf: return {GL_RGBA16F, GL_RGBA, GL_HALF_FLOAT};
    // This one, and any value without a case, gets the eight-bit format below.
    case TextureFormat::RGBA32: break;
  }
  return {GL_RGBA8, GL_RGBA, GL_UNSIGNED_BYTE};
}

GlTexture::GlTexture(std::shared_ptr<GlLife> life, const Texture& texture)
    : GlCopy(std::move(life)), isDepth(dynamic_cast<const DepthTexture*>(&texture) != nullptr) {
  const GLenum format = isDepth ? GL_DEPTH24_STENCIL8 : static_cast<GLenum>(FormatOf(texture.format()).internal);
  glGenTextures(1, &name);
  glBindTexture(GL_TEXTURE_2D, name);
  // There is a single level, so the filters set in Bind must be ones without mipmaps.
  glTexStorage2D(GL_TEXTURE_2D, 1, format, texture.width(), texture.height());
  const auto* target = dynamic_cast<const RenderTexture*>(&texture);
  if (target == nullptr || !target->hasDepth() || isDepth) return;
  glGenRenderbuffers(1, &depth);
  glBindRenderbuffer(GL_RENDERBUFFER, depth);
  glRenderbufferStorage(GL_RENDERBUFFER, GL_DEPTH24_STENCIL8, texture.width(), texture.height());
}

GlTexture::~GlTexture() {
  const std::shared_ptr<GlLife> context = life.lock();
  if (!context) return;
  // Framebuffers are keyed by the texture's name even where they use its depth buffer, so
  // forgetting the name covers both.
  context->Forget(name);
  glDeleteTextures(1, &name);
  if (depth != 0) glDeleteRenderbuffers(1, &depth);
}

void GlTexture::Bind(const Texture& texture) {
  glBindTexture(GL_TEXTURE_2D, name);
  if (const auto* pixels = dynamic_cast<const Texture2D*>(&texture)) Upload(*pixels, isNew);
  // The first time, both settings are sent whatever they are: the fields' initial values may equal
  // the texture's, while GL has defaults of its own.
  if (isNew || filter != texture.filterMode) {
    filter = texture.filterMode;
    const bool isSharp = filter == FilterMode::Point || isDepth;  // which has no filter
    const GLint mode = isSharp ? GL_NEAREST : GL_LINEAR;
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, mode);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, mode);
  }
  if (isNew || wrap != texture.wrapMode) {
    wrap = texture.wrapMode;
    const GLint mode = wrap == TextureWrapMode::Clamp    ? GL_CLAMP_TO_EDGE
                       : wrap == TextureWrapMode::Repeat ? GL_REPEAT
                                                         : GL_MIRRORED_REPEAT;
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, mode);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, mode);
  }
  isNew = false;
}

void GlTexture::Upload(const Texture2D& texture, bool isFirst) {
  Texture2D::Area area = texture.TakeChanged();
  if (isFirst) area = {0, 0, texture.width(), texture.height()};
  if (area.IsEmpty()) return;
  const GlFormat format = FormatOf(texture.format());
  // In a texture 8 pixels wide, an area with left 2 and bottom 3 begins at pixel 3 * 8 + 2 = 26.
  // The row length below makes GL step over the rest of each row.
  const auto first =
      static_cast<size_t>(area.bottom) * static_cast<size_t>(texture.width()) + static_cast<size_t>(area.left);
  // Rows of one- or two-byte pixels needn't end at a multiple of four bytes, which GL expects by
  // default.
  glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
  glPixelStorei(GL_UNPACK_ROW_LENGTH, texture.width());
  glTexSubImage2D(GL_TEXTURE_2D, 0, area.left, area.bottom, area.right - area.left, area.top - area.bottom, format.format,
                  format.type, &texture.Data()[first * static_cast<size_t>(BytesPerPixel(texture.format()))]);
  texture.ForgetPixels();
}

}  // namespace zarn
