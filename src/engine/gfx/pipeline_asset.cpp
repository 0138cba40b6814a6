/*
 * Holds the current asset together with the pipeline made from it, in one static object that is
 * created on first use. Setting an asset rebuilds the pipeline at once.
 */
#include "engine/gfx/pipeline_asset.h"

#include "engine/gfx/pipeline.h"

namespace zarn {

namespace {

struct Active {
  Ref<PipelineAsset> asset;
  Ref<Pipeline> pipeline;
};

Active& Now() {
  static Active active;
  return active;
}

}  // namespace

Ref<PipelineAsset> PipelineAsset::current() { return Now().asset; }
const Ref<Pipeline>& PipelineAsset::CurrentPipeline() { return Now().pipeline; }

void PipelineAsset::SetCurrent(Ref<PipelineAsset> asset) {
  Now().asset = std::move(asset);
  Rebuild();
}

void PipelineAsset::Rebuild() {
  // This reference still names the same asset if CreatePipeline makes another one current.
  const Ref<PipelineAsset> asset = Now().asset;
  Now().pipeline = nullptr;  // the old one isn't current while its successor begins
  Now().pipeline = asset ? asset->CreatePipeline() : nullptr;
}

}  // namespace zarn
