/*
 * Collects the names that content of battles defines and uses, and tells which uses nothing
 * answers to. The constructor gathers names from folders, tables, scripts, cues and registered
 * functions, then hooks Look into DataWatch, which adds names as assets are read. FindMistakes
 * compares both sides at the end. It has to wait until the assets have been read, since a name may
 * be used before the asset that defines it comes along. Actions are known by the asset that has
 * them, animations of skeletons by their skeleton.
 */
#include "pack/battle_names.h"

#include <algorithm>

#include "app/battle/actor/actor_define.h"
#include "app/battle/actor/actor_resource_manager.h"
#include "app/battle/buff/buff_kinds.h"
#include "app/battle/buff/buff_script_mgr.h"
#include "app/battle/core/battle_define.h"
#include "app/battle/enums/player.h"
#include "app/battle/player/trigger/player_trigger_script_mgr.h"
#include "app/battle/scripts/actor_js_base.h"
#include "app/level/instructions/level_instructions.h"
#include "app/scripts/fill_scripts.h"
#include "app/scripts/runtime/script_kind.h"
#include "engine/core/data_watch.h"
#include "engine/core/text.h"
#include "pack/content_files.h"

namespace zarn {

// Says that a field of a type holds names of one kind. Types that derive from the named one count
// too, since Look asks with Is.
struct BattleNames::Reference {
  const char *type, *field;
  Kind kind;
};

const BattleNames::Reference BattleNames::definitions[] = {
    {"BuffConfig", "Idx", Kind::Buff},
    {"GameActionLogic", "Name", Kind::Action},
};

// Lists of names count too.
const BattleNames::Reference BattleNames::uses[] = {
    {"BuffAddConfigFp", "Idx", Kind::Buff},
    {"BuffAddConfig", "Idx", Kind::Buff},
    {"BuffAddConfigForVictim", "Idx", Kind::Buff},
    {"ActionRemoveBuff", "BuffName", Kind::Buff},
    {"ActionGrabStart", "AttackerBuff", Kind::Buff},
    {"ActionGrabStart", "TargetBuff", Kind::Buff},
    {"AddRoleData", "RoleId", Kind::Bullet},
    {"SpawnRegionMonsterItem", "MonsterID", Kind::Monster},
    {"JsInjector", "m_jsPath", Kind::Script},
    {"SpawnRegionMonsterItem", "AI", Kind::BehaviourTree},
    {"SonavoxAudio", "Cue", Kind::Cue},
    {"AudioDataBase", "CueName", Kind::Cue},
    {"TLAudioBehaviour", "CueName", Kind::Cue},
    {"DieEffectConfig", "Cue", Kind::Cue},
    {"UIWindowConfig", "OpenSE", Kind::Cue},
    {"UIWindowConfig", "CloseSE", Kind::Cue},
    {"SpawnRegionByPoolAndScore", "RandCates", Kind::MonsterCate},
    {"DMMonsterData", "MonsterID", Kind::Monster},
    {"DMMonsterData", "AI", Kind::BehaviourTree},
    {"GamePlay.AINodes.Action", "NextAction", Kind::ActionOfAnybody},
    {"GamePlay.AINodes.TeleportAction", "NextAction", Kind::ActionOfAnybody},
    {"GamePlay.AINodes.AIChangeAI", "newAIName", Kind::BehaviourTree},
    {"ActionLogicGroup", "SkeletonDataAssetRefList", Kind::Skeleton},
    {"GameActionLogic", "NextAction", Kind::Action},
    {"GameActionLogic", "DropAction", Kind::Action},
    {"GameActionLogic", "DropEndAction", Kind::Action},
    {"GameActionLogic", "DropEndHighAction", Kind::Action},
    {"GameActionLogic", "OnGroundAction", Kind::Action},
    {"GameActionLogic", "BeginFallAction", Kind::Action},
    {"GameActionLogic", "DeadAction", Kind::Action},
    {"ActionSwitchTo", "NewActionEx", Kind::Action},
    {"ActionInstructionMatch", "FailedAction", Kind::Action},
    {"AddRoleData", "StartActionEx", Kind::ActionOfAnybody},
    {"VictimData", "Action", Kind::ActionOfAnybody},
    {"VictimData", "RandomActions", Kind::ActionOfAnybody},
    {"ActionGrabControlFrame", "TargetAction", Kind::ActionOfAnybody},
    {"ActionScriptCall", "Function", Kind::ActorFunction},
    {"BuffLogicConf", "ScriptCall", Kind::BuffFunction},
};

// Fields of tables. Buffs stand in texts of several parts: "id,duration,strength".
const BattleNames::TableReference BattleNames::tableUses[] = {
    {"ActionInstructionMatchConfig", "scripts", Kind::ActorFunction},
    {"ActionInstructionMatchConfig", "success_action", Kind::ActionOfAnybody},
    {"BulletConfig", "logicRes", Kind::ActionGroup},
    {"BulletConfig", "startAction", Kind::ActionOfAnybody},
    {"HeroConfig", "aiRes", Kind::BehaviourTree},
    {"HeroConfig", "logicRes", Kind::ActionGroup},
    {"MonsterConfig", "aiRes", Kind::BehaviourTree},
    {"MonsterConfig", "bornAction", Kind::ActionOfAnybody},
    {"MonsterConfig", "buffList", Kind::Buff},
    {"MonsterConfig", "logicRes", Kind::ActionGroup},
    {"MonsterInBossRushConfig", "aiRes", Kind::BehaviourTree},
    {"MonsterInBossRushConfig", "bornAction", Kind::ActionOfAnybody},
    {"MonsterInBossRushConfig", "buffList", Kind::Buff},
    {"MonsterInBossRushConfig", "monster_id", Kind::Monster},
    {"MonsterInExploreConfig", "aiRes", Kind::BehaviourTree},
    {"MonsterInExploreConfig", "bornAction", Kind::ActionOfAnybody},
    {"MonsterInExploreConfig", "buffList", Kind::Buff},
    {"MonsterInExploreConfig", "monster_id", Kind::Monster},
    {"MonsterInStageConfig", "aiRes", Kind::BehaviourTree},
    {"MonsterInStageConfig", "bornAction", Kind::ActionOfAnybody},
    {"MonsterInStageConfig", "buffList", Kind::Buff},
    {"MonsterInStageConfig", "monster_id", Kind::Monster},
    {"PlayerBattleTriggerDetail", "OPBuff", Kind::Buff, 1},
    {"PlayerBattleTriggerDetail", "OPFunc", Kind::TriggerFunction},
    {"SkillActivate", "action", Kind::ActionOfAnybody},
    {"SkillActivate", "buffList", Kind::Buff},
    {"SkillActivate", "bulletAction", Kind::ActionOfAnybody},
    {"SkillActivate", "bulletId", Kind::Bullet},
    {"SkillActivate", "preScriptCall", Kind::ActorFunction},
    {"SkillActivate", "startScriptCall", Kind::ActorFunction},
    {"SkillDamage", "action", Kind::ActionOfAnybody},
    {"SkillFromTeacher", "act", Kind::ActionOfAnybody},
    {"SkillFromTeacher", "buffList", Kind::Buff},
    {"SkillFromTeacher", "bulletAction", Kind::ActionOfAnybody},
    {"SkillFromTeacher", "bulletId", Kind::Bullet},
    {"SkillFromTeacher", "preScriptCall", Kind::ActorFunction},
    {"SkillFromTeacher", "startScriptCall", Kind::ActorFunction},
    {"StageNpcConf", "monster_id", Kind::Monster},
};

// Damage that functions of scripts deal without an action of that name.
constexpr const char* damageOfFunctions[] = {"shandianlian",   "Heidong_open", "dark_chain", "poisonDragon_bullet",
                                             "lei6",           "shakehit",     "hitwall",    "hitground",
                                             "script_counter", "morve_ripper"};

BattleNames::BattleNames(const std::filesystem::path& content) {
  // They stand as ActionOfAnybody, so a table that names one of them finds it although no asset
  // defines such an action.
  for (const char* name : damageOfFunctions) known.emplace(Kind::ActionOfAnybody, "", name);
  KnowFiles(Kind::ActionGroup, content / BattleDefine::LogicDataPath);
  KnowFiles(Kind::BehaviourTree, content / ActorResourceManager::GetAIAssetRefPath(""));
  // These have no owner, as they serve whoever is drawn with frames and not with a skeleton.
  KnowFiles(Kind::Animation, content / BattleDefine::PaletteAnimPath);
  // The path from content down is what ReadTable takes the table's name from and what its mistakes
  // are told with.
  for (const std::filesystem::path& file : FilesBelow(content / "Data/Xlsx"))
    ReadTable(file.lexically_relative(content), file);
  KnowScripts(content / "Data/Js");
  for (const std::string& cue : FindCues(content)) known.emplace(Kind::Cue, "", cue);
  // The loops below take the names that are registered by then, so this comes before them.
  FillScripts();
  const auto know = [&](Kind kind, const auto& functions) {
    for (const auto& [name, function] : functions) known.emplace(kind, "", name);
  };
  know(Kind::ActorFunction, ActorFuncsJs::AllFuncs());
  // Functions of all kinds of scripts go together: an actor's call passes if some kind has the
  // function.
  for (const auto& [name, row] : AllScriptKinds()) know(Kind::ActorFunction, row.functions.map);
  know(Kind::BuffFunction, BuffFuncsJs::AllFuncs());
  know(Kind::TriggerFunction, TriggerFuncsJs::AllFuncs());
  AddLevelInstructions();
  // The hook holds this, so the object must stay where it is while assets are read. There is one
  // hook, and a second BattleNames would take it from the first.
  DataWatch::onFilled = [this](DataReader& reader, const Type& type, const Json& data) { Look(reader.file, type, data); };
}

// Otherwise the next asset read would call into a destroyed object.
BattleNames::~BattleNames() { DataWatch::onFilled = nullptr; }

void BattleNames::KnowScripts(const std::filesystem::path& folder) {
  for (const std::filesystem::path& file : FilesBelow(folder)) {
    // Data/Js/UI/Menu.js becomes UI/Menu, the form in which m_jsPath names it.
    known.emplace(Kind::Script, "", file.lexically_relative(folder).replace_extension().generic_string());
    // The texts are kept as one, for FindMistakes to search for functions that aren't registered.
    scripts += TextOf(file);
  }
}

void BattleNames::KnowFiles(Kind kind, const std::filesystem::path& folder) {
  // The iterator would throw if the folder isn't there; without it there are just no names to add.
  if (!std::filesystem::is_directory(folder)) return;
  // Looks at the folder itself and not below it. The stem loses one extension: Run.anim.json gives
  // Run.anim, and a folder named Run gives Run.
  for (const auto& entry : std::filesystem::directory_iterator(folder))
    known.emplace(kind, "", entry.path().stem().string());
}

// A table is a file, or a folder of them. What else is wrong with it is told where the tables are packed.
void BattleNames::ReadTable(const std::filesystem::path& name, const std::filesystem::path& file) {
  // The third part of the path names the table: Data/Xlsx/HeroConfig.json and
  // Data/Xlsx/HeroConfig.json/2.json both give HeroConfig. The path therefore has to begin with
  // the two folders.
  const std::string table = std::next(name.begin(), 2)->stem().string();
  // A JsonError ends the table in silence, while names taken from earlier rows stay.
  try {
    const Json rows = Json::Parse(TextOf(file));
    if (!rows.IsList()) return;
    for (const Json& row : rows.Items()) {
      if (table == "BulletConfig") known.emplace(Kind::Bullet, "", row["id"].ToText());
      if (table == "MonsterConfig") known.emplace(Kind::Monster, "", row["id"].ToText());
      if (table == "MonsterInExploreConfig") known.emplace(Kind::MonsterCate, "", row["cate"].ToText());
      const Json& event = row["trigType"];
      if (table == "PlayerBattleTriggerDetail" && !event.IsNull() && !ParseEnum<PlayerBattleTriggerType>(event.ToText()))
        Report(name.generic_string(), event, "no trigger acts at " + event.ToText());
      for (const TableReference& reference : tableUses) {
        const Json* value = reference.table == table ? row.Find(reference.field) : nullptr;
        if (value != nullptr) UseInTable(name.generic_string(), reference, *value);
      }
    }
  } catch (const JsonError&) {
  }
}

// A 0 means none for bullets, monsters and behaviour trees. For other kinds it is a name like
// another and has to be known.
bool BattleNames::IsNone(Kind kind, std::string_view name) {
  return name.empty() || (name == "0" && (kind == Kind::Bullet || kind == Kind::Monster || kind == Kind::BehaviourTree));
}

// Goes down through lists, and through objects to their function, until a single text is left.
void BattleNames::UseInTable(const std::string& file, const TableReference& reference, const Json& value) {
  if (value.IsList()) {
    for (const Json& one : value.Items()) UseInTable(file, reference, one);
    return;
  }
  if (value.IsObject()) return UseInTable(file, reference, value["function"]);
  // The parts point into this text, which is why it has a variable that lives until the name is
  // stored.
  const std::string text = value.ToText();
  // For "burn,5,2" part 0 is burn. OPBuff has its buff in part 1, so "3,burn,5" gives burn there.
  // A text with too few parts gives an empty name, which IsNone drops.
  const std::vector<std::string_view> parts = Split(text, ",");
  const std::string_view name = parts.size() > reference.part ? parts[reference.part] : "";
  if (!IsNone(reference.kind, name)) used.emplace(file, value.Position().line, reference.kind, name);
}

// Called for data as it is read; asset is the file that the reader is at. Definitions and uses may
// come in any order, as nothing is compared before FindMistakes.
void BattleNames::Look(const std::string& asset, const Type& type, const Json& data) {
  if (!data.IsObject()) return;
  const auto forEach = [&](std::span<const Reference> references, const auto& take) {
    for (const Reference& reference : references) {
      const Json* name = data.Find(reference.field);
      if (name != nullptr && type.Is(GetType(reference.type))) take(reference.kind, *name);
    }
  };
  forEach(definitions, [&](Kind kind, const Json& name) {
    // An action Hit in the asset Wolf is known twice: under Wolf for fields that mean the same
    // asset, such as NextAction of GameActionLogic, and without an owner for those that mean
    // anybody's, such as Action of VictimData.
    known.emplace(kind, kind == Kind::Action ? asset : "", name.ToText());
    if (kind == Kind::Action) known.emplace(Kind::ActionOfAnybody, "", name.ToText());
  });
  forEach(uses, [&](Kind kind, const Json& name) { Use(asset, kind, name); });
  if (type.Is(GetType("SkeletonData"))) {
    // The asset's name is the key for its animations too. FindMistakes looks them up with the text
    // by which a group refers to the skeleton, so both have to be written alike.
    known.emplace(Kind::Skeleton, "", asset);
    for (const Json& animation : data["animations"].Items())
      known.emplace(Kind::Animation, asset, animation["name"].ToText());
  }
  if (type.Is(GetType("ActionLogicGroup"))) LookAtAnimations(asset, data);
  if (type.Is(GetType("BuffLogicConf"))) LookAtEffect(asset, data);
  if (type.Is(GetType("ActorHitDataScriptCall")) && data["CalcStage"].ToText("None") == "None")
    Report(asset, data, "a call of a hit needs a CalcStage: PreCalc, CalcDone or PostHit");
  if (type.Is(GetType("GameObject"))) LookAtObject(asset, data);
  // CallFunc is taken for the name of a list with this CallType alone; with others it isn't looked
  // up.
  if (type.Is(GetType("BLLEventCall")) && data["CallType"].ToText() == "BLLInstruction")
    Use(asset, Kind::List, data["CallFunc"]);
  if (type.Is(GetType("IBLLInstructionHolder"))) LookAtLines(asset, data["Lines"]);
}

void BattleNames::Use(const std::string& asset, Kind kind, const Json& name) {
  if (name.IsList()) {
    for (const Json& one : name.Items()) Use(asset, kind, one);
  } else if (!name.IsObject() && !IsNone(kind, name.ToText())) {  // an expression is known to the battle only
    used.emplace(asset, name.Position().line, kind, name.ToText());
  }
}

// Whoever has no skeleton is drawn with frames, a file for each animation.
void BattleNames::LookAtAnimations(const std::string& asset, const Json& group) {
  const auto& skeletons = group["SkeletonDataAssetRefList"].Items();
  for (const Json& action : group["_actions"].Items()) {
    const Json& name = action["Animate"];
    if (IsNone(Kind::Animation, name.ToText())) continue;
    // Looked up without an owner, among the files from PaletteAnimPath.
    if (skeletons.empty()) Use(asset, Kind::Animation, name);
    // Each skeleton of the group has to have the animation, so an action in a group with two
    // skeletons is noted twice.
    for (const Json& skeleton : skeletons) animated.emplace(asset, name.Position().line, skeleton.ToText(), name.ToText());
  }
}

void BattleNames::LookAtEffect(const std::string& asset, const Json& effect) {
  const Json& name = effect["Type"];
  const std::optional<BuffLogicType> type = ParseEnum<BuffLogicType>(name.ToText());
  if (!type) return;  // the reader has told
  const BuffKindTable::Row* row = AllBuffKinds().Find(*type);
  if (row == nullptr) return Report(asset, name, "no effect of buffs does " + name.ToText());
  for (const Json& parameter : effect["ParamSet"]["ParamList"].Items()) {
    const std::string key = parameter["Key"].ToText();
    if (!row->takesAll && std::ranges::find(row->parameters, key) == row->parameters.end()) {
      Report(asset, parameter, name.ToText() + " takes no parameter " + key);
    }
    // Holds for whatever effect has a parameter Buff, even if it was told above as one that the
    // effect doesn't take.
    if (key == "Buff") Use(asset, Kind::Buff, parameter["Value"]);
  }
}

void BattleNames::Report(const std::string& asset, const Json& where, const std::string& text) {
  otherMistakes.emplace(asset, where.Position().line, text);
}

std::vector<ContentPacker::Mistake> BattleNames::FindMistakes() const {
  std::vector<ContentPacker::Mistake> mistakes;
  for (const auto& [asset, line, text] : otherMistakes) mistakes.push_back({asset, line, text});
  for (const auto& [asset, line, skeleton, name] : animated) {
    // A skeleton that isn't known passes here. Look has noted it as a use of its own, and the one
    // gap would otherwise be told again for each of its animations.
    const bool isKnown =
        !known.contains({Kind::Skeleton, "", skeleton}) || known.contains({Kind::Animation, skeleton, name});
    if (!isKnown) mistakes.push_back({asset, line, "there is no animation " + name + " in " + skeleton});
  }
  for (const auto& [asset, line, kind, name] : used) {
    const bool isSpecial = kind == Kind::Action && name == ActorDefine::DefaultDestroyActionName;
    // Just Kind::Action is looked up with its asset as owner, as Look has stored it.
    if (isSpecial || known.contains({kind, kind == Kind::Action ? asset : "", name})) continue;
    if (kind == Kind::Region && HasRegion(asset, name)) continue;
    // Functions are the last kinds of the enum, which this comparison relies on. Any place in the
    // scripts where the name stands is enough, be it a definition or not.
    if (kind >= Kind::ActorFunction && scripts.find(name) != std::string::npos) continue;  // they may answer, too
    // Stands in the order of Kind, whose value is the index. A kind that is added needs its words
    // at the same place, or the text is wrong or read past the end.
    constexpr const char* kinds[] = {"buff",
                                     "bullet",
                                     "monster",
                                     "cate of monsters",
                                     "group of actions",
                                     "behaviour tree",
                                     "skeleton",
                                     "animation",
                                     "action here called",
                                     "action called",
                                     "trigger",
                                     "list of lines",
                                     "region here called",
                                     "sound",
                                     "script",
                                     "function of actors",
                                     "function of buffs",
                                     "function of triggers"};
    mistakes.push_back({asset, line, std::string("there is no ") + kinds[static_cast<size_t>(kind)] + " " + name});
  }
  return mistakes;
}

}  // namespace zarn
