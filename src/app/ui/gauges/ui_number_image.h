#pragma once

#include <string>

#include "engine/ui/graphics/image.h"

namespace zarn {

// Draws digits from a sheet of equal cells.
class UINumberImage : public RawImage {
 public:
  int32_t NumberWidth = 64;  // of each digit
  int32_t CharSpace = 0;     // between them
  int32_t SplitU = 4, SplitV = 4;  // columns and rows of the sheet

  SAVED PROPERTY const std::string& Text() const { return NumString; }
  void SetText(const std::string& text);
  // Digits are the first cells, ":;<=>?" follow; what is beyond counts as the last one.
  static int32_t char2Num(char character);

  HIDDEN void PopulateMesh(MeshBuilder& mesh) override;

 private:
  std::string NumString;
};

}  // namespace zarn
