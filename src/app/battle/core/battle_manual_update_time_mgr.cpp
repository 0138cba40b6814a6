/*
 * Keeps one list of battle-clocked items and passes updates on to them. Logic updates reach only
 * the items of the asked category, while render updates go to the whole list.
 */
#include "app/battle/core/battle_manual_update_time_mgr.h"

#include "math/trace/fsp_debuger.h"

namespace zarn {
namespace {

// From the last to the first: an item may take itself out meanwhile.
template <class F> void ForEach(const List<Ptr<IUpdateByBattleTime>>& items, F&& update) {
  for (int i = items.Count(); i-- > 0;) {
    // One update may remove several items. With five items, if the one at 4 removes three, indices
    // 3 and 2 are skipped and the loop goes on at 1.
    if (i >= items.Count()) continue;
    if (const Ptr<IUpdateByBattleTime> item = items[i]) update(*item);
  }
}

}  // namespace

void BattleManualUpdateTimeMgr::Register(Ptr<IUpdateByBattleTime> item) {
  FSP_TRACK(253);
  // A second entry would update the item twice in each pass.
  if (!Items.Contains(item)) Items.push_back(item);
}

void BattleManualUpdateTimeMgr::UnRegister(Ptr<IUpdateByBattleTime> item) {
  FSP_TRACK(254);
  Items.Remove(item);
}

void BattleManualUpdateTimeMgr::RemoveAll() {
  FSP_TRACK(255);
  Items.clear();
}

void BattleManualUpdateTimeMgr::ManualUpdate(DeltaTimeAndScale time, ManualUpdateCategory cate) {
  FSP_TRACK(256, time.m_DeltaTime, static_cast<int32_t>(cate));
  ForEach(Items, [&](IUpdateByBattleTime& item) {
    if (item.Category() == cate) item.ManualUpdate(time);
  });
}

void BattleManualUpdateTimeMgr::RenderUpdate(float deltaTime) {
  ForEach(Items, [&](IUpdateByBattleTime& item) { item.RenderUpdate(deltaTime); });
}

}  // namespace zarn
