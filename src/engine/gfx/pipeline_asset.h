#pragma once

#include "engine/assets/basic_assets.h"

namespace zarn {

class Pipeline;

// Authored settings of a pipeline. While an asset is the current one, its pipeline draws; the pipeline also exists
// in a program that doesn't draw.
class PipelineAsset : public DataAsset {
 public:
  HIDDEN virtual Ref<Pipeline> CreatePipeline() = 0;

  PROPERTY static Ref<PipelineAsset> current();
  static void SetCurrent(Ref<PipelineAsset> asset);  // null: the plain pipeline draws
  // After a change: the asset's next pipeline takes over.
  HIDDEN static void Rebuild();
  HIDDEN static const Ref<Pipeline>& CurrentPipeline();  // null without an asset
};

}  // namespace zarn
