#pragma once

#include <string>

#include "engine/core/list.h"
#include "engine/scene/component.h"

namespace zarn {

struct ControlRef {
  std::string Name;
  Ptr<Component> Comp;
};

// Components by name, for whoever finds this one on an object. It may take over the names of another.
class ComponentRef : public Component {
 public:
  Ptr<ComponentRef> CopyRefFrom;
  List<ControlRef> ControlRefs;

  // Those of `CopyRefFrom` come first. Depths above 9 are taken for a circle.
  List<ControlRef> GetEnumeratorWithDepth(int32_t depth) const;
};

}  // namespace zarn
