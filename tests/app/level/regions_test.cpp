/*
 * Checks the regions of a stage that call something when somebody enters, leaves, uses them or
 * when they come to be. Each test builds its region from a JSON description, moves or hides a
 * hero, lets frames pass and reads what was noted on the way. Callbacks go either to a script
 * function or to an instruction list, which is a child object found by its name. Since regions
 * notice changes while frames run, a new position has no effect until `Frame` is called.
 */
#include "app/battle/level_script/trigger_region.h"
#include "app/battle/map/interactable_obj.h"
#include "app/level/bench.h"

namespace zarn {
namespace {

TEST(TriggerRegions, TellWhoEntersAndWhoLeaves) {
  LevelBench bench;
  // Notes its parameter and returns an empty value, so the order of the calls can be read as one
  // text.
  bench.Function("count", [](const std::string& text) { return Bench::Note(text), Any(); });
  const Ptr<PlayerObj> hero = bench.Hero(-9);
  const Ptr<PlayerObj> cub = bench.Monster(-9);
  struct Case {
    const char* settings;
    const char* ofHero;
    const char* ofCub;
  };
  // Without a setting the hero counts and the monster doesn't. 4 is for monsters, and 5 adds the
  // hero's side to it. Asking for a tag shuts out the hero as well, although flag 5 would let him
  // in.
  const Case cases[] = {
      {"", "in out", ""},
      {"DetectTargetFlags: 'AnyTeamPlayer'", "in out", ""},
      {"DetectTargetFlags: 4", "", "in out"},
      {"DetectTargetFlags: 5", "in out", "in out"},
      {"DetectTargetFlags: 5, MonsterTags: ['owl']", "", ""},
      {"DetectTargetFlags: 5, IsBehitBoxCheck: true", "in out", "in out"},
  };
  for (const Case& one : cases) {
    const Ptr<GameObject> region = bench.Add(
        "{name: 'Gate', components: [{$type: 'TriggerRegion', m_width: 4, m_height: 4, "
        "EnterCallBack: {CallType: 'ScriptCall', CallFunc: 'count', ScriptCallParams: 'in'}, "
        "ExitCallBack: {CallType: 'ScriptCall', CallFunc: 'count', ScriptCallParams: 'out'}, " +
        std::string(one.settings) + "}]}");
    const auto walkThrough = [&](const Ptr<PlayerObj>& actor) {
      // The region reaches from -2 to 2. Both 0 and 1 are inside, so a region that calls on each
      // frame or each move would note `in` more than once.
      for (const int x : {-9, 0, 1, 9}) {
        actor->SetPositionFp({x, Fp::Point05});
        bench.Frame(2);
      }
      // Back outside without a frame in between: the region that is still there notes nothing, and
      // the next one starts with nobody in it.
      actor->SetPositionFp({-9, Fp::Point05});
      return bench.TakeNotes();
    };
    EXPECT_EQ(walkThrough(hero), one.ofHero) << one.settings;
    EXPECT_EQ(walkThrough(cub), one.ofCub) << one.settings;
    // Must be gone before the next case, or both regions would answer to the same walk.
    GameObject::DestroyImmediate(region.Get());
  }
}

TEST(TriggerRegions, KnowNobodyWhoIsHidden) {
  LevelBench bench;
  const Ptr<PlayerObj> hero = bench.Hero(0);
  const Ptr<TriggerRegion> region =
      bench.Add("{name: 'Gate', components: [{$type: 'TriggerRegion', m_width: 4, m_height: 4}]}")
          ->GetComponent<TriggerRegion>();
  for (const bool isSeen : {true, false, true}) {
    // The hero stays in the middle of the region; what changes is just whether he is active.
    // Hiding counts as leaving, and coming back as a second entry, hence the count of 2 below.
    hero->gameObject()->SetActive(isSeen);
    bench.Frame(5);
    EXPECT_EQ(region->IsTriggering, isSeen);
  }
  EXPECT_EQ(region->TriggerEnterCount, 2);
}

// Its list is known only when the stage is whole.
TEST(TriggerRegions, TellThatTheyAreThere) {
  LevelBench bench;
  bench.Hero(0);
  // The callback starts a list in the region's own child. The list waits in the middle, so the
  // note also shows that `DisableOnTrigger` doesn't cut it off.
  bench.Add(
      "{name: 'Spring', components: [{$type: 'TriggerRegion', DisableOnTrigger: true, "
      "ActiveCallBack: {CallType: 'BLLInstruction', CallFunc: 'Begin'}}], children: [{name: 'Begin', components: [{"
      "$type: 'BLLInstructionComp', Lines: ['CheckPlayersNumber ID=$Player;Min=1;Max=1', 'Wait Sec=0.05', "
      "'ScriptRun Func=note;Params=begun']}]}]}");
  bench.Frame(20);
  EXPECT_EQ(bench.TakeNotes(), "begun");
}

// Once is enough, unless whom it tells arms it again: at once, or by a list that takes its time.
TEST(TriggerRegions, StayArmedWhenTheirCallArmsThem) {
  LevelBench bench;
  const Ptr<PlayerObj> hero = bench.Hero(-9);
  // Declared before the function that captures it by reference, and set anew for each case, so
  // `arm` reaches the region of the current one.
  Ptr<TriggerRegion> region;
  bench.Function("arm", [&](const std::string& text) {
    region->LogicActiveState = true;
    return Bench::Note(text), Any();
  });
  const struct {
    const char* call;
    const char* list;
    const char* heard;
  } cases[] = {
      {"CallType: 'ScriptCall', CallFunc: 'note', ScriptCallParams: 'in'", "", "in"},
      {"CallType: 'ScriptCall', CallFunc: 'arm', ScriptCallParams: 'in'", "", "in in"},
      {"CallType: 'BLLInstruction', CallFunc: 'Begin'", "'ScriptRun Func=note;Params=in', 'Wait Sec=0.05'", "in"},
      {"CallType: 'BLLInstruction', CallFunc: 'Begin'", "'Wait Sec=0.05', 'ScriptRun Func=arm;Params=in'", "in in"},
  };
  for (const auto& one : cases) {
    const Ptr<GameObject> object = bench.Add(
        std::string("{name: 'Gate', components: [{$type: 'TriggerRegion', m_width: 4, m_height: 4, DisableOnTrigger: true, "
                    "EnterCallBack: {") +
        one.call +
        "}}], children: [{name: 'Begin', components: [{$type: "
        "'BLLInstructionComp', Lines: [" +
        one.list + "]}]}]}");
    region = object->GetComponent<TriggerRegion>();
    // Two visits, with 20 frames after each move so that a list that waits is finished before the
    // hero comes again.
    for (const int x : {0, -9, 0, -9}) {
      hero->SetPositionFp({x, Fp::Point05});
      bench.Frame(20);
    }
    EXPECT_EQ(bench.TakeNotes(), one.heard) << one.call << one.list;
    GameObject::DestroyImmediate(object.Get());
  }
}

TEST(TriggerRegions, CanBeUsed) {
  LevelBench bench;
  const Ptr<PlayerObj> hero = bench.Hero(0);
  const auto region = bench.Add(
      "{name: 'Bell', components: [{$type: 'TriggerRegion', m_width: 4, m_height: 2, InteractCallBack: {CallType: "
      "'ScriptCall', CallFunc: 'note', ScriptCallParams: \"tip: 'Ring'\"}}]}");
  // The description has just the region; the object to be used is made by the region as its child.
  const auto bell = region->GetComponentInChildren<InteractableObjInTriggerRegion>();
  ASSERT_TRUE(bell);
  bench.battle->BattleStart();
  // The name comes out of the `tip` in the call's parameters, and the reach is half the region's
  // width of 4. The call itself still gets its text whole, as the last check shows.
  EXPECT_EQ(bell->NameTag, "Ring");
  EXPECT_EQ(bell->PickExtendX, 2);
  bench.Frame(40);
  bell->OnInteract(hero);
  EXPECT_EQ(bench.TakeNotes(), "tip: 'Ring'");
}

}  // namespace
}  // namespace zarn
