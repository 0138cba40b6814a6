/*
 * Runs preload batches and checks that what they gather in their retainer covers what a battle
 * later asks for. A batch is first told of heroes, monsters or rooms, then DoPreloadAsync loads
 * over several frames and reports its end through a callback, so the tests turn frames until that
 * has happened. Other tests cover the table that tells which script functions bring further
 * resources, the switch that turns preloading off and the cleaning up of log files.
 */
#include <fstream>

#include "app/battle/actor/resource_retainer.h"
#include "app/battle/battle_effects.h"
#include "app/battle/bench.h"
#include "app/battle/buff/buff_config.h"
#include "app/battle/preload/battle_preload_batch.h"
#include "app/battle/preload/cs_script_preload_config.h"
#include "app/render/material/map_resource_manager.h"
#include "engine/core/json.h"
#include "explore_dungeon.pb.h"
#include "framework/native/host_files.h"

namespace zarn {
namespace {

using testing::UnorderedElementsAre;

constexpr auto normalStage = BattlePreloadStageType::Normal;

TEST(Preload, LoadsWhatActorsAndStagesNeed) {
  BattleBench bench;
  const BattleEffects effects;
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
  // The unknown monster adds nothing, but it must not keep the others from loading or the callback
  // from coming.
  EXPECT_TRUE(groups.at("SampleHero"));
  EXPECT_TRUE(groups.at("SampleMonster"));
  EXPECT_FALSE(batch->Retainer->PaletteAnimationMap.empty());
  ASSERT_TRUE(batch->Retainer->StageDict.at("Stage01/101001").first);
  EXPECT_FALSE(batch->Retainer->EffectAssets.empty());
  // Keeping an asset is not enough: the effect manager must know its group as well, since effects
  // are started by name.
  for (const auto& [name, effect] : batch->Retainer->EffectAssets)
    EXPECT_TRUE(effects.manager->HasEffectGroup(name)) << name;

  // The stage then comes from there.
  const auto stages = MapResourceManager::Instance();
  stages->SetRetainer(batch->Retainer);
  const auto [model, logic] = stages->InstanciateLevel("Stage01/101001");
  EXPECT_TRUE(model);
  EXPECT_TRUE(logic);
  // Checked again at the end, since the waiting loop alone would not notice a second call.
  EXPECT_EQ(finished, 1);
}

// Those of a dynamic stage stand in its map.
TEST(Preload, LoadsMonstersThatComeOnlyWhenSomebodyIsNear) {
  BattleBench bench;
  const auto batch = MakeRef<BattlePreloadBatch>();
  bool isFinished = false;
  // No monster is appended here, so the action groups expected below can only come from the stage
  // itself.
  batch->DoPreloadAsync("Stairwell/Well", BattlePreloadStageType::Dynamic, [&] { isFinished = true; });
  while (!isFinished) bench.Frame();
  bench.TakeErrors();  // of shaders
  EXPECT_TRUE(batch->Retainer->ActionLogicGroupMap.at("Keeper"));
  EXPECT_TRUE(batch->Retainer->ActionLogicGroupMap.at("trap_electric"));
}

// What functions of scripts may spawn stands in a table, and may bring buffs whose functions stand there too.
TEST(Preload, BringsWhatFunctionsOfScriptsSpawn) {
  BattleBench bench;
  BuffConfigAsset buffs;
  DataReader reader("buffs");
  reader.Fill(buffs, Json::Parse(R"({BuffList: [{Idx: 'lit', LogicArray: [{Type: 'ScriptCallStart', ScriptCall: 'Light'}]},
    {Idx: '2210', LogicArray: [{Type: 'ScriptCallStart', ScriptCall: 'Light'}, {Type: 'ScriptCallStart', ScriptCall: 'Snuff'}]}]})",
                                 Json::Mode::Lenient));
  reader.ThrowProblems();
  // The preload functions look buffs up by name in this manager, so the configs must be there
  // before any case runs.
  BuffConfigMgr::Instance()->TakeConfigs(buffs);

  auto& table = CsScriptPreloadConfig::PreloadConfig;
  // Emptied first, so that the count below shows what InitPreLoadConfig fills in and nothing left
  // from earlier use.
  table.clear();
  CsScriptPreloadConfig::InitPreLoadConfig();
  size_t rows = 0;
  for (const auto& [module, functions] : table) rows += functions.size();
  EXPECT_EQ(rows, 808u);

  int asked = 0;
  // Takes the place of the Light entry and only counts how often it is asked for.
  table.at("BuffFuncs")["Light"] = [&](Ptr<BattlePreloadBatch>, const Json&, const auto&) { ++asked; };
  // A buff that is found leads on to the script calls in its logic. 'lit' calls Light once, and
  // naming both 2210 and 'lit' reaches it twice, once through each buff. The first case reaches it
  // without any parameters. A missing buff name, other capitals in the function name, a module
  // without that function or an unknown module lead nowhere and raise no error.
  const struct {
    const char *module, *function, *params;
    int asked;
  } cases[] = {
      {"ActorJs_arbosscs", "ScanCasterAndChangeBuff", "{}", 1},
      {"ActorFuncs", "AddBuff", "{buff: 'lit'}", 1},
      {"BuffFuncs", "AddBuff", "{id: 2210, buff: 'lit'}", 2},
      {"ActorFuncs", "AddBuff", "{}", 0},
      {"ActorFuncs", "addBuff", "{buff: 'lit'}", 0},
      {"ActorJs_es", "AddBuff", "{buff: 'lit'}", 0},
      {"Nobody", "AddBuff", "{buff: 'lit'}", 0},
  };
  for (const auto& c : cases) {
    asked = 0;
    const auto batch = MakeRef<BattlePreloadBatch>();
    CsScriptPreloadConfig::ScriptCallPreload(c.module, c.function, Json::Parse(c.params, Json::Mode::Lenient), batch);
    EXPECT_EQ(asked, c.asked) << c.module << ' ' << c.function << ' ' << c.params;
  }
  // The table is static, so the counter, which refers to a local variable, must not stay in it.
  table.at("BuffFuncs").erase("Light");
}

TEST(Preload, LoadsTheStagesOfRooms) {
  BattleBench bench;
  const auto batch = MakeRef<BattlePreloadBatch>();
  const auto room = std::make_shared<::STExploreDungeon_RoomStatus>();
  room->set_modelres("Stage01/101001");
  // The list may contain empty entries, which have to be passed over.
  batch->AppendRoomList({room, nullptr});
  bool isFinished = false;
  // The stage name is empty, so the stage checked below is the one named by the room.
  batch->DoPreloadAsync("", normalStage, [&] { isFinished = true; });
  while (!isFinished) bench.Frame();
  bench.TakeErrors();  // of shaders: there is no picture
  EXPECT_TRUE(batch->Retainer->StageDict.at("Stage01/101001").first);
}

TEST(Preload, CanBeSwitchedOff) {
  BattlePreloadBatch::Enable = false;
  int finished = 0;
  MakeRef<BattlePreloadBatch>()->DoPreloadAsync("any", normalStage, [&] { ++finished; });
  // No frame runs in between: when switched off, the callback comes before DoPreloadAsync returns.
  // Whoever waits for it would otherwise wait for good.
  EXPECT_EQ(finished, 1);
  // The switch is static and would turn off preloading for the tests that follow.
  BattlePreloadBatch::Enable = true;
}

TEST(Preload, KeepsTheNewestOfItsLogs) {
  // The process id keeps test runs that happen at the same time out of each other's folder.
  const std::filesystem::path folder = std::filesystem::temp_directory_path() / ("logs_" + std::to_string(getpid()));
  std::filesystem::create_directories(folder);
  Moxa::Native::HostFolders::writable = folder;
  for (const char* name :
       {"2001-01-01 00.00.00-load.log", "2002-01-01 00.00.00-load.log", "2001-01-01 00.00.00-other.log"}) {
    std::ofstream(folder / name) << "old";
  }
  // The limit of 1 leaves one older log of the same kind beside the new one, so the load log of
  // 2001 goes and that of 2002 stays. Logs with another ending don't count. The "../" in the name
  // must not lead out of the folder: the returned name has to be found in it.
  const std::string written = BattlePreloadBatch::PrintFile(folder.string(), "../load", "new", 1);
  std::vector<std::string> names;
  for (const auto& file : std::filesystem::directory_iterator(folder)) names.push_back(file.path().filename().string());
  EXPECT_THAT(names, UnorderedElementsAre("2002-01-01 00.00.00-load.log", "2001-01-01 00.00.00-other.log", written));
  std::filesystem::remove_all(folder);
}

}  // namespace
}  // namespace zarn
