/*
 * Splits a frame into parts with one shared clock. Each hook books the time since the hook before
 * it and restarts the clock, so the order in which hooks run decides which part is charged. The
 * coroutine closes the frame, refreshes the text now and then, and resets the clock for the next
 * round.
 */
#include "app/ui/diagnostics/frame_counter.h"

#include "engine/core/text.h"
#include "engine/core/wait.h"
#include "engine/ui/graphics/mesh_text.h"

namespace zarn::Analysis {

FrameCounter::Parts& FrameCounter::Averages() {
  static Parts parts;
  return parts;
}

int64_t FrameCounter::TakeMeasurement() {
  const int64_t ticks = clock.ElapsedTicks();
  clock.Restart();
  return ticks;
}

void FrameCounter::OnEnable() {
  currentCoroutine = StartCoroutine(EnableCapture());
  gameObject().GetOrAddComponent<FrameCounterHelper2>();
}

void FrameCounter::OnDisable() { StopCoroutine(std::exchange(currentCoroutine, nullptr)); }

// This runs ahead of the other updates, so the time up to here belongs to the fixed steps.
void FrameCounter::Update() { Averages().fixedUpdate.Sample(TakeMeasurement()); }
void FrameCounter::LateUpdate() { Averages().yield.Sample(TakeMeasurement()); }

// The counter's own LateUpdate comes first and this one last; what lies between them is the late
// part. Clearing the flag lets the next EndRendering take a sample.
void FrameCounterHelper2::LateUpdate() {
  FrameCounter::Averages().lateUpdate.Sample(FrameCounter::TakeMeasurement());
  FrameCounter::isRendered = false;
}

void FrameCounter::EndRendering() {
  // Only the first call after LateUpdate is booked as rendering. The coroutine calls this too, so
  // a frame without OnGUI still gets its sample.
  if (!std::exchange(isRendered, true)) Averages().render.Sample(TakeMeasurement());
}

Routine FrameCounter::EnableCapture() {
  clock.Reset();
  Stopwatch whole;
  int32_t frames = 0;
  co_await WaitNextFrame();
  for (;;) {
    Averages().update.Sample(TakeMeasurement());
    co_await WaitEndOfFrame();
    EndRendering();
    Averages().onGui.Sample(TakeMeasurement());
    Averages().frame.Sample(whole.ElapsedTicks());
    whole.Restart();
    // With an interval of 60 the text changes on every 61st counted frame; frames don't count
    // while Active is off.
    if (Active && ++frames > RefreshInterval) {
      frames = 0;
      Show();
    }
    clock.Reset();
    co_await WaitNextFrame();
  }
}

void FrameCounter::Show() {
  const Parts& parts = Averages();
  constexpr int32_t pad = 2;
  const auto milliseconds = [](int64_t ticks) { return static_cast<float>(ticks) / 10'000; };
  const auto add = [&](const char* name, int64_t ticks) {
    fString.Append(name).Append(milliseconds(ticks), 2, pad).Append("ms");
  };
  const int64_t frame = parts.frame.GetAverage();
  // An average of 200'000 ticks is 20 ms, hence 50 FPS. The test avoids a division by zero before
  // there is a usable average.
  fString.Append(frame > 0 ? 1000 / milliseconds(frame) : 0, 2, pad).Append(" FPS");
  add(", ", frame);
  int64_t other = frame;
  const std::pair<const char*, const MovingAverage&> lines[] = {
      {"\nFixed: ", parts.fixedUpdate}, {"\nUpdate: ", parts.update},       {"\nYield/anim: ", parts.yield},
      {"\nLate: ", parts.lateUpdate},   {"\nRender/VSync: ", parts.render}, {"\nOnGUI: ", parts.onGui}};
  for (const auto& [name, average] : lines) {
    add(name, average.GetAverage());
    other -= average.GetAverage();
  }
  add("\nOther: ", other);
  const std::u16string& text = fString.Finalize();
  // The text ends at the first null character; if there is none, substr takes the whole buffer.
  if (output) output->SetText(ToUtf8(std::u16string_view(text).substr(0, text.find(u'\0'))));
}

}  // namespace zarn::Analysis
