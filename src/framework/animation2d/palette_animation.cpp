/*
 * Stores a clip and finds the entry that shows a given frame, by a binary search over the
 * ascending last frames.
 */
#include "framework/animation2d/palette_animation.h"

#include <algorithm>

namespace zarn::Moxa::Animation2DEditor {

void PaletteAnimation::Init(List<FrameInfo> frames, List<uint16_t> indeces, ActorAnimationClipContext context, float scale,
                            uint16_t totalFrameCount) {
  Frames = std::move(frames);
  Indeces = std::move(indeces);
  Context = std::move(context);
  Scale = scale;
  TotalFrameCount = totalFrameCount;
}

PaletteAnimation::FrameInfo PaletteAnimation::GetFrame(int32_t frameCount) const {
  // With 10 frames, -3 stays -3, becomes 7 and stays 7.
  if (TotalFrameCount != 0) frameCount = (frameCount % TotalFrameCount + TotalFrameCount) % TotalFrameCount;
  const int32_t index = FindFrameInfoIdx(frameCount);
  return index < 0 ? FrameInfo() : Frames[index];
}

int32_t PaletteAnimation::FindFrameInfoIdx(int32_t idx) const {
  // With {4, 9}, frame 4 gives entry 0 and frame 5 entry 1.
  const auto found = std::lower_bound(Indeces.begin(), Indeces.end(), idx);
  const auto place = static_cast<int32_t>(found - Indeces.begin());
  // Frames past the end stay at the last entry; without entries this is min(0, -1).
  return std::min(place, Indeces.Count() - 1);
}

}  // namespace zarn::Moxa::Animation2DEditor
