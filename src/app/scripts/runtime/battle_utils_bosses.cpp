/*
 * Sets up and clears away what is special to boss fights: buffs for the boss, passives switched
 * off, a camera that shows both sides, and extra elites. The entries ask BattleBase::Cur for
 * players or tagged actors on every call and keep nothing in between, so a battle has to be
 * running. Both FTG setups end by clearing the surrounding bullets. Elites are spawned with the
 * tag EliteGen, and by that tag they are found again when they have to go.
 */
#include "app/battle/actor/actor_attr_mgr.h"
#include "app/battle/camera/camera_follow_multi.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/core/battle_utils.h"
#include "app/battle/core/player_obj_mgr.h"
#include "app/battle/level_script/get_var_util.h"
#include "app/battle/map/map_element.h"
#include "app/battle/player/actor_target_mgr.h"
#include "app/battle/player/trigger/player_trigger_mgr.h"
#include "app/battle/world/world_mgr.h"
#include "app/scripts/runtime/battle_utils_js.h"
#include "app/scripts/runtime/buffs.h"
#include "app/scripts/runtime/held.h"
#include "app/scripts/runtime/scans.h"
#include "app/scripts/runtime/triggers.h"
#include "config/xlsx/base_actor_conf.h"
#include "config/xlsx/elite_monster_boss_id_belong_conf.h"
#include "config/xlsx/st_talent.h"
#include "math/trace/fsp_debuger.h"

namespace zarn {
namespace {

using Players = List<Ptr<PlayerObj>>;

// Null when nobody carries the tag. The callers check this before they change anything.
Ptr<PlayerObj> FirstBoss() {
  const auto& bosses = BattleBase::Cur->PlayerObjMgr->FindPlayersByTag("boss");
  return bosses.empty() ? nullptr : AsPlayer(bosses[0]);
}

Ptr<MapElement> FindElement(const char* name) { return BLLInstruction_GetVarUtil::GetMapElementByNameParam(name, nullptr); }

// The camera keeps both sides of the fight in view.
void ShowFighters(const Ptr<MapElement>& focus, const Players& players, const Ptr<PlayerObj>& boss) {
  const Ptr<CameraFollowMultiPlayer> camera = focus->gameObject().GetComponent<CameraFollowMultiPlayer>();
  if (!camera) return;
  const Ptr<PlayerObj> self = BattleBase::Cur->GetPlayerSelf();
  // Assigning starts the list afresh, so a second call doesn't pile up followers. The own player
  // goes in here and is skipped in the loop, so it is followed once.
  camera->PlayerFollowing = {self};
  for (const auto& player : players) {
    if (player != self) camera->PlayerFollowing.push_back(player);
  }
  camera->PlayerFollowing.push_back(boss);
}

// In reach of the fight, and on the ground when there is some below.
Fp2 ElitePlace(const PlayerObj& boss, bool left, bool isFinalBoss, std::string& bornAction) {
  const RectFp bounds = BattleBase::Cur->PlayerMoveBounds;
  Fp2 place = boss.PositionFp() + Fp2{left ? 4 : -4, Fp::Point5};
  // The random shift comes before the clamp, so even a shifted elite stays inside the bounds.
  if (isFinalBoss) place.x += BattleUtils::RandomRange(-8, 8);
  // Keeps one unit away from either side. With m_XMin 0 and m_Width 20, a place at x = 22 becomes
  // 19.
  place.x = MathFp::max(bounds.m_XMin + 1, MathFp::min(place.x, bounds.m_XMin + bounds.m_Width - 1));
  place.y = MathFp::max(bounds.m_YMin, MathFp::min(place.y, bounds.m_YMin + bounds.m_Height));
  const RaycastHit2DWarp ground = BattleUtils::RayCastGround(place, {0, -1}, 8, 0, false);
  // Depends on the ray alone: with no ground within 8 units below, the elite keeps its place in
  // the air and enters with "drop".
  bornAction = ground ? "born" : "drop";
  if (ground) place = ground.point;
  // Raised after the ground was found, otherwise the snap to the ground would undo it. The bounds
  // are not applied again.
  if (isFinalBoss) place.y += BattleUtils::RandomRange(1, 4);
  return place;
}

}  // namespace

// Passives of the players also strengthen the boss of their team.
void BattleUtilsJs::SubossAddBuffTeam() {
  FSP_TRACK(3568);
  const Players players = BattleBase::Cur->GetAllMainPlayers();
  const Ptr<PlayerObj> boss = FirstBoss();
  if (players.empty() || !boss) return;
  // A family gives at most one buff: the first player who has the passive settles the strength,
  // and the break keeps a second owner from adding another. The buff id is the family with a 1
  // behind it: 8401 * 10 + 1 = 84011.
  for (const int family : {8401, 8402, 8403, 8404, 8405}) {
    for (const auto& player : players) {
      const TriggerRef passive = Trigger(player, family);
      if (!passive) continue;
      AddBuff(boss, {std::to_string(family * 10 + 1), 999, passive.v(0), players[0]});
      break;
    }
  }
}

void BattleUtilsJs::DisablePassiveBless() {
  FSP_TRACK(3569);
  const Players players = BattleBase::Cur->GetAllMainPlayers();
  for (const auto& player : players) {
    for (const auto& node : player->TriggerMgr->FindTriggersByTriggerGroup(EPlayerTriggerGroup::Behit, false)) {
      node->Inactive = true;
    }
    // Goes through the rows of all heroes, not just the player's own. The second talent's id times
    // ten opens a range of ten trigger ids: talent 123 covers 1230 to 1239. Heroes without a
    // second talent yield 0 and are skipped.
    for (const auto& hero : Xlsx::BaseActorConf()) {
      const auto talents = hero.Talents();
      const int32_t second = talents.Count() >= 2 ? static_cast<int32_t>(talents[1].Id()) : 0;
      if (second < 1) continue;
      const auto node = player->TriggerMgr->FindTriggerByIdxRange(second * 10, second * 10 + 9, true, false);
      if (node) node->Inactive = true;
    }
  }
}

void BattleUtilsJs::ShowBattleFtgVADTeam() {
  FSP_TRACK(3570);
  const Players players = BattleBase::Cur->GetAllMainPlayers();
  const Ptr<PlayerObj> boss = FirstBoss();
  const Ptr<MapElement> focus = FindElement("FTGCameraFocus");
  // Without players, boss or focus nothing happens at all, and the bullets stay too.
  if (players.empty() || !boss || !focus) return;
  ShowFighters(focus, players, boss);
  if (const Ptr<MapElement> left = FindElement("FTGLeft")) {
    for (int i = 0; i < players.Count(); ++i) {
      // Lines the players up one unit apart: the first on the element, the second at x + 1, so
      // they don't stand in each other. Without the element they stay where they are.
      players[i]->SetPositionFp(left->GetGlobalPosFp() + Fp2{i, 0});
      players[i]->SetDirFp(1);
    }
  }
  DeleteHuDie();
}

// Works like the VAD setup, but leaves the players where they stand and picks its focus from two
// elements.
void BattleUtilsJs::ShowBattleFtgLeijiTeam() {
  FSP_TRACK(3571);
  const Players players = BattleBase::Cur->GetAllMainPlayers();
  const Ptr<PlayerObj> boss = FirstBoss();
  if (players.empty() || !boss) return;
  const Ptr<MapElement> desktop = FindElement("FTGCameraFocusPc"), mobile = FindElement("FTGCameraFocusMobile");
  desktop->gameObject().SetActive(false);
  mobile->gameObject().SetActive(true);
  ShowFighters(mobile, players, boss);
  DeleteHuDie();
}

void BattleUtilsJs::DeleteHuDie() {
  FSP_TRACK(3572);
  // No owner is given here, so the bullets are picked by their tag.
  for (const auto& bullet : OwnBullets({}, "surroundbullet")) bullet->DeactivateOnDeadEnd();
  const Players players = BattleBase::Cur->GetAllMainPlayers();
  for (const auto& player : players) {
    if (const TriggerRef passive = Trigger(player, 8040)) passive->SetCD(0, 10);
  }
}

void BattleUtilsJs::DeleteIceBullet() {
  FSP_TRACK(3573);
  for (const auto& bullet : OwnBullets({}, "icebullet")) bullet->DeactivateOnDeadEnd();
}

// Draws one elite from the boss's row, spawns it near the player and returns the score it is
// worth. The score is returned even when the spawn fails.
Fp BattleUtilsJs::GenerateBossEliteMonsterOnce(Ptr<PlayerObj> player, int32_t bossId, bool left, bool isFinalBoss,
                                               bool isDifficult) {
  FSP_TRACK(3574, bossId, left, isFinalBoss, isDifficult);
  const Ptr<Buff> sign = FindBuff(player, "BossGenAttackSign");
  std::string bornAction;
  const Fp2 place = ElitePlace(*player, left, isFinalBoss, bornAction);
  const auto elites = Xlsx::EliteMonsterBossIdBelongConf().Get(bossId, XlsxReader::ErrType::Info);
  // One index serves both lists, so the score belongs to the monster drawn.
  const int32_t index = BattleUtils::RandomRangeInt(0, elites.MonsterId().Count());
  const Fp score = Fp::Convert(elites.Score()[index]);
  const bool hasRooms = static_cast<bool>(BattleBase::Cur->WorldMgr);
  const Ref<ParamSet> params = MakeParams({{"group", hasRooms ? player->GroupID : 0}, {"Tag", "EliteGen,NoCopy"}});
  const Ptr<PlayerObj> elite = BattleUtils::SpawnMonster(elites.MonsterId()[index], place, player->DirFp(), 0, player, {},
                                                         params, bornAction, "", true);
  if (!elite) return score;

  // The player was only needed as summoner for the spawn. From here on the elite has no caster and
  // is its own root, so a search by caster no longer leads from the player to it.
  elite->SetCaster(nullptr);
  elite->SetRootCaster(elite);
  ParamsOf(elite).Set("EliteScore", score);
  if (elite->BaseID() >= 1) {
    elite->TargetMgr->SetTarget(ScanOne(player, {Box(999, 999), ActorTargetSort::Random}));
    if (!isFinalBoss) {
      // Only elites outside the final boss fight get this negative strength. The difficult extras
      // depend on it too: a final boss elite gets neither, whatever isDifficult says.
      AddBuff(elite, {"80691_BossFightGen", 999, -Fp::Point5});
      if (isDifficult) {
        AddBuff(elite, {"5101", 9999, Fp::Point5});
        AddBuff(elite, {"1301", 9999, Fp::Point2 + Fp::Point05});
      }
    }
    // Passes on the duration of the player's sign, but not its strength, which stays at the
    // default of 1.
    if (sign) AddBuff(elite, {"BossGenAttackSign", sign->Duration()});
  }
  if (hasRooms) elite->GroupID = player->GroupID;
  return score;
}

void BattleUtilsJs::DeleteEliteGenMonsters() {
  FSP_TRACK(3575);
  // Takes their health instead of deactivating them on the spot.
  for (const auto& elite : BattleBase::Cur->PlayerObjMgr->FindPlayersByTag("EliteGen")) elite->Attr->SetHP(0);
}

}  // namespace zarn
