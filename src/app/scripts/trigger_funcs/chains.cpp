/*
 * Fills the trigger table with passives that make health and MP balls, set the player's attributes
 * directly, or set off further triggers. AddChains is the entry and hands the table to one
 * function per group. Many entries join condition, ball and rest with &&, so the rest starts only
 * after the ball was made. Triggers that notify the trigger manager may come back to themselves;
 * Firing stops this with a list of running nodes that they share.
 */
#include <algorithm>
#include <vector>

#include "app/battle/action/items/hit_data.h"
#include "app/battle/actor/bullet_obj.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/player/actor_target_mgr.h"
#include "app/battle/player/player_combo.h"
#include "app/scripts/runtime/actor_func_utils.h"
#include "app/scripts/runtime/battle_utils_js.h"
#include "app/scripts/runtime/timing.h"
#include "app/scripts/trigger_funcs/themes.h"
#include "app/scripts/trigger_funcs/trigger_tools.h"
#include "framework/debug/log_tool.h"
#include "math/support/pvp_define.h"

namespace zarn {
namespace {

// ---- Balls

bool HealAfterCombo(TriggerCall& c) {
  // Reads the combo as it stood before its reset. A player without a combo object counts as 0 and
  // gets no ball.
  const int combo = c.player->Combo ? c.player->Combo->LastComboBeforeReset : 0;
  const int each = c.n(1);
  // The test for zero prevents a division by zero. A combo of 47 with n(1) 10 gives 4 steps, a
  // limit n(2) of 3 cuts them to 3, and with n(0) 50 the ball heals 150.
  const Fp count = each == 0 ? Fp::Zero : MathFp::min(MathFp::floor(Fp(combo) / each), c.n(2));
  if (count > Fp::Zero) ActorFuncUtils::CreateHPBallAbsolute(c.player, c.player->PositionFp(), count * c.n(0));
  return false;
}

bool SendMpToPartner(TriggerCall& c) {
  const Ptr<PlayerObj> partner = BattleUtilsJs::GetOtherPlayerObj(c.player);
  if (!partner) return false;
  const Ptr<BulletObj> ball = Shoot(c.player, {800000, "mpball", Center(c.player), {1, 0}, 0});
  // The value is a percentage, stored as a share: 20 becomes 0.2.
  ParamsOf(ball).Set("mp", c.v(0) / 100);
  ball->TargetMgr->SetTarget(partner);
  // Although the player shot it, the ball belongs to the Monster faction from here on.
  ball->ChangeFaction(static_cast<int32_t>(ActorFaction::Monster));
  return false;
}

void AddMpBalls(TriggerFuncs& f) {
  f["tr7012"] = [](TriggerCall& c) { return c.dead && MpBall(c.player, Center(c.dead), c.v(0)); };
  f["tr7210"] = [](TriggerCall& c) {
    const Fp shield = c.foe ? c.foe->Attr->Shield() : Fp::Zero;
    // The hit must be at least as large as the shield: 80 damage against 80 passes, 79 does not. A
    // foe without a shield fails at the first test.
    return shield > Fp::Zero && c.hit->DamageTotal() >= shield && MpBall(c.player, Center(c.foe), c.v(0)) && c.Rest(c.v(1));
  };
  f["tr7311"] = [](TriggerCall& c) {
    // Looks for the tag on the attacker's root, not on the attacker itself.
    return HasTag(RootOf(c.attacker), "Boss") && Hurts(c.hit) && MpBall(c.player, Center(c.player), c.v(0)) &&
           c.Rest(c.v(1));
  };
  f["tr7312"] = [](TriggerCall& c) { return Hurts(c.hit) && MpBall(c.player, Center(c.player), c.v(0)) && c.Rest(c.v(1)); };
  for (const char* name : {"tr8309", "tr8310"}) {
    f[name] = [](TriggerCall& c) { return MpBall(c.player, c.player->PositionFp(), c.v(0)); };
  }
  f["tr8325"] = [](TriggerCall& c) {
    const Ptr<PlayerObj> partner = BattleUtilsJs::GetOtherPlayerObj(c.player);
    // The ball is made for the partner but starts at this player's center, and its value is
    // divided by 100, unlike in the entries above.
    return partner && MpBall(partner, Center(c.player), c.v(0) / 100);
  };
  f["tr8905"] = [](TriggerCall& c) {
    // Measures the horizontal distance alone, and it must exceed v(2): at a limit of 5, a target 5
    // away gives nothing.
    return c.target && c.target->PVPActor && MathFp::abs(c.target->PositionFp().x - c.player->PositionFp().x) > c.v(2) &&
           MpBall(c.player, Center(c.target), c.v(0)) && c.Rest(c.v(1));
  };
  f["tr8603"] = [](TriggerCall& c) {
    // The sign of n(1) is dropped, so -10 and 10 mean the same step.
    const int combo = c.player->Combo->ComboNum, each = std::abs(c.n(1));
    if (combo == 0 || c.hit->HitData->Victim->NoCombo || !Every(combo, each)) return true;
    return MpBall(c.player, Center(c.player), c.v(2));
  };
  f["tr8604"] = [](TriggerCall& c) {
    const int kills = c.player->ComboKill->ComboKillNum, each = std::abs(c.n(1));
    return kills == 0 || !Every(kills, each) || MpBall(c.player, Center(c.player), c.v(2));
  };
  f["tr9013"] = [](TriggerCall& c) {
    const bool isLucky = ChanceOrEqual(c.v(0));
    const Fp mp = c.player->Attr->GetMPMax(2), sp = c.player->Attr->GetMPMax(3);
    // Bad luck returns true without a ball. Otherwise both balls carry the full maximum, and the
    // SP ball depends on the MP ball having been made.
    return !isLucky || (MpBall(c.player, Center(c.player), mp) && SpBall(c.player, Center(c.player), sp));
  };
  f("tr9113",
    "buff 11221, buff 91131, bullet 1006, effect Common/buff_643, effect Common/buff_643_1, effect Common/buff_643_2") =
      [](TriggerCall& c) {
        ActorFuncUtils::CreateMPBall(c.player, Center(c.player), c.player->Attr->GetMPMax(2));
        return c.GiveOwn(c.player, {"91131", 999, c.v(0), c.player});
      };
  f("tr8323", "bullet 800000") = SendMpToPartner;
}

// ---- Attributes

void AddAttributes(TriggerFuncs& f) {
  f["tr8506"] = [](TriggerCall& c) {
    if (!ChanceOrEqual(c.v(1))) return;
    AddBuff(c.player, {"85061", Fp::Point5, 1, c.player});
    // Sets health to a share of the maximum whatever it was before: with 0.5 of 1000, a player at
    // 800 drops to 500 and one at 200 rises to it.
    c.player->Attr->SetHP(c.v(0) * c.player->Attr->MaxHpBaseOri());
  };
  f["tr8606"] = [](TriggerCall& c) {
    if (!ChanceOrEqual(c.v(1))) return;
    const Fp share = c.v(0), most = c.player->Attr->MaxHpBaseOri();
    // Has to be read before SetHP, which would make the two sides equal. At 700 of 1000 with a
    // share of 0.4 this is a loss; at 400 or below it is not.
    const bool isLoss = c.player->Attr->HP() / most > share;
    c.player->Attr->SetHP(share * most);
    AddBuff(c.player, {isLoss ? "86061" : "85061", Fp::Point5, 1, c.player});
  };
  f("tr9112", "effect Common/buff_Mp_01") = [](TriggerCall& c) {
    PlayEffect(c.player, "Common/buff_Mp_01", {.lockDir = 1});
    c.player->Attr->SetMP(c.v(0), 2);
  };
  // Returns false even when it has moved the clock and started its rest.
  f["tr8019"] = [](TriggerCall& c) {
    if (PvpDefine::PVPModeForbidden("the clock of a fight") || !Hurts(c.hit)) return false;
    BattleBase::Cur->FightTimeFp += c.v(0);
    c.Rest(c.v(1));
    return false;
  };
  f["tr8902"] = [](TriggerCall& c) {
    c.player->ReviveInteractRate = static_cast<float>(c.v(0));
    c.player->ReviveHpPer = c.v(1);
    // Overwrites the count instead of adding to it, so revives left from before are not carried
    // over.
    c.player->SelfReviveCount = c.n(2);
    Moxa::Debug::LogTool::LogWarning("Battle",
                                     c.player->PlayerID + " SelfReviveCount = " + std::to_string(c.player->SelfReviveCount));
  };
  f["tr8903"] = [](TriggerCall& c) { c.player->OpenInteractRate = static_cast<float>(c.v(0)); };
}

// ---- Passives that fire others. One that fires itself in the end does nothing the second time.

class Firing {
 public:
  // Looks for the node before adding it; the other way round, even a first firing would find
  // itself. A repeated one is added as well, so that the destructor can remove an entry without
  // asking.
  explicit Firing(const TriggerCall& c) : node(&*c.node), isFirst(std::ranges::count(running, node) == 0) {
    running.push_back(node);
  }
  // Removes the last entry, which is this one as long as guards are local variables and end in
  // reverse order.
  ~Firing() { running.pop_back(); }
  explicit operator bool() const { return isFirst; }

 private:
  // Shared by the triggers below, so a loop through several of them is noticed too. The pointers
  // are compared, not followed.
  static inline std::vector<const PlayerTriggerNode*> running;
  const PlayerTriggerNode* node;
  bool isFirst;
};

void AddChained(TriggerFuncs& f) {
  f["tr90011"] = [](TriggerCall& c) {
    // The level is rounded before it is passed on, so 2.6 gives both triggers level 3.
    const int level = static_cast<int32_t>(MathFp::round(c.node->Lvl()));
    AddTrigger(c.player, 90021, level);
    AddTrigger(c.player, 90031, level);
  };
  f["tr90021"] = [](TriggerCall& c) {
    // Must live until NotifyEvent returns, since a nested firing of this same node happens inside
    // that call.
    const Firing firing(c);
    if (firing) c.player->TriggerMgr->NotifyEvent(PlayerBattleTriggerType::SkillEnter, "Start_2", {}, nullptr);
    return static_cast<bool>(firing);
  };
  f["tr90031"] = [](TriggerCall& c) {
    using enum PlayerBattleTriggerType;
    const Firing firing(c);
    if (!firing) return false;
    // Returns true although no stage is fired, unlike a nested firing, which returns false.
    if (!c.foe) return true;
    for (const auto stage : {SkHit_1, SkHit_2, SkHit_3}) c.player->TriggerMgr->ForceTriggerSkillHit(c.hit, stage, "2");
    return true;
  };
}

}  // namespace

void AddChains(TriggerFuncs& f) {
  AddMpBalls(f);
  f("tr8302", "bullet 1006, effect Common/buff_641, effect Common/buff_641_1, effect Common/buff_641_2") = HealAfterCombo;
  f("tr8607", "effect Common/buff_641, effect Common/buff_641_1, effect Common/buff_641_2") = [](TriggerCall& c) {
    const Fp most = c.player->Attr->MaxHpBaseOri();
    if (ChanceOrEqual(c.v(1))) HpBall(c.player, Center(c.player), c.v(0) * most / most);
  };
  AddAttributes(f);
  AddChained(f);
}

}  // namespace zarn
