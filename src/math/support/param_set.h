#pragma once

#include <bit>
#include <concepts>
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
  enum class ValueType : uint32_t { None = 0, Bool = 1, Int = 2, Double = 3, Fp2 = 4, Fp = 5 };

  // A value of one of these kinds. What the kind doesn't use of the words is 0, so equal values have equal words.
  struct Union {
    uint64_t _raw0 = 0, _raw1 = 0;
    ParamSet::ValueType Type = ParamSet::ValueType::None;

    Union() = default;
    explicit Union(std::same_as<bool> auto value) : _raw0(value), Type(ParamSet::ValueType::Bool) {}
    explicit Union(int32_t value) : _raw0(static_cast<uint32_t>(value)), Type(ParamSet::ValueType::Int) {}
    explicit Union(double value) : _raw0(std::bit_cast<uint64_t>(value)), Type(ParamSet::ValueType::Double) {}
    explicit Union(zarn::Fp value) : _raw0(static_cast<uint64_t>(value.value)), Type(ParamSet::ValueType::Fp) {}
    explicit Union(zarn::Fp2 value)
        : _raw0(static_cast<uint64_t>(value.x.value)),
          _raw1(static_cast<uint64_t>(value.y.value)),
          Type(ParamSet::ValueType::Fp2) {}

    PROPERTY bool Bool() const { return static_cast<uint8_t>(_raw0) != 0; }
    PROPERTY int32_t Int() const { return static_cast<int32_t>(_raw0); }
    PROPERTY double Double() const { return std::bit_cast<double>(_raw0); }
    PROPERTY zarn::Fp Fp() const { return zarn::Fp::RawFp(static_cast<int64_t>(_raw0)); }
    PROPERTY zarn::Fp2 Fp2() const { return {Fp(), zarn::Fp::RawFp(static_cast<int64_t>(_raw1))}; }
    Any Box() const;
    std::string ToString() const;
    bool Equals(const Union& other) const { return *this == other; }
    int32_t GetHashCode() const;
    friend bool operator==(const Union&, const Union&) = default;
  };

  struct KVPair {
    std::string Key;
    Any Value;

    PROPERTY Any ObjectVal() const;  // a text or another object; none for a number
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
  void Set(std::string_view key, const Union& value) { Set(key, value.Box()); }
  void Set(const KVPair& pair) { Set(pair.Key, pair.Value); }
  HIDDEN void Set(std::string_view key, std::same_as<Json> auto value) { SetJson(key, value); }

  // All of them give the default for a key that is missing, and for a value that they can't convert.
  Any Get(std::string_view key) const;
  Union GetUnion(std::string_view key) const;  // of kind None for texts and other objects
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
