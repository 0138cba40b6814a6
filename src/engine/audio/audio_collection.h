#pragma once

#include <string>
#include <unordered_map>

#include "engine/assets/basic_assets.h"
#include "engine/core/list.h"
#include "engine/core/ordered_map.h"

namespace zarn::Moxa::Sonavox {

// A cue as the rest of the game knows it.
struct CueInfo {
  std::string Name;
  float Duration = 0;  // in seconds; negative: without end
  int Id = 0;          // in its sheet
  int Num = 0;         // for scripts
  List<std::string> Blocks;
  std::string CueSheet;
  int Priority = -1;      // negative: none
  bool PreFirst = false;  // of two with the same priority the first one wins
};

struct CueSheetVariant {
  std::string Language = "common";
  std::string SheetFile, WaveFile;
  List<CueInfo> Cues;
};

struct CueSheetInfo {
  std::string Name;
  int Id = 0;
  std::string Language = "common";  // in use
  List<CueSheetVariant> Variants;
};

struct VirtualCue {  // a name without a sound
  std::string Name;
  int Num = 0;
};

struct CategoryInfo {
  std::string Name;
  std::string Language = "common";
  List<std::string> CueSheets;  // whose language follows that of the category
};

struct SelectorInfo {
  std::string Name;
  List<std::string> Labels;
};

struct AisacInfo {
  std::string Name;
  int Id = 0;
};

struct FuncCue {
  std::string Name;
  bool StopBgm = false;
};

// Every sound of the game by name. The packer writes it from the sheets, so that both agree.
class AudioCollection : public DataAsset {
 public:
  static constexpr const char* defaultLanguage = "common";

  List<CueSheetInfo> CueSheets;
  List<VirtualCue> VirtualCues;
  List<CategoryInfo> Categories;
  List<SelectorInfo> Selectors;
  List<AisacInfo> Aisacs;
  List<FuncCue> FuncCues;
  List<std::string> Blocks;  // the id of a block is its place

  // Chooses the language of every sheet: that of its category, or else the given one.
  void Load(const std::string& language, const OrderedMap<std::string, std::string>& languageOfCategory);

  std::string GetCueSheet(const std::string& cue) const;         // empty when the cue is unknown
  HIDDEN const CueInfo* FindCue(const std::string& cue) const;   // null when it is unknown or has no sound
  int GetCueId(const std::string& cue) const;                    // in its sheet; -1: no sound
  int GetCueNum(const std::string& cue) const;                   // 0 when it is unknown
  std::string GetCue(int num) const;
  float GetCueDuration(const std::string& cue) const;            // 0 without a sound, -1 when it is unknown
  bool IsVirtual(const std::string& cue) const;
  bool StopsBgm(const std::string& funcCue) const;

  int GetBlockId(const std::string& block) const;                // -1 when it is unknown
  std::string GetBlock(int cueNum, int blockId) const;           // empty when the cue has no such block
  int GetAisacId(const std::string& aisac) const;                // -1 when it is unknown
  std::string GetAisac(int id) const;
  std::string GetSelector(const std::string& label) const;

  // That of the sheet's language, or else the common one, or the first.
  HIDDEN const CueSheetVariant* FindVariant(const std::string& cueSheet) const;
  List<std::string> SetCategoryLanguage(const std::string& category, const std::string& language);  // its sheets
  void SetCueSheetLanguage(const std::string& cueSheet, const std::string& language);

  HIDDEN void OnLoaded() override;

 private:
  const CueSheetVariant* VariantOf(const CueSheetInfo& sheet) const;
  void IndexCues();

  std::unordered_map<std::string, CueInfo> cues;
  std::unordered_map<int, std::string> names;  // by number
};

}  // namespace zarn::Moxa::Sonavox
