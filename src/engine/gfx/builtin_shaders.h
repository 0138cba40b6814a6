#pragma once

#include <span>
#include <string_view>

namespace zarn {

// The engine's own shaders: the files of the folder shaders/, which the build puts into the program.
struct BuiltinShader {
  std::string_view name;
  std::string_view text;
};
extern const std::span<const BuiltinShader> builtinShaders;
extern const std::string_view shaderPrelude;

}  // namespace zarn
