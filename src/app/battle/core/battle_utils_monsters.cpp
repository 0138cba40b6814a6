/*
 * Brings monsters into the battle, finds or kills actors in it, and fills in player attributes and
 * skills that come from outside the battle. Both ways of spawning gather their input in a
 * MonsterStartParams, let PlayerObjMgr create the actor, adjust it, and announce it last, so
 * listeners meet a finished monster. They need a current battle, and return null when the config
 * row is missing or creation fails.
 */
#include "app/battle/action/action_mgr.h"
#include "app/battle/actor/actor_attr_mgr.h"
#include "app/battle/actor/actor_tag_mgr.h"
#include "app/battle/buff/buff_mgr.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/core/battle_utils.h"
#include "app/battle/core/player_obj_mgr.h"
#include "app/battle/player/player_obj.h"
#include "app/battle/player/player_skill_mgr.h"
#include "app/battle/spawn/spawn_attempt.h"
#include "config/xlsx_fixed_point/monster_config.h"
#include "config/xlsx_fixed_point/skill_activate.h"
#include "config/xlsx_fixed_point/skill_damage.h"
#include "framework/debug/log_tool.h"
#include "host/settings/settings_manager.h"
#include "math/support/pvp_define.h"
#include "math/trace/fsp_debuger.h"

namespace zarn {
namespace {

using Moxa::Debug::LogTool;

// The caller's parameters are merged into the start's own set, so entries added to that set later
// do not go into the caller's.
Ref<MonsterStartParams> StartOf(const Ref<MonsterConfigFixedPointWrap>& row, Fp2 pos, Fp dir, int32_t group,
                                const Ref<ParamSet>& paramSet) {
  auto start = MakeRef<MonsterStartParams>();
  start->MonsterConfig = row;
  start->Pos = pos;
  start->Dir = dir;
  start->Group = group;
  if (paramSet) start->ParamSet->MergeFrom(paramSet);
  return start;
}

// Whom a new monster looks at.
Ptr<PlayerObj> HeroNearX(const BattleBase& battle, Fp x) {
  // PlayerSelf is a different hero for each participant online, so there the choice rests on
  // positions, which all of them share. Heroes with another root caster are skipped, and on equal
  // distance the earlier one in ActorList stays.
  if (!PvpDefine::IsOnlineMode()) return battle.PlayerSelf;
  Ptr<PlayerObj> nearest;
  Fp distance = 9999;
  for (const Ref<ActorBase>& actor : battle.PlayerObjMgr->ActorList) {
    const Ptr<PlayerObj> player = actor->AsPlayer();
    if (!player || player->PlayerObjType != PlayerObjType::MainHero || player->RootCaster() != player) continue;
    const Fp own = Fp::Abs(player->PositionFp().x - x);
    if (own < distance) {
      nearest = player;
      distance = own;
    }
  }
  return nearest;
}

// A hero at 3 and a monster at 5 give -1. With no hero, or one at the very same x, the result is
// 1, so the direction is never 0.
Fp DirTowardsHero(const BattleBase& battle, Fp x) {
  const Ptr<PlayerObj> hero = HeroNearX(battle, x);
  const int32_t side = hero ? Fp::Sign(hero->PositionFp().x - x) : 0;
  return side == 0 ? Fp::One : Fp(side);
}

template <class Buffs> void AddBuffs(PlayerObj& monster, const Buffs& buffs) {
  for (const auto& buff : buffs) {
    if (!buff.Idx.empty()) monster.BuffMgr->AddBuff(BuffStartParam(buff));
  }
}

}  // namespace

// The group is read from paramSet and is 0 without one. A summoned monster takes its summoner's
// faction and base attack after creation, so these replace whatever creation had set.
Ptr<PlayerObj> BattleUtils::SpawnMonster(int32_t monsterId, Fp2 pos, Fp dir, int32_t levelOverride, Ptr<PlayerObj> summoner,
                                         Ptr<ActorAttrBaseSet> attrOverride, Ref<ParamSet> paramSet,
                                         const std::string& bornAction, const std::string& aiOverride, bool notify) {
  FSP_TRACK(313, monsterId, pos, dir, levelOverride);
  const Ref<MonsterConfigFixedPointWrap> row = XlsxFixedPoint::Xlsx::MonsterConfigFixedPoint().Get(monsterId);
  if (!row) {
    LogTool::LogError("GamePlay", "MonsterConfig not found by:" + std::to_string(monsterId));
    return {};
  }
  const Ref<MonsterStartParams> start = StartOf(row, pos, dir, paramSet ? paramSet->GetI("group") : 0, paramSet);
  start->AttrOverride = attrOverride;
  start->LevelOverride = levelOverride;
  start->Caster = summoner;
  start->BornActionOverride = bornAction;
  start->AIOverride = aiOverride;
  const Ref<BattleBase> battle(BattleBase::Cur);
  const Ptr<PlayerObj> monster = battle->PlayerObjMgr->CreateMonsterActor(start);
  if (!monster) return {};
  if (summoner) {
    monster->ChangeFaction(summoner->Faction);
    monster->Attr->SetAttackBase(summoner->Attr->AttackBase());
  }
  // Stays behind the summoner's changes so that listeners see the final faction and attack.
  if (notify) battle->NotifyPlayerSpawn(monster);
  return monster;
}

// A missing row is only a warning here. The item's faction, AI and born action are applied after
// creation, each of the last two only if the item names one.
Ptr<PlayerObj> BattleUtils::SpawnMonsterBySpawnRegionOutputItem(const SpawnMonsterAttemptItem& attempt, int32_t group,
                                                                Ref<ParamSet> paramSet) {
  FSP_TRACK(314, attempt.Pos, attempt.Dir, group);
  const SpawnRegionMonsterItem& data = *attempt.Data;
  const Ref<MonsterConfigFixedPointWrap> row =
      XlsxFixedPoint::Xlsx::MonsterConfigFixedPoint().Get(data.MonsterID, XlsxReader::ErrType::Warning);
  if (!row) return {};
  const Ref<BattleBase> battle(BattleBase::Cur);
  // A direction of 0 stands for no choice, and the monster then faces a hero.
  const Fp dir = attempt.Dir == Fp::Zero ? DirTowardsHero(*battle, attempt.Pos.x) : attempt.Dir;
  const Ref<MonsterStartParams> start = StartOf(row, attempt.Pos, dir, group, paramSet);
  // Set after the merge in StartOf, so the item's tag comes on top of one from paramSet.
  if (!data.Tag.empty()) start->ParamSet->Set("Tag", data.Tag);
  const Ptr<PlayerObj> monster = battle->PlayerObjMgr->CreateMonsterActor(start);
  if (!monster) return {};

  monster->MonsterScore = static_cast<int32_t>(MathFp::round(attempt.MonsterScore));
  monster->ChangeFaction(static_cast<int32_t>(data.Faction));
  if (!data.AI.empty()) monster->StartAI(data.AI, true, false);
  if (!data.BornAct.empty()) monster->ActionMgr->ChangeAction(data.BornAct);
  // Buffs brought by the attempt replace those of the item rather than adding to them. Online the
  // item's own buffs are not used at all, so an attempt without buffs gives the monster none.
  if (attempt.Buffs) AddBuffs(*monster, *attempt.Buffs);
  else if (!PvpDefine::IsOnlineMode()) AddBuffs(*monster, data.Buffs);
  battle->NotifyPlayerSpawn(monster);
  return monster;
}

// The result counts all actors found for the caster, whatever HP they had before. Their HP is set
// to 0 here, and their removal is left to others.
int32_t BattleUtils::KillSummonedPlayersByCaster(Ptr<PlayerObj> caster) {
  FSP_TRACK(315);
  if (!caster) return 0;
  const PlayerObjMgr::Actors& summoned = BattleBase::Cur->PlayerObjMgr->FindPlayersByCaster(caster);
  for (const Ptr<ActorBase>& actor : summoned) actor->Attr->SetHP(0);
  return summoned.Count();
}

// Returns the first match in ActorList, not the farthest one out. Monsters of group 0 and inactive
// ones do not count.
Ptr<PlayerObj> BattleUtils::GetAMonsterOutsideSceneBounds() {
  FSP_TRACK(316);
  if (!BattleBase::Cur) return {};
  for (const Ref<ActorBase>& actor : BattleBase::Cur->PlayerObjMgr->ActorList) {
    const Ptr<PlayerObj> player = actor->AsPlayer();
    const bool isMonster = player && player->GroupID != 0 && player->TagMgr->HasTag("Monster") &&
                           player->Faction == static_cast<int32_t>(ActorFaction::Monster) &&
                           player->LogicActiveState();  // some wait there for their time
    if (isMonster && !BattleBase::Cur->PlayerMoveBounds.Contains(player->PositionFp())) return player;
  }
  return {};
}

void BattleUtils::ApplyTeacherSkillsToPlayer(Ptr<PlayerObj> player, int32_t skill1, int32_t skill1ActorId,
                                             int32_t skill1Level, int32_t skill2, int32_t skill2ActorId,
                                             int32_t skill2Level) {
  FSP_TRACK(317, skill1, skill1ActorId, skill1Level, skill2, skill2ActorId, skill2Level);
  const FinalActorAttr& attr = player->Attr->FinalAttr;
  // The multiplier turns the teacher's attack into a share of the player's own base: 150 against
  // an AtkBase of 100 gives 1.5. AtkBase must therefore not be 0 for a slot in use. An unused slot
  // is still written, with zeros and a multiplier of 1, so that no earlier chain stays in it.
  const auto build = [&](PlayerSkillGroup group, bool isUsed, int32_t actorId, int32_t skill, int32_t level,
                         EAttrType attack) {
    const int32_t slot = static_cast<int32_t>(group);
    if (isUsed) {
      const Fp damageMul = attr[attack] / attr[EAttrType::AtkBase];
      player->SkillMgr->InitTeacherSkillChainFp(actorId, skill, slot, Fp(level), damageMul);
    } else {
      player->SkillMgr->InitTeacherSkillChainFp(0, 0, slot, 0, 1);
    }
  };
  build(PlayerSkillGroup::CustomUse1, skill1 != 0, skill1ActorId, skill1, skill1Level, EAttrType::TeacherAttack1);
  build(PlayerSkillGroup::CustomUse2, skill2 >= 2, skill2ActorId, skill2, skill2Level, EAttrType::TeacherAttack2);
}

// Reads the settings of this machine, which other participants in an online battle cannot know,
// hence the refusal there. The values go into OriAttr; without refreshAttr the caller has to
// refresh before they reach the final attributes.
void BattleUtils::InitPlayerAutoSummonAttrFromSettings(Ptr<PlayerObj> player, bool refreshAttr) {
  FSP_TRACK(318, refreshAttr);
  if (PvpDefine::IsOnlineMode()) {
    return LogTool::LogError("GamePlay", "InitPlayerAutoSummonAttrFromSettings invalid in OnlineMode!");
  }
  const Ref<MiscSettings> settings = SettingsManager::Instance()->MiscSettings;
  ActorAttrBaseSet& attr = player->Attr->OriAttr;
  attr[EAttrType::AutoSummonTentacle] = Fp(static_cast<int32_t>(settings->AutoSummonTentacle()));
  attr[EAttrType::AutoSummonLight] = Fp(static_cast<int32_t>(settings->AutoSummonLight()));
  attr[EAttrType::RcDisableAutoJumpDrop] = Fp(static_cast<int32_t>(settings->RcDisableAutoJumpDrop()));
  if (refreshAttr) player->Attr->RefreshWithBuffAttr(&player->BuffMgr->BuffAttr);
}

// The damage row's group wins unless it is 0: 7 over 3 gives 7, 0 over 3 gives 3. Without an
// activate row the result is 0, even if the damage row has a group.
int32_t BattleUtils::SkillGroupIdMerge(Ref<SkillDamageFixedPointWrap> damage, Ref<SkillActivateFixedPointWrap> activate) {
  FSP_TRACK(319);
  if (!activate) return 0;
  return damage && damage->SkillGroupId() != 0 ? damage->SkillGroupId() : activate->Group();
}

}  // namespace zarn
