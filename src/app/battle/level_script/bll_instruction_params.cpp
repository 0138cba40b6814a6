/*
 * Turns the texts that a script line holds for its parameters into numbers, names, players,
 * positions and map elements. The typed getters all fetch through GetParamObject, directly or by
 * way of GetParamString or GetParamNames, so its check of the key applies to them too. Players,
 * positions and map elements are left to BLLInstruction_GetVarUtil, which gets the line along to
 * reach its variables and its stage.
 */
#include "app/battle/level_script/bll_instruction.h"
#include "app/battle/level_script/get_var_util.h"
#include "app/battle/level_script/instruction_kinds.h"
#include "app/battle/map/map_element.h"
#include "engine/core/text.h"

namespace zarn {
namespace {

// The default is for a missing value, not for a malformed one: a text that doesn't parse is an
// error that names the key.
template <class N, class Parse> N Number(const BLLInstruction& line, const std::string& key, N nullReturn, Parse parse) {
  const Any value = line.GetParamObject(key);
  if (value.IsNone()) return nullReturn;
  const std::string text = value.ToString();
  if (const std::optional<N> number = parse(text)) return *number;
  throw FormatError(key + " is no number: " + text);
}

}  // namespace

Any BLLInstruction::GetParamObject(const std::string& key) const {
  // A key that the kind doesn't list throws even when the line holds no such parameter. A kind
  // without a row isn't checked.
  const InstructionKinds::Row* row = InstructionKinds::All().Find(FuncType);
  if (row != nullptr && !row->takesAll && row->Find(key) == nullptr) throw ArgumentError("it takes no parameter " + key);
  const std::optional<std::string> text = ParamSet.Get(key);
  if (!text) return {};
  const Ptr<BLLVarTable> table = text->starts_with('$') && Parent ? Parent->GetVarTable() : nullptr;
  const Any value = table ? table->Get(key) : Any();
  // Without a value the text itself is the answer, a leading "$" included.
  return value.IsNone() ? Any(*text) : value;
}

std::string BLLInstruction::GetParamString(const std::string& key) const { return GetParamObject(key).ToString(); }
int32_t BLLInstruction::GetParamInt(const std::string& key, int32_t nullReturn) const {
  return Number(*this, key, nullReturn, [](const std::string& text) { return ParseInt(text); });
}
float BLLInstruction::GetParamFloat(const std::string& key, float nullReturn) const {
  return Number(*this, key, nullReturn, [](const std::string& text) { return ParseFloat(text); });
}
Fp BLLInstruction::GetParamFp(const std::string& key, Fp nullReturn) const {
  const Any value = GetParamObject(key);
  if (value.IsNone()) return nullReturn;
  // An Fp goes through as it is; other kinds are converted from their text.
  return value.GetKind() == Any::Kind::Fp ? value.ToFp() : Fp::Convert(value.ToString());
}

List<std::string> BLLInstruction::GetParamNames(const std::string& key, bool withEmptyOnes) const {
  const std::string text = GetParamString(key);
  // No text means no names, also with withEmptyOnes. "a,,b" gives three names with it and two
  // without.
  if (text.empty()) return {};
  const auto pieces = Split(text, ",", withEmptyOnes ? EmptyPieces::Keep : EmptyPieces::Drop);
  return {pieces.begin(), pieces.end()};
}

List<Ptr<ActorBase>> BLLInstruction::GetParamPlayers(const std::string& key) {
  return BLLInstruction_GetVarUtil::GetPlayersByParam(GetParamString(key), this);
}
Fp2 BLLInstruction::GetParamPos(const std::string& key) {
  return BLLInstruction_GetVarUtil::GetPosByPosParam(GetParamString(key), this);
}
Ptr<MapElement> BLLInstruction::GetParamElement(const std::string& key) {
  return BLLInstruction_GetVarUtil::GetMapElementByNameParam(GetParamString(key), this);
}
List<Ptr<MapElement>> BLLInstruction::GetParamElements(const std::string& key) {
  List<Ptr<MapElement>> all;
  for (const std::string& name : GetParamNames(key)) {
    const auto found = BLLInstruction_GetVarUtil::GetMapElementsByNameParam(name, this);
    // Nothing removes duplicates: an element found under two of the names is in the result twice.
    all.insert(all.end(), found.begin(), found.end());
  }
  return all;
}

}  // namespace zarn
