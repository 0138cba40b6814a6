#pragma once

#include "app/level/dynamic_map/dm_entity.h"

namespace zarn {

// Settings of components on their way into an element, and back from one that was drawn.
struct DMComponentProc {
  // Leaves things as they are where the component or some of its values are missing.
  static void DataToComp(Ptr<GameObject> root, const DMComponentData& data);
  // `object`, somewhere below `root`, has the component.
  static void CompToData(Ptr<GameObject> root, Ptr<GameObject> object, DMComponentType kind, DMComponentData& data);
};

}  // namespace zarn
