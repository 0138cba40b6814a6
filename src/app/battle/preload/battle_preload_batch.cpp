/*
 * Collects what a battle has to load by following references from heroes, monsters, bullets,
 * buffs, triggers and skills. Names of effects, AI, animations and skins are gathered in
 * containers, while action logic is loaded on the way, because its actions lead to more effects,
 * bullets and script calls. Loading runs in queued coroutines, so the collected names are complete
 * only after those have finished. Bullets, buffs and logic groups are marked before they are
 * followed, which ends cycles and repeated work. Separately, PreloadAllHeroes loads the heroes'
 * logic and cue sheets without a batch.
 */
#include "app/battle/preload/battle_preload_batch.h"

#include <algorithm>

#include "app/audio/sonavox_audio_manager.h"
#include "app/battle/action/action_logic_group.h"
#include "app/battle/action/items/effect_items.h"
#include "app/battle/action/items/spawn_items.h"
#include "app/battle/action/items/state_items.h"
#include "app/battle/actor/resource_retainer.h"
#include "app/battle/buff/buff_config.h"
#include "app/battle/core/fp_utility.h"
#include "app/battle/enums/buff_logic_type.h"
#include "app/battle/player/player_skill_utility.h"
#include "app/battle/player/trigger/player_trigger_conf.h"
#include "app/battle/preload/cs_script_preload_config.h"
#include "app/battle/scripts/actor_js_base.h"
#include "config/xlsx/bullet_config.h"
#include "config/xlsx/monster_config.h"
#include "config/xlsx_fixed_point/hero_config.h"
#include "config/xlsx_fixed_point/skill_activate.h"
#include "config/xlsx_fixed_point/skill_from_teacher.h"
#include "engine/core/text.h"
#include "framework/asset/asset_manager.h"
#include "framework/debug/log_tool.h"

namespace zarn {
namespace {

using Moxa::Asset::AssetManagerBase;
using Moxa::Debug::LogTool;

constexpr const char* logicPath = "Actor/LogicData/";

// Scripts say nothing about some calls; then they read an empty object.
Json ParamsOf(const std::string& params) {
  const Json compiled = ActorJs_base::CompileParams(params);
  return compiled.IsNull() ? Json::Object() : compiled;
}

bool CallsScripts(BuffLogicType type) {
  // Depends on the order of the enum: a script call type placed outside this range would not have
  // its assets followed.
  return type >= BuffLogicType::ScriptCallStart && type <= BuffLogicType::ScriptCallHpChange;
}

}  // namespace

BattlePreloadBatch::BattlePreloadBatch() : Retainer(MakeRef<ResourceRetainer>()) {}
BattlePreloadBatch::~BattlePreloadBatch() = default;

bool BattlePreloadBatch::IgnoreCase::operator()(const std::string& a, const std::string& b) const {
  constexpr auto lower = [](char c) { return ToLower(c); };
  // Compares lowered characters, so "Bomb" and "bomb" are equal keys and a container ordered this
  // way keeps the spelling that came first.
  return std::ranges::lexicographical_compare(a, b, {}, lower, lower);
}

const OrderedMap<std::string, Ptr<PaletteAnimation>>& BattlePreloadBatch::PaletteAnimationMap() const {
  return Retainer->PaletteAnimationMap;
}
const OrderedMap<std::string, Ptr<ActionLogicGroup>>& BattlePreloadBatch::ActionLogicGroupMap() const {
  return Retainer->ActionLogicGroupMap;
}

const std::map<std::pair<std::string, std::string>, Ptr<PaletteTextureFamily>>& BattlePreloadBatch::PaletteTextureFamilyMap()
    const {
  return Retainer->PaletteTextureFamilyMap;
}

void BattlePreloadBatch::SetMaxTaskCount(int32_t count) {
  overWriteTaskCount = count;
  // Also empties the task list, so the count should be set before anything is appended.
  _preloadTasks.clear();
}

// Forgets the collected names and the marks for visited bullets and buffs, so these are followed
// again next time. The Retainer is left alone: groups it knows still return early from
// LoadLogicAsync.
void BattlePreloadBatch::Clear() {
  _paletteSkinList.clear();
  _loadedBullet.clear();
  _effects.clear();
  _bevTrees.clear();
  _paletteAnimations.clear();
  _buffs.clear();
  _tempSkinList.clear();
}

// ---- Actors

void BattlePreloadBatch::AppendHero(int32_t actorId, std::optional<std::string> logicOverride, const std::string& skin,
                                    bool withEffects) {
  const auto row = XlsxFixedPoint::Xlsx::HeroConfigFixedPoint().Get(actorId, XlsxReader::ErrType::Warning);
  if (!row) return;
  AppendAI(row->AiRes());
  // The override changes only which asset is read. With LogicRes "a" and override "b", the file b
  // is loaded but the group is registered as "a".
  Queue(EndOf(LoadLogicAsync(row->LogicRes(), std::move(logicOverride), skin,
                             SkinReplaceInfo::ResolveFrom(skin, actorId, nullptr), withEffects)));
}

void BattlePreloadBatch::AppendMonster(int32_t monsterId) {
  const MonsterConfigRow row = Xlsx::MonsterConfig().Get(monsterId, XlsxReader::ErrType::Silent);
  if (!row) return;
  AppendAI(row.AiRes());
  // The empty replacement means that effects keep the names given in the actions.
  Queue(EndOf(LoadLogicAsync(row.LogicRes(), std::nullopt, row.Skin(), {}, true)));
}

void BattlePreloadBatch::AppendBullet(int32_t bulletId, const Replacement& skin) {
  Queue(LoadBulletAsync(bulletId, skin, true));
}

Task<> BattlePreloadBatch::LoadBulletAsync(int32_t bulletId, Replacement replacement, bool withEffects) {
  // The coroutine can outlast its caller, so it holds a reference to keep the batch alive across
  // the waits.
  const Ref<BattlePreloadBatch> self(this);
  // Marked before the load, so a bullet that spawns itself, directly or through others, ends here.
  // The first request decides the replacement and whether effects are included.
  if (!_loadedBullet.insert(bulletId).second) co_return;
  const BulletConfigRow row = Xlsx::BulletConfig().Get(bulletId, "", XlsxReader::ErrType::Warning);
  if (row) co_await self->LoadLogicAsync(row.LogicRes(), std::nullopt, row.Skin(), replacement, withEffects);
}

void BattlePreloadBatch::AppendAI(const std::string& name) {
  if (name.empty()) return;
  _bevTrees.insert(name);
  // With the flag set, "wolf" adds both "wolf" and "wolf_hot".
  if (LoadHardAIVersion) _bevTrees.insert(name + "_hot");
}

// Parameters are taken by value, since references could dangle once the coroutine is suspended.
// Null is returned for an empty name, a failed load, and a group whose load was begun by another
// call and has not finished.
Task<Ptr<ActionLogicGroup>> BattlePreloadBatch::LoadLogicAsync(std::string name, std::optional<std::string> asset,
                                                               std::string skin, Replacement replacement, bool withEffects) {
  const Ref<BattlePreloadBatch> self(this);
  if (name.empty()) co_return nullptr;
  if (const Ptr<ActionLogicGroup>* known = Retainer->ActionLogicGroupMap.Find(name)) {
    // A null entry means that the load was begun but has no result. The name of the animation is
    // not known yet, so the skin is parked for the call that does the loading.
    if (!*known) {
      if (List<std::string>* skins = _tempSkinList.Find(name)) skins->push_back(skin);
    } else if (!(*known)->IsSkelda()) {
      _paletteSkinList.emplace((*known)->AnimationJson, skin);
    }
    co_return *known;
  }

  const Ref<ResourceRetainer> retainer = Retainer;
  // The placeholder must be in place before the wait below; otherwise a second request for this
  // name would start the same load again.
  retainer->ActionLogicGroupMap[name] = nullptr;
  _tempSkinList[name] = {};
  const Ptr<ActionLogicGroup> group =
      co_await AssetManagerBase::Instance()->LoadAssetAsync<ActionLogicGroup>(logicPath + asset.value_or(name), retainer);
  // The null entry stays after a failure, so later requests for this name do not try again.
  if (!group) co_return nullptr;
  retainer->ActionLogicGroupMap[name] = group;
  const bool isSkeletal = group->IsSkelda();
  if (!isSkeletal) {
    self->_paletteSkinList.emplace(group->AnimationJson, skin);
    // Adds the skins that arrived during the wait. If the load began for "red" and "blue" was
    // asked for meanwhile, both are now paired with this animation.
    if (const List<std::string>* skins = self->_tempSkinList.Find(name)) {
      for (const std::string& other : *skins) self->_paletteSkinList.emplace(group->AnimationJson, other);
    }
  }
  // Scripts go by the override name if the group has one, so the module can differ from the name
  // of the resource.
  const std::string script = group->_overrideName.empty() ? name : group->_overrideName;
  // A local copy of the list, so the loop does not depend on the group's own list across the
  // waits.
  const List<Ref<GameActionLogic>> actions = group->Actions();
  for (const Ref<GameActionLogic>& action : actions) {
    // Actions are awaited one by one, so this task ends after the bullets they spawn are done.
    // Cycles cannot block it, because a bullet or group seen before returns at once.
    co_await self->PrepareAction(script, action, isSkeletal, replacement, withEffects);
  }
  co_return group;
}

Task<> BattlePreloadBatch::PrepareAction(std::string resource, Ref<GameActionLogic> action, bool isSkeletal,
                                         Replacement replacement, bool withEffects) {
  const Ref<BattlePreloadBatch> self(this);
  // A disabled action adds nothing, not even its bullets or script calls.
  if (!action->Enable) co_return;
  if (withEffects) {
    for (const Ref<EffectObjectData>& effect : action->HitEffects) AppendEffect(*effect, replacement);
    for (const Ref<EffectObjectData>& effect : action->AddEffects) AppendEffect(*effect, replacement);
  }
  // Skeletal groups have no palette animations, and those the retainer already holds need no
  // second load.
  if (!isSkeletal && !Retainer->PaletteAnimationMap.Find(action->Animate)) _paletteAnimations.insert(action->Animate);
  for (const Ref<ActionScriptCallWithTickRange>& call : action->ScriptCalls) {
    PreloadActionCall(call->Call, "ActorJs_" + resource, "ActionGroup: " + resource + ": " + action->Name, replacement);
  }
  const List<Ref<AddRoleData>> bullets = action->AddRoles;
  for (const Ref<AddRoleData>& bullet : bullets) {
    // Bullets load their effects even if withEffects is false for the action that spawns them.
    co_await self->LoadBulletAsync(bullet->RoleId.ConstValue, replacement, true);
  }
}

// ---- What they do

void BattlePreloadBatch::AppendEffect(const std::string& name) {
  if (!name.empty()) _effects.insert(name);
}

void BattlePreloadBatch::AppendEffect(const EffectObjectData& effect, const Replacement& skin) {
  if (effect.NameEx.UseExpression) return;  // nobody knows yet
  const std::string& name = effect.NameEx.ConstValue;
  AppendEffect(skin ? skin->EffectSkinReplace(name) : name);
}

void BattlePreloadBatch::PreloadActionCall(const ActionScriptCall& call, const std::string& module,
                                           const std::string& source, const Replacement& replacement) {
  // An exception costs only the assets of this one call; it is logged with its source and the walk
  // goes on.
  try {
    // Actor modules without an entry for the function fall back to the shared "ActorFuncs". If
    // "ActorJs_wolf" has none for "Fly", the entry of "ActorFuncs" is asked for.
    const bool isOwn =
        module == "BuffFuncs" || module == "TriggerFuncs" || CsScriptPreloadConfig::Has(module, call.Function);
    CsScriptPreloadConfig::TryPreloadByConfig(isOwn ? module : "ActorFuncs", call.Function, 0, "", this,
                                              ParamsOf(call.Params), replacement);
  } catch (const std::exception& error) {
    LogTool::LogError("Preload", "exception when preloading: {" + source + "}: " + error.what());
  }
}

void BattlePreloadBatch::AppendBuff(const std::string& buffId, const Replacement& skin) {
  // Marked before its logic is followed: if buff A names B and B names A, the second visit to A
  // returns here instead of recursing without end.
  if (buffId.empty() || !_buffs.insert(buffId).second) return;
  const Ref<BuffConfig> buff = BuffConfigMgr::Instance()->Find(buffId);
  if (!buff) return;
  for (const Ref<BuffAddEffectConf>& effect : buff->AddEffects) AppendEffect(effect->Res);
  for (const Ref<BuffLogicConf>& logic : buff->LogicArray) PreloadBuffLogic(*logic, skin);
}

void BattlePreloadBatch::PreloadBuffLogic(const BuffLogicConf& logic, const Replacement& replacement) {
  // For this type each parameter value is taken as the name of an effect, whatever its key.
  if (logic.Type == BuffLogicType::ReplaceEffect && logic.ParamSet) {
    for (const auto& entry : logic.ParamSet->ParamList) AppendEffect(entry.Value);
  }
  if (!CallsScripts(logic.Type)) return;
  AppendEffect(logic.Text("effect"));
  // Script parameters have no fixed schema, so the keys that usually name a buff are tried in
  // turn. AppendBuff ignores empty texts, and an id without a configuration leads nowhere.
  AppendBuff(logic.Text("Buff"), replacement);
  AppendBuff(logic.Text("buff"), replacement);
  int32_t bullet = 0;
  if (logic.ParamSet && HelperExt::TryGetI(*logic.ParamSet, "bullet_id", bullet)) AppendBullet(bullet, replacement);
  AppendBuff(logic.Text("id"), replacement);
  CsScriptPreloadConfig::TryPreloadByConfig("BuffFuncs", logic.ScriptCall, 0, "", this, Json::Object(), replacement);
}

void BattlePreloadBatch::AppendTrigger(int32_t triggerId) {
  // Only level 1 is read, so its row stands for all levels of the trigger.
  const auto trigger = PlayerTriggerConf::Instance()->GetConfByItemAndLevel(triggerId, 1);
  if (!trigger) return;
  for (const std::string& buff : trigger->OPBuff) {
    const auto parts = Split(Trim(buff), ",");
    // The second field is the buff: "Target,1116,v0,v1" gives 1116. Duration and strength have no
    // influence on what is loaded.
    if (parts.size() >= 3) AppendBuff(std::string(parts[1]));
  }
  if (trigger->OPFunc.empty()) return;
  CsScriptPreloadConfig::TryPreloadByConfig("TriggerFuncs", trigger->OPFunc, 0, "", this, ParamsOf(trigger->OPParams));
}

void BattlePreloadBatch::AppendTeacherSkill(int32_t teacherSkillId) {
  for (const auto& row : XlsxFixedPoint::Xlsx::SkillFromTeacherFixedPoint()) {
    // The column is unsigned, so the id is cast to compare like with like. The first matching row
    // ends the search.
    if (row->TeacherSkillId() != static_cast<uint32_t>(teacherSkillId)) continue;
    return AppendSkillActivate(
        PlayerSkillUtility::TeacherSkillToSkillActivate(0, row, static_cast<int32_t>(PlayerSkillGroup::None)));
  }
}

void BattlePreloadBatch::AppendSkillActivate(Ref<SkillActivateFixedPointWrap> skill) {
  if (!skill) return;
  const auto buffs = skill->BuffList();
  for (int i = 0; i < buffs.Count(); ++i) {
    BuffStartParam buff;
    // The text also carries other start values, but only the buff's id matters for loading.
    buff.ParseBriefString(buffs[i]);
    AppendBuff(buff.Idx);
  }
  // An id of 0 means that the skill has no bullet.
  if (skill->BulletId() != 0) AppendBullet(skill->BulletId());
}

// ---- Heroes outside of battles

namespace {

// Loads one hero after another, since each load is awaited before the next begins. No retainer is
// passed, so no batch records these groups.
Task<> PreloadAllHeroes() {
  for (const auto& hero : XlsxFixedPoint::Xlsx::HeroConfigFixedPoint()) {
    const auto group =
        co_await AssetManagerBase::Instance()->LoadAssetAsync<ActionLogicGroup>(logicPath + hero->LogicRes(), nullptr);
    // A hero whose logic cannot be loaded is skipped along with its cue sheets, and the others
    // still follow.
    if (!group) continue;
    const auto audio = Moxa::Sonavox::SonavoxAudioManager::Instance();
    const auto sheets = hero->CueSheets();
    // The check in the loop condition skips the sheets when there is no audio manager.
    for (int i = 0; audio && i < sheets.Count(); ++i) audio->LoadCueSheet(sheets[i]);
  }
}

}  // namespace

// Returns without waiting for the end, so callers cannot assume that the models are ready
// afterwards.
void BattlePreload::PreloadHeroBasicModels() { PreloadAllHeroes().Forget(); }

}  // namespace zarn
