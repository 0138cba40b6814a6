// What a new actor becomes: the local player, another one, a monster.
#include "app/battle/action/action_mgr.h"
#include "app/battle/actor/actor_attr_mgr.h"
#include "app/battle/actor/actor_behit_box_mgr.h"
#include "app/battle/actor/actor_position.h"
#include "app/battle/actor/actor_tag_mgr.h"
#include "app/battle/actor/view/actor_effect_mgr.h"
#include "app/battle/actor/view/actor_model.h"
#include "app/battle/actor/view/actor_visual_base.h"
#include "app/battle/buff/buff_mgr.h"
#include "app/battle/core/battle_parse_result_cache.h"
#include "app/battle/player/monster_input.h"
#include "app/battle/player/player_combo.h"
#include "app/battle/player/player_input.h"
#include "app/battle/player/player_obj.h"
#include "app/battle/player/player_ui_info_board.h"
#include "config/live_fields_impl.h"
#include "config/xlsx_fixed_point/hero_config.h"
#include "config/xlsx_fixed_point/monster_config.h"
#include "engine/core/text.h"
#include "math/support/param_set_for_serialize.h"

namespace zarn {
namespace {

// An empty cell means no override and gives the usual height; a written "0" still counts as a
// height of its own.
Fp HeightOr(const std::string& text, Fp usual) { return text.empty() ? usual : GamePlay::ConvertToFp(text); }

// "1.5,2"
void TakeVector(ParamSet& params, const char* key, Vector2& vector) {
  const std::string text = params.GetS(key);
  const std::vector<std::string_view> parts = Split(text, ",");
  // Text that doesn't split into exactly two parts leaves the vector as it was. "1.5,2" gives
  // (1.5, 2); "1.5" changes nothing; a part that can't be read as a number counts as 0.
  if (parts.size() != 2) return;
  vector = {GamePlay::ParseLooseFloat(parts[0]).value_or(0), GamePlay::ParseLooseFloat(parts[1]).value_or(0)};
}

void TakeViewSettings(ParamSet& params, ActorModel& model) {
  TakeVector(params, "ShakeBodyScale", model.m_RendererShakeMagnitudeScaler);
  TakeVector(params, "ShakeBodyLimit", model.m_RendererShakeMagnituteLimit);
  model.m_RendererShakeTimeScaler = params.GetFp("ShakeBodyTimeScale", model.m_RendererShakeTimeScaler);
  // Just the text "1" sets the flag. Other values write false, so a setting taken earlier doesn't
  // linger.
  if (model.EffectMgr) model.EffectMgr->DisableOutboundsFx = params.GetS("DisableOutboundsFx") == "1";
}

ActorPositionSkipFunctions SkippedChecks(const MonsterConfigFixedPointWrap& conf) {
  using enum ActorPositionSkipFunctions;
  return (conf.PerformanceSkipOverlapCheck() ? SkipOverlapCheck : None) |
         (conf.PerformanceSkipStayOnGround() ? SkipStayOnGround : None) |
         (conf.PerformanceSkipGrounCheck() ? SkipGrounCheck : None);
}

}  // namespace

List<std::string> PlayerObj::SplitTags(const std::string& tags) {
  List<std::string> list;
  // The parts are views into the given text; emplacing them as strings gives the list copies that
  // may outlive it.
  for (const std::string_view tag : Split(tags, ",")) list.emplace_back(tag);
  return list;
}

void PlayerObj::InitAsSelfPlayer() {
  constexpr int32_t localPlayer = 0;
  ComboKill = MakeOwn<PlayerComboKill>(this);
  const auto input = new PlayerInput(this, localPlayer);
  // Input owns the object before Init runs, so code reached from Init can already find it through
  // the player.
  Input = Own<IInput>(input);
  input->Init();
  if (ActorModel) ActorModel->SetPlayerCueSheetHold();
  if (Renderer()) Renderer()->SetCastShadow(true);
  LimitAudioEvent = true;
}

void PlayerObj::InitAsReplicaPlayer(bool autonomous) {
  PlayerObjType = zarn::PlayerObjType::MainHero;
  if (autonomous) Input = MakeOwn<MonsterInput>();
  else Input = MakeOwn<ReplicaInput>(this);
  InfoBoardSettings.SetModesForReplicaPlayer();
  InitInfoBoardOnBorn();
  if (Renderer()) Renderer()->SetCastShadow(true);
  LimitAudioEvent = true;
  Ref<HeroConfigFixedPointWrap> hero;
  // Just an autonomous player with a row in the hero table goes on to start an AI, and then only
  // if AiRes names one. This stands last, since the early return must not skip the setup above.
  if (!autonomous || !XlsxFixedPoint::Xlsx::HeroConfigFixedPoint().TryGet(BaseID(), hero)) return;
  if (!hero->AiRes().empty()) StartAI(hero->AiRes(), true, false);
}

// Gives null without a model or its UIBridge, so a caller has to test the result before using the
// board.
Ptr<PlayerUIInfoBoard> PlayerObj::InitInfoBoardOnBorn() {
  return ActorModel && ActorModel->UIBridge ? RecheckInfoBoard(true) : nullptr;
}

void PlayerObj::InitAsMonsterPlayer(const Ref<MonsterConfigFixedPointWrap>& conf) {
  PlayerObjType = zarn::PlayerObjType::Monster;
  AttrType = conf->MonsterAttr();
  DieEffectDefault = {conf->DieEffect(), Fp(conf->DieEffectPrior())};
  InitMonsterInput();
  ActionMgr->MovementInterruptable = static_cast<ActorMovementInterruptable>(conf->MoveInterruptable());
  ActorPosition->StepUpHeightDefault = ActorPosition->StepUpHeightWhenDrop =
      HeightOr(conf->StepUpHeightOverride(), ActorDefine::ActorStepUpHeight);
  ActorPosition->StepDownHeight = HeightOr(conf->StepDownHeightOverride(), ActorDefine::ActorStepDownHeight);
  ActorPosition->SkipFuncs = SkippedChecks(*conf);
  // Must come before the checks of TagMgr below: the parameters may append tags such as
  // "CantBeHit", "Trap" or "Stuff", which decide the hit boxes and the shadow.
  if (!conf->ExtParams().empty()) TakeExtParams(conf->ExtParams());

  InfoBoardSettings.SetModesForNPC();
  if (const Ptr<PlayerUIInfoBoard> board = InitInfoBoardOnBorn()) board->Reset();
  BehitBoxMgr->SetEnableBoxs(!TagMgr->HasTag("CantBeHit"));
  for (const std::string& text : conf->BuffList()) {
    BuffStartParam buff;
    buff.ParseBriefString(text);
    // The monster counts as the caster of the buffs it is born with.
    buff.Caster = this;
    BuffMgr->AddBuff(buff);
  }
  Attr->DamageToSpecificFaction = conf->SpecFactionDamage();
  if (Renderer()) Renderer()->SetCastShadow(!TagMgr->HasAnyTags("Trap", "Stuff"));
  // The faction of the root caster decides here, not the monster's own.
  LimitAudioEvent = RootCaster()->Faction == static_cast<int32_t>(ActorFaction::Player);
}

void PlayerObj::TakeExtParams(const std::string& text) {
  if (!ExtParams) ExtParams = MakeRef<ParamSet>();
  // Emptied first, so that keys of an earlier text don't survive the merge.
  ExtParams->Clear();
  ExtParams->MergeFrom(BattleParseResultCache::ParseParamSet(text));
  if (ActorModel) TakeViewSettings(*ExtParams, *ActorModel);
  const std::string tags = ExtParams->GetS("Tag");
  if (tags.empty()) return;
  for (const std::string& tag : SplitTags(tags)) TagMgr->AppendTag(tag);
}

}  // namespace zarn
