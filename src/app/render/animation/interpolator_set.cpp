/*
 * Starts one context for each enabled interpolator of the list and counts down as they end; the
 * last one to finish calls `OnComplete`. Contexts report back through `OnTweenFinished` and
 * `OnContextRelease`, which share `m_activeCount` with the code that starts and stops runs. Ending
 * a tween can call `OnComplete`, and that callback may start another run on this same set, so
 * `m_run` numbers the runs and lets a loop notice that it has been overtaken.
 */
#include "app/render/animation/interpolator_set.h"

#include "app/render/animation/interpolator_context.h"
#include "engine/core/format.h"

namespace zarn::Moxa::VFXInterpolator {

InterpolatorSet::InterpolatorSet(Ptr<NamedObject> target, const List<Ref<InterpolatorBase>>& interpolators,
                                 Delegate<void()> onComplete, bool autoStart) {
  Init(target, interpolators, std::move(onComplete), autoStart);
}

InterpolatorSet::~InterpolatorSet() {
  // Cleared first, because stopping the contexts could otherwise call the callback, or start a new
  // run, while this set is being destroyed.
  OnComplete = nullptr;
  StopContexts();
}

void InterpolatorSet::Init(Ptr<NamedObject> target, const List<Ref<InterpolatorBase>>& interpolators,
                           Delegate<void()> onComplete, bool autoStart) {
  EndRuns();  // also on a target that has gone: it would go on with the new one
  InitBase(target);
  m_interpolators = interpolators;
  OnComplete = std::move(onComplete);
  if (autoStart) DoRestart();
}

bool InterpolatorSet::Restart() {
  if (!CheckIsValid()) return false;
  EndRuns();
  return DoRestart();
}

bool InterpolatorSet::Restart(Delegate<void()> onComplete) {
  if (!CheckIsValid()) return false;
  EndRuns();
  // Replaced only after `EndRuns`, so that the interrupted run still calls the former callback.
  OnComplete = std::move(onComplete);
  return DoRestart();
}

bool InterpolatorSet::DoRestart() {
  if (!m_target) {
    Error("[InterpolatorSet.DoRestart] Null target! ");
    return false;
  }
  const auto takesPart = [](const Ref<InterpolatorBase>& interpolator) { return interpolator && interpolator->enabled(); };
  // The full count stands before anything starts: with three interpolators, one that ended at once
  // inside `Restart` would take it from 3 to 2, and the callback would not come early.
  m_activeCount = m_count = static_cast<int>(std::ranges::count_if(m_interpolators, takesPart));
  if (m_contexts.size() < static_cast<size_t>(m_count)) m_contexts.resize(static_cast<size_t>(m_count));
  const uint32_t run = ++m_run;
  size_t slot = 0;
  for (size_t i = 0; i < m_interpolators.size() && run == m_run; ++i) {
    // Held by a reference of its own, since a callback may replace `m_interpolators` while this
    // one starts.
    const Ref<InterpolatorBase> interpolator = m_interpolators[i];
    if (!takesPart(interpolator) || slot == static_cast<size_t>(m_count)) continue;
    const Ref<InterpolatorContextBase> context = interpolator->CreateContext();
    m_contexts[slot++] = context;
    context->Restart(this, interpolator);
  }
  return m_activeCount != 0;
}

void InterpolatorSet::Stop() {
  if (CheckIsValid()) StopContexts();
}

void InterpolatorSet::StopContexts() {
  const uint32_t run = m_run;
  for (int i = 0; i < m_count; ++i) {
    if (const Ref<InterpolatorContextBase> context = m_contexts[static_cast<size_t>(i)]) context->Stop();
    if (run != m_run) return;  // the callback has begun another run
  }
  m_count = 0;
  if (m_activeCount != 0) Error("m_activeCount must be zero");
  m_activeCount = 0;
}

// What plays ends as always. If its callback has begun another run, the one that comes now takes its place.
void InterpolatorSet::EndRuns() {
  const uint32_t run = m_run;
  StopContexts();
  if (run == m_run) return;
  // Taken out so that stopping the second run doesn't call it again and begin a third, then put
  // back for the run to come.
  const Delegate<void()> callback = std::exchange(OnComplete, nullptr);
  StopContexts();
  OnComplete = callback;
}

void InterpolatorSet::Goto(float time, bool andPlay) {
  if (!CheckIsValid()) return;
  const uint32_t run = m_run;
  for (int i = 0; i < m_count && run == m_run; ++i) {
    const Ref<InterpolatorContextBase> context = ContextAt(i);
    if (const Ref<Tween> tween = context ? context->tween() : nullptr) tween->Goto(time, andPlay);
  }
}

void InterpolatorSet::Pause(bool pause) {
  if (!CheckIsValid()) return;
  for (int i = 0; i < m_count; ++i) {
    const Ref<InterpolatorContextBase> context = ContextAt(i);
    if (!context || !context->tween()) continue;
    if (pause) context->tween()->Pause();
    else context->tween()->Play();
  }
}

void InterpolatorSet::SetTimeScale(float timeScale) {
  if (!CheckIsValid()) return;
  m_timeScale = timeScale;
  for (int i = 0; i < m_count; ++i) {
    const Ref<InterpolatorContextBase> context = ContextAt(i);
    if (context && context->tween()) context->tween()->timeScale = timeScale;
  }
}

Ref<InterpolatorContextBase> InterpolatorSet::ContextAt(int index) const {
  // The bound is `m_count`, as `m_contexts` never shrinks: after a run of five, a run of three
  // refuses index 3.
  if (index < 0 || index >= m_count) ThrowIndex(index, static_cast<size_t>(m_count));
  return m_contexts[static_cast<size_t>(index)];
}

void InterpolatorSet::ThrowOtherKind(int index) {
  throw InvalidOperationError(Format("What plays in slot {0} is of another kind.", index));
}

// A finished context has already been counted by `OnTweenFinished`. Only an unfinished one lowers
// the count here, and `OnComplete` isn't called even if that reaches 0.
void InterpolatorSet::OnContextRelease(InterpolatorContextBase& context) {
  for (int i = 0; i < m_count; ++i) {
    Ref<InterpolatorContextBase>& slot = m_contexts[static_cast<size_t>(i)];
    if (slot != &context) continue;
    slot = nullptr;
    if (!context.HasFinished()) --m_activeCount;  // somebody has killed it
  }
}

void InterpolatorSet::OnTweenFinished() {
  if (--m_activeCount == 0) OnComplete();
}

}  // namespace zarn::Moxa::VFXInterpolator
