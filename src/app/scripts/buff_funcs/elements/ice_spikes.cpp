/*
 * Turns ticks and ends of ice buffs into bullets: spikes out of the ground, spikes that spread to
 * both sides, shards that are refilled, and a cloud that rains hail. The spike functions drop the
 * actor's place to the ground by its height and give up above stepHeight. What has to last from
 * one tick to the next stands in the buff's own parameters, such as the starting place and the
 * hail counter, or in the actor's, such as the remaining shards. The cloud's values are gathered
 * once per tick, then shared by its drops.
 */
#include "app/battle/actor/view/actor_effect_mgr.h"
#include "app/scripts/buff_funcs/buff_tools.h"
#include "app/vfx/vfx_effect_hub.h"

namespace zarn {
namespace {

// The owner is passed in because the two registrations differ: one credits the player, the other
// the root. A thorn already lying near stops the new spike, so that ticks over the same ground
// don't pile them up.
void GrowSpike(const BuffCall& c, const Ptr<PlayerObj>& owner) {
  const Fp height = Height(c.actor);
  if (!owner || height > stepHeight) return;
  if (LiesNear(c.actor, {.5_fp, stepHeight}, .3_fp, "ground_thorn", "ground_thorn_s")) return;
  ActorFuncUtils::CreateBingzhui(owner, c.actor->PositionFp() - Fp2{0, height}, c.Str(), Fp::One, 2213);
}

// The pair moves outwards with the age of the buff: at .2 it stands 2 to the left and 2 to the
// right. With passive 2218 its value is added as a share, so strength 2 and a value of .5 give
// damage 3.
void GrowApart(BuffCall& c) {
  const Fp height = Height(c.actor);
  if (!c.player || height > stepHeight) return;
  const TriggerRef better = Trigger(c.player, 2218);
  const Fp damage = better ? c.Str() * (Fp::One + better.v(0)) : c.Str();
  const std::string action = better ? "ground_thorn_s" : "ground_thorn";
  const Fp2 ground = c.actor->PositionFp() - Fp2{0, height}, aside{c.buff->TimeEllapsed / .1_fp, 0};
  Shoot(c.actor, {800003, action, ground + aside, {1, 0}, damage});
  Shoot(c.actor, {800003, action, ground - aside, {-1, 0}, damage});
}

// Serves both as the start callback and as the fallback in Spread, which measures from this place
// and not from where the actor is by now.
void NotePlace(BuffCall& c) {
  c.own->Set("pos_x", c.actor->PositionFp().x);
  c.own->Set("pos_y", c.actor->PositionFp().y);
}

// Spikes that spread from where the buff began.
void Spread(BuffCall& c, int family) {
  if (!c.owner) return;
  if (c.own->FindIndexByKey("pos_x") < 0) NotePlace(c);  // the buff was given anew, which empties it
  const Fp2 from{c.own->GetFp("pos_x"), c.own->GetFp("pos_y")};
  const Fp height = BattleUtils::GroundHeight(from);
  if (height > stepHeight) {
    // Too high above the ground, nothing grows, and the passive of this family gets a cooldown of
    // only .1.
    if (const TriggerRef passive = Trigger(c.owner, family)) passive->SetCD(0, .1_fp);
    return;
  }
  // Distance and size both grow with age: at .1 the offset is .5 and the scale 1.2, at .3 they are
  // 2.5 and 3.6.
  const Fp steps = c.buff->TimeEllapsed / .1_fp, scale = steps * 1.2_fp, damage = c.Str();
  const Fp2 ground = from - Fp2{0, height}, aside{steps - .5_fp, 0};
  ActorFuncUtils::CreateBingzhui(c.owner, ground + aside, damage, scale, family);
  ActorFuncUtils::CreateBingzhui(c.owner, ground - aside, damage, scale, family);
}

// Tops up the shards that are out, from a limited stock. With a limit of 3, one out and 5 in
// stock, two are scheduled, at 0 and .2, numbered 4 and 3, and 3 stay in stock.
void RefillShards(BuffCall& c) {
  if (!c.root) return;
  int most = 1;
  // The order matters: if both passives are there, 2225 decides the limit. With neither it stays
  // 1.
  for (const int family : {2215, 2225}) {
    if (const TriggerRef passive = Trigger(c.root, family)) most = passive.n(2);
  }
  ParamSet& params = ParamsOf(c.actor);
  int left = params.GetI("RemainingBullets");
  // The stock is tested before this tick spends from it, so the tick that uses the last shard
  // doesn't end the buff; the next one does.
  if (left < 1) EndSoon(c.buff, .9_fp);
  const int missing = most - OwnBullets(c.actor, "icebullet", "bingci").Count();
  for (int i = 0; i < missing && left > 0; ++i) {
    Later(c.actor, .2_fp * i, "CreateBingci", {{"num", --left}});
    params.Set("RemainingBullets", left);
  }
}

// A cloud that rains hail and shards.
struct Cloud {
  // Must stay first: the fields below are initialised in the order of their declaration and read
  // it, and place, side and damage need bullet in turn.
  const BuffCall& c;
  const Ptr<BulletObj> bullet = c.actor->AsBullet();
  const Fp2 place = bullet->PositionFp();
  const Fp side = bullet->DirFp();
  const TriggerRef shards = Trigger(c.root, 2282);
  // A strength above 2 is itself the damage; 2 or less falls back to the bullet's own scale.
  Fp damage = c.Str() > 2 ? c.Str() : bullet->DamageScale;
  Fp reach = 2.5_fp, scale = 1;
  int drops = 1;

  // Has to run before anything drops, since it settles damage, reach, scale and the number of
  // drops for the whole tick.
  void Gather() {
    if (const TriggerRef wider = Trigger(c.root, 2270)) {
      reach += wider.v(1);
      damage += wider.v(0);
      scale = Fp::One + wider.v(2);
    }
    if (const TriggerRef twice = Trigger(c.root, 2271)) drops = Chance(twice.v(0)) ? 2 : 1;
    damage += Bonus(c.root, 2272);
  }
  // A random place around the cloud. With a width of 2.5, low -1, high 1 and height 2, it lies up
  // to 2.5 to either side and 1 to 3 above.
  Fp2 Above(Fp width, Fp low, Fp high, Fp height) const {
    const Fp x = BattleUtils::RandomRange(-width, width);
    const Fp y = BattleUtils::RandomRange(low, high);
    return place + Fp2{x, y + height};
  }
  void Hail() const {
    const bool isSmall = ParamsOf(bullet).GetI("createdByLY") == 1;
    for (int i = 0; i < drops; ++i) {
      Fp2 from = Above(reach, -1, 1, 2);
      // A small cloud uses a fixed, narrower area near its own height, so a wider reach from
      // passive 2270 doesn't change where its hail starts.
      if (isSmall) from = Above(2, -1, .5_fp, 0);
      ActorFuncUtils::CreateBingBaoCrystal(bullet, from, damage, scale, {side, 0}, "ice");
    }
  }
  // Needs the passive in shards, whose value is the damage; RainIce tests it before calling.
  void DropShards() const {
    const std::string action = Trigger(c.root, 2221) ? "bingcifashe_s" : "bingcifashe";
    const TriggerRef faster = Trigger(c.root, 2240);
    for (int i = 0; i < drops; ++i) {
      const Fp2 from = Above(reach, -1, 1, 2);
      const Fp fall = BattleUtils::RandomRange(-2, -3);
      const Ptr<BulletObj> shard = Shoot(bullet, {800003, action, from, {side, fall}, shards.v(0)});
      // A shard that could not be made is skipped, as the steps below all work on it.
      if (!shard) continue;
      AddBuff(shard, {"FallCertainDistanceAndClear3003", 9, 1, bullet});
      if (faster) AddBuff(shard, {"1204", 30, faster.v(1), c.root});
      shard->SetScale(scale);
      if (const auto effects = shard->EffectMgr()) {
        if (const auto frost = effects->FindEffectByName("Benediction/Ice/buff_ice_004")) frost->SetTimeScale(5);
      }
      ParamsOf(shard).Set("NoStageClear", 1);
      AddTag(shard, "bingci");
    }
  }
  // A large one after so many small ones.
  void DropLargeHail() const {
    const TriggerRef large = Trigger(c.root, 2273);
    if (!large) return;
    // Shards count like hail, so a tick adds 1, 2 or 4. Above 3 a large one falls and 4 are taken
    // off; the rest carries over. Single drops without shards thus bring a large one every fourth
    // tick.
    int count = c.own->GetI("genCount") + (shards ? drops * 2 : drops);
    if (count > 3) {
      const Fp2 from = Above(reach, 0, 1, 4);
      ActorFuncUtils::CreateBingBaoCrystal(c.root, from, damage + large.v(0), scale, {side, 0}, "icebig");
      count -= 4;
    }
    c.own->Set("genCount", count);
  }
};

void RainIce(BuffCall& c) {
  // These tests come before the cloud is built, because its fields read the bullet straight away.
  if (!c.root || !c.actor || !c.actor->AsBullet()) return;
  Cloud cloud{c};
  cloud.Gather();
  cloud.Hail();
  if (cloud.shards) cloud.DropShards();
  cloud.DropLargeHail();
}

}  // namespace

void AddElementsIceSpikes(BuffFuncs& f) {
  f("Repeat_22131", "bullet 800003") = [](BuffCall& c) { GrowSpike(c, c.player); };
  f("Repeat_22611", "bullet 800003") = [](BuffCall& c) { GrowSpike(c, c.root); };
  f("Repeat_22141", "bullet 800003") = GrowApart;
  f["Repeat_22151"] = RefillShards;
  f["BeHit_22231_remove"] = [](BuffCall& c) {
    if (!Hurts(c.hit)) return;
    AddBuff(c.actor, {"2206", .5_fp, 1, c.actor});
    RemoveBuff(c.actor, "22231");
  };
  f("End_22231", "bullet 800003") = [](BuffCall& c) {
    if (!c.player) return;
    for (const int family : {2223, 2229}) {
      if (const TriggerRef passive = Trigger(c.player, family)) passive->SetCD(0, passive.v(0));
    }
    Shoot(c.actor, {800003, "break_iceboom", Center(c.actor)});
    c.actor->PlayAudio("sfx_strategy_shieldbreak");
  };
  f("Delay_22351", "effect Benediction/Ice/buff_ice_012") = [](BuffCall& c) {
    // The strength serves as a duration here: it is how long 2101 stays on the enemies.
    const Fp dur = c.Str();
    for (const auto& enemy : ScanAll(c.actor, {.range = Box(20, 20), .filter = FilterOf(c)})) {
      AddBuff(AsPlayer(enemy), {"2101", dur, 1, c.actor});
      RemoveBuff(AsPlayer(enemy), "2102");
    }
  };
  // Both spreading buffs note their place at the start, and their repeats below differ only in the
  // family that is passed on.
  for (const char* name : {"Start_22461", "Start_22581"}) f[name] = NotePlace;
  f("Repeat_22461", "bullet 800003") = [](BuffCall& c) { Spread(c, 2246); };
  f("Repeat_22581", "bullet 800003") = [](BuffCall& c) { Spread(c, 2258); };
  f("Repeat_22681", "buff 1204, buff FallCertainDistanceAndClear3003, bullet 800003") = RainIce;
}

}  // namespace zarn
