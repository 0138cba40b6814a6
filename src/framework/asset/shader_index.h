#pragma once

#include <compare>
#include <cstdint>
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/assets/basic_assets.h"
#include "engine/core/ordered_map.h"
#include "engine/core/task.h"
#include "engine/gfx/shader.h"

namespace zarn::Moxa::Asset {

// The tag of a pass.
enum class ShaderPassType : int32_t { Normal = 0, SRPUnlit = 1, Copy = 2 };

// A combination of switches with which the game draws: "Normal GRAY_ON", the pass and then the keywords.
struct ShaderVarientInfo {
  ShaderPassType passType = ShaderPassType::Normal;
  std::vector<std::string> Keywords;

  ShaderVarientInfo() = default;
  explicit ShaderVarientInfo(std::string_view line);  // an unknown pass counts as the normal one
  std::string ToString() const;
  int32_t CompareTo(const ShaderVarientInfo& other) const;  // by pass, then by the number of keywords
  bool operator==(const ShaderVarientInfo&) const = default;
};

struct ShaderContext {
  std::string m_name;  // the shader's own
  std::string m_path;
};

// Where the shaders lie in the bundles.
class ShaderIndex : public DataAsset {
 public:
  static constexpr const char* RefPath = "Rendering/Shader/index";
  static constexpr const char* ShaderVarientInfoPath = "shadervariantinfos";

  List<ShaderContext> m_shaders;

  std::string GetShaderPath(const std::string& shaderName) const;  // empty for an unknown one

  // A line "s:" with a path in small letters, then a line for each variant of that shader. Throws
  // DuplicateKeyError.
  using Variants = OrderedMap<std::string, std::vector<ShaderVarientInfo>>;
  HIDDEN static Variants ParseVariantInfo(std::string_view rawString);

  // Draws once with every listed variant, so that no frame of the game has to wait for a compiler. Frames go
  // on meanwhile. `onUpdate` is told the progress in percent.
  Task<> WarmupAsyncV2(Delegate<void(float)> onUpdate);
  Task<> WarmupAsync(Delegate<void(float)> onUpdate) { return WarmupAsyncV2(std::move(onUpdate)); }
  // How many variants the next batch may hold, when the last one took so long: about 33 ms for each.
  HIDDEN static int32_t AdaptStep(int32_t step, int32_t count, double milliseconds);

 private:
  class Warmup;
};

}  // namespace zarn::Moxa::Asset
