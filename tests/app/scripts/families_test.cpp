/*
 * Checks behaviour that many actor classes share by asking each known script kind the same
 * question and grouping the names by answer. One probe leaves three marked bullets and sees which
 * survive a step of the script, another lists the laser beams that a script sets up when born. The
 * whole grouping is compared as text, so a class that changes family shows up by name. The
 * remaining tests use ScriptBench tables for bullets sent as crosses or volleys, with expected
 * rows reused for classes that agree.
 */
#include "app/battle/actor/actor_js_factory.h"
#include "app/battle/actor/modules/laser_module.h"
#include "app/scripts/runtime/script_kind.h"
#include "script_bench.h"

// What many classes of actors share, but for a few numbers.

namespace zarn {
namespace {

class Families : public testing::Test {
 protected:
  // The actor has to be set before OnCreate runs. The hero plays the actor for whatever class is
  // named, so callers clear what the class before has left on it. OnBorn isn't called here.
  Ref<ActorJs_base> Begin(const std::string& name) {
    Ref<ActorJs_base> script = ActorJs_Factory::GetPool(name, "")->Create();
    script->Actor = bench.hero;
    script->OnCreate();
    return script;
  }

  // Which of the hero's bullets "a", "noDestroy" and "b" are left after the step, by their initials.
  std::string LeftAfter(const std::string& name, void (ActorJs_base::*step)()) {
    bench.battle->BulletMgr->RemoveAllBullets(false);
    const Ref<ActorJs_base> script = Begin(name);
    // The order of the three is the point of the probe: clearing that stops at the first bullet to
    // stay removes "a" and leaves "nb", although "b" has no such tag itself. Clearing that ignores
    // the tag leaves "none".
    for (const char* tag : {"a", "noDestroy", "b"}) {
      bench.battle->BulletMgr->CreateBulletByParams(bench.hero, 5001, {0, Fp::Point5}, {1, 0}, 1, "fly", {}, {})
          ->TagMgr->SetTag(tag);
    }
    ((*script).*step)();
    // A destroyed bullet may still be in the list, so the state decides and not mere presence.
    std::string left;
    for (const Ref<BulletObj>& bullet : bench.battle->BulletMgr->BulletList) {
      if (bullet->ActiveState == ActorActivity::Active) left += bullet->TagMgr->m_Tags.at(0).front();
    }
    // Errors are dropped on purpose here: a script of another class running on the hero may
    // complain, and the question is what happens to the bullets.
    bench.TakeErrors();
    return left == "anb" ? "-" : left.empty() ? "none" : left;
  }

  std::string BeamsOf(const std::string& name) {
    // Removes the beams of the class asked before, which would otherwise be counted again.
    bench.hero->BattleModuleManager->Clear();
    const Ref<ActorJs_base> script = Begin(name);
    script->OnBorn();
    std::string beams;
    for (const Ref<ActorBattleModuleBase>& module : bench.hero->BattleModuleManager->Modules) {
      const auto laser = Cast<ActorBattleModule_Laser>(module);
      // Modules of other kinds give null in the cast and are passed over. Two beams at 0 and 90
      // that don't turn with the actor read "0!,90!".
      if (laser) beams += Format("{0}{1}{2}", beams.empty() ? "" : ",", laser->RotateAdd, laser->UseGlobalRotate ? "!" : "");
    }
    bench.TakeErrors();
    return beams.empty() ? "-" : beams;
  }

  // A line for each answer that classes give, with their names. "-" is none, and not told.
  template <class Ask> std::string Sort(Ask ask) {
    // Answers come out in the order of the map's keys, while names within an answer keep the order
    // of AllScriptKinds. The expected texts depend on both, so reordering the kinds changes them.
    std::map<std::string, std::string> sorted;
    for (const auto& [name, kind] : AllScriptKinds()) sorted[ask(name)] += " " + name;
    std::string text;
    for (const auto& [answer, names] : sorted) {
      if (answer != "-") text += answer + ":" + names + "\n";
    }
    return text;
  }

  ScriptBench bench;
};

// What has a life of its own takes its bullets along, up to the first that is to stay. Most bosses and traps clear
// everything.
TEST_F(Families, EndTheirBullets) {
  // Answers "none" include bullets tagged noDestroy. At zero health a single class stops at that
  // tag, while many more do so in OnDestroy below.
  EXPECT_EQ(Sort([&](const std::string& name) { return LeftAfter(name, &ActorJs_base::OnHPZero); }),
            "nb: drillboss_morve3\n"
            "none: arboss2 arbossg arbosscs arbosscsg head_knife head_ray nan nang rotate_hammer rotate_ray ore ore_master"
            " tentacle ukbossmain ukboss2 ukboss2main ukbossg1 ukbossg2 ukboss3g ukboss3main ukboss3 ukboss\n");
  EXPECT_EQ(
      Sort([&](const std::string& name) { return LeftAfter(name, &ActorJs_base::OnDestroy); }),
      "nb: bl hb hz kk es ha jn rc rm tk tk_baby rg ma no arboss21 citie destroy_002 enemy leiji leijibullet"
      " flyball_blue flyinsects_p_big gss mage_rb mage_v3_rb ljs mi mibullet1 respawn_head rinko slm unknown unknown_fly"
      " unknownbullet zz zz_purple zz_blue zz_rainbow morve drillboss_morve2 drillboss_morve3 drillboss_morve1"
      " drillboss_morve_body selka flyinsects_p_big_morve mage_rb_morve mage_v3_rb_morve zz_morve zz_purple_morve"
      " destroy_002_morve unknown_morve\n");
}

// By their angles; those with "!" don't turn round with their actor.
TEST_F(Families, HaveBeams) {
  // The rows follow the order of characters, in which "!" comes before the comma. That is why
  // "0!,90!" stands above "0,0".
  EXPECT_EQ(Sort([&](const std::string& name) { return BeamsOf(name); }),
            "0: drill drill_boss head_knife head_ray respawn_head searchlight_ray_red searchlight_ray unknown unknown_fly"
            " drillboss_morve2 drillboss_morve3 drill_boss_morve unknown_morve\n"
            "0!,0!,0!,0!,0!,0!,0!,0!: kkbulletlaser\n"
            "0!,90!,180!,270!: ukbossg1 ukbossg2 ukboss3g ukboss3main\n"
            "0,0: rotate_ray drillboss_morve_body\n"
            "0,90,180,270: ukbossmain ukboss3 ukboss\n");
}

TEST_F(Families, SendCrosses) {
  const std::string middle = " -> new 3526 at 0.55,0.05; new 3526 at 0,0.6; new 3526 at -0.55,0.05; new 3526 at 0,0.05\n";
  // The same cross moved .2 forward: .55 becomes .75, 0 becomes .2 and -.55 becomes -.35.
  const std::string ahead = " -> new 3526 at 0.75,0.05; new 3526 at 0.2,0.6; new 3526 at -0.35,0.05; new 3526 at 0.2,0.05\n";
  std::string table;
  for (const char* name : {"ukboss", "ukboss3", "ukboss3g", "ukboss3main", "ukbossg1", "ukbossg2"})
    table += name + (".FireBullets" + middle);
  for (const char* name : {"ukboss2", "ukboss2main"}) table += name + (".FireBullets" + ahead);
  bench.Check(table);
}

TEST_F(Families, SendVolleysOutOfTheGround) {
  // The place gives x, and the bullets start from the ground: 3 + 1 = 4, with dy:2 giving a height
  // of 2 whatever the actor's own. To the left of the middle dx is mirrored, so -3 gives -4. The
  // lotus still sends at a height of 5.9 but not at 6, and drill_boss sends nothing at 0. Volleys
  // spread in pairs around the first bullet, so num:4 gives five, like num:5.
  bench.Check(R"(
    drill_boss.SummonBullets dx:1,dy:2,bulletid:3526,act:'fly' | place=3,1 -> new 3526 at 4,2
    drill_boss.SummonBullets dx:1,dy:2,bulletid:3526,act:'fly' | place=3,0 -> nothing
    ore.SummonBullets dx:1,bulletid:3526,act:'fly' | place=3,1 -> new 3526 at 4,0
    flyball_blue.SummonBullets dx:1 | place=3,1 -> new 3528 at 4,0
    lotus_green.SummonBullets dx:1 | place=-3,1 -> new 3564 at -4,0
    lotus_purple.SummonBullets dx:-1 | place=3,5.9 -> new 3564 at 2,0
    lotus_purple.SummonBullets dx:-1 | place=3,6 -> nothing
    enemy.SummonBullets dam:2,act:'fly' -> new 800002 at 2,0
    mst.SummonBullets -> new 3513 at 2,0
    rinko.SummonBullets num:5 -> new 3509 at 2,0; new 3509 at 3.5,0; new 3509 at 5,0; new 3509 at 0.5,0; new 3509 at -1,0
    searchlight_D_ice.SummonBullets num:4 -> new 3509 at 2,0; new 3509 at 3.5,0; new 3509 at 5,0; new 3509 at 0.5,0; new 3509 at -1,0
  )");
  // Five bullets on either side, 1.5 apart, with none in the middle. The six classes below must
  // agree on the whole row.
  const std::string rows =
      ".SummonBulletsFix -> new 3509 at 1.5,0; new 3509 at 3,0; new 3509 at 4.5,0; new 3509 at 6,0; new 3509 at 7.5,0; "
      "new 3509 at -1.5,0; new 3509 at -3,0; new 3509 at -4.5,0; new 3509 at -6,0; new 3509 at -7.5,0\n";
  std::string table;
  for (const char* name : {"enemy", "flyball_blue", "lotus_green", "lotus_purple", "rinko", "searchlight_D_ice"})
    table += name + rows;
  bench.Check(table);
}

}  // namespace
}  // namespace zarn
