/*
 * Turns hits on a player into dodges and pays out for them. Each handler for a hit first asks one
 * shared check, which cancels the hit or lets it land, and goes on only when the dodge counts in
 * full. Then it grants a follow-up buff or dashes through the attacker with a counter bullet, and
 * removes the buff that made the dodge possible. A further dash needs no hit: it waits for a fresh
 * press of the skill button and costs MP.
 */
#include "app/battle/player/actor_target_mgr.h"
#include "app/battle/player/i_input.h"
#include "app/scripts/buff_funcs/buff_tools.h"
#include "app/scripts/runtime/motions.h"

namespace zarn {
namespace {

// Some attacks break every dodge; then only the body itself can be hit.
bool Dodges(const BuffCall& c) {
  if (!c.player || c.hit->HitData->InvincipalBreak > 0) return false;
  const bool isIgnored = FindBuff(c.attacker, "3006_IgnoreDash") && !FindBuff(c.actor, "3006_ResIgnoreDash");
  const bool isWeak = static_cast<bool>(Trigger(c.player, 9114));
  // Under passive 9114 a hit on box 0 still lands. A hit on another box is cancelled below, but
  // the result is false all the same, so the caller gives no reward and keeps its buff.
  if (isIgnored || (isWeak && c.hit->BehitBoxIndex() == 0)) {
    c.hit->BeHitType = BattleActorBehitType::NormalHit;
    return false;
  }
  CancelHit(c.hit);
  if (isWeak) return false;
  ActorFuncUtils::ShowSlow(c.player);
  c.player->TriggerMgr->NotifyEvent(PlayerBattleTriggerType::SuccessDodge, "", c.obj, AsPlayer(RootOf(c.attacker)));
  return true;
}

void DashThrough(const BuffCall& c, const Ptr<ActorBase>& enemy) {
  const Fp2 offset{c.p.GetFp("offset_x"), c.p.GetFp("offset_y")};
  const std::string action = c.p.GetS("act");
  const Fp2 from = c.player->PositionFp(), way = HitCenter(enemy) - from;
  // With offset_x 1 and an enemy 3 to the left, way.x is -3 and side is -1, so the dash covers -4
  // and ends one past the enemy.
  const Fp side = MathFp::sign(way.x);
  AddBuff(c.player, {"nogravity", Fp::Point01, 1, c.player});
  AddBuff(c.player, {"3003_NoPlaform", Fp::Point01, 1, c.player});
  if (side != Fp::Zero) c.player->SetDirFp(side);
  StartMotion(c.player, {AddMotionType::Linear, {way.x + offset.x * side, way.y + offset.y}, Fp::Point01, true, false});
  c.player->ActionMgr->ChangeAction(action);
  AddBuff(enemy, {"hz_SPDC_hit0", Fp::Point05, 1, c.player});
  const Ptr<BulletObj> counter = Shoot(c.player, {10140101, "SPDC", from, {}, 1, LastSkill(c.player)});
  if (!counter) return;
  AddTag(counter, "hz_SPDC");
  counter->TargetMgr->SetTarget(enemy);
}

void EndDodge(const BuffCall& c) {
  const std::string id = c.buff->Idx();
  AddBuff(c.player, {"2206_replace2", 1, 1, c.player});
  RemoveBuff(c.player, id);
}

// For a moment the skill button dashes through the attacker, too.
void DashOnButton(BuffCall& c) {
  const Fp mp2 = c.p.GetFp("mp2"), mp3 = c.p.GetFp("mp3");
  const auto lacks = [&c](int slot, Fp price) { return price != Fp::Zero && c.player->Attr->GetMP(slot) < price; };
  // The lambda reads c.player, so the null test must stay first. Both prices are checked before
  // the dash, so a player short of one pays neither; a price of 0 asks for nothing.
  if (!c.player || lacks(2, mp2) || lacks(3, mp3)) return;
  const Ptr<InputCmdState> button = c.player->Input->GetCmdStatus(InputCmd::Skill);
  if (!button || c.player->Input->GetTimeEllaps(button->LastPressTimeStamp) > Fp::Point1 || HasTag(c.by, "Trap")) return;
  const std::string id = c.buff->Idx();
  DashThrough(c, c.by);
  c.player->Attr->ChangeMPBy(-mp2, 2);
  c.player->Attr->ChangeMPBy(-mp3, 3);
  RemoveBuff(c.player, id);
}

}  // namespace

void AddTalentsDodges(BuffFuncs& f) {
  f("Behit_dodge", "bullet 800004, effect Common/energy_005a") = [](BuffCall& c) {
    if (!Dodges(c)) return;
    const std::string id = c.buff->Idx(), other = c.p.GetS("override_buff");
    if (other.empty()) AddBuff(c.player, {"2207", c.Left(), 1, c.player});
    else AddBuff(c.player, {other, c.p.GetFp("override_dur", Fp::Point5), c.p.GetFp("override_str", 1), c.player});
    RemoveBuff(c.player, id);
  };
  f("Behit_dodge_hz",
    "buff 2206_replace2, buff 3003_NoPlaform, buff nogravity, bullet 10140101, bullet 800004, effect Common/energy_005a") =
      [](BuffCall& c) {
        const Ptr<ActorBase> attacker = RootOf(c.attacker);
        // Dodges runs first, so a trap's hit can still be cancelled, but no dash follows and the
        // buff stays.
        if (!Dodges(c) || HasTag(attacker, "Trap")) return;
        DashThrough(c, attacker);
        EndDodge(c);
      };
  f("Behit_dodge_hz_dashS_skill", "buff 2206_replace2, bullet 800004, effect Common/energy_005a") = [](BuffCall& c) {
    if (!Dodges(c)) return;
    AddBuff(c.player, {"dodge_hz_dashS_skill_buff", Fp::Point3, 1, RootOf(c.attacker)});
    EndDodge(c);
  };
  f("Repeat_dodge_hz_dashS_skill_buff", "buff 3003_NoPlaform, buff nogravity, bullet 10140101") = DashOnButton;
}

}  // namespace zarn
