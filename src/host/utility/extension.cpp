/*
 * Helpers that read lists and vectors from texts with commas, convert colours, combine rectangles
 * and work on the tree of scene objects. The list readers put a default in place of an item they
 * can't read, while a colour with wrong digits throws. Objects made by `AddPoolChild` go back to
 * the pool through `ClearPoolChildren`. Nothing is kept between calls: the asset manager and the
 * pool are asked for each time, and without them no object is made.
 */
#include "host/utility/extension.h"

#include <algorithm>
#include <cmath>

#include "engine/core/format.h"
#include "engine/core/number.h"
#include "engine/core/text.h"
#include "framework/asset/asset_manager.h"
#include "framework/debug/log_tool.h"
#include "framework/utility/game_object_pool.h"

namespace zarn {

namespace {

// `whole` is what the log names.
Fp ReadFp(std::string_view item, std::string_view whole) {
  // One bad item must not cost the whole list, so it is logged and a default value takes its
  // place.
  try {
    return Fp::Convert(item);
  } catch (const std::exception& error) {
    Moxa::Debug::LogTool::LogError(
        "Config", Format("Conversion from string to Fp failed, string is {0}; Err Msg:{1}", whole, error.what()));
    return Fp();
  }
}

template <class F> void ForEachItem(std::string_view s, F&& visit) {
  std::string_view piece;
  // The added 1 steps over the comma. In "1,,2" the pieces start at 0, 2 and 3; the middle one is
  // empty and is skipped, so the list gets two items.
  for (size_t start = 0; Extension::EnumerateSplit(s, start, piece); start += piece.size() + 1) {
    if (!piece.empty()) visit(piece);
  }
}

// Brackets mean a negative number, and the general sign for currencies may stand anywhere.
std::optional<double> ReadNumber(std::string_view item) {
  item = Trim(item);
  // More than two characters are needed, so "()" isn't taken for a number. "(5)" becomes -5.
  const bool isInBrackets = item.size() > 2 && item.front() == '(' && item.back() == ')';
  if (isInBrackets) item = item.substr(1, item.size() - 2);
  const std::optional<double> number = ParseDouble(Replace(item, "\u00A4", ""));
  return number && isInBrackets ? -*number : number;
}

Ptr<GameObject> PlaceBelow(const Ptr<Transform>& parent, Ptr<GameObject> object, const std::string& name) {
  // Passes null through, so that callers can hand over whatever the pool returned.
  if (!object) return nullptr;
  object->transform().SetParent(parent, false);
  if (!name.empty()) object->SetName(name);
  return object;
}

}  // namespace

// ---- Lists in texts

bool Extension::EnumerateSplit(std::string_view str, size_t start, std::string_view& piece) {
  // A comma at the end opens no further piece: after "1," the next start is 2, which is the size.
  if (start >= str.size()) return false;
  // Without another comma `find` returns the largest value, and `min` cuts it down to the end of
  // the text.
  piece = str.substr(start, std::min(str.find(',', start), str.size()) - start);
  return true;
}

void Extension::String2FpList(std::string_view s, List<Fp>& list) {
  list.clear();
  ForEachItem(s, [&](std::string_view item) { list.push_back(ReadFp(item, s)); });
}

List<Fp> Extension::String2FpList(const std::string& s) {
  List<Fp> list;
  if (s.empty()) return list;
  // This overload logs the single item, where the other one logs the whole text.
  for (const std::string_view item : Split(s, ",")) list.push_back(ReadFp(item, item));
  return list;
}

void Extension::String2FloatList(std::string_view s, List<float>& list) {
  list.clear();
  // An item that can't be read becomes 0 and keeps its place, so those after it don't move up.
  ForEachItem(s, [&](std::string_view item) { list.push_back(static_cast<float>(ReadNumber(item).value_or(0))); });
}

void Extension::String2IntList(std::string_view s, List<int32_t>& list) {
  list.clear();
  ForEachItem(s, [&](std::string_view item) {
    const double number = ReadNumber(item).value_or(0);
    const int32_t whole = Saturate<int32_t>(number);
    // Fractions and numbers out of range become 0: 2.5 differs from its whole part, and 3000000000
    // from the limit it is cut to.
    list.push_back(whole == number ? whole : 0);
  });
}

Vector2 Extension::String2Vector2(const std::string& s) {
  List<float> numbers;
  String2FloatList(s, numbers);
  // Further numbers are ignored, whereas `String2Fp2` and `String2Fp3` want the exact count and
  // otherwise give a default.
  return numbers.size() >= 2 ? Vector2(numbers[0], numbers[1]) : Vector2();
}
Vector3 Extension::String2Vector3(const std::string& s) {
  List<float> numbers;
  String2FloatList(s, numbers);
  return numbers.size() >= 3 ? Vector3(numbers[0], numbers[1], numbers[2]) : Vector3();
}
Fp2 Extension::String2Fp2(const std::string& s) {
  const List<Fp> numbers = String2FpList(s);
  return numbers.size() == 2 ? Fp2(numbers[0], numbers[1]) : Fp2();
}
Fp3 Extension::String2Fp3(const std::string& s) {
  const List<Fp> numbers = String2FpList(s);
  return numbers.size() == 3 ? Fp3(numbers[0], numbers[1], numbers[2]) : Fp3();
}

// ---- Colours and numbers

Color Extension::StringHex2Color(const std::string& s) {
  // Any other length, an empty text included, gives white; only eight characters with a wrong one
  // among them throw.
  if (s.size() != 8) return Color::White();
  const std::optional<uint32_t> argb = ParseNumber<uint32_t>(s, 16);
  if (!argb || s.find_first_not_of("0123456789abcdefABCDEF") != std::string::npos) throw FormatError("No colour: " + s);
  const auto channel = [&](int shift) { return static_cast<float>(*argb >> shift & 0xFF) / 255; };
  // The text has alpha first: "80FF0000" is full red with an alpha of 128 / 255, about 0.5.
  return {channel(16), channel(8), channel(0), channel(24)};
}

uint32_t Extension::ColorToInt(Color c) {
  // Clamped before the shifts, since a channel above 1 would otherwise spill into its neighbour's
  // bits.
  const auto byte = [](float channel) { return static_cast<uint32_t>(std::clamp(RoundHalfEven(channel * 255), 0, 255)); };
  // Alpha goes into the lowest byte here, so opaque red is FF0000FF.
  return byte(c.r) << 24 | byte(c.g) << 16 | byte(c.b) << 8 | byte(c.a);
}

std::string Extension::Color2StringHex(Color c) { return Format("{0:X8}", ColorToInt(c)); }
float Extension::Magnitude2(float x, float y) { return std::sqrt(x * x + y * y); }
float Extension::Magnitude3(float x, float y, float z) { return std::sqrt(x * x + y * y + z * z); }

// ---- Rectangles

Rect Extension::MergeRect(Rect r1, Rect r2) {
  const Vector2 low(std::min(r1.x, r2.x), std::min(r1.y, r2.y));
  // The second part is a size, hence the subtraction. A square of 2 at (0, 0) and one of 1 at (3,
  // 1) give a width of 4 and a height of 2.
  return {low, Vector2(std::max(r1.xMax(), r2.xMax()), std::max(r1.yMax(), r2.yMax())) - low};
}

RectFp Extension::MergeRectFp(const RectFp& r1, const RectFp& r2) {
  const auto low = [](Fp a, Fp b) { return a < b ? a : b; };
  const auto high = [](Fp a, Fp b) { return a > b ? a : b; };
  // `MinMaxRect` takes corners instead of a size, so each width and height is added to its minimum
  // first.
  return RectFp::MinMaxRect(low(r1.m_XMin, r2.m_XMin), low(r1.m_YMin, r2.m_YMin),
                            high(r1.m_XMin + r1.m_Width, r2.m_XMin + r2.m_Width),
                            high(r1.m_YMin + r1.m_Height, r2.m_YMin + r2.m_Height));
}

RectFp Extension::OffsetRectFp(const RectFp& r, Fp2 offset) {
  // Both corners move by the offset, which leaves the size as it was.
  return RectFp::MinMaxRect(r.m_XMin + offset.x, r.m_YMin + offset.y, r.m_Width + r.m_XMin + offset.x,
                            r.m_Height + r.m_YMin + offset.y);
}

bool Extension::RectContains(Rect bigRect, Rect other) {
  // Shared edges count as inside, so a rectangle contains itself.
  return other.x >= bigRect.x && other.y >= bigRect.y && other.xMax() <= bigRect.xMax() && other.yMax() <= bigRect.yMax();
}

// ---- Objects

std::string Extension::GetTransformRelativePath(Ptr<Transform> trParent, Ptr<Transform> trFind) {
  std::string path;
  for (Ptr<Transform> node = trFind; node; node = node->parent()) {
    // The parent's own name stays out of the path: for b below a below the parent it is "a/b". An
    // empty result means either that both are the same or that `trFind` isn't below `trParent`.
    if (node == trParent) return path;
    path = path.empty() ? node->name() : node->name() + "/" + path;
  }
  return "";
}

std::string Extension::GetComponentPathFromRoot(Ptr<Component> comp) {
  // Drops the first character of the path, which therefore mustn't be empty, as `substr` would
  // throw.
  return comp ? comp->gameObject().Path().substr(1) : "";
}

void Extension::SetLayerRecursive(Ptr<Transform> root, int32_t layer) {
  if (!root) return;
  root->gameObject().layer = layer;
  for (int i = 0; i < root->childCount(); ++i) SetLayerRecursive(root->GetChild(i), layer);
}

void Extension::MoveParentOnlyByLocalPos(Ptr<Transform> trParent, Vector3 offset) {
  if (!trParent) return;
  const Vector3 scale = trParent->localScale(), back(offset.x * scale.x, offset.y * scale.y, offset.z * scale.z);
  trParent->SetLocalPosition(trParent->localPosition() + offset);
  for (int i = 0; i < trParent->childCount(); ++i) {
    const Ptr<Transform> child = trParent->GetChild(i);
    child->SetLocalPosition(child->localPosition() - back);
  }
}

Ptr<GameObject> Extension::AddChild(Ptr<Transform> parent, const std::string& path, Ptr<Object> retainer,
                                    const std::string& name) {
  const auto assets = Moxa::Asset::AssetManagerBase::Instance();
  const Ptr<GameObject> made = assets ? assets->InstantiatePrefab(path, retainer, nullptr, {}, {}, parent) : nullptr;
  // An empty name leaves the object the one it was made with.
  if (made && !name.empty()) made->SetName(name);
  return made;
}

Ptr<GameObject> Extension::AddPoolChild(Ptr<Transform> parent, const std::string& path, const std::string& name) {
  const auto pool = Moxa::GameObjectPool::Instance();
  return pool ? PlaceBelow(parent, pool->Get(path), name) : nullptr;
}
Ptr<GameObject> Extension::AddPoolChild(Ptr<Transform> parent, Ptr<GameObject> original, const std::string& name) {
  const auto pool = Moxa::GameObjectPool::Instance();
  return pool ? PlaceBelow(parent, pool->Get(original), name) : nullptr;
}

void Extension::ClearPoolChildren(Ptr<Transform> parent) {
  const auto pool = Moxa::GameObjectPool::Instance();
  if (!pool || !parent) return;
  // Goes from the last child to the first, so that a child leaving the parent on release doesn't
  // shift those still to come. Children that aren't from the pool stay.
  for (int i = parent->childCount(); i-- > 0;) {
    const Ptr<GameObject> child = &parent->GetChild(i)->gameObject();
    if (pool->IsFromPool(child)) pool->Release(child);
  }
}

void Extension::StopCoroutineRecursive(Ptr<Component> owner, Ref<RunningRoutine> routine) {
  // Without an owner nothing happens; otherwise the owner does the stopping.
  if (owner) owner->StopCoroutine(std::move(routine));
}

}  // namespace zarn
