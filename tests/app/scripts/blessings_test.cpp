/*
 * Runs script functions of the element bullets and totems by name on a fresh ScriptBench and
 * compares the outcome with a written table. A line holds the call, then the conditions between
 * bars, then after the arrow what must follow: a return value, new bullets with their places,
 * buffs given, or nothing. The lightning test needs a counter that lives from one call to the
 * next, so it drives a script object by hand.
 */
#include "script_bench.h"

namespace zarn {
namespace {

TEST(BlessingScripts, IceFireAndDarkness) {
  ScriptBench bench;
  // The two firebullet lines differ only in their box: with x:3,y:3 the scan returns false, with
  // x:1,y:1 nothing happens.
  bench.Check(R"(
    icebullet.ScanTargetAndChangeDir act:'fly' | by bullet -> false
    icebullet.IceBladeAttacked | by bullet -> false; no 5001
    icebullet.IceBladeAttacked | by bullet | 2274=1 -> nothing
    icebullet.GenerateShadowIceBlade dx:2 | by bullet -> new 800003 at 2.12,0.2
    icebullet.EndOrGenerateIceThorn | by bullet | 2281=2 -> false; new 800003 at 0.12,0
    firebullet.ScanTargetAndChangeAction x:3,y:3,act:'fly' | by bullet -> false
    firebullet.ScanTargetAndChangeAction x:1,y:1,act:'fly' | by bullet -> nothing
    darkbullet.CreateBullet_dark | by bullet | 3456=2 | 3420=0.5,0.2 -> new 800010 at 0.12,0.05
  )");
}

TEST(BlessingScripts, Poison) {
  ScriptBench bench;
  bench.Check(R"(
    poisonbullet.PoisonDragonBulletRemain | by bullet | 3369=0.5 -> new 800005 at -0.08,0.0063; 800005: delay_destroy_self 2 s
    poisonbullet.CreateDuYe | by bullet -> new 800005 at 0.12,0.05; 800005: 33361 4 s by hero
    poisonbullet.CreatePoisonBubble rangex:2,scale:1 | by bullet | 3373=1 -> new 800005 at -1.8797,0.05
    puffer.PoisonDragonBurst | by bullet -> new 800005 at 0.12,0.05
    puffer.PoisonDragonBurstDudan | by bullet | 3372=2 -> new 800005 at 0.12,0.05
    puffer.CheckTimerAndDestroySelf | by bullet -> false; no 5001
  )");
}

TEST(BlessingScripts, ThunderAndLight) {
  ScriptBench bench;
  // SummonTotem with x:1 puts a totem on either side of 0.12, at 1.12 and -0.88, and 5 s is the
  // second value of 2181.
  bench.Check(R"(
    thunderbullet.CreateBeHitTotem | by bullet -> new 800002 at 0.12,0.05; 800002: delay_destroy_self 6 s
    thunderbullet.CreateLuoLeiFeiDao | by bullet | 3278=2,3 -> new 800009 at 0.1201,0.05; 800009: 34681 4 s by hero; new 800009 at 0.7364,0.05; 800009: 34681 4 s by hero; new 800009 at 0.6785,0.05; 800009: 34681 4 s by hero
    totem.CreateBeHitTotem | by bullet -> new 800002 at 0.12,0.05; 800002: delay_destroy_self 6 s by hero
    lightbullet.CreateBullet_holyLight bullet_id:800004 | by bullet | 3506=2.5 -> new 800004 at 0.12,0.05
    lightbullet.ScanTargetAndAddBuff_guangzhen | by bullet | 3526=3,1 | 3538=1,1,3 | 3539=1 -> hero: 35261_dam 3 s x4 by hero
    lightbullet.SummonTotem x:1 | by bullet | 2181=1,5,0,1 -> new 8000021 at 1.12,0.05; 8000021: delay_destroy_self_totem 5 s; new 8000021 at -0.88,0.05; 8000021: delay_destroy_self_totem 5 s
  )");
}

TEST(BlessingScripts, LightningJumpsFromOneToTheNext) {
  ScriptBench bench;
  bench.Do("by bullet", [&](const Any&) {
    const Ptr<ActorBase> chain = bench.caller;
    const Ref<ActorJs_base> script = ActorJs_Factory::GetPool("thunderbullet", "")->Create();
    script->Actor = chain;
    script->OnCreate();
    // Puts the chain back to the origin first, so that a place other than the origin afterwards
    // means it jumped. The counter must be set before the event, which reads it.
    const auto jumpWith = [&](int jumps) {
      chain->SetPositionFp({});
      chain->ExtParams->Set("Jumps", jumps);
      script->EventCall("LightningJump", "", {});
      return chain->PositionFp() != Fp2{};
    };
    EXPECT_TRUE(jumpWith(2));
    EXPECT_EQ(chain->ExtParams->GetI("Jumps"), 1);
    // Zero and negative counters both end the chain where it is.
    EXPECT_FALSE(jumpWith(0)) << "it ends with an overload";
    EXPECT_FALSE(jumpWith(-1));
  });
}

}  // namespace
}  // namespace zarn
