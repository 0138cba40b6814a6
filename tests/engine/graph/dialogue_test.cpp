/*
 * Runs dialogue trees, which stand at a single node and wait there until Continue leads on. Unlike
 * behaviour trees they enter their first node inside Start, so its notes are there before any
 * update. The tests press Continue from outside, from within a line that is being entered and too
 * late, and let the listener for the end interfere with the dialogue.
 */
#include "engine/graph/graph_fixture.h"

namespace zarn {
namespace {

using Treelet::DialogueTree;

class Dialogues : public Graphs {
 protected:
  static Ref<DialogueTree> Read(std::string_view nodes) {
    return Graphs::Read<DialogueTree>("{nodes: [" + std::string(nodes) + "]}");
  }
  // Connections may name a node by index or by id. The last line has none, so continuing from
  // there ends the dialogue well.
  static constexpr const char* threeLines =
      "{$type: 'Line', text: 'one', out: [1]}, {$type: 'Line', text: 'two', out: ['end']}, {$type: 'Line', id: 'end', text: "
      "'three'}";
};

TEST_F(Dialogues, AreAtOneNodeAtATime) {
  const auto dialogue = Read(threeLines);
  Start(dialogue);
  EXPECT_EQ(Run(dialogue, 2), "one | ");
  dialogue->Continue();
  EXPECT_EQ(Bench::TakeNotes(), "two");
  Cast<Line>(dialogue->nodes[0])->Continue();
  EXPECT_EQ(Bench::TakeNotes(), "") << "a node that was left can't go on";
  dialogue->Continue();
  dialogue->Continue();
  dialogue->Continue();
  EXPECT_EQ(Bench::TakeNotes(), "three well");
}

// Lines that were heard before a reload are skipped like this.
TEST_F(Dialogues, GoOnWhileANodeIsStillBeingEntered) {
  const auto dialogue = Read(threeLines);
  int skipped = 0;
  Line::onEnter = [&](Line& line) {
    // The first two lines skip themselves and the third stays, so the current node is the one with
    // index 2.
    if (skipped++ < 2) line.Continue();
  };
  Start(dialogue);
  EXPECT_EQ(Bench::TakeNotes(), "one two three");
  EXPECT_EQ(dialogue->nodes[0]->status, Treelet::Status::Success) << "the late Running must not revive it";
  EXPECT_EQ(dialogue->currentNode(), dialogue->nodes[2]);
  dialogue->Continue();
  EXPECT_EQ(Bench::TakeNotes(), "well");
}

TEST_F(Dialogues, MayEndInsideTheirStart) {
  const auto dialogue = Read(threeLines);
  Line::onEnter = [](Line& line) { line.Continue(); };
  Start(dialogue);
  EXPECT_EQ(Bench::TakeNotes(), "one two three well");
  EXPECT_FALSE(dialogue->isRunning());
}

TEST_F(Dialogues, AreEndedOnceAlsoWhenTheListenerStopsStartsOrDropsThem) {
  auto dialogue = Read(threeLines);
  int ends = 0;
  // The dialogue no longer counts as running when this is called, and the stop in here must not
  // call it again.
  dialogue->Start(agent, nullptr, Treelet::UpdateMode::Manual, [&](bool) {
    ++ends;
    EXPECT_FALSE(dialogue->isRunning());
    dialogue->Stop(true);
    dialogue = nullptr;
  });
  // Called through a pointer of its own, as the listener clears the variable during the call.
  Ptr<DialogueTree>(dialogue)->Stop(true);
  EXPECT_EQ(ends, 1);
  EXPECT_FALSE(dialogue);
  EXPECT_EQ(Bench::TakeNotes(), "one");

  const auto again = Read(threeLines);
  // The listener starts the dialogue anew from inside its end, so the first line is heard twice.
  again->Start(agent, nullptr, Treelet::UpdateMode::Manual, [&](bool) { Start(again); });
  again->Stop(true);
  EXPECT_TRUE(again->isRunning());
  EXPECT_EQ(Bench::TakeNotes(), "one one");
}

TEST_F(Dialogues, HostActionsAndConditions) {
  const auto dialogue = Read(
      "{$type: 'Work', name: 'a', updates: 1, out: [1]}, {$type: 'IsSet', out: ['yes', 'no']},"
      "{$type: 'Line', id: 'yes', text: 'yes'}, {$type: 'Line', id: 'no', text: 'no'}");
  Start(dialogue);
  // "a+" stems from Start. The unset flag makes the condition false, which takes its second
  // connection, "no".
  EXPECT_EQ(Run(dialogue, 2), "a+ a. a- no | ");
}

TEST_F(Dialogues, EndBadlyWhenANodeFailsThatHasNoWayForIt) {
  const auto dialogue = Read("{$type: 'Work', name: 'a', fails: true, out: [1]}, {$type: 'Line', text: 'never'}");
  Start(dialogue);
  EXPECT_EQ(Bench::TakeNotes(), "a+ a- badly");
}

TEST_F(Dialogues, DontGoRoundForEver) {
  // Loading accepts this ring, but both nodes succeed at once, so it would never come to rest.
  const auto dialogue = Read("{$type: 'Lot', out: [1]}, {$type: 'Lot', out: [0]}");
  dialogue->SetName("Ring");
  Start(dialogue);
  EXPECT_EQ(Bench::TakeNotes(), "badly");
  EXPECT_EQ(bench.TakeErrors(), "Ring: its nodes go round in a ring without a wait\n");
}

}  // namespace
}  // namespace zarn
