#pragma once

#include <deque>
#include <map>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <unordered_set>
#include <utility>

#include "app/battle/actor/actor_settings.h"
#include "app/battle/values.h"
#include "engine/core/json.h"
#include "engine/core/ordered_map.h"
#include "engine/core/task.h"
#include "engine/scene/game_object.h"
#include "math/support/param_set_for_serialize.h"

class STExploreDungeon_RoomStatus;

namespace zarn {

class BLLInstruction;

namespace Moxa::Animation2DEditor {
class PaletteAnimation;
class PaletteTextureFamily;
}
using Moxa::Animation2DEditor::PaletteAnimation;
using Moxa::Animation2DEditor::PaletteTextureFamily;

// Gathers what a battle may need, from what its actors do and from the scripts of its stage, and loads it. What it
// has loaded belongs to the retainer, which the battle keeps.
//
//   const auto batch = MakeRef<BattlePreloadBatch>();
//   batch->AppendHero(103501, std::nullopt, "", true);
//   batch->DoPreloadAsync("Stage01/101001", BattlePreloadStageType::Normal, [] { … });
class BattlePreloadBatch : public Object {
 public:
  using Replacement = std::optional<SkinReplaceInfo>;

  static inline bool Enable = true;
  static constexpr int32_t MaxLoadingTask = 8;  // so many loads at once

  Ref<ResourceRetainer> Retainer;
  bool LoadHardAIVersion = false;  // those that end in "_hot" too

  // Those of the retainer.
  PROPERTY const OrderedMap<std::string, Ptr<PaletteAnimation>>& PaletteAnimationMap() const;
  PROPERTY const OrderedMap<std::string, Ptr<ActionLogicGroup>>& ActionLogicGroupMap() const;
  PROPERTY const std::map<std::pair<std::string, std::string>, Ptr<PaletteTextureFamily>>& PaletteTextureFamilyMap() const;

  BattlePreloadBatch();
  ~BattlePreloadBatch() override;
  void SetMaxTaskCount(int32_t count);
  void Clear();

  // ---- Each adds one thing, with all that it needs in turn.
  void AppendHero(int32_t actorId, std::optional<std::string> logicOverride, const std::string& skin, bool withEffects);
  void AppendMonster(int32_t monsterId);
  void AppendBullet(int32_t bulletId, const Replacement& skin = {});
  void AppendAI(const std::string& name);
  void AppendEffect(const std::string& name);
  void AppendEffect(const EffectObjectData& effect, const Replacement& skin);
  void AppendBuff(const std::string& buffId, const Replacement& skin = {});
  void AppendTrigger(int32_t triggerId);
  void AppendTeacherSkill(int32_t teacherSkillId);
  void AppendSkillActivate(Ref<SkillActivateFixedPointWrap> skill);
  Task<> AppendStage(const std::string& stage, BattlePreloadStageType type);
  // The stages of rooms of an explore dungeon, one after another.
  void AppendRoomList(const List<std::shared_ptr<::STExploreDungeon_RoomStatus>>& rooms);

  // For scripts that gather names.
  static std::set<std::string> GetSharedSet() { return {}; }
  static void ReturnSharedSet(const std::set<std::string>&) {}

  // Loads all of it, with the stage when it has a name. `onFinish` is called once, also after a failure.
  void DoPreloadAsync(const std::string& stage, BattlePreloadStageType type, Delegate<void()> onFinish);

  using StageParts = std::pair<Ptr<GameObject>, Ptr<GameObject>>;  // what is seen, and the logic
  HIDDEN static Task<StageParts> LoadStageAsync(Ref<ResourceRetainer> retainer, std::string stage);
  Task<Ptr<PaletteTextureFamily>> LoadTextureFamilyAndAllTextures(std::string role, std::string family,
                                                                  std::string fallback);
  // Of the files that it has written under this name, so many remain beside the new one.
  static std::string PrintFile(const std::string& folder, const std::string& name, const std::string& text,
                               int32_t maxCount);

 private:
  struct IgnoreCase {
    bool operator()(const std::string& a, const std::string& b) const;
  };

  Task<> Run(std::string stage, BattlePreloadStageType type, Delegate<void()> onFinish);
  Task<> LoadAll(std::string stage, BattlePreloadStageType type);
  static Task<> LoadSkeleton(Ref<ResourceRetainer> retainer, Ptr<ActionLogicGroup> group);  // with its ribbons
  Task<> LoadTextureFamilies();
  Task<> PreloadStageAsync(std::string stage, BattlePreloadStageType type);
  Task<> LoadRooms(List<std::string> models);
  Task<Ptr<ActionLogicGroup>> LoadLogicAsync(std::string name, std::optional<std::string> asset, std::string skin,
                                             Replacement replacement, bool withEffects);
  Task<> PrepareAction(std::string resource, Ref<GameActionLogic> action, bool isSkeletal, Replacement replacement,
                       bool withEffects);
  Task<> LoadBulletAsync(int32_t bulletId, Replacement replacement, bool withEffects);
  void PreloadActionCall(const ActionScriptCall& call, const std::string& module, const std::string& source,
                         const Replacement& replacement);
  void PreloadBuffLogic(const BuffLogicConf& logic, const Replacement& replacement);
  void PreloadMonsters(GameObject& logic);
  void PreloadInstructions(GameObject& logic);
  void PreloadInstruction(const BLLInstruction& line);

  // What a task brings doesn't matter, only that it ends.
  template <class T> static Task<> EndOf(Task<T> task) { co_await task; }
  void Queue(Task<> task) { _preloadTasks.push_back(std::move(task)); }
  Task<> Bound(Task<> task);  // waits while too many are under way
  Task<> Drain();

  std::set<std::pair<std::string, std::string>> _paletteSkinList;  // of a role and its skin
  std::unordered_set<int32_t> _loadedBullet;
  std::set<std::string, IgnoreCase> _effects;
  std::set<std::string> _bevTrees, _paletteAnimations, _buffs;
  OrderedMap<std::string, List<std::string>> _tempSkinList;  // asked for while their group was on its way
  std::deque<Task<>> _preloadTasks;
  int32_t overWriteTaskCount = 0;
};

struct BattlePreload {
  // The actions and sounds of all heroes, outside of battles.
  static void PreloadHeroBasicModels();
  static void Release() {}
};

}  // namespace zarn
