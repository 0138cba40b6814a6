/*
 * Gives the tests of packing two small types, an asset and a component.
 */
#pragma once

#include "engine/assets/basic_assets.h"
#include "engine/scene/component.h"

namespace zarn {

struct Recipe : DataAsset {
  int time = 1;
  std::vector<std::string> steps;
  Ptr<GameObject> dish;
};

struct Cook : Component {
  Ptr<Recipe> recipe;
};

}  // namespace zarn
