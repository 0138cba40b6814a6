#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/core/any.h"
#include "engine/core/marks.h"
#include "engine/core/type.h"

namespace zarn {
namespace GamePlay {

class ParamSetForSerialize;

// Parameters by name: of actions, buffs, triggers, scripts. As a text: "hp=5;name=fox", or a line for each.
//
// A text is read when somebody asks for a number, and that number then takes its place. So the first to ask
// decides on the kind, and whoever asks for another one converts from that. Values are bool, int, double, Fp or
// Fp2, a text, or any other object.
class ParamSet : public Object {
 public:
  struct KVPair {
    std::string Key;
    Any Value;

    std::string ToString() const;
  };

  std::vector<KVPair> ParamList;  // in the order in which they were added, each key once
  bool AutoUpdateValueTypes = true;

  ParamSet() = default;
  explicit ParamSet(std::string_view parse) { FromString(parse); }

  // Adds what stands in the text. Blanks belong to keys and values; what has no key is left out.
  void FromString(std::string_view text) { ParseWSeperator(text, defaultSeparators); }
  void ParseWSeperator(std::string_view text, std::string_view separators);
  void CopyFromObject(const Any& source);         // a text or another set; nothing for all others
  static Ref<ParamSet> FromObject(const Any& source);  // that very set, or one made from the text; else null
  void Clear() { ParamList.clear(); }
  void MergeFrom(Ptr<ParamSet> source);
  HIDDEN void MergeFrom(const ParamSetForSerialize& source);
  Ref<ParamSet> Clone() const;
  std::string ToString() const;
  int32_t FindIndexByKey(std::string_view key) const;  // -1 when there is none

  // A float is taken, but reported: what battles reckon with should be an Fp.
  void Set(std::string_view key, Any value);
  void SetObj(std::string_view key, const Any& value) { Set(key, value); }
  HIDDEN void Set(std::string_view key, std::same_as<Json> auto value) { SetJson(key, value); }

  // All of them give the default for a key that is missing, and for a value that they can't convert.
  Any Get(std::string_view key) const;
  int32_t GetI(std::string_view key, int32_t nullReturn = 0);
  float GetF(std::string_view key, float nullReturn = 0);
  Fp GetFp(std::string_view key, Fp nullReturn = {});
  Fp2 GetFp2(std::string_view key) const;  // only of what is one
  std::string GetS(std::string_view key, const std::string& nullReturn = {});
  // By name, several names, or number. ArgumentError for a text that is none of these.
  int32_t GetEnum(std::string_view key, const Type* tEnum, int32_t defaultV);
  template <class E> HIDDEN E GetEnum(std::string_view key, E defaultV) {
    return static_cast<E>(GetEnum(key, &TypeOf<E>(), static_cast<int32_t>(defaultV)));
  }

  HIDDEN static constexpr std::string_view defaultSeparators = ";\n\r";

 private:
  void SetJson(std::string_view key, const Json& value);
  Any* Find(std::string_view key);
  template <class T> T Store(Any& entry, T value) const;
};

}  // namespace GamePlay
using GamePlay::ParamSet;
}  // namespace zarn
