/*
 * Holds the tests, hit changes, pauses and buffs that several passives share. Most return a bool
 * so that they can be links in a chain of conditions. The functions that change a hit do it
 * through ScaleDamage, so they first work out the wanted damage and then its ratio to the present
 * one.
 */
#include "app/scripts/trigger_funcs/trigger_tools.h"

#include "app/battle/core/battle_base.h"
#include "app/battle/level_script/bll_script_manager.h"
#include "app/battle/player/player_skill_mgr.h"
#include "app/scripts/runtime/motions.h"
#include "app/scripts/runtime/timing.h"
#include "math/support/pvp_define.h"

namespace zarn {

bool IsBehind(const TriggerCall& c, const Ptr<ActorBase>& actor) {
  // Positive when the player is on the side the actor turns away from: an actor at 5 facing 1 and
  // a player at 3 give 2. At the same x nobody is behind.
  const Fp ahead = (actor->PositionFp().x - c.player->PositionFp().x) * actor->DirFp();
  return ahead > Fp::Zero && !CantBeTakenFromBehind(actor);
}

bool CantBeTakenFromBehind(const Ptr<ActorBase>& actor) { return actor->ExtParams && actor->ExtParams->GetI("NoBack") == 1; }

bool StrikesFromBehind(const TriggerCall& c) {
  // Standing behind isn't enough: the hit must also go the way the target faces.
  return IsBehind(c, c.target) && c.hit->AttackFace * c.target->DirFp() > Fp::Zero;
}

std::function<bool(TriggerCall&)> ResistTag(const char* tag) {
  // The function keeps the bare pointer, so the tag must live as long as it does, as a literal
  // would.
  return [tag](TriggerCall& c) { return HasTag(RootOf(c.attacker), tag) && ScaleDamage(c.hit, Fp::One - c.v(0)); };
}

bool HitShieldHarder(TriggerCall& c) {
  const Fp shield = c.target->Attr->Shield(), factor = Fp::One + c.v(0), damage = c.hit->DamageTotal();
  if (shield <= Fp::Zero) return true;
  const Fp boosted = damage * factor;
  if (boosted < shield) return ScaleDamage(c.hit, factor);
  // Only the part spent on the shield keeps the bonus. With 80 damage, a factor of 2 and a shield
  // of 100, the shield uses up 50 of the 80, the other 30 go through plain, and the hit becomes
  // 130.
  return damage <= Fp::Zero || ScaleDamage(c.hit, ((boosted - shield) / factor + shield) / damage);
}

bool CapByHealth(TriggerCall& c) {
  const Fp most = c.player->Attr->MaxHpBaseOri() * c.v(0), damage = c.hit->DamageTotal();
  // A limit of 300 scales a hit of 400 by 0.75.
  return damage <= most || ScaleDamage(c.hit, most / damage);
}

// The 1 stands for the present firing, which the node hasn't counted yet.
bool Succeeds(const TriggerCall& c, int n) { return Every(c.node->TriggerSuccTimes + 1, n); }

bool RestShared(const TriggerCall& c, Fp cd, int talent) {
  const TriggerRef shared = Trigger(c.player, talent);
  return c.Rest(shared ? shared.v(0) : cd);
}

bool GiveForSeries(const TriggerCall& c, int series, const char* buff) {
  const int count = c.player->TriggerMgr->GetTriggerCountBySerie(series, false) - c.n(1);
  // With 5 blessings, n(1) = 2, v0 = 0.1 and v2 = 0.25 the strength is 0.3, cut to 0.25.
  if (count > 0) return Give(c.player, {buff, 999, MathFp::min(c.v(0) * count, c.v(2))});
  // A buff from an earlier, higher count must not stay.
  RemoveBuff(c.player, buff);
  return false;
}

bool MarkPair(const TriggerCall& c, const char* own, const char* mark) {
  if (FindBuff(c.foe, mark) || HasTag(c.foe, "Stuff")) return false;
  AddBuff(RootOf(c.player), {own, Fp::Point05});
  return Give(c.foe, {mark, Fp::Point1});
}

bool ClearBody(const Ptr<PlayerObj>& dead) {
  if (!HasTag(dead, "Boss")) dead->DeactivateOnDeadEnd();
  return true;
}

void RefreshSkills(const Ptr<PlayerObj>& player) {
  // The skills are set up anew before the scripts run, which build on them.
  player->SkillMgr->InitSkills();
  if (!PvpDefine::IsOnlineMode()) {
    return BLLScriptManager::CallWithPlayer("RefreshTeacherAndSummonSkills", player, nullptr, "");
  }
  if (!PvpDefine::IsPVPGameMode()) {
    BLLScriptManager::CallWithPlayer("RefreshTeacherAndSummonSkills_OnlineMode", player, nullptr, "");
  }
  // Online, the skill display is refreshed only for the player at this device.
  if (player == BattleBase::Cur->PlayerSelf) BLLScriptManager::CallWithPlayer("RefreshUISkills", player, nullptr, "");
}

}  // namespace zarn
