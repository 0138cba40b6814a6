/*
 * Counts frames against the machine clock and, a little over once a second by frame time, writes
 * ping and frame rate into two texts.
 */
#include "app/lockstep/fps_ping_display.h"

#include <algorithm>

#include "app/lockstep/driver/lock_step_manager.h"
#include "engine/core/format.h"
#include "engine/core/frame_time.h"
#include "engine/core/number.h"
#include "engine/ui/graphics/mesh_text.h"

namespace zarn {

void FpsPingDisplay::FpsCalc::Update() {
  ++m_frames;
  const int64_t now = ToTicks(MachineClock::now());
  // The first call only starts the clock, so its span is 0 and it returns below.
  if (m_lastTickCount == 0) m_lastTickCount = now;
  const float seconds = static_cast<float>(now - m_lastTickCount) / static_cast<float>(ticksPerSecond);
  if (seconds < 1) return;
  // Divides by the real span, as a slow frame can overshoot the second: 90 frames in 1.5 seconds
  // give 60.
  m_fps = static_cast<float>(m_frames) / seconds;
  m_frames = 0;
  m_lastTickCount = now;
}

void FpsPingDisplay::Update() {
  m_FpsCalc.Update();
  m_refreshEllaps += FrameTime::deltaTime;
  if (m_refreshEllaps <= 1) return;
  refresh1S();
  m_refreshEllaps = 0;
}

void FpsPingDisplay::refresh1S() const {
  if (ShowFps && TextFps) {
    const auto online = LockStepManager::Instance();
    TextFps->SetText(online ? Format("{0}ms", std::clamp(online->GetNetPing(), 0, 9999)) : "");
  }
  if (ShowPing && TextPing) TextPing->SetText(Format("FPS {0}", RoundHalfEven(m_FpsCalc.Fps())));
}

}  // namespace zarn
