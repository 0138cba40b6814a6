/*
 * Gives the bundle tests a data asset and a component whose pointers lead to other assets, objects
 * and components.
 */
#pragma once

#include "engine/assets/basic_assets.h"
#include "engine/scene/component.h"

namespace zarn {

struct PotionData : DataAsset {
  int healing = 10;
  Ptr<GameObject> bottle;
  int loads = 0;
  HIDDEN void OnLoaded() override { ++loads; }
};

struct Holder : Component {
  Ptr<PotionData> potion;
  Ptr<Holder> other;
};

}  // namespace zarn
