/*
 * Turns a count, such as flasks used, blessing series or coins, into a buff on the player and into
 * the numbers displayed beside the passive. Most tr methods take the passive's v0 as the value per
 * item, multiply it by the count, give the buff and hand the result to Show. The two tr methods
 * for maximum health use a ratio instead of a count and display nothing. Two further helpers deal
 * with potentials and with the choice between health and shield.
 */
#include "app/battle/actor/actor_attr_mgr.h"
#include "app/battle/buff/buff_mgr.h"
#include "app/battle/player/trigger/player_trigger_mgr.h"
#include "app/scripts/runtime/battle_utils_js.h"
#include "app/scripts/runtime/buffs.h"
#include "app/scripts/runtime/triggers.h"
#include "config/xlsx_fixed_point/base_actor_potential_conf.h"
#include "engine/core/format.h"
#include "math/trace/fsp_debuger.h"

namespace zarn {
namespace {

// A long duration, not a special value: the buff does have an end.
constexpr Fp endless = 9999;

// What the display shows of a passive that counts something.
void Show(PlayerTriggerNode& passive, const std::string& text, Fp value, int32_t count) {
  passive.DisplayCount = text;
  passive.ParamSet->Set("v1", value);
  passive.ParamSet->Set("EffectStack", count);
}

// The conversion to double is for the text only; the strength itself stays fixed-point.
std::string Shown(Fp value, const char* format) {
  return Format(format, static_cast<double>(value)) + value.ToStringExInfo();
}

// A buff whose strength is the passive's value for each one counted. The result is that strength.
Fp GrantByCount(const Ptr<PlayerObj>& player, const Ptr<PlayerTriggerNode>& passive, const char* buff, Fp duration,
                int32_t count) {
  const Fp strength = passive->ParamSet->GetFp("v0") * count;
  const Ptr<Buff> added = AddBuff(player, {buff, duration, strength, player});
  // Ties the buff to the passive it came from. A refused buff is null, hence the check.
  if (added) added->Source = passive->IdStringCached;
  return strength;
}

// The ratio is taken to the original base, so a player without any bonus counts as 1, not 0. With
// maximum health 300 on a base of 200, v1 = 0.5 and v0 = 0.1, the strength is 1.5 / 0.5 * 0.1 =
// 0.3. v1 must not be zero.
void GrantByMaxHp(const Ptr<PlayerObj>& player, const TriggerRef& passive, const char* buff) {
  const Fp growth = player->Attr->_maxHp / player->Attr->MaxHpBaseOri();
  AddBuff(player, {buff, 999, growth / passive.v(1) * passive.v(0), player});
}

}  // namespace

void BattleUtilsJs::tr4301_AddDamageByHealthFlaskUseCount(Ptr<PlayerObj> player, Ptr<PlayerTriggerNode> tr4301) {
  FSP_TRACK(3576);
  if (!player || !tr4301) return;
  const int32_t count = player->Attr->m_HealthFlaskUseCount;
  const Fp strength = count < 1 ? Fp::Zero : GrantByCount(player, tr4301, "43011", endless, count);
  Show(*tr4301, std::to_string(count), strength, count);
}

void BattleUtilsJs::tr4302_AddDamageByBlessSerieCount(Ptr<PlayerObj> player, Ptr<PlayerTriggerNode> tr4302) {
  FSP_TRACK(3577);
  const int32_t count = GetBlessSerieCount(player);
  const Fp strength = count < 1 ? Fp::Zero : GrantByCount(player, tr4302, "43021", endless, count);
  Show(*tr4302, std::to_string(count), strength, count);
}

void BattleUtilsJs::tr4310_AddDamageBySanBuffCount(Ptr<PlayerObj> player, Ptr<PlayerTriggerNode> tr4310, int32_t count) {
  FSP_TRACK(3578, count);
  Fp strength;
  // The count can fall back to nothing, and then the buff given earlier has to go.
  if (count < 1) RemoveBuff(player, "43101");
  else strength = GrantByCount(player, tr4310, "43101", 999, count);
  Show(*tr4310, Shown(strength, "{0:F0}"), strength, count);
}

// Gives no buff: it only writes the display values, which is why the player has no name here. With
// v0 = 0.02 and 4 perfect times, v1 becomes 0.08.
void BattleUtilsJs::tr4312_AddMaxHpByPerfectTimes(Ptr<PlayerObj>, Ptr<PlayerTriggerNode> tr4312, int32_t perfectTimes) {
  FSP_TRACK(3579, perfectTimes);
  const Fp value = perfectTimes < 1 ? Fp::Zero : tr4312->ParamSet->GetFp("v0");
  Show(*tr4312, std::to_string(perfectTimes), value * perfectTimes, perfectTimes);
}

void BattleUtilsJs::tr4313_AddDamageByDoubleBlessCount(Ptr<PlayerObj> player, Ptr<PlayerTriggerNode> tr4313,
                                                       int32_t doubleBlessCount) {
  FSP_TRACK(3580, doubleBlessCount);
  const Fp value = tr4313->ParamSet->GetFp("v0");
  if (doubleBlessCount > 0) AddBuff(player, {"43131", endless, doubleBlessCount * value, player});
  Show(*tr4313, std::to_string(doubleBlessCount), value, doubleBlessCount);
}

void BattleUtilsJs::tr4314_AddDamageByCurrentCoin(Ptr<PlayerObj> player, Ptr<PlayerTriggerNode> tr4314, int32_t coinNum) {
  FSP_TRACK(3581, coinNum);
  const Fp strength = coinNum < 1 ? Fp::Zero : coinNum * tr4314->ParamSet->GetFp("v0");
  // Without coins the earlier buff is taken away; otherwise a player who spent everything would
  // keep the bonus.
  if (coinNum < 1) RemoveBuff(player, "43141");
  else AddBuff(player, {"43141", endless, strength, player});
  Show(*tr4314, Shown(strength, "{0:F1}"), strength, coinNum);
}

void BattleUtilsJs::tr9014_AddAtkDamageByHpMax(Ptr<PlayerObj> player, Ptr<PlayerTriggerNode> tr9014) {
  FSP_TRACK(3582);
  GrantByMaxHp(player, Ref<PlayerTriggerNode>(tr9014), "90141");
}
void BattleUtilsJs::tr9015_AddSkillDamageByHpMax(Ptr<PlayerObj> player, Ptr<PlayerTriggerNode> tr9015) {
  FSP_TRACK(3583);
  GrantByMaxHp(player, Ref<PlayerTriggerNode>(tr9015), "90151");
}

// Counts series, not blessings: three triggers of one series count once. The result lies between 0
// and 8, and the player must not be null.
int32_t BattleUtilsJs::GetBlessSerieCount(Ptr<PlayerObj> player) {
  FSP_TRACK(3584);
  constexpr int32_t series = 8;
  int32_t count = 0;
  for (int32_t serie = 1; serie <= series; ++serie) {
    if (!player->TriggerMgr->FindTriggersBySerie(serie, false).empty()) ++count;
  }
  return count;
}

// Adds up each kind of damage over all potentials first, so a kind becomes one buff however many
// potentials feed it. Ids without a row are skipped.
void BattleUtilsJs::ApplyPotentialDamageAttrToPlayer(const List<uint32_t>& potentialIds, Ptr<PlayerObj> pl) {
  FSP_TRACK(3585);
  Fp attack, skill, jump, dash;
  for (const uint32_t id : potentialIds) {
    const auto row = XlsxFixedPoint::Xlsx::BaseActorPotentialConfFixedPoint().Get(id);
    if (!row) continue;
    attack += row->AddDamageAttack();
    skill += row->AddDamageSkill();
    jump += row->AddDamageJump();
    dash += row->AddDamageDash();
  }
  for (const auto& [buff, sum] : {std::pair{"1311", attack}, {"1312", jump}, {"1313", dash}, {"1314", skill}}) {
    // Removed first, so that calling this again replaces the old sums instead of adding to them. A
    // kind whose sum is zero or less ends up without a buff.
    RemoveBuff(pl, buff);
    if (sum > Fp::Zero) AddBuff(pl, {buff, 999999, sum});
  }
}

// armorAddR counts in ten-thousandths: 2500 makes the shield 1 + 2500 * 0.0001 = 1.25 times as
// strong. Exactly zero chooses maximum health instead, with the plain strength.
void BattleUtilsJs::BuffAddHpMaxOrShield_5101(Ptr<PlayerObj> pl, Fp armorAddR, Fp buffStr, Fp buffDur) {
  FSP_TRACK(3586, armorAddR, buffStr, buffDur);
  if (armorAddR == Fp::Zero) AddBuff(pl, {"5101_hpmax", buffDur, buffStr});
  else AddBuff(pl, {"5101_shield", buffDur, buffStr * (1 + armorAddR * Fp::Point0001)});
}

}  // namespace zarn
