/*
 * Helpers shared by battle and picture code: finding targets, weighted picks, comparing values
 * field by field, MD5 texts, and changing layers or visibility over a whole object tree. Targets,
 * the battle's seed and its random numbers come through hooks in the header; while a hook is
 * empty, the call finds nothing, skips the seeding or draws 0. CompareProperties walks the fields
 * of objects and leaves single values to AreEqual.
 */
#include "math/support/game_utility.h"

#include <openssl/evp.h>

#include <algorithm>
#include <array>

#include "engine/core/error.h"
#include "engine/core/format.h"
#include "engine/core/frame_time.h"
#include "engine/core/log.h"
#include "engine/core/random.h"
#include "engine/core/text.h"
#include "engine/core/type.h"
#include "engine/gfx/renderer.h"
#include "engine/input/touches.h"
#include "math/support/pvp_define.h"

namespace zarn {
namespace {

std::array<uint8_t, 16> Digest(std::span<const uint8_t> bytes) {
  std::array<uint8_t, 16> digest{};
  // EVP_Digest returns 1 on success. An OpenSSL set up without MD5 ends in the error instead of a
  // digest of zeros.
  if (EVP_Digest(bytes.data(), bytes.size(), digest.data(), nullptr, EVP_md5(), nullptr) != 1) {
    throw Error("MD5 is not available");
  }
  return digest;
}

// A null object is simply skipped, so the setters built on this accept null. The true asks for
// inactive objects as well.
template <class T, class F> void ForEachBelow(const Ptr<GameObject>& object, F&& visit) {
  if (!object) return;
  for (const Ptr<T>& component : object->GetComponentsInChildren<T>(true)) visit(*component);
}

// Nothing comes in two forms: an empty Any, and one that holds a null object.
bool IsNull(const Any& value) {
  return value.IsNone() || (value.GetKind() == Any::Kind::Object && value.ToObject() == nullptr);
}

// The kinds of field that CompareProperties compares directly. Fields of other kinds, lists aside,
// do not count there: objects that differ only in a text field are equal.
bool HasValue(const ValueType& type) {
  using enum ValueType::Kind;
  return type.kind == Bool || type.kind == Int || type.kind == Long || type.kind == Float || type.kind == Double ||
         type.kind == Enum || type.kind == Fp || type.kind == Fp2 || type.kind == Record;
}

Any ValueOf(const Any& self, const Type::FoundField& found) { return found.field->Get(AddressAs(self, *found.owner)); }

bool AreEqual(const Any& a, const Any& b) {
  // Kinds are not converted, so an Int 1 and a Double 1 are unequal.
  if (a.GetKind() != b.GetKind()) return false;
  switch (a.GetKind()) {
    case Any::Kind::Fp: return a.ToFp() == b.ToFp();
    case Any::Kind::Fp2: return a.ToFp2() == b.ToFp2();
    case Any::Kind::Object: return a.ToObject() == b.ToObject();
    // Records need the same type and then equal fields, compared recursively. Static fields belong
    // to the type and cannot differ.
    case Any::Kind::Record: {
      const Type* type = a.ToRecord().type;
      return type == b.ToRecord().type && std::ranges::all_of(type->AllFields(), [&](const Type::FoundField& found) {
               return found.field->isStatic || AreEqual(ValueOf(a, found), ValueOf(b, found));
             });
    }
    // Lists must match in length and order.
    case Any::Kind::List: return std::ranges::equal(a.ToList(), b.ToList(), &AreEqual);
    default: return a.ToString() == b.ToString();
  }
}

}  // namespace

void GameUtility::InitRandom() {
  // Only the low 32 bits of the ticks are kept, so the seed can be negative or 0.
  const auto seed = static_cast<int32_t>(ToTicks(MachineClock::now()));
  engineRandom.seed(static_cast<uint32_t>(seed));
  if (seedBattle) seedBattle(seed != 0 ? seed : 1);  // with 0 every draw would be 0
}

Ptr<GameObject> GameUtility::GetSpecialTarget(SpecialTargetType sType, const std::string& name, bool warning) {
  // Kinds that stand for several objects, from AllPlayers on, get null here; GetSpecialTargets
  // serves those.
  if (sType == SpecialTargetType::None || IsSpecialTargetMoreThanOne(sType) || !findSpecialTargets) return nullptr;
  // The warning does not stop the search.
  if (warning && PvpDefine::IsOnlineMode()) {
    Log(LogLevel::Warning, "Online", Format("联机模式哪些逻辑会进入到这里? {0} {1}", sType, name));
  }
  const std::vector<Ptr<GameObject>> found = findSpecialTargets(sType, name);
  return found.empty() ? nullptr : found.front();
}

std::optional<std::vector<Ptr<GameObject>>> GameUtility::GetSpecialTargets(SpecialTargetType sType,
                                                                           const std::string& name) {
  if (sType == SpecialTargetType::None) return std::nullopt;
  if (!IsSpecialTargetMoreThanOne(sType) || !findSpecialTargets) return std::vector<Ptr<GameObject>>();
  return findSpecialTargets(sType, name);
}

Any GameUtility::SingleRandom(const AnyList& srcList, Delegate<Fp(Any)> getWeight, Delegate<double()> randGen) {
  // Must come first: the pick below falls back to the front of the list, which an empty one does
  // not have.
  if (srcList.empty()) throw ArgumentError("There is nothing to pick from.");
  // The script's generator goes before the battle's. With weights 1 and 3 and a draw of 0.5 the
  // threshold is 2; the sum is 1 after the first item and 4 after the second, so the second is
  // picked.
  const Fp draw = randGen ? PvpDefine::GetFpEditor(static_cast<float>(randGen())) : drawFromBattle ? drawFromBattle() : Fp();
  return SingleRandom(srcList, getWeight, draw);
}

bool GameUtility::CompareProperties(const Any& obj1, const Any& obj2, const Type* type,
                                    const std::vector<std::string>& ignoreList) {
  if (IsNull(obj1) || IsNull(obj2)) return IsNull(obj1) && IsNull(obj2);
  // Without a type there are no fields to walk, and records and enums are values themselves.
  if (type == nullptr || type->kind == Type::Kind::Record || type->kind == Type::Kind::Enum) return AreEqual(obj1, obj2);
  return std::ranges::all_of(type->AllFields(), [&](const Type::FoundField& found) {
    const Field& field = *found.field;
    if (field.isStatic || std::ranges::find(ignoreList, field.name) != ignoreList.end()) return true;
    if (HasValue(*field.type)) return AreEqual(ValueOf(obj1, found), ValueOf(obj2, found));
    if (field.type->kind != ValueType::Kind::List) return true;
    const Any first = ValueOf(obj1, found), second = ValueOf(obj2, found);
    // Elements go through the whole comparison again with the same ignoreList, so an ignored name
    // is ignored at every depth.
    return std::ranges::equal(first.ToList(), second.ToList(), [&](const Any& a, const Any& b) {
      return CompareProperties(a, b, field.type->container->element->Class(), ignoreList);
    });
  });
}

void GameUtility::SetSortingLayer(Ptr<GameObject> object, int32_t sortingLayerID, int32_t orderInLayer) {
  ForEachBelow<Renderer>(object, [&](Renderer& renderer) {
    renderer.sortingLayerID = sortingLayerID;
    renderer.sortingOrder = orderInLayer;
  });
}

void GameUtility::SetSortingLayer(Ptr<GameObject> object, const std::string& sortingLayerName, int32_t orderInLayer) {
  LayerHelper::ESortingLayer layer;
  LayerHelper::Layers::TryParseSortingLayer(sortingLayerName, layer);
  SetSortingLayer(object, layer, orderInLayer);
}

void GameUtility::SetRenderVisible(Ptr<GameObject> object, bool visible) {
  // Only the renderers are switched; the objects themselves stay active.
  ForEachBelow<Renderer>(object, [&](Renderer& renderer) { renderer.SetEnabled(visible); });
}

void GameUtility::SetObjectLayer(Ptr<GameObject> object, LayerHelper::ObjectLayer layer, bool onlyRenderers) {
  const auto put = [&](Component& component) { component.gameObject().layer = static_cast<int>(layer); };
  // Each object has a Transform, so visiting transforms reaches those that draw nothing too.
  if (onlyRenderers) ForEachBelow<Renderer>(object, put);
  else ForEachBelow<Transform>(object, put);
}

void GameUtility::InitLocalPosition(Ptr<Transform> trans, Ptr<Transform> parent) {
  if (!trans) return;
  // The parent comes first, because the local values below are relative to it.
  trans->SetParent(parent);
  trans->SetLocalPosition({});
  trans->SetLocalRotation({});
  trans->SetLocalScale({1, 1, 1});
}

std::string GameUtility::GetMD5(const Bytes& data) {
  std::vector<std::string> pairs;
  // Two digits for each of the 16 bytes and 15 dashes make 47 characters.
  for (const uint8_t byte : Digest(data)) pairs.push_back(Format("{0:X2}", byte));
  return Join(pairs, "-");
}

std::string GameUtility::GetMD5(const std::string& text) { return ToHex(Digest(AsBytes(text))); }

float GameUtility::GetPressPressure(int32_t touchId) {
  const auto& touches = Plexin::Touches::touches();
  // A negative id turns into a huge index, fails the range test and gives 1.
  const auto index = static_cast<size_t>(touchId);
  return index < touches.size() ? touches[index].pressure : 1;
}

}  // namespace zarn
