/*
 * Splits texts such as "hp=5;name=fox" into pairs and keeps them as plain texts in a list, which a
 * linear search goes through by key. Parsing and merging both write through Set, which overwrites
 * a known key in its old place and appends a new one. The numeric getters start from Get and give
 * the caller's default when no number comes out.
 */
#include "math/support/param_set_for_serialize.h"

#include <algorithm>

#include "engine/core/log.h"
#include "engine/core/number.h"
#include "engine/core/text.h"
#include "math/support/param_set.h"

namespace zarn::GamePlay {

void ForEachParam(std::string_view text, std::string_view separators,
                  const std::function<void(std::string_view key, std::string_view value)>& take) {
  for (const std::string_view piece : SplitAny(text, separators, EmptyPieces::Drop)) {
    const size_t sign = piece.find('=');
    // The first '=' parts the two, so "a=b=c" gives "a" and "b=c", and "a=" gives an empty value.
    // "=5" has no key and is skipped.
    if (sign != std::string_view::npos && sign > 0) take(piece.substr(0, sign), piece.substr(sign + 1));
  }
}

// For "(1,234.5)" the brackets go first, then the comma, and 1234.5 comes back as -1234.5. A bare
// "()" is too short to count as negative.
std::optional<float> ParseLooseFloat(std::string_view text) {
  text = Trim(text);
  const bool isNegative = text.size() > 2 && text.front() == '(' && text.back() == ')';
  if (isNegative) text = text.substr(1, text.size() - 2);
  const std::optional<float> number = ParseFloat(Replace(text, ",", ""));
  return number && isNegative ? -*number : number;
}

Fp ConvertToFp(std::string_view text) {
  // A lone "f" keeps its letter, so Convert gets to see it rather than an empty text.
  const bool hasSuffix = text.size() > 1 && (text.back() == 'f' || text.back() == 'F');
  return Fp::Convert(text.substr(0, text.size() - hasSuffix));
}

void ParamSetForSerialize::FromString(std::string_view text) { ParseWSeperator(text, ParamSet::defaultSeparators); }

void ParamSetForSerialize::ParseWSeperator(std::string_view text, std::string_view separators) {
  ForEachParam(text, separators, [&](std::string_view key, std::string_view value) { Set(key, value); });
}

int32_t ParamSetForSerialize::FindIndexByKey(std::string_view key) const {
  const auto found = std::ranges::find(ParamList, key, &KVPair::Key);
  return found == ParamList.end() ? -1 : static_cast<int32_t>(found - ParamList.begin());
}

void ParamSetForSerialize::Set(std::string_view key, std::string_view v) {
  const int32_t index = FindIndexByKey(key);
  if (index >= 0) ParamList[static_cast<size_t>(index)].Value = v;
  else ParamList.push_back({std::string(key), std::string(v)});
}

void ParamSetForSerialize::MergeFrom(const ParamSetForSerialize& source) {
  // Goes over a copy, so that Set doesn't write to the list being read, even when source is this
  // very set.
  for (const auto& [key, value] : std::vector(source.ParamList)) Set(key, value);
}

std::string ParamSetForSerialize::ToString() const {
  std::vector<std::string> pairs;
  for (const auto& [key, value] : ParamList) pairs.push_back(key + "=" + value);
  return Join(pairs, ";");
}

std::optional<std::string> ParamSetForSerialize::Get(std::string_view key) const {
  const int32_t index = FindIndexByKey(key);
  if (index < 0) return std::nullopt;
  return ParamList[static_cast<size_t>(index)].Value;
}

int32_t ParamSetForSerialize::GetI(std::string_view key, int32_t nullReturn) const {
  return ParseInt(Get(key).value_or("")).value_or(nullReturn);
}

float ParamSetForSerialize::GetF(std::string_view key, float nullReturn) const {
  return ParseLooseFloat(Get(key).value_or("")).value_or(nullReturn);
}

Fp ParamSetForSerialize::GetFp(std::string_view key, Fp nullReturn) const {
  const std::string text = Get(key).value_or("");
  // A missing or empty value is no error and isn't logged; a text that Convert throws on is.
  if (text.empty()) return nullReturn;
  try {
    return Fp::Convert(text);
  } catch (const std::exception& error) {
    Log(LogLevel::Error, "ParamSet", error.what());
    return nullReturn;
  }
}

}  // namespace zarn::GamePlay
