/*
 * Makes the balls that bring a player MP, SP or HP, in two halves: ShowBall plays what is seen,
 * and SendBall shoots a bullet at the player that carries a buff's id, duration and strength in
 * its ParamSet. The creators differ in how the amount is given, which buff carries it and how
 * often the effect is shown. In CreateHPBall_rg the effect is thinned out for performance, while
 * the bullet goes out for each positive amount.
 */
#include "app/battle/actor/actor_attr_mgr.h"
#include "app/battle/actor/actor_count_down.h"
#include "app/battle/core/battle_define.h"
#include "app/battle/player/actor_target_mgr.h"
#include "app/scripts/runtime/actor_func_utils.h"
#include "app/scripts/runtime/buffs.h"
#include "app/scripts/runtime/effects.h"
#include "math/trace/fsp_debuger.h"

namespace zarn {
namespace {

constexpr int32_t ballLayer = -1165139381;
constexpr int32_t lowPerformance = 1, highPerformance = 5;

void ShowBall(const Ptr<PlayerObj>& player, Fp2 pos, const std::string& effect, std::optional<Fp> rotate = {}) {
  PlayEffectTowards(player, effect, {.at = pos, .rotation = rotate.value_or(0), .layer = ballLayer});
}

// When it arrives it gives the player this buff.
void SendBall(const Ptr<PlayerObj>& player, Fp2 pos, const char* buff, Fp strength) {
  const Ptr<BulletObj> ball = Shoot(player, {1006, "fly", pos, {}, 0});
  if (!ball) return;
  ball->TargetMgr->SetTarget(player);
  ParamSet& params = ParamsOf(ball);
  params.Set("buff", buff);
  params.Set("dur", Fp::Point1);
  params.Set("str", strength);
}

// The larger, the more there is in it.
std::string PointsEffect(const std::string& name, Fp amount) {
  // The suffixes don't rise with the amount: 0.3 gives none, 0.1 gives _2, 0.07 gives _1 and 0.01
  // gives _3.
  return name + (amount >= Fp::Point3 ? "" : amount >= Fp::Point1 ? "_2" : amount >= Fp::Point05 ? "_1" : "_3");
}
// The limits come from the caller because one creator passes a share of health and another passes
// points.
std::string HealthEffect(Fp amount, Fp large, Fp medium) {
  return amount >= large ? "Common/buff_641" : amount >= medium ? "Common/buff_641_2" : "Common/buff_641_1";
}

}  // namespace

void ActorFuncUtils::CreateMPBall(Ptr<PlayerObj> player, Fp2 pos, Fp mp, std::optional<Fp> rotate) {
  FSP_TRACK(3597, pos, mp);
  ShowBall(player, pos, PointsEffect("Common/buff_643", mp), rotate);
  SendBall(player, pos, "1112", mp);
}

void ActorFuncUtils::CreateSPBall(Ptr<PlayerObj> player, Fp2 pos, Fp sp, std::optional<Fp> rotate) {
  FSP_TRACK(3598, pos, sp);
  ShowBall(player, pos, PointsEffect("Common/buff_657", sp), rotate);
  SendBall(player, pos, "1112_chain3", sp);
}

bool ActorFuncUtils::CreateHPBall_Fx(Ptr<PlayerObj> player, Fp2 pos, Fp hp) {
  FSP_TRACK(3599, pos, hp);
  if (hp > Fp::Zero) ShowBall(player, pos, HealthEffect(hp, Fp::Point3, Fp::Point1));
  return true;
}

bool ActorFuncUtils::CreateHPBall_Logical(Ptr<PlayerObj> player, Fp2 pos, Fp hp) {
  FSP_TRACK(3600, pos, hp);
  // hp is a share of the base maximum here: 0.1 of 2000 gives a strength of 200.
  SendBall(player, pos, "1100", hp * player->Attr->MaxHpBaseOri());
  return true;
}

bool ActorFuncUtils::CreateHPBall(Ptr<PlayerObj> player, Fp2 pos, Fp hp) {
  FSP_TRACK(3601, pos, hp);
  // Nothing to give counts as success. The effect half returns true even when it shows nothing, so
  // the bullet half follows.
  return hp <= Fp::Zero || (CreateHPBall_Fx(player, pos, hp) && CreateHPBall_Logical(player, pos, hp));
}

void ActorFuncUtils::CreateHPBallAbsolute(Ptr<PlayerObj> player, Fp2 pos, Fp hp, std::optional<Fp> rotate) {
  FSP_TRACK(3602, pos, hp);
  if (hp <= Fp::Zero) return;
  // Points, not a share: 250 and 100 take the place of 0.3 and 0.1, and the strength goes out
  // unscaled.
  ShowBall(player, pos, HealthEffect(hp, 250, 100), rotate);
  SendBall(player, pos, "1100", hp);
}

bool ActorFuncUtils::CreateHPBall_rg(Ptr<PlayerObj> player, Fp2 pos, Fp hp, std::optional<Fp> rotate) {
  FSP_TRACK(3603, pos, hp);
  if (hp <= Fp::Zero) return true;
  // There are many: only some are seen.
  const int32_t level = BattleDefine::GetPerformanceOccasionLevel();
  const int shown = level == highPerformance ? 2 : level == lowPerformance ? 4 : 1;
  // The counter rises on each call that gets here, shown or not, so 4 shows each fourth ball, 2
  // each second and 1 each.
  if (++s_HPBallRgTimes % shown == 0) {
    const char* size = hp >= 1 + Fp::Point05 ? "2" : hp >= Fp::Point05 ? "1" : "0";
    ShowBall(player, pos, std::string("Role/Rg/rg_buff_0") + size, rotate);
  }
  SendBall(player, pos, "1102", hp);
  return true;
}

void ActorFuncUtils::CreateHPBall_rg_Ultra(Ptr<PlayerObj> player, Fp2 pos, Fp hp, std::optional<Fp> rotate) {
  FSP_TRACK(3604, pos, hp);
  const int32_t level = BattleDefine::GetPerformanceOccasionLevel();
  if (level <= highPerformance) {
    // Read before it is set, or the old rest would be lost. The set comes before the return, so a
    // call that shows nothing starts the countdown anew too.
    const Fp rest = player->ActionCountDown->GetCountDown("CreateHPBall");
    player->ActionCountDown->SetCountDown("CreateHPBall", level == lowPerformance ? Fp::Point2 : Fp::Point1);
    if (rest > Fp::Zero) return;
  }
  ShowBall(player, pos, "Role/Rg/rg_buff_03_1", rotate);
}

bool ActorFuncUtils::BreedRestoreHPOnBossKill(Ptr<PlayerObj> player, int32_t hprDecx10000) {
  FSP_TRACK(3605, hprDecx10000);
  const Fp recovery = player->Attr->FinalAttr[EAttrType::DungeonBossHpRecovery];
  // The reduction comes in ten-thousandths: 2500 leaves 1 - 0.25, three quarters of the recovery.
  const Fp share = recovery * (1 - hprDecx10000 * Fp::Point0001);
  return Give(player, {"1100", Fp::Point1, player->Attr->MaxHpBaseOri() * share, player});
}

}  // namespace zarn
