/*
 * Finds the time scale for a moment and prepares an action's hits and skill mutes at loading. Each
 * of these two preparations runs once unless it is forced, and expects lists without empty
 * entries.
 */
#include "app/battle/action/game_action_logic.h"

#include "app/battle/core/battle_parse_result_cache.h"
#include "engine/core/format.h"
#include "framework/debug/log_tool.h"

namespace zarn {

// Where ranges overlap, the first in the list wins.
Ptr<ActionTimeScaleRange> GameActionLogic::GetTimeScaleByTime(Fp time) const {
  for (const Ref<ActionTimeScaleRange>& range : TimeScales) {
    if (range->TimeRange.IsTimeInside(time)) return range;
  }
  return {};
}

void GameActionLogic::RebuildCacheConfigAtLoading(bool force) {
  if (force || !m_hitDataIdGenerated) {
    for (const Ref<ActionHitData>& hit : HitDataList) hit->UniqueIdGen = ActionHitData::s_UniqueIdAutoIncrement++;
    m_hitDataIdGenerated = true;
  }
  if (force || !m_muteSkillDataGenerated) {
    for (const Ref<ActionSkillMute>& mute : MuteSkills) {
      // Back to -1 first, as a forced run may find times from the last one.
      mute->MuteTime.fill(-1);
      if (BattleParseResultCache::ParseMuteListString(mute->MuteList, mute->MuteTime)) continue;
      Moxa::Debug::LogTool::LogError("GameActionLogic", "MuteListString failed in action: " + Name);
    }
    // Set after a failed parse too, so a bad string isn't tried again without force.
    m_muteSkillDataGenerated = true;
  }
}

Ref<GameActionLogic> GameActionLogic::Clone() const {
  throw InvalidOperationError("GameActionLogic Clone not avaliable outside editor");
}

std::string GameActionLogic::ToString() const { return Format("GameActionLogic:{0}:{1}", Name, ActionType); }

}  // namespace zarn
