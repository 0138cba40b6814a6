#pragma once

#include "engine/assets/basic_assets.h"

namespace zarn {

// How the ribbons trail that hang on the bones of a skeleton.
class SkeletonRibbonConfig : public DataAsset {};

}  // namespace zarn
