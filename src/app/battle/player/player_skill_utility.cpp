/*
 * Works out the rules of skills from config rows, the player's state and the MP caches on each
 * skill, and keeps no state of its own. For casting, GetSkillCastRequires judges action state,
 * ground and MP separately, and CheckSkillCanCast ignores the results its caller did not ask for.
 * The same MP test, HasMpFor, serves the buttons, which leave out the summoning slot. Other parts
 * match input directions, blend attribute rows between levels and turn teacher rows into ordinary
 * skill rows. Fixed point is used for the rules, and results become float where they are handed to
 * displays.
 */
#include "app/battle/player/player_skill_utility.h"

#include <algorithm>

#include "app/battle/action/action_mgr.h"
#include "app/battle/actor/actor_attr_mgr.h"
#include "app/battle/actor/actor_count_down.h"
#include "app/battle/actor/actor_define.h"
#include "app/battle/actor/actor_dir.h"
#include "app/battle/actor/actor_position.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/core/battle_scene.h"
#include "app/battle/core/battle_utils.h"
#include "app/battle/player/i_input.h"
#include "app/battle/player/player_obj.h"
#include "app/battle/player/player_skill_chain.h"
#include "app/battle/player/player_skill_mgr.h"
#include "app/battle/player/trigger/player_trigger_mgr.h"
#include "config/xlsx_fixed_point/skill_activate.h"
#include "config/xlsx_fixed_point/skill_attr.h"
#include "config/xlsx_fixed_point/skill_from_teacher.h"
#include "config/xlsx_fixed_point/skill_mp_slot.h"
#include "fixed/fp_extra.h"
#include "math/support/pvp_define.h"

namespace zarn {
namespace {

// About 0.7, and the comparisons are strict. With a facing of 1, a full diagonal of (0.707, 0.707)
// therefore matches both Up and Front.
constexpr Fp stickThreshold = Fp::FastAdd(Fp::Point5, Fp::Point2);
constexpr int32_t summonSlot = 11;
constexpr const char* tipCountDown = "TipSkillMpNotEnough";
constexpr Fp tipPause = 2;

// Upward speed above the threshold counts as being in the air even while IsOffGround is still
// false.
bool IsInAir(const PlayerObj& player) {
  const ActorPosition& position = *player.ActorPosition;
  return position.IsOffGround || position.m_gravitySpeed.y > ActorDefine::ActorOffGroundVelocityYThreshold;
}

// Slot 0 is never asked for.
bool HasMpFor(const PlayerSkillMpSlotCache& mp, const PlayerObj& player) {
  // A limit of Fp::MinValue means that the slot has no limit, so it passes whatever the player
  // has.
  if (mp.Slot < 1 || !(mp.MpLimit > Fp::MinValue)) return true;
  // The margin lowers the bar a little, whereas MpProgress compares with the full limit. With a
  // positive margin a skill can thus be ready while its button is still just short of full.
  return player.Attr->GetMP(mp.Slot) >= Fp::FastSub(mp.MpLimit, ActorDefine::ActorMpLimitMargin);
}

// What buttons show: summoning has a display of its own.
bool IsShown(const PlayerSkillMpSlotCache& mp) { return mp.Slot >= 1 && mp.Slot != summonSlot && mp.MpLimit > Fp::MinValue; }

// The button fills over the last cost's worth of MP below the limit. With a limit of 100, a change
// of -50 and 75 MP, the result is 1 - 25 / 50 = 0.5.
Fp MpProgress(const PlayerSkillMpSlotCache& mp, Fp current) {
  if (current >= mp.MpLimit) return 1;
  Fp cost = Fp::Abs(mp.MpChange);
  // A slot that costs nothing is measured against its limit instead: limit 80 with 20 MP gives 1 -
  // 60 / 80 = 0.25. If the limit is zero too, cost stays zero and the next line returns 1 rather
  // than dividing by it.
  if (cost == Fp::Zero) cost = mp.MpLimit < Fp::Zero ? Fp(100) : mp.MpLimit;
  return cost > Fp::Zero ? Fp::One - (mp.MpLimit - current) / cost : Fp::One;
}

// An empty list contains nothing, so a row that lists no values matches no value here.
template <class T> bool Contains(const XlsxReader::LiveList<T>& list, int32_t value) {
  for (const int32_t element : list) {
    if (element == value) return true;
  }
  return false;
}

Ref<PlayerTriggerNode> FindPotential(uint32_t potentialId, const PlayerObj& player) {
  // Each potential owns ten consecutive trigger indexes: potential 123 covers 1230 to 1239.
  const auto first = static_cast<int32_t>(potentialId) * 10;
  return player.TriggerMgr->FindTriggerByIdxRange(first, first + 9, true, false);
}

}  // namespace

// Yields 0 for a null row or one without MP entries. HasMpFor treats slots below 1 as having no
// requirement.
int32_t PlayerSkillUtility::GetSkillFirstMpSlot(const Ref<SkillActivateFixedPointWrap>& conf) {
  return conf && conf->Mps().Count() > 0 ? conf->Mps()[0]->Slot() : 0;
}

// ---- May it be cast?

void PlayerSkillUtility::GetSkillCastRequires(Ptr<PlayerSkill> skill, Ptr<PlayerObj> player, bool& activeStateValid,
                                              bool& groundValid, bool& mpValid) {
  const SkillActivateFixedPointWrap& row = *skill->SkillActivate;
  // One column decides for each condition: a player in a passive state is judged by
  // AllowPassiveState alone, and one in the air by AllowFlying alone.
  const bool isPassive = ActorDefine::IsPassiveState(player->ActionMgr->CurrentActionType());
  activeStateValid = isPassive ? row.AllowPassiveState() : row.AllowActiveState();
  groundValid = IsInAir(*player) ? row.AllowFlying() : row.AllowGround();
  // All slots must pass. A skill without MP caches passes too, since all_of is true for an empty
  // range.
  mpValid = std::ranges::all_of(skill->MpLimitCaches, [&](const auto& mp) { return HasMpFor(mp, *player); });
}

// A false flag waives its condition, so with all three false the answer is true. The conditions
// are still worked out first, so skill and player must not be null even then.
bool PlayerSkillUtility::CheckSkillCanCast(Ptr<PlayerSkill> skill, Ptr<PlayerObj> player, bool checkActiveState,
                                           bool checkOnGround, bool checkMP) {
  bool isActive = false, isOnGround = false, hasMp = false;
  GetSkillCastRequires(skill, player, isActive, isOnGround, hasMp);
  return (isActive || !checkActiveState) && (isOnGround || !checkOnGround) && (hasMp || !checkMP);
}

bool PlayerSkillUtility::CheckPlayerSkillInputDir(Ptr<ActorBase> actor, SkillInputDirType dirType) {
  // Comes before the switch, so without an input source even Any fails.
  if (!actor->Input) return false;
  const Fp2 dir = actor->Input->GetMoveDirSimple();
  // Multiplying by the facing turns left and right into front and back: stick x -0.9 with facing
  // -1 gives 0.9, which is Front.
  const Fp forward = dir.x * actor->DirFp();
  switch (dirType) {
    case SkillInputDirType::Any: return true;
    case SkillInputDirType::Up: return dir.y > stickThreshold;
    case SkillInputDirType::Down: return dir.y < -stickThreshold;
    case SkillInputDirType::Front: return forward > stickThreshold;
    case SkillInputDirType::Back: return forward < -stickThreshold;
    // Needs an exact zero. A stick at 0.3 is neither NoDir nor one of the four directions.
    case SkillInputDirType::NoDir: return dir == Fp2();
  }
  return false;
}

// Judges a direction handed in by the caller rather than the actor's current input, and has no
// threshold: y 0.1 is Up here but not in CheckPlayerSkillInputDir.
bool PlayerSkillUtility::StrictMatchPlayerSkillInputDir(Ptr<PlayerObj> player, Vector2 inputDir, SkillInputDirType dirType) {
  const float forward = inputDir.x * static_cast<float>(player->ActorDir->Dir());
  switch (dirType) {
    case SkillInputDirType::Any: return true;
    case SkillInputDirType::Up: return inputDir.y > 0;
    case SkillInputDirType::Down: return inputDir.y < 0;
    case SkillInputDirType::Front: return forward > 0;
    case SkillInputDirType::Back: return forward < 0;
    case SkillInputDirType::NoDir: return inputDir.x == 0 && inputDir.y == 0;
  }
  return false;
}

bool PlayerSkillUtility::CheckNextSkillPreOrderOK(Ptr<PlayerObj> player, Ptr<PlayerSkillChain> chain,
                                                  Ptr<PlayerSkill> skill) {
  if (!skill || !player) return false;
  // A starting skill may open an idle chain whatever its predecessors are. In other cases the
  // chain's current order must be listed in the skill's PreSkillOrder. The chain is read without a
  // test, so it must not be null.
  if (!chain->Cur.Skill && skill->IsStartingSkill()) return true;
  return Contains(skill->SkillActivate->PreSkillOrder(), chain->Cur.Order());
}

// The first match wins, by lowest group and then by place in the chain's list. Group 0 is not
// searched, and a null player ends the loop at once with an empty result.
Ref<PlayerSkill> PlayerSkillUtility::FindSkillByPotential(uint32_t potentialId, Ptr<PlayerObj> player) {
  for (int32_t group = 1; player && group < player->SkillMgr->Count(); ++group) {
    const Ptr<PlayerSkillChain> chain = (*player->SkillMgr)[group];
    if (!chain) continue;
    for (const Ref<PlayerSkill>& skill : chain->SkillList) {
      if (Contains(skill->SkillActivate->ReqTriggerId(), static_cast<int32_t>(potentialId))) return skill;
    }
  }
  return {};
}

// Goes through the skill to the chain that owns it, so it finds the same first match as
// FindSkillByPotential.
Ptr<PlayerSkillChain> PlayerSkillUtility::GetSkillChainByPotential(uint32_t potentialId, Ptr<PlayerObj> player) {
  const Ref<PlayerSkill> skill = FindSkillByPotential(potentialId, player);
  return skill ? skill->Owner : nullptr;
}

// ---- Rows

// Its rows are in the order of their levels. Between two of them there is a copy of the lower one.
Ref<SkillAttrFixedPointWrap> PlayerSkillUtility::GetSkillAttrLerp(uint32_t actorId, int32_t group, int32_t attrOrder,
                                                                  Fp level) {
  std::vector<Ref<SkillAttrFixedPointWrap>> rows;
  for (const Ref<SkillAttrFixedPointWrap>& row : XlsxFixedPoint::Xlsx::SkillAttrFixedPoint().All()) {
    if (row->ActorId() == actorId && row->Order() == attrOrder && Contains(row->SkillGroup(), group)) {
      rows.push_back(row);
    }
  }
  if (rows.empty()) return {};
  // Walks down from the highest row to the last one not above the level: with rows for 1, 5 and
  // 10, level 7 stops at 5. A level below the first row stops at that row.
  size_t i = rows.size() - 1;
  while (i > 0 && Fp(rows[i]->Level()) > level) --i;
  SkillAttrFixedPointWrap& low = *rows[i];
  // No blending above the last row, below the first, or within 0.001 of a row's own level. The row
  // is then returned as it is, without a Clone.
  if (i + 1 == rows.size() || level - Fp(low.Level()) < Fp::Point001) return rows[i];

  SkillAttrFixedPointWrap& high = *rows[i + 1];
  // Level 7 between rows 5 and 10 gives t = 2 / 5 = 0.4, so damages of 100 and 200 blend to 140.
  // The divisor is positive: the walk above left the high row over the level, and the low row is
  // under it by at least 0.001.
  const Fp t = (level - Fp(low.Level())) / (high.Level() - low.Level());
  const Ref<SkillAttrFixedPointWrap> between = low.Clone();
  // Just the stored level is rounded. The values are blended with the exact one, so level 7.4 is
  // labelled 7 but keeps its fraction in the numbers.
  between->SetLevel(MathFpExtra::RoundToInt(level));
  List<Fp>& values = between->Value();
  values = low.Value();
  // Stops at the shorter list: further values of the low row stay unblended, and further ones of
  // the high row are left out.
  for (size_t k = 0; k < std::min(values.size(), high.Value().size()); ++k) {
    values[k] = values[k] + t * (high.Value()[k] - values[k]);
  }
  between->SetDamage(low.Damage() + t * (high.Damage() - low.Damage()));
  return between;
}

Ref<SkillActivateFixedPointWrap> PlayerSkillUtility::TeacherSkillToSkillActivate(
    int32_t actorId, const Ref<SkillFromTeacherFixedPointWrap>& row, int32_t group) {
  // Any group other than CustomUse1 gets the second input name of the current mode.
  const bool isFirst = group == static_cast<int32_t>(PlayerSkillGroup::CustomUse1);
  const char* input = PvpDefine::IsPVPGameMode() ? (isFirst ? "PvPSummonerSkill" : "PvPSummonerWrath")
                                                 : (isFirst ? "CustomUse1" : "CustomUse2");
  // Building the same type as an ordinary skill row lets teacher skills go through the same code,
  // such as the MP and state checks above.
  const Ref<SkillActivateFixedPointWrap> skill = SkillActivateFixedPointWrap::Create();
  skill->SetAction(row->Act());
  const Ref<SkillMpSlotFixedPointWrap> mp = skill->Mps().Add();
  // The group number doubles as the MP slot, so the skill draws on the slot numbered like its
  // group.
  mp->SetSlot(group);
  mp->SetLimit(row->MpLimit());
  mp->SetMpChange(row->MpChange());
  skill->SetAllowGround(row->AllowGround());
  skill->SetAllowFlying(row->AllowFlying());
  skill->SetAllowActiveState(row->AllowActiveState());
  skill->SetAllowPassiveState(row->AllowPassiveState());
  skill->SetGroup(group);
  skill->SetOrder(row->Order());
  skill->SetActorId(static_cast<uint32_t>(actorId));
  skill->SetInput(input);
  // The teacher row has a single icon while the skill row holds a list, so both entries get the
  // same picture.
  for (int i = 0; i < 2; ++i) {
    const auto icon = skill->Icon().Add();
    icon->SetAtlas(row->Icon()->Atlas());
    icon->SetSprite(row->Icon()->Sprite());
  }
  skill->SetBulletId(row->BulletId());
  skill->SetBulletAction(row->BulletAction());
  skill->SetMutelist(row->Mutelist());
  skill->SetPreScriptCall(row->PreScriptCall());
  skill->SetPreScriptCallParams(row->PreScriptCallParams());
  skill->SetStartScriptCall(row->StartScriptCall());
  skill->SetStartScriptCallParams(row->StartScriptCallParams());
  for (const std::string& buff : row->BuffList()) skill->BuffList().Add(buff);
  // The trigger names carry the group number: group 5 gives Start_5 and End_5.
  skill->StartTrigger().Add("Start_" + std::to_string(group));
  skill->ExitTrigger().Add("End_" + std::to_string(group));
  skill->SetAutoTurn(1);
  return skill;
}

// ---- Displays

void PlayerSkillUtility::TipSkillMpNotEnough(Ptr<PlayerObj> player, int32_t group) {
  // Requests during the pause are dropped, not queued, so repeated presses do not stack up
  // effects.
  if (!player || player->ActionCountDown->GetCountDown(tipCountDown) > Fp::Zero) return;
  // One countdown serves all groups and starts before the switch, so a call for a group without an
  // effect also delays the next tip.
  player->ActionCountDown->SetCountDown(tipCountDown, tipPause);
  const Fp2 top = player->GetGlobalPosByBindPosType(ActorBindPos::Top);
  switch (static_cast<PlayerSkillGroup>(group)) {
    case PlayerSkillGroup::Skill1:
    case PlayerSkillGroup::CustomUse1:
    case PlayerSkillGroup::CustomUse2:
    case PlayerSkillGroup::Summon:
      if (BattleBase::Cur && BattleBase::Cur->BattleScene) {
        BattleBase::Cur->BattleScene->StartSceneEffect("Scene/text_603", top, Fp2::one);
      }
      break;
    case PlayerSkillGroup::Ultra: BattleUtils::PlayTextEffect("Scene/text_604", top, ""); break;
    default: break;
  }
}

bool PlayerSkillUtility::IsSkillReady(Ptr<PlayerSkill> skill, Ptr<PlayerObj> player) {
  // Hidden slots are skipped, so this can be true while CheckSkillCanCast still fails for lack of
  // summoning MP. Without a player, a skill is ready just when it has no shown slot.
  return skill && std::ranges::all_of(skill->MpLimitCaches, [&](const PlayerSkillMpSlotCache& mp) {
           return !IsShown(mp) || (player && HasMpFor(mp, *player));
         });
}

// Adds one value for each shown slot, in cache order, and nothing for a skill without any. The
// caller must cope with an unchanged list.
void PlayerSkillUtility::GetSkillMpProgress(Ptr<PlayerSkill> skill, Ptr<PlayerObj> player, List<float>& progress) {
  if (!skill || !player) return;
  for (const PlayerSkillMpSlotCache& mp : skill->MpLimitCaches) {
    if (IsShown(mp)) progress.push_back(static_cast<float>(MpProgress(mp, player->Attr->GetMP(mp.Slot))));
  }
}

void PlayerSkillUtility::GetPotentialCD(uint32_t potentialId, Ptr<PlayerObj> player, List<float>& progress) {
  const Ref<PlayerTriggerNode> trigger = player ? FindPotential(potentialId, *player) : Ref<PlayerTriggerNode>();
  if (!trigger) return;
  // A visible cooldown takes precedence over MP: 3 remaining of 10 adds 0.7. If CheckShowCD
  // refuses it, the MP cost below decides.
  if (trigger->CDRemain > Fp::Zero && CheckShowCD(trigger)) {
    progress.push_back(static_cast<float>(Fp::One - trigger->CDRemain / trigger->LastCDMax));
    return;
  }
  // A zero in the trigger's own parameters counts as unset, and the value is then taken from
  // ExtData if there is one.
  const auto read = [&](const char* key) {
    const int32_t own = trigger->ParamSet->GetI(key);
    return own == 0 && trigger->ExtData ? trigger->ExtData->GetI(key) : own;
  };
  const int32_t slot = read("costslot"), cost = read("cost");
  if (slot == 0) return;
  const Fp mp = player->Attr->GetMP(slot);
  // With a cost of 50, 20 MP gives 0.4, enough MP gives exactly 1, and negative MP is raised to 0.
  progress.push_back(mp >= Fp(cost) ? 1 : static_cast<float>(MathFp::max(mp / cost, Fp::Zero)));
}

bool PlayerSkillUtility::CheckShowCD(Ptr<PlayerTriggerNode> trigger) {
  // Without an icon and a bless id there is nothing to show, whatever the display type says.
  if (trigger->Icon.empty() || trigger->BlessID == 0) return false;
  switch (trigger->Conf->UIShowType) {
    case PlayerBattleTriggerUIShowType::CD: return true;
    // Strictly longer: a cooldown of exactly 1 stays hidden.
    case PlayerBattleTriggerUIShowType::CDLongerThan1: return trigger->LastCDMax > Fp::One;
    case PlayerBattleTriggerUIShowType::None:
    case PlayerBattleTriggerUIShowType::HideCD: break;
  }
  return false;
}

}  // namespace zarn
