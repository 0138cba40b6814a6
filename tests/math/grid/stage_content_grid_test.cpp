/*
 * Reads the grass of rooms into a grid of cells half a unit wide and looks it up by position. An
 * id is the number given with the room times 100 plus the digit in its picture, so 3 and '7' make
 * 307; 0 means no grass.
 */
#include "math/grid/stage_content_grid.h"

#include <gtest/gtest.h>

#include "engine/bench.h"

namespace zarn {
namespace {

TEST(StageContentGrid, PatchesOfRoomsHaveIdsOfTheirOwn) {
  Bench bench;
  StageContentGridRuntime grass;
  grass.InitStartParams(30, 4);
  const auto room = Bench::Make("{components: [{$type: 'StageContentGridData', Grass: ['7.', '.1']}]}");
  grass.ReadFromStageModel(*room, {Fp(12.25), 0}, 3);
  EXPECT_EQ(grass.GetGrassId({12, Fp::Point5}), 307) << "24.5 cells round to the even 24";
  EXPECT_EQ(grass.GetGrassId({Fp(12.5), 0}), 301);
  EXPECT_EQ(grass.GetGrassId({12, 0}), 0);
  EXPECT_EQ(grass.GetGrassId({Fp(-0.01), 0}), 0);

  const auto other = Bench::Make("{components: [{$type: 'StageContentGridData', Grass: ['.2', '3.']}]}");
  grass.ReadFromStageModel(*other, {12, 0}, 1);
  EXPECT_EQ(grass.GetGrassId({12, Fp::Point5}), 307) << "what has no grass leaves the old one";
  EXPECT_EQ(grass.GetGrassId({12, 0}), 103);

  // x = 14.5 is column 29, and a room two columns wide would pass the grid's width of 30.
  grass.ReadFromStageModel(*other, {Fp(14.5), 0}, 1);
  EXPECT_EQ(bench.TakeErrors(), "BlitContent invalid bounds\n");
  grass.ReadFromStageModel(*GameObject::Create(), {}, 1);
}

}  // namespace
}  // namespace zarn
