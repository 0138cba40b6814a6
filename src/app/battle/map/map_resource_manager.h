#pragma once

#include <string>
#include <utility>

#include "app/battle/fwd.h"
#include "framework/core/singleton_behaviour.h"

namespace zarn {

// What the objects of a stage share.
class MapResourceManager : public Moxa::ShortTermSingleton<MapResourceManager> {
 public:
  UNSAVED Ref<ResourceRetainer> Retainer;  // may hold stages that were loaded ahead

  void SetRetainer(Ref<ResourceRetainer> retainer) { Retainer = retainer; }
  // What is seen of a stage, and its logic. Either may be missing.
  HIDDEN std::pair<Ptr<GameObject>, Ptr<GameObject>> InstanciateLevel(const std::string& level);
};

}  // namespace zarn
