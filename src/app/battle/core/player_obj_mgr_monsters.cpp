/*
 * Creates monsters from a row of the monster table and the overrides in MonsterStartParams.
 * CreateMonsterActor fills the shared s_MonsterSettings in two passes, first the attributes and
 * then the rest, gets a cached or new actor, and initialises it from them. As one settings object
 * serves every monster, a field that is set for only some of them must be reset for the others.
 * Missing attributes or a missing action group end the creation before an actor is taken, so
 * ActorList stays as it was.
 */
#include "app/battle/action/action_logic_group.h"
#include "app/battle/actor/actor_attr_mgr.h"
#include "app/battle/actor/actor_script_mgr.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/core/battle_parse_result_cache.h"
#include "app/battle/core/online_mode.h"
#include "app/battle/core/player_obj_mgr.h"
#include "app/battle/player/player_obj.h"
#include "app/battle/player/trigger/monster_env_trigger.h"
#include "app/battle/spawn/monster_attr_conf_cache.h"
#include "config/xlsx_fixed_point/monster_attr_config.h"
#include "config/xlsx_fixed_point/monster_config.h"
#include "config/xlsx_fixed_point/render_config.h"
#include "framework/debug/log_tool.h"
#include "math/trace/fsp_debuger.h"

namespace zarn {
namespace {

constexpr int32_t renderOrders = 99;  // after so many monsters they begin again

// A boss says so in its own parameters.
int32_t DefaultLevel(const BattleBase& battle, const MonsterConfigFixedPointWrap& row) {
  const std::string tag = BattleParseResultCache::ParseParamSet(row.ExtParams())->GetS("Tag");
  // Any tag that contains "Boss" counts, such as "MiniBoss", but the case must match: "boss" does
  // not.
  const bool isBoss = tag.find("Boss") != tag.npos;
  // A default level of 0 or less becomes 1.
  return std::max(1, isBoss ? battle.DefaultMonsterBossLevel() : battle.DefaultMonsterLevel());
}

int32_t SortingLayerOf(const MonsterConfigFixedPointWrap& row) {
  auto layer = LayerHelper::ESortingLayer::MidActor;
  // Set again on failure, since the parser may have written to `layer` before it gave up.
  if (!LayerHelper::Layers::TryParseSortingLayer(row.SortingLayer(), layer)) layer = LayerHelper::ESortingLayer::MidActor;
  return static_cast<int32_t>(layer);
}

template <class L> List<std::string> TextsOf(const L& live) {
  // Copies the strings one by one, so the settings own their texts.
  List<std::string> texts;
  for (int i = 0; i < live.Count(); ++i) texts.push_back(live[i]);
  return texts;
}

}  // namespace

void MonsterStartParams::Clear() {
  FSP_TRACK(345);
  MonsterConfig = nullptr;
  Caster = nullptr;
  ParamSet->Clear();
}

// False when the table has no row for the monster's level.
bool PlayerObjMgr::FillMonsterAttr(const MonsterStartParams& start) {
  const MonsterConfigFixedPointWrap& row = *start.MonsterConfig;
  ActorCreateAttr& attr = s_MonsterSettings.Attr;
  attr.Lvl = start.LevelOverride != 0 ? start.LevelOverride : DefaultLevel(*Owner, row);
  // The settings still hold the previous monster's values. Without this, attributes not written
  // below would carry over from it.
  attr.BaseAttr.SetToZero();
  if (start.AttrOverride) {
    // An override replaces the table altogether: neither the health rate of the row nor the change
    // by the online mode applies to it.
    attr.BaseAttr.CopyFrom(*start.AttrOverride);
  } else {
    const auto curve = MonsterAttrConfCache::Instance()->GetMonsterAttr(static_cast<uint32_t>(row.MonsterAttr()), attr.Lvl);
    if (!curve) return false;
    // The rate scales health only: 1000 from the curve at a rate of 1.5 gives 1500, while the
    // attack is taken as it stands.
    attr.BaseAttr[EAttrType::MaxHp] = curve->Hp() * row.MonsterHpRate();
    attr.BaseAttr[EAttrType::AtkBase] = curve->Attack();
    attr.BaseAttr[EAttrType::ElementDamAddRatioAll] = curve->ElementDamageAddRate();
    if (OnlineMode::Current) OnlineMode::Current->ChangeMonsterAttr(row.Id(), attr.BaseAttr);
  }
  // Comes after both branches, so it also replaces the Hp that an override brought along. MaxHp is
  // not touched.
  attr.BaseAttr[EAttrType::Hp] = 1;
  attr.BaseAttr.MoveSpeed = row.MoveSpeed();
  attr.Resistance = row.ActorResistance();
  return true;
}

void PlayerObjMgr::FillMonsterSettings(const MonsterStartParams& start) {
  const MonsterConfigFixedPointWrap& row = *start.MonsterConfig;
  ActorSettings& settings = s_MonsterSettings;
  settings.Name = row.Name();
  settings.BaseID = row.Id();
  settings.Faction = static_cast<int32_t>(ActorFaction::Monster);
  settings.Position = start.Pos;
  settings.HitboxSizeNoScale = settings.SceneColliderSizeNoScale = {row.Width(), row.Height()};
  settings.Dir = start.Dir;
  settings.SetSkinInfo(start.SkinOverride.empty() ? row.Skin() : start.SkinOverride, start.Caster);
  settings.Scale = row.Scale();
  settings.CenterOffset = {row.CenterOffsetX(), row.CenterOffsetY()};
  // This tag comes from the spawn's parameters, whereas DefaultLevel reads the one in the row.
  settings.Tag = start.ParamSet ? start.ParamSet->GetS("Tag") : "";
  settings.LitType = static_cast<ActorLitType>(row.RenderConf()->LitType());
  settings.SkeldaFlipX = !row.RenderConf()->DontTurnOver();
  settings.CueSheets = TextsOf(row.CueSheets());
  settings.AudioLabels = TextsOf(row.AudioLabels());
  settings.LightAudio = row.LightAudio();
  settings.SkipSkillInit = true;
  // The override of the spawn wins, then the action of the row, then "born".
  settings.BornAction = row.BornAction().empty() ? "born" : row.BornAction();
  if (!start.BornActionOverride.empty()) settings.BornAction = start.BornActionOverride;
  settings.LogicRes = row.LogicRes();
  settings.Description = settings.LogicRes + ";" + row.Name();
  settings.RenderLayer = SortingLayerOf(row);
}

Ptr<PlayerObj> PlayerObjMgr::CreateMonsterActor(Ptr<MonsterStartParams> startParam) {
  FSP_TRACK(346);
  ScanForRecyclableDestroyedPlayer();
  const Ref<MonsterConfigFixedPointWrap> row = startParam->MonsterConfig;
  // Checked before an actor is taken from the cache, so a failure leaves none half set up.
  if (!FillMonsterAttr(*startParam)) {
    Moxa::Debug::LogTool::LogError("GamePlay", "No attributes for monster " + std::to_string(row->Id()));
    return {};
  }
  FillMonsterSettings(*startParam);
  Ptr<ActionLogicGroup> group;
  if (!ActionLogicGroup::TryGet(row->LogicRes(), group)) return {};

  const Ref<PlayerObj> monster = getOrCreatePlayerObj(group);
  if (monster->gameObject()) monster->gameObject()->SetActive(true);
  // Must be set before Init, which reads the settings. With a row order of 200, the first 99
  // monsters get 200 to 298, and the next one gets 200 again.
  s_MonsterSettings.RenderOrder = row->SortingOrder() + m_incSortingOrder;
  m_incSortingOrder = (m_incSortingOrder + 1) % renderOrders;
  monster->UniqueId = Owner->GenActorUniqueId();
  AddActorRef(monster);
  // Init gets a pointer to the shared settings, whose contents last only until the next monster is
  // created.
  monster->Init(group, &s_MonsterSettings);
  monster->GroupID = startParam->Group;
  monster->SetCaster(startParam->Caster);
  monster->InitAsMonsterPlayer(row);
  // The triggers are added once the monster has its group, caster and row, but before its AI
  // starts and its script runs.
  Owner->MonsterEnvTriggerMgr->AddMonsterTriggersOnSpawn(monster);

  const std::string ai = startParam->AIOverride.empty() ? row->AiRes() : startParam->AIOverride;
  // With neither an override nor an entry in the row, the monster gets no AI.
  if (!ai.empty()) monster->StartAI(ai, true, true);
  monster->ScriptMgr->OnBorn();
  return monster;
}

}  // namespace zarn
