#pragma once

#include "app/vfx/effect_play_param.h"
#include "math/physics/layer_helper.h"

namespace zarn {

// With the place of the effect among what is drawn.
class EffectPlayParamEx : public Moxa::VFX::EffectPlayParam {
 public:
  LayerHelper::ESortingLayer sortingLayer = LayerHelper::ESortingLayer::Default;
  bool AutoOrder = true;  // in front of all that were played before it
  int32_t orderInLayer = 0;

  void CopyFrom(const EffectPlayParam& other) override;
};

struct LayerInfo {
  LayerHelper::ESortingLayer sortingLayer = LayerHelper::ESortingLayer::Default;
  bool AutoOrder = true;
  int32_t orderInLayer = 0;

  LayerInfo(LayerHelper::ESortingLayer layer, int32_t order) : sortingLayer(layer), orderInLayer(order) {}
  LayerInfo(const EffectPlayParamEx& param)
      : sortingLayer(param.sortingLayer), AutoOrder(param.AutoOrder), orderInLayer(param.orderInLayer) {}
};

}  // namespace zarn
