/*
 * Checks how triggers wait for events, fire, rest, replace each other and are removed, and how
 * their configs are read from tables. In the fixture's tests a config becomes a pooled node, the
 * node goes into the manager, Tell reports an event, and the functions that run leave their mark
 * in calls. The function table, the random switch, calls and running are shared by all tests, so
 * the constructor sets them and the destructor puts the switch and the table back. Tests that fill
 * the shared PlayerTriggerConf finish with InitReload.
 */
#include <gtest/gtest.h>

#include "app/battle/actor/actor_attr_mgr.h"
#include "app/battle/actor/actor_tag_mgr.h"
#include "app/battle/bench.h"
#include "app/battle/buff/buff_mgr.h"
#include "app/battle/core/battle_cleaner.h"
#include "app/battle/core/battle_utils.h"
#include "app/battle/player/player_obj.h"
#include "app/battle/player/trigger/monster_env_trigger.h"
#include "app/battle/player/trigger/player_trigger_mgr.h"
#include "app/battle/player/trigger/player_trigger_script_mgr.h"
#include "config/messages.h"
#include "config/table_files.h"
#include "engine/core/format.h"

namespace zarn {
namespace {

using Conf = PlayerBattleTriggerDetailCacheItem;
using enum PlayerBattleTriggerType;

// Each function call of a trigger becomes a letter.
class PlayerTriggerTest : public testing::Test {
 protected:
  // The player is built without a battle and gets just the two managers set here. Randomness is
  // off so that every run gives the same calls.
  PlayerTriggerTest() {
    BattleUtils::USE_RANDOM = false;
    player.Attr = MakeOwn<ActorAttrMgr>(&player);
    player.BuffMgr = MakeOwn<BuffMgr>(&player);
    // Static, so letters of an earlier test would still be in it.
    calls.clear();
    TriggerFuncsJs::AllFuncs()["Log"] = [](Ptr<PlayerObj>, Ptr<PlayerTriggerNode>, Ptr<ParamSet> params, const Any&) {
      calls += params->GetS("letter", "x");
      return true;
    };
    // Empties the manager from inside a call, while that manager is still busy with the event.
    TriggerFuncsJs::AllFuncs()["Clear"] = [](Ptr<PlayerObj>, Ptr<PlayerTriggerNode>, Ptr<ParamSet>, const Any&) {
      running->ClearTriggerList();
      return true;
    };
    running = &triggers;
  }
  ~PlayerTriggerTest() override {
    BattleUtils::USE_RANDOM = true;
    // The nodes go first, as they refer by name to the functions erased next.
    triggers.ClearTriggerList();
    for (const char* name : {"Log", "Clear"}) TriggerFuncsJs::AllFuncs().erase(name);
  }

  // Without params a call writes an x, the fallback of Log.
  static Ref<Conf> MakeConf(int32_t id, PlayerBattleTriggerType type, const std::string& function = "Log",
                            const std::string& params = {}) {
    auto conf = MakeRef<Conf>();
    conf->Idx = id, conf->Lvl = 1, conf->TrigType = type;
    conf->OPFunc = function, conf->OPParams = params;
    return conf;
  }
  // Nodes come from the shared pool, so Init has to give each its config before it is added.
  static Ref<PlayerTriggerNode> MakeNode(const Ref<Conf>& conf) {
    Ref<PlayerTriggerNode> node = PlayerTriggerPool::Take();
    node->Init(conf);
    return node;
  }
  bool Tell(PlayerBattleTriggerType type, const std::string& param = {}) {
    return triggers.NotifyEvent(type, param, {}, {});
  }

  PlayerObj player;
  // Declared after the player it points to, and therefore destroyed before him.
  PlayerTriggerMgr triggers{&player};
  // This and running are static because the registered lambdas capture nothing and can't reach the
  // fixture otherwise.
  static inline std::string calls;
  static inline PlayerTriggerMgr* running = nullptr;
};

TEST_F(PlayerTriggerTest, EventsFireWhatWaitsForThem) {
  const Ref<Conf> picky = MakeConf(20, ActionEnter, "Log", "letter: 'b'");
  // One of the listed words is enough. A node without conditions, like the other one here, takes
  // any word.
  picky->TrigCond = {"jump", "dash"};
  triggers.AddTriggerNode(MakeNode(MakeConf(10, ActionEnter, "Log", "letter: 'a'")));
  triggers.AddTriggerNode(MakeNode(picky));
  EXPECT_TRUE(Tell(ActionEnter, "stand")) << "somebody waits for it";
  EXPECT_EQ(calls, "a");
  EXPECT_TRUE(Tell(ActionEnter, "dash"));
  // The a of the first event, then one letter from each node for the second.
  EXPECT_EQ(calls, "aab");
  // False, since no node has this type.
  EXPECT_FALSE(Tell(SkillExit));
}

TEST_F(PlayerTriggerTest, CooldownsRest) {
  const Ref<Conf> conf = MakeConf(10, ActionEnter);
  conf->CD = 2;
  triggers.AddTriggerNode(MakeNode(conf));
  for (int second = 0; second < 7; ++second) {
    Tell(ActionEnter);
    calls += '.';
    triggers.DoUpdate(1);
  }
  // Each dot is a second. It fires in seconds 0, 2, 4 and 6: a cooldown of 2 is over after two
  // updates of 1, and the events in between are lost, not saved up.
  EXPECT_EQ(calls, "x..x..x..x.");
}

TEST_F(PlayerTriggerTest, BuffsRestForTheHighlightToo) {
  const Ref<Conf> conf = MakeConf(10, ActionEnter, "");
  conf->OPBuff = {"Self,nothing,1,1"};
  conf->HilightCD = 1, conf->CD = 2;
  const Ref<PlayerTriggerNode> node = MakeNode(conf);
  triggers.AddTriggerNode(node);
  int frames = 0;
  // The first event fires at once, and the loop runs until the node has fired a second time. A
  // pass is a quarter of a second, so 12 passes are 3 seconds: 1 of highlight and then 2 of
  // cooldown.
  for (Tell(ActionEnter); node->TriggerSuccTimes == 1; ++frames) {
    triggers.DoUpdate(Fp::Point5 / 2);
    Tell(ActionEnter);
  }
  EXPECT_EQ(frames, 12);
}

TEST_F(PlayerTriggerTest, HitPointsTellTheirDirection) {
  struct Kind {
    PlayerBattleTriggerType type;
    const char* letter;
  };
  int32_t id = 10;
  for (const Kind& kind : {Kind{HpChange, "letter: '='"}, {HpChangeUp, "letter: '+'"}, {HpChangeDown, "letter: '-'"}}) {
    triggers.AddTriggerNode(MakeNode(MakeConf(id += 10, kind.type, "Log", kind.letter)));
  }
  // A rise tells the general node and the one for up, a fall the general one and the one for down.
  // A change of 0 still reaches the general node, but neither of the others.
  for (const int delta : {5, -5, 0}) {
    triggers.NotifyHpChange(delta);
    calls += ' ';
  }
  EXPECT_EQ(calls, "=+ =- = ");
}

TEST_F(PlayerTriggerTest, ANodeTakesThePlaceOfItsOtherLevel) {
  // The same Idx as the first but another level. A manager holds one node per Idx: the same level
  // again is refused, another level takes the place of the old node.
  const Ref<Conf> second = MakeConf(11, ActionEnter);
  second->Lvl = 2;
  const Ref<PlayerTriggerNode> first = MakeNode(MakeConf(11, ActionEnter)), better = MakeNode(second);
  EXPECT_TRUE(triggers.AddTriggerNode(first));
  EXPECT_FALSE(triggers.AddTriggerNode(MakeNode(MakeConf(11, ActionEnter)))) << "the same";
  EXPECT_TRUE(triggers.AddTriggerNode(better));
  EXPECT_EQ(triggers.GetAllTriggers(true).Count(), 1);
  EXPECT_EQ(triggers.GetTriggerLevel(11, true), 2);
  // The range is meant for an Idx somewhere in it: 11 lies between 10 and 19.
  EXPECT_EQ(triggers.FindTriggerByIdxRange(10, 19, true, true), better);
  triggers.RemoveTriggerNodeByIdx(11);
  EXPECT_FALSE(triggers.FindTrigger(11, true));
  EXPECT_FALSE(triggers.FindTriggerByIdxRange(10, 19, true, true));
}

TEST_F(PlayerTriggerTest, AFunctionMayRemoveItsOwnTrigger) {
  triggers.AddTriggerNode(MakeNode(MakeConf(10, ActionEnter, "Clear")));
  triggers.AddTriggerNode(MakeNode(MakeConf(20, ActionEnter)));
  // The first function clears the list while the event is being handed round. The second node must
  // then stay silent, although it was waiting when the event came.
  Tell(ActionEnter);
  EXPECT_EQ(triggers.GetAllTriggers(true).Count(), 0);
  EXPECT_EQ(calls, "");
}

TEST_F(PlayerTriggerTest, InactiveOnesWait) {
  const Ref<PlayerTriggerNode> node = MakeNode(MakeConf(10, ActionEnter));
  node->Inactive = true;
  triggers.AddTriggerNode(node);
  Tell(ActionEnter);
  EXPECT_EQ(calls, "");
  // With false the search passes over inactive nodes; the node itself is still in the manager and
  // works again as soon as the flag is gone, without being added anew.
  EXPECT_FALSE(triggers.FindTrigger(10, false));
  node->Inactive = false;
  Tell(ActionEnter);
  EXPECT_EQ(calls, "x");
}

TEST_F(TableTest, TriggersBetweenTwoLevels) {
  const auto row = [](const std::string& json) {
    return ProtoExtension::FromJson("PlayerBattleTriggerDetailFixedPoint",
                                    "{\"idx\": 10, \"trigType\": \"Always\", " + json + "}");
  };
  // The table holds raw fixed-point numbers, in which 1 is written as 2 to the power of 32.
  constexpr int64_t one = int64_t{1} << 32;
  tables->files["PlayerBattleTriggerDetailFixedPointWrap"] =
      TableOf(*row(Format(R"("lvl": 1, "trigCond": "a,b", "value": [{0}, {1}], "cd": "4")", one, 10 * one)),
              *row(Format(R"("lvl": 3, "value": [{0}], "cd": "v0")", 3 * one)));
  PlayerTriggerConf::InitReload();
  PlayerTriggerConf& levels = *PlayerTriggerConf::Instance();

  // Level 2 isn't in the table and lies halfway between 1 and 3. The first value is the mean of 1
  // and 3; the second exists only at level 1 and stays 10. The conditions, too, come from the
  // lower level.
  const Ref<Conf> middle = levels.GetConfByItemAndLevel_Lerp(10, 2);
  ASSERT_TRUE(middle);
  EXPECT_EQ(middle->TrigType, Always);
  EXPECT_EQ(middle->TrigCond, (List<std::string>{"a", "b"}));
  EXPECT_EQ(middle->Values, (List<Fp>{2, 10}));
  // The cooldown is worked out at each end before it is mixed: 4 at level 1, and v0 at level 3 is
  // that level's first value, 3. The mean is 3.5.
  EXPECT_EQ(middle->CD, Fp(3) + Fp::Point5);
  EXPECT_EQ(levels.GetConfByItemAndLevel_Lerp(10, 9)->Values[0], 3) << "there is nothing beyond the highest";
  // Below the lowest level there is no config, unlike above the highest. An unknown Idx gives none
  // either.
  EXPECT_FALSE(levels.GetConfByItemAndLevel_Lerp(10, 0));
  EXPECT_FALSE(levels.GetConfByItemAndLevel_Lerp(11, 1));
  PlayerTriggerConf::InitReload();
}

TEST_F(PlayerTriggerTest, ConstantsAndValues) {
  const Ref<Conf> conf = MakeConf(10, ActionEnter);
  conf->Values = {5, 7};
  EXPECT_EQ(conf->GetConfValue_ConstOrValue("1.5"), Fp(1) + Fp::Point5);
  // A v with a number picks from Values, counted from 0. An index past the end, like an empty
  // string, gives 0 and not an error.
  EXPECT_EQ(conf->GetConfValue_ConstOrValue("v1"), 7);
  EXPECT_EQ(conf->GetConfValue_ConstOrValue("v2"), 0);
  EXPECT_EQ(conf->GetConfValue_ConstOrValue(""), 0);
}

// ---- What all monsters get

TEST(MonsterEnvTriggers, ReachThoseWithTheRightTags) {
  BattleBench bench;
  const Ref<Conf> conf = MakeRef<Conf>();
  conf->Idx = 90010, conf->Lvl = 1, conf->TrigType = Always;
  // The item below carries only an id and a level, so the config must be known to the shared
  // instance before it is added.
  PlayerTriggerConf::Instance()->BuildTriggerDetailMap({conf});
  const auto add = [&](const List<std::string>& tags) {
    const Ptr<PlayerObj> monster = bench.Monster(5);
    monster->TagMgr->SetTags(tags);
    return monster;
  };
  const auto has = [](const Ptr<PlayerObj>& monster) {
    return static_cast<bool>(monster->TriggerMgr->FindTrigger(90010, true));
  };
  const Ptr<PlayerObj> both = add({"B", "C"}), meant = add({"B"}), other = add({});
  MonsterEnvTriggerMgr& all = *bench.battle->MonsterEnvTriggerMgr;
  const auto item = MakeRef<MonsterEnvTrigger>(90010, 1);
  item->SetTagWhiteList("A,B");
  item->SetTagBlackList("C");
  // Reaches the monsters that are already there. One tag of the white list is enough, but a tag of
  // the black list outweighs it, which is why the one with both gets nothing.
  all.Add(item);
  EXPECT_FALSE(has(both));
  EXPECT_TRUE(has(meant));
  EXPECT_FALSE(has(other));
  // An empty white list asks for no tag, so the untagged newcomer gets the trigger on arrival.
  item->TagWhiteList.clear();
  const Ptr<PlayerObj> late = bench.Monster(6);
  EXPECT_TRUE(has(late));
  // He changes sides after he got the trigger; removal has to find him all the same.
  meant->Faction = static_cast<int32_t>(ActorFaction::Player);
  all.RemoveById(90010);
  EXPECT_FALSE(has(meant) || has(late));
  PlayerTriggerConf::InitReload();
}

TEST(TriggerPool, IsEmptiedWithTheOthers) {
  Ref<PlayerTriggerNode> node = PlayerTriggerPool::Take();
  // A Ptr only observes: it turns false once the object is gone. After node lets go, the pool
  // alone keeps the object alive.
  const Ptr<PlayerTriggerNode> kept = node;
  PlayerTriggerPool::Give(node);
  node = nullptr;
  EXPECT_TRUE(kept);
  BattleCleaner::ClearPool();
  EXPECT_FALSE(kept);
}

}  // namespace
}  // namespace zarn
