#include "engine/audio/pack/room.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>

#include "engine/audio/wave.h"

namespace zarn {
namespace {

// Gives back what it got some time ago.
class Line {
 public:
  explicit Line(float frames) : values(static_cast<size_t>(frames)) {}
  float Oldest() const { return values[place]; }
  void Push(float value) {
    values[place] = value;
    place = place + 1 == values.size() ? 0 : place + 1;
  }

 private:
  std::vector<float> values;
  size_t place = 0;
};

// All that stands around: it makes many sounds of one.
class Things {
 public:
  explicit Things(float size) : lines{Line(229 * size), Line(347 * size), Line(563 * size), Line(743 * size)} {}
  float Next(float value) {
    constexpr float share = 0.6f;
    for (Line& line : lines) {
      const float back = line.Oldest(), in = value + share * back;
      line.Push(in);
      value = back - share * in;
    }
    return value;
  }

 private:
  std::array<Line, 4> lines;
};

// Eight walls, each of which throws sound to all others. No way is a multiple of another; in small rooms they are shorter.
// All of them sway a little: between walls that stand still, some notes would be much louder than their neighbours.
class Walls {
 public:
  Walls(float size, int echo) {
    constexpr std::array<float, 8> lengths{1433, 1601, 1867, 2053, 2251, 2399, 2617, 2797};
    for (size_t i = 0; i < ways.size(); ++i) {
      ways[i] = lengths[i] * size;
      kept[i] = std::pow(0.001f, ways[i] / static_cast<float>(FramesOf(echo)));
      const float hertz = 0.5f + 0.09f * static_cast<float>(i);
      haste[i] = 2 * std::numbers::pi_v<float> * hertz / framesPerSecond;
      aside[i] = i % 2 == 0 ? 1.0f : -1.0f;
    }
  }

  // Half of the walls stand to the left.
  void Next(float& left, float& right) {
    std::array<float, 8> back;
    float sum = 0;
    for (size_t i = 0; i < ways.size(); ++i) {
      ahead[i] += haste[i] * aside[i];
      aside[i] -= haste[i] * ahead[i];
      const float way = ways[i] + sway * ahead[i];
      const auto whole = static_cast<size_t>(way);
      const float rest = way - static_cast<float>(whole);
      const auto& line = lines[i];
      const float latest = line[(place - whole) % longest], before = line[(place - whole - 1) % longest];
      soft[i] += (latest + (before - latest) * rest - soft[i]) * 0.6f;  // stone swallows what is high
      back[i] = soft[i] * kept[i];
      sum += back[i];
    }
    for (size_t i = 0; i < ways.size(); ++i) lines[i][place % longest] = (i % 2 == 0 ? left : right) + back[i] - sum / 4;
    ++place;
    left = 1.4f * (back[0] - back[2] + back[4] - back[6]);
    right = 1.4f * (back[1] - back[3] + back[5] - back[7]);
  }

 private:
  static constexpr size_t longest = 4096;  // frames of a way
  static constexpr float sway = 48;
  std::array<std::array<float, longest>, 8> lines{};
  std::array<float, 8> ways{}, kept{}, soft{}, haste{}, aside{}, ahead{};
  size_t place = longest;
};

}  // namespace

void AddRoom(std::vector<float>& stereo, float share, int echo) {
  if (share <= 0) return;
  const float size = std::clamp(static_cast<float>(echo) / 1500, 0.4f, 1.0f);
  Things before(size), beside(size * 1.07f);
  Walls walls(size, echo);
  std::array<float, 2> low{};  // stays where it is, or it would rumble
  for (size_t i = 0; i < stereo.size(); i += 2) {
    for (size_t side = 0; side < 2; ++side) low[side] += (stereo[i + side] - low[side]) * 0.025f;
    constexpr float hush = 1e-15f;  // processors are slow with numbers that are nearly 0
    float left = before.Next(stereo[i] - low[0] + hush), right = beside.Next(stereo[i + 1] - low[1] + hush);
    walls.Next(left, right);
    stereo[i] += share * left;
    stereo[i + 1] += share * right;
  }
}

}  // namespace zarn
