/*
 * Plays asides through a narrator and checks where they stand after being stopped, paused,
 * repeated or replaced. The narrator runs a dialogue tree on its main controller or on one handed
 * to it, and the tests tell the progress by the Uid of the current statement. At 60 frames a
 * second a statement lasts 300 frames, and the frame counts below build on that.
 */
#include "app/battle/bench.h"
#include "app/cinema/aside/aside_manager.h"

namespace zarn {
namespace {

using namespace ZarnDialogue;

// Without sound each statement takes five seconds.
class Narration : public testing::Test {
 protected:
  Narration() {
    const auto object = GameObject::Create("Narrator");
    dialogue = object->AddComponent<ZarnDialogueTreeController>();
    narrator = object->AddComponent<AsideManager>();
    // Set before Init, as it is the controller for asides started by name.
    narrator->mainDialogController = dialogue;
    narrator->Init();
  }
  // 0 stands for no graph at all.
  int Statement() { return dialogue->GetGraph() ? dialogue->GetGraph()->GetCurNodeUid() : 0; }

  BattleBench battle;
  Ptr<AsideManager> narrator;
  Ptr<ZarnDialogueTreeController> dialogue;
};

TEST_F(Narration, GoesOnWhereItWasInterrupted) {
  EXPECT_FALSE(narrator->RecoverAside()) << "there was none";
  EXPECT_TRUE(narrator->StartAside("Fens"));
  EXPECT_EQ(Statement(), 1);
  battle.Until([&] { return Statement() == 3; });
  // Two statements of 5 seconds come before the third, which makes 600 frames.
  EXPECT_NEAR(battle.frame, 600, 10);
  narrator->StopAside();
  EXPECT_FALSE(narrator->isPlaying);

  EXPECT_TRUE(narrator->RecoverAside());
  EXPECT_EQ(Statement(), 3);
  battle.Until([&] { return !narrator->isPlaying; });
  EXPECT_FALSE(dialogue->IsValid()) << "it cleans up after itself";
}

TEST_F(Narration, OfAnElementCanBeHeardAgain) {
  const auto element = GameObject::Create("Element")->AddComponent<ZarnDialogueTreeController>();
  EXPECT_FALSE(narrator->StartAside(element)) << "it has nothing to say";
  ASSERT_TRUE(element->LoadGraph("Aside/Fens"));
  // The second round uses the same controller after its tree has run out, and it must begin at
  // statement 1 again.
  for (int i = 0; i < 2; ++i) {
    EXPECT_TRUE(narrator->StartAside(element)) << i;
    EXPECT_EQ(element->GetGraph()->GetCurNodeUid(), 1);
    battle.Until([&] { return !narrator->isPlaying; });
  }
}

TEST_F(Narration, WaitsInTheMiddleOfALine) {
  EXPECT_TRUE(narrator->StartAside("Fens"));
  // 180 frames of the first statement pass, and the 600 in the pause don't count. With 100 more it
  // stands at 280, still short of 300; another 30 bring it to 310 and so to the second statement.
  battle.Frame(180);
  narrator->PauseAside(true);
  battle.Frame(600);
  EXPECT_EQ(Statement(), 1);
  narrator->PauseAside(false);
  battle.Frame(100);
  EXPECT_EQ(Statement(), 1);
  battle.Frame(30);
  EXPECT_EQ(Statement(), 2);
  // The pause belongs to the aside that was playing. The new one runs freely and has passed its
  // first 300 frames after 320.
  narrator->PauseAside(true);
  EXPECT_TRUE(narrator->StartAside("Fens")) << "another one isn't held back";
  battle.Frame(320);
  EXPECT_EQ(Statement(), 2);
}

TEST_F(Narration, CountsAnewWhenItStartsAnother) {
  DataReader reader("test");
  const auto tree = reader.Create<ZarnDialogueTree>(Json::Parse(
      "{nodes: [{$type: 'ZarnStatementNode', Uid: 7, out: [1]}, {$type: 'Map_TriggerAside', AsideAssetName: 'Fens'}]}",
      Json::Mode::Lenient));
  tree->OnLoaded();
  dialogue->SetGraphAsset(tree);
  EXPECT_TRUE(narrator->StartAside(dialogue));
  battle.Until([&] { return Statement() == 1; });
  battle.Frame(10);
  // Statement 7 was heard in the first aside. If it still counted, recovering would skip the first
  // statement of "Fens".
  EXPECT_TRUE(narrator->RecoverAside());
  EXPECT_EQ(Statement(), 1) << "nobody has heard it yet";
}

TEST_F(Narration, MayBeOverAtOnce) {
  const auto other = GameObject::Create("Stone")->AddComponent<ZarnDialogueTreeController>();
  EXPECT_FALSE(narrator->StartAside(other)) << "it has nothing to say";
  DataReader reader("test");
  // A tree without a statement starts well but has nothing to wait for, so it is over after one
  // frame.
  const auto tree =
      reader.Create<ZarnDialogueTree>(Json::Parse("{nodes: [{$type: 'ZarnActionNode'}]}", Json::Mode::Lenient));
  tree->OnLoaded();
  other->SetGraphAsset(tree);
  EXPECT_TRUE(narrator->StartAside(other));
  battle.Frame();
  EXPECT_FALSE(narrator->isPlaying);
  EXPECT_FALSE(narrator->StartAside("Nowhere"));
  // An aside's name is looked up below "Aside/", and the error names the whole path.
  EXPECT_NE(battle.TakeErrors().find("Aside/Nowhere"), std::string::npos);
}

}  // namespace
}  // namespace zarn
