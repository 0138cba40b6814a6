/*
 * Registers callbacks that give a buff, or a change of speed, when a condition on a hit, a death
 * or the state of the owner holds. A callback tests its condition, works out a strength from c.v,
 * health, stacks or counts, and passes it to Give, GiveOwn or AddBuff. AddConditionalBuffs joins
 * the three groups. Several rules need memory between calls and use a buff on the player or the
 * target for it, so the names of those buffs are part of the logic.
 */
#include "app/battle/core/online_mode.h"
#include "app/battle/player/actor_target_mgr.h"
#include "app/battle/player/player_combo.h"
#include "app/scripts/runtime/actor_func_utils.h"
#include "app/scripts/runtime/battle_utils_js.h"
#include "app/scripts/runtime/scans.h"
#include "app/scripts/runtime/timing.h"
#include "app/scripts/trigger_funcs/themes.h"
#include "app/scripts/trigger_funcs/trigger_tools.h"

namespace zarn {
namespace {

// For buffs that need only a very short time on the actor.
constexpr Fp moment = Fp::Point05;

// ---- After hits

bool ReplaceCount(TriggerCall& c) {
  // While 83181 is on the target no new layers are counted.
  if (!c.target || FindBuff(c.target, "83181")) return false;
  const int dur = c.n(3), enough = c.n(1);
  const Fp strength = c.v(0);
  AddBuff(c.target, {"83181_count", c.n(2), strength, c.player});
  // The limit itself is not enough: with c.n(1) = 3 the fourth layer brings the real buff.
  if (BuffStack(c.target, "83181_count") <= enough) return false;
  AddBuff(c.target, {"83181", dur, strength, c.player});
  // Without this, counting would go on from the old layers once 83181 has ended.
  RemoveBuff(c.target, "83181_count");
  return false;
}

bool GatherArenaLayers(TriggerCall& c) {
  if (!c.target || !c.target->PVPActor) return false;
  Fp strength = c.v(0);
  if (const Ptr<Buff> layers = FindBuff(c.player, "89011")) {
    // At c.v(1) layers nothing more is given. Below that the strength grows with the coming layer:
    // two layers present and c.v(0) = 0.1 make 0.3.
    if (layers->Stack() >= c.v(1)) return false;
    strength *= layers->Stack() + 1;
  }
  return Give(c.player, {"89011", c.v(2), strength});
}

void AddAfterHits(TriggerFuncs& f) {
  f["tr7011"] = [](TriggerCall& c) {
    if (c.player->Attr->HPR() > c.v(1)) return false;
    // Only the horizontal distance counts; height plays no part.
    const bool isNear = Hurts(c.hit) && MathFp::abs(c.target->PositionFp().x - c.player->PositionFp().x) < c.v(2);
    return !isNear || Give(c.player, {"1102", Fp::Point5, c.v(0), c.player});
  };
  f["tr7207"] = [](TriggerCall& c) {
    // An exact comparison: a target that has lost any health fails it.
    return c.target->Attr->HPR() == Fp::One && Give(c.target, {"72071", moment, c.v(0), c.player});
  };
  f["tr7208"] = [](TriggerCall& c) {
    return c.target->Attr->HPR() < c.v(1) && Give(c.target, {"72071", moment, c.v(0), c.player});
  };
  f["tr7209"] = [](TriggerCall& c) {
    // Bosses get half the threshold, and the same number is also the strength of the buff: 0.2
    // becomes 0.1 for both.
    const Fp weak = HasTag(c.target, "Boss") ? c.v(0) / 2 : c.v(0);
    return c.target->Attr->HPR() < weak && Give(c.target, {"1103", moment, weak, c.player});
  };
  f["tr7211"] = [](TriggerCall& c) {
    // Four conditions in a row: low health, a buff tagged fast, damage above 1, and a buff that is
    // accepted. The strength is a share of this hit's damage.
    return c.player->Attr->HPR() < c.v(1) && HasBuffTag(c.player, "fast") && c.hit->DamageTotal() > Fp::One &&
           Give(c.player, {"1100", moment, c.v(0) * c.hit->DamageTotal(), c.player});
  };
  f("tr7306", "buff 1202") = [](TriggerCall& c) {
    // Looks at the root of the attacker, so something sent out by a trap counts as the trap.
    if (!HasTag(RootOf(c.attacker), "Trap")) return false;
    ActorFuncUtils::AddBuffMoveSpeed(c.player, c.v(0), c.v(1));
    return true;
  };
  for (const auto& [name, buff] : {std::pair{"tr8011", "80111"}, {"tr8012", "80121"}}) {
    f[name] = [buff](TriggerCall& c) {
      // The rest is started here, on a hit that hurts, and not through the result, which is false
      // either way.
      if (Hurts(c.hit)) {
        AddBuff(c.player, {buff, Fp::Point5, c.v(0), c.player});
        c.Rest(c.v(1));
      }
      return false;
    };
  }
  f("tr8037", "buff 80131_new") = [](TriggerCall& c) {
    if (Hurts(c.hit)) {
      AddBuff(c.player, {"80131_new", c.v(0), 8, c.player});
      c.Rest(c.v(1));
    }
    return false;
  };
  f["tr8305"] = [](TriggerCall& c) { return Hurts(c.hit) && Give(c.target, {"1101", moment, c.v(0), c.player}); };
  f("tr8315", "buff 2100") = [](TriggerCall& c) {
    if (c.target && ChanceOrEqual(c.v(0))) AddBuff(c.target, {"2100", c.n(1), 1, c.player});
    return false;
  };
  f("tr8318", "buff 83181, buff 83181_count") = ReplaceCount;
  f("tr8502", "buff 2100_event") = [](TriggerCall& c) {
    // Hits that do not hurt, and hits during 2100_cd, end with true and no buff. The attacker's
    // player is entered as the giver, not the owner.
    return !Hurts(c.hit) || FindBuff(c.player, "2100_cd") || Give(c.player, {"2100_event", c.v(0), 1, AsPlayer(c.attacker)});
  };
  f("tr8901", "buff 89011") = GatherArenaLayers;
  f["tr9109"] = [](TriggerCall& c) {
    // Health as it will be after the hit. With 100 health, 30 damage and c.v(0) = 10 the strength
    // is 60; a deadly hit gives nothing.
    const Fp left = c.player->Attr->HP() - c.hit->DamageTotal();
    return Hurts(c.hit) && left > Fp::Zero && Give(c.player, {"91091", Fp::Point2, left - c.v(0), c.player});
  };
}

// ---- After deaths

bool CheerTeam(TriggerCall& c) {
  if (!c.dead || !c.dead->PVPActor) return false;
  const Fp dur = c.v(1), strength = c.v(0);
  // Outside an online mode the list is empty, so nobody is buffed, yet the result is still true.
  const List<Ptr<PlayerObj>> players = OnlineMode::Current ? OnlineMode::Current->Actors() : List<Ptr<PlayerObj>>();
  for (const auto& player : players) {
    // Left out are the dead, those who have left the match and the other faction.
    if (player && player->Attr->HP() > Fp::Zero && !player->PVPExit && player->Faction == c.player->Faction) {
      AddBuff(player, {"1112_pvp_chain9", dur, strength});
    }
  }
  return true;
}

void AddAfterDeaths(TriggerFuncs& f) {
  f["tr7104"] = [](TriggerCall& c) {
    if (HasTag(c.dead, "Stuff")) AddBuff(c.player, {"71041", c.v(1), c.v(0), c.player});
    return false;
  };
  f("tr7308", "buff 73081") = [](TriggerCall& c) {
    // The last hit the dead actor took tells who killed it; without one there is no buff.
    const Ptr<ActorHitResult> blow = c.dead ? c.dead->LastBehitResult : nullptr;
    if (blow && HasTag(blow->Attacker, "Trap")) AddBuff(c.player, {"73081", c.v(1), c.v(0), c.player});
    return false;
  };
  f("tr8904", "buff 1112_pvp_chain9") = CheerTeam;
}

// ---- While the owner is in some state

bool ShareHealth(TriggerCall& c) {
  const Ptr<PlayerObj> partner = BattleUtilsJs::GetOtherPlayerObj(c.player);
  if (!partner) return false;
  // Both ratios are read before either buff is given. At 0.8 against 0.5 the partner gets addhp
  // with 0.8; at 0.3 against 0.5 it gets losehp with 0.7. Equal ratios change nothing.
  const Fp own = c.player->Attr->HPR(), other = partner->Attr->HPR();
  if (own > other) return Give(partner, {"80661_addhp", Fp::Point1, own, c.player});
  return own < other && Give(partner, {"80661_losehp", Fp::Point1, Fp::One - own, c.player});
}

bool FacePartner(TriggerCall& c) {
  const Ptr<PlayerObj> partner = BattleUtilsJs::GetOtherPlayerObj(c.player);
  if (!partner) return false;
  // With the player at x = 5 and the partner at x = 2 the player has to face -1. Equal positions
  // ask for 1.
  const int towards = c.player->PositionFp().x > partner->PositionFp().x ? -1 : 1;
  return c.player->DirFp() == towards && Give(c.player, {"83241", Fp::Point5, Fp::One + c.v(0), c.player});
}

bool CatchLoner(TriggerCall& c) {
  const auto& near = ScanAll(c.player, {Box(8, 4)});
  // Exactly one actor may be in the box. If that one is not a player, the call ends with true and
  // no buff.
  if (near.Count() != 1) return false;
  const Ptr<PlayerObj> loner = AsPlayer(near[0]);
  return !loner || Give(loner, {"70081", 1, c.v(0), c.player});
}

void AddInStates(TriggerFuncs& f) {
  f["tr7008"] = CatchLoner;
  f("tr7202", "buff 72021") = [](TriggerCall& c) {
    const Fp calm = c.v(1);
    // The owner must have existed for the whole calm period, and not just have been spared hits
    // for it.
    if (c.player->Time < calm || FindBuff(c.player, "72021")) return true;
    if (c.player->TargetMgr->GetLastBeHitEllaps() >= calm) AddBuff(c.player, {"72021", 999, c.v(0), c.player});
    return false;
  };
  f("tr8035", "buff 80351") = [](TriggerCall& c) {
    // The fifth value is the stack, so the buff arrives with c.n(0) layers at once.
    if (HasTag(c.player, "Monster")) AddBuff(c.player, {"80351", 9999, 1, c.player, c.n(0)});
  };
  f("tr8048", "buff 80481") = [](TriggerCall& c) {
    return c.GiveOwn(c.player, {"80481", 999, c.player->Attr->MaxHp() * c.v(0), c.player});
  };
  f["tr8066"] = ShareHealth;
  f["tr8201"] = [](TriggerCall& c) {
    // The gap up to a share of the base maximum: with a base of 100, c.v(0) = 0.5 and 30 health it
    // is 20. At or above that mark no buff is given.
    const Fp missing = c.v(0) * c.player->Attr->MaxHpBaseOri() - c.player->Attr->HP();
    return missing > Fp::Zero && Give(c.player, {"82011", 1, missing, c.player});
  };
  f("tr8202", "buff 82021") = [](TriggerCall& c) {
    const Ptr<Buff> layers = FindBuff(c.player, "10111");
    if (!layers) return false;
    const Fp strength = c.v(0) * layers->Stack();
    // Beyond c.v(1) the buff is refused, not trimmed to the limit.
    return strength <= c.v(1) && Give(c.player, {"82021", 10, strength, c.player});
  };
  f("tr8204", "buff 82041") = [](TriggerCall& c) {
    int series = 0;
    // Adds one for each of the series 1 to 6 that has at least one trigger; further triggers of
    // the same series add nothing.
    for (int serie = 1; serie <= 6; ++serie) series += c.player->TriggerMgr->GetTriggerCountBySerie(serie, false) > 0;
    return c.GiveOwn(c.player, {"82041", 999, c.v(0) * series, c.player});
  };
  for (const auto& [name, buff] : {std::pair{"tr8207", "82071"}, {"tr8313", "83131"}}) {
    f[name] = [buff](TriggerCall& c) {
      const int rounds = BattleUtilsJs::GetSanBuffCount();
      // The rounds are capped: seven rounds, a cap of 5 and c.v(0) = 0.1 make 0.5.
      return rounds > 0 && c.GiveOwn(c.player, {buff, 999, c.v(0) * MathFp::min(rounds, c.n(1)), c.player});
    };
  }
  f("tr8210", "buff 82101") = [](TriggerCall& c) {
    return c.player->Attr->HPR() <= c.v(1) && Give(c.player, {"82101", 1, c.v(0), c.player});
  };
  f["tr8301"] = [](TriggerCall& c) { return ChanceOrEqual(c.v(0)) && Give(c.player, {"83011", moment, c.v(1), c.player}); };
  f("tr8303", "buff 83031") = [](TriggerCall& c) {
    // With c.n(1) = 10 the buff comes from a kill count of 9 on; below that the result is true and
    // nothing is given.
    return c.player->ComboKill->ComboKillNum + 1 < c.n(1) || c.GiveOwn(c.player, {"83031", 999, c.v(0), c.player});
  };
  f["tr8307"] = [](TriggerCall& c) {
    return Height(c.player) > .25_fp && Give(c.player, {"83071", moment, c.v(0), c.player});
  };
  f["tr8324"] = FacePartner;
  f["tr8507"] = [](TriggerCall& c) {
    const Fp price = c.player->Attr->MaxHpBaseOri() * c.v(0);
    // Health below the price ends with true and no buff; health equal to the price still gets it.
    return c.player->Attr->HP() < price || Give(c.player, {"85071", Fp::Point5, price, c.player});
  };
}

}  // namespace

void AddConditionalBuffs(TriggerFuncs& f) {
  AddAfterHits(f);
  AddAfterDeaths(f);
  AddInStates(f);
  // These two are registered in a loop through f[name], which has no room for a list of resources,
  // so their buffs are named here.
  f.Spawn("tr8207", "buff 82071");
  f.Spawn("tr8313", "buff 83131");
}

}  // namespace zarn
