#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>

#include "engine/assets/bundle.h"
#include "pack/battle_names.h"

namespace zarn {
namespace {

namespace fs = std::filesystem;

// What the packer says of a stage with these components, without the path.
std::vector<std::string> Pack(const std::string& components) {
  const fs::path folder = fs::temp_directory_path() / ("level_mistakes_" + std::to_string(getpid()));
  fs::create_directories(folder / "content");
  std::ofstream(folder / "content/Stage.template.json") << "{\"name\": \"Gate\", \"components\": [" << components << "]}";
  ContentPacker packer(folder / "content", folder / "out");
  const BattleNames names(folder / "content");
  packer.findMore = [&] { return names.FindMistakes(); };
  packer.Run();
  // Each call packs to the same paths, so nothing loaded by one may be left for the next.
  AssetBundle::UnloadAll(true);
  fs::remove_all(folder);
  std::vector<std::string> mistakes = packer.Mistakes();
  // Cuts up to and including ".json:", which is six characters long: "Stage.template.json:3: no
  // line" becomes "3: no line".
  for (std::string& mistake : mistakes) mistake.erase(0, mistake.find(".json:") + 6);
  return mistakes;
}

TEST(LevelData, IsRefusedWithFileAndLine) {
  const auto list = [](const std::string& lines) {
    return "{\"$type\": \"BLLInstructionComp\", \"Lines\": [\n" + lines + "]}";
  };
  // The trigger has no name of its own and is found by that of the stage, Gate. $Time passes where
  // a number is due, unlike soon below.
  EXPECT_THAT(Pack("{\"$type\": \"BLLTrigger\"}," + list("\"TriggerOpen Name=Gate\", \"Wait Sec=$Time\"")),
              testing::ElementsAre());
  EXPECT_THAT(Pack(list("\"Comment\",\n\"Wiat Sec=1\"")), testing::ElementsAre("3: no line of a level script does Wiat"));
  EXPECT_THAT(Pack(list("\" Comment\"")), testing::ElementsAre("2: lines are set in by two blanks for each step"));
  // One mistake for each line, from 2 to 9. Anything=goes is not reported, so
  // SpawnFixRegionPlayers accepts parameters it does not know, while Wait refuses Sek.
  EXPECT_THAT(
      Pack(list(
          "\"Wait Sek=1\",\n\"Wait Sec=soon\",\n\"PlayerAIMove\",\n\"TriggerOpen Name=Gaet\",\n\"AddBuff BuffIdx=glow\",\n"
          "\"Then\",\n\"SpawnFixRegionPlayers NumPerBatch=two;Anything=goes\",\n\"PlayerStartAI AI=Blod\"")),
      testing::UnorderedElementsAre("2: Wait takes no parameter Sek", "3: Sec of Wait must be a number: soon",
                                    "4: nothing is built that does PlayerAIMove", "5: there is no trigger Gaet",
                                    "6: there is no buff glow", "7: Then has no If",
                                    "8: NumPerBatch of SpawnFixRegionPlayers must be a whole number: two",
                                    "9: there is no behaviour tree Blod"));
  EXPECT_THAT(Pack("{\"$type\": \"TriggerRegion\", \"EnterCallBack\":\n{\"CallType\": \"BLLInstruction\", \"CallFunc\": "
                   "\"Ambush\"}}"),
              testing::ElementsAre("2: there is no list of lines Ambush"));
  const std::string region = "{\"$type\": \"TriggerRegion\"},";  // called like the stage
  EXPECT_THAT(Pack(region + list("\"PlayerSetPos ID=0;Pos=Region:Gate\", \"CheckEnterTriggerRegion Name=Gate\"")),
              testing::ElementsAre());
  EXPECT_THAT(Pack(region + list("\"PlayerSetPos ID=0;Pos=Region:Gaet\",\n\"CheckEnterTriggerRegion Name=Yard\"")),
              testing::ElementsAre("2: there is no region here called Gaet", "3: there is no region here called Yard"));
}

}  // namespace
}  // namespace zarn
