/*
 * Packs a small content folder in which battle assets and tables refer to each other, some rightly
 * and some by a misspelt or unknown name, and compares the mistakes with a full list. The
 * constants are the files' contents, and they hang together: skills, bullets and the behaviour
 * tree use actions of the same group, and monsters name that tree. The line breaks within them
 * count, because the expected texts give line numbers, so a line added to one shifts those below
 * it.
 */
#include "pack/battle_names.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <unistd.h>

#include <fstream>

namespace zarn {
namespace {

namespace fs = std::filesystem;

// Each name stands in a line of its own, so that the mistakes tell which were found.
constexpr const char* buffs = R"({"$type": "BuffConfigAsset", "BuffList": [
  {"Idx": "burn", "LogicArray": [
    {"Type": "FreeMove", "ParamSet": {"ParamList": [{"Key": "SpeedX", "Value": "1"},
      {"Key": "Sped", "Value": "1"}]}}]}
]})";
constexpr const char* actions =
    R"({"$type": "ActionLogicGroup", "ALGType": "Role", "SkeletonDataAssetRefList": ["Actor/Bones"], "_actions": [
  {"Name": "punch", "NextAction":
    "kick"},
  {"Name": "stand", "NextAction": "punch", "HitDataList": [{"AttackerCalls": [
    {"CalcStage": "PostHit", "FuncCall": {"Function": "Whistle"}},
    {"FuncCall": {"Function": "Whistle"}}]}]}
]})";
constexpr const char* bones = R"({"$type": "SkeletonData", "animations": [{"name": "wave"}]})";
// Actor/Figure is the file made of bones, with wave as its one animation. An action without
// Animate, like wait, is accepted.
constexpr const char* figure = R"({"$type": "ActionLogicGroup", "SkeletonDataAssetRefList": ["Actor/Figure"], "_actions": [
  {"Name": "greet", "Animate": "wave"}, {"Name": "wait"},
  {"Name": "part", "Animate": "wvae"}]})";
// Without a skeleton, animations are looked up among the files: Fox_wave has one under
// Actor/Animation, while wave, though known to the skeleton, does not count here.
constexpr const char* drawn = R"({"$type": "ActionLogicGroup", "_actions": [{"Name": "greet", "Animate": "Fox_wave"},
  {"Name": "part", "Animate": "wave"}]})";
constexpr const char* bullets = R"([{"id": 7, "startAction": "punch"}, {"id": 8, "startAction":
  "soar"}])";
// Hero is found in Actor/LogicData and Bold in Actor/AIBTree. Monster 7 has no logicRes, and only
// its aiRes is reported.
constexpr const char* monsters = R"([{"id": 5, "logicRes": "Hero", "aiRes": "Bold"},
  {"id": 6, "logicRes": "Heroine", "aiRes": ""},
  {"id": 7, "aiRes": "Shy"}])";
// Defines the cates that the stage may name: small is one, tiny is not.
constexpr const char* pools = R"([{"cate": "small", "monster_id": 5},
  {"cate": "big", "monster_id": 8}])";
constexpr const char* stage = R"({"components": [{"$type": "SpawnRegionByPoolAndScore", "RandCates": ["small",
  "tiny"]}]})";
// A NextAction taken from a variable is no name and is passed over, so only hug is reported.
constexpr const char* mind = R"({"$type": "BehaviourTree", "root": {"$type": "Sequence", "out": [
  {"$type": "Action", "NextAction": "punch"}, {"$type": "Action", "NextAction": {"var": "best"}},
  {"$type": "Action", "NextAction": "hug"}]}})";
// Written as Rash, which no monster uses; its mistake is reported all the same.
constexpr const char* brokenMind = R"({"$type": "BehaviourTree", "root": {"$type": "Sequence", "out": [
  {"$type": "Acton"}]}})";
// The name of a buff ends at the first comma: "burn,1,2" is burn. A bulletId of 0 is accepted
// though no bullet has that id. TargetAddBuff is known without being written anywhere in this
// folder, and Whistle comes from actors.js.
constexpr const char* skills = R"([
  {"actorId": 1, "action": "punch", "bulletId": 7, "bulletAction": "punch", "buffList": ["burn,1,2"]},
  {"actorId": 1, "action": "stand", "bulletId": 0, "buffList": ["burn,1,2",
    "brun,1,2"]},
  {"actorId": 1, "action": "punhc"},
  {"actorId": 1, "bulletId": 9},
  {"actorId": 1, "preScriptCall": "TargetAddBuff", "startScriptCall":
    "TragetAddBuff"},
  {"actorId": 1, "preScriptCall": "Whistle"}
])";

TEST(BattleNames, AreFoundInAssetsAndTables) {
  const fs::path folder = fs::temp_directory_path() / ("battle_names_" + std::to_string(getpid()));
  const fs::path content = folder / "content";
  // The stream is a temporary, so the file is closed and complete when the call returns.
  const auto write = [&](const char* name, const char* text) {
    fs::create_directories((content / name).parent_path());
    std::ofstream(content / name) << text;
  };
  write("Actor/Buff.json", buffs);
  write("Actor/Hero.json", actions);
  write("Actor/Figure.json", bones);
  write("Actor/Greeter.json", figure);
  write("Actor/Fox.json", drawn);
  write("Actor/Animation/Role/Fox_wave.json", R"({"$type": "PaletteAnimation"})");
  write("Actor/LogicData/Hero.json", R"({"$type": "ActionLogicGroup"})");
  write("Actor/AIBTree/Bold.json", mind);
  write("Actor/AIBTree/Rash.json", brokenMind);
  write("Data/Xlsx/MonsterConfig.json", monsters);
  write("Data/Xlsx/MonsterInExploreConfig.json", pools);
  write("Data/Xlsx/PlayerBattleTriggerDetail.json", R"([{"idx": 1, "trigType": "Kill"},
  {"idx": 2, "trigType": "Kil"}])");
  write("Stage.template.json", stage);
  write("Window.template.json", R"({"components": [{"$type": "JsInjector", "m_jsPath": "actors"},
  {"$type": "JsInjector", "m_jsPath": "actor"}]})");
  write("Data/Xlsx/BulletConfig.json", bullets);
  write("Data/Js/actors.js", "exports.Whistle = () => true;");
  write("Data/Xlsx/SkillActivate/1.json", skills);
  ContentPacker packer(content, folder / "out");
  BattleNames names(content);
  packer.findMore = [&] { return names.FindMistakes(); };
  packer.Run();
  std::vector<std::string> mistakes = packer.Mistakes();
  // Cuts the folder and the slash behind it, as the folder's name changes with the process.
  for (std::string& mistake : mistakes) mistake.erase(0, content.string().size() + 1);
  // The list has to match exactly, in whatever order, so a complaint about one of the right names
  // fails the test too.
  EXPECT_THAT(
      mistakes,
      testing::UnorderedElementsAre(
          "Actor/AIBTree/Bold.json:3: there is no action called hug", "Actor/AIBTree/Rash.json:2: there is no type Acton",
          "Actor/Buff.json:4: FreeMove takes no parameter Sped", "Actor/Fox.json:2: there is no animation wave",
          "Actor/Greeter.json:3: there is no animation wvae in Actor/Figure",
          "Actor/Hero.json:1: there is no skeleton Actor/Bones", "Actor/Hero.json:3: there is no action here called kick",
          "Actor/Hero.json:6: a call of a hit needs a CalcStage: PreCalc, CalcDone or PostHit",
          "Data/Xlsx/BulletConfig.json:2: there is no action called soar",
          "Data/Xlsx/MonsterConfig.json:2: there is no group of actions Heroine",
          "Data/Xlsx/MonsterConfig.json:3: there is no behaviour tree Shy",
          "Data/Xlsx/MonsterInExploreConfig.json:2: there is no monster 8",
          "Data/Xlsx/PlayerBattleTriggerDetail.json:2: no trigger acts at Kil",
          "Data/Xlsx/SkillActivate/1.json:4: there is no buff brun",
          "Data/Xlsx/SkillActivate/1.json:5: there is no action called punhc",
          "Data/Xlsx/SkillActivate/1.json:6: there is no bullet 9",
          "Data/Xlsx/SkillActivate/1.json:8: there is no function of actors TragetAddBuff",
          "Stage.template.json:2: there is no cate of monsters tiny", "Window.template.json:2: there is no script actor"));
  fs::remove_all(folder);
}

}  // namespace
}  // namespace zarn
