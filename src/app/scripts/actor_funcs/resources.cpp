/*
 * Registers the script functions that grant, spend or query what a hero fights with: mp and sp
 * balls, ap, health flasks, combo count and the cooldowns of passives. They take their numbers
 * from the script's arguments, or from the values of a passive when the script names one. Where
 * such an argument goes through Trigger, it is first divided by 10, which drops its last digit.
 * Flask use is split by game mode, between the level script and the buffs applied here.
 */
#include "app/battle/action/items/hit_data.h"
#include "app/battle/actor/actor_attr_mgr.h"
#include "app/battle/actor/bullet_obj.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/core/battle_utils.h"
#include "app/battle/level_script/bll_script_manager.h"
#include "app/battle/player/player_combo.h"
#include "app/battle/player/trigger/player_trigger_mgr.h"
#include "app/scripts/actor_funcs/themes.h"
#include "app/scripts/runtime/battle_utils_js.h"
#include "app/scripts/runtime/buffs.h"
#include "app/scripts/runtime/effects.h"
#include "app/scripts/runtime/places.h"
#include "app/scripts/runtime/triggers.h"
#include "config/xlsx_fixed_point/breed_dungeon_misc.h"
#include "config/xlsx_fixed_point/misc.h"
#include "math/support/pvp_define.h"

namespace zarn {
namespace {

// ---- Balls

struct Ball {
  Fp amount, turn;
  Fp2 offset;  // x towards the hero's front
};

// Gives nothing when there is no root, or when a passive is named that the root doesn't have. A
// result therefore also proves that c.root is set, which both callers rely on. A named passive
// replaces the script's amount with its first value: "trigger" 41127 looks up passive 4112.
std::optional<Ball> BallOf(const ActorCall& c, const char* amount) {
  Ball ball{c.p.GetFp(amount), c.p.GetFp("rotate"), {c.p.GetFp("dx"), c.p.GetFp("dy")}};
  const int trigger = c.p.GetI("trigger");
  if (!c.root) return {};
  if (trigger != 0) {
    const TriggerRef passive = Trigger(c.root, trigger / 10);
    if (!passive) return {};
    ball.amount = passive.v(0);
  }
  // Mirrors only x: a "dx" of 2 becomes -2 when the hero looks left, while "dy" stays.
  ball.offset.x = ball.offset.x * c.root->DirFp();
  return ball;
}

// Returns false in one case, when the bullet meets the player it came from; the bullet then flies
// on unpaid. Hits by something other than a bullet, or on something other than a player, return
// true without effect.
bool PayOnHit(ActorCall& c) {
  const Ptr<BulletObj> bullet = c.actor->AsBullet();
  if (!bullet) return true;
  const Fp mp = bullet->ExtParams ? bullet->ExtParams->GetFp("mp") : Fp::Zero;
  const Ptr<PlayerObj> receiver = AsPlayer(c.hit->Target);
  if (!receiver) return true;
  if (receiver == RootOf(bullet)) return false;
  MpBall(receiver, Center(receiver), mp);
  // The bullet is sent to its end once it has paid, so it doesn't carry the same mp on to the next
  // player.
  bullet->OnActionChangeToDestroy();
  return true;
}

// ---- Flasks

bool HealsInTeam() {
  // PvP is ruled out first, whatever the other mode checks say.
  return !PvpDefine::IsPVPGameMode() &&
         (PvpDefine::IsOnlineBreedMode() || PvpDefine::IsOnlineBossMode() || BattleBase::Cur->IsLocalCoopMode);
}

void DrinkFlask(const Ptr<PlayerObj>& player) {
  // Passive 9007 swaps the heal for four buffs that share one duration, v(3). The early return
  // keeps buff 1100 from being added as well.
  if (const TriggerRef other = Trigger(player, 9007)) {
    const Fp dur = other.v(3), speed = other.v(1), armor = other.v(2), damage = other.v(5);
    AddBuff(player, {"90071_mp", dur, other.v(0), player});
    AddBuff(player, {"90071_speed", dur, speed, player});
    AddBuff(player, {"90071_armor", dur, armor, player});
    AddBuff(player, {"90071_damAdd", dur, damage, player});
    return;
  }
  // The bonuses add up to a share of base maximum health, and 8053 lowers it. A flask share of 0.3
  // with bonuses of 0.1, 0, 0.05 and 0 gives 0.35, which is a strength of 350 at 1000 health.
  const Fp share = XlsxFixedPoint::Xlsx::MiscFixedPoint().First()->BreedDungeonMisc()->HealthFlaskHpr() +
                   Bonus(player, 4112) + Bonus(player, 3329) - Bonus(player, 8053) + Bonus(player, 8211);
  AddBuff(player, {"1100", 1, share * player->Attr->MaxHpBaseOri(), player});
}

// The result doesn't tell whether the player was healed: true comes only from the "3008_addhp"
// branch, which neither heals nor counts the use, and the path that does drink returns false. Solo
// play is handed over entirely to the level script.
bool UseFlask(ActorCall& c) {
  if (!PvpDefine::IsOnlineMode() && !BattleBase::Cur->IsLocalCoopMode) {
    BLLScriptManager::Call({}, "UseHealthFlaskSuccPve", "");
    return false;
  }
  if (!HealsInTeam()) return false;
  if (FindBuff(c.player, "3008_addhp")) return true;
  c.player->Attr->SetHealthFlaskUseCount(c.player->Attr->HealthFlaskUseCount() + 1);
  DrinkFlask(c.player);
  BLLScriptManager::Call({}, "TeamPveIncreaseHealthFlaskUsedCount", "");
  return false;
}

// ---- Passives

TriggerRef OwnTrigger(const ActorCall& c) {
  // An id of 0, a missing player or a missing trigger manager gives an empty reference, the same
  // as a passive that isn't found.
  const int id = c.p.GetI("triggerid");
  return id != 0 && c.player && c.player->TriggerMgr ? Trigger(c.player, id / 10) : TriggerRef();
}

}  // namespace

void AddResources(ActorFuncs& f) {
  f["ChangeMP"] = [](ActorCall& c) {
    const Fp mp = c.p.GetFp("mp");
    const int slot = c.p.GetI("chain");
    // The player pays if there is one, otherwise the root of the actor. Without an "mp" argument
    // nothing is called.
    if (c.p.Has("mp")) (c.player ? Ptr<ActorBase>(c.player) : RootOf(c.actor))->Attr->ChangeMPBy(mp, slot);
  };
  f["AddMPBall"] = [](ActorCall& c) {
    if (const auto ball = BallOf(c, "mp"))
      BattleUtils::CreateMPBall(c.root, Center(c.root) + ball->offset, ball->amount, ball->turn);
  };
  f["AddSPBall"] = [](ActorCall& c) {
    // Moves only the starting point of the ball; the root is passed as its owner either way.
    const Ptr<ActorBase> from = c.p.GetI("actor_pos") == 1 ? c.actor : Ptr<ActorBase>(c.root);
    if (const auto ball = BallOf(c, "sp"))
      BattleUtils::CreateSPBall(c.root, Center(from) + ball->offset, ball->amount, ball->turn);
  };
  f["AddMpEnd"] = PayOnHit;
  f["skillDecreaseOT"] = [](ActorCall& c) {
    const Fp mp = c.p.GetFp("mp"), slot = c.p.GetFp("slot", -1), least = c.p.GetFp("min");
    AddStatus(c.actor, {"3024", c.p.GetFp("dur"), mp, {}, 1, MakeParams({{"Slot", slot}, {"LowerBound", least}})}, true);
  };
  f["HasEnoughAp"] = [](ActorCall& c) {
    int price = c.p.GetI("num");
    const std::string buff = c.p.GetS("buff");
    if (!c.player) return false;
    // Integer division rounds down, so a price of 5 becomes 2. The named buff is looked at
    // afterwards and its stack count replaces the price, halved or not, so the order of these two
    // lines matters.
    if (HasAll(c.player, {6829, 6804, 6805, 6806})) price /= 2;
    if (FindBuff(c.player, buff)) price = BuffStack(c.player, buff);
    return BattleUtilsJs::GetCurrentAp(c.player) >= price;
  };
  f("UseHealthFlaskSucc", "buff 1100, buff 90071_armor, buff 90071_damAdd, buff 90071_mp, buff 90071_speed") = UseFlask;
  f["AddComboNum"] = [](ActorCall& c) {
    const int more = c.p.GetI("num");
    // Adds to the current count, so 12 with "num" 3 becomes 15. Hits without data, and victims
    // marked NoCombo, leave it alone.
    if (c.hit->HitData && !c.hit->HitData->Victim->NoCombo) c.root->Combo->SetCombo(c.root->Combo->ComboNum + more);
  };
  f["ActiveTriggerEvent"] = [](ActorCall& c) {
    const auto type = c.p.GetEnum("trigger_type", PlayerBattleTriggerType::None);
    const std::string param = c.p.GetS("event_param");
    if (c.player && type != PlayerBattleTriggerType::None) c.player->TriggerMgr->NotifyEvent(type, param, c.obj, c.player);
  };
  f["CheckTriggerCD"] = [](ActorCall& c) {
    const TriggerRef trigger = OwnTrigger(c);
    // A passive that the player lacks answers false, just like one that is still cooling down.
    return trigger && trigger->CDRemain <= Fp::Zero;
  };
  f["SetTriggerCD"] = [](ActorCall& c) {
    const Fp cd = c.p.GetFp("cd");
    if (c.player && c.player->TriggerMgr && c.p.GetI("triggerid") != 0) OwnTrigger(c)->SetCD(0, cd);
  };
  f["IfHaveAllTrigger"] = [](ActorCall& c) {
    const int ids[] = {c.p.GetI("trigger1"), c.p.GetI("trigger2"), c.p.GetI("trigger3")};
    const Ptr<PlayerTriggerMgr> triggers = c.root->TriggerMgr;
    // An id of 0 is an unused slot and passes. Others are looked up as a range, so 41120 accepts
    // what lies from 41120 to 41124. With three empty slots the answer is true as long as there is
    // a trigger manager.
    return triggers && std::ranges::all_of(
                           ids, [&](int id) { return id == 0 || triggers->FindTriggerByIdxRange(id, id + 4, true, false); });
  };
}

}  // namespace zarn
