#pragma once

#include <optional>
#include <string>

#include "app/battle/player/target_scan.h"
#include "app/battle/player/trigger/player_trigger_node.h"
#include "app/scripts/runtime/held.h"
#include "engine/scene/vectors.h"
#include "fixed/rect_fp.h"

namespace zarn {

class VFXActorLink;

// The passives that one chain of reactions has fired already. What they make carries it on, so that none fires twice.
class TriggerChain : public Object {
 public:
  List<int32_t> Ids;  // sorted

  bool Has(int32_t id) const;
  // The chain as it goes on after this passive: a new one. None when the passive was in it already.
  HIDDEN static Ref<TriggerChain> Fire(const Ptr<TriggerChain>& chain, int32_t id);

  HIDDEN static constexpr const char* Key = "activatedTriggers";
  HIDDEN static Ptr<TriggerChain> Of(const Ptr<ActorBase>& actor);  // that it carries; none
};

// The enemies that a player's shadow holds together, in the order in which they were caught.
class ShadowChain : public Object {
 public:
  HIDDEN List<Held<ActorBase>> Actors;

  HIDDEN static constexpr const char* Key = "ShadowChainActors";
  HIDDEN static Ptr<ShadowChain> Of(const Ptr<ActorBase>& player);  // none before the first
};

// What passives and skills do to their victims, and what they bring into the battle. Each helper adds the bonuses of
// its caster's passives itself. A missing target is left alone.
//
// Those of the elements stand in sources of their own: utils_ice.cpp and so on.
class ActorFuncUtils {
 public:
  using Chain = Ptr<TriggerChain>;

  static inline int32_t s_HPBallRgTimes = 0;

  // ---- Statuses. Without a tag, other passives don't see them. Most answer false, which says nothing.
  static bool AddBuffSlow(Ptr<PlayerObj> player, Ptr<PlayerObj> target, Fp buffDur, Fp buffStr, int32_t buffStack = 1,
                          bool notag = false);
  static bool AddBuffPoison(Ptr<PlayerObj> player, Ptr<PlayerObj> target, Fp buffDur, Fp buffStr1119, Fp buffStr1123,
                            Fp updateInterval, bool notag = false);  // true when it was refused
  static bool AddBuffElec(Ptr<PlayerObj> player, Ptr<PlayerObj> target, Fp buffDur, Fp buffStr10001, Fp updateInterval,
                          bool notag = false);
  static bool AddBuff22151(Ptr<PlayerObj> player, Ptr<PlayerObj> target, Fp buffDur, Fp buffStr, Fp updateInterval);
  static bool ScanFirePlayers(Ptr<PlayerObj> player, Fp str, Fp max_str);  // true when somebody burns
  static bool AddBuffFire(Ptr<PlayerObj> player, Ptr<PlayerObj> target, Fp buffDur, Fp buffStr1116, Fp updateInterval,
                          bool notag = false);
  static bool AddBuffFire_bl(Ptr<PlayerObj> player, Ptr<PlayerObj> target, Fp buffDur, Fp buffStr1116, int32_t buffStack,
                             Fp updateInterval);
  static bool AddBuffHuoJingLing(Ptr<PlayerObj> player, Fp buffDur, Fp dam, Fp addSpeed);
  static bool AddBuffDark(Ptr<PlayerObj> player, Ptr<PlayerObj> target, Fp buffDur, Fp buffStr1124);
  static bool AddBuffDelayPoison(Ptr<PlayerObj> player, Ptr<PlayerObj> target, Fp buffDur, Fp buffStr1126);
  static bool AddBuffBlood(Ptr<PlayerObj> player, Ptr<PlayerObj> target, Fp buffDur, Fp buffStr1118);
  static bool AddBuffKillPoison(Ptr<PlayerObj> player, Ptr<PlayerObj> target, Fp buffStr, Fp buffStrForBoss, Fp durDecrease,
                                bool spread = false, bool notag = false);
  static bool AddBuffLightMark(Ptr<PlayerObj> player, Ptr<PlayerObj> target, Fp dur, Fp buffStr, bool notag = false);
  static bool AddBuffGuangdun(Ptr<PlayerObj> player, Ptr<PlayerObj> target, Fp buffDur, Fp buffStr35321);
  static bool AddBuffHot(Ptr<PlayerObj> player, Fp buffDur, Fp buffStr26011_debuff, Fp buffStr26011);
  static bool AddBuffMoveSpeed(Ptr<PlayerObj> player, Fp buffDur, Fp buffStr);

  // ---- What follows from them
  static bool DarkAgain(Ptr<PlayerObj> caster, Fp2 pos, Fp buffDur, Fp buffStr1124, Fp radius);
  static bool KillPoisonAgain(Ptr<PlayerObj> caster, Fp2 pos, Fp buffStr, Fp buffStrForBoss, Fp radius, Fp num, Fp time,
                              Fp durDecrease, bool dontRequire3360 = false);
  static bool LightMarkHit(Ptr<PlayerObj> player, Ptr<PlayerObj> target, Fp buffStr);
  static void ShowSlow(Ptr<PlayerObj> player);

  // ---- Thunder: balls around the player, or towards somebody; pulses, chains, bolts, clouds, totems
  static void CreateDianqiu(Ptr<PlayerObj> player, Fp n, Fp dam, Fp lifetime, const std::string& action,
                            Ptr<PlayerTriggerNode> trg, Fp cd);
  static void CreateDianqiu_shadow(Ptr<PlayerObj> player, Fp n, Fp dam, Fp lifetime, const std::string& action,
                                   Ptr<PlayerTriggerNode> trg);
  static void CreateTrackDianqiu(Ptr<PlayerObj> player, Fp n, Fp dam, Fp lifetime, const std::string& action,
                                 Ptr<PlayerTriggerNode> trg, Fp cd, Ptr<ActorBase> target, int32_t tag);
  static bool CreateMaiChong(Ptr<PlayerObj> player, Fp2 pos, Fp dam, Ptr<ActorBase> actor, int32_t dead, Fp isDouble,
                             const std::string& tag = {});
  static bool CreateMaiChong_rc(Ptr<PlayerObj> player, Fp2 pos, Fp dam, Ptr<ActorBase> actor, int32_t dead, Fp isDouble);
  static void CreateShandianlian(Ptr<PlayerObj> player, Fp2 pos, Ptr<ActorBase> targ, Fp jumps, Fp dam);
  static void ShandianlianGuozai(Ptr<PlayerObj> player, Ptr<ActorBase> actor, Ptr<ActorBase> target, Fp dam,
                                 Fp Remaining_times);
  static void CreateLuolei(Ptr<PlayerObj> player, Fp2 pos, Fp dam, Chain activatedTriggers, int32_t currentTrigger,
                           bool iswarning = false, int32_t iscounterattack = 0);
  static void CreateLeiYun(Ptr<PlayerObj> player, Fp2 pos, Fp dam, Fp dur);
  static void CreateShandianTuteng(Ptr<PlayerObj> player, Fp2 pos, Fp dam, Fp dur, Fp scale, int32_t count);

  // ---- Poison
  static void CreatePoisonFogEruption(Ptr<PlayerObj> player, Ptr<PlayerObj> targ, Fp dam, int32_t fromtrigger);
  static void CreatePoisonFogLowerResist(Ptr<PlayerObj> player, Ptr<PlayerObj> targ, Fp dam, int32_t fromtrigger);
  static bool CreatePoisonZone(Ptr<PlayerObj> player, Ptr<PlayerObj> targ, Fp dam, int32_t fromtrigger);
  static void CreatePoisonDragon(Ptr<PlayerObj> player, Fp dam, Fp dur, int32_t count);
  static void CreateDuDan(Ptr<PlayerObj> player, Fp2 pos, Fp dam, Fp speedX, Fp speedY, Fp isDouble);
  static bool CreateDuYe(Ptr<PlayerObj> player, Fp2 pos, Fp dam, Fp dur);
  static void CreateDuWu(Ptr<PlayerObj> player, Fp2 pos, Fp dam, Fp dur);
  static void CreateDuWuNew(Ptr<PlayerObj> player, Fp2 pos, Fp buffStr, Fp buffStrForBoss, Fp dur);
  static void ApplyPoisonToOtherEnemies(Ptr<Buff> poisonBuff, Ptr<ActorBase> curActor, int32_t count);
  static void CreateSlm(Ptr<PlayerObj> player, Fp2 pos, Fp2 dir, Fp dam, int32_t isDouble);
  static bool CreateDuHuan(Ptr<PlayerObj> player, Fp2 pos, Fp dam, Fp dur);
  static bool CreateDuHuanNew(Ptr<PlayerObj> player, Fp2 pos, Fp buffStr, Fp buffStrForBoss, Fp dur);

  // ---- Ice
  static void CreateBingBaoStorm(Ptr<PlayerObj> player, Fp2 pos, Fp dam, Fp dur);
  static void CreateBingBaoCrystal(Ptr<ActorBase> caster, Fp2 position, Fp damScale, Fp scale, Fp2 direction,
                                   const std::string& action);
  static void CreateOrUpdateXuanBingJian(Ptr<PlayerObj> player);
  static void CreateBingzhui(Ptr<PlayerObj> player, Fp2 pos, Fp dam, std::optional<Fp> scale, int32_t fromTrg);

  // ---- Fire
  static void CreateFireRoad(Ptr<PlayerObj> player, Fp2 pos, Fp dam);
  static void CreateDiLei(Ptr<PlayerObj> player, Fp2 pos, Fp dam, Chain activatedTriggers, int32_t currentTrigger);
  static void CreateHuoHuan(Ptr<PlayerObj> player, Fp2 pos, Fp dam, Chain activatedTriggers, int32_t currentTrigger,
                            Fp isDouble);
  static void CreateHuoDan(Ptr<PlayerObj> player, Fp2 pos, Fp2 dir, Fp dam, Chain activatedTriggers, int32_t currentTrigger);
  static void CreateHuoZhong(Ptr<PlayerObj> player, Fp damage, Fp num, Fp lifetime);

  // ---- Light
  static bool CreateShanGuang(Ptr<PlayerObj> player, Fp2 pos, Fp dam, Fp blinding_time, int32_t isDouble,
                              Chain activatedTriggers, int32_t currentTrigger);
  static void CreateGuangQiang(Ptr<PlayerObj> player, Fp2 pos, Fp dam, Fp n, Chain activatedTriggers, int32_t currentTrigger,
                               Fp isDouble);
  static void CreateGuangZhen(Ptr<PlayerTriggerNode> trg, Ptr<PlayerObj> player, Fp2 pos, Fp dam, Fp dur);
  static bool CreateGuangBo(Ptr<PlayerObj> player, Fp2 pos, Fp dir_x, Fp dir_y, Fp dam, Fp max,
                            std::optional<Fp> nodamR = {});

  // ---- Blades and wind
  static void CreateRenHuan(Ptr<PlayerObj> player, Fp2 pos, Fp dam, Chain activatedTriggers, int32_t currentTrigger);
  static bool CreateFeiJian(Ptr<PlayerObj> player, Fp2 pos, Fp2 dir, Fp dam, int32_t isDash);
  static void CreateFengBao(Ptr<PlayerObj> player, Fp2 pos, Fp dam, Fp dur, int32_t isDouble = 0);
  static Ptr<BulletObj> CreateFeiDao(Ptr<PlayerObj> player, Fp2 dir, Fp2 posDelta, Ptr<ActorBase> target = {});
  static void CreateFeiDaoByFJ(Ptr<ActorBase> actor, Fp2 dir, Fp2 posDelta, Fp damage, Ptr<PlayerObj> target = {});
  static void CreateFeiDaoByLL(Ptr<ActorBase> actor, Fp2 dir, Fp2 posDelta, Fp damage, Ptr<PlayerObj> target = {},
                               std::optional<Fp2> customPos = {});

  // ---- Shadows
  static void CreateHeiDong(Ptr<PlayerObj> player, Fp2 pos, Fp dam, Fp dur, const std::string& act = {});
  static void ApplyShadowChain(Ptr<PlayerObj> player, Ptr<ActorBase> actor, Ptr<PlayerTriggerNode> trg = {},
                               std::optional<Fp> durOverride = {});
  static bool CreateChuanCi(Ptr<PlayerObj> player, Fp2 pos, Fp dam, Fp scale);
  static bool CreateYingziChongci(Ptr<PlayerObj> player, Fp2 pos, Fp dir, Fp dam);
  static bool CreateChuShou(Ptr<PlayerObj> player, Fp numMax, Fp dam, Fp dur, const Any& obj, Ptr<ActorBase> targ);

  // ---- Balls that restore MP, SP and hit points. Shares of the most hit points, but for the absolute one.
  static void CreateMPBall(Ptr<PlayerObj> player, Fp2 pos, Fp mp, std::optional<Fp> rotate = {});
  static void CreateSPBall(Ptr<PlayerObj> player, Fp2 pos, Fp sp, std::optional<Fp> rotate = {});
  static bool CreateHPBall_Fx(Ptr<PlayerObj> player, Fp2 pos, Fp hp);
  static bool CreateHPBall_Logical(Ptr<PlayerObj> player, Fp2 pos, Fp hp);
  static bool CreateHPBall(Ptr<PlayerObj> player, Fp2 pos, Fp hp);
  static void CreateHPBallAbsolute(Ptr<PlayerObj> player, Fp2 pos, Fp hp, std::optional<Fp> rotate = {});
  static bool CreateHPBall_rg(Ptr<PlayerObj> player, Fp2 pos, Fp hp, std::optional<Fp> rotate = {});
  static void CreateHPBall_rg_Ultra(Ptr<PlayerObj> player, Fp2 pos, Fp hp, std::optional<Fp> rotate = {});
  static bool BreedRestoreHPOnBossKill(Ptr<PlayerObj> player, int32_t hprDecx10000);

  // ---- Effects drawn from one actor to another. They return the link.
  static Ptr<VFXActorLink> BindVFXLink(Ptr<VFXEffectHub> vfx, Ptr<ActorBase> actor, ActorBindPos startBind,
                                       Vector3 startOffset, Ptr<ActorBase> actorTarg, ActorBindPos targetBind,
                                       Vector3 targetOffset, Fp refLen, bool ignoreDir = false);
  static Ptr<VFXActorLink> BindVFXLink_ChainStyle(Ptr<VFXEffectHub> vfx, Ptr<ActorBase> actor, ActorBindPos startBind,
                                                  Vector3 startOffset, Ptr<ActorBase> actorTarg, ActorBindPos targetBind,
                                                  Vector3 targetOffset,
                                                  bool ignoreTargetAndUseTargetOffsetAsGlobalPos = false);

  // ---- The rest
  static RectFp FakeViewportForOnlineMode(Fp2 actorPos);
  static void EnableInputSpecialActionForPlayer(Ptr<PlayerObj> pl);
  static void Tr4303(Ptr<PlayerObj> pl, int32_t perfectCount, Ptr<PlayerTriggerNode> trigger, Ptr<ParamSet> paramSet);
  static void ChangeSkill(Ptr<PlayerObj> pl, const std::string& act);
  static Fp JTokenToFp(const Json& jtoken);
  static void SetMute(Ptr<PlayerObj> pl, int32_t skillchainID, Fp time);
  static void SetMuteAll(Ptr<PlayerObj> pl, Fp time);
};

// A poison ticks faster, and stronger each time; always measured by what it was at first.
void QuickenPoison(const Ptr<Buff>& poison, Fp by);
// The ice blade beside a hero gains strength, which is seen to fly to it from there.
void SharpenIceBlade(const Ptr<ActorBase>& blade, int by, Fp2 from, Fp size);

}  // namespace zarn
