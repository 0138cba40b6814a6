/*
 * Turns a shader's text into GL programs, one for each pass and set of keywords that is asked for.
 * GlShader::Program looks in its own small map first, then in the one of GlLife, which is keyed by
 * text, and only then compiles. A new program lists its active uniforms once and notes where each
 * value comes from, so that a draw needn't look at names.
 */
#include "engine/core/format.h"
#include "engine/core/log.h"
#include "engine/gfx/builtin_shaders.h"
#include "engine/gfx/gl_objects.h"

namespace zarn {

namespace {

std::string Defines(const Shader& shader, int pass, uint64_t keywords) {
  std::string text = Format("#define PASS {0}\n", pass);
  for (size_t i = 0; i < shader.Keywords().size(); ++i) {
    // Bit i stands for keyword i: with keywords 5, the first and the third are defined.
    if (keywords >> i & 1) text += "#define " + shader.Keywords()[i] + "\n";
  }
  return text;
}

// 0 when it doesn't compile.
GLuint Compile(const Shader& shader, GLenum stage, const std::string& defines) {
  // GLSL wants the version before everything else, so the defines can only follow it.
  const std::string text = std::string("#version 300 es\n") +
                           (stage == GL_VERTEX_SHADER ? "#define VERTEX\n" : "#define FRAGMENT\n") + defines +
                           std::string(shaderPrelude) + shader.Source();
  const char* source = text.c_str();
  const GLuint compiled = glCreateShader(stage);
  glShaderSource(compiled, 1, &source, nullptr);
  glCompileShader(compiled);
  GLint isGood = 0;
  glGetShaderiv(compiled, GL_COMPILE_STATUS, &isGood);
  if (isGood) return compiled;
  char message[2000] = {};
  glGetShaderInfoLog(compiled, sizeof message, nullptr, message);
  Log(LogLevel::Error, "Shader", shader.name() + ": " + message);
  glDeleteShader(compiled);
  return 0;
}

}  // namespace

GlProgram::GlProgram(const Shader& shader, const std::string& defines) {
  const GLuint vertex = Compile(shader, GL_VERTEX_SHADER, defines);
  // After a broken vertex stage the other isn't tried, and the log gets one message instead of
  // two.
  const GLuint fragment = vertex != 0 ? Compile(shader, GL_FRAGMENT_SHADER, defines) : 0;
  if (fragment != 0) {
    name = glCreateProgram();
    glAttachShader(name, vertex);
    glAttachShader(name, fragment);
    glLinkProgram(name);
    GLint isGood = 0;
    glGetProgramiv(name, GL_LINK_STATUS, &isGood);
    if (!isGood) {
      char message[2000] = {};
      glGetProgramInfoLog(name, sizeof message, nullptr, message);
      Log(LogLevel::Error, "Shader", shader.name() + ": " + message);
      glDeleteProgram(name);
      name = 0;
    }
  }
  // GL ignores 0 here, and a shader attached to a program stays until that program is deleted.
  glDeleteShader(vertex);
  glDeleteShader(fragment);
  if (name != 0) FindUniforms();
}

void GlProgram::FindUniforms() {
  GLint count = 0;
  glGetProgramiv(name, GL_ACTIVE_UNIFORMS, &count);
  int units = 0;
  for (GLint i = 0; i < count; ++i) {
    char text[256] = {};
    GLint size = 0;
    GLenum type = 0;
    glGetActiveUniform(name, static_cast<GLuint>(i), sizeof text, nullptr, &size, &type, text);
    const std::string_view uniform = text;
    constexpr std::string_view texelSize = "_TexelSize";
    Uniform found{glGetUniformLocation(name, text), type, PropertyToID(uniform), Source::Value};
    if (uniform == "_ObjectToWorld") found.source = Source::Matrix;
    else if (uniform == "_Tint") found.source = Source::Tint;
    else if (uniform == "_Screen") found.source = Source::TargetSize;
    else if (uniform.ends_with("_ST")) found.source = Source::Place;
    else if (uniform.ends_with(texelSize)) {
      // `_Map_TexelSize` gets the id of `_Map`, since its value is worked out from that texture.
      found.source = Source::TexelSize;
      found.id = PropertyToID(uniform.substr(0, uniform.size() - texelSize.size()));
    }
    // Samplers get units 0, 1, 2 in the order in which GL lists them; other uniforms take none.
    if (type == GL_SAMPLER_2D) found.unit = units++;
    uniforms.push_back(found);
  }
}

const GlProgram& GlShader::Program(const Shader& shader, int pass, uint64_t keywords) {
  const GlProgram*& program = programs[{pass, keywords}];
  if (program == nullptr) {
    const std::string defines = Defines(shader, pass, keywords);
    // Nodes of a std::map stay where they are, so the pointer holds while GlLife does. A program
    // that failed is kept too, without a name, and isn't compiled again at the next draw.
    program = &life.lock()->programs.try_emplace(defines + shader.Source(), shader, defines).first->second;
  }
  return *program;
}

}  // namespace zarn
