/*
 * Works out the speed of battle time from slow motion periods that may overlap. SetSlowMotion adds
 * a period, Update ages all of them by real time and drops those that are over, and
 * GetCurTimeScale takes the slowest. Finished periods go to a static pool that all instances
 * share.
 */
#include "app/battle/core/battle_time_control.h"

#include "engine/core/format.h"
#include "host/settings/settings_manager.h"
#include "math/support/pvp_define.h"
#include "math/trace/fsp_debuger.h"

namespace zarn {
namespace {

bool IsSlowMotionOff() {
  // Without settings slow motion counts as allowed.
  const Ptr<SettingsManager> settings = SettingsManager::Instance();
  return settings && settings->MiscSettings && settings->MiscSettings->disableSlotMotion;
}

}  // namespace

std::string BattleTimeControl::SlowMotionPeriod::ToString() const {
  return Format("slow: {0},{1},{2}, {3}", Duration, Time, TimeScaleStart, TimeScaleEnd);
}

void BattleTimeControl::SetSlowMotion(Fp duration, Fp startTimeScale, Fp endTimeScale, bool ignoreSlowMotionSetting) {
  FSP_TRACK(290, duration, startTimeScale, endTimeScale);
  if (PvpDefine::PVPModeForbidden("SetSlowMotion")) return;
  if (!ignoreSlowMotionSetting && IsSlowMotionOff()) return;

  Ref<SlowMotionPeriod> period;
  if (s_PeriodRecycle.empty()) {
    period = MakeRef<SlowMotionPeriod>();
  } else {
    period = s_PeriodRecycle.back();
    s_PeriodRecycle.pop_back();
  }
  // All four fields are set, since a period from the pool still holds its old values.
  period->Duration = duration;
  period->Time = 0;
  period->TimeScaleStart = startTimeScale;
  period->TimeScaleEnd = endTimeScale;
  m_PeriodList.push_back(period);
}

void BattleTimeControl::Update(Fp realTimeDelta) {
  FSP_TRACK(291, realTimeDelta);
  // Backwards, so that RemoveAt does not shift a period that is still to be visited.
  for (int i = m_PeriodList.Count(); i-- > 0;) {
    const Ref<SlowMotionPeriod> period = m_PeriodList[i];
    period->Time += realTimeDelta;
    if (period->Time < period->Duration) continue;
    // A period that was in the pool twice would be handed out to two calls at once.
    if (!s_PeriodRecycle.Contains(period)) s_PeriodRecycle.push_back(period);
    m_PeriodList.RemoveAt(i);
  }
}

Fp BattleTimeControl::GetCurTimeScale() const {
  FSP_TRACK(292);
  // Starting at 1 means a period can only slow time down. Periods at 0.2 and 0.5 with an
  // OverallTimeScale of 2 give 0.4.
  Fp slowest = 1;
  for (const Ref<SlowMotionPeriod>& period : m_PeriodList) {
    const Fp scale = period->CurTimeScale();
    if (scale < slowest) slowest = scale;
  }
  return slowest * OverallTimeScale;
}

void BattleTimeControl::Reset() {
  FSP_TRACK(293);
  m_PeriodList.clear();
  OverallTimeScale = 1;
}

}  // namespace zarn
