/*
 * Turns frame durations and profiler counters into text on labels. The first component times each
 * frame from one end of frame to the next, collects a batch for the average and a ring for the
 * slowest frames, and reports when the batch is full. The second feeds its recorders on each
 * Update and reports their statistics once its interval has passed.
 */
#include "app/ui/diagnostics/frame_time_capture.h"

#include <algorithm>
#include <array>

#include "engine/core/format.h"
#include "engine/core/wait.h"
#include "engine/ui/graphics/mesh_text.h"

namespace zarn::Analysis {
namespace {

void ShowLabel(const Ptr<MeshText>& label, bool on) {
  if (label) label->SetEnabled(on);
}

}  // namespace

// At least one entry is needed, since InsertLowest takes the remainder by the ring's size. Zero
// marks an entry without a frame.
void FrameTimeCapture::Awake() { _lowest.assign(std::max(MaxLowestFrames, 1u), 0); }

void FrameTimeCapture::OnEnable() {
  _frameTimeTemp.clear();
  _frameTimeTemp.reserve(CaptureInterval);
  // The batch is empty here, so the label starts with an average of 0; the lows come from whatever
  // the ring still holds.
  UpdateFrameTime();
  capture = StartCoroutine(CaptureFrameTime());
}

void FrameTimeCapture::OnDisable() {
  StopCoroutine(std::exchange(capture, nullptr));
  UpdateText("");
  // The time spent disabled must not count as one long frame after the next OnEnable.
  stopwatch.Reset();
}

Routine FrameTimeCapture::CaptureFrameTime() {
  for (;;) {
    co_await WaitEndOfFrame();
    // A clock that isn't running has no frame to tell of, so such a pass only starts it.
    if (stopwatch.IsRunning()) {
      const auto ms = static_cast<float>(stopwatch.ElapsedMilliseconds());
      _frameTimeTemp.push_back(ms);
      // The report comes before the insertion, so the frame that fills a batch enters the lows at
      // the next report.
      if (_frameTimeTemp.size() >= CaptureInterval) UpdateFrameTime();
      InsertLowest(ms);
    }
    stopwatch.Restart();
  }
}

void FrameTimeCapture::InsertLowest(float ms) {
  // The position starts at 1 and moves before the write, so entries 0 and 1 are filled last.
  // GetLowest stops at the first empty entry, so with 1000 entries the lows stay 0 for the first
  // 998 frames.
  _queuePos = (_queuePos + 1) % _lowest.size();
  _lowest[_queuePos] = ms;
}

void FrameTimeCapture::UpdateFrameTime() {
  float average = 0;
  // An empty batch skips the loop and with it the division by zero. Frames of 20 and 30 ms average
  // to 25 ms, or 40 FPS.
  for (const float ms : _frameTimeTemp) average += ms / static_cast<float>(_frameTimeTemp.size());
  _frameTimeTemp.clear();
  latest.FPSAVG = average == 0 ? 0 : 1000 / average;
  GetLowest(latest.Low01, latest.Low001);
  UpdateText(Format("FPS: {0:F1}({1:F1} ms), %: {2:F1}, ‰: {3:F1}", latest.FPSAVG, average, latest.Low01, latest.Low001));
}

// Of the ten slowest frames, which a full ring must have; it is never sorted as a whole.
void FrameTimeCapture::GetLowest(float& low01, float& low001) const {
  low01 = low001 = 0;
  std::array<float, 10> slowest{};  // the quickest of them first
  const auto end = std::find_if(_lowest.begin(), _lowest.end(), [](float ms) { return !(ms > 0); });
  for (auto frame = _lowest.begin(); frame != end; ++frame) {
    if (*frame <= slowest[0]) continue;
    // The quickest entry drops out and those below the new frame move down one place. Shortened to
    // three places, 25 turns {10, 20, 30} into {20, 25, 30}.
    const auto place = std::upper_bound(slowest.begin() + 1, slowest.end(), *frame);
    std::move(slowest.begin() + 1, place, slowest.begin());
    *(place - 1) = *frame;
  }
  // In a ring of 1000 the slowest frame stands for the thousandth and the tenth slowest for the
  // hundredth. Each is the rate of that single frame, not a mean: 50 ms gives 20.
  if (slowest[9] > 0) low001 = 1000 / slowest[9];
  // With fewer than ten frames the leading places are still zero, so the quickest frame present is
  // taken.
  const auto tenth = std::find_if(slowest.begin(), slowest.end(), [](float ms) { return ms > 0; });
  if (tenth != slowest.end()) low01 = 1000 / *tenth;
}

void FrameTimeCapture::UpdateText(const std::string& content) const {
  if (text) text->SetText(content);
}

// ---- With the graphics card

void FrameTimeCaptureV2::OnEnable() {
  _stopwatch.Start();
  if (HeaderText) HeaderText->SetText("CPU:\nGPU:\nDrawCalls:\nBatches:\nVertices:");
  for (RecorderStatistic& recorder : _recorders) recorder.Start();
}

void FrameTimeCaptureV2::OnDisable() {
  for (RecorderStatistic& recorder : _recorders) recorder.Stop();
}

void FrameTimeCaptureV2::Update() {
  for (RecorderStatistic& recorder : _recorders) recorder.Update();
  if (_stopwatch.ElapsedMilliseconds() <= static_cast<double>(CaptureIntervalMs)) return;
  Report();
  _stopwatch.Restart();
}

void FrameTimeCaptureV2::Report() {
  std::array<StatisticsPack, 6> packs;
  for (size_t i = 0; i < packs.size(); ++i) packs[i] = _recorders[i].GetStatistics();
  // These names follow the order of the counters in _recorders. Changing one order without the
  // other puts values under the wrong captions.
  const auto& [batches, passes, vertices, textures, loading, thread] = packs;
  const auto most = [](const StatisticsPack& pack) { return std::max(pack.Max, 0.0f); };
  // An average of 20 ms gives a rate of 50; -1 stands for no measurement.
  const float threadRate = thread.AvgPPM() > 0 ? 1000 / thread.AvgPPM() : -1;  // the counter has nanoseconds
  constexpr float gpuRate = -1;  // no graphics card that we use tells how long it takes
  if (!AvgText) return;
  AvgText->SetText(
      Format(" FPS(MT): {4:0.0}, SyncLoad: {5:0.00}ms\nfps: -CPU: {0:0.0} -GPU:{1:0.0}\n ^SetPass: {2}, ^Batches: {3}\n"
             " ^vCount: {6:0.00} k, ^TexMem: {7:0.00} m\n",
             threadRate, gpuRate, most(passes), most(batches), threadRate, std::max(loading.MaxPPM(), 0.0f),
             most(vertices) / 1000, most(textures) / 1024 / 1024));
}

void FrameTimeCaptureV2::SetTextMode(TextMode mode) {
  // None hides all three labels and Simple leaves only the average. The header isn't touched.
  const bool isDetailed = mode == TextMode::Detailed;
  ShowLabel(AvgText, isDetailed || mode == TextMode::Simple);
  ShowLabel(MinText, isDetailed);
  ShowLabel(MaxText, isDetailed);
}

std::string FrameTimeCaptureV2::GetAvailable() {
  std::string lines;
  for (const ProfilerCounter& counter : Profiler::Counters()) {
    lines += Format("{1} - {0} || {2}\n", counter.name, counter.category, counter.unit);
  }
  return lines;
}

}  // namespace zarn::Analysis
