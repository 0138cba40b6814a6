/*
 * Measures loudness by sending each side through two filters, collecting the power in steps of 10
 * ms, and taking from these the loudest 0.4 seconds and the average over everything.
 */
#include "engine/audio/pack/loudness.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "engine/audio/wave.h"

namespace zarn {
namespace {

struct Biquad {
  std::array<double, 3> b;
  std::array<double, 2> a;
  double first = 0, second = 0;

  // The two fields carry what earlier values add to later ones, so values must come in order, and
  // each signal needs its own filter.
  double Next(double value) {
    const double result = b[0] * value + first;
    first = b[1] * value - a[0] * result + second;
    second = b[2] * value - a[1] * result;
    return result;
  }
};

// For 48 kHz: heads make high sounds louder, and ears hardly hear the lowest.
static_assert(framesPerSecond == 48000);
constexpr Biquad head{{1.53512485958697, -2.69169618940638, 1.19839281085285}, {-1.69065929318241, 0.73248077421585}};
constexpr Biquad ear{{1, -2, 1}, {-1.99004745483398, 0.99007225036621}};

// The lower bound keeps silence from becoming minus infinity; it gives about -120.7.
float ToLufs(double power) { return static_cast<float>(-0.691 + 10 * std::log10(std::max(power, 1e-12))); }

}  // namespace

Loudness::Loudness(const std::vector<float>& stereo) {
  constexpr size_t step = framesPerSecond / 100, window = 40;
  const size_t frames = stereo.size() / 2;
  // One more than the whole steps, for the rest at the end.
  std::vector<double> powers(frames / step + 1);  // of each 10 ms
  for (size_t side = 0; side < 2; ++side) {
    Biquad shelf = head, pass = ear;
    for (size_t i = 0; i < frames; ++i) {
      const double value = pass.Next(shelf.Next(stereo[2 * i + side]));
      powers[i / step] += value * value / step;
    }
  }
  double now = 0, most = 0, all = 0;
  for (size_t i = 0; i < powers.size(); ++i) {
    // A running sum of the last 40 steps: the new one comes in, and the one 40 before drops out.
    now += powers[i] - (i < window ? 0 : powers[i - window]);
    most = std::max(most, now);
    all += powers[i];
  }
  loudest = ToLufs(most / window);
  average = ToLufs(all * step / static_cast<double>(std::max<size_t>(frames, 1)));
}

}  // namespace zarn
