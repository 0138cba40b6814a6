#include <fstream>

#include "app/battle/actor/resource_retainer.h"
#include "app/battle/bench.h"
#include "app/battle/core/battle_hooks.h"
#include "app/render/material/map_resource_manager.h"
#include "app/battle/preload/battle_preload_batch.h"
#include "engine/core/json.h"
#include "explore_dungeon.pb.h"

namespace zarn {
namespace {

using testing::UnorderedElementsAre;

constexpr auto normalStage = BattlePreloadStageType::Normal;

TEST(Preload, LoadsWhatActorsAndStagesNeed) {
  BattleBench bench;
  std::vector<std::string> calls;
  battleHooks.preloadScriptCall = [&](const std::string& module, const std::string& function, BattlePreloadBatch&, const Json&,
                                      const BattlePreloadBatch::Replacement&) { calls.push_back(module + "." + function); };
  const auto batch = MakeRef<BattlePreloadBatch>();
  batch->SetMaxTaskCount(1);
  batch->AppendHero(103501, std::nullopt, "", false);
  batch->AppendMonster(900001);
  batch->AppendMonster(1);  // nobody knows it
  int finished = 0;
  batch->DoPreloadAsync("Stage01/101001", normalStage, [&] { ++finished; });
  while (finished == 0) bench.Frame();  // files are read meanwhile
  bench.TakeErrors();                   // of shaders: there is no picture
  const auto& groups = batch->Retainer->ActionLogicGroupMap;
  EXPECT_TRUE(groups.at("SampleHero"));
  EXPECT_TRUE(groups.at("SampleMonster"));
  EXPECT_FALSE(batch->Retainer->PaletteAnimationMap.empty());
  ASSERT_TRUE(batch->Retainer->StageDict.at("Stage01/101001").first);

  // The stage then comes from there.
  const auto stages = MapResourceManager::Instance();
  stages->SetRetainer(batch->Retainer);
  const auto [model, logic] = stages->InstanciateLevel("Stage01/101001");
  EXPECT_TRUE(model);
  EXPECT_TRUE(logic);
  EXPECT_EQ(finished, 1);
  battleHooks.preloadScriptCall = nullptr;
}

TEST(Preload, LoadsTheStagesOfRooms) {
  BattleBench bench;
  const auto batch = MakeRef<BattlePreloadBatch>();
  const auto room = std::make_shared<::STExploreDungeon_RoomStatus>();
  room->set_modelres("Stage01/101001");
  batch->AppendRoomList({room});
  bool isFinished = false;
  batch->DoPreloadAsync("", normalStage, [&] { isFinished = true; });
  while (!isFinished) bench.Frame();
  bench.TakeErrors();  // of shaders: there is no picture
  EXPECT_TRUE(batch->Retainer->StageDict.at("Stage01/101001").first);
}

TEST(Preload, CanBeSwitchedOff) {
  BattlePreloadBatch::Enable = false;
  int finished = 0;
  MakeRef<BattlePreloadBatch>()->DoPreloadAsync("any", normalStage, [&] { ++finished; });
  EXPECT_EQ(finished, 1);
  BattlePreloadBatch::Enable = true;
}

TEST(Preload, KeepsTheNewestOfItsLogs) {
  const std::filesystem::path folder = std::filesystem::temp_directory_path() / ("logs_" + std::to_string(getpid()));
  std::filesystem::create_directories(folder);
  for (const char* name : {"2001-01-01 00.00.00-load.log", "2002-01-01 00.00.00-load.log", "2001-01-01 00.00.00-other.log"}) {
    std::ofstream(folder / name) << "old";
  }
  const std::string written = BattlePreloadBatch::PrintFile(folder.string(), "../load", "new", 1);
  std::vector<std::string> names;
  for (const auto& file : std::filesystem::directory_iterator(folder)) names.push_back(file.path().filename().string());
  EXPECT_THAT(names, UnorderedElementsAre("2002-01-01 00.00.00-load.log", "2001-01-01 00.00.00-other.log", written));
  std::filesystem::remove_all(folder);
}

}  // namespace
}  // namespace zarn
