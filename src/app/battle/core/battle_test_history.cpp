/*
 * Collects the times of test stages in one static list, in the order in which they were added, for
 * look-up and for printing.
 */
#include "app/battle/core/battle_test_history.h"

#include "engine/core/format.h"
#include "math/trace/fsp_debuger.h"

namespace zarn {

void BattleTestHistory::Add(const std::string& sceneModel, float level, float timeUsed) {
  FSP_TRACK(459);
  const auto item = MakeRef<BattleTestHistoryItem>();
  item->SceneModel = sceneModel;
  item->Level = level;
  item->TimeUsed = timeUsed;
  History.push_back(item);
}

// Gives the earliest entry for the scene, as Add never replaces one; null when there is none.
Ptr<BattleTestHistoryItem> BattleTestHistory::Find(const std::string& sceneModel) {
  FSP_TRACK(460);
  for (const Ref<BattleTestHistoryItem>& item : History) {
    if (item->SceneModel == sceneModel) return item;
  }
  return {};
}

void BattleTestHistory::Clear() {
  FSP_TRACK(461);
  History.clear();
}

std::string BattleTestHistory::Dump() {
  FSP_TRACK(462);
  std::string text;
  for (const Ref<BattleTestHistoryItem>& item : History) {
    text += Format("{0} 用时{2}\n", item->SceneModel, item->Level, item->TimeUsed);
  }
  return text;
}

}  // namespace zarn
