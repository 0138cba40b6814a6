#pragma once

#include <string>

#include "app/ui/diagnostics/profiler.h"
#include "engine/gfx/texture.h"
#include "engine/scene/component.h"

namespace zarn {
class MeshText;
class RawImage;
}

namespace zarn::Analysis {

enum class EMemoryCounter : int32_t {
  SystemUsedMemory = 0,
  TotalReservedMemory = 1,
  TotalUsedMemory = 2,
  GcReservedMemory = 3,
  GcUsedMemory = 4
};

// Several counters that are read together. One that doesn't exist keeps its value.
class HIDDEN Sampler {
 public:
  Sampler(const std::string& category, const std::vector<std::string>& names);
  const std::vector<int64_t>& Sample();

 private:
  std::vector<const ProfilerCounter*> recorders;
  std::vector<int64_t> samples;
};

// A picture that moves on by two columns with each sample, and shows each counter's way from its last value.
class HIDDEN LineChart {
 public:
  LineChart(int32_t width, int32_t height, int32_t counterCount);

  const Ref<Texture2D> texture;
  int32_t CurX() const { return curX; }
  const Ref<Texture2D>& UpdateTexture(const std::vector<int64_t>& samples, Color clear, const List<Color>& colors);

 private:
  struct Run {
    int32_t from = 0, to = 0;
  };
  int32_t RowOf(int64_t sample) const;

  int32_t curX = 0;
  int64_t upperBound = 0;  // at the top
  std::vector<int32_t> lastY;
  std::vector<Run> ranges;
};

// Shows what memory is used for, as lines and as a chart over the screen.
class MemoryStatisticRenderer : public Component {
 public:
  static inline const std::vector<std::string> StateNames{"System Used Memory", "Total Reserved Memory", "Total Used Memory",
                                                          "GC Reserved Memory", "GC Used Memory"};
  bool showStatus = false, showGraph = false;
  List<EMemoryCounter> memoryCounters;
  Rect graphRectNormalized{0, 0, 1, 0.2f};
  Color clearColor{0, 0, 0, 0};
  List<Color> colors;  // of the counters

  PROPERTY bool ShowStatus() const { return showStatus; }
  void SetShowStatus(bool on) { showStatus = on; }
  PROPERTY bool ShowGraph() const { return showGraph; }
  void SetShowGraph(bool on) { showGraph = on; }

  HIDDEN void Start() override;
  HIDDEN void OnDestroy() override;

 private:
  void OnGUI() override;
  void DrawGraph(const std::vector<int64_t>& samples);
  void DrawLines(const std::vector<int64_t>& samples);
  Color ColorOf(size_t counter) const { return counter < colors.size() ? colors[counter] : Color::White(); }

  std::unique_ptr<Sampler> sampler;
  std::unique_ptr<LineChart> lineChart;
  int32_t sampleCount = 0;
  std::vector<int64_t> cachedSamples;
  Ptr<GameObject> screen;  // carries the following
  Ptr<RawImage> graph;
  std::vector<Ptr<MeshText>> lines;
};

}  // namespace zarn::Analysis
