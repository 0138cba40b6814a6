/*
 * Answers questions about sounds by name or number, and decides which language variant of each cue
 * sheet counts. Cues are looked up in two maps that IndexCues builds from the variants in use, so
 * a change to a sheet's language must be followed by a new index, as in Load and
 * SetCueSheetLanguage. The other lists are searched from the front, where the first match wins.
 */
#include "engine/audio/audio_collection.h"

#include <algorithm>

namespace zarn::Moxa::Sonavox {
namespace {

// The element of that name, or null.
template <class L> auto FindNamed(L& list, const std::string& name) {
  const auto found = std::ranges::find(list, name, &std::remove_cvref_t<decltype(list[0])>::Name);
  return found == list.end() ? nullptr : &*found;
}

}  // namespace

void AudioCollection::OnLoaded() { IndexCues(); }

void AudioCollection::Load(const std::string& language, const OrderedMap<std::string, std::string>& languageOfCategory) {
  for (CueSheetInfo& sheet : CueSheets) sheet.Language = language;
  // This comes after the general language so that it can override it. A sheet that is listed in
  // several of these categories keeps the language of the last one in the map's order.
  for (const auto& [category, own] : languageOfCategory) {
    for (const std::string& name : SetCategoryLanguage(category, own)) {
      if (CueSheetInfo* sheet = FindNamed(CueSheets, name)) sheet->Language = own;
    }
  }
  IndexCues();
}

// Cues differ between languages in their length only; the variant in use counts.
void AudioCollection::IndexCues() {
  cues.clear();
  names.clear();
  for (const CueSheetInfo& sheet : CueSheets) {
    const CueSheetVariant* variant = VariantOf(sheet);
    if (variant == nullptr) continue;
    for (const CueInfo& cue : variant->Cues) {
      // When two sheets have a cue of the same name, the later sheet replaces the earlier one.
      cues[cue.Name] = cue;
      names[cue.Num] = cue.Name;
    }
  }
  // Virtual cues get a number but no entry in `cues`, which is why FindCue returns null for them.
  // Coming last, they win a number that a real cue has too.
  for (const VirtualCue& cue : VirtualCues) names[cue.Num] = cue.Name;
}

const CueInfo* AudioCollection::FindCue(const std::string& cue) const {
  const auto found = cues.find(cue);
  return found == cues.end() ? nullptr : &found->second;
}

std::string AudioCollection::GetCueSheet(const std::string& cue) const {
  const CueInfo* info = FindCue(cue);
  return info != nullptr ? info->CueSheet : "";
}

int AudioCollection::GetCueId(const std::string& cue) const {
  const CueInfo* info = FindCue(cue);
  return info != nullptr ? info->Id : -1;
}

int AudioCollection::GetCueNum(const std::string& cue) const {
  if (const CueInfo* info = FindCue(cue)) return info->Num;
  const VirtualCue* silent = FindNamed(VirtualCues, cue);
  return silent != nullptr ? silent->Num : 0;
}

std::string AudioCollection::GetCue(int num) const {
  const auto found = names.find(num);
  return found == names.end() ? "" : found->second;
}

float AudioCollection::GetCueDuration(const std::string& cue) const {
  if (const CueInfo* info = FindCue(cue)) return info->Duration;
  return IsVirtual(cue) ? 0.0f : -1.0f;
}

bool AudioCollection::IsVirtual(const std::string& cue) const { return FindNamed(VirtualCues, cue) != nullptr; }

bool AudioCollection::StopsBgm(const std::string& funcCue) const {
  const FuncCue* found = FindNamed(FuncCues, funcCue);
  return found != nullptr && found->StopBgm;
}

int AudioCollection::GetBlockId(const std::string& block) const { return Blocks.IndexOf(block); }

// The id counts in the list of the whole collection, while the cue only lists names. With Blocks
// of a, b and c, id 2 means c, and it is returned only if the cue lists c as well.
std::string AudioCollection::GetBlock(int cueNum, int blockId) const {
  const CueInfo* cue = FindCue(GetCue(cueNum));
  if (cue == nullptr || blockId < 0 || blockId >= Blocks.Count()) return "";
  const std::string& block = Blocks[static_cast<size_t>(blockId)];
  return cue->Blocks.Contains(block) ? block : "";
}

int AudioCollection::GetAisacId(const std::string& aisac) const {
  const AisacInfo* found = FindNamed(Aisacs, aisac);
  return found != nullptr ? found->Id : -1;
}

std::string AudioCollection::GetAisac(int id) const {
  const auto found = std::ranges::find(Aisacs, id, &AisacInfo::Id);
  return found == Aisacs.end() ? "" : found->Name;
}

std::string AudioCollection::GetSelector(const std::string& label) const {
  for (const SelectorInfo& selector : Selectors) {
    if (selector.Labels.Contains(label)) return selector.Name;
  }
  return "";
}

// Null only for a sheet without variants. The result points into the sheet's own list, so it holds
// no longer than that list stays unchanged.
const CueSheetVariant* AudioCollection::VariantOf(const CueSheetInfo& sheet) const {
  for (const std::string& language : {sheet.Language, std::string(defaultLanguage)}) {
    const auto found = std::ranges::find(sheet.Variants, language, &CueSheetVariant::Language);
    if (found != sheet.Variants.end()) return &*found;
  }
  return sheet.Variants.empty() ? nullptr : &sheet.Variants[0];
}

const CueSheetVariant* AudioCollection::FindVariant(const std::string& cueSheet) const {
  const CueSheetInfo* sheet = FindNamed(CueSheets, cueSheet);
  return sheet != nullptr ? VariantOf(*sheet) : nullptr;
}

// Changes the category alone. The caller has to pass the language on to the returned sheets, as
// Load does.
List<std::string> AudioCollection::SetCategoryLanguage(const std::string& category, const std::string& language) {
  CategoryInfo* found = FindNamed(Categories, category);
  if (found == nullptr) return {};
  found->Language = language;
  return found->CueSheets;
}

void AudioCollection::SetCueSheetLanguage(const std::string& cueSheet, const std::string& language) {
  CueSheetInfo* sheet = FindNamed(CueSheets, cueSheet);
  // An unchanged language returns early, which saves building the whole index again.
  if (sheet == nullptr || sheet->Language == language) return;
  sheet->Language = language;
  IndexCues();
}

}  // namespace zarn::Moxa::Sonavox
