/*
 * Declares how the fixed-point world asks for debug shapes, and the class that answers by passing
 * them to the engine's drawer. A caller holds an IDrawer or IDebugDrawer and gives fixed-point
 * shapes with a packed colour; DebugDrawer implements both, so that one object serves either.
 * Lines and points go on to the drawer it holds, but texts are only collected in a list. MathUtils
 * converts between the two worlds' number types.
 */
#pragma once

#include "engine/core/list.h"
#include "engine/gfx/color.h"
#include "engine/scene/vectors.h"
#include "fixed/world/aabb.h"
#include "fixed/world/transform.h"
#include "math/physics/engine_drawer.h"

namespace zarn {
namespace Corvex::Common {

// Each value is a single bit, so wishes combine in IDrawer::Flags: shapes and boxes together are 1
// | 4 = 5.
enum class DrawFlag : int32_t {
  DrawShape = 1,
  DrawJoint = 2,
  DrawAABB = 4,
  DrawPair = 8,
  DrawCenterOfMass = 16,
  DrawContactPoint = 32,
};

// Of the fixed-point world: red, green, blue and alpha, a byte each.
struct Color {
  // Packed as alpha, red, green, blue from the highest byte down, in the low 32 bits. Opaque blue
  // is 0xFF0000FF, or 4278190335, which a signed 32-bit number could not hold as a positive value.
  int64_t Value = 0;

  constexpr Color() = default;
  // Alpha comes first here, unlike in the engine's colour. The parts are widened before the shift,
  // so that an alpha of 128 or more does not run into a sign bit.
  constexpr Color(uint8_t alpha, uint8_t red, uint8_t green, uint8_t blue)
      : Value(int64_t{alpha} << 24 | int64_t{red} << 16 | int64_t{green} << 8 | blue) {}
  PROPERTY constexpr uint8_t A() const { return static_cast<uint8_t>(Value >> 24); }
  // The cast keeps the lowest byte after the shift: opaque green, 0xFF00FF00, becomes 0xFF00 and
  // then a red of 0.
  PROPERTY constexpr uint8_t R() const { return static_cast<uint8_t>(Value >> 16); }
  PROPERTY constexpr uint8_t G() const { return static_cast<uint8_t>(Value >> 8); }
  PROPERTY constexpr uint8_t B() const { return static_cast<uint8_t>(Value); }

  static const Color Blue, Green, Red, Yellow;
};
// Defined behind the struct, since Color is not yet a complete type inside its own body. The first
// argument is the alpha, so all four are opaque.
inline constexpr Color Color::Blue{255, 0, 0, 255}, Color::Green{255, 0, 255, 0}, Color::Red{255, 255, 0, 0},
    Color::Yellow{255, 255, 255, 0};

// Draws shapes of the fixed-point world.
class IDrawer {
 public:
  int32_t Flags = 0;  // DrawFlag: what is wanted

  virtual ~IDrawer() = default;
  virtual void DrawPolygon(const List<Fp2>& vertices, int32_t count, Color color) = 0;
  virtual void DrawSolidPolygon(const List<Fp2>& vertices, int32_t count, Color color) = 0;
  virtual void DrawCircle(Fp2 center, Fp radius, Color color) = 0;
  virtual void DrawSolidCircle(Fp2 center, Fp radius, Fp2 axis, Color color) = 0;
  virtual void DrawSegment(Fp2 p1, Fp2 p2, Color color) = 0;
  virtual void DrawB2Transform(const B2Transform& transform) = 0;
  virtual void DrawPoint(Fp2 p, Fp size, Color color) = 0;
};

}  // namespace Corvex::Common

namespace CorvexPhysics::Hybrid {

class IDebugDrawer {
 public:
  virtual ~IDebugDrawer() = default;
  virtual void DrawAABB(const Corvex::AABB& box, Corvex::Common::Color color) = 0;
  virtual void DrawString(Fp2 position, const std::string& text) = 0;
};

// Hands lines and points to the scene's drawer, for the next picture. Solid shapes are outlines, too.
class DebugDrawer : public Object, public Corvex::Common::IDrawer, public IDebugDrawer {
 public:
  using Tint = Corvex::Common::Color;
  struct Label {
    Fp2 position;
    std::string text;
  };

  // Looked up once, when this object is made. If there was neither a drawer nor a main camera
  // then, it stays null until someone sets it, and shapes are not shown.
  Ptr<EngineDrawer> Drawer = EngineDrawer::GetDrawer();
  bool ShowUI = true;
  // DrawString only appends, so the list grows until its reader empties it.
  List<Label> Texts;  // for whoever shows them

  void DrawPolygon(const List<Fp2>& vertices, int32_t count, Tint color) override;
  void DrawSolidPolygon(const List<Fp2>& vertices, int32_t count, Tint color) override {
    DrawPolygon(vertices, count, color);
  }
  void DrawCircle(Fp2 center, Fp radius, Tint color) override;
  void DrawSolidCircle(Fp2 center, Fp radius, Fp2 axis, Tint color) override;
  void DrawSegment(Fp2 p1, Fp2 p2, Tint color) override;
  void DrawB2Transform(const Corvex::B2Transform& transform) override;
  void DrawPoint(Fp2 p, Fp size, Tint color) override;
  void DrawAABB(const Corvex::AABB& box, Tint color) override;
  void DrawString(Fp2 position, const std::string& text) override { Texts.push_back({position, text}); }
  void DrawString(Fp x, Fp y, const std::string& text) { DrawString(Fp2(x, y), text); }
};

// From fixed-point numbers to the engine's floats, and back. What has no third part gets 0.
struct MathUtils {
  static Vector2 ToEngineVector2(Fp2 v);
  // The third part is dropped.
  static Vector2 ToEngineVector2(const Fp3& v) { return ToEngineVector2(v.xy()); }
  static Vector3 ToEngineVector3(Fp2 v) { return ToEngineVector2(v); }
  static Vector3 ToEngineVector3(const Fp3& v);
  static Fp2 ToFp2(Vector2 v) { return {Fp(v.x), Fp(v.y)}; }
  static Fp3 ToFp3(Vector3 v) { return {Fp(v.x), Fp(v.y), Fp(v.z)}; }
  static Bounds ToEngineBounds(const Corvex::AABB& box);
  static zarn::Color ToEngineColor(Corvex::Common::Color color);
};

}  // namespace CorvexPhysics::Hybrid
}  // namespace zarn
