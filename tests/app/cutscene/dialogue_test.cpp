/*
 * Walks a small dialogue graph from node to node and checks which way it takes, what it tells
 * about the current node and how it ends. The controller starts, stops and releases the dialogue,
 * while the graph moves on with GoNextNode. Both share the blackboard, where a choice leaves its
 * result and an action finds the one it waits for. Listeners write what happens into the notes of
 * the bench.
 */
#include "app/cutscene/dialogue/dialogue_tree_controller.h"
#include "engine/bench.h"
#include "engine/core/format.h"

namespace zarn {
namespace {

using namespace ZarnDialogue;

class Dialogues : public testing::Test {
 protected:
  Ptr<ZarnDialogueTreeController> Load(std::string_view text) {
    DataReader reader("test");
    // Lenient, because the keys in the texts are not quoted. Problems in reading are thrown before
    // the graph is used.
    const auto graph = reader.Create<ZarnDialogueTree>(Json::Parse(text, Json::Mode::Lenient));
    reader.ThrowProblems();
    graph->OnLoaded();
    const auto controller = GameObject::Create("Story")->AddComponent<ZarnDialogueTreeController>();
    controller->SetGraphAsset(graph);
    controller->OnFinish.Add([](bool success) { Bench::Note(success ? "well" : "broken"); });
    return controller;
  }
  static void Pass() { MainLoop::Step(0.1); }

  Bench bench;
};

// The numbers in "out" are places in the node list from 0, one for each choice or result: the
// first choice leads to the action, the second straight to the last node. That one has no way out,
// so the dialogue ends there.
constexpr const char* ferry = R"({$type: "ZarnDialogueTree", vars: {place: "harbour"}, nodes: [
  {$type: "ZarnStatementNode", Uid: 7, ChoiceAppearTime: 2, Externals: [{Param: "wave"}], out: [1]},
  {$type: "ZarnChoiceListNode", Uid: 12, KeyPoints: true, AvailableChoices: [
    {Uid: 1, DialogResult: "oil", Statement: {text: "Take it"}}, {Uid: 3, Externals: [{Param: "sigh"}]}], out: [2, 3]},
  {$type: "ZarnActionNode", ListAction: [{Tag: "give"}], Results: ["ok", "fail"], out: [3, 3]},
  {$type: "ZarnStatementNode", Uid: 20}]})";

TEST_F(Dialogues, LeadFromNodeToNode) {
  const auto controller = Load(ferry);
  const auto graph = controller->GetGraph();
  // In this walk 1 is a statement, 2 a choice list and 3 an action. As the next type, 5 appears
  // where two ways lead on and 4 where none does.
  graph->OnEnterNewNode.Add(
      [=] { Bench::Note(Format("{0}>{1}", static_cast<int>(graph->CurNodeType), static_cast<int>(graph->NextNodeType))); });
  controller->StartDialogue();
  EXPECT_EQ(Bench::TakeNotes(), "1>2");
  EXPECT_EQ(graph->GetCurNodeUid(), 7);
  EXPECT_EQ(graph->GetCurNodeAutoNextTime(), 2);
  EXPECT_EQ(graph->GetCurNodeExternalShow(5)->at(0)->Param, "wave");

  graph->GoNextNode();
  EXPECT_EQ(Bench::TakeNotes(), "2>5");
  EXPECT_TRUE(graph->IsCurNodeKeyPoint());
  EXPECT_EQ(*graph->GetCurNodeUids(), (List<int32_t>{1, 3}));
  // The statement gave its externals for any index, even 5; the list has only choices 0 and 1.
  EXPECT_FALSE(graph->GetCurNodeExternalShow(2));
  EXPECT_EQ(controller->GetCurrentNodePartCount(), 2);
  graph->GoNextNode(9);
  EXPECT_NE(bench.TakeErrors().find("no choice 9"), std::string::npos);

  // An index, not a Uid: 0 takes the choice with Uid 1. The refused 9 has left the dialogue on the
  // list.
  graph->GoNextNode(0);
  EXPECT_EQ(Bench::TakeNotes(), "3>5");
  EXPECT_EQ(controller->GetBlackboardValue("dialogResult").ToText(), "oil");
  // Not set in the JSON; the action has Results to choose from.
  EXPECT_TRUE(graph->GetCurNodeActions()->at(0).WaitResult);
  graph->GoNextNode();
  Pass();
  EXPECT_EQ(Bench::TakeNotes(), "") << "it waits for the result";
  // "fail" is the second result and takes the second way out.
  controller->SetBlackboardValue("actionResult", "fail");
  Pass();
  EXPECT_EQ(Bench::TakeNotes(), "1>4");
  graph->GoNextNode();
  EXPECT_EQ(Bench::TakeNotes(), "well");
}

TEST_F(Dialogues, EndOnceHoweverTheyEnd) {
  const auto controller = Load(ferry);
  controller->StartDialogue();
  // Restarting ends the running dialogue first, as not successful.
  controller->RestartDialogue();
  EXPECT_EQ(Bench::TakeNotes(), "broken");
  // Releases the controller from within its own finish callback. The second stop must then stay
  // silent, and starting again has only to return.
  controller->OnFinish.Add([=](bool) { controller->Release(); });
  controller->StopDialogue();
  controller->StopDialogue();
  EXPECT_EQ(Bench::TakeNotes(), "well");
  EXPECT_FALSE(controller->IsValid());
  controller->StartDialogue();
}

TEST_F(Dialogues, FillInWhatTheyKnow) {
  const auto controller = Load(ferry);
  const auto graph = controller->GetGraph();
  // An unknown name becomes empty, which leaves two spaces, and single braces stay.
  EXPECT_EQ(graph->TranslateText("Go to {place}, {count} left } {"), "Go to harbour,  left } {");
  // After two fixed entries only the choice with a DialogResult is listed, together with its text.
  EXPECT_EQ(graph->GetResults(), (List<std::string>{"Other 其他选项", "Any 任一选项", "oil Take it"}));
  EXPECT_EQ(Util::GetStateNodeTag("Intro", 7), "ZarnDialogue_Intro_N_0007_0001");
  // Numbers are filled up to four digits but not cut: 12 becomes 0012, and 12345 stays whole.
  EXPECT_EQ(Util::GetChoiceNodeTag("Intro", 12, 12345), "ZarnDialogue_Intro_P_0012_12345");
}

}  // namespace
}  // namespace zarn
