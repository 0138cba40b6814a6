#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/marks.h"
#include "fixed/fp.h"

namespace zarn::GamePlay {

// The parameters in authored data: all are texts, read anew each time.
class ParamSetForSerialize {
 public:
  struct KVPair {
    std::string Key, Value;
  };

  std::vector<KVPair> ParamList;
  std::string ParamHintTypeInEditor;  // what the editing tools show for this set

  ParamSetForSerialize() = default;
  explicit ParamSetForSerialize(std::string_view parse) { FromString(parse); }

  void FromString(std::string_view text);
  void ParseWSeperator(std::string_view text, std::string_view separators);
  void Set(std::string_view key, std::string_view v);
  void MergeFrom(const ParamSetForSerialize& source);
  ParamSetForSerialize Clone() const { return *this; }
  void Clear() { ParamList.clear(); }
  std::string ToString() const;
  int32_t FindIndexByKey(std::string_view key) const;

  std::optional<std::string> Get(std::string_view key) const;
  int32_t GetI(std::string_view key, int32_t nullReturn = 0) const;
  float GetF(std::string_view key, float nullReturn = 0) const;
  Fp GetFp(std::string_view key, Fp nullReturn = {}) const;
};

// Shows each "key=value" of a text.
void ForEachParam(std::string_view text, std::string_view separators,
                  const std::function<void(std::string_view key, std::string_view value)>& take);
// Also takes "1,234.5" and "(5)", which is negative.
std::optional<float> ParseLooseFloat(std::string_view text);
// "1.5" and "1.5F"; throws for other texts.
Fp ConvertToFp(std::string_view text);

}  // namespace zarn::GamePlay
