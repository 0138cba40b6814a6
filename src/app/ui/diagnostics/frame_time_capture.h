#pragma once

#include "app/ui/diagnostics/averages.h"
#include "app/ui/diagnostics/profiler.h"
#include "app/ui/diagnostics/stopwatch.h"
#include "engine/scene/component.h"

namespace zarn {
class MeshText;
}

namespace zarn::Analysis {

struct FrameAnalysis {
  float FPSAVG = 0, Low01 = 0, Low001 = 0;
};

// Shows frame rates: the average, and those of the slowest hundredth and thousandth of frames.
class FrameTimeCapture : public Component {
 public:
  uint32_t MaxHistoryFrames = 600, MaxLowestFrames = 1000;
  uint32_t CaptureInterval = 60;  // frames
  Ptr<MeshText> text;

  void InsertLowest(float ms);
  void UpdateFrameTime();
  void GetLowest(float& low01, float& low001) const;
  PROPERTY FrameAnalysis Latest() const { return latest; }
  void UpdateText(const std::string& content) const;

  HIDDEN void Awake() override;
  HIDDEN void OnEnable() override;
  HIDDEN void OnDisable() override;

 private:
  Routine CaptureFrameTime();

  std::vector<float> _lowest{0};  // a ring of the latest frames, in milliseconds
  size_t _queuePos = 1;
  std::vector<float> _frameTimeTemp;  // since the last report
  FrameAnalysis latest;
  Stopwatch stopwatch;
  Ref<RunningRoutine> capture;
};

// Shows frame rates and what the graphics card is asked for.
class FrameTimeCaptureV2 : public Component {
 public:
  enum class TextMode : int32_t { None = 0, Simple = 1, Detailed = 2 };

  uint32_t MaxHistoryFrames = 600, MaxLowestFrames = 1000;
  float CaptureIntervalMs = 1000;
  Ptr<MeshText> HeaderText, AvgText, MinText, MaxText;

  void SetTextMode(TextMode mode);
  static std::string GetAvailable();  // all counters that there are, one a line

  HIDDEN void OnEnable() override;
  HIDDEN void OnDisable() override;

 private:
  void Update() override;
  void Report();

  std::vector<RecorderStatistic> _recorders{{"Render", "Batches Count"},  {"Render", "SetPass Calls Count"},
                                            {"Render", "Vertices Count"}, {"Memory", "Texture Memory"},
                                            {"Scripts", "Sync Load"},     {"Internal", "Main Thread"}};
  Stopwatch _stopwatch;
};

}  // namespace zarn::Analysis
