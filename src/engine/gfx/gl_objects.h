#pragma once

#include <GLES3/gl3.h>

#include <array>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/gfx/device.h"

// What the OpenGL device keeps of textures, meshes and shaders. Included by its sources only.

namespace zarn {

// Lives as long as the context.
class GlProgram {
 public:
  // Without a name when it can't be built; the log then says why.
  GlProgram(const Shader& shader, const std::string& defines);

  enum class Source { Value, Matrix, Tint, TargetSize, TexelSize, Place };
  struct Uniform {
    GLint location;
    GLenum type;
    PropertyId id;  // for TexelSize of the texture
    Source source;
    int unit = 0;   // of a texture
  };
  GLuint Name() const { return name; }
  const std::vector<Uniform>& Uniforms() const { return uniforms; }

 private:
  void FindUniforms();

  GLuint name = 0;
  std::vector<Uniform> uniforms;
};

// Lives as long as the context; copies that outlive it have nothing left to free.
struct GlLife {
  // By what they consist of: a depth buffer, the texture that it belongs to, the colours.
  using Attachments = std::array<GLuint, 6>;
  std::map<Attachments, GLuint> framebuffers;
  // By their texts: shaders come and go with the scenes that need them, and nobody should wait for a compiler twice.
  std::map<std::string, GlProgram> programs;

  void Forget(GLuint attachment);
};

class GlCopy : public DeviceCopy {
 public:
  explicit GlCopy(std::shared_ptr<GlLife> life) : life(life) {}
  bool BelongsTo(const std::shared_ptr<GlLife>& other) const { return life.lock() == other; }

 protected:
  const std::weak_ptr<GlLife> life;
};

class GlTexture final : public GlCopy {
 public:
  GlTexture(std::shared_ptr<GlLife> life, const Texture& texture);
  ~GlTexture() override;

  void Bind(const Texture& texture);  // with its present pixels and settings
  GLuint Name() const { return name; }
  GLuint Depth() const { return depth; }  // a buffer that belongs to the colours
  bool IsDepth() const { return isDepth; }  // itself

 private:
  void Upload(const Texture2D& texture, bool isNew);

  GLuint name = 0, depth = 0;
  const bool isDepth;
  bool isNew = true;
  FilterMode filter{};
  TextureWrapMode wrap{};
};

class GlMesh final : public GlCopy {
 public:
  explicit GlMesh(std::shared_ptr<GlLife> life);
  ~GlMesh() override;

  void Draw(const Mesh& mesh, int submesh);

 private:
  void Upload(const Mesh& mesh);

  GLuint layout = 0, vertices = 0, indices = 0;
  uint32_t version = 0;
  std::vector<std::pair<size_t, size_t>> submeshes;  // first index and their number
};

class GlShader final : public GlCopy {
 public:
  using GlCopy::GlCopy;

  const GlProgram& Program(const Shader& shader, int pass, uint64_t keywords);

 private:
  std::map<std::pair<int, uint64_t>, const GlProgram*> programs;
};

struct GlFormat {
  GLint internal;
  GLenum format, type;
};
GlFormat FormatOf(TextureFormat format);

}  // namespace zarn
