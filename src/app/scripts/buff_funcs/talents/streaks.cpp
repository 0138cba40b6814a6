/*
 * Gives and takes away bonuses that depend on a running streak, and adds some handlers that trade
 * in hit points or stacks. For the streaks, a small table pairs a passive with its counter: one
 * set of handlers adds the bonus while the count is below the passive's limit, the other removes
 * it once the limit is reached. The remaining handlers stand alone.
 */
#include "app/battle/player/actor_target_mgr.h"
#include "app/battle/player/player_combo.h"
#include "app/scripts/buff_funcs/buff_tools.h"

namespace zarn {
namespace {

int Combo(const PlayerObj& player) { return player.Combo ? player.Combo->ComboNum : 0; }
int Kills(const PlayerObj& player) { return player.ComboKill ? player.ComboKill->ComboKillNum : 0; }

// A bonus that holds while a streak is short.
void AddShortStreaks(BuffFuncs& f) {
  struct Streak {
    int family;
    int (*count)(const PlayerObj&);
    std::initializer_list<const char*> giving, checking;
  };
  for (const Streak& streak : {Streak{8503, Combo, {"Start_85031", "Behit_85031", "Repeat_85031"}, {"Hit_85031"}},
                               Streak{8504, Kills, {"Start_85041", "Behit_85041"}, {"Kill_85041", "Repeat_85041"}}}) {
    const std::string buff = std::to_string(streak.family) + "1";
    const int family = streak.family;
    const auto count = streak.count;
    for (const char* name : streak.giving) {
      // With n(0) at 10, a streak of 9 still gets the bonus, and a checking handler removes it at
      // 10. Everything is captured by copy, since the handlers outlive the loop's variables.
      f[name] = [=](BuffCall& c) {
        const TriggerRef trigger = Trigger(c.player, family);
        if (!trigger || count(*c.player) >= trigger.n(0)) return;
        const std::string source = trigger->IdStringCached;
        if (const Ptr<Buff> bonus = AddBuff(c.actor, {buff, 999, trigger.v(1), c.actor})) bonus->Source = source;
      };
    }
    for (const char* name : streak.checking) {
      f[name] = [=](BuffCall& c) {
        const TriggerRef trigger = Trigger(c.player, family);
        if (trigger && count(*c.player) >= trigger.n(0)) RemoveBuff(c.actor, buff);
      };
    }
  }
}

}  // namespace

void AddTalentsStreaks(BuffFuncs& f) {
  AddShortStreaks(f);
  f("Start_84021", "bullet 800000") = [](BuffCall& c) {
    const Ptr<BulletObj> ball = Shoot(c.by, {800000, "flyball_8402", Center(c.by), {1, 0}});
    if (ball) ball->TargetMgr->SetTarget(c.player);
  };
  f("Behit_85121", "buff 85121_delayDam") = [](BuffCall& c) {
    if (!Hurts(c.hit) || c.actor == c.attacker) return;
    AddBuff(c.actor, {"85121_delayDam", 999, c.Str() * c.player->Attr->MaxHpBaseOri(), c.actor});
    EndSoon(c.buff, Fp::Point001);
  };
  f["End_85121"] = [](BuffCall& c) {
    const Fp left = c.actor->Attr->HP() - c.Str();
    // A loss that would leave nothing is skipped whole, not cut down: at 80 hit points a strength
    // of 100 takes nothing, so this never kills.
    if (left > Fp::Zero) c.actor->Attr->SetHP(left);
  };
  f["Repeat_86111"] = [](BuffCall& c) {
    const TriggerRef trigger = Trigger(c.player, 8611);
    if (!trigger) return;
    // v(0) is in percent: 2 with a maximum of 1000 gives 20. v(1) is a share of 1, so 0.3 means
    // below 30 percent.
    const Fp most = c.player->Attr->MaxHpBaseOri(), strength = trigger.v(0) * (most / 100);
    if (c.player->Attr->HP() / most < trigger.v(1))
      AddBuff(c.actor, {"86111_addhp", Fp::One - Fp::Point1, strength, c.actor});
  };
  f["BehitRemoveStackAndChangeAction"] = [](BuffCall& c) {
    if (c.Stack() > 1) return SetStack(c.buff, c.Stack() - 1);
    // Reached at one stack or less. Both strings are copied first, so the removal after the change
    // of action needs nothing more from c.buff.
    const std::string id = c.buff->Idx(), action = c.p.GetS("NewAction");
    if (!action.empty()) c.actor->ActionMgr->ChangeAction(action);
    RemoveBuff(c.actor, id);
  };
  // The loop registers its handlers without naming a buff, so each name from its table is paired
  // with its buff here, even where the handler only removes it.
  f.Spawn("Behit_85031", "buff 85031");
  f.Spawn("Behit_85041", "buff 85041");
  f.Spawn("Hit_85031", "buff 85031");
  f.Spawn("Kill_85041", "buff 85041");
  f.Spawn("Repeat_85031", "buff 85031");
  f.Spawn("Repeat_85041", "buff 85041");
  f.Spawn("Start_85031", "buff 85031");
  f.Spawn("Start_85041", "buff 85041");
}

}  // namespace zarn
