/*
 * Times work in two ways: TimeSampler gathers a line for each step and logs the whole text once at
 * its end, while FpsCalc averages frames over spans of at least a second.
 */
#include "framework/debug/measuring.h"

#include "engine/core/format.h"
#include "engine/core/frame_time.h"
#include "engine/core/log_gate.h"

namespace zarn::Moxa::Debug {

TimeSampler::TimeSampler(const std::string& name)
    : m_name(name), start(MachineClock::stopwatch()), m_sb("Start Time Sampling for " + name + "\n") {}

int64_t TimeSampler::ElapsedMilliseconds() const { return (MachineClock::stopwatch() - start) * 1000 / ticksPerSecond; }

void TimeSampler::Sample(const std::string& step) {
  const int64_t now = ElapsedMilliseconds();
  m_sb += Format("{0} took {1} ms\n", step, now - m_lastSampleTime);
  m_lastSampleTime = now;
}

void TimeSampler::Dispose() {
  // An empty text marks a finished sampler, so the destructor logs nothing after an explicit
  // Dispose.
  if (m_sb.empty()) return;
  LogAlways(zarn::LogLevel::Info, "Time",
            m_sb + Format("End Time Sampling for {0}, took {1} ms in total", m_name, ElapsedMilliseconds()));
  m_sb.clear();
}

void FpsCalc::Update() {
  ++m_frames;
  const int64_t now = ToTicks(MachineClock::now());
  // Zero means not started; the first call begins the span.
  if (m_lastTickCount == 0) m_lastTickCount = now;
  const int64_t passed = now - m_lastTickCount;
  if (passed < ticksPerSecond) return;
  // Divides by the real length of the span: 60 frames in 1.2 s give 50.
  m_fps = static_cast<float>(m_frames * static_cast<double>(ticksPerSecond) / static_cast<double>(passed));
  m_frames = 0;
  m_lastTickCount = now;
}

}  // namespace zarn::Moxa::Debug
