/*
 * Places a list of virtual points inside a rectangle, then moves or reorders them in place.
 * Allocate has to come first, because the other methods work only on points that exist and do
 * nothing on an empty list. A grid or scatter sets positions outright, while noise and relaxing
 * build on the ones already there.
 */
#include "app/battle/player/action_virtual_point_list.h"

#include <utility>

#include "app/battle/core/battle_utils.h"

namespace zarn {

void ActionVirtualPointList::Allocate(int32_t count) {
  if (count < 1) throw ArgumentError("count is equal or less than 0");
  Points.resize(static_cast<size_t>(count));
}

// One column or line alone stands in the middle.
void ActionVirtualPointList::PosGrid(Fp xmin, Fp xmax, Fp ymin, Fp ymax, int32_t numPerLine, int32_t numLines) {
  const auto part = [](int32_t index, int32_t count) { return count < 2 ? Fp::Point5 : Fp(index) / Fp(count - 1); };
  // At least one column, so that the remainder and division below never divide by zero.
  const int32_t columns = numPerLine < 1 ? 1 : numPerLine;
  for (int32_t i = 0; i < Count(); ++i) {
    const Fp x = part(i % columns, columns), y = part(i / columns, numLines);
    (*this)[i].P = {xmin + x * (xmax - xmin), ymin + y * (ymax - ymin)};
  }
}

void ActionVirtualPointList::PosScatter(Fp xmin, Fp xmax, Fp ymin, Fp ymax) {
  for (ActionVirtualPoint& point : Points) {
    point.P.x = BattleUtils::RandomRange(xmin, xmax);
    point.P.y = BattleUtils::RandomRange(ymin, ymax);
  }
}

void ActionVirtualPointList::PosNoiseAdd(Fp noiseX, Fp noiseY) {
  for (ActionVirtualPoint& point : Points) {
    point.P.x += BattleUtils::RandomRange(-noiseX, noiseX);
    point.P.y += BattleUtils::RandomRange(-noiseY, noiseY);
  }
}

// Points in the same place have no direction in which to go, and stay.
void ActionVirtualPointList::PosRelax(Fp space, Fp pushRatio, int32_t iterations) {
  for (int32_t round = 0; round < iterations; ++round) {
    for (size_t i = 0; i < Points.size(); ++i) {
      for (size_t j = i + 1; j < Points.size(); ++j) {
        // References, so later pairs in the same round see the points already moved.
        Fp2 &a = Points[i].P, &b = Points[j].P;
        const Fp square = MathFp::lengthsq(a - b), distance = MathFp::sqrt(square);
        if (!(square < space * space) || distance == Fp::Zero) continue;
        // Each point takes half of the gap: with space 2, distance 1 and ratio 1, both move 0.5
        // and end up 2 apart.
        const Fp push = (space - distance) * pushRatio * Fp::Point5;
        const Fp2 move{(b.x - a.x) / distance * push, (b.y - a.y) / distance * push};
        a = a - move;
        b = b + move;
      }
    }
  }
}

void ActionVirtualPointList::Shuffle() {
  for (int32_t i = 0; i < Count(); ++i) {
    const int32_t other = BattleUtils::RandomRangeInt(0, Count());
    std::swap((*this)[i], (*this)[other]);
  }
}

}  // namespace zarn
