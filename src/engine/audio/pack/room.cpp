#include "engine/audio/pack/room.h"

#include <array>
#include <cmath>

#include "engine/audio/wave.h"

namespace zarn {
namespace {

// Gives back what it got some time ago.
class Line {
 public:
  explicit Line(size_t frames) : values(frames) {}
  float Oldest() const { return values[place]; }
  void Push(float value) {
    values[place] = value;
    place = (place + 1) % values.size();
  }
  size_t Frames() const { return values.size(); }

 private:
  std::vector<float> values;
  size_t place = 0;
};

// One ear: four ways to the walls and back, whose echoes two more lines scatter. No length is a multiple of another.
class Ear {
 public:
  Ear(size_t more, int echo)
      : walls{Line(1215 + more), Line(1293 + more), Line(1390 + more), Line(1476 + more)},
        scatter{Line(605 + more), Line(480 + more)} {
    for (size_t i = 0; i < walls.size(); ++i) {
      kept[i] = std::pow(0.001f, static_cast<float>(walls[i].Frames()) / static_cast<float>(FramesOf(echo)));
    }
  }

  float Next(float value) {
    float sum = 0;
    for (size_t i = 0; i < walls.size(); ++i) {
      const float back = walls[i].Oldest();
      soft[i] += (back - soft[i]) * 0.65f;  // stone swallows what is high
      walls[i].Push(value + soft[i] * kept[i]);
      sum += back;
    }
    sum /= 2;
    for (Line& line : scatter) {
      const float back = line.Oldest();
      line.Push(sum + back / 2);
      sum = back - sum / 2;
    }
    return sum;
  }

 private:
  std::array<Line, 4> walls;
  std::array<Line, 2> scatter;
  std::array<float, 4> kept{}, soft{};
};

}  // namespace

void AddRoom(std::vector<float>& stereo, float share, int echo) {
  if (share <= 0) return;
  Ear left(0, echo), right(31, echo);
  float low = 0;  // stays where it is, or it would rumble
  for (size_t i = 0; i < stereo.size(); i += 2) {
    const float heard = (stereo[i] + stereo[i + 1]) / 2;
    low += (heard - low) * 0.025f;
    stereo[i] += share * left.Next(heard - low);
    stereo[i + 1] += share * right.Next(heard - low);
  }
}

}  // namespace zarn
