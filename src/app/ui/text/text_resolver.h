#pragma once

#include <string>

#include "engine/core/pointers.h"

namespace zarn {
class MeshText;
}

namespace zarn::Moxa::UI {

// Rewrites texts before they are shown.
class ITextResolver : public Object {
 public:
  virtual std::string Resolve(Ptr<MeshText> component, const std::string& text, bool instant) = 0;
};

}  // namespace zarn::Moxa::UI
