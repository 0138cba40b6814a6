/*
 * Writes play parameters out as text and copies them; a plain source has no sorting values, so the
 * receiver keeps its own.
 */
#include "app/vfx/effect_play_param.h"

#include "app/vfx/layer_info.h"
#include "engine/core/format.h"

namespace zarn {

std::string Moxa::VFX::EffectPlayParam::ToString() const {
  // Without a target its name is left empty.
  return Format("name : {0}, target : {1}, dontStop : {2}, bind : {3}, tag : {4}", name, target ? target->name() : "",
                dontStop, bind, tag);
}

void EffectPlayParamEx::CopyFrom(const EffectPlayParam& other) {
  EffectPlayParam::CopyFrom(other);
  if (const auto* sorted = dynamic_cast<const EffectPlayParamEx*>(&other)) {
    sortingLayer = sorted->sortingLayer;
    AutoOrder = sorted->AutoOrder;
    orderInLayer = sorted->orderInLayer;
  }
}

}  // namespace zarn
