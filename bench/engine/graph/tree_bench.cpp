#include <string>
#include <vector>

#include "engine/core/data_reader.h"
#include "engine/graph/behaviour_tree.h"
#include "engine/graph/monster_tasks.h"
#include "ratio.h"

namespace zarn {
namespace {

using Treelet::BehaviourTree;

// Six ways to attack, of which none is possible, and a walk.
Ref<BehaviourTree> MakeMonster() {
  std::string ways;
  for (int i = 0; i < 6; ++i) {
    ways += R"({"$type": "Sequence", "out": [{"$type": "IsNear", "distance": {"var": "distance"}}, {"$type": "Walk"}]}, )";
  }
  DataReader reader("monster");
  auto tree = reader.Create<BehaviourTree>(
      Json::Parse(R"({"vars": {"distance": 5.5}, "root": {"$type": "Select", "recheck": true, "out": [)" + ways +
                  R"({"$type": "Walk", "speed": 1.5}]}})"));
  reader.ThrowProblems();
  tree->OnLoaded();
  return tree;
}

// While a battle catches up, 40 frames of 50 actors have to fit into a rendered one, of 16 ms; their trees may take a
// tenth of that.
void CompareUpdates(const Ref<BehaviourTree>& monster) {
  const auto agent = MakeRef<BehaviourTree>();
  std::vector<Ref<BehaviourTree>> trees;
  for (int i = 0; i < 50; ++i) {
    trees.push_back(monster->CloneAs<BehaviourTree>());
    trees.back()->updateInterval = Fp(1) / 10;
    trees.back()->Start(agent, nullptr, Treelet::UpdateMode::Manual);
  }
  const double seconds = Seconds([&] {
    for (int frame = 0; frame < 40 * 100; ++frame) {
      for (const auto& tree : trees) tree->Update(Fp(1) / 30);
    }
  });
  std::printf("40 frames of 50 trees: %.3f ms, at most 1.6\n", seconds * 10);
  CheckAim(seconds * 10 <= 1.6);
}

}  // namespace
}  // namespace zarn

int main() {
  using namespace zarn;
  const auto monster = MakeMonster();
  CompareUpdates(monster);
  const double copies = Seconds([&] {
    for (int i = 0; i < 1000; ++i) monster->Clone();
  });
  std::printf("a copy of a tree of 20 nodes: %.3f ms\n", copies);
}
