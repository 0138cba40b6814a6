/*
 * Carries out draw calls, clears and copies with OpenGL ES 3. Textures, meshes and shaders each
 * hold their own GL copy, which CopyOf makes at first use, and all copies refer to the shared
 * GlLife that holds framebuffers and programs. SetTargets chooses the framebuffer, viewport and
 * size that later draws rely on; Draw then finds the program, sets state and uniforms and draws
 * the mesh. Methods that bind another framebuffer for a while put the chosen one back.
 */
#include "engine/gfx/gles_device.h"

#include "engine/core/format.h"
#include "engine/core/log.h"
#include "engine/gfx/gl_objects.h"

namespace zarn {

namespace {

// Matrices are kept by rows, while GL reads columns: m[0][3] goes to columns[12].
void Transpose(const Matrix4x4& matrix, float (&columns)[16]) {
  for (int r = 0; r < 4; ++r)
    for (int c = 0; c < 4; ++c) columns[c * 4 + r] = matrix.m[r][c];
}

GLenum CompareOf(float value) {
  // In the order of CompareFunction.
  constexpr GLenum functions[] = {GL_ALWAYS,  GL_NEVER,    GL_LESS,   GL_EQUAL, GL_LEQUAL,
                                  GL_GREATER, GL_NOTEQUAL, GL_GEQUAL, GL_ALWAYS};
  // State values are floats, so they are clamped to the table and cut to an index: 4 gives
  // GL_LEQUAL, and 9 is treated as 8.
  return functions[static_cast<size_t>(std::clamp(value, 0.0f, 8.0f))];
}

// The order of the table is the meaning of the numbers: 5 gives GL_SRC_ALPHA and 10
// GL_ONE_MINUS_SRC_ALPHA. Moving an entry changes what materials look like.
GLenum FactorOf(float value) {
  constexpr GLenum factors[] = {GL_ZERO,
                                GL_ONE,
                                GL_DST_COLOR,
                                GL_SRC_COLOR,
                                GL_ONE_MINUS_DST_COLOR,
                                GL_SRC_ALPHA,
                                GL_ONE_MINUS_SRC_COLOR,
                                GL_DST_ALPHA,
                                GL_ONE_MINUS_DST_ALPHA,
                                GL_SRC_ALPHA_SATURATE,
                                GL_ONE_MINUS_SRC_ALPHA};
  return factors[static_cast<size_t>(std::clamp(value, 0.0f, 10.0f))];
}

GLenum OperationOf(float value) {
  constexpr GLenum operations[] = {GL_FUNC_ADD, GL_FUNC_SUBTRACT, GL_FUNC_REVERSE_SUBTRACT, GL_MIN, GL_MAX};
  return operations[static_cast<size_t>(std::clamp(value, 0.0f, 4.0f))];
}

// Numbers as above: 0 keeps the stencil, 2 replaces it by the reference value.
GLenum StencilOf(float value) {
  constexpr GLenum operations[] = {GL_KEEP, GL_ZERO, GL_REPLACE, GL_INCR, GL_DECR, GL_INVERT, GL_INCR_WRAP, GL_DECR_WRAP};
  return operations[static_cast<size_t>(std::clamp(value, 0.0f, 7.0f))];
}

void Switch(GLenum feature, bool isOn) {
  if (isOn) glEnable(feature);
  else glDisable(feature);
}

// 200 by 100 gives {200, 100, 0.005, 0.01}.
Vector4 SizeAndInverse(float width, float height) { return {width, height, 1 / width, 1 / height}; }

}  // namespace

GlesDevice::GlesDevice(Context context) {
  // The GL calls below need a current context; unless the device makes its own, the caller must
  // have made one current.
  if (context == Context::Own) ownContext.emplace();
  life = std::make_shared<GlLife>();
  info.name = reinterpret_cast<const char*>(glGetString(GL_RENDERER));
  glGetIntegerv(GL_MAX_DRAW_BUFFERS, &info.maxTargets);
  glGetIntegerv(GL_MAX_TEXTURE_SIZE, &info.maxTextureSize);
  glFrontFace(GL_CW);
  // Stays on except during Blit, because glClear heeds the scissor but not the viewport.
  glEnable(GL_SCISSOR_TEST);
}

GlesDevice::~GlesDevice() = default;

// ES 3 can sample the float formats, but drawing into them takes an extension.
bool GlesDevice::Supports(TextureFormat format) const {
  if (format != TextureFormat::RG11B10Float && format != TextureFormat::RHalf && format != TextureFormat::RGBAHalf)
    return true;
  const std::string_view extensions = reinterpret_cast<const char*>(glGetString(GL_EXTENSIONS));
  return extensions.find("GL_EXT_color_buffer_float") != std::string_view::npos;
}

// The original owns its copy. A copy of another kind, or one made for another GlLife, is replaced,
// and the old one is destroyed by the assignment. The reference holds until that happens.
template <class Copy, class T, class... A> Copy& GlesDevice::CopyOf(const T& original, A&&... arguments) {
  auto* present = dynamic_cast<Copy*>(original.deviceCopy.get());
  if (present != nullptr && present->BelongsTo(life)) return *present;
  auto made = std::make_unique<Copy>(life, std::forward<A>(arguments)...);
  Copy& result = *made;
  original.deviceCopy = std::move(made);
  return result;
}

unsigned GlesDevice::Framebuffer(std::span<const Texture* const> colors, const Texture* depth) {
  // Places are the depth buffer, the texture it belongs to and up to four colours; unused ones
  // stay 0. More than four colours would write past the end.
  GlLife::Attachments key{};
  GLuint &depthBuffer = key[0], &depthOwner = key[1], *next = &key[2];
  for (const Texture* color : colors) {
    auto& copy = CopyOf<GlTexture>(*color, *color);
    copy.Bind(*color);
    *next++ = copy.Name();
  }
  if (depth != nullptr) {
    const auto& copy = CopyOf<GlTexture>(*depth, *depth);
    depthBuffer = copy.Depth();
    // A depth texture has no separate buffer, so the first place is 0 and only this name tells it
    // from others. It is also what Forget searches for.
    depthOwner = copy.Name();
  }
  auto [place, isNew] = life->framebuffers.try_emplace(key);
  // A framebuffer found here isn't bound, while a new one is left bound, so callers bind the
  // result themselves.
  if (!isNew) return place->second;

  glGenFramebuffers(1, &place->second);
  glBindFramebuffer(GL_FRAMEBUFFER, place->second);
  std::vector<GLenum> buffers;
  for (size_t i = 0; i < colors.size(); ++i) {
    buffers.push_back(GL_COLOR_ATTACHMENT0 + static_cast<GLenum>(i));
    glFramebufferTexture2D(GL_FRAMEBUFFER, buffers.back(), GL_TEXTURE_2D, key[i + 2], 0);
  }
  // Without colours the list is empty, and only depth is written.
  glDrawBuffers(static_cast<GLsizei>(buffers.size()), buffers.data());
  if (depth != nullptr && CopyOf<GlTexture>(*depth, *depth).IsDepth()) {
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_DEPTH_STENCIL_ATTACHMENT, GL_TEXTURE_2D, depthOwner, 0);
  } else if (depthBuffer != 0) {
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_STENCIL_ATTACHMENT, GL_RENDERBUFFER, depthBuffer);
  }
  const GLenum status = glCheckFramebufferStatus(GL_FRAMEBUFFER);
  // The unusable framebuffer stays in the map, so this is logged when it is made and not at each
  // use.
  if (status != GL_FRAMEBUFFER_COMPLETE) Log(LogLevel::Error, "Graphics", Format("Unusable target: {0:X4}", status));
  return place->second;
}

void GlesDevice::SetTargets(std::span<const DeviceTarget> colors, const DeviceTarget& depth) {
  FixedList<const Texture*, 4> textures;
  for (const DeviceTarget& color : colors) textures.push_back(&*color.texture);
  const Texture* depthTexture = depth.texture ? &*depth.texture : nullptr;
  framebuffer = Framebuffer({textures.data(), textures.size()}, depthTexture);
  glBindFramebuffer(GL_FRAMEBUFFER, framebuffer);
  // Colours decide the size, and a depth texture does so only when it is alone.
  const Texture* sized = textures.empty() ? depthTexture : textures.front();
  targetWidth = sized != nullptr ? sized->width() : 0;
  targetHeight = sized != nullptr ? sized->height() : 0;
  // This moves the scissor as well; otherwise the clears below would reach only the viewport used
  // before.
  SetViewport({0, 0, targetWidth, targetHeight});
  constexpr GLfloat magenta[] = {1, 0, 1, 1}, nothing[] = {0, 0, 0, 0};
  // Clears obey the write masks, which the last draw may have left partly closed. The same goes
  // for depth and stencil below.
  glColorMask(GL_TRUE, GL_TRUE, GL_TRUE, GL_TRUE);
  for (size_t i = 0; i < colors.size(); ++i) {
    if (colors[i].load == LoadAction::Clear) glClearBufferfv(GL_COLOR, static_cast<GLint>(i), nothing);
    else if (colors[i].load == LoadAction::DontCare && poisonsTargets)
      glClearBufferfv(GL_COLOR, static_cast<GLint>(i), magenta);
  }
  if (depthTexture == nullptr || depth.load != LoadAction::Clear) return;
  glDepthMask(GL_TRUE);
  glStencilMask(0xff);
  // Depth becomes 1, the farthest, and stencil 0.
  glClearBufferfi(GL_DEPTH_STENCIL, 0, 1, 0);
}

void GlesDevice::SetViewport(RectInt pixels) {
  viewport = pixels;
  glViewport(pixels.x, pixels.y, pixels.width, pixels.height);
  // Both get the same rectangle, so that a later Clear stays inside the viewport.
  glScissor(pixels.x, pixels.y, pixels.width, pixels.height);
}

void GlesDevice::Clear(bool depth, bool color, Color background) {
  GLbitfield parts = 0;
  if (color) {
    // ApplyState may have closed the masks for the last draw, and glClear would skip those
    // channels. The next draw sets its own again.
    glColorMask(GL_TRUE, GL_TRUE, GL_TRUE, GL_TRUE);
    glClearColor(background.r, background.g, background.b, background.a);
    parts |= GL_COLOR_BUFFER_BIT;
  }
  if (depth) {
    glDepthMask(GL_TRUE);
    glStencilMask(0xff);
    parts |= GL_DEPTH_BUFFER_BIT | GL_STENCIL_BUFFER_BIT;
  }
  glClear(parts);
}

// Sets each of these states anew for every draw, so nothing carries over from the draw before or
// from a clear.
void GlesDevice::ApplyState(const DrawCall& call) {
  const auto value = [&](RenderState::Setting setting) { return StateValue(call, setting); };
  const auto cull = static_cast<CullMode>(value(RenderState::Cull));
  Switch(GL_CULL_FACE, cull != CullMode::Off);
  glCullFace(cull == CullMode::Front ? GL_FRONT : GL_BACK);

  Switch(GL_DEPTH_TEST, true);  // without it nothing is written either
  glDepthFunc(CompareOf(value(RenderState::DepthTest)));
  glDepthMask(value(RenderState::DepthWrite) != 0);

  const GLenum source = FactorOf(value(RenderState::BlendSource)), target = FactorOf(value(RenderState::BlendTarget));
  const GLenum sourceAlpha = FactorOf(value(RenderState::BlendSourceAlpha));
  const GLenum targetAlpha = FactorOf(value(RenderState::BlendTargetAlpha));
  // Blending is on as soon as one of the four factors departs from One and Zero, as with
  // GL_SRC_ALPHA and GL_ONE_MINUS_SRC_ALPHA.
  Switch(GL_BLEND, source != GL_ONE || target != GL_ZERO || sourceAlpha != GL_ONE || targetAlpha != GL_ZERO);
  glBlendFuncSeparate(source, target, sourceAlpha, targetAlpha);
  glBlendEquation(OperationOf(value(RenderState::BlendOperation)));
  const auto mask = static_cast<int>(value(RenderState::ColorMask));  // alpha is the lowest bit
  // 15 writes all channels, 14 leaves out alpha, and 8 writes red alone.
  glColorMask((mask & 8) != 0, (mask & 4) != 0, (mask & 2) != 0, (mask & 1) != 0);

  const GLenum stencil = CompareOf(value(RenderState::StencilCompare)), onPass = StencilOf(value(RenderState::StencilPass));
  // Comparing with GL_ALWAYS and keeping the value neither rejects nor changes a pixel, so the
  // test can be off.
  Switch(GL_STENCIL_TEST, stencil != GL_ALWAYS || onPass != GL_KEEP);
  glStencilFunc(stencil, static_cast<GLint>(value(RenderState::Stencil)),
                static_cast<GLuint>(value(RenderState::StencilReadMask)));
  // The stencil changes only where both the stencil and the depth test pass.
  glStencilOp(GL_KEEP, GL_KEEP, onPass);
  glStencilMask(static_cast<GLuint>(value(RenderState::StencilWriteMask)));
}

void GlesDevice::ApplyUniforms(const DrawCall& call, const GlProgram& program) {
  const auto textureOf = [&](PropertyId id) -> const Texture& {
    const PropertyValue* value = FindValue(call, id);
    const auto* texture = value != nullptr ? std::get_if<Ref<Texture>>(value) : nullptr;
    // A property that is absent, null or no texture becomes white, which leaves a colour
    // multiplied by it as it is.
    return texture != nullptr && *texture ? **texture : *Texture2D::WhiteTexture();
  };
  for (const GlProgram::Uniform& uniform : program.Uniforms()) {
    if (uniform.type == GL_SAMPLER_2D) {
      // Bind works on the active unit, so the unit is chosen first. All samplers are bound again
      // for each draw, since making framebuffers and uploading also bind textures.
      glActiveTexture(GL_TEXTURE0 + static_cast<GLenum>(uniform.unit));
      const Texture& texture = textureOf(uniform.id);
      CopyOf<GlTexture>(texture, texture).Bind(texture);
      glUniform1i(uniform.location, uniform.unit);
      continue;
    }
    const PropertyValue* value = FindValue(call, uniform.id);
    if (uniform.type == GL_FLOAT_MAT4) {
      const Matrix4x4* matrix = uniform.source == GlProgram::Source::Matrix ? &call.matrix
                                : value != nullptr                          ? std::get_if<Matrix4x4>(value)
                                                                            : nullptr;
      float columns[16] = {};
      // A matrix that is absent, or a value of another type, becomes a default Matrix4x4.
      Transpose(matrix != nullptr ? *matrix : Matrix4x4(), columns);
      glUniformMatrix4fv(uniform.location, 1, GL_FALSE, columns);
      continue;
    }
    Vector4 vector;
    switch (uniform.source) {
      case GlProgram::Source::Tint: vector = call.tint.ToVector(); break;
      case GlProgram::Source::TargetSize:
        vector = SizeAndInverse(static_cast<float>(targetWidth), static_cast<float>(targetHeight));
        break;
      case GlProgram::Source::TexelSize: {
        const Texture& texture = textureOf(uniform.id);
        const Vector4 size = SizeAndInverse(static_cast<float>(texture.width()), static_cast<float>(texture.height()));
        // The inverse comes first here, unlike for the target's size: 256 by 128 gives
        // {0.00390625, 0.0078125, 256, 128}.
        vector = {size.z, size.w, size.x, size.y};
        break;
      }
      // Scale 1 and offset 0 hold unless the call has a value, which the next case then puts in
      // their place.
      case GlProgram::Source::Place: vector = {1, 1, 0, 0}; [[fallthrough]];
      default:
        if (value == nullptr) break;
        // A single number fills x alone, so a vector uniform gets zeros in the rest.
        if (const auto* number = std::get_if<float>(value)) vector = {*number, 0, 0, 0};
        else if (const auto* numbers = std::get_if<Vector4>(value)) vector = *numbers;
    }
    switch (uniform.type) {
      case GL_FLOAT: glUniform1f(uniform.location, vector.x); break;
      case GL_FLOAT_VEC2: glUniform2f(uniform.location, vector.x, vector.y); break;
      case GL_FLOAT_VEC3: glUniform3f(uniform.location, vector.x, vector.y, vector.z); break;
      case GL_FLOAT_VEC4: glUniform4f(uniform.location, vector.x, vector.y, vector.z, vector.w); break;
      // Integers and booleans take x without its fraction: 2.7 becomes 2.
      default: glUniform1i(uniform.location, static_cast<GLint>(vector.x));
    }
  }
}

void GlesDevice::Draw(const DrawCall& call) {
  const GlProgram& program = CopyOf<GlShader>(*call.shader).Program(*call.shader, call.pass, call.keywords);
  // A shader that couldn't be built draws nothing and isn't counted; its error was logged when it
  // was compiled.
  if (program.Name() == 0) return;
  ++drawCalls;
  Count(call);
  // glUniform calls write to the program in use, so this must come before ApplyUniforms.
  glUseProgram(program.Name());
  ApplyState(call);
  ApplyUniforms(call, program);
  CopyOf<GlMesh>(*call.mesh).Draw(*call.mesh, call.submesh);
}

void GlesDevice::Blit(const Texture& from, unsigned target, int width, int height) {
  const Texture* source = &from;
  // Framebuffer may bind what it makes, so it is called before the two bindings below.
  const GLuint reading = Framebuffer({&source, 1}, nullptr);
  glBindFramebuffer(GL_READ_FRAMEBUFFER, reading);
  glBindFramebuffer(GL_DRAW_FRAMEBUFFER, target);
  // Blits obey the scissor, which would cut the copy to the present viewport.
  glDisable(GL_SCISSOR_TEST);
  const bool isStretched = from.width() != width || from.height() != height;
  // At equal size each pixel is taken as it is; only a stretched copy is smoothed.
  glBlitFramebuffer(0, 0, from.width(), from.height(), 0, 0, width, height, GL_COLOR_BUFFER_BIT,
                    isStretched ? GL_LINEAR : GL_NEAREST);
  glEnable(GL_SCISSOR_TEST);
  // Sets reading and drawing alike, so that draws after a copy go on into the target of
  // SetTargets.
  glBindFramebuffer(GL_FRAMEBUFFER, framebuffer);
}

void GlesDevice::Copy(const Texture& from, const Ref<RenderTexture>& to) {
  const Texture* target = &*to;
  Blit(from, Framebuffer({&target, 1}, nullptr), to->width(), to->height());
}

// Framebuffer 0 is the one that the window system provides.
void GlesDevice::Present(const RenderTexture& picture, int width, int height) { Blit(picture, 0, width, height); }

void GlesDevice::Submit() {
  // Hands the commands to the driver without waiting until they are done.
  glFlush();
  // One error is taken per call. GL keeps it from whichever earlier command failed, so the log
  // can't tell which that was.
  if (const GLenum error = glGetError(); error != GL_NO_ERROR) {
    Log(LogLevel::Error, "Graphics", Format("OpenGL reports {0:X4}", error));
  }
}

// Waits until the GPU has drawn the texture. The first row is the bottom one, as GL counts.
std::vector<Color32> GlesDevice::ReadPixels(const Ref<RenderTexture>& texture) {
  const Texture* source = &*texture;
  glBindFramebuffer(GL_FRAMEBUFFER, Framebuffer({&source, 1}, nullptr));
  std::vector<Color32> pixels(static_cast<size_t>(texture->width()) * static_cast<size_t>(texture->height()));
  glPixelStorei(GL_PACK_ALIGNMENT, 1);
  // Float targets can't be read as bytes, so they are read as four floats a pixel and converted by
  // the copy. RG11B10Float has a packed type of its own and is asked for by name.
  if (FormatOf(texture->format()).type == GL_HALF_FLOAT || texture->format() == TextureFormat::RG11B10Float) {
    std::vector<Color> exact(pixels.size());
    glReadPixels(0, 0, texture->width(), texture->height(), GL_RGBA, GL_FLOAT, exact.data());
    std::copy(exact.begin(), exact.end(), pixels.begin());
  } else {
    glReadPixels(0, 0, texture->width(), texture->height(), GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
  }
  // Reading has bound another framebuffer, and later draws would land in it.
  glBindFramebuffer(GL_FRAMEBUFFER, framebuffer);
  return pixels;
}

}  // namespace zarn
