/*
 * Turns pictures of grass into patch ids and lays the patches of the rooms into one arena grid,
 * which InitStartParams sizes before ReadFromStageModel fills it.
 */
#include "math/grid/stage_content_grid.h"

#include "fixed/fp_math.h"

namespace zarn {
namespace {

constexpr std::string_view letters = ".123456789abcdefghijklmnopqrstuvwxyz";
// More than the 35 patches that letters can name, so rooms do not share ids: 'a' is 10, and in
// room 2 it becomes 210.
constexpr int32_t idsPerRoom = 100;

}  // namespace

void GrassGrid::ReadJson(const Json& rows) {
  ReadRows(rows, [](char letter, const Json& row) {
    const size_t id = letters.find(letter);
    if (id == std::string_view::npos) row.Fail(std::string("no grass is written as ") + letter);
    return static_cast<uint16_t>(id);
  });
}

Json GrassGrid::WriteJson() const {
  return WriteRows([](uint16_t id) { return letters.at(id); });
}

void StageContentGridRuntime::InitStartParams(int32_t gridCountX, int32_t gridCountY) {
  grid.Allocate(gridCountX, gridCountY);
  GrassBounds = {0, 0, gridCountX * UnitPerGrid(), gridCountY * UnitPerGrid()};
}

void StageContentGridRuntime::ReadFromStageModel(const GameObject& stageModel, Fp2 stageModelPos, int32_t roomIndex) {
  const Ptr<StageContentGridData> data = stageModel.GetComponent<StageContentGridData>();
  if (!data) return;
  // Rounds, so that a room a hair below 4.5 still starts at cell 9.
  const auto cellAt = [](Fp pos) { return static_cast<int32_t>(MathFp::round(StageContentGridDef::GridsPerUnit * pos)); };
  // Cells without grass keep what an earlier room put there.
  grid.Blit({cellAt(stageModelPos.x), cellAt(stageModelPos.y)}, data->Grass,
            [&](uint16_t old, uint16_t id) { return id == 0 ? old : static_cast<uint16_t>(roomIndex * idsPerRoom + id); });
}

}  // namespace zarn
