/*
 * Loads what a battle needs through coroutines that share one queue of tasks and the batch's
 * retainer. A run first goes through the stages, whose objects add monsters, AI, effects, buffs
 * and bullets to the batch, and then loads palette textures, animations, trees, skeletons and
 * effects in separate passes. The queue is emptied between passes, because what one pass gathers
 * may be loaded by a later one. Loaded things go to the retainer, and the batch is cleared when
 * the run ends. A helper for log files stands apart from this.
 */
#include <algorithm>
#include <chrono>
#include <filesystem>
#include <fstream>

#include "app/battle/action/action_logic_group.h"
#include "app/battle/actor/resource_retainer.h"
#include "app/battle/core/battle_utils.h"
#include "app/battle/core/effects.h"
#include "app/battle/core/reflection_tool.h"
#include "app/battle/level_script/bll_instruction_comp.h"
#include "app/battle/map/dm_storage.h"
#include "app/battle/map/map_mgr.h"
#include "app/battle/map/stage_places.h"
#include "app/battle/preload/battle_preload_batch.h"
#include "app/battle/spawn/spawn_monster_provider_region.h"
#include "app/vfx/vfx_effect_player.h"
#include "config/xlsx/scene_stage_base.h"
#include "engine/core/format.h"
#include "engine/core/frame_time.h"
#include "engine/core/wait.h"
#include "explore_dungeon.pb.h"
#include "framework/animation2d/palette_texture_family.h"
#include "framework/asset/asset_manager.h"
#include "framework/debug/log_tool.h"
#include "framework/native/game_files.h"
#include "host/script/safe_invoke.h"
#include "math/support/pvp_define.h"

namespace zarn {
namespace {

using Moxa::Asset::AssetLogType;
using Moxa::Asset::AssetManagerBase;
using Moxa::Debug::LogTool;

constexpr double pause = 0.001;  // lets a frame pass between two searches

}  // namespace

// The new task joins the queue before the limit is checked. With a limit of 8 and nothing
// finished, the eighth task waits for the first, and 7 remain. Finished tasks at the front are
// dropped without a wait. A limit of 1 makes a task wait for itself, so loads run one by one.
Task<> BattlePreloadBatch::Bound(Task<> task) {
  // The owner may let go of the batch while this coroutine is suspended, so it holds a reference
  // of its own.
  const Ref<BattlePreloadBatch> self(this);
  Queue(std::move(task));
  const auto limit = static_cast<size_t>(overWriteTaskCount >= 1 ? overWriteTaskCount : MaxLoadingTask);
  while (self->_preloadTasks.size() >= limit) {
    // Copied before the pop, which destroys the queue's own entry.
    const Task<> first = self->_preloadTasks.front();
    self->_preloadTasks.pop_front();
    if (first.IsCompleted()) continue;
    co_await first;
    co_return;
  }
}

Task<> BattlePreloadBatch::Drain() {
  const Ref<BattlePreloadBatch> self(this);
  // The queue is looked at anew after each wait, because a task may queue others: a list of rooms
  // queues its stages, and these are waited for as well.
  while (!self->_preloadTasks.empty()) {
    const Task<> first = self->_preloadTasks.front();
    self->_preloadTasks.pop_front();
    co_await first;
  }
}

// ---- The run

void BattlePreloadBatch::DoPreloadAsync(const std::string& stage, BattlePreloadStageType type, Delegate<void()> onFinish) {
  // Nothing waits for the run, so the caller learns of its end through `onFinish`.
  Run(stage, type, onFinish).Forget();
}

Task<> BattlePreloadBatch::Run(std::string stage, BattlePreloadStageType type, Delegate<void()> onFinish) {
  const Ref<BattlePreloadBatch> self(this);
  BattleUtils::ClearCacheEffect();
  // A disabled preload still has to call `onFinish`, or whoever waits for it would never go on.
  if (!Enable) {
    SafeInvoke(onFinish);
    co_return;
  }
  LogTool::LogDebug("Preload", "Start Preload");
  // The error is kept, not thrown on at once, so that the callback and the clearing also happen
  // after a failure.
  std::exception_ptr error;
  try {
    co_await self->LoadAll(stage, type);
  } catch (...) {
    error = std::current_exception();
  }
  SafeInvoke(onFinish);
  self->Clear();
  if (error) std::rethrow_exception(error);
}

Task<> BattlePreloadBatch::LoadSkeleton(Ref<ResourceRetainer> retainer, Ptr<ActionLogicGroup> group) {
  // A copy, since the group's own list could change while a skeleton is loading.
  auto skeletons = group->SkeletonDataAssetRefList;
  for (Moxa::Asset::SkeletonDataAssetRef& reference : skeletons) {
    const Ptr<SkeletonData> skeleton = co_await reference.LoadAsync();
    if (skeleton) co_await retainer->PreloadSkeldaConfigs(skeleton);
  }
}

Task<> BattlePreloadBatch::LoadAll(std::string stage, BattlePreloadStageType type) {
  const Ref<BattlePreloadBatch> self(this);
  // With `i` from 0 to 4 at most five stages are loaded, the named one and four that follow from
  // it. A stage without a row or a related name ends the chain earlier.
  constexpr int related = 4;  // stages may lead back to each other
  for (int i = 0; i <= related && !stage.empty(); ++i) {
    co_await self->AppendStage(stage, type);
    const SceneStageBaseRow row = Xlsx::SceneStageBase().Get(stage);
    stage = row ? row.RelatedSceneName() : "";
  }
  // Skins, animations, trees and effects are still being added by queued tasks, so these must end
  // before the first set is copied.
  co_await self->Drain();
  co_await self->LoadTextureFamilies();
  co_await self->Drain();
  // The loop suspends between names, so it runs over a copy that other coroutines can't change.
  const auto animations = self->_paletteAnimations;
  for (const std::string& name : animations) co_await self->Bound(self->Retainer->PreloadAnimation(name));
  co_await self->Drain();
  const auto trees = self->_bevTrees;
  for (const std::string& name : trees) co_await self->Bound(EndOf(self->Retainer->LoadBevTreeAsync(name)));
  co_await self->Drain();
  const auto groups = self->Retainer->ActionLogicGroupMap;
  for (const auto& [name, group] : groups) {
    if (group && group->IsSkelda()) co_await self->Bound(LoadSkeleton(self->Retainer, group));
  }
  co_await self->Drain();
  // Must come before the copy below, or the effects named by constants would not be loaded.
  for (const std::string& name : ReflectionTool::GetConstsStrings(TypeOf<GamePlay::BattleConsts::EFFECTS>()))
    self->AppendEffect(name);
  const auto effects = self->_effects;
  for (const std::string& name : effects) co_await self->Bound(self->Retainer->PreLoadEffect(name));
  co_await self->Drain();
}

Task<> BattlePreloadBatch::LoadTextureFamilies() {
  const Ref<BattlePreloadBatch> self(this);
  std::set<std::string> roles;
  const auto skins = self->_paletteSkinList;
  for (const auto& [role, skin] : skins) {
    if (role.empty() || skin.empty()) continue;
    // "Extra" belongs to the role and is asked for once, at its first skin. Role "rg" with skins
    // "a" and "b" gives Extra, a, Extra2_a, b and Extra2_b, where plain Extra2 stands in for a
    // missing Extra2_a or Extra2_b.
    if (roles.insert(role).second) co_await self->Bound(EndOf(self->LoadTextureFamilyAndAllTextures(role, "Extra", "")));
    co_await self->Bound(EndOf(self->LoadTextureFamilyAndAllTextures(role, skin, "")));
    co_await self->Bound(EndOf(self->LoadTextureFamilyAndAllTextures(role, "Extra2_" + skin, "Extra2")));
  }
}

Task<Ptr<PaletteTextureFamily>> BattlePreloadBatch::LoadTextureFamilyAndAllTextures(std::string role, std::string family,
                                                                                    std::string fallback) {
  const Ref<ResourceRetainer> retainer = Retainer;
  if (role.empty() || family.empty()) co_return nullptr;
  const auto known = retainer->PaletteTextureFamilyMap.find({role, family});
  // A family that wasn't found is stored as null, so this also answers for known failures without
  // searching again.
  if (known != retainer->PaletteTextureFamilyMap.end()) co_return known->second;
  // Captures the retainer and not the batch; role "rg" and name "Extra" give
  // "Actor/TextureFamily/rg_Extra".
  const auto load = [retainer, role](const std::string& name) {
    return AssetManagerBase::Instance()->LoadAssetAsync<PaletteTextureFamily>("Actor/TextureFamily/" + role + "_" + name,
                                                                              retainer, nullptr, AssetLogType::None);
  };
  Ptr<PaletteTextureFamily> found = co_await load(family);
  if (!found && !fallback.empty()) {
    // The name changes too, so that the result is stored under the family that was really asked
    // for last.
    family = fallback;
    found = co_await load(family);
  }
  // Stored before the textures are warmed up, so another caller can find the family here while
  // they are still loading.
  retainer->PaletteTextureFamilyMap[{role, family}] = found;
  if (found) co_await found->WarmUpAllAsync();
  co_return found;
}

// ---- Stages

Task<BattlePreloadBatch::StageParts> BattlePreloadBatch::LoadStageAsync(Ref<ResourceRetainer> retainer, std::string stage) {
  const double start = FrameTime::RealTime();
  const auto finish = [&](StageParts parts) {
    LogTool::LogDebug("Preload", Format("Preload Stage '{0}' Finished. {1:N3}s", stage, FrameTime::RealTime() - start));
    return parts;
  };
  // A stage already loaded or on its way gives empty parts. Its objects are then not searched
  // twice, even when related stages lead back to it.
  if (retainer->StageDict.Find(stage)) co_return finish({});
  // The entry is made before the first wait, so that a second request in the meantime finds it.
  retainer->StageDict[stage] = {};
  const auto load = [retainer, stage](const char* folder) {
    return AssetManagerBase::Instance()->LoadAssetAsync<GameObject>(std::string(folder) + "/" + stage, retainer);
  };
  StageParts parts;
  parts.first = co_await load(MapMgr::SceneRoot);
  parts.second = co_await load(MapMgr::SceneLogicRoot);
  retainer->StageDict[stage] = parts;
  co_return finish(parts);
}

Task<> BattlePreloadBatch::AppendStage(const std::string& stage, BattlePreloadStageType type) {
  // The same task is queued and returned: a caller can wait for this stage alone, and `Drain`
  // still covers callers that don't.
  const Task<> task = PreloadStageAsync(stage, type);
  Queue(task);
  return task;
}

void BattlePreloadBatch::AppendRoomList(const List<std::shared_ptr<::STExploreDungeon_RoomStatus>>& rooms) {
  // Only the names are taken along, so the coroutine doesn't depend on the rooms. Null rooms are
  // skipped.
  List<std::string> models;
  for (const auto& room : rooms) {
    if (room) models.push_back(room->modelres());
  }
  Queue(LoadRooms(models));
}

Task<> BattlePreloadBatch::LoadRooms(List<std::string> models) {
  const Ref<BattlePreloadBatch> self(this);
  for (const std::string& model : models) {
    co_await self->AppendStage(model, BattlePreloadStageType::Normal);
    LogTool::LogDebug("Preload", model);
  }
  LogTool::LogDebug("Preload", "Preload Rooms Over!!");
}

Task<> BattlePreloadBatch::PreloadStageAsync(std::string stage, BattlePreloadStageType type) {
  const Ref<BattlePreloadBatch> self(this);
  const auto [model, logic] = co_await LoadStageAsync(Retainer, stage);
  const auto addEffects = [&](GameObject& part) {
    // In online mode the effects of these players are not gathered; those of portals still are.
    if (PvpDefine::IsOnlineMode()) return;
    for (const auto& player : part.GetComponentsInChildren<Moxa::VFX::VFXEffectPlayer>(true)) {
      if (player->m_param) self->AppendEffect(player->m_param->name);
    }
  };
  const auto addPortals = [&](const auto& places) {
    for (const auto& place : places) {
      self->AppendEffect(place->PlayerSelfFX);
      self->AppendEffect(place->PortalFX);
    }
  };
  if (model) addEffects(*model);
  if (logic) {
    self->PreloadMonsters(*logic);
    co_await WaitSeconds(pause);
    // The object may be gone after a pause, so it is checked again before each search.
    if (logic) addEffects(*logic);
    co_await WaitSeconds(pause);
    if (logic) addPortals(logic->GetComponentsInChildren<BornPosition>(true));
    co_await WaitSeconds(pause);
    if (logic) addPortals(logic->GetComponentsInChildren<ExitPosition>(true));
    co_await WaitSeconds(pause);
    if (logic) self->PreloadInstructions(*logic);
  }
  if (type != BattlePreloadStageType::Dynamic) co_return;
  std::set<int32_t> monsters;
  // "Stage01/101001" gives "101001Logic". Without a slash `rfind` returns npos, which plus 1 is 0,
  // so the whole name is used.
  const std::string map = stage.substr(stage.rfind('/') + 1) + "Logic";
  for (const auto& monster : DMUtil::GetDynamicMonsterDatasForOneStage(map)) {
    // A monster is added once per ID, but the AI of every entry is, because entries with one ID
    // can differ in it.
    if (monsters.insert(monster->MonsterID).second) self->AppendMonster(monster->MonsterID);
    self->AppendAI(monster->AI);
  }
}

void BattlePreloadBatch::PreloadMonsters(GameObject& logic) {
  for (const auto& region : logic.GetComponentsInChildren<SpawnMonsterProviderRegion>(true)) {
    // The two modes take their monsters from different lists of the region.
    const auto attempts = PvpDefine::IsOnlineMode() ? region->GetMonstersForPreload() : region->GetMonstersToSpawn();
    for (const SpawnMonsterAttemptItem& attempt : attempts) {
      AppendMonster(attempt.Data->MonsterID);
      AppendAI(attempt.Data->AI);
    }
  }
}

void BattlePreloadBatch::PreloadInstructions(GameObject& logic) {
  for (const auto& list : logic.GetComponentsInChildren<BLLInstructionComp>(true)) {
    for (const Ref<BLLInstruction>& line : list->GetInstructionList()) PreloadInstruction(*line);
  }
}

void BattlePreloadBatch::PreloadInstruction(const BLLInstruction& line) {
  // A missing parameter becomes an empty text, which is passed on as the name.
  const auto text = [&](const char* key) { return line.ParamSet.Get(key).value_or(""); };
  switch (line.FuncType) {
    case BLLInstructionFunc::PlayerStartAI: AppendAI(text("AI")); break;
    case BLLInstructionFunc::AddBuff: AppendBuff(text("BuffIdx")); break;
    case BLLInstructionFunc::SpawnEffect: AppendEffect(text("Res")); break;
    case BLLInstructionFunc::SpawnBullet:
      // IDs below 1 name no bullet and are skipped.
      if (const int32_t bullet = line.ParamSet.GetI("BulletID"); bullet >= 1) AppendBullet(bullet);
      break;
    default: break;
  }
}

// ---- Its log

std::string BattlePreloadBatch::PrintFile(const std::string& folder, const std::string& name, const std::string& text,
                                          int32_t maxCount) {
  namespace fs = std::filesystem;
  // Only the last part of the name counts: "logs/Preload" gives "-Preload.log", by which older
  // files of this name are recognised.
  const std::string ending = "-" + fs::path(name).filename().string() + ".log";
  std::string written = name;
  try {
    fs::create_directories(Moxa::Native::FileToWrite(folder));
    std::vector<fs::path> old;
    for (const auto& file : fs::directory_iterator(folder)) {
      if (file.is_regular_file() && file.path().filename().string().ends_with(ending)) old.push_back(file.path());
    }
    // Year to second, largest unit first with fixed widths, makes the order of names that of time,
    // here newest first.
    std::ranges::sort(old, std::greater());  // their names begin with the time
    // With 5 old files and a `maxCount` of 2, those at 2, 3 and 4 go, and 3 files exist after the
    // new one is written. A negative count is taken as 0.
    for (size_t i = static_cast<size_t>(std::max(maxCount, 0)); i < old.size(); ++i) fs::remove(old[i]);
    written = Format("{0:yyyy-MM-dd HH.mm.ss}", ToLocalTime(std::chrono::system_clock::now())) + ending;
    std::ofstream(fs::path(folder) / written) << text;
  } catch (...) {
    // A failure is logged and not passed on; if it came before the new name was made, the given
    // name is returned.
    LogTool::LogException("Preload", std::current_exception());
  }
  return written;
}

}  // namespace zarn
