/*
 * Plays one interpolator on one target and brings the run to an orderly end. The runner gets a
 * context from the interpolator, the context makes a RunTween, and the tween calls back into the
 * context as time passes. Completion and Stop go through Finish, a kill from outside through
 * Abandon, and both lead to Release, which parts tween, context and runner. Callbacks may begin a
 * new run in the midst of this, so the order of steps matters.
 */
#include "app/render/animation/interpolator_runner.h"

#include <memory_resource>

#include "app/render/animation/interpolator_context.h"
#include "engine/core/format.h"
#include "engine/core/log.h"

namespace zarn::Moxa::VFXInterpolator {

namespace {

void Say(LogLevel level, std::string_view message) { Log(level, "Effect", "[VFX Interpolator] " + std::string(message)); }

std::string Named(std::string_view message, const Ptr<NamedObject>& target) {
  return target ? Format("{0} ({1})", message, target->name()) : std::string(message);
}

}  // namespace

// With a delay of 0.5 and a duration of 2, three loops give 6.5 and zero loops give 2.5.
float InterpolatorBase::GetDuration() const {
  return loops < 0 ? 0 : delay + duration * static_cast<float>(std::max(loops, 1));
}
void InterpolatorBase::Warning(std::string_view message) { Say(LogLevel::Warning, message); }
void InterpolatorBase::Error(std::string_view message) { Say(LogLevel::Error, message); }

void InterpolatorRunnerBase::InitBase(Ptr<NamedObject> target) {
  m_target = target;
  m_targetInstanceId = target ? target->InstanceId() : 0;
}
void InterpolatorRunnerBase::Warning(std::string_view message) const { Say(LogLevel::Warning, Named(message, m_target)); }
void InterpolatorRunnerBase::Error(std::string_view message) const { Say(LogLevel::Error, Named(message, m_target)); }

// Leaves all computing to the run that it belongs to.
class InterpolatorContextBase::RunTween final : public Tween {
 public:
  RunTween(InterpolatorContextBase& run, float duration) : run(&run), length(std::max(duration, shortest)) {}

  void Leave() { run = nullptr; }
  // Clearing run first keeps this from going round: Abandon calls Release, which kills the tween
  // again, and that second call finds no run to tell.
  void Kill() override {
    const Ptr<InterpolatorContextBase> left = std::exchange(run, nullptr);
    Tween::Kill();
    if (left) left->Abandon();
  }

  // Runs begin and end all the time.
  static void* operator new(size_t size) { return Memory().allocate(size); }
  static void operator delete(void* memory, size_t size) { Memory().deallocate(memory, size); }

 protected:
  double CycleLength() const override { return static_cast<double>(length); }
  void Begin() override { run->BeginTween(); }
  void Show(const Moment& moment) override { run->ShowTween(static_cast<float>(moment.time)); }

 private:
  static constexpr float shortest = 1e-9f;  // also a change at once has a beginning and an end

  static std::pmr::memory_resource& Memory() {
    // This pool has no locks, so runs must not begin or end on two threads at once.
    static auto* memory = new std::pmr::unsynchronized_pool_resource;
    return *memory;
  }

  Ptr<InterpolatorContextBase> run;
  const float length;
};

Ref<Tween> InterpolatorContextBase::MakeTween(float duration) {
  const Ref<Tween> made(new RunTween(*this, duration));
  Tweens::Add(made);
  return made;
}

void InterpolatorContextBase::Obtain() {
  if (!m_tween) throw InvalidOperationError("Tween should be Obtained in the derived class.");
  m_tween->timeScale = runner->timeScale();
  m_tween->isKept = true;  // its run ends it
  m_tween->update = TweenUpdate::Manual;
  m_tween->ignoresTimeScale = m_interpolator->ignoreTimeScale;
  m_tween->loops = m_interpolator->loops;
  m_tween->loopType = m_interpolator->loopType == InterpolatorLoopType::Yoyo ? LoopType::Yoyo : LoopType::Restart;
  m_tween->delay = m_interpolator->delay;
  m_tween->onComplete = OnTweenComplete;
  m_tween->onUpdate = OnTweenUpdate;
}

void InterpolatorContextBase::Restart(Ptr<InterpolatorRunnerBase> newRunner, Ref<InterpolatorBase> newInterpolator) {
  isFinishing = false;
  runner = newRunner;
  m_interpolator = std::move(newInterpolator);
  // Counted before the tween exists, so the reference value is read before this run can write. The
  // runner must already be set, as the counter is looked up by its target id.
  IncreaseReferenceCounter();
  Obtain();
}

void InterpolatorContextBase::OnUpdate() {
  // The step just shown may have ended the run, for example because the target is gone, and then
  // runner is null.
  if (runner && !runner->Mute) Update();
}

void InterpolatorContextBase::Finish() {
  if (!runner || !m_tween || isFinishing) return;
  isFinishing = true;  // a listener may stop or restart the runner
  const Ref<InterpolatorContextBase> self(this);
  try {
    // Restores before the count goes down, since the counter notes the value that the last run
    // leaves. The runner is told while it still holds this context, so a listener can put a new
    // run in its place, which Release then leaves alone.
    if (!runner->Mute && m_interpolator->restore) OnRestore();
    DecreaseReferenceCounter();
    runner->OnTweenFinished();
  } catch (...) {
    Release();
    throw;
  }
  Release();
}

void InterpolatorContextBase::Abandon() {
  if (!runner || isFinishing) return;
  const Ref<InterpolatorContextBase> self(this);
  try {
    if (!runner->Mute && m_interpolator->restore) OnRestore();
    DecreaseReferenceCounter();
  } catch (...) {
    // Logged and not passed on, since the kill came from elsewhere and the context must still be
    // released.
    InterpolatorBase::Error(DescribeCurrentError());
  }
  Release();
}

void InterpolatorContextBase::Release() {
  if (const Ref<Tween> tween = std::exchange(m_tween, nullptr)) {
    // Without Leave, Kill would take this for a kill from outside and call Abandon in the middle
    // of the release.
    static_cast<RunTween&>(*tween).Leave();
    tween->Kill();
  }
  if (runner) runner->OnContextRelease(*this);
  m_interpolator = nullptr;
  runner = nullptr;
}

InterpolatorRunner::InterpolatorRunner(Ptr<NamedObject> target, Ref<InterpolatorBase> interpolator) {
  Init(target, std::move(interpolator), nullptr);
}

InterpolatorRunner::~InterpolatorRunner() {
  // Emptied first, so that stopping the run can't call back on behalf of a runner that is going
  // away.
  OnComplete = nullptr;
  if (m_context) m_context->Stop();
}

void InterpolatorRunner::Init(Ptr<NamedObject> target, Ref<InterpolatorBase> newInterpolator, Delegate<void()> onComplete) {
  // The old run ends before anything is replaced, so it still has its own target and callback.
  EndRuns();
  OnComplete = std::move(onComplete);
  InitBase(target);
  interpolator = std::move(newInterpolator);
}

void InterpolatorRunner::Restart(Ptr<NamedObject> target, Ref<InterpolatorBase> newInterpolator,
                                 Delegate<void()> onComplete) {
  Init(target, std::move(newInterpolator), std::move(onComplete));
  if (interpolator) DoRestart();
}

bool InterpolatorRunner::Restart() {
  if (!IsValid()) return false;
  EndRuns();
  DoRestart();
  return true;
}

bool InterpolatorRunner::Restart(Delegate<void()> onComplete) {
  if (!IsValid()) return false;
  EndRuns();
  OnComplete = std::move(onComplete);
  DoRestart();
  return true;
}

void InterpolatorRunner::DoRestart() {
  m_context = interpolator->CreateContext();
  m_context->Restart(this, interpolator);
}

void InterpolatorRunner::Stop() {
  if (IsValid() && m_context) m_context->Stop();
}

// What plays ends as always. If its callback has begun another run, the one that comes now takes its place.
void InterpolatorRunner::EndRuns() {
  if (m_context) m_context->Stop();
  // Within the run's own callback the context is still here but marked as finished. Stop did
  // nothing then, and Release follows once the callback returns.
  if (!m_context || m_context->HasFinished()) return;
  // Only a run begun by the callback gets this far. It ends without one, or yet another could
  // begin; the callback is then put back for a Restart that brings none.
  const Delegate<void()> callback = std::exchange(OnComplete, nullptr);
  m_context->Stop();
  OnComplete = callback;
}

void InterpolatorRunner::Goto(float time, bool andPlay) {
  if (const Ref<Tween> tween = IsValid() && m_context ? m_context->tween() : nullptr) tween->Goto(time, andPlay);
}

void InterpolatorRunner::Pause(bool pause) {
  if (!IsValid() || !m_context || !m_context->tween()) return;
  if (pause) m_context->tween()->Pause();
  else m_context->tween()->Play();
}

void InterpolatorRunner::SetTimeScale(float timeScale) {
  if (!IsValid()) return;
  m_timeScale = timeScale;
  if (m_context && m_context->tween()) m_context->tween()->timeScale = timeScale;
}

void InterpolatorRunner::OnContextRelease(InterpolatorContextBase& context) {
  // A finished context that is no longer the current one is no error: its callback has begun
  // another run.
  if (m_context == &context) m_context = nullptr;
  else if (!context.HasFinished()) Error("ctxNeedRelease not equal Context");
}

}  // namespace zarn::Moxa::VFXInterpolator
