/*
 * Binds slime, fire bullet and ice spike effects to buff names; AddElementsSprites enters each
 * handler in the table under the name it is called by. Most handlers first ask Trigger for a
 * passive and do nothing without it, then take damage, counts and lifetimes from the passive's
 * v(i). The slime handlers share the "slmCount" parameter: Start_33651 stores the layer count, and
 * HurtSlimed compares against it and lowers it. The spike handlers look at the bullets already out
 * through Spikes before they schedule new ones with Later.
 */
#include "app/scripts/buff_funcs/buff_tools.h"

namespace zarn {
namespace {

// A slime bursts each time that it loses a layer.
void BurstSlime(const BuffCall& c) {
  const TriggerRef passive = Trigger(c.root, 3310);
  if (!passive) return;
  const Fp damage = passive.v(0) * (Fp::One + Bonus(c.root, 3313, 1));
  Shoot(c.root, {800005, "slm_boom3365", Center(c.actor), {}, damage});
}

void HurtSlimed(BuffCall& c) {
  if (!c.player || !c.root) return;
  const int layers = c.buff->CoexistLayerCount();
  // The fallback is the current count, so without a stored "slmCount" the test fails and nothing
  // bursts. With 3 stored and 2 layers left it bursts once and stores 2; the next call with 2
  // layers stays quiet.
  if (Trigger(c.root, 3310) && layers < ParamsOf(c.actor).GetI("slmCount", layers)) {
    BurstSlime(c);
    ParamsOf(c.actor).Set("slmCount", layers);
  }
  AddBuff(c.actor, {"33651_dam", Fp::One - Bonus(c.root, 3315), c.Str(), c.root});
}

void EndSlime(BuffCall& c) {
  // Above 1 HP the end of the buff counts as one more burst. At 1 HP or less the carrier is taken
  // as dying, and a slime is made in its place if the caster has passive 3304.
  if (c.actor->Attr->HP() > Fp::One) return BurstSlime(c);
  const TriggerRef passive = Trigger(c.root, 3304);
  const Fp face = c.actor->DirFp();
  if (passive) ActorFuncUtils::CreateSlm(c.root, Center(c.actor), {face, face}, passive.v(1), false);
}

void CallSprite(BuffCall& c) {
  const TriggerRef passive = Trigger(c.root, 2477);
  // v(1) caps how many of these bullets may be out at once: with a cap of 3 and 3 alive, nothing
  // is made.
  if (!passive || Fp(OwnBullets(c.root, "firebullet", "huojingling").Count()) >= passive.v(1)) return;
  // For a random share from 0 to 1, the spot lies within half a unit to either side of the carrier
  // and 1 to 2 units above it.
  const Fp x = c.actor->PositionFp().x + BattleUtils::Random01() - .5_fp;
  const Fp y = c.actor->PositionFp().y + BattleUtils::Random01() + 1;
  Later(c.root, 0, "CreateHuoJingLing",
        {{"dam", passive.v(0)}, {"lifetime", passive.v(2)}, {"pos_x", x}, {"pos_y", y}, {"notarget", 1}});
}

List<Ptr<BulletObj>> Spikes(const Ptr<PlayerObj>& player) { return OwnBullets(player, "icebullet", "bingci"); }

void SendSpikes(BuffCall& c) {
  if (!c.owner) return;
  const TriggerRef passive = Trigger(c.owner, 2252);
  const Fp count = passive ? passive.v(2) : Fp::One;
  const auto enemy = ScanOne(c.actor, {.range = Ellipse(18, 18), .sort = ActorTargetSort::Farest, .filter = Vulnerable()});
  // No new volley starts while any earlier spike of the owner is still out, nor without a
  // vulnerable enemy in range.
  if (!enemy || !Spikes(c.owner).empty()) return;
  // Launches are spaced .1 apart, so a count of 3 gives delays of 0, .1 and .2. A fractional count
  // rounds up, as 2.5 still lets i = 2 through.
  for (int i = 0; Fp(i) < count; ++i) {
    Later(c.actor, .1_fp * i, "CreateBingciFaShe", {{"num", count}, {"damage", 1}, {"act", "bingcifashe"}});
  }
}

void CopySpikes(BuffCall& c) {
  if (!Trigger(c.root, 2257)) return;
  if (const auto spikes = Spikes(c.root); !spikes.empty()) {
    // Damage and action come from the first spike alone and go to all six copies, even if the
    // other spikes differ.
    const Fp damage = spikes.front()->DamageScale;
    const std::string action = ActionOf(spikes.front());
    for (int i = 0; i < 6; ++i) {
      Later(c.actor, .1_fp * i, "CreateBingci", {{"num", 1}, {"damage", damage}, {"act", action}});
    }
  }
  // These extra spikes depend on passive 2252 and not on whether there was a spike to copy.
  const TriggerRef more = Trigger(c.root, 2252);
  for (int i = 0; more && i < 3; ++i) Later(c.actor, .1_fp * i, "CreateBingci", {{"num", 3}, {"damage", more.v(1)}});
}

}  // namespace

void AddElementsSprites(BuffFuncs& f) {
  f("End_33601", "buff 1126") = [](BuffCall& c) {
    if (c.own->GetI("DontRequire3360") != 1 && !Trigger(c.root, 3360)) return;
    const Fp forBoss = c.own->GetFp("BuffStrForBoss"), shorter = c.own->GetFp("DurDecrease");
    ActorFuncUtils::AddBuffKillPoison(c.root, c.player, c.Str(), forBoss, shorter, true);
  };
  f["Start_33651"] = [](BuffCall& c) {
    if (c.player) ParamsOf(c.player).Set("slmCount", c.buff->CoexistLayerCount());
  };
  f("Repeat_33651", "bullet 800005") = HurtSlimed;
  f("End_33651", "buff 33041, buff 33041_count, buff 33211, bullet 800005") = EndSlime;
  f["Repeat_24771"] = CallSprite;
  f["Repeat_22521"] = SendSpikes;
  f("CreateBingCiByTr2257", "bullet 800003") = CopySpikes;
  f["EndBingCiByTr2257"] = [](BuffCall&) {};
  f["End_22571"] = [](BuffCall& c) {
    const Ptr<BulletObj> spike = c.actor ? c.actor->AsBullet() : nullptr;
    if (!spike) return;
    // The sideways direction is kept and the vertical part becomes -.4 to -.3, so the spike heads
    // slightly downward with a small spread.
    spike->ChangeDir2({spike->DirFp(), (BattleUtils::Random01() - .5_fp) * .1_fp - .35_fp});
    const std::string action = ActionOf(spike);
    if (action == "bingci") spike->ActionMgr->ChangeAction("bingcifashe");
    if (action == "bingci_s") spike->ActionMgr->ChangeAction("bingcifashe_s");
  };
}

}  // namespace zarn
