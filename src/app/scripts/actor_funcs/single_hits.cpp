/*
 * Decides what a bullet does to the foe it hits: a buff, slow, fire, poison or mark, mostly on
 * condition that the hero has a certain passive. Plain cases are rows of a table, which AddRows
 * turns into functions that run their steps through Take; Take looks up the passive and reads the
 * numbers from it. Cases that depend on parameters of the bullet, tags of the foe or a choice
 * between passives are written out as lambdas. AddSingleHits registers them all, and its Spawn
 * calls at the end refer by name to functions that AddRows has put in before.
 */
#include <vector>

#include "app/battle/player/trigger/player_trigger_mgr.h"
#include "app/scripts/actor_funcs/hit_tools.h"
#include "app/scripts/actor_funcs/themes.h"

namespace zarn {
namespace {

using Utils = ActorFuncUtils;

enum class Status { Buff, Slow, Fire, KillPoison, LightMark };
// V0 to V5 turn into the index that passive.v() takes, so their order matters. One must be caught
// before it gets there, since as a number it is 6.
enum Value { V0, V1, V2, V3, V4, V5, One };  // of the passive, or just 1

// What a passive brings when the hero has it.
struct HitStep {
  int family;
  Status status;
  // A value left out counts as 1, whatever the passive holds.
  Value first, second = One, third = One;  // as the status takes them: mostly duration, strength and layers
  const char* buff = "";
};

HitStep Gives(int family, const char* buff, Value dur, Value str = One) {
  return {family, Status::Buff, dur, str, One, buff};
}

// A hero without the passive leaves the foe untouched. For {2274, Slow, V2, V1, V4} the slow takes
// v(2) first, v(1) second and v(4), cast to an integer, third.
void Take(const HitStep& step, const Ptr<PlayerObj>& hero, const Ptr<PlayerObj>& foe) {
  const TriggerRef passive = Trigger(hero, step.family);
  if (!passive) return;
  const auto value = [&](Value i) { return i == One ? Fp::One : passive.v(i); };
  const Fp first = value(step.first), second = value(step.second);
  switch (step.status) {
    case Status::Buff: AddBuff(foe, {step.buff, first, second, hero}); break;
    case Status::Slow: Utils::AddBuffSlow(hero, foe, first, second, static_cast<int32_t>(value(step.third))); break;
    case Status::Fire: Utils::AddBuffFire(hero, foe, first, second, 1); break;
    case Status::KillPoison: Utils::AddBuffKillPoison(hero, foe, first, second, 0); break;
    case Status::LightMark: Utils::AddBuffLightMark(hero, foe, first, second); break;
  }
}

// The steps of a row are independent of each other: on Tr11051_BulletHit a hero with passives 1105
// and 2223, but without 2229 and 2236, gives buff 2101 with v(1) and a single slow with v(3) and
// v(4).
void AddRows(ActorFuncs& f) {
  using enum Status;
  struct Row {
    const char* name;
    std::vector<HitStep> steps;
    bool ofCaster = false;  // the hero must have sent the bullet itself
  };
  for (const Row& row : {
           Row{"Tr11041_BulletHit", {Gives(1104, "2101", V1), Gives(2204, "2101", V1)}},
           {"Tr11051_BulletHit",
            {Gives(1105, "2101", V1), {2223, Slow, V3, V4}, {2229, Slow, V3, V4}, Gives(2236, "2101", V0)}},
           {"Tr22741_BulletHit_Interval", {{2274, Slow, V2, V1, V4}}},
           {"Tr22861_BulletHit", {{2286, Slow, V3, V2, V4}}},
           {"Tr35061_BulletHit", {{2256, Slow, V3, V1}}},
           {"Tr11231_BulletHit", {Gives(1123, "1120", V2, V1)}},
           {"Tr24641_BulletHit", {{2464, Fire, V1, V3}}, true},
           {"Tr24101_BulletHit", {{2462, Fire, V1, V0}}, true},
           {"Tr2441_BulletHit", {{2441, Fire, V4, V5}}},
           {"Tr24111_BulletHit", {{2411, Fire, V0, V1}}},
           {"Tr24061_BulletHit", {{2407, Fire, V0, V1}, Gives(2408, "2100", V0)}},
           {"Tr24451_BulletHit", {Gives(2445, "24451_DamReduce", V4, V2)}, true},
           {"Tr24431_BulletHit", {Gives(2473, "24731", V1, V0)}, true},
           {"dudan_BulletHit", {{3342, KillPoison, V0, V1}}},
           {"Tr35501_BulletHit", {{3550, LightMark, V1, V0}}},
           {"Tr35041_BulletHit", {Gives(3515, "35021", V1)}},
       }) {
    // The row is captured by copy, since the list it comes from is gone after the loop while the
    // function stays registered.
    f[row.name] = [row](ActorCall& c) {
      // With ofCaster, a bullet whose direct caster isn't a player does nothing, even if c.root is
      // one.
      const Ptr<PlayerObj> hero = row.ofCaster ? AsPlayer(c.actor->Caster()) : c.root;
      if (!hero || !c.foe) return;
      for (const HitStep& step : row.steps) Take(step, hero, c.foe);
    };
  }
}

// Bullets carry the strengths of their poison.
void PoisonByBullet(const ActorCall& c) {
  // No passive is asked here. Both strengths, the plain one and the one for bosses, have to be on
  // the bullet before it hits.
  ParamSet& bullet = ParamsOf(c.actor);
  Utils::AddBuffKillPoison(c.root, c.foe, bullet.GetFp("buffStr"), bullet.GetFp("buffStrForBoss"), 0);
}

// Bullets that several passives send know which one it was.
void AddHitsBySource(ActorFuncs& f) {
  f("Tr22131_BulletHit", "buff 2101, buff 2102, buff 22341") = OnHit([](ActorCall& c) {
    const int family = ParamsOf(c.actor).GetI("fromTrg");
    // fromTrg holds a family already, so it goes to Trigger as it is. Passive 2255 adds layers to
    // the slow: with n(4) = 2 and its n(1) = 1 the foe gets 3.
    const TriggerRef source = family != 0 ? Trigger(c.root, family) : TriggerRef(), more = Trigger(c.root, 2255);
    if (!source) return;
    Utils::AddBuffSlow(c.root, c.foe, source.v(3), source.v(1), source.n(4) + (more ? more.n(1) : 0));
  });
  f("Tr23071_BulletHit", "buff 1119, buff 1123") = OnHit([](ActorCall& c) {
    const int id = ParamsOf(c.actor).GetI("trigger");
    // This parameter is a longer id, which loses its last digit to give the family: 23071 / 10 =
    // 2307.
    const TriggerRef source = id > 0 ? Trigger(c.root, id / 10) : TriggerRef();
    if (source) Utils::AddBuffPoison(c.root, c.foe, source.v(0), source.v(1), source.v(2), 1);
  });
  f["Tr23131_BulletHit"] = OnHit([](ActorCall& c) {
    const int id = ParamsOf(c.actor).GetI("trigger");
    // Looks up the exact id instead of the family; the same id then serves as the name of the
    // buff.
    const TriggerRef source = id > 0 ? TriggerRef(c.root->TriggerMgr->FindTrigger(id, false)) : TriggerRef();
    if (source) AddBuff(c.foe, {std::to_string(id), source.v(0), source.v(1), c.root});
  });
}

}  // namespace

void AddSingleHits(ActorFuncs& f) {
  AddRows(f);
  AddHitsBySource(f);
  f("Tr22681_BulletHit", "buff 2102, buff 22341, bullet 800003") = OnHit([](ActorCall& c) {
    TriggerRef passive = Trigger(c.root, 2268);
    // 2269 stands in when the hero lacks 2268; with both, the numbers come from 2268.
    if (!passive) passive = Trigger(c.root, 2269);
    if (passive && c.actor->AsBullet()) Utils::AddBuffSlow(c.root, c.foe, passive.v(3), passive.v(2), passive.n(4));
  });
  f("Tr24011_BulletHit", "buff 1116") = OnHit([](ActorCall& c) {
    if (!HasTag(c.foe, "Stuff")) Take({2401, Status::Fire, V0, V1}, c.root, c.foe);
  });
  f("Tr33561_BulletHit", "buff 1126") = OnHit([](ActorCall& c) {
    if (HasTag(c.foe, "Monster", "Boss", "PvpPlayer")) PoisonByBullet(c);
  });
  f("Tr33551_BulletHit", "buff 1126") = OnHit([](ActorCall& c) {
    // Two separate effects: the buff needs passive 2250 but takes any foe, while the poison needs
    // no passive but a foe tagged Monster or Boss.
    Take(Gives(2250, "2101", V0), c.root, c.foe);
    if (HasTag(c.foe, "Monster", "Boss")) PoisonByBullet(c);
  });
  f("Tr33661_BulletHit", "buff poison_dragon_hit_stack") = OnHit([](ActorCall& c) {
    // The passive is just a condition here; the 3 and the 1 don't come from it.
    if (Trigger(c.root, 3366)) AddBuff(c.foe, {"poison_dragon_hit_stack", 3, 1, c.root});
  });
  f("Tr35021_BulletHit", "buff 35021") = OnHit([](ActorCall& c) {
    AddBuff(c.foe, {"35021", ParamsOf(c.actor).GetFp("blinding_time") + Bonus(c.root, 3519), 1, c.root});
  });
  f["Tr32541_BulletHit"] = OnHit([](ActorCall& c) {
    const TriggerRef passive = Trigger(c.root, 3257);
    // Needs both the passive and a foe that already carries a buff tagged blood.
    if (passive && HasBuffTag(c.foe, "blood")) AddBuff(c.foe, {"32551", Fp::Point1, passive.v(0), c.root});
  });
  // AddRows registers its functions without the text that f(name, text) takes, so it is given
  // here. A name must match that of its row exactly.
  f.Spawn("Tr11051_BulletHit", "buff 2102, buff 22341");
  f.Spawn("Tr22741_BulletHit_Interval", "buff 2102, buff 22341");
  f.Spawn("Tr22861_BulletHit", "buff 2102, buff 22341");
  f.Spawn("Tr24061_BulletHit", "buff 1116, buff 2100");
  f.Spawn("Tr24101_BulletHit", "buff 1116");
  f.Spawn("Tr24111_BulletHit", "buff 1116");
  f.Spawn("Tr2441_BulletHit", "buff 1116");
  f.Spawn("Tr24431_BulletHit", "buff 24731");
  f.Spawn("Tr24451_BulletHit", "buff 24451_DamReduce");
  f.Spawn("Tr24641_BulletHit", "buff 1116");
  f.Spawn("Tr35041_BulletHit", "buff 35021");
  f.Spawn("Tr35061_BulletHit", "buff 2102, buff 22341");
  f.Spawn("dudan_BulletHit", "buff 1126");
}

}  // namespace zarn
