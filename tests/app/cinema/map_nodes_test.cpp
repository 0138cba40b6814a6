/*
 * Runs single dialogue nodes that ask about a stage or change it, and checks which way the
 * dialogue goes on. Succeeds wraps a node in a tiny tree with one statement for success and one
 * for failure and looks at which of them it rests. The fixture provides what the nodes ask for: a
 * lamp, a script named "Light" and a hero who was hit.
 */
#include "app/battle/bench.h"
#include "app/battle/buff/buff.h"
#include "app/battle/buff/buff_mgr.h"
#include "app/battle/core/battle_player_statistics.h"
#include "app/battle/level_script/bll_container.h"
#include "app/battle/map/stage_map_model.h"
#include "app/battle/world/world_mgr_random_room_gen.h"
#include "app/cutscene/dialogue/dialogue_tree_controller.h"

namespace zarn {
namespace {

using namespace ZarnDialogue;

// Dialogues of a stage, with a hero of 100 hit points who was hit twice.
class MapNodes : public testing::Test {
 protected:
  MapNodes() : hero(stage.Hero(0)) {
    const Ptr<StageMapModel> map = AddLamp();
    Bench::Make("{name: 'Light', components: [{$type: 'BLLInstructionComp', Lines: ['Wait Sec=1']}]}",
                &map->Logic->transform());
    // AddLamp has refreshed the cache already, but "Light" came after that. The container of
    // scripts is refreshed next, so that the script is found by its name.
    map->RefreshMapElementCache(true);
    stage.battle->BllContainer->ForceRefresh();
    hero->Statistics->BehitTimes = 2;
    stage.Frame(5);
  }

  Ptr<StageMapModel> AddLamp() {
    const Ptr<StageMapModel> map = stage.battle->CurStageModel();
    // Inactive, and the nodes find it nevertheless.
    Bench::Make("{name: 'Lamp', active: false, components: [{$type: 'MapElement', m_type: 'Organ'}]}",
                &map->Logic->transform());
    // New elements are found by name only after the cache was refreshed.
    map->RefreshMapElementCache(true);
    return map;
  }

  // Whether a dialogue goes on as after a success.
  bool Succeeds(const std::string& node) {
    DataReader reader("test");
    // The node's text starts inside a quote that is opened here, so a caller passes the type, the
    // closing quote and the fields: "Map_StopBgm'" becomes {$type: 'Map_StopBgm', out: [1, 2]}.
    // The first way out leads to Uid 1, taken on success, the second to Uid 2.
    const auto tree =
        reader.Create<ZarnDialogueTree>(Json::Parse("{nodes: [{$type: '" + node +
                                                        ", out: [1, 2]}, {$type: 'ZarnStatementNode', Uid: 1}, "
                                                        "{$type: 'ZarnStatementNode', Uid: 2}]}",
                                                    Json::Mode::Lenient));
    reader.ThrowProblems();
    tree->OnLoaded();
    const auto controller = GameObject::Create("Story")->AddComponent<ZarnDialogueTreeController>();
    controller->SetGraphAsset(tree);
    controller->StartDialogue();
    // One step takes the dialogue past the node to a statement, where it rests.
    MainLoop::Step(0.1);
    return controller->GetGraph()->GetCurNodeUid() == 1;
  }
  int Stack() const {
    const Ptr<Buff> buff = hero->BuffMgr->Find("slow");
    // A hero without the buff counts as having a stack of 0.
    return buff ? buff->Stack() : 0;
  }

  BattleBench stage;
  const Ptr<PlayerObj> hero;
};

TEST_F(MapNodes, AskAboutThePlayerAndTheMap) {
  // The hero has no buff here. His stack of 0 lies within the default range but not within [1, 9].
  // Both ends of a range belong to it, as 2 hits pass with Min and Max at 2.
  const struct {
    const char* node;
    bool answer;
  } cases[] = {
      {"Map_CheckMapElement', Name: 'Lamp'", true},        {"Map_CheckMapElement', Name: 'Moon'", false},
      {"Map_CheckBuff', BuffIdx: 'slow'", false},          {"Map_CheckBuff', invert: true, BuffIdx: 'slow'", true},
      {"Map_CheckBuffStack', BuffIdx: 'slow'", true},      {"Map_CheckBuffStack', BuffIdx: 'slow', Range2: [1, 9]", false},
      {"Map_CheckPlayerBeHit', Min: 2, Max: 2", true},     {"Map_CheckPlayerBeHit', Min: 3, Max: 9", false},
      {"Map_CheckPlayerHpRange', Min: 99, Max: 99", true}, {"Map_CheckPlayerHpRange', Min: 100, Max: 100", false},
  };
  // Leaves 99.9 of 100 hit points, which count as 99: the value is cut off, not rounded to 100.
  hero->Attr->SetHP(hero->Attr->MaxHpBaseOri() * Fp(0.999));
  for (const auto& [node, answer] : cases) EXPECT_EQ(Succeeds(node), answer) << node;
}

TEST_F(MapNodes, AskAboutTheRoomOfAWorld) {
  const auto context = MakeRef<BattleContextBase>();
  context->IsWorld = true;
  // The battle is left and begun anew as a world, so the fixture's lamp is gone with its stage.
  // That is why the first question fails and the same one succeeds after AddLamp.
  stage.battle->Exit();
  stage.battle->Init(context);
  stage.battle->EnterStage(context, nullptr);
  const auto made =
      WorldMgrRandomRoomGen::CreateWorldFromPaintedWorld("Fens", MakeRef<WorldGenInputParams>(), stage.battle, "fens");
  stage.battle->WorldMgr->InstantiateRoomModelsFromRoomStSave(made->RoomsStList);
  // The new battle needs a player of its own; the fixture's hero belongs to the one that was left.
  stage.battle->CreatePlayerSelf(103501, 5, 3, "stand", "", nullptr, true, "");
  stage.battle->BattleStart();
  stage.Frame();
  EXPECT_FALSE(Succeeds("Map_CheckMapElement', Name: 'Lamp'"));
  AddLamp();
  EXPECT_TRUE(Succeeds("Map_CheckMapElement', Name: 'Lamp'"));
}

TEST_F(MapNodes, ChangeThePlayerAndCallTheMap) {
  // The nodes share one hero, so the order counts: the buff is added, removed, and then removed
  // once more when there is none.
  EXPECT_TRUE(Succeeds("Map_AddBuff', Idx: 'slow', Duration: 9, Str: 1, Stack: 1"));
  EXPECT_EQ(Stack(), 1);
  EXPECT_TRUE(Succeeds("Map_RemoveBuff', Idx: 'slow'"));
  EXPECT_EQ(Stack(), 0);
  EXPECT_TRUE(Succeeds("Map_RemoveBuff', Idx: 'slow'")) << "nothing to remove";
  EXPECT_TRUE(Succeeds("Map_PlayBll', BllName: 'Light'"));
  EXPECT_FALSE(Succeeds("Map_PlayBll', BllName: 'Moon'"));
  // None of these finds the manager it would call, and each still goes on as after a success, so a
  // dialogue isn't stuck on it.
  for (const char* node : {"Map_OpenWindow', windowName: 'Map'", "Map_CloseWindow', windowName: 'Map'", "Map_OpenUIAction'",
                           "Map_CloseUIAction'", "Map_TriggerAside', AsideAssetName: 'Fens'",
                           "Map_TriggerEvent', Event: 'a', Value: 'b'", "Map_PlayBgm', CueName: 'a'", "Map_StopBgm'"}) {
    EXPECT_TRUE(Succeeds(node)) << node << " does without its manager";
  }
  EXPECT_FALSE(Succeeds("Map_AddPotential', Id: 1"));
  EXPECT_FALSE(Succeeds("Map_CheckPotential', Id: 1"));
  EXPECT_NE(stage.TakeErrors(), "") << "there is no such potential";
}

}  // namespace
}  // namespace zarn
