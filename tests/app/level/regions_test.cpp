#include "app/battle/level_script/trigger_region.h"
#include "app/battle/map/interactable_obj.h"
#include "app/level/bench.h"

namespace zarn {
namespace {

TEST(TriggerRegions, TellWhoEntersAndWhoLeaves) {
  LevelBench bench;
  bench.Function("count", [](const std::string& text) { return Bench::Note(text), Any(); });
  const Ptr<PlayerObj> hero = bench.Hero(-9);
  const Ptr<PlayerObj> cub = bench.Monster(-9);
  struct Case {
    const char* settings;
    const char* ofHero;
    const char* ofCub;
  };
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
      for (const int x : {-9, 0, 1, 9}) {
        actor->SetPositionFp({x, Fp::Point05});
        bench.Frame(2);
      }
      actor->SetPositionFp({-9, Fp::Point05});
      return bench.TakeNotes();
    };
    EXPECT_EQ(walkThrough(hero), one.ofHero) << one.settings;
    EXPECT_EQ(walkThrough(cub), one.ofCub) << one.settings;
    GameObject::DestroyImmediate(region.Get());
  }
}

// Its list is known only when the stage is whole.
TEST(TriggerRegions, TellThatTheyAreThere) {
  LevelBench bench;
  bench.Hero(0);
  bench.Add(
      "{name: 'Spring', components: [{$type: 'TriggerRegion', DisableOnTrigger: true, "
      "ActiveCallBack: {CallType: 'BLLInstruction', CallFunc: 'Begin'}}], children: [{name: 'Begin', components: [{"
      "$type: 'BLLInstructionComp', Lines: ['CheckPlayersNumber ID=$Player;Min=1;Max=1', 'Wait Sec=0.05', "
      "'ScriptRun Func=note;Params=begun']}]}]}");
  bench.Frame(20);
  EXPECT_EQ(bench.TakeNotes(), "begun");
}

TEST(TriggerRegions, CanBeUsed) {
  LevelBench bench;
  const Ptr<PlayerObj> hero = bench.Hero(0);
  const auto region = bench.Add(
      "{name: 'Bell', components: [{$type: 'TriggerRegion', m_width: 4, m_height: 2, InteractCallBack: {CallType: "
      "'ScriptCall', CallFunc: 'note', ScriptCallParams: \"tip: 'Ring'\"}}]}");
  const auto bell = region->GetComponentInChildren<InteractableObjInTriggerRegion>();
  ASSERT_TRUE(bell);
  bench.battle->BattleStart();
  EXPECT_EQ(bell->NameTag, "Ring");
  EXPECT_EQ(bell->PickExtendX, 2);
  bench.Frame(40);
  bell->OnInteract(hero);
  EXPECT_EQ(bench.TakeNotes(), "tip: 'Ring'");
}

}  // namespace
}  // namespace zarn
