/*
 * Samples a chosen set of memory counters and shows them as a running chart, as lines of text, or
 * both. Start builds the sampler, the chart and the objects on the screen; each OnGUI then takes
 * one set of samples and passes it to the displays that are switched on. One index stands for the
 * same counter in samples, colours and lines, so their order must agree.
 */
#include "app/ui/diagnostics/memory_statistics.h"

#include <algorithm>
#include <cmath>

#include "engine/core/number.h"
#include "engine/gfx/screen.h"
#include "engine/ui/canvas.h"
#include "engine/ui/graphics/image.h"
#include "engine/ui/graphics/mesh_text.h"
#include "framework/utility/runtime_utility.h"

namespace zarn::Analysis {

Sampler::Sampler(const std::string& category, const std::vector<std::string>& names) : samples(names.size()) {
  // A counter that isn't found keeps its place as null, so later samples still line up with their
  // names. Its value stays 0.
  for (const std::string& name : names) recorders.push_back(Profiler::Find(category, name));
}

const std::vector<int64_t>& Sampler::Sample() {
  for (size_t i = 0; i < recorders.size(); ++i) {
    if (recorders[i] != nullptr) samples[i] = recorders[i]->read();
  }
  // The reference leads to the sampler's own buffer, which the next call overwrites.
  return samples;
}

// ---- Chart

LineChart::LineChart(int32_t width, int32_t height, int32_t counterCount)
    : texture(MakeRef<Texture2D>(std::clamp(width, 2, 4096), std::clamp(height, 1, 4096))),
      lastY(static_cast<size_t>(counterCount)),
      ranges(static_cast<size_t>(counterCount)) {
  texture->SetName("LineChart");
  texture->filterMode = FilterMode::Point;
  // Repeating lets DrawGraph start in the middle of the texture and run on past its right edge.
  texture->wrapMode = TextureWrapMode::Repeat;
}

int32_t LineChart::RowOf(int64_t sample) const {
  // A bound of 0 would divide by zero. With a bound of 2000 and 100 rows, a sample of 500 lands in
  // row 25; one of 2000 would land in row 100 and is held at 99.
  if (upperBound <= 0) return 0;
  const double part = std::clamp(static_cast<double>(sample) / static_cast<double>(upperBound), 0.0, 1.0);
  return std::min(Floor(part * texture->height()), texture->height() - 1);
}

const Ref<Texture2D>& LineChart::UpdateTexture(const std::vector<int64_t>& samples, Color clear, const List<Color>& colors) {
  const int64_t largest = samples.empty() ? 0 : *std::ranges::max_element(samples);
  // A new peak doubles the headroom and so lands at about half the height. Columns drawn earlier
  // keep their old scale. While all samples are 0 the bound stays 0 and is tried again next time.
  if (upperBound == 0 || largest > upperBound) upperBound = 2 * largest;
  const size_t count = std::min({samples.size(), lastY.size(), colors.size()});
  for (size_t i = 0; i < count; ++i) {
    const int32_t row = RowOf(samples[i]);
    // The range spans the previous row and the new one, so a jump appears as an unbroken vertical
    // stroke.
    ranges[i] = {std::min(lastY[i], row), std::max(lastY[i], row)};
    lastY[i] = row;
  }
  const int32_t next = (curX + 1) % texture->width();
  for (int32_t row = 0; row < texture->height(); ++row) {
    // Where strokes overlap, the counter with the lowest index gives the colour. A row that none
    // covers is cleared, which also wipes what the last round left there.
    size_t counter = 0;
    while (counter < count && (row < ranges[counter].from || row > ranges[counter].to)) ++counter;
    texture->SetPixel(curX, row, counter < count ? colors[counter] : clear);
    texture->SetPixel(next, row, clear);
  }
  // The second column holds just the new levels, as short flat pieces that join this stroke to the
  // next. Each sample thus uses two columns, and the position wraps at the width.
  for (size_t i = 0; i < count; ++i) texture->SetPixel(next, lastY[i], colors[i]);
  curX = (curX + 2) % texture->width();
  return texture;
}

// ---- On the screen

void MemoryStatisticRenderer::Start() {
  std::vector<std::string> names;
  for (const EMemoryCounter counter : memoryCounters) names.push_back(StateNames.at(static_cast<size_t>(counter)));
  sampler = std::make_unique<Sampler>("Memory", names);
  const Vector2 pixels(static_cast<float>(Screen::width()), static_cast<float>(Screen::height()));
  const Vector2 size = graphRectNormalized.size() * pixels;
  lineChart = std::make_unique<LineChart>(Floor(size.x), Floor(size.y), memoryCounters.Count());
  // The cached values start at 0, which makes DrawLines write each line the first time.
  cachedSamples.resize(names.size());

  screen = GameObject::Create("MemoryStatistics", &transform());
  screen->AddComponent<RectTransform>();
  screen->AddComponent<Canvas>()->SetOverrideSorting(true);
  const auto place = [&](const char* name) {
    return GameObject::Create(name, &screen->transform())->AddComponent<RectTransform>();
  };
  const Ptr<RectTransform> area = place("Graph");
  area->SetPlace(graphRectNormalized.min(), graphRectNormalized.max(), {}, {});
  graph = area->gameObject().AddComponent<RawImage>();
  graph->SetTexture(lineChart->texture);
  for (size_t i = 0; i < names.size(); ++i) {
    const Ptr<RectTransform> line = place("Line");
    constexpr float width = 250, height = 20;
    // Lines hang from the top right corner, and the halves place their centres: the first is at
    // (-125, -10), the second at (-125, -30).
    line->SetPlace({1, 1}, {1, 1}, {-width / 2, -height * (static_cast<float>(i) + 0.5f)}, {width, height});
    lines.push_back(line->gameObject().AddComponent<MeshText>());
    lines.back()->SetFontSize(14);
    lines.back()->SetColor(ColorOf(i));
  }
}

void MemoryStatisticRenderer::OnDestroy() {
  // OnGUI tests the sampler, so it does nothing from here on.
  sampler = nullptr;
  lineChart = nullptr;
}

void MemoryStatisticRenderer::OnGUI() {
  if (!sampler || !screen) return;
  // This has to come before the early return, or the last picture would stay when both displays
  // are switched off.
  screen->SetActive(showGraph || showStatus);
  if (!showGraph && !showStatus) return;
  const std::vector<int64_t>& samples = sampler->Sample();
  ++sampleCount;
  graph->SetEnabled(showGraph);
  for (const Ptr<MeshText>& line : lines) line->SetEnabled(showStatus);
  if (showGraph) DrawGraph(samples);
  if (showStatus) DrawLines(samples);
}

// Once it is full, the oldest column is the leftmost.
void MemoryStatisticRenderer::DrawGraph(const std::vector<int64_t>& samples) {
  const Ref<Texture2D>& texture = lineChart->UpdateTexture(samples, clearColor, colors);
  const auto width = static_cast<float>(texture->width());
  // At two columns a sample, a texture 400 wide is full after 200 samples. Until then the chart
  // grows from the left; later a position of 100 shifts the view by 0.25.
  const bool isFull = static_cast<float>(sampleCount) > width / 2;
  graph->SetUvRect({isFull ? static_cast<float>(lineChart->CurX()) / width : 0, 0, 1, 1});
}

void MemoryStatisticRenderer::DrawLines(const std::vector<int64_t>& samples) {
  for (size_t i = 0; i < lines.size(); ++i) {
    const auto before = static_cast<float>(cachedSamples[i]), change = std::abs(static_cast<float>(samples[i]) - before);
    // The comparison is with the value last shown, not the last sampled, so slow drift adds up
    // until it passes a thousandth. After 1'000'000, a sample of 1'000'900 is skipped and
    // 1'002'000 is written. Shown values below 1 are always renewed, which also avoids dividing by
    // zero.
    if (before >= 1 && change / before <= 0.001f) continue;
    cachedSamples[i] = samples[i];
    std::string text = StateNames.at(static_cast<size_t>(memoryCounters[i])) + ": ";
    lines[i]->SetText(Moxa::Utility::RuntimeUtilitly::AppendSize(text, samples[i]));
  }
}

}  // namespace zarn::Analysis
