#include "engine/audio/pack/room.h"

#include <algorithm>
#include <array>
#include <cmath>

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
  size_t Frames() const { return values.size(); }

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
class Walls {
 public:
  Walls(float size, int echo)
      : ways{Line(1433 * size), Line(1601 * size), Line(1867 * size), Line(2053 * size),
             Line(2251 * size), Line(2399 * size), Line(2617 * size), Line(2797 * size)} {
    for (size_t i = 0; i < ways.size(); ++i) {
      kept[i] = std::pow(0.001f, static_cast<float>(ways[i].Frames()) / static_cast<float>(FramesOf(echo)));
    }
  }

  // Half of the walls stand to the left.
  void Next(float& left, float& right) {
    std::array<float, 8> back;
    float sum = 0;
    for (size_t i = 0; i < ways.size(); ++i) {
      soft[i] += (ways[i].Oldest() - soft[i]) * 0.6f;  // stone swallows what is high
      back[i] = soft[i] * kept[i];
      sum += back[i];
    }
    for (size_t i = 0; i < ways.size(); ++i) ways[i].Push((i % 2 == 0 ? left : right) + back[i] - sum / 4);
    left = 1.4f * (back[0] - back[2] + back[4] - back[6]);
    right = 1.4f * (back[1] - back[3] + back[5] - back[7]);
  }

 private:
  std::array<Line, 8> ways;
  std::array<float, 8> kept{}, soft{};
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
