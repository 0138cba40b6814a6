#pragma once

#include <filesystem>
#include <map>
#include <set>
#include <string>
#include <string_view>
#include <tuple>
#include <vector>

#include "engine/core/data_reader.h"
#include "pack/content_packer.h"

namespace zarn {

class BLLInstruction;

// Finds names in battle data that nothing answers to: buffs, bullets, monsters with their actions and behaviour trees,
// sounds, scripts, functions, triggers, regions, kinds of buff effects and of lines in level scripts, and their parameters.
// It looks at the tables and at everything that is read while it lives; lists in the source tell which fields name what.
class BattleNames {
 public:
  explicit BattleNames(const std::filesystem::path& content);
  ~BattleNames();
  BattleNames(const BattleNames&) = delete;
  BattleNames& operator=(const BattleNames&) = delete;

  std::vector<ContentPacker::Mistake> FindMistakes() const;

 private:
  enum class Kind {
    Buff,
    Bullet,
    Monster,
    MonsterCate,
    ActionGroup,
    BehaviourTree,
    Skeleton,
    Animation,
    Action,
    ActionOfAnybody,
    Trigger,
    List,
    Region,
    Cue,
    Script,
    ActorFunction,
    BuffFunction,
    TriggerFunction
  };
  struct Reference;
  static const Reference definitions[], uses[];
  struct TableReference {
    std::string_view table, field;
    Kind kind;
    size_t part = 0;  // of a text with commas
  };
  static const TableReference tableUses[];

  void KnowScripts(const std::filesystem::path& folder);
  void KnowFiles(Kind kind, const std::filesystem::path& folder);
  void ReadTable(const std::filesystem::path& name, const std::filesystem::path& file);
  static bool IsNone(Kind kind, std::string_view name);
  void UseInTable(const std::string& file, const TableReference& reference, const Json& value);
  void Look(const std::string& asset, const Type& type, const Json& data);
  void LookAtAnimations(const std::string& asset, const Json& group);
  void LookAtEffect(const std::string& asset, const Json& effect);
  void LookAtObject(const std::string& asset, const Json& object);
  bool HasRegion(const std::string& asset, const std::string& name) const;
  void LookAtLines(const std::string& asset, const Json& texts);
  void LookAtLine(const std::string& asset, const Json& where, const BLLInstruction& line);
  void Use(const std::string& asset, Kind kind, const Json& name);
  void Report(const std::string& asset, const Json& where, const std::string& text);

  std::string scripts;  // the text of all
  std::set<std::tuple<Kind, std::string, std::string>> known;  // with the asset, for what is only known there
  std::multimap<std::string, std::string> templates;           // of an asset: those that its objects begin as
  std::set<std::tuple<std::string, int, Kind, std::string>> used;  // by asset and line
  std::set<std::tuple<std::string, int, std::string, std::string>>
      animated;  // by asset and line: the skeleton and its animation
  std::set<std::tuple<std::string, int, std::string>> otherMistakes;
};

}  // namespace zarn
