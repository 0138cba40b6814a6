/*
 * Shows a string as a centred row of quads, one for each character, cut from a sheet of cells.
 * SetText stores a changed string and marks the vertices dirty; PopulateMesh then finds each
 * character's cell through char2Num.
 */
#include "app/ui/gauges/ui_number_image.h"

#include <algorithm>

namespace zarn {

void UINumberImage::SetText(const std::string& text) {
  if (NumString == text) return;
  NumString = text;
  SetVerticesDirty();
}

int32_t UINumberImage::char2Num(char character) {
  const int32_t code = static_cast<unsigned char>(character);
  return std::clamp<int32_t>(code, '0', '?') - '0';
}

void UINumberImage::PopulateMesh(MeshBuilder& mesh) {
  mesh.Clear();
  if (!mainTexture() || SplitU <= 0 || SplitV <= 0) return;
  const float height = rectTransform().rect().height;
  const Vector2 cell{1 / static_cast<float>(SplitU), 1 / static_cast<float>(SplitV)};
  const auto count = static_cast<int32_t>(NumString.size());
  // Three characters 64 wide and 10 apart take 212 units, so the first starts at -106.
  int32_t x = ((1 - count) * CharSpace - count * NumberWidth) / 2;  // centred
  for (const char character : NumString) {
    const int32_t index = char2Num(character);
    // Cell 0 lies in the row with the highest v. In a sheet of 4 by 4, index 5 is column 1 of the
    // second row, so its corner is (0.25, 0.5).
    const Vector2 corner =
        cell * Vector2(static_cast<float>(index % SplitU), static_cast<float>(SplitV - 1 - index / SplitU));
    mesh.AddQuad({static_cast<float>(x), -height / 2, static_cast<float>(NumberWidth), height},
                 {corner.x, corner.y, cell.x, cell.y}, Color32(color()));
    x += NumberWidth + CharSpace;
  }
}

}  // namespace zarn
