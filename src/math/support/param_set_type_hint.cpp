/*
 * Builds and searches the descriptions of parameters that editing tools work with. The two Add
 * methods parse the selections into a ParamSetForSerialize, with the shown names as keys and the
 * stored values as values, and hand back the hint itself so that calls can be chained.
 */
#include "math/support/param_set_type_hint.h"

#include <algorithm>

#include "engine/core/type.h"

namespace zarn::GamePlay {

std::vector<std::string> ParamSetTypeHint::ParamSetKVDesc::SelNames_Cached() const {
  std::vector<std::string> names;
  for (const auto& [name, value] : fps.ParamList) names.push_back(name);
  return names;
}

std::vector<std::string> ParamSetTypeHint::ParamSetKVDesc::SelValues_Cached() const {
  std::vector<std::string> values;
  for (const auto& [name, value] : fps.ParamList) values.push_back(value);
  return values;
}

// With "Low=1;High=2", "2" gives "High" and "7" comes back as it is. When two names share a value,
// the first one wins.
std::string ParamSetTypeHint::ParamSetKVDesc::TryTranslateValue(const std::string& valueOri) const {
  const auto found = std::ranges::find(fps.ParamList, valueOri, &ParamSetForSerialize::KVPair::Value);
  return found == fps.ParamList.end() ? valueOri : found->Key;
}

ParamSetTypeHint& ParamSetTypeHint::AddRequiredParam(std::string key, std::string desc, DataType dataTp,
                                                     std::string defaultValue, std::string recommand,
                                                     const std::string& selections, const Type* tpFilt) {
  RequierParams.push_back({std::move(key), std::move(desc), dataTp, std::move(defaultValue), std::move(recommand),
                           ParamSetForSerialize(selections), tpFilt});
  return *this;
}

ParamSetTypeHint& ParamSetTypeHint::AddOptionalParam(std::string key, std::string desc, DataType dataTp,
                                                     std::string defaultValue, std::string recommand,
                                                     const std::string& selections, const Type* tpFilt) {
  OptionalParams.push_back({std::move(key), std::move(desc), dataTp, std::move(defaultValue), std::move(recommand),
                            ParamSetForSerialize(selections), tpFilt});
  return *this;
}

// The required one is found first if both lists have the key. The pointer goes into a vector, so a
// later Add call can leave it dangling.
const ParamSetTypeHint::ParamSetKVDesc* ParamSetTypeHint::Find(std::string_view key) const {
  for (const auto* list : {&RequierParams, &OptionalParams}) {
    const auto found = std::ranges::find(*list, key, &ParamSetKVDesc::Key);
    if (found != list->end()) return &*found;
  }
  return nullptr;
}

std::string ParamSetTypeHint::RecommandEnumNames(const Type* enumTp) {
  if (enumTp == nullptr) return {};
  std::vector<Enumerator> sorted(enumTp->enumerators.begin(), enumTp->enumerators.end());
  // Stable, so names that share a value keep the order they have in the type.
  std::ranges::stable_sort(sorted, {}, &Enumerator::value);
  std::string selections;
  // The name stands on both sides, so what gets stored is the name and not the number: A=0 and B=1
  // give "A=A;B=B;". Parsing drops the empty piece after the last semicolon.
  for (const Enumerator& member : sorted) ((selections += member.name) += "=") += std::string(member.name) + ";";
  return selections;
}

}  // namespace zarn::GamePlay
