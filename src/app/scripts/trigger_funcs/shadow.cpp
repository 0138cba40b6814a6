/*
 * Registers the shadow handlers: copies of the hero, tentacles, dashes and spikes, and the buffs
 * and MP balls that go with them. AddShadow runs three groups and then supplies buff lists for the
 * names registered in loops. Handlers read their values from the TriggerCall, test the player's
 * action, health or nearby actors, and leave the creation to shared utilities. Several give more
 * the less health the player has left.
 */
#include "app/battle/action/action_mgr.h"
#include "app/battle/actor/actor_define.h"
#include "app/battle/core/battle_utils.h"
#include "app/scripts/runtime/actor_func_utils.h"
#include "app/scripts/runtime/copies.h"
#include "app/scripts/runtime/scans.h"
#include "app/scripts/trigger_funcs/themes.h"
#include "app/scripts/trigger_funcs/trigger_tools.h"

namespace zarn {
namespace {

using Utils = ActorFuncUtils;

// ---- Copies of the hero that fight for it

void AddClones(TriggerFuncs& f) {
  f("tr3415", "buff shadow_dark_damage, buff shadow_player_3415") = [](TriggerCall& c) {
    // Unlike the other three copies, this one is given no starting action and doesn't set
    // noEffects. It also carries a damage buff whose strength comes from v(0).
    CopyHero(c.player, {.tags = {"3415"},
                        .buffs = {{"shadow_player_3415", 10, 1, c.player}, {"shadow_dark_damage", 999, c.v(0), c.player}}});
  };
  f("tr3417", "buff 3008_addhp, buff nogravity, buff shadow_player_3417") = [](TriggerCall& c) {
    CopyHero(
        c.player,
        {.tags = {"3417"},
         .buffs = {{"shadow_player_3417", 4, 1, c.player}, {"nogravity", 1, 1, c.player}, {"3008_addhp", 4, 1, c.player}},
         .action = "stand",
         .noEffects = true});
  };
  f("tr3418", "buff 3008_addhp, buff nogravity, buff shadow_player_3418") = [](TriggerCall& c) {
    CopyHero(c.player,
             {.tags = {"3418"}, .buffs = {{"shadow_player_3418", 99, 1, c.player}}, .action = "stand", .noEffects = true});
  };
  f("tr3503", "buff 3008_addhp, buff nogravity") = [](TriggerCall& c) {
    // The copy's buff takes its duration from v(0), where tr3415, tr3417 and tr3418 have 10, 4 and
    // 99 written in.
    CopyHero(
        c.player,
        {.tags = {"3503"}, .buffs = {{"shadow_player_3503", c.v(0), 1, c.player}}, .action = "stand", .noEffects = true});
  };
}

// ---- What comes out of the dark

bool CallTentacle(TriggerCall& c) {
  const Fp damage = c.v(0), dur = c.v(1), most = c.v(3), cd = c.v(4);
  // On the squat path the player itself stays the target; only the automatic path replaces it with
  // an enemy.
  Ptr<ActorBase> target = c.player;
  if (c.player->Attr->FinalAttr[EAttrType::AutoSummonTentacle] == Fp::Zero) {
    if (c.player->ActionMgr->CurrentActionName() != "squat_loop") return false;
  } else {
    Scan near{Box(5, 5), ActorTargetSort::Random, ActorTargetFactionFilter::enemy, Vulnerable()};
    near.filter.NoPlTag = "CantScan";
    near.filter.TargetAreaCheck = ActorTargetAreaCheck::HitboxFull;
    target = ScanOne(c.player, near);
    Scan out{Box(20, 20), ActorTargetSort::Default, ActorTargetFactionFilter::ally};
    // Existing tentacles are recognised by buff 34031 on allies, so the count below depends on
    // that buff name.
    out.filter.ReqBuff = "34031";
    const int tentacles = ScanAll(c.player, out).Count();
    // The count matters only to a player with trigger 3439, who is stopped at one tentacle, or at
    // two with 3455 as well. Others are not stopped here, and the limit in v(3) is simply passed
    // along.
    if (Trigger(c.player, 3439) && tentacles >= (Trigger(c.player, 3455) ? 2 : 1)) return false;
    if (!target) return false;
  }
  Utils::CreateChuShou(c.player, most, damage, dur, c.obj, target);
  return c.Rest(cd);
}

bool DashThroughMany(TriggerCall& c) {
  Scan scan{Box(c.v(2), c.v(3))};
  // Conditions set on the trigger's node are merged into the filter, so whom this finds also
  // depends on data.
  scan.filter.MergeFromParamSet(c.node->ParamSet);
  const List<Ptr<ActorBase>> found = ScanAll(c.player, scan);
  // The cap applies before the player check in the loop, so skipped actors use up places: with 5
  // found, a cap of 3 and one of the first three skipped, there are 2 dashes.
  const int count = MathFp::min(found.Count(), c.n(0));
  const Fp damage = c.v(1);
  for (int i = 0; i < count; ++i) {
    if (!AsPlayer(found[i])) continue;
    const Fp dir = found[i]->DirFp();
    // One unit behind the target's facing: at x 10 facing right this is 9, otherwise 11. The dash
    // is given the same direction, so it runs through the target from the back.
    const Fp2 behind = found[i]->PositionFp() - Fp2{dir > Fp::Zero ? 1 : -1, 0};
    SceneEffect("Role/Ninja/ninja_smoke_01", behind);
    Utils::CreateYingziChongci(c.player, behind, dir, damage);
  }
  return false;
}

void AddDarkness(TriggerFuncs& f) {
  f("tr3416", "buff 34241") = [](TriggerCall& c) {
    Utils::CreateYingziChongci(c.player, c.player->PositionFp(), c.player->DirFp(), c.v(0));
    return RestShared(c, c.v(1));
  };
  f("tr3429", "buff 3010, bullet 800010") = [](TriggerCall& c) {
    if (!Counts(c.hit)) return false;
    Utils::CreateChuanCi(c.player, HitCenter(RootOf(c.attacker)), c.v(0), 1);
    return true;
  };
  f("tr3435", "buff 34351_end") = [](TriggerCall& c) { Utils::CreateHeiDong(c.player, Center(c.player), c.v(0), c.v(2)); };
  for (const char* name : {"tr3457", "tr3458"}) {
    f[name] = [](TriggerCall& c) {
      // Both names share this handler, and the result tells only whether there was a hit, not what
      // the chain did.
      if (c.hit) Utils::ApplyShadowChain(c.player, c.target, c.node);
      return static_cast<bool>(c.hit);
    };
  }
  f("tr3402", "bullet 800010") = [](TriggerCall& c) {
    // Above a height of 0.5 the air version starts from the player's centre; otherwise the ground
    // version starts from the player's position.
    const bool isAloft = Height(c.player) > Fp::Point5;
    Shoot(c.player, {800010,
                     isAloft ? "anci_kongzhong" : "anci_dimian",
                     isAloft ? Center(c.player) : c.player->PositionFp(),
                     {},
                     c.v(0)});
  };
  f("tr3403", "buff 21561, buff 34031, buff 34201, buff 34221, buff 34221_reduce") = CallTentacle;
  f("tr3451", "buff 34241, effect Role/Ninja/ninja_smoke_01") = DashThroughMany;
}

// ---- Balls and buffs

void AddShadowBuffs(TriggerFuncs& f) {
  f["tr3430"] = [](TriggerCall& c) {
    // The ball grows with missing health: at a quarter of health and v(0) of 20 it is 0.75 * 20 =
    // 15. A hit that doesn't hurt returns true without a ball.
    return !Hurts(c.hit) || MpBall(c.player, Center(c.player), (Fp::One - c.player->Attr->HPR()) * c.v(0));
  };
  f["tr3432"] = [](TriggerCall& c) { return MpBall(c.player, Center(c.player), c.v(0)); };
  // What sets the two otherwise equal handlers apart. Each handler copies its row, since the
  // loop's list is gone by the time it runs.
  struct Row {
    const char *name, *buff;
    bool isShorter;
  };
  for (const Row& row : {Row{"tr3433", "34331", false}, {"tr3434", "34341", true}}) {
    f[row.name] = [row](TriggerCall& c) {
      if (!c.foe || HasTag(c.foe, "Trap", "Stuff")) return false;
      // Only tr3434 may take the fixed 1.1, and only while the player has trigger 90011; otherwise
      // the duration is v(1).
      const bool isShort = row.isShorter && c.player->TriggerMgr->FindTrigger(90011, false);
      const Fp dur = isShort ? 1.1_fp : c.v(1);
      AddBuff(c.foe, {row.buff, dur, c.v(0), c.player});
      // The extra buff reuses dur, so it is given the same length as the main one, shortened or
      // not.
      if (const TriggerRef more = Trigger(c.player, 3442)) AddBuff(c.foe, {"34421", dur, more.v(0), c.player});
      return true;
    };
  }
  f("tr3401", "buff shadow_player_caster") = [](TriggerCall& c) {
    // A failed roll returns true without the buff and without starting the cooldown.
    if (!Succeeds(c, c.n(0))) return true;
    const Fp dur = c.v(2), cd = c.v(3);
    AddStatus(c.player, {"shadow_player_caster", dur, c.v(1), c.player}, true);
    return c.Rest(cd, dur);
  };
  f("tr3413", "buff 34131") = [](TriggerCall& c) {
    const Fp unit = c.v(1);
    // Counts steps of missing health, with a zero unit giving none instead of dividing by zero. At
    // 0.6 health and a unit of 0.1 there are 4 steps; with v(2) of 0.05 that is 0.2, unless v(0)
    // caps it lower.
    const Fp count = unit == Fp::Zero ? Fp::Zero : MathFp::round((Fp::One - c.player->Attr->HPR()) / unit);
    if (count < Fp::One) {
      // With less than one step missing the buff is taken away, so healing ends the effect.
      RemoveBuff(c.player, "34131");
      return false;
    }
    return c.GiveOwn(c.player, {"34131", 999, MathFp::min(count * c.v(2), c.v(0)), c.player});
  };
  f("tr3414", "buff 34141") = [](TriggerCall& c) {
    if (!Hurts(c.hit)) return false;
    const int dur = c.n(0);
    AddBuff(c.player, {"34141", dur, c.v(1), c.player});
    c.Rest(0, dur);
    return false;
  };
  f("tr3431", "buff 34311, buff 34311_count") = [](TriggerCall& c) {
    // Only full groups of hits count: a combo of 25 in groups of 10 gives 2, limited by n(1). A
    // group size of zero gives 0, and the buff is then granted with no strength.
    const int each = c.n(2), count = each > 0 ? MathFp::min(c.hit->ComboNum / each, c.n(1)) : 0;
    return Give(c.player, {"34311", ActorDefine::ActorComboClearTime, c.v(0) * count, c.player});
  };
}

}  // namespace

void AddShadow(TriggerFuncs& f) {
  AddClones(f);
  AddDarkness(f);
  AddShadowBuffs(f);
  // These four names are registered in loops without a buff list, so each gets its list here.
  f.Spawn("tr3433", "buff 34331");
  f.Spawn("tr3434", "buff 34341");
  f.Spawn("tr3457", "buff 34571");
  f.Spawn("tr3458", "buff 34571");
}

}  // namespace zarn
