#pragma once

#include <string>
#include <utility>

#include "engine/core/marks.h"
#include "engine/core/ordered_map.h"
#include "engine/core/pointers.h"

namespace zarn {

class GameObject;

// Stages that were loaded ahead, by name: what is seen of one, and its logic.
class LoadedStages : public Object {
 public:
  HIDDEN OrderedMap<std::string, std::pair<Ptr<GameObject>, Ptr<GameObject>>> StageDict;
};

}  // namespace zarn
