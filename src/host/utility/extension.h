#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "engine/core/list.h"
#include "engine/core/routine.h"
#include "engine/gfx/color.h"
#include "engine/scene/game_object.h"
#include "fixed/fp_vector.h"
#include "fixed/rect_fp.h"

namespace zarn {

// Short forms that battle, levels, interface and scripts use all the time.
struct Extension {
  // Lists in texts of tables, separated by commas. What can't be read is 0. Those that fill a list leave out empty
  // items; the others have one for each. Whatever is fixed-point comes from the digits alone, the same everywhere.
  HIDDEN static void String2FpList(std::string_view s, List<Fp>& list);
  static List<Fp> String2FpList(const std::string& s);
  HIDDEN static void String2FloatList(std::string_view s, List<float>& list);
  HIDDEN static void String2IntList(std::string_view s, List<int32_t>& list);
  static Vector2 String2Vector2(const std::string& s);  // zero for fewer numbers; more are ignored
  static Vector3 String2Vector3(const std::string& s);
  static Fp2 String2Fp2(const std::string& s);          // zero for fewer or more
  static Fp3 String2Fp3(const std::string& s);
  HIDDEN static bool EnumerateSplit(std::string_view str, size_t start, std::string_view& piece);  // false: it is over

  // Colours and numbers
  static Color StringHex2Color(const std::string& s);  // "AARRGGBB"; white for another length, FormatError for no digits
  static uint32_t ColorToInt(Color c);                 // 0xRRGGBBAA
  static std::string Color2StringHex(Color c);         // "RRGGBBAA"
  static float Vector2Cross(Vector2 a, Vector2 b) { return a.x * b.y - a.y * b.x; }
  static float Magnitude2(float x, float y);
  static float Magnitude3(float x, float y, float z);
  static float LerpNoClamp(float a, float b, float t) { return (b - a) * t + a; }
  static bool TestBit(int32_t n, int32_t bit) { return (static_cast<uint32_t>(n) >> (bit & 31) & 1) != 0; }
  static bool TestBitL(int64_t n, int32_t bit) { return (static_cast<uint64_t>(n) >> (bit & 63) & 1) != 0; }
  static int32_t SetBit(int32_t n, int32_t bit, bool one) { return one ? n | 1 << (bit & 31) : n & ~(1 << (bit & 31)); }
  static int64_t SetBitL(int64_t n, int32_t bit, bool one) {
    return one ? n | int64_t{1} << (bit & 63) : n & ~(int64_t{1} << (bit & 63));
  }

  // Rectangles
  static Rect MergeRect(Rect r1, Rect r2);
  static Rect MergeRect(Rect r, Vector2 point) { return MergeRect(r, {point.x, point.y, 0, 0}); }
  static RectFp MergeRectFp(const RectFp& r1, const RectFp& r2);
  static RectFp OffsetRectFp(const RectFp& r, Fp2 offset);
  static bool RectContains(Rect bigRect, Rect other);  // edges count as inside

  // Objects
  static std::string GetTransformRelativePath(Ptr<Transform> trParent, Ptr<Transform> trFind);  // "A/B"; empty: not below
  static std::string GetComponentPathFromRoot(Ptr<Component> comp);
  static void SetLayerRecursive(Ptr<Transform> root, int32_t layer);
  static void MoveParentOnlyByLocalPos(Ptr<Transform> trParent, Vector3 offset);  // its children stay where they are
  template <class T> HIDDEN static bool IsEmptyOrNull(const List<T>& array) { return array.empty(); }

  static Ptr<GameObject> AddChild(Ptr<Transform> parent, const std::string& path, Ptr<Object> retainer,
                                  const std::string& name = "");
  static Ptr<GameObject> AddPoolChild(Ptr<Transform> parent, const std::string& path, const std::string& name = "");
  static Ptr<GameObject> AddPoolChild(Ptr<Transform> parent, Ptr<GameObject> original, const std::string& name = "");
  static void ClearPoolChildren(Ptr<Transform> parent);
  HIDDEN static void StopCoroutineRecursive(Ptr<Component> owner,
                                            Ref<RunningRoutine> routine);  // with those that it waits for
};

}  // namespace zarn
