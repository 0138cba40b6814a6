/*
 * Checks how a tree of blessings grows from table rows, what can be asked about it, and how its
 * cursor finds the next node. The fixture collects rows with Bless, and Generate writes them to
 * the table files, builds the store and registers it as tree 1. Nodes turns the result into text,
 * so a whole tree fits into one expectation. The last tests need no tables.
 */
#include <gmock/gmock.h>

#include "app/ui/groups/input_action.h"
#include "app/worldgen/strategy_tree/strategy_tree.h"
#include "app/worldgen/strategy_tree/strategy_tree_util.h"
#include "config/messages.h"
#include "config/table_files.h"
#include "engine/bench.h"
#include "engine/core/format.h"

namespace zarn::StrategyTreeGen {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

std::string Row(const std::string& table, const std::string& json) {
  return Record(ProtoExtension::ByteString(*ProtoExtension::FromJson(table, json)));
}

// Blessing 1 opens label 10, which 2 and 3 carry. 2 leads to 4, 3 to 5 and 9, 4 to 6; 6 and 7 together to 8.
class BlessingTrees : public TableTest {
 protected:
  BlessingTrees() {
    Bless(1, "1, 10", "");
    Bless(2, "10, 20", "");
    Bless(3, "10, 30, 21", "");
    Bless(4, "4, 40", "20");
    Bless(5, "5, 50", "30");
    Bless(9, "9", "21");
    Bless(6, "6, 60", "40");
    Bless(7, "7, 70", "");
    Bless(8, "8", "60, 70");
    tables->files["BlessRandomPoolConf"] = Row("BlessRandomPoolConf", R"({"faction": 1})");
    store.TreeID = 1;
  }
  // The map is static and holds the address of this fixture's store, so the entry has to go before
  // the store does.
  ~BlessingTrees() override { StrategyTreeUtil::m_treesAsset.clear(); }

  void Bless(int id, const std::string& labels, const std::string& before) {
    // Doubled braces stand for literal ones, only the numbered ones are filled in. Each row is
    // appended as a record of its own, so the table is simply all of them in a row.
    blessings +=
        Row("BlessConf", Format(R"({{"id": {0}, "faction": 1, "labels": [{1}], "preLabels": [{2}]}})", id, labels, before));
  }

  // The first blessing carries the label that it opens: it is always left out.
  void Generate(const std::string& more = R"("excludeBless": [1])") {
    // A test may generate twice, and without this the rows read the first time would be used
    // again.
    XlsxReader::XlsxLoaderCenter::ForgetTables();
    tables->files["BlessConf"] = blessings;
    tables->files["BlessTree"] = Row("BlessTree", R"({"id": 1, "blessId": 1, "labels": [2, 3], )" + more + "}");
    store.GenTreeEditor();
    StrategyTreeUtil::m_treesAsset[1] = &store;
  }

  // "id/layer<parents" of each node.
  std::string Nodes() const {
    std::string text;
    for (const auto& node : store.Nodes) {
      text += (text.empty() ? "" : " ") + std::to_string(node->ID) + "/" + std::to_string(node->Layer);
      // Parents are kept as positions in Nodes, not as ids, and are translated here. "8/4<6<7" is
      // blessing 8 in layer 4 with the parents 6 and 7.
      for (const int32_t parent : node->ParentIndex)
        text += "<" + std::to_string(store.Nodes[static_cast<size_t>(parent)]->ID);
    }
    return text;
  }

  std::string blessings;
  StrategyTreeStore store;
};

TEST_F(BlessingTrees, GrowByTheirLabels) {
  Generate();
  // Nothing leads to 7 and it is no root, so its layer is -1, yet it stays in the list as a parent
  // of 8.
  EXPECT_EQ(Nodes(), "2/1 3/1 4/2<2 5/2<3 9/2<3 6/3<4 8/4<6<7 7/-1");
  // Index 1 is the second layer, with 4, 5 and 9.
  EXPECT_EQ(store.MyLayerCount[1].Count, 3);
}

TEST_F(BlessingTrees, KeepTheirLayoutAndLeaveOutWhatTheirRowExcludes) {
  Generate();
  // This is blessing 4. In the second tree it moves from index 2 to 1, and its position has to
  // follow the id, not the index.
  store.Nodes[2]->SetPos(3, 4);
  // Label 21 is carried by 3 and opens 9. Excluding it drops 9 but leaves 3.
  Generate(R"("excludeBless": [1, 2], "excludeLabels": [21], "appendBless": [7])");
  EXPECT_EQ(Nodes(), "3/1 4/2 5/2<3 7/2<3 6/3<4 8/4<6<7") << "children of an excluded blessing stay, without a parent";
  EXPECT_EQ(store.Nodes[1]->Pos, Vector2(3, 4));
}

TEST_F(BlessingTrees, AnUnknownRowEmptiesTheStore) {
  Generate();
  store.GenTree(5);
  EXPECT_THAT(store.Nodes, IsEmpty());
}

TEST_F(BlessingTrees, TellWhatExcludesWhat) {
  Generate();
  // Choosing one root shuts out what only the other roots lead to: 4 hangs under 2, so 3 and its
  // children 5 and 9 are excluded. Blessing 7 hangs under no root and excludes nothing.
  EXPECT_THAT(StrategyTreeUtil::GetMutexBleeses(4, 1), ElementsAre(3, 5, 9));
  EXPECT_THAT(StrategyTreeUtil::GetMutexBleeses(3, 1), ElementsAre(2, 4, 6, 8));
  EXPECT_THAT(StrategyTreeUtil::GetMutexBleeses(7, 1), IsEmpty());
  store.SetRelative(3, 4);  // now both roots lead to it
  EXPECT_THAT(StrategyTreeUtil::GetMutexBleeses(4, 1), IsEmpty());
  // 4, 6 and 8 can now be reached from 3 as well, which leaves only the other root.
  EXPECT_THAT(StrategyTreeUtil::GetMutexBleeses(3, 1), ElementsAre(2));
}

TEST_F(BlessingTrees, AnswerScripts) {
  Generate();
  EXPECT_THAT(StrategyTreeUtil::GetTreeIds(4), ElementsAre(1));
  EXPECT_THAT(*StrategyTreeUtil::GetChild(3, 1), ElementsAre(5, 9));
  // An unknown blessing gives null, an unknown tree an empty list.
  EXPECT_FALSE(StrategyTreeUtil::GetChild(77, 1));
  EXPECT_THAT(*StrategyTreeUtil::GetChild(3, 2), IsEmpty());
  EXPECT_THAT(StrategyTreeUtil::GetGroupBlesses(2), ElementsAre(4, 5, 9, 6, 7));
  // The first of the given ids that is in layer one: 4 is in layer two, and 3 stands before 2.
  EXPECT_EQ(StrategyTreeUtil::LayerOneSelectedId(1, {4, 3, 2}), 3);
  EXPECT_EQ(StrategyTreeUtil::LayerOneSelectedId(2, {3}), -1);
  EXPECT_TRUE(StrategyTreeUtil::BlessInLayerOne(1, 2));
}

// Labels may name each other.
TEST_F(BlessingTrees, RingsEnd) {
  Generate();
  store.SetRelative(6, 4);
  // Index 2 is blessing 4 and index 5 is blessing 6, so each is now the other's parent. Root 2
  // can't be reached upwards any more, and the search has to stop instead of circling. Downwards
  // each node is listed once.
  store.Nodes[2]->ParentIndex = {5};
  EXPECT_FALSE(StrategyTreeUtil::FindTarget(store.Nodes, 5, 0));
  EXPECT_THAT(StrategyTreeUtil::GetAllNodesAfter(store.Nodes, 4), ElementsAre(4, 6, 8));
}

TEST(StrategyTrees, TheirCursorGoesRound) {
  EXPECT_EQ(StrategyTree::GetRealIndex(-1, 5), 4);
  EXPECT_EQ(StrategyTree::GetRealIndex(5, 5), 0);
  // A row of length 0 gives 0 and must not be divided by.
  EXPECT_EQ(StrategyTree::GetRealIndex(3, 0), 0) << "where there is nothing";
}

TEST(StrategyTrees, AStickLeadsToTheNearestNode) {
  const Bench bench;
  const Ptr<GameObject> stick = GameObject::Create("Stick");
  stick->SetActive(false);
  const auto axes = stick->AddComponent<Axis2DAction>();
  const auto tree = GameObject::Create("Tree")->AddComponent<StrategyTree>();
  // The heights are out of order on purpose: upwards from node 0, the nearest is node 2 at 100,
  // not the next in the list at 200.
  for (const float y : {0.0f, 200.0f, 100.0f}) {
    const Ptr<GameObject> widget = GameObject::Create("Node");
    widget->AddComponent<RectTransform>()->SetAnchoredPosition({0, y});
    tree->Nodes.push_back(MakeRef<TreeRelativeRuntime>());
    tree->Nodes.back()->SetObject(widget);
  }
  tree->map[1] = {0, 1, 2};
  tree->Navigation = stick;
  tree->NavigationXY();
  int32_t selected = -1;
  tree->Select.Add([&](int32_t node) { selected = node; });
  axes->OnChange.Raise({0, 1});
  EXPECT_EQ(selected, 2);
}

}  // namespace
}  // namespace zarn::StrategyTreeGen
