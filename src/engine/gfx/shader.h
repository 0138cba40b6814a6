#pragma once

#include <array>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/list.h"
#include "engine/gfx/property.h"

namespace zarn {

enum class CompareFunction : uint8_t { Disabled, Never, Less, Equal, LessEqual, Greater, NotEqual, GreaterEqual, Always };
enum class CullMode : uint8_t { Off, Front, Back };
enum class BlendMode : uint8_t {
  Zero,
  One,
  DstColor,
  SrcColor,
  OneMinusDstColor,
  SrcAlpha,
  OneMinusSrcColor,
  DstAlpha,
  OneMinusDstAlpha,
  SrcAlphaSaturate,
  OneMinusSrcAlpha
};
enum class BlendOp : uint8_t { Add, Subtract, ReverseSubtract, Min, Max };
enum class StencilOp : uint8_t {
  Keep,
  Zero,
  Replace,
  IncrementSaturate,
  DecrementSaturate,
  Invert,
  IncrementWrap,
  DecrementWrap
};

// How a pass treats the target. Every value is a number or the name of a property that holds it.
class HIDDEN RenderState {
 public:
  enum Setting : uint8_t {
    Cull,
    DepthTest,
    DepthWrite,
    BlendSource,
    BlendTarget,
    BlendSourceAlpha,
    BlendTargetAlpha,
    BlendOperation,
    ColorMask,
    Stencil,
    StencilCompare,
    StencilPass,
    StencilReadMask,
    StencilWriteMask,
    settingCount
  };

  struct Value {
    float number = 0;
    PropertyId property = PropertyId::None;
  };
  std::array<Value, settingCount> values = Defaults();

  static std::array<Value, settingCount> Defaults();
};

// Declared in a file: a head as JSON, a line "---", and GLSL ES 3 for both stages.
//
//   {
//     queue: 3000,
//     properties: {_MainTex: "white", _Color: "#ffffff", _Place: [1, 1, 0, 0], _Cutoff: 0.5},
//     keywords: ["GRAY_ON"],                    those that the code asks for
//     passes: [{tag: "SRPUnlit", state: {BlendSource: "One", BlendTarget: "OneMinusSrcAlpha", Cull: "_Cull"}}]
//   }
//   ---
//   VARYING vec2 uv;
//   #ifdef VERTEX
//   void main() { … gl_Position = ClipPosition(); }
//   #else
//   void main() { … }
//   #endif
//
// In front of it stand a #define for each keyword that is on, PASS with the pass's number, and prelude.glsl.
class Shader : public NamedObject {
 public:
  // Throws JsonError, and FormatError for what is no shader. It is found by its name from now on.
  HIDDEN static Own<Shader> Read(std::string name, std::string_view text);
  // Null when there is none of that name. The engine's own ones are always loaded; for others that are not,
  // `findOther` is asked.
  static Ref<Shader> Find(std::string_view name);
  HIDDEN static inline std::function<Ref<Shader>(const std::string& name)> findOther;
  ~Shader() override;

  PROPERTY int renderQueue() const { return queue; }

  enum class PropertyKind : uint8_t { Float, Vector, Texture, Color };
  struct HIDDEN Property {
    PropertyId id;
    PropertyValue standard;
    PropertyKind kind;
  };
  HIDDEN const std::vector<Property>& Properties() const { return properties; }
  HIDDEN const Property* FindProperty(PropertyId id) const;
  PROPERTY int propertyCount() const { return static_cast<int>(properties.size()); }
  std::string GetPropertyName(int index) const;  // IndexError, as the next one
  PropertyKind GetPropertyType(int index) const;

  struct HIDDEN Pass {
    std::string tag;
    RenderState state;
  };
  HIDDEN const List<Pass>& Passes() const { return passes; }
  HIDDEN const List<std::string>& Keywords() const { return keywords; }
  HIDDEN const std::string& Source() const { return source; }
  // Whether objects may be moved to the world before the shader sees them, so that many draw at once. Without
  // this, `_ObjectToWorld` is each object's own.
  HIDDEN bool IsMerged() const { return isMerged; }

  // Values and keywords for all shaders.
  HIDDEN static PropertySheet& Globals();
  static void EnableKeyword(std::string_view keyword);
  static void DisableKeyword(std::string_view keyword);
  static bool IsKeywordEnabled(std::string_view keyword);
  static void SetGlobalFloat(std::string_view name, float value) { Globals().SetFloat(name, value); }
  static void SetGlobalVector(std::string_view name, Vector4 value) { Globals().SetVector(name, value); }
  static void SetGlobalColor(std::string_view name, Color value) { Globals().SetColor(name, value); }
  static void SetGlobalTexture(std::string_view name, Ref<Texture> value) { Globals().SetTexture(name, std::move(value)); }

  HIDDEN mutable std::unique_ptr<DeviceCopy> deviceCopy;

 private:
  explicit Shader(std::string name);
  const Property& PropertyAt(int index) const;

  int queue = 2000;
  std::vector<Property> properties;  // in their order
  List<std::string> keywords;        // those that make a difference
  List<Pass> passes;
  std::string source;
  bool isMerged = true;
};

}  // namespace zarn
