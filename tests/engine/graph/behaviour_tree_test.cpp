/*
 * Runs small behaviour trees written as lenient JSON and compares what their nodes did with an
 * expected text. The Work nodes write marks into the bench, Run advances a tree by tenths of a
 * second and joins the marks of successive updates with bars. Reactions hooked to a mark let a
 * test interfere in the middle of an update, for example by stopping, resetting or replacing the
 * tree. Further tests cover timing, nested trees, copies, bundles, faulty data and owners.
 */
#include "engine/assets/bundle.h"
#include "engine/assets/bundle_format.h"
#include "engine/graph/graph_fixture.h"

namespace zarn {
namespace {

using Treelet::BehaviourTree;
using Treelet::Status;

// One row of the table: the description also becomes the test's name, and the root is pasted into
// a tree's data.
struct TreeCase {
  const char* about;
  const char* root;
  const char* notes;  // of four updates
};

class TreeCases : public Graphs, public testing::WithParamInterface<TreeCase> {};

TEST_P(TreeCases, Run) {
  const auto tree = StartTree(std::string("{root: ") + GetParam().root + "}");
  EXPECT_EQ(Run(tree, 4), GetParam().notes);
}

// A Work without a number of updates ends as it begins, so "a+ a-" falls into one update. With
// updates: 2 it begins at a count of 0, is updated to 1 and to 2, and stops there: "b+ | b. | b.
// b-". The fourth update then starts the root anew.
INSTANTIATE_TEST_SUITE_P(
    , TreeCases,
    testing::Values(
        TreeCase{"a sequence resumes at the running node, and begins anew afterwards",
                 "{$type: 'Sequence', out: [{$type: 'Work', name: 'a'}, {$type: 'Work', name: 'b', updates: 2}]}",
                 "a+ a- b+ | b. | b. b- | a+ a- b+"},
        TreeCase{"a sequence ends with the first failure",
                 "{$type: 'Sequence', out: [{$type: 'Work', name: 'a', fails: true}, {$type: 'Work', name: 'b'}]}",
                 "a+ a- | a+ a- | a+ a- | a+ a-"},
        TreeCase{"a select tries the next one, in a later update as well",
                 "{$type: 'Select', out: [{$type: 'Work', name: 'a', fails: true, updates: 1}, {$type: 'Work', name: 'b'}]}",
                 "a+ | a. a- b+ b- | a+ | a. a- b+ b-"},
        TreeCase{"all at once, each to its end",
                 "{$type: 'Parallel', out: [{$type: 'Work', name: 'a'}, {$type: 'Work', name: 'b', updates: 2}]}",
                 "a+ a- b+ | b. | b. b- | a+ a- b+"},
        TreeCase{"one that fails stops the others",
                 "{$type: 'Parallel', out: [{$type: 'Work', name: 'a', updates: -1},"
                 " {$type: 'Work', name: 'b', updates: 1, fails: true}]}",
                 "a+ b+ | a. b. b- a- | a+ b+ | a. b. b- a-"},
        TreeCase{"a repetition runs a round at each update",
                 "{$type: 'Sequence', out: [{$type: 'Repeat', times: 2, out: [{$type: 'Work', name: 'a'}]},"
                 " {$type: 'Work', name: 'b'}]}",
                 "a+ a- | a+ a- b+ b- | a+ a- | a+ a- b+ b-"},
        TreeCase{"a guard counts as missing as long as its condition fails",
                 "{$type: 'Sequence', out: [{$type: 'Guard', out: [{$type: 'IsSet'}, {$type: 'Work', name: 'a'}]},"
                 " {$type: 'Guard', out: [{$type: 'IsSet', invert: true}, {$type: 'Work', name: 'b'}]}]}",
                 "b+ b- | b+ b- | b+ b- | b+ b-"}),
    [](const auto& info) {
      std::string name;
      // GoogleTest accepts only letters, digits and underscores in such names, so "node, and"
      // becomes "nodex_and". Two descriptions must not end up as the same name.
      for (char c : std::string_view(info.param.about)) name += c == ' ' ? '_' : std::isalpha(c) ? c : 'x';
      return name;
    });

TEST_F(Graphs, DropWhatAnEarlierNodeMakesNeedless) {
  const auto tree = StartTree(
      "{vars: {near: false}, root: {$type: 'Select', recheck: true, out: [{$type: 'Sequence', out: ["
      "{$type: 'IsSet', flag: {var: 'near'}}, {$type: 'Work', name: 'hit'}]},"
      "{$type: 'Work', name: 'walk', updates: -1}]}}");
  // With -1 the walk never ends by itself, since its count starts at 0 and rises.
  EXPECT_EQ(Run(tree, 2), "walk+ | walk.");
  tree->blackboard.Set("near", true);
  // The select looks at its earlier branch again while the walk is running. The walk is stopped
  // only after that branch has succeeded, hence "walk-" comes last.
  EXPECT_EQ(Run(tree), "hit+ hit- walk-");
}

TEST_F(Graphs, GatherTimeUntilTheIntervalHasPassed) {
  const auto tree = StartTree("{updateInterval: 0.1, root: {$type: 'Work', name: 'a', updates: -1}}");
  std::string marks;
  // The first frame updates at once. After that three frames gather slightly less than 0.1, so the
  // fourth one triggers the update: frames 0, 4 and 8 are marked.
  for (int frame = 0; frame < 10; ++frame) {  // 30 a second: three frames are one bit short of 0.1
    tree->Update(Fp(1) / 30);
    marks += Bench::TakeNotes().empty() ? "-" : "x";
  }
  EXPECT_EQ(marks, "x---x---x-");
  // The nodes see the whole gathered time, four frames, and neither the interval nor the last
  // frame alone.
  EXPECT_EQ(tree->deltaTime, Fp(1) / 30 * 4);
}

TEST_F(Graphs, CountTimeTheSameInNestedTrees) {
  const auto inner = Read("{root: {$type: 'WaitFor', time: 1}}");
  const auto outer = StartTree(
      "{updateInterval: 0.1, vars: {tree: null}, root: {$type: 'Sequence', out: ["
      "{$type: 'Below', tree: {var: 'tree'}}, {$type: 'Work', name: 'after'}]}}");
  EXPECT_EQ(Run(outer), "after+ after-") << "without a tree the node counts as missing";
  outer->blackboard.Set("tree", Ref<Object>(inner));
  // Run returns an empty text as long as the inner tree waits; "after+ after-" ends the loop. One
  // second in steps of a tenth makes about ten updates.
  int updates = 0;
  while (Run(outer) == "") ++updates;
  EXPECT_NEAR(updates, 10, 1);
  // The nested node runs a copy, so the tree that was put on the blackboard stays untouched.
  EXPECT_FALSE(inner->isRunning()) << "the asset itself never runs";
}

TEST_F(Graphs, ExchangeVariablesWithNestedTrees) {
  const auto inner =
      Read("{vars: {x: 0}, root: {$type: 'SetFp', valueA: {var: 'x'}, Operation: 'Multiply', valueB: '1.5'}}");
  const auto outer =
      StartTree("{vars: {speed: 2.25, tree: null}, root: {$type: 'Below', tree: {var: 'tree'}, variables: {x: 'speed'}}}");
  // The mapping ties the inner x to the outer speed in both directions: 2.25 replaces the inner 0,
  // is multiplied by 1.5, and 3.375 comes back.
  outer->blackboard.Set("tree", Ref<Object>(inner));
  Run(outer);
  EXPECT_EQ(outer->blackboard.Get("speed").ToFp(), Fp::Convert("3.375"));
}

TEST_F(Graphs, DrawLotsOnceForEachRound) {
  // The counter is static and the fixture doesn't reset it, so earlier tests would show in it.
  Lot::draws = 0;
  const auto tree = StartTree("{root: {$type: 'Lot'}}");
  EXPECT_EQ(Lot::draws, 1) << "when the tree starts";
  Run(tree);
  EXPECT_EQ(Lot::draws, 1) << "a resting node isn't reset";
  // Both updates find a node that has finished its round and reset it first, which adds two draws
  // to the one from the start.
  Run(tree, 2);
  EXPECT_EQ(Lot::draws, 3);
}

TEST_F(Graphs, StopEachActionOnceWhateverEndsIt) {
  const auto tree = StartTree("{root: {$type: 'Work', name: 'a', updates: -1}}");
  Run(tree);
  // Asks for the end once more from within the stop, which must not lead to a second "a-".
  Work::reactions["a-"] = [](Work& work) { work.EndAction(); };
  tree->nodes[0]->Reset();
  // The action has already been stopped by the reset, so this late end has no effect.
  Cast<Work>(tree->nodes[0])->EndAction();
  EXPECT_EQ(Bench::TakeNotes(), "a-");
  Run(tree);
  tree->Stop(false);
  // The first stop has already reported the end, so this one adds neither a mark nor another
  // "well".
  tree->Stop(true);
  EXPECT_EQ(Bench::TakeNotes(), "a- badly");
}

// What a monster does when its action makes another tree take over.
TEST_F(Graphs, RunNothingMoreOfATreeThatIsReplacedWhileItRuns) {
  auto tree = StartTree(
      "{root: {$type: 'Select', out: [{$type: 'Sequence', out: ["
      "{$type: 'Work', name: 'a'}, {$type: 'Work', name: 'b'}]}, {$type: 'Work', name: 'c'}]}}");
  // Stopping in here notes "a-" and "badly" while the old tree's Update is still on the call
  // stack. When it returns there, neither b nor c may begin.
  Work::reactions["a+"] = [&](Work&) {
    Work::reactions.clear();
    tree->Stop(false);
    tree = StartTree("{root: {$type: 'Work', name: 'new'}}");  // nobody holds the old one any more
  };
  tree->Update(1);
  EXPECT_EQ(Bench::TakeNotes(), "a+ a- badly");
  // Starting the new tree runs none of its nodes yet; its marks come with its own first update.
  EXPECT_EQ(Run(tree), "new+ new-");
}

// A hit during an action that resets the branch it stands in.
TEST_F(Graphs, DropTheResultOfABranchThatIsResetWhileItRuns) {
  const auto tree = StartTree("{root: {$type: 'Sequence', out: [{$type: 'Work', name: 'a'}, {$type: 'Work', name: 'b'}]}}");
  // The table is cleared first, or the second update would reset the branch again at "a+". In the
  // first update the reset stops a, its success is dropped and b doesn't begin; the second starts
  // over from a.
  Work::reactions["a+"] = [&](Work&) {
    Work::reactions.clear();
    tree->nodes[0]->Reset();
  };
  EXPECT_EQ(Run(tree, 2), "a+ a- | a+ a- b+ b-");
}

TEST_F(Graphs, TakeErrorsForFailures) {
  const auto tree = StartTree("{root: {$type: 'Select', out: [{$type: 'Work', name: 'a'}, {$type: 'Work', name: 'b'}]}}");
  tree->SetName("Slime");
  // Thrown while the action begins. It is still stopped, giving "a-", and the select goes on to b
  // as after a failure.
  Work::reactions["a+"] = [](Work&) { throw InvalidOperationError("no such actor"); };
  EXPECT_EQ(Run(tree), "a+ a- b+ b-");
  // The message names the tree, the node's type and its index: the select is node 0, so a is 1.
  EXPECT_EQ(bench.TakeErrors(), "Slime, Work 1: InvalidOperationError: no such actor\n");
}

TEST_F(Graphs, EndWithTheirFirstNodeWhenTheyDontRepeat) {
  const auto tree = StartTree("{repeat: false, root: {$type: 'Work', name: 'a', updates: 1, fails: true}}");
  // The third update leaves nothing, because the tree has ended and told its listener "badly" in
  // the second.
  EXPECT_EQ(Run(tree, 3), "a+ | a. a- badly | ");
  EXPECT_EQ(tree->rootStatus(), Status::Failure);
}

TEST_F(Graphs, CopyEverythingButTheirState) {
  const auto shared = Read("{root: {$type: 'Work', name: 'inner'}}");
  const auto tree = Read(
      "{vars: {a: 1, b: 0.1, c: [1, 2.5], d: 'x', e: true}, root: {$type: 'Sequence', tag: 'BeHit', out: ["
      "{$type: 'Below'}, {$type: 'Work', id: 'w', name: 'a', updates: {var: 'a'}}]}}");
  Cast<Below>(tree->nodes[1])->tree.Set(shared);
  tree->SetName("Boss");
  Start(tree);
  // Leaves the original in the middle of its work: a has begun and waits for one update, as the
  // variable a is 1. The copy made next must show nothing of that.
  Run(tree);
  const auto copy = tree->CloneAs<BehaviourTree>();
  EXPECT_EQ(copy->name(), "Boss");
  EXPECT_FALSE(copy->isRunning());
  EXPECT_EQ(copy->nodes[0]->status, Status::Resting);
  EXPECT_EQ(copy->nodes[0]->tag, "BeHit");
  EXPECT_EQ(copy->blackboard.Get("b").ToFp(), Fp::Convert("0.1"));
  EXPECT_EQ(copy->blackboard.Get("c").ToFp2(), (Fp2{1, Fp::Convert("2.5")}));
  EXPECT_EQ(Cast<Below>(copy->nodes[1])->tree.Get(), shared) << "assets are shared";
  // Changes the copy's blackboard alone: its a ends at once, while the original still needs the
  // update it was waiting for.
  copy->blackboard.Set("a", 0);
  Start(copy);
  EXPECT_EQ(Run(copy), "inner+ inner- a+ a-");
  EXPECT_EQ(Run(tree), "a. a-");
}

TEST_F(Graphs, AreAssetsThatReferToEachOther) {
  const auto bundleOf = [](const char* path, const char* text) {
    return AssetBundle::Read(BundleContent{path, {{"Data", "Tree", text}}}.Write());
  };
  bundleOf("ai/inner", R"({"$type": "BehaviourTree", "root": {"$type": "Work", "name": "inner"}})");
  // The reference is written in another case than the path of the inner bundle and must be found
  // all the same.
  const auto outer = bundleOf("ai/outer", R"({"$type": "BehaviourTree", "root": {"$type": "Below", "tree": "AI/Inner"}})");
  const auto tree = Cast<BehaviourTree>(outer->LoadAll().at(0))->CloneAs<BehaviourTree>();
  // The bundles go before the tree starts, so the copy must hold on to the inner tree itself.
  AssetBundle::UnloadAll(false);
  Start(tree);
  EXPECT_EQ(Run(tree), "inner+ inner-");
}

TEST_F(Graphs, SayWhatIsWrongWithTheirData) {
  // Gives the message of the DataError that reading raises, or "nothing" if the data is accepted,
  // so that a missing complaint shows up in the comparison.
  const auto problemOf = [](std::string_view text) -> std::string {
    try {
      Read(text);
    } catch (const DataError& error) {
      return error.what();
    }
    return "nothing";
  };
  EXPECT_EQ(problemOf("{nodes: [{$type: 'Sequence', out: [1]}]}"), ": node 0 leads to 1, which isn't there");
  EXPECT_EQ(problemOf("{nodes: [{$type: 'Sequence', out: ['end']}]}"), ": node 0 leads to end, which isn't there");
  EXPECT_EQ(problemOf("{root: {$type: 'Repeat', out: [{$type: 'Lot'}, {$type: 'Lot'}]}}"),
            ": node 0 has too many connections");
  // Node 0 leads to 1 and 1 back to 0, which is refused on loading, before anything runs.
  EXPECT_EQ(problemOf("{nodes: [{$type: 'Sequence', out: [1]}, {$type: 'Select', out: [0]}]}"),
            ": its nodes lead round in a ring");
  EXPECT_EQ(problemOf("{root: {$type: 'Thinker'}}"), "test:1: Thinker is no Treelet.Node");
}

TEST_F(Graphs, OfOwnersAreCopiesThatRunByThemselves) {
  const auto asset = Read("{root: {$type: 'Work', name: 'a', updates: -1}}");
  auto object = GameObject::Create("Slime");
  // Switched off while it is put together, so that the graph is set before the component becomes
  // active.
  object->SetActive(false);
  const auto thinker = object->AddComponent<Thinker>();
  thinker->graph = asset;
  object->SetActive(true);
  // Becoming active has replaced the asset with a copy of the owner's own.
  EXPECT_FALSE(thinker->graph == asset);
  // In this mode the steps of the bench update the graph, without calls to Update from the test.
  thinker->graph->Start(thinker, &thinker->blackboard, Treelet::UpdateMode::Normal, Ended());
  Bench::Step(2);
  // Destroying the owner stops its graph, which gives "a- badly"; the step after it must add
  // nothing.
  GameObject::DestroyImmediate(object);
  Bench::Step();
  EXPECT_EQ(Bench::TakeNotes(), "a+ a. a- badly");
}

}  // namespace
}  // namespace zarn
