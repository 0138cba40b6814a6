#pragma once

#include <memory>
#include <optional>
#include <string>

#include "app/battle/player/player_obj.h"
#include "app/battle/player/trigger/player_trigger_node.h"

class STFesActor;

namespace zarn {

// What scripts need of the battle as a whole: summoning, moving players and what belongs to them, questions about the
// current run, and what passives make of a count.
class BattleUtilsJs {
 public:
  struct SummonMonsterParams {
    int32_t id = 0;
    Fp x, y;
    bool isLocal = false;            // around the summoner
    bool ignoreSummonerDir = false;  // then not turned by its facing
    int32_t dir = 0;                 // 0: towards a player, -2: towards the summoner
    int32_t group = 0;
    std::string bornAct, ai;         // empty: as its row says
    bool useSummonerAttr = false;
    std::string skinOverride;

    void ParseJsonObj(const Json& paramIn);
  };

  // ---- Summoning and moving
  static Ptr<PlayerObj> SummonMonster(Ptr<ActorBase> actor, const SummonMonsterParams& paramsTable);
  static void PlayerWormHoleMove(Ptr<ActorBase> plo, Fp2 vFrom, Fp2 vTo, Fp speed, Ptr<ActorBase> teleporter,
                                 std::optional<bool> startFromCenter, const std::string& addBuff);
  static void TeleportBulletsAfterPlayerSelfTeleport(Ptr<PlayerObj> plself, Ptr<BattleBase> btt);
  static void TeleportSummonedPlayersAfterPlayerSelfTeleport(Ptr<PlayerObj> plself, Ptr<BattleBase> btt);
  static void DestroySummonedPlayersByCaster(Ptr<PlayerObj> caster, Ptr<BattleBase> btt, bool immediate);
  static void CheckFixMonsterOutsideBounds();
  static void CheckFixPlayerSelfOutsideBounds();

  // ---- What is seen and heard
  static void InitPostProcess(Ptr<PlayerObj> pl);
  static void SetAvatarLight();
  static void PlayerSelfPlayDeadAudio(Ptr<PlayerObj> playerSelf);

  // ---- Questions
  static Ptr<PlayerObj> GetOtherPlayerObj(Ptr<PlayerObj> selfPlayer);
  static int32_t GetCurrentAp(Ptr<PlayerObj> player);
  static int32_t GetSanBuffCount();
  static std::optional<List<int32_t>> GetTeacherSkills(std::shared_ptr<const ::STFesActor> fesActor);
  static Ptr<ActorBase> CreateGainBall(Ptr<PlayerObj>, Fp2, int32_t, const std::string&, Fp, Fp) { return {}; }

  // ---- Passives whose strength hangs on a count. They also write what is displayed beside the passive.
  static void tr4301_AddDamageByHealthFlaskUseCount(Ptr<PlayerObj> player, Ptr<PlayerTriggerNode> tr4301);
  static void tr4302_AddDamageByBlessSerieCount(Ptr<PlayerObj> player, Ptr<PlayerTriggerNode> tr4302);
  static void tr4310_AddDamageBySanBuffCount(Ptr<PlayerObj> player, Ptr<PlayerTriggerNode> tr4310, int32_t count);
  static void tr4312_AddMaxHpByPerfectTimes(Ptr<PlayerObj> player, Ptr<PlayerTriggerNode> tr4312, int32_t perfectTimes);
  static void tr4313_AddDamageByDoubleBlessCount(Ptr<PlayerObj> player, Ptr<PlayerTriggerNode> tr4313,
                                                 int32_t doubleBlessCount);
  static void tr4314_AddDamageByCurrentCoin(Ptr<PlayerObj> player, Ptr<PlayerTriggerNode> tr4314, int32_t coinNum);
  static void tr9014_AddAtkDamageByHpMax(Ptr<PlayerObj> player, Ptr<PlayerTriggerNode> tr9014);
  static void tr9015_AddSkillDamageByHpMax(Ptr<PlayerObj> player, Ptr<PlayerTriggerNode> tr9015);
  static int32_t GetBlessSerieCount(Ptr<PlayerObj> player);
  static void ApplyPotentialDamageAttrToPlayer(const List<uint32_t>& potentialIds, Ptr<PlayerObj> pl);
  static void BuffAddHpMaxOrShield_5101(Ptr<PlayerObj> pl, Fp armorAddR, Fp buffStr, Fp buffDur);

  // ---- Boss fights
  static void SubossAddBuffTeam();
  static void DisablePassiveBless();
  static void ShowBattleFtgVADTeam();
  static void ShowBattleFtgLeijiTeam();
  static void DeleteHuDie();
  static void DeleteIceBullet();
  static Fp GenerateBossEliteMonsterOnce(Ptr<PlayerObj> player, int32_t bossId, bool left, bool isFinalBoss,
                                         bool isDifficult);  // its score
  static void DeleteEliteGenMonsters();
};

}  // namespace zarn
